// The colour of the hour, and the lamps.

#include "base/graphics/Graphics.h"
#include "game/data/Define.h"
#include "game/map/MapManager.h"
#include "game/player/CElapsedTime.h"

namespace game {
namespace {

struct Ambience {
    int untilHour;
    std::array<int, 3> color;
};
// The hours must ascend and the last must cover the end of the day: GetAmbientColorRGB takes the
// first entry that isn't passed and doesn't check for none. The hours are inclusive, so 4 is still
// midnight and 5 is dawn.
constexpr Ambience kAmbiences[] = {{4, Define::AMBIENT_COLOR_MIDNIGHT}, {6, Define::AMBIENT_COLOR_DAWN},
                                   {11, Define::AMBIENT_COLOR_MORNING}, {15, Define::AMBIENT_COLOR_AFTERNOON},
                                   {18, Define::AMBIENT_COLOR_EVENING}, {23, Define::AMBIENT_COLOR_NIGHT}};
constexpr Color kLampColor{64, 64, 58};
constexpr int kLampRadius = 80;

}  // namespace

std::array<int, 3> GameMap::GetAmbientColorRGB() {
    const int hour = CElapsedTime::GetHour();
    return std::ranges::find_if(kAmbiences, [&](const Ambience& a) { return hour <= a.untilHour; })->color;
}

int GameMap::GetAmbientColor() {
    const auto [red, green, blue] = GetAmbientColorRGB();
    return Graphics::GetColorOfRGB(red, green, blue);
}

// Models with IsMidnightLighting() shine at any hour, the others from 19 until the day ends; at 2
// they are dark.
bool GameMap::IsLampOn(const ChipModel& model) {
    return model.Check(ChipModel::FLAG_LIGHT) &&
           (model.IsMidnightLighting() || CElapsedTime::GetHour() >= 19);
}

void GameMap::UpdateBrightness(bool updateLight) {
    const MapManager& maps = MapManager::GetInstance();
    const int ambient = GetAmbientColor();
    Light->BeginUpdate(ambient);
    // In full white light no lamps are added. Otherwise they are added while the sky changes, or
    // at night when the caller asks for it.
    if (ambient != Graphics::WHITE && (maps.flg_skyChanging || (updateLight && maps.flg_night))) {
        for (const Building* building : Buildings()) {
            if (IsLampOn(*building->Model()))
                Light->AddPointLight(building->GetCenter(), kLampColor, kLampRadius);
        }
    }
    Light->EndUpdate();
}

}  // namespace game
