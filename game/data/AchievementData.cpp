/*
 * Saves and restores an achievement's finish date, value and flags, and repairs the date after
 * loading.
 */
#include "game/data/AchievementData.h"

namespace game {

void AchievementData::Serialize(OutputStream& stream) const {
    // The value is held in 64 bits but saved as an int, so it stops at the limits instead of
    // wrapping.
    WriteValues(stream, finishDate,
                static_cast<int>(std::clamp<std::int64_t>(currentValue_, INT32_MIN, INT32_MAX)), flagCheck_);
}

void AchievementData::Deserialize(InputStream& stream) {
    int value = 0;
    ReadValues(stream, std::tie(finishDate, value, flagCheck_));
    currentValue_ = value;
}

void AchievementData::OnDeserialized() {
    // Seasons run from 0 to 3: 120512 gives 512 / 100 = 5, so the date is dropped.
    if (finishDate < 0 || finishDate % 10000 / 100 > 3) finishDate = -1;
}

}  // namespace game
