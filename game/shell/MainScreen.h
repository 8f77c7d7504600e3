#pragma once

#include "base/types/Point.h"
#include "framework/core/TfFormBase.h"
#include "game/Prelude.h"

namespace tarvex::framework {
class TfMapChip;
}

namespace game {

class MapChip;

/// What the simulation knows of the main screen, and may ask of it.
class MainScreen {
  public:
#define STATE(value, name, left, right)                                           \
    static constexpr FormState name {                                             \
        value, u"" #name, u"game.GameForm", TfSoftLabel::left, TfSoftLabel::right \
    }
    STATE(0, STATE_MAIN, NONE, MENU);
    STATE(1, STATE_ERROR, NONE, NONE);
    STATE(2, STATE_CONFIG, EMPTY, MODORU);
    STATE(3, STATE_CAPTURE, EMPTY, EMPTY);
    STATE(4, STATE_BUILD, NONE, MODORU);
    STATE(5, STATE_BUILD_RANGE, NONE, MODORU);
    STATE(6, STATE_BUILD_AREA, NONE, MODORU);
    STATE(7, STATE_DESTRUCT, NONE, MODORU);
    STATE(8, STATE_REPLACE, NONE, MODORU);
    STATE(9, STATE_EXPAND, NONE, NONE);
    STATE(10, STATE_UNLOCK_ROAD, NONE, NONE);
    STATE(11, STATE_START_CONSTRUCT, NONE, NONE);
    STATE(12, STATE_TUTORIAL, NONE, NONE);
    STATE(13, STATE_SHARE, NONE, MODORU);
    STATE(14, STATE_PLAYER_STORE_EXPAND, NONE, NONE);
    STATE(15, STATE_RIVAL_APPEAR, NONE, NONE);
    STATE(16, STATE_RIVAL_EXPAND, NONE, NONE);
    STATE(17, STATE_MOVE_CAMERA, NONE, NONE);
#undef STATE

    /// Where the map is shown.
    static constexpr int VIEW_X = 0, VIEW_Y = 0;
    static inline int VIEW_W = 240, VIEW_H = 240;

    virtual ~MainScreen() = default;

    /// The one that the simulation speaks to; null until it has been made.
    static MainScreen*& Current() noexcept {
        static MainScreen* current = nullptr;
        return current;
    }
    /// For the next step: looks for any event whose terms hold.
    static void EventCheck() noexcept {
        eventCheck_ = true;
    }
    static bool TakeEventCheck() noexcept {
        return std::exchange(eventCheck_, false);
    }
    /// Whether developers' information is shown.
    static bool IsDrawDebug();

    // These three also work without a main screen, which then counts as being in its main state.
    static bool IsIn(const FormState& state) {
        return Current() ? Current()->IsState(state) : state.Value == STATE_MAIN.Value;
    }
    static void ShowInfo(int id, const Text& argS1) {
        if (Current()) Current()->AddInfoBar(id, argS1);
    }
    static void RedrawMap() {
        if (Current()) Current()->ResetOffscreen();
    }

    /// In the other states the store or a rival is about to change, and only this screen knows.
    bool CanSave() {
        const int state = Form().state_.Value;
        return state == STATE_TUTORIAL.Value || state == STATE_SHARE.Value || state <= STATE_REPLACE.Value;
    }

    /// At the rate at which the game is running.
    static int FramesIn(int seconds);

    /// To push screens from, and to change the state.
    virtual TfFormBase& Form() = 0;
    bool IsState(const FormState& state) {
        return Form().state_.Value == state.Value;
    }

    // Bars. The row of the popup table gives the text, whose "<0>" the argument fills; -1 is no number.
    virtual void AddInfoBar(int id, const Text& argS1 = u"", int argI1 = -1) = 0;
    virtual void AddNotice(int noticeType, int mapId, int charaType, int charaId, int argI4,
                           const Text& argS1) = 0;
    virtual void AddTutorialBar(int id) = 0;
    virtual void AddSpShelfBar(int id, int buildingUid, int spId) = 0;
    /// A null argument means all of that row.
    virtual void DeleteInfoBar(int id, const Text& argS1) = 0;
    virtual void ClearInfoBars() = 0;
    /// Their block of a save. Reading replaces the bars.
    virtual void SerializeInfoBars(OutputStream& stream) const = 0;
    virtual void DeserializeInfoBars(InputStream& stream) = 0;

    /// The look of the map has changed.
    virtual void ResetOffscreen() = 0;
    virtual void StartMoveCamera(TfMapChip& mapChip) = 0;
    /// While the tutorial points at something: the view glides there.
    virtual void GlideTo(const Point& corner) = 0;
    virtual void StopGliding() = 0;
    /// Null until the player touches the map.
    virtual MapChip* TouchedChip() const = 0;
    virtual void ForgetTouch() = 0;
    /// Chips are those of the map that is shown; whoever replaces that makes the screen forget them.
    virtual void ForgetChips() = 0;
    /// Whose litter has a sign in this paint, which can be touched.
    virtual void AddGarbageButton(MapChip& chip) = 0;
    virtual void UpdateStatusBar() = 0;
    /// The weather's overlay follows the day's weather.
    virtual void UpdateCurrentWeather() = 0;

    // Hooks of the world and its camera

    /// Its objects have moved. False when the screen has left its main state: time stops.
    virtual bool FollowWorld() = 0;
    virtual void OnTouchCamera(TouchEvent& e) = 0;
    virtual void OnDynamicRender(Graphics& g) = 0;

    int frame_ = 0;  // steps in this state

  protected:
    static inline bool eventCheck_ = false;
};

}  // namespace game
