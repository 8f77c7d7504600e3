/*
 * Shows an event message with a picture, sound and jingle chosen by the record's type. The
 * constructor looks the record up and turns its type into a scene id, and the time line jumps to
 * the still frame that carries this id. Update then starts the sounds a little later, OnTouch
 * finishes the typed text or closes, and OnFinish settles the amount if there is one. Type, scene
 * id and frame are three separate numberings, joined by StagingOf and kEvents, so a new scene has
 * to be entered in both.
 */
#include "game/screens/event/SubFormEvent.h"

#include "game/data/Data.h"
#include "game/events/Payment.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"

namespace game::layout::event {

using S = SubFormEvent;
// Frames 0 to 13 are composed scenes and 14 to 30 are AddEvent0 to AddEvent16, so 14 + 17 gives
// the 31 frames.
constexpr short kMessage = 9, kFirstPicture = 14, kFrames = 31;
constexpr ListStyle kCheering{
    .columns = 5, .cellW = 22, .cellH = 40, .count = 5, .input = false, .clip = false, .drawEffect = false};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, -1, 0, 240, 217}, Kit::WINDOW_BASE, u"イベント").OwnSize().Title(12, 1),
    Panel(5, {3, CT, 0, 33, 220, 174}, Win::NINE_SLICE_00),
      Group(6, {5, CT, 0, -6, 218, 94}).Clip().Hidden(),
        Image(4, {6, CM, 0, 0, 218, 96}, Ev::BACKGROUND00),
        Sprite(54, {6, LT, 109, 2, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(3).Alpha(200).Turn(340, 30),
        Sprite(55, {6, LT, 49, 2, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(3).Alpha(200).Turn(20, 30),
        Sprite(56, {6, LT, 0, 2, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(3),
        Sprite(57, {6, RT, 0, 2, 60, 60}, FxSeb::EFF_CONFETTI_LOOP).Every(3),
        Sprite(47, {6, CM, 34, 19, 56, 56}, EvSeb::EV_CHARA0_MOVE).Every(1),
        Sprite(48, {6, LT, 111, 38, 112, 56}, EvSeb::EV_CHARA0_MOVE2).Every(1).Hidden(),
      Group(11, {5, CT, 0, -7, 218, 96}).Clip().Hidden(),
        Image(10, {11, CT, 0, 0, 218, 96}, Ev::BACKGROUND01),
        Sprite(53, {11, LT, 114, 39, 84, 56}, EvSeb::EV_CHARA2_MOVE).Every(3),
      Group(24, {5, CT, 0, -6, 218, 96}).Clip().Hidden(),
        Image(25, {24, CT, 0, -1, 218, 96}, Ev::BACKGROUND02),
          Image(26, {25, LT, 51, 12, 118, 94}, Ev::EV_CHARA1),
          Sprite(49, {25, LT, 116, 40, 56, 56}, EvSeb::EV_CHARA0_MOVE).Every(1),
      Group(46, {5, CT, 0, -6, 218, 96}).Clip(),
        Sprite(58, {46, LT, 110, 48, 218, 96}, EvSeb::EV01).Every(2).Hidden(),
        Sprite(64, {46, LT, 110, 49, 218, 96}, EvSeb::EV05).Every(2).Hidden(),
          Balloon(71, {64, LT, 66, -3}, u"おめでとう！"),
      Group(70, {5, LT, 41, 17, 127, 51}).Hidden(),
        List(66, {70, LB, 0, 0}, kCheering),
          Sprite(69, {66, LT, 12, 40, 36, 45}, BodySeb::HAPPY_L_U).Every(2),
      Image(72, {5, LT, 1, 2, 218, 96}, Ev::EV06).Hidden(),
        Image(73, {72, LT, -3, -8, 224, 118}, Ev::PR_EVENT_BG00).Hidden(),
    Panel(17, {3, CM, 0, -25, 48, 44}, Win::NINE_SLICE_00).Hidden(),
      Sprite(16, {17, CT, -2, 7, 12, 12}, IconSeb::ICON_PITOGRAPH).Scale(200),
    Panel(50, {3, LT, 10, 26, 220, 105}, Win::NINE_SLICE_00COVER),
    TextBox(kMessage, {3, CB, 0, -15, 180, 70}, u"<0>").Args(Var<&S::message_>).Space(2).Typed(3000, false),
};
// The second number is a frame, not a scene id. Money, Idea and Point share group 6 and differ in
// the icon's frame; from 14 on the frames share image 72 and swap its picture.
constexpr KeyFrame kKeys[] = {
  Hold(6, 0), Hide(47, 0), Hold(48, 0),
  Hold(11, 1),
  Hold(6, 2, 4), Hold(17, 2, 4), Hold(16, 2).Frame(0), Hold(16, 3).Frame(1), Hold(16, 4).Frame(2), Hold(16, 5).Frame(5),
  Hold(24, 6),
  Hold(58, 7), Hold(58, 8).Sheet(EvSeb::EV02), Hold(58, 9).Sheet(EvSeb::EV03), Hold(58, 10).Sheet(EvSeb::EV04),
  Hold(58, 11).At(109, 48).Sheet(EvSeb::EV03_2), Hold(58, 12).At(109, 48).Sheet(EvSeb::EV04_2),
  Hold(64, 13), Hold(70, 13),
  Hide(50, 14, 17), Hold(72, 14), Hold(72, 15).Pic(Ev::EV07), Hold(72, 16).Pic(Ev::EV08), Hold(72, 17).Pic(Ev::EV09),
  Hold(72, 18).Pic(Ev::EV10), Hold(72, 19).Pic(Ev::EV11), Hold(72, 20).Pic(Ev::MARATHON),
  Hold(72, 21).Pic(Ev::CHIP_BG_A01), Hold(73, 21), Hold(72, 22).Pic(Ev::CHIP_BG_A02),
  Hold(72, 23).Pic(Ev::CHIP_BG_A03), Hold(72, 24).Pic(Ev::CHIP_BG_A04), Hold(72, 25).Pic(Ev::CHIP_BG00),
  Hold(72, 26).Pic(Ev::RAFFLE), Hold(72, 27).Pic(Ev::CHIP_BG02), Hold(72, 28).Pic(Ev::CHIP_BG03),
  Hold(72, 29).Pic(Ev::CHIP_BG04), Hold(72, 30).Pic(Ev::BACKGROUND03),
};
// Gives each frame the scene id by which it is found. The table is needed because the enum has
// another order: Knowledge is id 11 but sits on frame 5, and Compe_lose is left out. Later frames
// are computed, so frame 20 is AddEvent0 + 6.
constexpr auto kEvents = [] {
  constexpr int kScenes[kFirstPicture] = {S::Joy, S::Sad, S::Money, S::Idea, S::Point, S::Knowledge, S::Compe_win,
      S::Olympic, S::Tv, S::Stock, S::Lightning, S::Risk_hedge, S::Buckup_power, S::Sales_award};
  std::array<MyFrameEvent, kFrames> events;
  for (int frame = 0; frame < kFrames; ++frame)
    events[frame] = {frame, frame < kFirstPicture ? kScenes[frame] : S::AddEvent0 + frame - kFirstPicture};
  // Both indexes are frames: 24 is kFirstPicture + 10.
  events[5].stop = events[24].stop = false;  // Knowledge and AddEvent10 play on
  return events;
}();
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormEvent",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = kFrames,
                                   .rootKey = Key::_0});

// How an event type is presented. The defaults are the Joy scene with -1 for no jingle and no
// sound.
struct Staging {
    S::TimeLineEventId scene = S::Joy;
    int jingle = -1, sound = -1;
};

constexpr Staging StagingOf(int type) {
    using namespace SoundDefine;
    // The row's position is the event type, so the order matters: type 5 is Knowledge and type 6
    // is Compe_win, unlike in the scene enum.
    constexpr Staging kByType[] = {{S::Joy, EventHappy},
                                   {S::Sad, EventSad},
                                   {S::Money, EventPachiPachi, EventGet},
                                   {S::Idea, EventPachiPachi, EventGet},
                                   {S::Point, EventPachiPachi, EventGet},
                                   {S::Knowledge, EventPachiPachi, EventGet},
                                   {S::Compe_win, EventHappy},
                                   {S::Olympic, EventHappy},
                                   {S::Tv, EventHappy},
                                   {S::Stock, EventSad},
                                   {S::Lightning, EventSad}};
    if (type >= 0 && type < std::ssize(kByType)) return kByType[type];
    // A type outside both ranges, such as the -1 of an unknown message, gets the defaults.
    if (type < EventMsgData::TYPE_ADDEVENT0 || type > EventMsgData::TYPE_ADDEVENT16) return {};
    // The distance from TYPE_ADDEVENT0 carries over to the scene ids: type TYPE_ADDEVENT0 + 4
    // becomes AddEvent4, which is frame 18 and shows EV10.
    return {static_cast<S::TimeLineEventId>(S::AddEvent0 + type - EventMsgData::TYPE_ADDEVENT0),
            type == EventMsgData::TYPE_ADDEVENT16 ? Event29 : EventHappy};
}

}  // namespace game::layout::event

namespace game {

SubFormEvent::SubFormEvent() : SubFormEx(layout::event::kLayout) {}

// An unknown id leaves eventMsgId and eventType_ at -1. The jump to a frame still works then, and
// the first Update ends the screen.
SubFormEventSub::SubFormEventSub(int id, const Text& args) {
    if (const EventMsgData* record = Data::eventMsgData.Find(id)) {
        eventMsgId = id;
        eventType_ = record->type_;
        message_ = LT(record->text_, args);
    }
    if (eventType_ == EventMsgData::TYPE_ADDEVENT0 + 4) defaultSoftId2_ = SoftLabel::NEXT;
    GotoTimeLineFrame(GetTimelineEventId(eventType_), false);
}

// The amount is used twice: formatted as the argument of the message, and kept as a number for
// OnFinish.
SubFormEventSub::SubFormEventSub(int id, std::int64_t amount, bool isAchivement)
    : SubFormEventSub(id, YEN(u"", amount)) {
    args_value = amount;
    isAchivement_ = isAchivement;
}

SubFormEvent::TimeLineEventId SubFormEventSub::GetTimelineEventId(int type) {
    return layout::event::StagingOf(type).scene;
}

bool SubFormEventSub::Update() {
    constexpr int kFanfareAt = 10;
    // Comes before the fanfare, so a message that doesn't exist stays silent.
    if (eventMsgId == -1) return Final(), true;
    // Compared for equality, so that the sounds start on that one frame and not on each later one.
    if (frame_ == kFanfareAt) PlayFanfare();
    return SubFormEvent::Update();
}

void SubFormEventSub::PlayFanfare() const {
    Trace(u"EventType = ", eventType_);
    // Same lookup as for the picture, so scene and sound can't drift apart.
    const layout::event::Staging staging = layout::event::StagingOf(eventType_);
    AppData::PlaySe(staging.sound);
    if (staging.jingle != -1) AppData::GetInstance().PlayJingle(staging.jingle);
}

// The first tap while the text is still being typed shows all of it, and the next one closes. The
// right soft key closes at once, even in the middle of the text or during the opening effect,
// because isNotEffectStartOrEnd_ holds back taps only.
bool SubFormEventSub::OnTouch(Key::ID keyId) {
    MyTextLayout& typed = GetText(layout::event::kMessage);
    const bool tapped = IsTapOrSelect(keyId) && isNotEffectStartOrEnd_;
    if (keyId == Key::SOFT2 || (tapped && typed.IsEnd())) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        return true;
    }
    if (tapped) typed.Flush();
    return false;
}

void SubFormEventSub::OnFinish() {
    // Tests whether an amount was given, not its value, so an amount of 0 is settled too. The
    // exchange empties it first, which keeps a second call from booking it again.
    if (args_value) Payment{eventMsgId, *std::exchange(args_value, std::nullopt)}.Settle(isAchivement_);
}

}  // namespace game
