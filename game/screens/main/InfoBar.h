#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "game/Prelude.h"

namespace tarvex {
class Graphics;
class Image;
class Seb;
}  // namespace tarvex

namespace game {

/// A short notice of the main screen: it appears, goes to its place, stays a while and fades.
class InfoBar {
  public:
    enum class STATE { HIDE, FRAME_IN, WAIT, MOVE_TO, STAY, FADE_OUT };
    enum class PopupStyles { RightUp, BottomUp, LeftRight };

    // With a row of the popup table
    static InfoBar Popup(int id, const Text& argS1, int argI1);
    static InfoBar SpShelf(int id, int buildingUid, int spId);
    static InfoBar Notice(int noticeType, int mapId, int charaType, int charaId, int argI4,
                          const Text& argS1);
    static InfoBar Tutorial(int tutorialId);

    int Id() const noexcept { return id_; }
    const Text& ArgS1() const noexcept { return argS1_; }
    /// PopupData::TYPE_*
    int Type() const noexcept { return popupType_; }
    PopupStyles Style() const noexcept;
    STATE State() const noexcept { return state_; }
    bool IsWaiting() const noexcept { return state_ == STATE::HIDE; }
    int GetBarHeight() const;

    void StartFadeIn() noexcept { SetState(STATE::FRAME_IN); }
    /// A bar that has arrived sets out again if that is another place, or if it `restarts`.
    void SetStopY(int stopY, bool restarts = false) noexcept;
    /// True when it is over.
    bool Update();
    void Draw(Graphics& g) const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// It names only what the tables have.
    bool IsSound() const;

  private:
    template <class Bar, class Visit>
    static void VisitFields(Bar& bar, Visit visit);

    void SetState(STATE state) noexcept;
    /// Goes on to the next state in the last of so many frames.
    void Last(int frames, STATE next) noexcept;
    int Ease(int frames, int from, int to) const noexcept;
    void UpdateBottomUp();
    void UpdateRightUp();
    void UpdateLeftRight();

    // How it looks (InfoBarDrawing.cpp)
    const Ref<Image>& Plate() const;
    const Seb& BarSheet() const;
    int BarWidth() const;
    Text MakeText() const;
    void DrawBottomUp(Graphics& g) const;
    void DrawNotice(Graphics& g) const;

    int id_ = 0;  // the popup's row, the notice's type or the tutorial
    int popupType_ = 0;
    STATE state_ = STATE::HIDE;
    int count_ = 0;  // frames in that state
    int stayFrames_ = 75;
    Point pos_;
    int startX_ = 0, stopX_ = 0, startY_ = 0, stopY_ = 0;
    int alpha_ = 255;
    Text argS1_, argS2_;
    int argI1_ = 0, argI2_ = 0, argI3_ = 0, argI4_ = 0;
    int anim_cnt_ = 0;
    mutable Text text_;  // made when it is first drawn
};

}  // namespace game
