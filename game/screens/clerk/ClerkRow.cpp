/*
 * Copies what the screens show of a clerk into a ClerkRow, with the pay already made into text, so
 * a row keeps its old values until it is built again.
 */
#include "game/screens/clerk/ClerkRow.h"

#include "game/data/ClerkData.h"
#include "game/screens/base/MyFormBase.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game {

ClerkRow::ClerkRow(const ClerkData& clerk)
    : id_(clerk.id_),
      name_(GetClerkName(clerk)),
      shownLv_(clerk.lv_ + 1),
      stamina_(clerk.GetMaxStamina()),
      will_(clerk.GetWill()),
      develop_(clerk.GetDevelop()),
      isInContract_(clerk.IsInContract()),
      salary_(MyFormBase::YEN(clerk.GetSalary(clerk.lv_))),
      contract_(MyFormBase::YEN(clerk.GetContract())),
      goodWeather_(clerk.goodWeather_),
      showTrophy_(clerk.Check2(ClerkData::FLAG2_WIN_COMPETITION)) {
    // Without a positive requirement the gauge keeps its 0, which also avoids dividing by 0. 30 of
    // 120 gives 0.25, and a surplus stops at 1.
    if (const int need = clerk.GetRequireExp(); need > 0)
        expGauge_ = std::clamp(static_cast<float>(clerk.cl_exp_) / static_cast<float>(need), 0.0f, 1.0f);
}

bool ClerkRow::IsTopLevel() const {
    return shownLv_ > ClerkData::MAX_LV;
}

Text GetClerkName(const ClerkData& clerk) {
    return MyFormBase::LT(clerk.nickName_);
}

void DrawClerk(Graphics& g, int clerkId, int mapId, int sheet, int tick, int x, int y) {
    // -1 is nobody, so an empty seat can be passed as it is.
    if (clerkId == -1) return;
    AppDraw::DrawCharacter(g, AppDraw::CLERK, x, y, clerkId, sheet, BodySet::GetFrame(sheet, tick, true),
                           mapId == -1 ? -1 : AppDraw::UniformOf(mapId));
}

}  // namespace game
