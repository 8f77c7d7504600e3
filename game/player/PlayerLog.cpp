// The income log, and the popups that wait.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"

namespace game {
namespace {

constexpr int kIncomeLogLength = 30;

// Draws among the remarks for the product's subtype and those with subType_ -1, which fit any
// product. The result is an id, or -1 when none fits.
int DrawRemark(const ProductData& product) {
    std::vector<int> fitting;
    for (const LogData& remark : Data::logData) {
        if (remark.subType_ == -1 || remark.subType_ == product.subType_) fitting.push_back(remark.id_);
    }
    return fitting.empty() ? -1 : IListExtension::Random(fitting);
}

}  // namespace

void PlayerData::RegistCustomerLog(int mapId, int customerId, int income, int productId, int chipModelId) {
    const int logId = productId == -1 ? -1 : DrawRemark(Data::productData[productId]);
    customer_logInfo_.push_back({GetAreaId(mapId), customerId, income, productId, chipModelId, logId});
    if (std::ssize(customer_logInfo_) > kIncomeLogLength) {
        // One entry comes in per call, so dropping the oldest is enough. The later ones move down
        // by one, and the shown index follows: entry 12 is now 11.
        customer_logInfo_.erase(customer_logInfo_.begin());
        if (CurrentBottomBarCustomerLog) CurrentBottomBarCustomerLog->IndexInCustomerLogInfo--;
    }
    // Without a remark the bar keeps what it shows. The index is taken after the erase, so it is
    // 29 at most.
    if (logId != -1)
        CurrentBottomBarCustomerLog = BottomBarCustomerLog{static_cast<int>(customer_logInfo_.size()) - 1};
}

void PlayerData::UpdateBottomBarCustomerLog() {
    if (!CurrentBottomBarCustomerLog) return;
    CurrentBottomBarCustomerLog->Update();
    if (CurrentBottomBarCustomerLog->IsFinished()) CurrentBottomBarCustomerLog.reset();
}

bool PlayerData::TryGetLog(IncomeLogInfo& log) const {
    // The index also falls to -1 when the shown entry itself, at 0, was dropped from the log.
    const int index = CurrentBottomBarCustomerLog ? CurrentBottomBarCustomerLog->IndexInCustomerLogInfo : -1;
    const bool there = Lib::CheckLength(customer_logInfo_, index);
    log = there ? customer_logInfo_[index] : IncomeLogInfo();
    return there;
}

void PlayerData::AddCustomerDreamPopup(int customerId, int dreamIndex, int productId) {
    dream_popup_l_.push_back({customerId, dreamIndex, productId});
}

void PlayerData::AddPlayerGarbagePopup(int rewardType, int itemId, int rewardValue) {
    garbage_popup_l_.push_back({rewardType, itemId, rewardValue});
}

}  // namespace game
