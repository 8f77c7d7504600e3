/*
 * Shows a balloon in a world after a delay and destroys it when its length is used up. Both
 * OnUpdate and OnDynamicRender move its age on through Age, so delay_ and frame_ are shared
 * between the two. The static Show methods draw a balloon at once and touch none of that state.
 */
#include "framework/world/BalloonObject.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/types/Graph.h"
#include "framework/world/WorldComponent.h"

#include <cstdlib>

namespace tarvex::framework {

BalloonObject::BalloonObject(int length, int delay, Styles style)
    : WorldObject(Flags::Update | Flags::DynamicRender),
      delay_(std::abs(delay)),
      length_(length),
      style_(style) {}

BalloonObject::BalloonObject(const Balloon& balloon, int length, int delay, Styles style)
    : BalloonObject(length, delay, style) {
    balloon_ = balloon;
}

Balloon BalloonObject::MakePicture(const Ref<Seb>& seb, int sebFrame) {
    Balloon balloon(u"", Balloon::Blue);
    if (seb) balloon.SetSpace(seb, sebFrame, nullptr, 0, 0, 0, nullptr);
    return balloon;
}

int BalloonObject::GetH(Styles style, int frame) {
    switch (style) {
        case Styles::Up:
            return Graph::Easing(0, 3, 3, frame);
        case Styles::Down:
            return -Graph::Easing(0, 3, 3, frame);
        case Styles::Shake:
            // Changes every 4 frames: 0 to 3 give 0, 4 to 7 give 1, 8 to 11 give 0, 12 to 15 give
            // 1, then it rests.
            return frame < 16 ? frame / 4 % 2 : 0;
        default:
            return 0;
    }
}

void BalloonObject::Show(Graphics& g, float x, float y, float h, Balloon& balloon, Styles style, int time) {
    balloon.Draw(g, x, y - h - static_cast<float>(GetH(style, time)));
}

void BalloonObject::Show(Graphics& g, float x, float y, float h, const Text& text, int color, Styles style,
                         int time) {
    Balloon balloon(text, color);
    Show(g, x, y, h, balloon, style, time);
}

void BalloonObject::Show(Graphics& g, float x, float y, float h, const Ref<Seb>& seb, int sebFrame,
                         Styles style, int time) {
    Balloon balloon = MakePicture(seb, sebFrame);
    Show(g, x, y, h, balloon, style, time);
}

void BalloonObject::Age() {
    // With a length of 20 the frames 0 to 19 are passed and the 20th call destroys it. A length of
    // 0 ends at the first call.
    if (++frame_ >= length_ && length_ != -1) Destroy();
}

/// It ages with each paint. When the game runs faster, further updates of a frame count as well.
void BalloonObject::OnUpdate() {
    if (delay_ > 0) {
        delay_--;
        return;
    }
    const int appFrame = IApplication::TotalFrames();
    // The first update of an application frame only notes its number; a second one finds the same
    // number and ages. Three updates and one paint make the balloon 3 frames older.
    if (std::exchange(lastAppFrame_, appFrame) == appFrame) Age();
}

void BalloonObject::OnDynamicRender(Graphics& g) {
    const WorldComponent& world = Checked(World);
    // While the world is stopped, the delay of a balloon that isn't playingOnly_ also runs down
    // with each paint.
    if (!world.IsPlaying && !playingOnly_ && delay_ > 0) delay_--;
    if (delay_ > 0 || (!world.IsPlaying && playingOnly_)) return;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // Under another form it is neither drawn nor aged by painting.
    if (!world.Form || !forms || forms->GetTopForm() != world.Form) return;
    if (balloon_) Show(g, Position.X, Position.Y, Position.H, *balloon_, style_, frame_);
    // After the drawing, so that frame 0 is seen. Without a balloon it ages all the same.
    Age();
}

}  // namespace tarvex::framework
