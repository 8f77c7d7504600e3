#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormNomination : public SubFormEx {
  public:
    SubFormNomination();
};

/// The crew sets off for a contest. It ends by itself.
class SubFormNominationSub final : public Notice<SubFormNomination> {
  public:
    SubFormNominationSub() : Notice({.closeKey = Key::SOFT2}) {}
};

}  // namespace game
