#pragma once

#include "base/port/Core.h"
#include "framework/data/FormulaData.h"
#include "framework/data/ScriptData.h"

#include <vector>

namespace tarvex::framework {

/// The rest of a script that goes on later.
struct DelayScript {
    Ref<ScriptData> script_;
    Ref<FormulaArgs> args_;
    std::vector<int> argi_;
    int line_ = 0;                  // where it goes on
    int wait_ = 0;                  // steps until then
    Ref<DelayScript> afterScript_;  // goes on when this one has ended

    void Serialize(OutputStream& stream) const;
    /// A script that belongs to a record becomes that record's own again.
    void Deserialize(InputStream& stream);
};

}  // namespace tarvex::framework
