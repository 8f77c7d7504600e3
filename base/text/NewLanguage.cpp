/*
 * Decides whether to draw a mark for new languages by comparing the stored number of language pack
 * files with the present one. CheckNewLanguage settles this once per run, DrawNewLanguage draws
 * only while the state is DISP, and SaveNewLanguage stores the count and ends the display.
 */
#include "base/io/SettingsStore.h"
#include "base/port/Log.h"
#include "base/text/LanguageHooks.h"
#include "base/text/LanguageSelection.h"

namespace tarvex::Language {
namespace {

constexpr int LANGUAGENEW_STATE_INIT = 0;  // not examined in this run
constexpr int LANGUAGENEW_STATE_NONE = 1;
constexpr int LANGUAGENEW_STATE_DISP = 2;

int newState = LANGUAGENEW_STATE_INIT;
int newFrame = 0;

int CountLanguages() {
    return static_cast<int>(GetSystemLanguagePackFiles().size());
}

}  // namespace

void CheckNewLanguage() {
    if (newState != LANGUAGENEW_STATE_INIT) return;
    newState = LANGUAGENEW_STATE_DISP;
    if (!SettingsStore::HasKey(PREF_LANG_NEW)) {
        Log::Info(Concat(PREF_LANG_NEW, u" not found"));
        return;
    }
    Log::Info(Concat(PREF_LANG_NEW, u" found"));
    const int before = SettingsStore::GetInt(PREF_LANG_NEW);
    Log::Info(Concat(u"[CheckNewLanguage]    langs.Length(", CountLanguages(), u")    prev(", before, u")"));
    // A missing key has already left the mark on. With 5 stored, 6 files keep it on, while 5 or
    // fewer turn it off.
    if (before >= CountLanguages()) newState = LANGUAGENEW_STATE_NONE;
}

void SetNewLanguageState(int state) {
    newState = state;
}

void SaveNewLanguage() {
    newState = LANGUAGENEW_STATE_NONE;
    SettingsStore::SetInt(PREF_LANG_NEW, CountLanguages());
    SettingsStore::Save();
    Log::Info(Concat(u"SaveNewLanguage(", PREF_LANG_NEW, u", ", CountLanguages(), u")"));
}

void DeleteNewLanguage() {
    SettingsStore::DeleteKey(PREF_LANG_NEW);
    SettingsStore::Save();
}

void DrawNewLanguage(Graphics& g, int x, int y, int yFrame, int sebFrame) {
    if (newState != LANGUAGENEW_STATE_DISP) return;
    newFrame = (newFrame + 1) % 16;
    // -1 selects the own counter, which runs from 0 to 15. The whole-number division by 8 below
    // then lowers y by 0 for frames 0 to 7 and by 1 for 8 to 15.
    if (yFrame == -1) yFrame = newFrame;
    if (sebFrame == -1) sebFrame = newFrame;
    if (GetHooks().drawNewText)
        GetHooks().drawNewText(g, static_cast<float>(x) - 0.5f, static_cast<float>(y - yFrame / 8 + 16),
                               sebFrame, 0.75f);
}

}  // namespace tarvex::Language
