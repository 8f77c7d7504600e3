/*
 * Moves a figure to and fro across the screen on its own, with a speech bubble now and then.
 * Update advances the counters, the position, the motion and the bubble; ChangeMotion draws what
 * to do next and for how long. Draw only shows that state, apart from fitting the height to the
 * screen.
 */
#include "game/store/people/GameChara.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "framework/world/TfFukidashi.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/resid/Resource.h"
#include "game/shell/MainScreen.h"
#include "game/shell/ResourceManagerExtension.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"

namespace game {
namespace {

constexpr int kStandRight = 1, kStandLeft = 3, kWalkRight = 17, kWalkLeft = 19;  // body sheets

SizeF FigureSize() {
    const Ref<Seb>& sheet = Res::GetSeb(Res::Package::body, 0);
    const Sprite first = sheet ? sheet->GetSprite(0, 0) : Sprite();
    return {static_cast<float>(first.W), static_cast<float>(first.H)};
}

}  // namespace

GameChara::GameChara(float x, float y, int imgId)
    : x_(x),
      y_(y),
      ofsY_(static_cast<float>(MainScreen::VIEW_H) - y),
      minPosX_(MainScreen::VIEW_X + FigureSize().Width / 2),
      maxPosX_(static_cast<float>(MainScreen::VIEW_W) - FigureSize().Width / 2),
      imgId_(imgId) {
    ChangeMotion();
}

bool GameChara::Update() {
    frame_++;
    motionFrame_++;
    fukidashiFrame_++;
    MoveCheck();
    UpdateMotion();
    UpdateFukidashi();
    return true;
}

void GameChara::MoveCheck() {
    // Half a figure's width is kept free at either side, so the figure never sticks out.
    x_ = Util::Clamp(x_ + vec_.X, minPosX_, maxPosX_);
    y_ += vec_.Y;
}

void GameChara::UpdateMotion() {
    const bool walks = motion_ == Motion::Walk;
    if (walks) MoveCheck();
    // A walker at the edge chooses anew at once and doesn't step on the spot until its time is up.
    if (motionFrame_ >= changeMotionInt_ || (walks && IsHeadOnWall())) ChangeMotion();
}

void GameChara::ChangeMotion() {
    motionFrame_ = 0;
    changeMotionInt_ = IListExtension::Random(std::array{60, 100, 120});
    const bool wantsToTurn = Util::Random(2) != 0;
    // At a wall it has to turn round. Elsewhere it turns by chance, but not with a wall right
    // behind it, which it would then face.
    if (IsHeadOnWall() || (wantsToTurn && !IsHitFromBehind())) flag_ ^= States::RightAngle;
    const bool walks = Util::Random(2) == 1, turned = flag_ & States::RightAngle;
    motion_ = walks ? Motion::Walk : Motion::Stand;
    // With RightAngle set the figure heads for smaller x, and the two wall checks read the flag
    // the same way.
    vec_ = {!walks ? 0.f : turned ? -1.f : 1.f, 0};
    Trace(u"Motion:", walks ? Text(u"Walk") : u"Stand", u" Angle:", turned ? u"R" : u"L",
          u" changeMotionInt:", changeMotionInt_);
}

bool GameChara::IsHeadOnWall() const noexcept {
    return flag_ & States::RightAngle ? x_ <= minPosX_ : x_ >= maxPosX_;
}

bool GameChara::IsHitFromBehind() const noexcept {
    return flag_ & States::RightAngle ? x_ >= maxPosX_ : x_ <= minPosX_;
}

void GameChara::UpdateFukidashi() {
    if (fukidashiFrame_ < maxShowFukidashiFrame_) return;
    fukidashiFrame_ = 0;
    // Shown and hidden spells take turns and last equally long. A new remark is drawn only when
    // the bubble appears.
    flag_ ^= States::ShowFukidashi;
    if (flag_ & States::ShowFukidashi) fukidashiID_ = Util::Random(int{FukidashiData::MAX_ID});
}

void GameChara::Draw(Graphics& g) {
    // If the view grows from 640 to 720, a figure at 600 moves to 680 and stays 40 above the edge.
    y_ = static_cast<float>(MainScreen::VIEW_H) - ofsY_;
    const SizeF size = FigureSize();
    const bool walks = motion_ == Motion::Walk, turned = flag_ & States::RightAngle;
    const int sheet = walks ? (turned ? kWalkRight : kWalkLeft) : (turned ? kStandRight : kStandLeft);
    {
        g.PushMatrix(Matrix::Scale(2, 2));
        // Undoes the doubling at the end of this block, so the bubble below is drawn at normal
        // scale.
        const Finally pop([&] { g.PopMatrix(); });
        ResourceManagerExtension::DrawSebImg(Resource::body, g, x_ - size.Width / 2, y_ - size.Height, sheet,
                                             walks ? frame_ / 4 : frame_, imgId_);
    }
    if (flag_ & States::ShowFukidashi) TfFukidashi::Show(g, x_, y_ - size.Height - 10, 0, fukidashiID_);
}

}  // namespace game
