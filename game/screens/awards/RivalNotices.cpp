/*
 * Builds two notices about a rival store, one for its opening and one for its withdrawal. The
 * layout tables describe each screen and bind its moving parts to fields or draw hooks of the form
 * class, and the Sub classes fill those fields and draw the clerks. For an opening, the
 * constructor picks the rival, Update turns the shared frame_ counter into sheet frames, and
 * OnFinish starts a script event. For a withdrawal, the clerk ids are gathered on construction and
 * OnFinish changes the area's goal.
 */
#include "game/screens/awards/RivalNotices.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/awards/Stage.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/business/RivalManager.h"
#include "game/store/people/BodySet.h"

namespace game::layout::rival_event {

using S = SubFormRivalEvent;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"ライバル店がオープン！"),
    Panel(5, {3, CT, 0, 33, 220, 175}, Win::NINE_SLICE_00),
      Sprite(4, {5, LT, 1, 0, 218, 96}, EvSeb::RIVAL_BACK).Frame(Var<&S::rivalFrame_>),
        Sprite(12, {4, LT, 4, 2, 60, 60}, FxSeb::EFF_CONFETTI_RIVAL).Every(3).Turn(342, 30),
        Sprite(20, {4, LT, 122, 3, 60, 60}, FxSeb::EFF_CONFETTI_RIVAL).Every(3).Turn(10, 20),
        Sprite(22, {4, LT, 39, 3, 60, 60}, FxSeb::EFF_CONFETTI_RIVAL).Every(3).Turn(350, 30),
        Sprite(6, {4, LT, 95, 1, 30, 80}, EvSeb::SCRAP_BALL_LONG).Frame(Var<&S::balloonFrame_>),
        Hook(11, {4, CB}, Call<&S::OnDrawClerk>),
        Sprite(14, {4, LT, 155, 2, 60, 60}, FxSeb::EFF_CONFETTI_RIVAL).Every(3),
      TextBox(9, {5, CM, 0, 46, 176, 46}, u"<0>").Args(Var<&S::explain_>).Space(2),
    Panel(19, {3, LT, 10, 28, 220, 110}, Win::NINE_SLICE_00COVER),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormRivalEvent",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleRivalEvent, 10},
                                   .rootKey = Key::_0});

}  // namespace game::layout::rival_event

namespace game::layout::rival_withdraw {

using S = SubFormRivalWithdraw;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"撤退").Button(Key::_0),
    Panel(6, {3, CM, 0, 12, 217, 180}, Win::NINE_SLICE_00).Clip(),
      Image(5, {6, CT, 0, 0, 218, 96}, Ev::RIVAL_WIN),
        Hook(8, {5, CB, 0, -5}, Call<&S::OnDrawClerk>),
        Balloon(9, {5, LT, 110, 47}, u"そ、そんな…").Typed(1000, false),
      TextBox(7, {6, CM, 0, 46, 187, 54}, u"速報!<br>ライバル店が近隣の地域から<br>撤退しました！").Space(2),
    Panel(10, {3, LT, 11, 27, 218, 108}, Win::NINE_SLICE_00COVER),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormRivalWithdraw",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleRivalWithdraw, 10},
                                   .firstFocus = 3});

}  // namespace game::layout::rival_withdraw

namespace game {

// --- It opens --------------------------------------------------------------------------------------------

SubFormRivalEvent::SubFormRivalEvent() : SubFormEx(layout::rival_event::kLayout) {}

SubFormRivalEventSub::SubFormRivalEventSub() {
    ShowRivalOf(PlayerData::GetInstance().GetAreaId(S::CurrentMapId));
}

SubFormRivalEventSub::SubFormRivalEventSub(int areaId) {
    ShowRivalOf(areaId);
    // Charged on construction, so each notice made this way costs 20 points whether or not it gets
    // as far as OnFinish.
    PlayerData::GetInstance().AddFeverPoint(PlayerData::FEVERID_RIVAL_APPEAR, -20);
}

// When the area or its rival is not found, rival_ stays null: the text falls back to a general
// name, the backdrop keeps frame 0 and no clerk is drawn.
void SubFormRivalEventSub::ShowRivalOf(int areaId) {
    if (const AreaData* area = Data::areaData.Find(areaId)) {
        // A slot holding -1 has no rival recorded, and the area's own rival_ is used in its place.
        const int opened = port::At(RivalManager::GetInstance().rivals_, areaId)[RivalManager::RIVAL::ID];
        rival_ = Data::rivalData.Find(opened != -1 ? opened : area->rival_);
    }
    if (rival_) rivalFrame_ = rival_->sebFrame_;
    explain_ =
        LT(u"近所に<co=00B0F0><0></co>が<br>開店しました！", rival_ ? rival_->name_ : Text(u"ライバル店舗"));
}

int SubFormRivalEventSub::FrameOf(int sheet) const {
    // Frames 0 to 60 of the screen are mapped onto the whole sheet, whatever its length. A sheet
    // of 13 frames goes from 0 at the start to 12 at frame 60; the minus one keeps the end on the
    // last valid frame.
    const int frames = Res::GetSeb(Res::RESEV_SEB::Id(sheet))->GetMaxFrame();
    return Util::RateConvert(frame_, 0, 60, 0, frames - 1, true);
}

bool SubFormRivalEventSub::Update() {
    balloonFrame_ = FrameOf(Res::RESEV_SEB::SCRAP_BALL_LONG);
    return SubFormRivalEvent::Update();
}

void SubFormRivalEventSub::OnDrawClerk(const OnDrawData& data) {
    if (!rival_) return;
    const auto sheet = Res::RESEV_SEB::Id(rival_->clerkSeb_);
    // Measured on one fixed sprite and not on the current frame, so the figure does not shift
    // while it moves. The hook point is its bottom centre: with x_ 110, W 40 and TransX 3 it is
    // drawn at 87, and its own offset of 3 brings the left edge to 90, 20 short of the centre.
    const auto figure = Res::GetSeb(sheet)->GetSprite(0, 0);
    Res::GetPackage(SheetPackage(sheet))
        ->DrawSeb(data.g_, data.x_ - figure.W / 2 - figure.TransX, data.y_ - figure.H - figure.TransY, sheet,
                  FrameOf(sheet));
}

void SubFormRivalEventSub::OnFinish() {
    // The first appearance runs its own introductory event, and later ones share the ordinary
    // event.
    const bool first = PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_RIVAL_APPEAR);
    ScriptEvent::ExecEvent(first ? EventData::INIT_RIVAL_APPEAR : EventData::RIVAL_APPEAR);
}

// --- It withdraws ----------------------------------------------------------------------------------------

SubFormRivalWithdraw::SubFormRivalWithdraw() : SubFormEx(layout::rival_withdraw::kLayout) {}

// The ids are kept from here on, so drawing does not depend on the clerks still being on the map.
SubFormRivalWithdrawSub::SubFormRivalWithdrawSub()
    : Notice({.fixedAt = TOTAL_SPAN}), rivalClerkId_(stage::GetRivalClerkIds()) {}

void SubFormRivalWithdrawSub::OnDrawClerk(const OnDrawData& data) {
    constexpr auto kSheet = Res::RESBODY_SEB::LOSE_D;
    // Holds the last pose once the motion is over: with 8 frames in the sheet, a result of 11
    // becomes 7.
    const int frame =
        std::min(BodySet::GetFrame(kSheet, frame_, false), Res::GetSeb(kSheet)->GetMaxFrame() - 1);
    stage::DrawRivalClerks(data, rivalClerkId_, 100, kSheet, frame);
}

void SubFormRivalWithdrawSub::OnFinish() {
    // The goal belongs to the area of the current map and changes only as the notice finishes. An
    // unknown area is passed over.
    if (AreaData* area = Data::areaData.Find(PlayerData::GetInstance().GetAreaId(S::CurrentMapId)))
        area->Ch_Goal(S::CurrentMapId);
}

}  // namespace game
