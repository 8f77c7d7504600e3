/*
 * Builds the bars that slide over the main screen, moves them step by step and saves them. The
 * factories fill in a type, from which one of three styles of movement follows. Update then takes
 * the bar from FRAME_IN to HIDE: count_ tells how long the present state has lasted, and the
 * glides run from the position noted at count 0 to the stop. SetStopY may shift that stop at any
 * time. Saving and loading share one list of fields, and IsSound tells whether a bar's state, type
 * and ids can be used.
 */
#include "game/screens/main/InfoBar.h"

#include "base/io/StreamUtil.h"
#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/data/SoundDefine.h"
#include "game/formkit/MyMath.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/screens/main/BottomBar.h"
#include "game/shell/GameView.h"
#include "game/store/AppDraw.h"
#include "resid/uisozai.h"

namespace game {
namespace {

constexpr int kRestoredStayFrames = 90, kFadeFrames = 10, kSlideFrames = 5;

Padding SafeArea() {
    return GameView::GetInstance()->GetBezellessSafeArea();
}

bool IsCharacter(int type, int id) {
    switch (type) {
        case AppDraw::CLERK:
            return Data::clerkData.Find(id);
        case AppDraw::CUSTOMER:
            return Data::customerData.Find(id);
        case AppDraw::RIVAL_CLERK:
            return Data::rivalClerkData.Find(id);
        case AppDraw::ALLIANCE:
            return Data::allianceData.Find(id);
        case AppDraw::EVENT_CUSTOMER:
            return Data::eventCustomerData.Find(id);
    }
    // -1 stands for no character and is accepted; any other type not listed above fails.
    return type == -1;
}

}  // namespace

InfoBar InfoBar::Popup(int id, const Text& argS1, int argI1) {
    InfoBar bar;
    bar.id_ = id;
    bar.popupType_ = Data::popupData[id].type_;
    bar.argS1_ = argS1;
    bar.argI1_ = argI1;
    return bar;
}

InfoBar InfoBar::SpShelf(int id, int buildingUid, int spId) {
    // Goes through Popup, so the id has to be one of popupData; the type found there is then
    // overwritten.
    InfoBar bar = Popup(id, nullptr, buildingUid);
    bar.popupType_ = PopupData::TYPE_SPSHELF;
    bar.argI2_ = spId;
    return bar;
}

InfoBar InfoBar::Notice(int noticeType, int mapId, int charaType, int charaId, int argI4, const Text& argS1) {
    InfoBar bar;
    bar.id_ = noticeType;
    bar.popupType_ = PopupData::TYPE_NOTICE;
    bar.argS1_ = argS1;
    std::tie(bar.argI1_, bar.argI2_, bar.argI3_, bar.argI4_) = std::tuple(mapId, charaType, charaId, argI4);
    return bar;
}

InfoBar InfoBar::Tutorial(int tutorialId) {
    InfoBar bar;
    bar.id_ = tutorialId;
    bar.popupType_ = PopupData::TYPE_TUTORIAL;
    return bar;
}

InfoBar::PopupStyles InfoBar::Style() const noexcept {
    if (popupType_ == PopupData::TYPE_TUTORIAL) return PopupStyles::RightUp;
    return popupType_ == PopupData::TYPE_NOTICE ? PopupStyles::LeftRight : PopupStyles::BottomUp;
}

// --- Its way -----------------------------------------------------------------------------------------------

void InfoBar::SetState(STATE state) noexcept {
    state_ = state;
    // Update takes count 0 as the start of a state, so a state set without this would glide from
    // an old position.
    count_ = 0;
}

void InfoBar::Last(int frames, STATE next) noexcept {
    // A state lasts the given number of calls: with 5, Ease sees counts 0 to 4, and the fifth call
    // moves on.
    if (++count_ >= frames) SetState(next);
}

int InfoBar::Ease(int frames, int from, int to) const noexcept {
    return MyFormEditor::MyMath::GetPosByCos(frames, count_, from, to);
}

void InfoBar::SetStopY(int stopY, bool restarts) noexcept {
    // A resting bar glides again when its stop changes or the caller asks for it: going from 300
    // to 260, Update notes startY_ 300, moves the bar up, and its stay begins anew. In other
    // states only the stop is replaced.
    restarts |= std::exchange(stopY_, stopY) != stopY;
    if (restarts && state_ == STATE::STAY) SetState(STATE::MOVE_TO);
}

bool InfoBar::Update() {
    // Thus true comes only in the step that hides the bar, not in later ones.
    if (state_ == STATE::HIDE) return false;
    // Has to be noted before the style moves pos_.
    if (count_ == 0) std::tie(startX_, startY_) = std::pair(pos_.X, pos_.Y);
    alpha_ = state_ == STATE::FADE_OUT ? Ease(kFadeFrames, 255, 0) : 255;
    switch (Style()) {
        case PopupStyles::BottomUp:
            UpdateBottomUp();
            break;
        case PopupStyles::RightUp:
            UpdateRightUp();
            break;
        case PopupStyles::LeftRight:
            UpdateLeftRight();
            break;
    }
    return state_ == STATE::HIDE;
}

void InfoBar::UpdateBottomUp() {
    pos_.X = (GameView::GetGameWidth() - BarWidth()) / 2;
    if (state_ == STATE::FRAME_IN) {
        pos_.Y = GameView::GetGameHeight() - SafeArea().Bottom - BottomBar::LINE_HEIGHT;
        Last(5, STATE::MOVE_TO);
    } else if (state_ == STATE::MOVE_TO) {
        pos_.Y = Ease(10, startY_, stopY_);
        Last(10, STATE::STAY);
    } else if (state_ == STATE::STAY) {
        Last(stayFrames_, STATE::FADE_OUT);
    } else {
        Last(kFadeFrames, STATE::HIDE);
    }
}

void InfoBar::UpdateRightUp() {
    const int right = GameView::GetGameWidth(), width = Plate()->GetWidth();
    if (state_ == STATE::FRAME_IN) {
        pos_ = {right + Ease(kSlideFrames, 0, -width),
                Res::GetImage(Res::RESUISOZAI_IMG::STATUS_BAR_01)->GetHeight() + 80};
        Last(kSlideFrames, STATE::WAIT);
    } else if (state_ == STATE::WAIT) {
        Last(20, STATE::MOVE_TO);
    } else if (state_ == STATE::MOVE_TO) {
        pos_.Y = Ease(15, startY_, stopY_);
        Last(15, STATE::STAY);
    } else if (state_ == STATE::STAY) {
        pos_.X = right - SafeArea().Right - width;
        // count_ doesn't go up in this state, so no time limit applies: the bar stays until the
        // tutorial is complete.
        if (Data::tutorialData[id_].tutorialState_ == TutorialData::COMPLETE) SetState(STATE::FADE_OUT);
    } else {
        Last(kFadeFrames, STATE::HIDE);
    }
}

void InfoBar::UpdateLeftRight() {
    const int shown = SafeArea().Left, hidden = shown - Plate()->GetWidth();
    if (state_ == STATE::FRAME_IN) {
        pos_ = {hidden, stopY_};
        Last(kSlideFrames, STATE::MOVE_TO);
        // Last changes the state only in the step that ends FRAME_IN, so the sound plays once. A
        // bar sent back to MOVE_TO from its rest makes none.
        if (state_ == STATE::MOVE_TO) AppData::PlaySe(SoundDefine::InfoBar);
    } else if (state_ == STATE::STAY) {
        // The slide ended on count 4 of 5, so X is put in its final place outright.
        pos_.X = shown;
        Last(stayFrames_, STATE::FADE_OUT);
    } else {
        // Leaving takes five steps, so alpha gets no further than count 4 of its ten before the
        // bar is hidden.
        const bool coming = state_ == STATE::MOVE_TO;
        stopX_ = coming ? shown : hidden;
        pos_ = {Ease(kSlideFrames, startX_, stopX_), Ease(kSlideFrames, startY_, stopY_)};
        Last(kSlideFrames, coming ? STATE::STAY : STATE::HIDE);
    }
}

// --- Saving ------------------------------------------------------------------------------------------------

template <class Bar, class Visit>
void InfoBar::VisitFields(Bar& bar, Visit visit) {
    int style = static_cast<int>(bar.Style()), state = static_cast<int>(bar.state_);
    // The order is the layout of the stream, for writing and reading alike. The style is read but
    // dropped, as it follows from popupType_.
    visit(bar.id_, style, bar.popupType_, state, bar.pos_.X, bar.pos_.Y, bar.startX_, bar.stopX_, bar.startY_,
          bar.stopY_, bar.alpha_, bar.argS1_, bar.argS2_, bar.argI1_, bar.argI2_, bar.argI3_, bar.argI4_,
          bar.anim_cnt_);
    // SetState zeroes count_, so a restored bar begins its state over from the saved position.
    if constexpr (!std::is_const_v<Bar>) bar.SetState(static_cast<STATE>(state));
}

void InfoBar::Serialize(OutputStream& stream) const {
    VisitFields(*this, [&](const auto&... fields) { WriteValues(stream, fields...); });
}

void InfoBar::Deserialize(InputStream& stream) {
    VisitFields(*this, [&](auto&... fields) { ReadValues(stream, fields...); });
    // The stay isn't in the stream, so a restored bar gets this one whatever it had before.
    stayFrames_ = kRestoredStayFrames;
}

bool InfoBar::IsSound() const {
    // A restored state was cast from a number in the stream, so it can lie outside the enum. What
    // id_ refers to depends on the type, so notices and tutorials are settled before the look into
    // popupData.
    if (state_ < STATE::HIDE || state_ > STATE::FADE_OUT) return false;
    if (popupType_ == PopupData::TYPE_NOTICE) return IsCharacter(argI2_, argI3_);
    if (popupType_ == PopupData::TYPE_TUTORIAL) return Data::tutorialData.Find(id_);
    return popupType_ >= 0 && popupType_ <= PopupData::TYPE_SPSHELF && Data::popupData.Find(id_);
}

}  // namespace game
