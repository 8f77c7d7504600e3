// The colour of the hour, and the lamps.

#include "base/graphics/Graphics.h"
#include "game/data/Data.h"
#include "game/data/Define.h"
#include "game/state/CElapsedTime.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/map/GameMap.h"

namespace game {
namespace {

// The hour is the last one that still has the colour, so hour 4 is midnight and hour 5 is dawn.
struct Ambience {
    int untilHour;
    std::array<int, 3> color;
};
// Must stay in rising order, as the first entry that fits is taken, and must reach 23, as the
// search does not check for finding nothing.
constexpr Ambience kAmbiences[] = {{4, Define::AMBIENT_COLOR_MIDNIGHT}, {6, Define::AMBIENT_COLOR_DAWN},
                                   {11, Define::AMBIENT_COLOR_MORNING}, {15, Define::AMBIENT_COLOR_AFTERNOON},
                                   {18, Define::AMBIENT_COLOR_EVENING}, {23, Define::AMBIENT_COLOR_NIGHT}};
constexpr Color kLampColor{64, 64, 58};
constexpr int kLampRadius = 80;

/// Some never go out, though the afternoon's white light swallows theirs.
bool Shines(const ChipModel& lamp) {
    return lamp.Check(ChipModel::FLAG_LIGHT) && (CElapsedTime::GetHour() > 18 || lamp.IsMidnightLighting());
}

/// An ally's windows are lit once the alliance stands.
bool IsInhabited(const ChipModel& model) {
    if (model.type_ != ChipModel::TYPE_ALLIANCE) return true;
    // An alliance building without a known ally stays dark, as does one whose alliance is complete
    // but still in its later construction.
    const AllianceData* ally = Data::allianceData.Find(AllianceManager::GetInstance().GetAllianceId(model));
    return ally && ally->isCompleted() && !ally->isPostConstructing();
}

}  // namespace

std::array<int, 3> GameMap::GetAmbientColorRGB() {
    const int hour = CElapsedTime::GetHour();
    return std::ranges::find_if(kAmbiences, [&](const Ambience& a) { return hour <= a.untilHour; })->color;
}

int GameMap::GetAmbientColor() {
    const auto [red, green, blue] = GetAmbientColorRGB();
    return Graphics::GetColorOfRGB(red, green, blue);
}

bool GameMap::IsNight() {
    const int hour = CElapsedTime::GetHour();
    // Night runs from 19 to 5; hours 6 and 18 belong to the day.
    return hour < 6 || hour > 18;
}

bool GameMap::IsLampOn(const ChipModel& model) {
    // By day even a lamp that never goes out counts as off. At 3 o'clock just the midnight lamps
    // are on.
    return IsNight() && Shines(model) && IsInhabited(model);
}

void GameMap::UpdateBrightness() {
    Light->BeginUpdate(GetAmbientColor());
    for (const Building* building : Buildings()) {
        // Asks Shines and not IsLampOn, so lamps that never go out cast their light by day as
        // well.
        if (Shines(*building->Model())) Light->AddPointLight(building->GetCenter(), kLampColor, kLampRadius);
    }
    Light->EndUpdate();
}

}  // namespace game
