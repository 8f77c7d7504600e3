/*
 * Turns a contest prize into a text or a pictograph frame, and draws a shelf with its goods. The
 * functions keep no state of their own, so the contest screens share them freely.
 */
#include "game/screens/compe/Exhibits.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/store/AppDraw.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"
#include "resid/chip.h"

namespace game::exhibits {

Text Describe(const CompetitionPrize& prize) {
    using Form = MyFormBase;
    // Things come before amounts: a prize with a model or equipment is named, and its amount isn't
    // looked at.
    if (prize.model) return Form::LT(prize.model->name_);
    if (prize.equipment) return Form::LT(prize.equipment->name_);
    if (prize.kind == CompeRewardData::REWARD_TYPE_MONEY) return Form::YEN(prize.amount);
    if (prize.kind == CompeRewardData::REWARD_TYPE_IDEA) return Form::LT(u"<0>個", Form::Comma(prize.amount));
    if (prize.kind == CompeRewardData::REWARD_TYPE_KPOINT) return Form::Points(prize.amount, u"P");
    return u"0";
}

int Pictograph(const CompetitionPrize& prize) {
    // Counted from money: money gives 0 and the kind after it 1. Other numbers are held within 0
    // to 2, so the frame stays in range for things too.
    return std::clamp(prize.kind - CompeRewardData::REWARD_TYPE_MONEY, 0, 2);
}

void DrawShelf(Graphics& g, int x, int y, ChipModel& model, int frame, int dir, Building* building) {
    GameMap& map = MapManager::GetInstance().currentMap_();
    // An altSebId_ of -1 means that the building has no picture of its own, and the model draws
    // itself.
    if (building && building->altSebId_ != -1) {
        model.RenderSeb(g, x, y, 0, frame, 0, *Res::GetSeb(Res::RESCHIP_SEB::Id(building->altSebId_)), map,
                        DepthLayer::Normal, 0);
    } else {
        model.Render(g, x, y, 0, frame, map);
    }
    AppDraw::DrawShelfProduct(g, x, y, 0, model, dir, building, &map, !building);
}

}  // namespace game::exhibits
