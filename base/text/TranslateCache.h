#pragma once

#include "base/text/LanguageState.h"

namespace tarvex::Language {

/// The translations of the last frames. A text that is shown each frame costs one look-up here.
namespace TranslateCache {

struct Key {
    std::u16string_view source, arguments;
    bool tabCheck;

    bool operator==(const Key&) const = default;
};

/// Forgets everything, and keeps only what is made with this state from now on.
void StartOver(const StateRef& state);

/// Null for a translation that has yet to be made.
Text Get(const Key& key);
/// Ignored when the language has changed since.
void Set(const Text& source, const Key& key, const Text& result, const StateRef& state);

/// How many translations have been made so far.
int GetMadeCount();

int GetTotalFrames();
/// Drops what hasn't been asked for in the last 20 frames.
void NextFrame(int totalFrames);

}  // namespace TranslateCache
}  // namespace tarvex::Language
