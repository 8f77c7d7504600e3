#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class SubFormDevGetFacility : public SubFormEx {
  public:
    SubFormDevGetFacility();

    int imgId_ = 0;
    Text facilityName_ = u"0";
};

/// Announces a new facility or a new piece of equipment for the counter.
class SubFormDevGetFacilitySub final : public BriefNotice<SubFormDevGetFacility> {
  public:
    static constexpr int FACILITY_CHIPMODEL = 0, FACILITY_REGIEQUIP = 1;

    SubFormDevGetFacilitySub() = default;
    SubFormDevGetFacilitySub(int facilityType, int id);
};

}  // namespace game
