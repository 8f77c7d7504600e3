/*
 * Decides which language the program shows and puts it into force. At start it lists the built-in
 * languages and the packs of the archive, sorts out those that the build or the configuration
 * rules out, and keeps the stored choice or picks one for the device. Setting a language fills a
 * draft of the shared state and commits it near the end, so a pack that fails to load leaves the
 * former language in place. The choice is kept in the settings store, and a player's own pack as a
 * file in the data folder.
 */
#include "base/text/LanguageSelection.h"

#include "base/io/JarInflater.h"
#include "base/io/SettingsStore.h"
#include "base/io/Storage.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/JLocale.h"
#include "base/text/LanguageHooks.h"
#include "base/text/LanguageState.h"

#include <algorithm>
#include <map>

namespace tarvex::Language {
namespace {

constexpr Text kArchive = u"language.dat";
constexpr Text kAuthor = u"Tarvexsoft";

// The flags are held by reference, so a lookup sees their value at that time. "zh" covers the
// Chinese codes other than "zh-cn", which IsSwitchedOff finds first by its whole code.
const struct {
    const bool& enabled;
    std::u16string_view code;
} kBuildSwitches[] = {
    {Config::LANG_CN_ENABLE, u"zh-cn"}, {Config::LANG_TW_ENABLE, u"zh"}, {Config::LANG_TH_ENABLE, u"th"},
    {Config::LANG_KR_ENABLE, u"ko"},    {Config::LANG_FR_ENABLE, u"fr"}, {Config::LANG_DE_ENABLE, u"de"},
    {Config::LANG_IT_ENABLE, u"it"},    {Config::LANG_ES_ENABLE, u"es"}, {Config::LANG_PT_ENABLE, u"pt"},
    {Config::LANG_RU_ENABLE, u"ru"},    {Config::LANG_AR_ENABLE, u"ar"}, {Config::LANG_HI_ENABLE, u"hi"},
    {Config::LANG_TR_ENABLE, u"tr"},
};

template <class Function, class... Args>
void CallHook(const Function& hook, const Args&... args) {
    if (hook) hook(args...);
}

bool IsBuiltIn(const Text& name) {
    return name == TARVEX_JAPANESE || name == TARVEX_ENGLISH;
}

// The part before the extension may have ASCII letters, digits and "_-()" only. A name with a
// slash or a colon therefore fails, and SetLanguagePack takes it for the location of an own pack.
bool IsPackFile(const Text& name) {
    if (name.Length() <= 4 || !name.ToLower().EndsWith(u".csv")) return false;
    return std::all_of(name.begin(), name.end() - 4, [](char16_t c) {
        return JCharacter::IsAsciiLetterOrDigit(c) ||
               std::u16string_view(u"_-()").find(c) != std::u16string_view::npos;
    });
}

/// One or two files of the language archive.
bool IsSystemPack(const Text& name) {
    const std::vector<Text> files = name.Split(u",");
    return files.size() <= 2 && std::all_of(files.begin(), files.end(), IsPackFile);
}

// The list of languages

/// Packs with one description are one choice: the main file, then its copy.
void AddPacks(const JarInflater& archive, std::vector<LanguagePackFile>& offered) {
    std::map<Text, std::size_t> known;
    for (const Text& name : archive.GetFiles()) {
        if (name.Contains(u"/") || !name.ToLower().EndsWith(u".csv")) continue;
        const LanguagePackInfo info = GetLanguagePackInfo(archive.GetData(name).value_or(Bytes()));
        const Text key = Concat(info.Title, u".", info.Code, u".", info.Author);
        // Holds an index and not a pointer, since offered grows and may move its elements. The
        // built-in languages aren't in the map, so no pack is joined to them.
        const auto [place, isNew] = known.try_emplace(key, offered.size());
        if (isNew) {
            offered.push_back({info.Title, name, info.Code});
            continue;
        }
        Text& files = offered[place->second].file;
        // ReadSystemPack takes the first name for the main file and the second for the partial
        // one, so the copy goes behind however the archive lists them: "fr(cpy).csv" followed by
        // "fr.csv" gives "fr.csv,fr(cpy).csv".
        files = name.Contains(u"(cpy)") ? Concat(files, u",", name) : Concat(name, u",", files);
    }
}

/// The build doesn't speak it, whatever the country.
bool IsSwitchedOff(const Text& code) {
    const Text whole = code.ToLower();
    // The whole code is tried before the language alone: "zh-CN" meets its own switch, "zh-TW"
    // falls to "zh" and "pt-BR" to "pt". The first hit decides, and a code without a switch, such
    // as "en-US", counts as on.
    for (const Text& name : {whole, whole.Split(u"-").front()}) {
        for (const auto& each : kBuildSwitches) {
            if (name == each.code) return !each.enabled;
        }
    }
    return false;
}

void ListLanguages(Selection& selection) {
    // Set at the start, so Init doesn't try again after a failure.
    selection.listed = true;
    std::optional<Bytes> data = Storage::Read(Storage::MEDIA_RESOURCE, kArchive);
    std::vector<LanguagePackFile>& offered = selection.offered;
    // These two come first, so there is a choice even without an archive, and packs of the same
    // priority are listed after them.
    offered = {{u"日本語", TARVEX_JAPANESE, u"ja-JP"}, {u"English", TARVEX_ENGLISH, u"en-US"}};
    selection.config.enable_ = data.has_value();
    try {
        if (data) {
            const JarInflater archive(std::move(data));
            // Has to be loaded before the sorting below, which takes priorities and the Disable
            // flag from it.
            if (const auto config = archive.GetData(u"config.inf")) selection.config.Load(*config);
            AddPacks(archive, offered);
        }
        const auto settings = [&](const LanguagePackFile& pack) {
            return selection.config.GetLanguageSettings(pack.code);
        };
        std::stable_sort(offered.begin(), offered.end(), [&](const auto& a, const auto& b) {
            return settings(a).priority_ > settings(b).priority_;
        });
        const auto disabled = std::stable_partition(offered.begin(), offered.end(), [&](const auto& pack) {
            return !IsSwitchedOff(pack.code) && !settings(pack).Check(LanguageConfig::Disable);
        });
        // Copies the ruled-out languages, the last one first, before erase removes them.
        // KeepsStoredChoice needs them to tell that a stored pack is no longer on offer.
        selection.disabled.assign(std::make_reverse_iterator(offered.end()),
                                  std::make_reverse_iterator(disabled));
        offered.erase(disabled, offered.end());
    } catch (const Exception& error) {
        if (!Config::PRINT) return;
        Log::Info(error);
        CallHook(GetHooks().showError, Text(u"error"), error.Message());
        JThread::Sleep(1000);
    }
}

// The player's choice

bool KeepsStoredChoice(const Selection& selection, const Text& locale) {
    const Text stored = SettingsStore::GetString(PREF_LANG_PACK);
    const bool matched = SettingsStore::GetInt(PREF_LANG_MATCH) != 0;
    // The choice is dropped when switching isn't allowed, when the device's locale has changed
    // since the last start, or when the stored pack is among the disabled ones.
    return selection.config.switchable_ && (matched || (!stored.IsEmpty() && !stored.StartsWith(u"*"))) &&
           SettingsStore::GetString(PREF_LAST_LOCALE) == locale &&
           std::none_of(selection.disabled.begin(), selection.disabled.end(),
                        [&](const auto& pack) { return pack.file == stored; });
}

void ChooseByLocale(const Selection& selection, const JLocale& device) {
    const LanguagePackFile* choice = MatchLocale(selection.offered, device);
    // Records whether the device's language was met. Otherwise the first offered language is
    // stored as a stopgap, and this stays 0.
    SettingsStore::SetInt(PREF_LANG_MATCH, choice != nullptr);
    if (!choice && !selection.offered.empty()) choice = &selection.offered.front();
    if (choice) SettingsStore::SetString(PREF_LANG_PACK, choice->file);
}

void ReadChoice(const Selection& selection) {
    const JLocale& device = JLocale::GetDefault();
    const Text locale = device.ToString();
    // Compares with the locale of the last start, so it has to come before the line that
    // overwrites it.
    if (SettingsStore::HasKey(PREF_LANG_PACK) && !KeepsStoredChoice(selection, locale)) {
        Log::Info(Concat(u"DeleteKey[", PREF_LANG_PACK, u"]"));
        SettingsStore::DeleteKey(PREF_LANG_PACK);
    }
    SettingsStore::SetString(PREF_LAST_LOCALE, locale);
    if (!SettingsStore::HasKey(PREF_LANG_PACK)) ChooseByLocale(selection, device);
}

// Activation

/// The built-in language behind a choice. English texts lie under those of a pack.
void SetPriorityLanguage(LanguageState& state, const Text& name) {
    // Null leaves the state untouched, unlike an empty name, which resets the priority.
    if (!name) return;
    state.priorityLanguage = -1;
    const bool toJapanese = name == TARVEX_JAPANESE;
    if (state.language == ENGLISH && toJapanese) state.priorityLanguage = JAPANESE;
    // A pack's file name and TARVEX_ENGLISH both lead here, so a pack gets English beneath it. An
    // empty name keeps the -1 from above.
    if (state.language == JAPANESE && !toJapanese && !name.IsEmpty()) state.priorityLanguage = ENGLISH;
    if (state.IsJapanese()) state.texts = state.softLabels = nullptr;
}

struct PackData {
    std::optional<Bytes> main, partial;
};

PackData ReadSystemPack(const Text& name) {
    const JarInflater archive(Storage::Read(Storage::MEDIA_RESOURCE, kArchive));
    const std::vector<Text> files = name.Split(u",");
    // A name without a comma has no partial file. If the archive lacks the main file, main stays
    // empty, and Activate reports that there is no such pack.
    return {archive.GetData(files[0]), files.size() > 1 ? archive.GetData(files[1]) : std::nullopt};
}

void ApplyFontScale() {
    // Asks for the state in force and takes no pack as an argument, because Activate has it run
    // once the draft is gone, committed or not.
    const StateRef state = Current();
    CallHook(GetHooks().setFontScale, state->pack ? state->pack->scale : 100, 0);
}

void StoreOwnPack(const Text& location, const Bytes& data) {
    // The question comes once for a new location; saving the same one again keeps the earlier
    // answer. Without a confirm hook the answer is no.
    if (SettingsStore::GetString(PREF_CUSTOM_LANG_LOCATION) != location) {
        const auto& confirm = GetHooks().confirm;
        const bool send = confirm && confirm(u"Message",
                                             u"Data downloaded.\nUpload language pack and creator's name to "
                                             u"Tarvexsoft for sharing?\nNo personal data will be sent.");
        SettingsStore::SetInt(PREF_CUSTOM_LANG_SEND, send);
    }
    // The file is written before its location is stored, so an exception here leaves the old
    // location in the settings.
    Storage::Write(Storage::MEDIA_DATAFOLDER, CUSTOM_LANG_FILE, data);
    SettingsStore::SetString(PREF_CUSTOM_LANG_LOCATION, location);
}

/// Null for no pack.
std::shared_ptr<const LanguagePack> ReadPack(const PackData& data, bool own) {
    if (!data.main) return nullptr;
    const std::shared_ptr<LanguagePack> pack = ReadLanguagePack(*data.main, data.partial);
    // An exception and not null, since null stands for a choice without a pack. SetLanguagePack
    // shows this message for an own pack.
    if (IsSwitchedOff(pack->code)) throw Exception(u"This game can't show texts in that language.");
    if (own) return pack;
    // Packs of the archive get title and author the same way as in GetLanguagePackInfo, so the
    // list and the active pack agree.
    if (const Text title = GetTitle(pack->code)) pack->title = title;
    pack->author = kAuthor;
    return pack;
}

// Author and location of an own pack are named only if the player agreed to send them. The last
// case reads the language in force, so the call has to come after the commit.
std::vector<Text> PageOf(const Text& name, bool own, const LanguagePack* pack) {
    if (IsBuiltIn(name)) return {name};
    if (pack && own && SettingsStore::GetInt(PREF_CUSTOM_LANG_SEND) == 1)
        return {pack->code, pack->author, URLEncoder::Encode(name)};
    return {GetLanguageCode()};
}

/// False when there is no such pack.
bool Activate(const Text& name, bool own, const std::optional<Bytes>& given, bool save) {
    PackData data{given, {}};
    // An empty or built-in name needs no file and goes on without main data, which leaves the pack
    // null.
    if (!given && !name.IsEmpty() && !IsBuiltIn(name)) {
        data = own ? PackData{Storage::Read(Storage::MEDIA_DATAFOLDER, CUSTOM_LANG_FILE), {}}
                   : ReadSystemPack(name);
        if (!data.main) return false;
    }
    // Declared before the draft and so run after the draft is gone. It sets the scale of whichever
    // pack is in force by then, also when an exception ends the call.
    const Finally font(ApplyFontScale);
    Draft draft;
    SetPriorityLanguage(*draft, name);
    draft->packFile = name;
    draft->pack = nullptr;
    // Reading a pack may measure text widths for an automatic scale, so the scale of the former
    // pack is taken off first.
    if (data.main) CallHook(GetHooks().setFontScale, 100, 0);
    draft->pack = ReadPack(data, own);
    LoadTables();
    if (save) {
        // Storing comes before the commit: if it throws, the former language stays in force.
        if (own && data.main) StoreOwnPack(name, *data.main);
        SettingsStore::SetString(PREF_LANG_PACK, name);
        // What the player has chosen holds, whatever the device speaks.
        SettingsStore::SetInt(PREF_LANG_MATCH, !name.IsEmpty());
        SettingsStore::Save();
    }
    draft.Commit();
    CallHook(GetHooks().trackPageView, PageOf(name, own, draft->pack.get()));
    if (save) {
        Log::Info(IsBuiltIn(name) ? Text(u"DispatchPageView[SetLanguagePack    MultiType]")
                                  : u"DispatchPageView[SetLanguagePack]");
        CallHook(GetHooks().dispatchPageView);
    }
    return true;
}

/// Without the quotes around it, which may have blanks outside.
Text UnquoteHeader(const Text& cell) {
    const Text trimmed = cell.Trim();
    // At least two characters, or a lone quote would count as both ends.
    const bool quoted = trimmed.Length() >= 2 && trimmed.StartsWith(u"\"") && trimmed.EndsWith(u"\"");
    return quoted ? trimmed.Substring(1, trimmed.Length() - 1) : cell;
}

// Cuts "1.05 - Do not change", as the template writer puts it, down to "1.05". A value without a
// digit or dot gives the fallback.
Text FindVersion(const Text& value, const Text& otherwise) {
    constexpr std::u16string_view kVersion = u"0123456789.";
    const std::size_t begin = value.View().find_first_of(kVersion);
    if (begin == std::u16string_view::npos) return otherwise;
    const std::size_t end = value.View().find_first_not_of(kVersion, begin);
    // If the number ends the value, end is npos, and substr stops at the last character.
    return Text(value.View().substr(begin, end - begin));
}

}  // namespace

// One object for the whole program, made on the first call.
Selection& GetSelection() {
    static Selection selection;
    return selection;
}

// An exact code wins over one that shares just the language: a device with fr-CA takes an fr-FR
// pack if there is none for its country. Among equal hits the last in the list wins, since each
// overwrites the one before. The result points into offered and holds only as long as that list
// doesn't change.
const LanguagePackFile* MatchLocale(const std::vector<LanguagePackFile>& offered, const JLocale& device) {
    const Text language = device.GetLanguage().ToLower();
    Text country = device.GetCountry().ToLower();
    if (language == u"zh") {
        if (country == u"sg") country = u"cn";
        if (country == u"hk" || country == u"mo") country = u"tw";
    }
    // ChooseByLocale then falls back on the first offered language.
    if (Config::LANGUAGE == ENGLISH && language == u"ja") return nullptr;
    const Text exactCode = Concat(language, u"-", country);
    const LanguagePackFile *exact = nullptr, *similar = nullptr;
    for (const LanguagePackFile& pack : offered) {
        const Text code = pack.code.ToLower();
        if (code == exactCode) exact = &pack;
        if (code.Split(u"-").front() == language) similar = &pack;
    }
    return exact ? exact : similar;
}

void Init() {
    UseResourceLanguage = true;
    if (Config::MULTIPLE_PACKAGE) {
        InitStaticFields();
        CallHook(GetHooks().setFontScale, 100, 0);
        SetTranslateEnable(Config::TRANSLATE);
    }
    Register();
    Selection& selection = GetSelection();
    if (!selection.listed) ListLanguages(selection);
    // One offered language with the flag is enough. This has to come before ReadChoice, which
    // drops the stored choice while switchable_ is false.
    for (const LanguagePackFile& pack : selection.offered) {
        const LanguageConfig::Settings settings = selection.config.GetLanguageSettings(pack.code);
        selection.config.switchable_ |= settings.Check(LanguageConfig::Switch);
        selection.config.creatable_ |= settings.Check(LanguageConfig::Create);
    }
    ReadChoice(selection);
    if (const auto formats = Storage::Read(Storage::MEDIA_RESOURCE, u"language_pack_format.txt")) {
        Change([&](LanguageState& state) {
            state.formats = std::make_shared<LangPackFormats>(ReadLangPackFormats(*formats));
        });
        // A choice that can't be loaded is replaced by an empty one and saved, so at the next
        // start ReadChoice goes by the device again.
        if (!SetLanguagePack(SettingsStore::GetString(PREF_LANG_PACK, nullptr), std::nullopt, false))
            SetLanguagePack(nullptr, std::nullopt, true);
    }
    CheckNewLanguage();
    const bool replaying = Storage::IsWriteProtected;
    if ((Config::DEBUG || replaying) && SettingsStore::GetString(u"DEVCMD_FORCE_TRANSLATION") == u"on")
        StartForceTranslation();
}

// The outer list follows the offered languages and the inner one the texts: translations[2][0] is
// the first text in the third language. An exception from a single pack ends the whole call.
std::vector<std::vector<Text>> TranslateIntoEach(std::span<const Text> texts) {
    std::vector<std::vector<Text>> translations;
    for (const LanguagePackFile& each : GetSelection().offered) {
        Draft draft;  // nobody else sees it
        SetPriorityLanguage(*draft, each.file);
        draft->pack = IsBuiltIn(each.file) ? nullptr : ReadPack(ReadSystemPack(each.file), false);
        // TranslateText needs the tables of this language, and they in turn need the pack set
        // above.
        LoadTables();
        std::vector<Text>& translated = translations.emplace_back();
        for (const Text& text : texts)
            translated.push_back(TranslateText(text));
    }
    return translations;
}

bool SetLanguagePack(const Text& name, const std::optional<Bytes>& data, bool save) {
    Log::Info(Concat(u"SetLanguagePack[", name ? name : Text(u"null"), u"]"));
    const bool own = !name.IsEmpty() && !IsBuiltIn(name) && !IsSystemPack(name);
    try {
        return Activate(name, own, data, save);
    } catch (const Exception& error) {
        Log::Info(error);
        const Text message = error.Message().Trim();
        // For other choices a failure is just logged, and false tells the caller.
        if (own)
            CallHook(GetHooks().showInfo, Text(u"Error"),
                     message.IsEmpty() ? Text(u"An error has occurred.") : message);
        return false;
    }
}

// Looks at the top rows only: the first one without a comma, or with a key that doesn't begin with
// "@", ends the search, so the header has to stand first. Empty data gives an empty description,
// without even the author.
LanguagePackInfo GetLanguagePackInfo(ByteView data) {
    LanguagePackInfo info;
    if (data.empty()) return info;
    for (const Text& line : DecodePack(data).Replace(u"\r\n", u"\n").Replace(u"\r", u"\n").Split(u"\n")) {
        // Only the first comma divides, so a title may contain others.
        const int comma = line.IndexOf(u',');
        if (comma < 0) break;
        const Text key = UnquoteHeader(line.Substring(0, comma)).Trim().ToLower();
        const Text value = UnquoteHeader(line.Substring(comma + 1));
        if (!key.StartsWith(u"@")) break;
        if (key == u"@title") info.Title = value;
        if (key == u"@language") info.Code = CleanLanguageCode(value);
        if (key == u"@scale") info.Scale = value;
        if (key == u"@appli") info.Appli = value;
        if (key == u"@version") info.Version = FindVersion(value, info.Version);
    }
    // The title known for a code wins over the one in the file.
    if (const Text title = GetTitle(info.Code)) info.Title = title;
    info.Author = kAuthor;
    return info;
}

// This is the live list with the built-in languages in it, not a copy; it is empty until Init has
// run.
const std::vector<LanguagePackFile>& GetSystemLanguagePackFiles() {
    return GetSelection().offered;
}

// Null as long as no own pack has been saved.
Text GetCustomLanguagePackLocation() {
    return SettingsStore::GetString(PREF_CUSTOM_LANG_LOCATION, nullptr);
}

// Goes by the language in force, so the answer can change with SetLanguagePack. The switchable_
// flag differs: a single offered language can set it for all.
LanguageConfig::Settings GetSettings() {
    return GetSelection().config.GetLanguageSettings(GetLanguageCode());
}

bool IsLanguageSwitch() {
    return GetSettings().Check(LanguageConfig::Switch);
}

bool IsLanguageCreate() {
    return Config::DEBUG;
}

}  // namespace tarvex::Language
