/*
 * Keeps the state of clerks and rival clerks in plain structs with defaults. HumanRecord.cpp
 * writes these fields for every kind of person, so the defaults also end up in the records of
 * those who are no clerks.
 */
#pragma once

#include "base/types/FlagSet.h"
#include "game/Prelude.h"

#include <cstdint>

namespace game {

class ClerkData;
class RivalClerkData;

/// What a clerk carries, and the truck's driver.
struct ClerkPart {
    // Single bits, combined in flag_cl_ and saved with it, so a changed value would alter old
    // records.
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
