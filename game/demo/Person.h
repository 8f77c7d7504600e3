#pragma once

#include "base/resources/Seb.h"
#include "framework/route/MapObject.h"
#include "game/demo/StoreMap.h"

namespace game::demo {

/// A customer, who comes in, looks at shelves, pays and goes; or the clerk, who stays.
class Person : public MapObject {
  public:
    static constexpr int CLERK = 302;  // the number of a picture of people

    explicit Person(TfMap* map = nullptr, int look = CLERK) : MapObject(map), look_(look) {}

    Text ClassName() const override { return u"demo.Person"; }
    float GetMoveSpeed() const override { return 2.5f; }
    bool IsClerk() const noexcept { return look_ == CLERK; }
    /// The player touches it there.
    bool IsHit(const PointF& point) const;
    void Speak();
    PointF GetFukidashiPosition() const override { return Position + PointF(0, 0, 44); }

  protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

  private:
    void GoOn();
    /// One of the buildings, best one that nobody uses; null when there is none.
    TfBuilding* Choose(bool shelf) const;

    int look_;
    int step_ = 0;  // of its visit
    int frame_ = 0;
    ImageMap clothes_;  // its own picture in place of that of the sheets
};

}  // namespace game::demo
