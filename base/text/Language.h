#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/text/LanguageConfig.h"

#include <concepts>
#include <cstdint>
#include <exception>
#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace port {
class JLocale;
}
namespace tarvex {
class Graphics;
}

/// Every visible text is written in Japanese in the code and comes out in the player's language here.
/// Translation works on any thread; languages are changed on the main thread only.
namespace tarvex::Language {

// Translation

/// The text in the current language, its placeholders <0>, <1>… filled by the TAB-separated arguments, which
/// are translated too.
Text LT(const Text& text, const Text& arguments = nullptr);
Text LT(const Text& text, std::int64_t argument);
template <std::integral T>
Text LT(const Text& text, T argument) {
    return LT(text, static_cast<std::int64_t>(argument));
}
Text LT(const Text& text, const std::exception& error);

/// One text without placeholders. With tabCheck, a text of several parts between TABs that is unknown as a
/// whole is translated part by part.
Text TranslateText(const Text& text, bool tabCheck = true);
Text TranslateSoftLabel(const Text& label);
/// The text itself when the console table doesn't know it.
Text TranslateConsoleText(const Text& text);
/// The same with the table of texts that the library has in several languages.
Text TranslateBuiltInMultiLangText(const Text& text);

bool TranslateEnable();
void SetTranslateEnable(bool enable);

/// What each language on offer makes of these texts.
std::vector<std::vector<Text>> TranslateIntoEach(std::span<const Text> texts);

// The current language

enum class Languages {
    Japanese,
    English,
    Chinese,
    TraditionalChinese,
    Korean,
    Thai,
    French,
    German,
    Italian,
    Spanish,
    Portuguese,
    Russian,
    Arabic,
    Hindi,
    Turkish,
    Other,
};
inline constexpr int JAPANESE = 0;
inline constexpr int ENGLISH = 1;

/// Stand for the built-in languages where otherwise the name of a pack file stands.
inline constexpr char16_t TARVEX_JAPANESE[] = u"*Japanese";
inline constexpr char16_t TARVEX_ENGLISH[] = u"*English";

/// The language number: JAPANESE, or ENGLISH for every other language, packs included.
int Get();
/// The same for a device that speaks this, unless a built-in language is chosen.
int Get(const port::JLocale& device);
bool Japanese();
bool English();
/// The code of the active pack, else "ja-JP" or "en-US". Whatever depends on the real language goes by it.
Text GetLanguageCode();
Languages GetLanguage();
bool IsJapaneseStyleCalendar();
bool IsJapaneseStyleTextLayout();
bool IsUSA();
/// Whether the installed application is the Japanese edition.
bool JapanesePackage();
/// "Japanese.lproj" or "English.lproj": where the files of a language number lie.
Text GetFolder(int language);
Text GetFolder();

LanguageConfig::Settings GetSettings();
/// The player may change the language in the game.
bool IsLanguageSwitch();
bool IsLanguageCreate();

/// Whether this thread's look-ups of packaged files may use the folders of the language pack:
/// `Temporarily off(Language::UseResourceLanguage, false);`
inline thread_local bool UseResourceLanguage = true;

// Start-up and choice of a language

/// Gives the packages below this one their translation. Before everything else that reads a file or a text.
void Register();
/// Reads the languages on offer and activates the player's. Called once, before the first screen.
void Init();
void InitStaticFields();
/// Called after each update of the application with its count of frames: drops translations out of use.
void RemoveExpiredTranslateCache(int totalFrames);

/// A choice of the language list.
struct LanguagePackFile {
    Text title;
    Text file;  // TARVEX_JAPANESE, TARVEX_ENGLISH, one pack file or two joined by a comma
    Text code;
};

/// The header of a pack.
struct LanguagePackInfo {
    Text Author, Code, Title, Appli, Version, Scale;
};

/// Activates a built-in language, a pack of the language archive, the player's own pack (by its location; its
/// bytes are read from the data folder unless given) or, by an empty or null name, none. On false all is as
/// it was before.
bool SetLanguagePack(const Text& name, const std::optional<Bytes>& data, bool save);
LanguagePackInfo GetLanguagePackInfo(ByteView data);

const std::vector<LanguagePackFile>& GetSystemLanguagePackFiles();
/// The file of the active choice; null until one is made.
Text GetLanguagePackFile();
/// Where the player's own pack came from; null when there is none.
Text GetCustomLanguagePackLocation();
/// The resource folders of the active pack, the most specific first; empty without a pack.
std::vector<Text> GetLanguagePackFolders();
/// The name of a language in that language; null for one without an own title.
Text GetTitle(const Text& code);

/// A packaged data file as the active pack translates it.
Bytes ConvertLanguagePack(const Text& file, Bytes data);

/// Loads "softkey.txt" and "text.txt", or calls the loader registered in place of that.
void LoadTranslateTable();
void RegistTranslateTable(std::function<void()> loader);
/// What a loader sets: rows of a Japanese text and its translation.
void SetTextTable(std::span<const std::vector<Text>> rows);
void SetSoftLabelTable(std::span<const std::vector<Text>> rows);
inline void ClearTextTable() {
    SetTextTable({});
}
inline void ClearSoftLabelTable() {
    SetSoftLabelTable({});
}

// The notice that there are new languages

void CheckNewLanguage();
void SetNewLanguageState(int state);
/// The player has seen the list of languages.
void SaveNewLanguage();
void DeleteNewLanguage();
/// The small animated label while the notice is up; a frame of -1 follows the animation.
void DrawNewLanguage(Graphics& g, int x, int y, int yFrame = -1, int sebFrame = -1);

// Hindi

/// Hindi texts are drawn with a font in the Chanakya encoding. Any other text comes back as it is.
Text UnicodeToChanakya(const Text& text);
/// Switched off while the parts of an encoded text are measured and drawn.
inline thread_local bool UnicodeToChanakyaEnable = true;

// Packs for translators

struct LanguagePackTemplate {
    Text file;      // the name for the pack
    Text orgData;   // what is left to translate
    Text copyData;  // what was carried over from a packaged pack; null unless separated
};

/// A pack to be filled in, with the translations at hand.
LanguagePackTemplate MakeLangPackTemplate(bool japanese, int version, bool separate = false);

// For developers

void StartForceTranslation();

}  // namespace tarvex::Language
