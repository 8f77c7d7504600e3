#pragma once

#include "base/input/SurfaceBase.h"
#include "base/port/Core.h"
#include "framework/world/surfaces/TouchKinds.h"

#include <cstdint>
#include <vector>

namespace tarvex::framework {

/// A surface whose touch areas have kinds and share the space where they overlap.
class TfSurface : public SurfaceBase {
  public:
    /// A horizontal stretch.
    struct Span {
        float x, width;
    };
    /// The lower end of the screen between the soft keys that lie over it.
    Span GetBottomSize() const;
    /// The part of a stretch that lies there. The width is negative when none does.
    Span AdjustBottomSize(float x, float width) const;

    /// Edges that touch count.
    static constexpr bool CheckHitRect(int x1, int y1, int w1, int h1, int x2, int y2, int w2,
                                       int h2) noexcept {
        return x1 + w1 >= x2 && x2 + w2 >= x1 && y2 + h2 >= y1 && y1 + h1 >= y2;
    }

  protected:
    explicit TfSurface(const TouchKinds& kinds) noexcept : kinds_(kinds) {}

    /// Registers an area and divides its overlaps with others of the same owner, priority and collision.
    /// Null while nothing may be registered.
    Ref<TouchComponent> AddSharing(int id, int x, int y, int width, int height, int value,
                                   const Ref<TouchOption>& option);

  private:
    std::uint32_t CollisionBits(const TouchComponent& area) const noexcept;
    void Share(TouchComponent& area);

    struct Neighbour {
        TouchComponent* area;
        int distance;  // of the centres, squared
    };
    const TouchKinds& kinds_;
    std::vector<Neighbour> buffer_;
};

/// The base of the game view and of the pad, each with kinds of its own.
template <class T>
class TfSurfaceBase : public TfSurface {
  public:
    using OnTouchEventDelegate = TouchKind::OnTouchEventDelegate;

    /// Of T, beginning with those that T::MakeTouchKinds gives.
    static TouchKinds& Touches() {
        static TouchKinds kinds = T::MakeTouchKinds();
        return kinds;
    }
    /// A new kind of areas, under the lowest free id.
    static int CreateTouchComponent(int marginLeft, int marginRight, int marginTop, int marginBottom,
                                    bool isCollision, bool isLimitedView, OnTouchEventDelegate method) {
        return Touches().Create({marginLeft, marginTop, marginRight, marginBottom}, isCollision,
                                isLimitedView, std::move(method));
    }
    /// Throws when the id is taken.
    static void RegistTouchComponent(int id, int marginLeft, int marginRight, int marginTop, int marginBottom,
                                     bool isCollision, bool isLimitedView, OnTouchEventDelegate method) {
        Touches().Regist({id,
                          {marginLeft, marginTop, marginRight, marginBottom},
                          isCollision,
                          isLimitedView,
                          std::move(method)});
    }
    static void RegistTouchMethod(int id, OnTouchEventDelegate method) {
        Touches().SetMethod(id, std::move(method));
    }
    static int CreateTouchValue(Text name = nullptr) { return Touches().CreateValue(std::move(name)); }

  protected:
    TfSurfaceBase() : TfSurface(Touches()) {}
};

}  // namespace tarvex::framework
