#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <vector>

namespace game {

/// The rest of a script that waits to run: AppData::GetDelayScript(delayId_, outcome_) from line_ on.
struct DelayEvent {
    int delayId_ = -1;
    int line_ = 0;
    int wait_ = 0;  // steps
    int talkChara_ = -1;
    Text args_ = u"";
    std::vector<int> argi_;
    int outcome_ = 0;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

}  // namespace game
