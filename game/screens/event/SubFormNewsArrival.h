#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormNewsArrival : public SubFormEx {
  public:
    enum TimeLineEventId { END };

    SubFormNewsArrival();
};

/// The newsletter has come. The script that shows this opens the reader too.
class SubFormNewsArrivalSub final : public Notice<SubFormNewsArrival> {};

}  // namespace game
