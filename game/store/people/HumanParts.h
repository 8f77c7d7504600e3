#pragma once

#include "base/types/FlagSet.h"
#include "game/Prelude.h"

#include <array>
#include <cstdint>
#include <vector>

namespace game {

class ClerkData;
class CustomerData;
class Human;
class RivalClerkData;

/// What a customer carries, and a vehicle's rider.
struct CustomerPart {
    static constexpr int MAX_BUY_NUM = 1980, MAX_USED_CHIP = 20;

    /// One unit in the basket.
    struct BuyProductInfo {
        std::int64_t buildingUId = -1;
        int productId = -1;
        int income = 0;
        int sellIndex = 0;
    };
    struct SumBuyList {
        int productId, buyNum;
    };

    int c_data_id = -1;
    CustomerData* c_data_ = nullptr;
    int moneyTextIndex_ = -1, buyProductIndex_ = 0;
    int inChip_loopNum = 0;  // purchases still to make at this shelf
    std::vector<BuyProductInfo> inChip_buyList;
    int inChip_buyIndex = 0;  // its size
    int totalIncome_ = 0, uniqueProductIdBoughtNum_ = 0;
    int usedChipNum_ = 0;
    std::array<int, MAX_USED_CHIP> usedChipIds_{};
    int forceHashigoNum_ = 0;  // shelves that it still has to visit
    int umbrellaId_ = -1;
    int outDoorUseNumleft_ = 0;
    int getPresentGauge_ = 0, cnt_getPresentGauge_ = 0;
    int disp_presentEfNum_ = 0, cnt_getPresentNum_ = 0, present_getNum_ = 0;
    bool present_overLine_ = false;
    std::array<int, 2> present_screenPos_{};
    int regular_frame_ = 0;
    Weak<Human> interactHuman_;  // who serves it
    std::array<int, 2> tmp_regular_totalCharm_{}, tmp_regular_totalQuality_{};
};

/// What a clerk carries, and the truck's driver.
struct ClerkPart {
    enum ClerkFlag : int {
        FLAG_CL_PRIORITY_QUEUEING_REGISTER = 1,
        FLAG_CL_REDUCE_TASK_DELAY = 2,
        FLAG_CL_WORK_THIS_MONTH = 4,
        FLAG_CL_SHIFT_IN_BREAK = 8,
        FLAG_CL_SHIFT_TO_BREAK = 16,
        FLAG_CL_IN_BREAK = 32,
        FLAG_CL_WORK_ON_NIGHT_SHIFT = 64
    };
    enum class AURA_TYPE { NONE, BLUE, GREEN, ORANGE, RAINBOW };

    int cl_data_id = -1;
    ClerkData* cl_data_ = nullptr;
    int cl_task_ = -1;
    int taskDelay_ = 0, noTaskCnt_ = 0, current_task_index_ = 0;
    std::int64_t inChargedBuildingUid_ = -1;
    int workMonth_ = 0, shift_ = -1, current_stamina_ = 0;
    int breakXi_ = -1, breakYi_ = -1;
    FlagSet<ClerkFlag> flag_cl_;
    AURA_TYPE auraType_ = AURA_TYPE::NONE;
    int auraDuration_ = 0, auragauge_ = 0, auraActivatedNum_ = 0;
};

struct RivalClerkPart {
    int rv_data_id = -1;
    RivalClerkData* rv_data_ = nullptr;
};

}  // namespace game
