// What the screens about purchases have in common.
#pragma once

#include "game/data/Define.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/screens/base/MyFormBase.h"
#include "game/store/map/Building.h"

#include <algorithm>

namespace game::quantities {

inline constexpr int kStep = 10;

inline Text CountText(std::int64_t units) {
    return MyFormBase::LT(u"<0>個", MyFormBase::Comma(units));
}

inline Text NameOf(const Building& shelf) {
    return shelf.equipmentId_ > 0 ? shelf.GetRegiEquimentName() : shelf.GetBuildingName();
}

/// One step up or down, with a click unless it is at its limit.
inline void Step(int& value, bool up, int min = 0, int max = Define::SHELF_MAX_PURCHASE) {
    const int next = up ? std::min(value + kStep, max) : std::max(value - kStep, min);
    if (std::exchange(value, next) != next) AppData::PlaySe(SoundDefine::Plus);
}

}  // namespace game::quantities
