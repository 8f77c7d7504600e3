#pragma once

#include "framework/data/DataTable.h"
#include "framework/map/IChipModel.h"

namespace game::demo {

using namespace tarvex;             // NOLINT: the whole folder speaks of the framework
using namespace tarvex::framework;  // NOLINT

/// What stands on the map: a line of "demo_chips.txt".
class ChipModel : public TableData<ChipModel>, public IChipModel {
  public:
    static constexpr char16_t FOLDER[] = u"demo";
    enum Ids { GRASS, ROAD, PAVEMENT, FLOOR, DOOR = 9, REGISTER, SHELF, COOLER, BOOKS };

    static DataClass Describe();

    int seb_ = 0, frame_ = 0;
    int space_ = 0;  // 1: what lies below is seen
    int look_ = 0;   // ModelCore::Flags
    int turns_ = 0;  // 1: it has four frames for each direction

    bool IsShelf() const noexcept { return id_ >= SHELF; }

    BaseData& Record() noexcept override { return *this; }
    std::unique_ptr<ModelCore> MakeCore() override;
    ResourceManager* GetResource(int seb) override;
    void Draw(Graphics& g, float x, float y, float h, int frame, TfMap& map, int anchor,
              IChipModel* ground) override;
    void Render(Graphics& g, float x, float y, float h, int frame, TfMap& map) override;
};

}  // namespace game::demo
