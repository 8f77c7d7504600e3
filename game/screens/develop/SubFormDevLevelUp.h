#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/develop/Fanfare.h"

namespace game {

class SubFormDevLevelUp : public SubFormEx {
  public:
    SubFormDevLevelUp();

    Text typeName_, typeLv_;
    int typeSebFrame_ = 0;
};

/// Announces a type's new level.
class SubFormDevLevelUpSub final : public Fanfare<SubFormDevLevelUp> {
  public:
    SubFormDevLevelUpSub() = default;
    explicit SubFormDevLevelUpSub(int typeId);
};

}  // namespace game
