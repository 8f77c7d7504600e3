#pragma once

#include "base/text/Language.h"
#include "base/text/LanguagePack.h"

namespace tarvex::Language {

struct ForcedTranslation;

/// All that a translation depends on. Never changed once it is published, so that any thread may go on with
/// the one it has while the language changes.
struct LanguageState {
    int language = 0;           // chosen at the first start
    int priorityLanguage = -1;  // the chosen built-in language, which overrides it
    bool translate = true;

    std::shared_ptr<const TextMap> texts, softLabels;  // loaded for the game; may be null
    std::shared_ptr<const LanguagePack> pack;          // null without a pack
    std::unordered_set<Text> defines;                  // keys of the texts that the pack changed
    Text packFile;                                     // the active choice
    std::shared_ptr<const LangPackFormats> formats;    // of the data files that packs translate

    std::shared_ptr<const std::vector<ForcedTranslation>> forced;  // null while it is off

    // For the language code; made when the state is published.
    std::shared_ptr<const TextMap> multiLang, console;

    int Number() const noexcept { return priorityLanguage != -1 ? priorityLanguage : language; }
    bool IsJapanese() const noexcept { return Number() == JAPANESE; }
    bool IsHindi() const { return Code() == u"hi"; }
    Text Code() const {
        if (pack && !pack->code.IsEmpty()) return pack->code;
        return IsJapanese() ? Text(u"ja-JP") : Text(u"en-US");
    }
};

using StateRef = std::shared_ptr<const LanguageState>;

/// The state as this thread is to see it.
StateRef Current();

/// Whether this thread sees a state that the others don't.
bool IsDraft();
/// Of the current state, without its lock: asked for every text that is drawn.
bool IsHindi();

/// The state that all threads see from now on; null = the first one is to be made anew.
void Publish(const StateRef& state);

/// Changes the language on the main thread. Until Commit only this thread sees the new state, so that the
/// files of the new language are found while the others go on with the old one. Without Commit nothing has
/// happened.
class Draft {
  public:
    Draft();
    ~Draft();
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    LanguageState* operator->() const noexcept { return state_.get(); }
    LanguageState& operator*() const noexcept { return *state_; }
    void Commit();

  private:
    std::shared_ptr<LanguageState> outer_, state_;
};

/// Runs a change as a draft of its own or, inside one, as part of it.
void Change(const std::function<void(LanguageState&)>& change);

/// A change that loads "softkey.txt" and "text.txt" from the data archive, through the pack of the state that
/// it changes, or runs the loader registered in place of that. A missing archive or entry leaves its table as
/// it is.
void LoadTables();

}  // namespace tarvex::Language
