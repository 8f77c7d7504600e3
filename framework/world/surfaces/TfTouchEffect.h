#pragma once

#include "base/input/TouchComponent.h"
#include "base/port/Core.h"
#include "base/resources/Seb.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace tarvex::framework {

/// The flash that answers a press: it grows a little and fades within 400 ms. A game may derive its own class
/// (EngineTypes::TouchEffect) for further kinds.
class TfTouchEffect {
  public:
    static constexpr int ID_BUTTON = 0;  // the kind that this class draws

    /// What flashes.
    struct Picture {
        Ref<Seb> seb;
        int frame = 0;
        float scaleX = 1, scaleY = 1;
    };

    TfTouchEffect() = default;
    TfTouchEffect(const TfTouchEffect&) = delete;
    TfTouchEffect& operator=(const TfTouchEffect&) = delete;
    virtual ~TfTouchEffect() = default;

    void Init(SurfaceBase& surface, int id, float x, float y, const TouchComponent* component,
              std::optional<Picture> arg);
    /// Moves it on; true when its time is over.
    bool Frame();
    virtual void Draw(Graphics& g);

    SurfaceBase* surface_ = nullptr;
    float x_ = 0, y_ = 0;  // units of the surface
    // A second; braking ends in a stop.
    float vx_ = 0, vy_ = 0, ax_ = 0, ay_ = 0;
    std::int64_t key_ = 0;  // of the area that was touched
    int id_ = 0;
    std::optional<Picture> arg_;

  protected:
    std::int64_t time_ = 0;  // when it began

  private:
    std::int64_t lastFrameTime_ = 0;
};

/// The running effects, which are drawn over all surfaces.
class TouchEffectManager {
  public:
    static TouchEffectManager& GetInstance();

    TfTouchEffect& AddEffect(SurfaceBase& surface, int id, float x, float y, const TouchComponent* component,
                             std::optional<TfTouchEffect::Picture> arg = {});
    void Add(Ref<TfTouchEffect> effect) { effects_.push_back(std::move(effect)); }
    void Frame();
    void Draw(Graphics& g);

    const std::vector<Ref<TfTouchEffect>>& Effects() const noexcept { return effects_; }
    void Clear() noexcept { effects_.clear(); }
    /// Throws IndexOutOfRangeException.
    void RemoveEffect(int index) { RemoveEffect(*port::At(effects_, index)); }
    void RemoveEffect(const TfTouchEffect& effect);
    void RemoveSurface(const SurfaceBase& surface);
    void RemoveId(int id);
    void RemoveComponentId(const SurfaceBase& surface, int componentId);
    void RemoveComponentKey(const SurfaceBase& surface, std::int64_t componentKey);

  private:
    std::vector<Ref<TfTouchEffect>> effects_;        // the oldest first
    std::vector<Ref<TfTouchEffect>> effectsBuffer_;  // all that were made; one that doesn't run is used again
};

}  // namespace tarvex::framework
