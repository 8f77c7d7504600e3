/*
 * Announces that a partner wants to negotiate, with a short animated scene before the notice can
 * be used. The tables describe the elements and a 100-frame timeline, and the base constructor
 * hands them to SubFormEx; their texts and hooks read the screen's fields and call its two drawing
 * methods. The Sub constructor fills those fields from the alliance. The enlarged speaker comes
 * first, on a box that covers the scene, and the box then fades to uncover the small speaker, the
 * message and the name.
 */
#include "game/screens/area/SubFormNewAlliance.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"

namespace game::layout::new_alliance {

using S = SubFormNewAlliance;
constexpr Pen kSpeech{9, kBlack, CB};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 231, 157}, Win::NINE_SLICE_26).Button(Key::_0, {50, 50, 50, 50}).Locked(),
    Panel(18, {3, CT, 0, -10, 217, 36}, Ui::POINT_BAR_FRAME2),
    Image(11, {3, CM, 0, 0, 220, 105}, Ev::CHIP_BG_A00).Clip(),
      Panel(17, {11, CT, 0, 3, 211, 25}, Win::NINE_SLICE_25).Mode(Fade),
        TextBox(10, {17, CT, 0, 4, 192, 17}, u"<0>", {12, kWhite}).Args(Var<&S::allianceName_>),
      Hook(8, {11, LT, 111, 102}, Call<&S::OnDrawSpeaker>),
      Balloon(13, {11, LT, 112, 72}, u"<0>", kSpeech).Args(Var<&S::message_>).Typed(),
      Box(12, {11, LT, 0, 0, 220, 105}, {255, 235, 181}).Button(Key::_1).ScreenTouch(),
        Image(19, {12, CM, 0, 0, 220, 105}, Ev::NEWALLIANCE_EFF0).Mode(Fade).Hidden(),
        Hook(15, {12, LT, 110, 110}, Call<&S::OnDrawLargeSpeaker>).Hidden(),
          Balloon(16, {15, LT, 1, -74}, u" !! ", kSpeech),
    TextBox(4, {3, CT, 0, -3, 178, 20}, u"交渉内容が増えました", {12, kWhite}).Outline(kBlack),
    Label(6, {3, CT, 0, 143}, u"交渉してみましょう"),
};
// The numbers are a start frame and a length, so the entries depend on each other. Box 12 fades
// from 54 for 10 frames and is then hidden from 64 for 36, up to the end at 100. Panel 17 grows
// from 69 for 12, and its name stays hidden until 81. The window, locked at first, takes touches
// from 99, where STOP also lies.
constexpr KeyFrame kKeys[] = {
  Hold(4, 0, 54).Size(208, 20).Say(u"連絡がきました"),
  Hold(19, 0, 49), Ease(19, 49, 15).Alpha(0),
  Hold(15, 0).At(123, 110).Alpha(0), Ease(15, 1, 13), Hold(15, 14, 22), Ease(15, 36, 17).Alpha(0),
  Hide(16, 0, 14),
  Hold(12, 53).Touch(false), Ease(12, 54, 10).Alpha(0).Touch(false), Hide(12, 64, 36),
  Hide(17, 0, 69).Size(100, 25).Alpha(0), Ease(17, 69, 12),
  Hide(6, 0, 70), Hide(10, 0, 81),
  Hold(3, 99).Touch(true),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{99, S::STOP}};
constexpr Layout kLayout = For<S>({.name = u"SubFormNewAlliance",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::NewAlliance},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 100,
                                   .firstFocus = 3});

}  // namespace game::layout::new_alliance

namespace game {

SubFormNewAlliance::SubFormNewAlliance() : SubFormEx(layout::new_alliance::kLayout) {}

void SubFormNewAlliance::OnDrawSpeaker(const OnDrawData& data) {
    // The 14 is where the large speaker's first ease ends, 1 + 13 in kKeys; change both together.
    constexpr int kUpdatesPerFrame = 5, kArrivedAt = 14;  // until then he stands still
    // Integer division holds each picture for five updates: a counter of 23 gives frame 4.
    const int frame = currentTimeLineFrameId_ < kArrivedAt ? 0 : loopCounterEx_ / kUpdatesPerFrame;
    if (speakerId_ == -1)
        return SebImage::Draw(*Res::GetPackage(Res::Package::body), data.g_, data.x_, data.y_,
                              R::Body::STAND_D, frame);
    AppDraw::DrawCharacter(data.g_, AppDraw::EVENT_CUSTOMER, data.x_, data.y_, speakerId_, R::Body::STAND_D,
                           frame);
}

void SubFormNewAlliance::OnDrawLargeSpeaker(const OnDrawData& data) {
    // The scale must be popped after the call, or later drawing would inherit it.
    PushMatrix(data.g_, 2.5f, 2.5f);
    OnDrawSpeaker(data);
    PopMatrix(data.g_);
}

SubFormNewAllianceSub::SubFormNewAllianceSub(const AllianceData& alliance) {
    allianceName_ = alliance.GetName();
    message_ = alliance.GetMessage();
    // An id without a matching event customer leaves speakerId_ at -1, so the messenger is drawn.
    if (Data::eventCustomerData.Find(alliance.eventCustomerId_)) speakerId_ = alliance.eventCustomerId_;
}

bool SubFormNewAllianceSub::OnTouch(Key::ID keyId) {
    Trace(u"Key ", keyId);
    // Key::_1 comes from box 12, which gives up touch at frame 53.
    return keyId == Key::_1 ? SkipOrClose(STOP) : Notice::OnTouch(keyId);
}

}  // namespace game
