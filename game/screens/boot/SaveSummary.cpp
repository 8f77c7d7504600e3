/*
 * Reads and clears the figures that the system's record keeps of each save, without loading a
 * game.
 */
#include "game/screens/boot/SaveSummary.h"

#include "game/player/AppData.h"
#include "game/save/SaveManager.h"

namespace game {

std::optional<SaveSummary> SaveSummary::Read(int file) {
    const int date = S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + file];
    // A negative date is the mark that Forget leaves.
    if (date < 0 || !Checked(SaveManager::GetInstance()).ExistsGame(file)) return std::nullopt;
    // The date packs three numbers: 120315 gives year 12, season 3 and hour 15.
    return SaveSummary{date / 10000, date / 100 % 100, date % 100,
                       S::System::strs()[SystemData::SYSSAVES_SAVE1_NAME + file],
                       S::System::lngs()[SystemData::SYSSAVES_SAVE1_MONEY + file]};
}

void SaveSummary::Forget(int file) {
    auto& date = S::System::ints()[SystemData::SYSSAVEI_SAVE1_DATE + file];
    const int before = date;
    date = -1;
    try {
        AppData::SaveSystem();
    } catch (const std::exception&) {
        date = before;
        throw;
    }
}

}  // namespace game
