/*
 * Collects the ids of the rival clerks on the current map and draws a list of such clerks in
 * evenly spaced slots.
 */
#include "game/screens/awards/Stage.h"

#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "game/store/people/RivalClerk.h"

namespace game::stage {

std::vector<int> GetRivalClerkIds() {
    std::vector<int> ids;
    for (const auto& clerk : HumanManager::GetInstance().GetRivalClerkList(S::CurrentMapId))
        ids.push_back(clerk->rv_data_id);
    return ids;
}

void DrawRivalClerks(const OnDrawData& at, const std::vector<int>& clerkIds, int width, int sheet,
                     int frame) {
    const int count = static_cast<int>(clerkIds.size());
    for (int i = 0; i < count; ++i) {
        // An empty list never gets to this division. For 3 clerks in 100 the slot is 33, with
        // centres at -34, -1 and 32 from at.x_.
        const int room = width / count;
        AppDraw::DrawCharacter(at.g_, AppDraw::RIVAL_CLERK, at.x_ + i * room + room / 2 - width / 2, at.y_,
                               clerkIds[i], sheet, frame);
    }
}

}  // namespace game::stage
