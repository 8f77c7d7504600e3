/*
 * Compares the English translations with the Japanese literals in the code and gathers one line
 * for each fault. The translations are read first and handed to the language engine, then checked
 * by themselves; next the code is scanned, and finally each translation's file is compared with
 * the folders whose code holds the text. The order matters: judging a literal needs the engine set
 * to English, and judging a place needs the literals of all layers.
 */
#include "tools/english/Check.h"

#include "base/text/LanguageState.h"
#include "host/Files.h"
#include "tools/english/Literals.h"
#include "tools/pack/Texts.h"

#include <algorithm>
#include <cctype>
#include <map>

namespace english {
namespace {

namespace Language = tarvex::Language;
using pack::Translation;
using tarvex::Text;

/// Kana and kanji. Marks such as "・" and "｢" need no translation by themselves.
bool HasJapanese(const Text& text) {
    // The half-width "ｰ" lies between "ｦ" and "ﾝ" and so has to be taken out by hand. The
    // full-width "ー" comes after "ヺ" and is outside the ranges already.
    return std::ranges::any_of(text, [](char16_t c) {
        return (c >= u'ぁ' && c <= u'ゖ') || (c >= u'ァ' && c <= u'ヺ') || (c >= u'一' && c <= u'鿿') ||
               (c >= u'ｦ' && c <= u'ﾝ' && c != u'ｰ');
    });
}

/// The engine itself is asked what is known, so that its rules of spelling hold.
void SpeakEnglish(const std::vector<Translation>& texts, const std::vector<Translation>& softLabels) {
    // The files write a line break as a backslash and an "n", while the literals that are looked
    // up later hold a real one, so it is turned into one here.
    const auto rows = [](const std::vector<Translation>& translations) {
        const auto cell = [](const std::string& text) { return Text::FromUtf8(text).Replace(u"\\n", u"\n"); };
        std::vector<std::vector<Text>> result;
        for (const Translation& text : translations)
            result.push_back({cell(text.japanese), cell(text.english)});
        return result;
    };
    Language::Change([&](Language::LanguageState& state) {
        state.priorityLanguage = Language::ENGLISH;
        Language::SetTextTable(rows(texts));
        Language::SetSoftLabelTable(rows(softLabels));
    });
}

/// However its lines are broken.
std::string InOneLine(std::string text) {
    // The parts are joined without a space: "ab<br>cd" and "ab\ncd" both become "abcd". Literals
    // and translations must both go through this before they are compared.
    for (const std::string_view end : {"\n", "\\n", "<br>"}) {
        for (std::size_t at; (at = text.find(end)) != text.npos;)
            text.erase(at, end.size());
    }
    return text;
}

/// As in "<pic=idea>ideas".
bool HasPictureAtWord(const std::string& text) {
    for (std::size_t at = 0; (at = text.find("<pic=", at)) != text.npos;) {
        // Goes on behind the ">", which for "<pic=idea>ideas" is index 10, the "i". Without a ">"
        // the minimum gives the end of the text, so the loop stops instead of wrapping round to
        // the start.
        at = std::min(text.find('>', at), text.size() - 1) + 1;
        if (at < text.size() && std::isalpha(static_cast<unsigned char>(text[at]))) return true;
    }
    return false;
}

/// That has a file of its own: "store" for `game/store/map/GameMap.cpp`, "boot" for `game/screens/boot/…`.
std::string FolderOf(const std::string& file) {
    std::string_view rest = file;
    if (rest.starts_with("game/")) {
        rest.remove_prefix(5);
        if (rest.starts_with("screens/")) rest.remove_prefix(8);
    } else if (!rest.starts_with("online/")) {
        return "engine";
    }
    // "online" keeps its first part and so is a folder of its own, while the other layers outside
    // of `game/` have become "engine" above.
    return std::string(rest.substr(0, rest.find('/')));
}

// Good for one run, since `Run` moves the faults out.
class Checker {
  public:
    explicit Checker(std::string root) : root_(std::move(root)) {}

    std::vector<std::string> Run() {
        const std::vector<Translation> texts = Translations("content/text/english");
        SpeakEnglish(texts, Translations("content/text/xls/english.lproj"));
        for (const Translation& text : texts)
            CheckTranslation(text);
        for (const char* layer : {"game", "online", "framework", "base", "host"}) {
            for (const std::string& file : host::files::List(root_ + "/" + layer)) {
                if (file.ends_with(".cpp") || file.ends_with(".h"))
                    CheckCode(std::string(layer) + "/" + file);
            }
        }
        // Has to wait until all code is read: a folder that isn't scanned yet would look as if it
        // didn't show the text.
        for (const Translation& text : texts)
            CheckPlace(text);
        return std::move(faults_);
    }

  private:
    std::vector<Translation> Translations(const std::string& folder) const {
        return pack::ReadTranslations(root_ + "/" + folder, folder);
    }

    std::string Content(const std::string& file) const {
        // For a file that can't be read, `value` throws, which ends the whole check.
        const auto bytes = host::files::Read(root_ + "/" + file).value();
        return {bytes.begin(), bytes.end()};
    }

    void CheckTranslation(const Translation& text) {
        // The first translation of a Japanese text stays in the map and later ones are measured
        // against it. The first meets itself here and so passes; repeating the same English is no
        // fault either.
        const Translation& first = first_.try_emplace(text.japanese, text).first->second;
        if (first.english != text.english) {
            faults_.push_back(text.place + ": " + text.japanese + " is \"" + text.english +
                              "\" here, but \"" + first.english + "\" in " + first.place);
        }
        if (HasJapanese(Text::FromUtf8(text.english)))
            faults_.push_back(text.place + ": the English text holds Japanese");
        if (HasPictureAtWord(text.english))
            faults_.push_back(text.place + ": no space between a picture and the word after it");
        // One direction alone is a fault: English may leave out an argument that the Japanese has,
        // but can't ask for one that isn't there.
        for (const char* argument : {"<0>", "<1>", "<2>", "<3>", "<r>", "<name>"}) {
            const auto has = [&](const std::string& in) { return in.find(argument) != in.npos; };
            if (has(text.english) && !has(text.japanese))
                faults_.push_back(text.place + ": the Japanese text has no " + argument);
        }
    }

    void CheckCode(const std::string& file) {
        // This makes an entry even if the file has no literals, so `CheckPlace` knows the folder.
        std::string& shown = shown_[FolderOf(file)];
        for (const Literal& literal : FindShownLiterals(Content(file))) {
            if (file.starts_with("game/")) CheckText(file, literal.line, Text::FromUtf8(literal.text));
            // The zero byte keeps a search from matching across two literals: "ab" and "cd" are
            // stored apart, so "bc" isn't found. Texts of the other layers are gathered too,
            // though a missing translation is reported for `game/` alone.
            shown += InOneLine(literal.text) + '\0';
        }
    }

    /// A text of the code stands in the file of a folder that shows it.
    void CheckPlace(const Translation& text) {
        const std::string file = text.place.substr(text.place.rfind('/') + 1);
        const auto own = shown_.find(file.substr(0, file.find('.')));
        if (own == shown_.end()) return;  // a table's
        const auto shows = [japanese = InOneLine(text.japanese)](const auto& folder) {
            return folder.second.find(japanese) != std::string::npos;
        };
        // A text that no folder shows is no fault here, nor is one that several show, if its own
        // is among them. Otherwise the first folder in alphabetical order is named. Part of a
        // longer literal is enough for a match.
        const auto user = std::ranges::find_if(shown_, shows);
        if (user != shown_.end() && !shows(*own))
            faults_.push_back(text.place + ": " + text.japanese + " belongs to " + user->first + ".txt");
    }

    void CheckText(const std::string& file, int line, const Text& text) {
        // What counts is the result: a text is reported if Japanese is left after the engine has
        // translated it.
        if (!HasJapanese(text) || !HasJapanese(Language::TranslateText(text, true))) return;
        // Breaks and tabs are written as escapes again, so that the fault stays on one line.
        const Text written = text.Replace(u"\n", u"\\n").Replace(u"\t", u"\\t");
        faults_.push_back(file + ":" + std::to_string(line) + ": no English for: " + written.ToUtf8());
    }

    std::string root_;
    std::map<std::string, Translation> first_;
    std::map<std::string, std::string> shown_;  // all texts of a folder
    std::vector<std::string> faults_;
};

}  // namespace

std::vector<std::string> Check(const std::string& root) {
    return Checker(root).Run();
}

}  // namespace english
