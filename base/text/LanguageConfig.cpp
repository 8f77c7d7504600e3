/*
 * Turns the text of a language configuration into entries per language code and answers what a
 * language is allowed. Load walks the lines, keeps track of the section it is in and hands value
 * lines to ReadValue, which fills version_, flag_ and settings_. GetLanguageSettings looks a code
 * up there and closes the gaps with the global flag and the defaults of the build. Those defaults
 * depend on enable_, which Load doesn't set, so it has to be right before settings are asked for.
 */
#include "base/text/LanguageConfig.h"

#include "base/port/Config.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"

#include <algorithm>
#include <optional>

namespace tarvex {
namespace {

/// What stands in square brackets on the line, in lower case and without blanks; null without brackets.
Text HeaderOf(const Text& line) {
    const int begin = line.IndexOf(u'['), end = line.IndexOf(u']', begin + 1);
    if (begin < 0 || end < 0) return nullptr;
    TextBuilder header;
    for (const char16_t c : line.Substring(begin + 1, end).ToLower()) {
        if (c != u' ' && c != u'\t') header.Add(c);
    }
    return header.Build();
}

/// The build code behind a section's name, "" for none; nothing when the header is another.
std::optional<Text> BuildCode(const Text& header, std::u16string_view section) {
    // One sign may stand between the section's name and the code: "globalsettings:ja" leaves
    // ":ja", which gives "ja", while "globalsettings:fr" is no header at all.
    if (!header.StartsWith(section)) return std::nullopt;
    const Text rest = header.Substring(static_cast<int>(section.size()));
    if (rest.Length() <= 1) return Text(u"");
    const Text code = rest.Substring(rest.Length() - 2);
    const bool known = code == u"ja" || code == u"en" || code == u"mu";
    return known && rest.Length() <= 3 ? std::optional(code) : std::nullopt;
}

Text RunningBuild() {
    return Config::LANGUAGE == Language::JAPANESE  ? Text(u"ja")
           : Config::LANGUAGE == Language::ENGLISH ? Text(u"en")
                                                   : Text(u"mu");
}

std::optional<int> ReadInt(const Text& value) {
    if (value.IsEmpty()) return -1;
    try {
        return port::Parse<int>(value);
    } catch (const Exception&) {
        return std::nullopt;
    }
}

std::optional<int> ReadFlag(const Text& value) {
    if (value.IsEmpty()) return LanguageConfig::Empty;
    // The words add up as bits: "switch|create" gives 1 | 2 = 3. One unknown word spoils the whole
    // value, so a misspelt flag makes Load throw instead of being half applied.
    int flag = 0;
    for (const Text& word : StringUtil::Split(value.ToLower(), u"|", true)) {
        if (word == u"switch")
            flag |= LanguageConfig::Switch;
        else if (word == u"create")
            flag |= LanguageConfig::Create;
        else if (word == u"disable")
            flag |= LanguageConfig::Disable;
        else
            return std::nullopt;
    }
    return flag;
}

struct Defaults {
    int priority, flag;
};

/// What a build allows when the configuration says nothing of a language.
Defaults DefaultsOf(const Text& language, bool hasArchive) {
    constexpr int kAll = LanguageConfig::Switch | LanguageConfig::Create;
    const bool ja = language == u"ja", en = language == u"en";
    if (Config::LANGUAGE == Language::JAPANESE || (Config::LANGUAGE == -1 && !Config::LANG_EN_ENABLE))
        return {ja && hasArchive ? 200 : 0, ja ? 0 : LanguageConfig::Disable};
    // With an archive English leads with 200, Japanese follows with 100 and other languages get 0;
    // without one, just English stays enabled.
    if (Config::LANGUAGE == Language::ENGLISH) {
        if (hasArchive) return {en ? 200 : ja ? 100 : 0, kAll};
        return {0, en ? 0 : LanguageConfig::Disable};
    }
    if (Config::LANGUAGE != -1) return {0, 0};
    const bool current = (en && Language::English()) || (ja && Language::Japanese());
    if (hasArchive) return {current ? 200 : en || ja ? 100 : 0, kAll};
    return {current ? 200 : 0, current ? 0 : LanguageConfig::Disable};
}

}  // namespace

void LanguageConfig::Load(ByteView source) {
    settings_.clear();
    flag_ = Empty;
    Section section = Section::None;
    bool hasGlobal = false, hasLanguage = false;
    // A section without a build code counts only while none of its kind has applied, so one for
    // the running build must stand before it to replace it. In the other order both are read and
    // the later values win.
    const auto enter = [&](const Text& build, bool& had, Section entered) {
        const bool applies = build.IsEmpty() ? !had : build == RunningBuild();
        had |= applies;
        section = applies ? entered : Section::None;
    };

    int number = 0;
    for (const Text& piece : StringUtil::GetString(source).Split(u"\n")) {
        if (piece.IsEmpty()) continue;
        ++number;
        const Text line = piece.Trim();
        if (line.IsEmpty() || line.StartsWith(u";")) continue;
        const Text header = HeaderOf(line);
        if (header == u"config") {
            section = Section::Config;
        } else if (const auto global = BuildCode(header, u"globalsettings")) {
            enter(*global, hasGlobal, Section::Global);
        } else if (const auto language = BuildCode(header, u"languagesettings")) {
            enter(*language, hasLanguage, Section::Language);
        } else if (section != Section::None && !ReadValue(section, line)) {
            throw port::FormatException(
                Concat(u"Failed to load language setting.\r\n", number, u":", line.Replace(u"\t", u" ")));
        }
    }
    // Equal priorities are told apart by position, the earlier entry getting more: two entries
    // with 200 become 202 and 201. Written priorities lie 100 apart, so with up to 100 entries
    // this bonus doesn't reorder different ones.
    for (std::size_t i = 0; i < settings_.size(); ++i)
        settings_[i].priority_ =
            port::SaturatingAdd(settings_[i].priority_, static_cast<int>(settings_.size() - i));
}

bool LanguageConfig::ReadValue(Section section, const Text& line) {
    const int equals = line.IndexOf(u'=');
    if (equals <= 0) return false;
    const Text key = line.Substring(0, equals).Trim().ToLower(), value = line.Substring(equals + 1).Trim();
    if (section == Section::Config) {
        // An unknown key passes the present value through, so it counts as well-formed and changes
        // nothing.
        const std::optional<int> version = key == u"version" ? ReadInt(value) : version_;
        version_ = version.value_or(version_);
        return version.has_value();
    }
    if (section == Section::Global) {
        const std::optional<int> flag = key == u"flag" ? ReadFlag(value) : flag_;
        flag_ = flag.value_or(flag_);
        return flag.has_value();
    }
    if (key == u"code") {
        // An exclamation mark disables the language: "!fr" becomes the entry "fr" with flag 4.
        // Each code line opens a new entry, which the priority and flag lines after it fill.
        const bool disabled = value.Contains(u"!");
        settings_.push_back({value.Replace(u"!", u"").Trim().ToLower(), -1, disabled ? Disable : Empty});
        return true;
    }
    if (key != u"priority" && key != u"flag") return true;
    if (settings_.empty()) return false;
    Settings& entry = settings_.back();
    if (key == u"priority") {
        const std::optional<int> priority = ReadInt(value);
        entry.priority_ = port::SaturatingMultiply(priority.value_or(0), 100);
        return priority.has_value();
    }
    const std::optional<int> flag = ReadFlag(value);
    // Empty has all its low bits set, so adding to it with | would leave 255; the first flag
    // replaces it instead. After "!fr" a line "flag=switch" gives 4 | 1 = 5, and the language
    // stays disabled.
    entry.flag_ = entry.flag_ == Empty ? flag.value_or(Empty) : entry.flag_ | flag.value_or(0);
    return flag.has_value();
}

LanguageConfig::Settings LanguageConfig::GetLanguageSettings(const Text& languageCode) const {
    const Text code = languageCode.Trim().ToLower();
    const Text language = code.Split(u"-").front();
    const auto find = [&](const Text& wanted) {
        // Searching from the end lets the last of several entries with the same code win.
        return std::find_if(settings_.rbegin(), settings_.rend(),
                            [&](const Settings& each) { return each.code_ == wanted; });
    };
    auto found = find(code);
    // "pt-br" falls back to an entry for "pt"; the code_ of the result is then "pt".
    if (found == settings_.rend()) found = find(language);
    Settings settings = found == settings_.rend() ? Settings{code, -1, Empty} : *found;

    const Defaults defaults = DefaultsOf(language, enable_);
    if (settings.flag_ == Empty) settings.flag_ = flag_ == Empty ? defaults.flag : flag_;
    if (settings.priority_ == -1) settings.priority_ = defaults.priority;
    return settings;
}

}  // namespace tarvex
