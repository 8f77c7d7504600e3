#include "framework/world/BalloonObject.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/types/Graph.h"
#include "framework/world/WorldComponent.h"

#include <cstdlib>

namespace tarvex::framework {

BalloonObject::BalloonObject(const Balloon& balloon, int length, int delay, Styles style)
    : WorldObject(Flags::Update | Flags::DynamicRender),
      balloon_(balloon),
      delay_(std::abs(delay)),
      length_(length),
      style_(style) {}

int BalloonObject::GetH(Styles style, int frame) {
    switch (style) {
        case Styles::Up:
            return Graph::Easing(0, 3, 3, frame);
        case Styles::Down:
            return -Graph::Easing(0, 3, 3, frame);
        case Styles::Shake:
            return frame < 16 ? frame / 4 % 2 : 0;
        default:
            return 0;
    }
}

void BalloonObject::Show(Graphics& g, float x, float y, float h, Balloon& balloon, Styles style, int time) {
    balloon.Draw(g, x, y - h - static_cast<float>(GetH(style, time)));
}

void BalloonObject::Age() {
    if (++frame_ >= length_ && length_ != -1) Destroy();
}

/// It ages with each paint. When the game runs faster, further updates of a frame count as well.
void BalloonObject::OnUpdate() {
    if (delay_ > 0) {
        delay_--;
        return;
    }
    const int appFrame = IApplication::TotalFrames();
    if (std::exchange(lastAppFrame_, appFrame) == appFrame) Age();
}

void BalloonObject::OnDynamicRender(Graphics& g) {
    const WorldComponent& world = Checked(World);
    if (!world.IsPlaying && !playingOnly_ && delay_ > 0) delay_--;
    if (delay_ > 0 || (!world.IsPlaying && playingOnly_)) return;
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    if (!world.Form || !forms || forms->GetTopForm() != world.Form) return;
    Show(g, Position.X, Position.Y, Position.H, balloon_, style_, frame_);
    Age();
}

}  // namespace tarvex::framework
