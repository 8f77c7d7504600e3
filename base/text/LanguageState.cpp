#include "base/text/LanguageState.h"

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/strings/JLocale.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/LanguageHooks.h"
#include "base/text/TranslateCache.h"

#include <atomic>
#include <mutex>

namespace tarvex::Language {
namespace {

thread_local std::shared_ptr<LanguageState> draft;

std::mutex publishedMutex;
std::atomic<bool> isPublishedHindi = false;

/// Only with publishedMutex.
StateRef& Published() {
    static StateRef& state = *new StateRef;  // outlives the workers that translate
    return state;
}

StateRef GetPublished() {
    const std::lock_guard lock(publishedMutex);
    return Published();
}

/// Only with publishedMutex.
void SetPublished(const StateRef& state) {
    Published() = state;
    isPublishedHindi = state && state->IsHindi();
    TranslateCache::StartOver(state);
}

int ChooseLanguage() {
    if (Config::LANGUAGE != -1) return Config::LANGUAGE;
    return Config::LANG_EN_ENABLE && Config::TRANSLATE ? Get(JLocale::GetDefault()) : JAPANESE;
}

/// The tables of a language code, taken over from the state before when that has the same.
void Complete(LanguageState& state, const LanguageState* before) {
    if (before && before->Code() == state.Code() && before->IsJapanese() == state.IsJapanese()) {
        state.multiLang = before->multiLang;
        state.console = before->console;
        return;
    }
    state.multiLang = std::make_shared<TextMap>(MakeBuiltInMultiLangTable(state.Code(), state.IsJapanese()));
    state.console = std::make_shared<TextMap>(LoadConsoleTexts(state.Code(), state.IsJapanese()));
}

}  // namespace

StateRef Current() {
    if (draft) return draft;
    if (StateRef state = GetPublished()) return state;
    // Reading files asks for the language again: that is answered by the state in the making.
    const auto first = std::make_shared<LanguageState>();
    const Temporarily visible(draft, first);
    first->language = ChooseLanguage();
    Complete(*first, nullptr);
    const std::lock_guard lock(publishedMutex);
    if (!Published()) SetPublished(first);  // another thread may have been faster
    return Published();
}

void Publish(const StateRef& state) {
    const std::lock_guard lock(publishedMutex);
    SetPublished(state);
}

bool IsHindi() {
    return draft ? draft->IsHindi() : isPublishedHindi.load(std::memory_order_relaxed);
}

bool IsDraft() {
    return draft != nullptr;
}

Draft::Draft() : outer_(draft), state_(std::make_shared<LanguageState>(*Current())) {
    draft = state_;
}

Draft::~Draft() {
    draft = outer_;
}

void Draft::Commit() {
    Complete(*state_, GetPublished().get());
    Publish(std::make_shared<LanguageState>(*state_));
    if (GetHooks().clearTextLayouts) GetHooks().clearTextLayouts();
}

void Change(const std::function<void(LanguageState&)>& change) {
    if (draft) return change(*draft);
    Draft own;
    change(*own);
    own.Commit();
}

Hooks& GetHooks() {
    static Hooks& hooks = *new Hooks;  // outlives the workers that translate
    return hooks;
}

}  // namespace tarvex::Language
