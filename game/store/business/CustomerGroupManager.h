#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <vector>

namespace game {

/// Sends groups of customers to the store one by one, and lets customers say when their favourite is on sale.
class CustomerGroupManager {
  public:
    static constexpr int DELAY = 10;  // steps between two members

    struct CustomerGroupInfo {
        int groupId_ = 0, mapId_ = 0;
        int appearNumLeft_ = 0;
        int spawnXi_ = 0, spawnYi_ = 0;
    };

    static CustomerGroupManager& GetInstance();
    void Reset() { Init(); }
    bool Init();
    void UpdateHour();
    void Update();
    /// The store sells something else, or a customer has become known: whoever finds his favourite now says
    /// so.
    void LookForFavourites() noexcept { mayFindFavourites_ = true; }
    /// One member of the first group.
    void CreateCustomerGroup();
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int delayCnt_ = 0;
    std::vector<CustomerGroupInfo> groupInfo_l_;  // on their way

  private:
    CustomerGroupManager() = default;
    static void AnnounceLikedProduct();

    bool mayFindFavourites_ = true;
};

}  // namespace game
