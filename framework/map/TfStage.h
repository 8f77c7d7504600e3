#pragma once

#include "base/port/InputStream.h"

#include <vector>

namespace tarvex::framework {

/// A list of chips that a map file gives beside the map itself.
struct TfStage {
    struct Chip {
        int xi_, yi_;
        std::vector<int> layers_;  // model and frame of each, from the top
    };
    std::vector<Chip> chipList_;

    void Load(InputStream& stream);
};

}  // namespace tarvex::framework
