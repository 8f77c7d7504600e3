#pragma once

#include "game/Prelude.h"

#include <vector>

namespace game::report {

struct Record {
    Text name_, value_;
    bool hasAwards_ = false;  // their icons stand beside it
};

/// What the company has achieved in this game, in the order in which it is shown.
std::vector<Record> StoreRecords();

}  // namespace game::report
