/*
 * Connects a row of the chip table with the framework's map drawing. MakeCore translates the row's
 * numbers into a ModelCore, and Draw and Render then hand their work to that core, with the images
 * coming from the loaded chip package.
 */
#include "game/demo/ChipModel.h"

#include "framework/map/ModelCore.h"
#include "game/demo/Demo.h"

#include <array>

namespace game::demo {

DataClass ChipModel::Describe() {
    return {u"demo.ChipModel",
            {u"demo_chips.txt", DataLoad::FieldName, -1, {}},
            {DataFieldOf<&ChipModel::seb_>(u"seb_"), DataFieldOf<&ChipModel::frame_>(u"frame_"),
             DataFieldOf<&ChipModel::space_>(u"space_"), DataFieldOf<&ChipModel::look_>(u"look_"),
             DataFieldOf<&ChipModel::turns_>(u"turns_")}};
}

std::unique_ptr<ModelCore> ChipModel::MakeCore() {
    std::optional<ChipRotation> turns;
    // Each direction starts four frames after the one before, at 0, 4, 8 and 12. Without turns the
    // optional stays empty.
    if (turns_ != 0) turns = {{0, 4, 8, 12}, Dir::DOWN};
    auto core = std::make_unique<ModelCore>(FOLDER, *this, id_, seb_, std::array{frame_}, 1, 1,
                                            space_ != 0 ? std::vector{-1} : std::vector<int>(), turns);
    // The column goes in unchecked, so it must hold values of ModelCore::Flags.
    core->SetFlag(static_cast<ModelCore::Flags>(look_), true);
    core->SetRoute({}, 1, 1000);
    return core;
}

ResourceManager* ChipModel::GetResource(int /*seb*/) {
    return AppData::Get().Chips.Get();
}

void ChipModel::Draw(Graphics& g, float x, float y, float h, int frame, TfMap& map, int anchor,
                     IChipModel* ground) {
    Core->Draw(g, x, y, h, frame, map, anchor, ground ? ground->Core : nullptr, true);
}

void ChipModel::Render(Graphics& g, float x, float y, float h, int frame, TfMap& map) {
    Core->Render(g, x, y, h, frame, map, true);
}

}  // namespace game::demo
