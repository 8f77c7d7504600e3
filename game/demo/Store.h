#pragma once

#include "framework/widgets/components/WorldComponent.h"
#include "game/demo/StoreMap.h"

namespace game::demo {

/// The world of the store: customers come, and the day passes.
class Store : public WorldComponent {
  public:
    Store() : WorldComponent(u"store") {}

    Text ClassName() const override { return u"demo.Store"; }

    /// A new one, with its clerk.
    void Open();
    StoreMap& Map() const { return static_cast<StoreMap&>(Checked(GetMap())); }
    /// In minutes.
    int Time() const noexcept { return minutes_; }
    int Customers() const;
    void AddCustomer();

    int MostCustomers = 12;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  protected:
    void OnPreControl() override;

  private:
    void PassTime();

    int minutes_ = 9 * 60, lit_ = -1;
};

}  // namespace game::demo
