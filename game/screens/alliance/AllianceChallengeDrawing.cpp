// What the negotiation draws itself: its figures, its cursor and the reel.
#include "game/screens/alliance/SubFormAllianceChallenge.h"

#include "base/graphics/Balloon.h"
#include "base/graphics/text/TextLayout.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Easing.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game {
namespace {

// The offsets place the balloon 30 pixels above and 6 to the right of the hook's own position, so
// it moves with whichever figure is being drawn.
void DrawSpeech(const OnDrawData& at, const Text& text, int color) {
    Balloon(text, color).Draw(at.g_, at.x_ + 6, at.y_ - 30);
}

// The id picks one entry of fukidashiData, which supplies both the words and the balloon colour,
// so a remark needs no colour from its caller.
void DrawRemark(const OnDrawData& at, int fukidashiId) {
    const FukidashiData& remark = Data::fukidashiData[fukidashiId];
    DrawSpeech(at, remark.text, remark.color);
}

void DrawSecretary(const OnDrawData& at, int frame) {
    SebImage::Draw(*Res::GetPackage(Res::Package::com), at.g_, at.x_ + 18, at.y_ - 26,
                   R::Com::CHARA_SECRETARY2, frame, {.flip = 1});
}

}  // namespace

// Draws the player's side of the table. The clerk and the secretary take turns in the same place,
// and the phase decides which of them is seen and what is said. It changes no phase or counter, so
// it may be drawn several times between two steps.
void SubFormAllianceChallengeSub::OnDrawClerk(const OnDrawData& data) {
    constexpr int kGreeting = 21, kPleased = 22, kUnsure = 23;
    const auto drawClerk = [&](int motion) {
        AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_ + 3, data.y_ + 3, 0, motion,
                               BodySet::GetFrame(motion, step_, true));
    };
    // DrawFlyingMethod starts its flight from this x, so the clerk's hook has to be drawn before
    // the partner's for the value to be up to date. In the table of elements, 38 stands before 33.
    clerkPosX_ = data.x_;
    switch (mpoint_index) {
        case Phase::Wait:
        case Phase::Travel:
            DrawSpeech(data, Data::fukidashiData[kGreeting].text, Balloon::COLOR_BLUE);
            return drawClerk(R::Body::STAND_D_U);
        case Phase::Present:
            // An empty slot can be current for one drawn frame before StepPresentation passes over
            // it, hence the test for null.
            if (const auto* method = MethodIn(nowPanel_))
                DrawSpeech(data, method->name_, Balloon::COLOR_BLACK);
            // The secretary shows for the first ten steps of a presentation and the clerk takes
            // over from the tenth. The steps are counted, not the drawn frames, so holding the
            // screen shortens this too.
            return anim_frame_ < 10 ? DrawSecretary(data, 15) : drawClerk(R::Body::STAND_D_U);
        case Phase::React:
        case Phase::Gauge:
            // IsLiked reads the method in the current slot without testing it. StepPresentation
            // lets just a filled slot get as far as React and Gauge, which makes the call valid
            // here.
            DrawRemark(data, IsLiked() ? kPleased : kUnsure);
            return IsLiked() ? drawClerk(R::Body::HAPPY_D_U) : DrawSecretary(data, 10);
        case Phase::Curtain:
            return drawClerk(R::Body::STAND_D_U);
        case Phase::Reel:
        case Phase::Result:
            DrawRemark(data, kGreeting);
            return DrawSecretary(data, 11);
    }
}

void SubFormAllianceChallengeSub::OnDrawAlliance(const OnDrawData& data) {
    constexpr int kStepsPerFrame = 12, kFirstLikingFrame = 4;
    const int motion = IsPresenting() ? R::Body::AL_JUDGE : R::Body::STAND_D;
    // While presenting, the frame alternates between 0 and 1 every twelve steps, and a liked
    // method moves the pair up to 4 and 5. At step_ 30, 30 / 12 is 2 and its remainder is 0, so
    // the frame is 0, or 4 if he likes it. IsReacting is asked first because IsLiked needs a
    // filled slot.
    const int frame = IsPresenting()
                          ? step_ / kStepsPerFrame % 2 + (IsReacting() && IsLiked() ? kFirstLikingFrame : 0)
                          : BodySet::GetFrame(motion, step_, true);
    // The remark was picked in BeginReaction, but it is held back until the gauge starts to move.
    if (mpoint_index == Phase::Gauge) DrawRemark(data, alli_fukiId);
    AppDraw::DrawCharacter(data.g_, AppDraw::ALLIANCE, data.x_ + 6, data.y_, alliance_.id_, motion, frame);
    if (mpoint_index == Phase::Present && MethodIn(nowPanel_))
        DrawFlyingMethod(data, MethodIn(nowPanel_)->iconFrame_);
}

/// From the clerk to the partner, where it hops.
void SubFormAllianceChallengeSub::DrawFlyingMethod(const OnDrawData& partner, int iconFrame) const {
    // The flight takes two thirds of the presentation, and what is left of PANEL_ANIM is for the
    // hop.
    constexpr int kFlight = PANEL_ANIM * 2 / 3;
    Seb& icons = *Res::GetSeb(Res::RESICON_SEB::ALLIANCE_ICON_004);
    const Sprite icon = icons.GetSprite(iconFrame, 0);
    // It stops counting at kFlight, which keeps the icon at its goal while anim_frame_ runs on.
    // The difference between the two is the clock of the hop: zero during the flight, then 1, 2
    // and so on.
    const int flown = std::min(anim_frame_, kFlight);
    const int x = Easing::InQuad(flown, kFlight, partner.x_ - 1, clerkPosX_ + 6) - icon.W / 2;
    const int y = Easing::InQuad(flown, kFlight, partner.y_ - 30, partner.y_ - 20) - icon.H / 2;
    const int hop = Easing::OutQuad(anim_frame_ - flown, 12, 10, 0);
    icons.Render(partner.g_, {static_cast<float>(x), static_cast<float>(y - hop)}, iconFrame);
}

void SubFormAllianceChallengeSub::OnDrawFrontCursor(const OnDrawData& data) {
    if (!IsWaiting()) return;
    const Ref<Image>& cursor = Res::GetImage(Res::RESCOM_IMG::CURSOR_01);
    const int x = changeIndex_ * kSlotWidth + (kSlotWidth - cursor->GetWidth()) / 2 + 12;
    // Every three steps the cursor sinks by a pixel, from 3 to 7, and after fifteen it jumps back.
    // At step_ 8, 8 / 3 gives 2 and the result is 5.
    const int bob = 3 + step_ % 15 / 3;
    data.g_.DrawImage(cursor, data.x_ + x, data.y_ + bob - cursor->GetHeight());
}

/// Only the cells that the window can show. They move down as the offset grows.
void SubFormAllianceChallengeSub::OnDrawSlotText(const OnDrawData& data) {
    constexpr int kCell = NegotiationReel::SLOT_HEIGHT;
    if (mpoint_index != Phase::Reel && mpoint_index != Phase::Result) return;
    // At offset 100 four cells have passed, with 4 pixels over. Cell 4 is then drawn 4 pixels
    // below the middle, and cell 5 at 20 above it.
    const int middle = data.y_ + (data.height_ - kCell) / 2, passed = reel_.Offset() / kCell;
    data.g_.PushFont(12);
    // Two cells below and three above fill the window of 86 pixels at every offset. Near the seam
    // of the ring the numbers run below 0 or beyond 99, which Wins folds back into range.
    for (int cell = passed - 2; cell <= passed + 3; ++cell) {
        TextLayout::Draw(data.g_, LT(reel_.Wins(cell) ? Text(u"成功") : Text(u"失敗")), data.x_,
                         middle + reel_.Offset() - cell * kCell, data.width_, kCell,
                         Graphics::GetColorOfRGB(40, 40, 40), 0, layout::CM);
    }
    data.g_.PopFont();
}

}  // namespace game
