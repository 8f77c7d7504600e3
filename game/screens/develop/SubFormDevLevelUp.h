/*
 * A notice for a type's new level: the base class holds the name, level and icon frame that its
 * layout can show.
 */
#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormDevLevelUp : public SubFormEx {
  public:
    SubFormDevLevelUp();

    Text typeName_ = u"0", typeLv_ = u"0";
    int typeSebFrame_ = 0;
};

/// Announces a type's new level.
class SubFormDevLevelUpSub final : public BriefNotice<SubFormDevLevelUp> {
  public:
    SubFormDevLevelUpSub() = default;
    explicit SubFormDevLevelUpSub(int typeId);
};

}  // namespace game
