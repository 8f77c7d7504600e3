/*
 * Shows short flashes that answer touches and keeps the list of those that run. AddEffect takes an
 * idle object from a pool, or makes one, and Init resets it; Frame then moves the running effects
 * and drops those whose time is over, while Draw paints each by its age. An object stays in the
 * pool after it has left the running list, so a reference from AddEffect may later stand for
 * another flash. Age and movement come from the monotonic clock, not from the number of frames.
 */
#include "framework/world/surfaces/TfTouchEffect.h"

#include "base/graphics/Graphics.h"
#include "base/input/SurfaceBase.h"
#include "base/port/Log.h"
#include "framework/core/EngineTypes.h"
#include "host/Clock.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr std::int64_t kLength = 400, kStep = 50;  // ms

/// An acceleration brakes a move but never turns it round.
float Accelerate(float speed, float acceleration, float seconds) noexcept {
    // Speed 10 with acceleration -50 is 5 after 0.1 s; after 0.3 s it would be -5, and the change
    // of sign makes it 0.
    const float next = speed + seconds * acceleration;
    return (speed < 0) == (next < 0) ? next : 0;
}

}  // namespace

void TfTouchEffect::Init(SurfaceBase& surface, int id, float x, float y, const TouchComponent* component,
                         std::optional<Picture> arg) {
    surface_ = &surface;
    id_ = id;
    x_ = x;
    y_ = y;
    // A reused object still has its last movement, so speeds start at zero and the caller sets its
    // own after Init.
    vx_ = vy_ = ax_ = ay_ = 0;
    key_ = component ? component->GetKey() : 0;
    arg_ = std::move(arg);
    time_ = lastFrameTime_ = host::clock::MonotonicMs();
}

bool TfTouchEffect::Frame() {
    const std::int64_t now = host::clock::MonotonicMs();
    if (now - time_ >= kLength) return true;
    // The exchange stores this frame's time and yields the previous one, so each stretch of time
    // is counted once.
    const float seconds = static_cast<float>(now - std::exchange(lastFrameTime_, now)) / 1000;
    x_ += seconds * vx_;
    y_ += seconds * vy_;
    vx_ = Accelerate(vx_, ax_, seconds);
    vy_ = Accelerate(vy_, ay_, seconds);
    return false;
}

void TfTouchEffect::Draw(Graphics& g) {
    if (id_ != ID_BUTTON || !arg_) return;
    // At 120 ms the step is 2: light 124 and growth 1.04 before the surface's scale.
    const auto step = static_cast<int>((host::clock::MonotonicMs() - time_) / kStep);
    const int light = 160 - 18 * step;
    // Draw may come before the Frame that drops an old effect; from step 9 on the light would be
    // negative.
    if (light < 1) return;

    const float scale = surface_->GetScaleRatio() / 100;
    const float growth = (1 + 0.02f * static_cast<float>(step)) * scale;
    const Rect rect = arg_->seb->GetBRect(arg_->frame);
    const float x = static_cast<float>(surface_->GetX()) +
                    scale * (x_ + arg_->scaleX * static_cast<float>(rect.X + rect.Width / 2));
    const float y = static_cast<float>(surface_->GetY()) +
                    scale * (y_ + arg_->scaleY * static_cast<float>(rect.Y + rect.Height / 2));

    g.PushRenderMode(Graphics::OP_ADD, light, 255 - light);
    g.PushMatrix(Matrix::Scale(growth * arg_->scaleX, growth * arg_->scaleY));
    // The manager goes on with the next effect after an exception, so matrix and render mode must
    // be restored then too.
    const Finally pop([&] {
        g.PopMatrix();
        g.PopRenderMode();
    });
    if (rect.X < 0 && rect.Y < 0) {
        arg_->seb->Draw(g, x, y, arg_->frame);
    } else {
        arg_->seb->DrawAnchor(g, x, y, arg_->frame, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    }
}

TouchEffectManager& TouchEffectManager::GetInstance() {
    static TouchEffectManager manager;
    return manager;
}

TfTouchEffect& TouchEffectManager::AddEffect(SurfaceBase& surface, int id, float x, float y,
                                             const TouchComponent* component,
                                             std::optional<TfTouchEffect::Picture> arg) {
    // Idle means absent from the running list; the pool itself keeps no mark.
    const auto isFree = [this](const Ref<TfTouchEffect>& effect) {
        return std::ranges::find(effects_, effect) == effects_.end();
    };
    auto effect = std::ranges::find_if(effectsBuffer_, isFree);
    if (effect == effectsBuffer_.end())
        effect = effectsBuffer_.insert(effect, EngineTypes::TouchEffect.Create());
    (*effect)->Init(surface, id, x, y, component, std::move(arg));
    Add(*effect);
    return **effect;
}

void TouchEffectManager::Frame() {
    std::erase_if(effects_, [](const Ref<TfTouchEffect>& effect) { return effect->Frame(); });
}

void TouchEffectManager::Draw(Graphics& g) {
    for (std::size_t i = 0; i < effects_.size(); i++) {
        try {
            // The copied Ref keeps the effect alive even if its Draw takes it off the list.
            Ref(effects_[i])->Draw(g);
        } catch (const std::exception& error) {
            Log::Info(error);
        }
    }
}

void TouchEffectManager::RemoveEffect(const TfTouchEffect& effect) {
    const auto found = std::ranges::find(effects_, &effect, &Ref<TfTouchEffect>::Get);
    if (found != effects_.end()) effects_.erase(found);
}

void TouchEffectManager::RemoveSurface(const SurfaceBase& surface) {
    std::erase_if(effects_, [&](const auto& effect) { return effect->surface_ == &surface; });
}

void TouchEffectManager::RemoveId(int id) {
    std::erase_if(effects_, [&](const auto& effect) { return effect->id_ == id; });
}

void TouchEffectManager::RemoveComponentId(const SurfaceBase& surface, int componentId) {
    std::erase_if(effects_, [&](const auto& effect) {
        // Compares just the id within the key, whereas RemoveComponentKey needs the whole key to
        // match.
        return effect->surface_ == &surface && TouchComponent::GetId(effect->key_) == componentId;
    });
}

void TouchEffectManager::RemoveComponentKey(const SurfaceBase& surface, std::int64_t componentKey) {
    std::erase_if(effects_, [&](const auto& effect) {
        return effect->surface_ == &surface && effect->key_ == componentKey;
    });
}

}  // namespace tarvex::framework
