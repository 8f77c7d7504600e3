#pragma once

#include <string>
#include <vector>

namespace pack {

/// A line of a file in `text/english`, with its escapes as they are written.
struct Translation {
    std::string japanese, english;
    std::string place;  // "file:line"
};

/// The lines of all files in the folder, in the order of the files' names. `name` is how errors call it.
std::vector<Translation> ReadTranslations(const std::string& folder, const std::string& name);

/// What the game loads of its texts.
struct TextFiles {
    std::string english;                            // each Japanese text once, with its first translation
    std::string japaneseTemplate, englishTemplate;  // the numbers by which language packs name the texts
};

/// A text keeps the number that it has in `released`, an earlier Japanese template; the others get the next.
TextFiles JoinTexts(const std::vector<Translation>& translations, const std::string& released);

}  // namespace pack
