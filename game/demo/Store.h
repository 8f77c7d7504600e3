#pragma once

#include "framework/widgets/components/WorldComponent.h"
#include "game/demo/StoreMap.h"

namespace game::demo {

/// The world of the store: customers come, and the day passes.
class Store : public WorldComponent {
  public:
    Store() : WorldComponent(u"store") {}

    /// A new one, with its clerk.
    void Open();
    StoreMap& Map() const { return static_cast<StoreMap&>(Checked(GetMap())); }
    int Customers() const;
    void AddCustomer();

    int Time = 9 * 60;  // of the day, in minutes
    int MostCustomers = 12;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  protected:
    void OnPreControl() override;

  private:
    void PassTime();

    int lit_ = -1;  // the time that the light is for
};

}  // namespace game::demo
