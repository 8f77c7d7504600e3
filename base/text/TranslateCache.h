#pragma once

#include "base/text/LanguageState.h"

namespace tarvex::Language {

/// The published state and the translations made with it in the last frames, under one lock. A text that is
/// shown each frame costs one look-up here.
namespace TranslateCache {

struct Key {
    std::u16string_view source, arguments;
    bool tabCheck;

    bool operator==(const Key&) const = default;
};

StateRef GetState();
/// Publishes a state unless there is one; returns the one that holds.
StateRef StartWith(const StateRef& state);
/// Null = to be made anew.
void SetState(const StateRef& state);

/// The translation, or null and the state to make it with (null before the first).
struct Found {
    Text result;
    StateRef state;
};
Found Get(const Key& key);
/// Ignored when the language has changed since.
void Set(const Text& source, const Key& key, const Text& result, const StateRef& state);

/// How many translations have been made so far.
int GetMadeCount();

/// Whether the published language is Hindi; asked for every text that is drawn.
bool IsHindi();

int GetTotalFrames();
/// Drops what hasn't been asked for in the last 20 frames.
void NextFrame(int totalFrames);

}  // namespace TranslateCache
}  // namespace tarvex::Language
