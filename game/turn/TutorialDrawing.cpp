/*
 * Draws the tutorial's marks over the main screen: a darkened view with a light left open around
 * the target chip, and an animated arrow that points at it. TutorialManager::Draw checks that a
 * tutorial is showing, then gives the chip, the camera and the picture sizes to TutorialMarks,
 * which turns positions in the world into places on the screen. The marks are worked out anew at
 * every call, so they follow the camera as it moves and zooms.
 */
#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "game/player/AppData.h"
#include "game/resid/Res.h"
#include "game/shell/GameView.h"
#include "game/shell/MainScreen.h"
#include "game/store/Shorthand.h"
#include "game/turn/TutorialManager.h"
#include "resid/com.h"
#include "resid/icon.h"

namespace game {
namespace {

/// Where on the screen the tutorial's marks for a chip go.
class TutorialMarks {
  public:
    // The origin is where the world's zero point falls on the screen. With the camera at (100, 40)
    // and a ratio of 2 it is (-200, -80), and the world point (130, 50) lands at (60, 20).
    TutorialMarks(const MapChip& target, const Camera& camera, Size light, Size pointer)
        : target_(target),
          ratio_(camera.Ratio()),
          light_(light),
          pointer_(pointer),
          origin_(-Zoomed(ToInt(camera.Position().X)), -Zoomed(ToInt(camera.Position().Y))) {}

    Rect Light() const {
        if (IsHouse()) {
            const Rect house = House();
            // The light over a house is a square on the picture's longer side, centred on the
            // picture. At 120 by 80 the side is 120, and the top moves by (80 - 120) / 2 = -20.
            const int size = std::max(house.Width, house.Height);
            const Point corner =
                OnScreen(house.X + (house.Width - size) / 2, house.Y + (house.Height - size) / 2);
            return {corner.X, corner.Y, Zoomed(size), Zoomed(size)};
        }
        const Point corner = OnScreen(target_.X() - 6, target_.Y() - light_.Height / 2 + 6);
        return {corner.X, corner.Y, Zoomed(light_.Width), Zoomed(light_.Height)};
    }

    Point Pointer() const {
        if (IsHouse()) return OnScreen(House().X + House().Width / 2, House().Y + House().Height / 2);
        const int middle = target_.X() + GameMap::SIZE_W / 2;
        if (target_.Type() != ChipModel::TYPE_REGISTER)
            return OnScreen(middle, target_.Y() - pointer_.Height / 3);
        // The counter stands between the register's two cells.
        const int toCounter = target_.GetRotation() == 2 ? GameMap::SIZE_W / 4 : -GameMap::SIZE_W / 4;
        // The shift is a quarter of a cell, to the right at rotation 2 and to the left at any
        // other.
        return OnScreen(middle + toCounter, target_.Y() - pointer_.Height / 2);
    }

  private:
    int Zoomed(int length) const { return ToInt(static_cast<float>(length) * ratio_); }
    Point OnScreen(int x, int y) const { return {origin_.X + Zoomed(x), origin_.Y + Zoomed(y)}; }

    /// A partner's, whose picture is much larger than the chip.
    bool IsHouse() const { return target_.Type() == ChipModel::TYPE_ALLIANCE; }
    // The bounding rectangle of the building's current frame is relative to the chip, so the
    // chip's position is added to get world coordinates.
    Rect House() const {
        const Rect picture =
            Checked(target_.Model()->GetSeb()).GetBoundingRect(target_.GetBuilding()->GetFrame());
        return {target_.X() + picture.X, target_.Y() + picture.Y, picture.Width, picture.Height};
    }

    const MapChip& target_;
    // Must stay declared before origin_, whose initializer calls Zoomed and so reads the ratio;
    // members are initialized in the order of their declaration.
    const float ratio_;
    const Size light_, pointer_;
    const Point origin_;  // of the world
};

/// Darkens the view but for the light's shape.
void DrawSpotlight(Graphics& g, const Ref<Image>& light, const RectF& place) {
    const auto fillView = [&](int color) {
        g.SetColor(color);
        g.FillRect(0, 0, static_cast<float>(GameView::GetGameWidth()),
                   static_cast<float>(GameView::GetGameHeight()));
    };
    // The clip is put together from two figures: first the whole view, then, with the mode set to
    // false, the light's image, which is left out. Drawing after SetFigureClipEnd is confined to
    // what remains. The guard clears the clip on leaving, even through an exception.
    g.SetFigureClipBegin(true);
    const Finally unclip([&] { g.ClearFigureClip(); });
    fillView(Graphics::GetColorOfRGB(255, 255, 255));
    g.SetFigureClipMode(false);
    g.DrawScaledImage(light, place.X, place.Y, place.Width, place.Height, 0, 0, light->GetWidth(),
                      light->GetHeight());
    g.SetFigureClipEnd();

    // The mode must be set before the black is filled in. Guards run in reverse order, so the mode
    // is popped before the clip is cleared.
    g.PushRenderMode(Graphics::OP_ADD, 64, 191);
    const Finally pop([&] { g.PopRenderMode(); });
    fillView(Graphics::GetColorOfRGB(0, 0, 0));
}

}  // namespace

void TutorialManager::Draw(Graphics& g) const {
    MainScreen* main = MainScreen::Current();
    // Nothing is drawn while another form lies on top of the main one. The chip is tested here
    // because it is dereferenced below.
    if (!main || !main->IsState(MainScreen::STATE_TUTORIAL) || !AppData::IsTopForm(&main->Form()) ||
        tutorialId_ == -1 || !tutorialChip_)
        return;
    const Ref<Image>& light = Res::GetImage(Res::RESCOM_IMG::LIGHT_TUTORIAL);
    const Ref<Seb>& pointer = Res::GetSeb(Res::RESICON_SEB::INDUCTION_ANIME_UNDER);
    // With more than two sprites the third is taken, otherwise the first. It only supplies the
    // size for placing the arrow; the drawing itself uses the whole animation.
    const Sprite arrow =
        pointer->GetSprites(0).size() > 2 ? pointer->GetSprite(0, 2) : pointer->GetSprite(0, 0);
    const Camera& camera = Maps().world_->Camera;
    const TutorialMarks marks(*tutorialChip_, camera, {light->GetWidth(), light->GetHeight()},
                              {arrow.W, arrow.H});

    // A register gets the arrow alone, without the darkness.
    if (tutorialChip_->Type() != ChipModel::TYPE_REGISTER) DrawSpotlight(g, light, RectF(marks.Light()));
    const PointF place(marks.Pointer());
    const float scale = camera.Ratio();
    // The place is already in screen coordinates. Scaling around that very point makes the arrow
    // grow with the zoom without moving it.
    g.PushMatrix(Matrix::Scale(scale, scale, place.X, place.Y));
    const Finally pop([&] { g.PopMatrix(); });
    // The remainder lets the animation repeat: with 10 frames, frame_ 25 shows frame 5.
    Resource::icon->DrawSeb(g, place.X, place.Y, Res::RESICON_SEB::INDUCTION_ANIME_UNDER,
                            frame_ % pointer->GetMaxFrame());
}

}  // namespace game
