/*
 * Helpers the development screens share: they read whether a type was found, put its level and
 * cost into text and colour, and pick and draw clerks. They keep no state and ask the player's
 * data and the managers at every call.
 */
#include "game/screens/develop/Workshop.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/MyFormBase.h"
#include "game/store/AppDraw.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::workshop {

bool IsFound(const TypeData& type) {
    return PlayerData::GetInstance().type_find_.at(type.id_);
}

// The Chinese branch ignores the pattern, so a caller's own spacing has no effect there. Elsewhere
// level 3 with the default pattern gives "Lv3".
Text LevelText(int level, const Text& pattern) {
    if (MyFormBase::Zh_CN()) return Concat(u"等级", level);  // Not translated: it is Chinese
    return MyFormBase::LT(pattern, MyFormBase::Comma(level));
}

// The maximum is tested before the lookup, since the entry at the present level is the price of
// the next one.
Text CostText(const TypeData& type) {
    if (TypeDevelopManager::GetInstance().IsMaxLv(type.id_)) return u"MAX";
    return MyFormBase::Comma(port::At(type.levelUp_cost_, type.lv_));
}

Color CostColor(const TypeData& type) {
    // Must test the maximum and read the same entry as CostText, or number and colour would
    // disagree.
    const bool isShort = !TypeDevelopManager::GetInstance().IsMaxLv(type.id_) &&
                         !AppData::CheckIdea(port::At(type.levelUp_cost_, type.lv_));
    return {isShort ? 255 : 0, 0, 0};
}

std::vector<Ref<Clerk>> AllClerks() {
    return HumanManager::GetInstance().GetClerkList(-1, false, false, true);
}

Ref<Clerk> AnyOf(const std::vector<Ref<Clerk>>& clerks) {
    return clerks.empty() ? nullptr : clerks[TfUtil::Random(static_cast<int>(clerks.size()))];
}

// The motion picks both the pose and its frame, so the same sebId has to go to both calls.
void DrawClerk(Graphics& g, int x, int y, const Clerk& clerk, int sebId, int updates) {
    AppDraw::DrawCharacter(g, AppDraw::CLERK, x, y, clerk.cl_data_id, sebId,
                           BodySet::GetFrame(sebId, updates, true), AppDraw::UniformOf(clerk.mapId_));
}

}  // namespace game::workshop
