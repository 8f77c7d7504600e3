#pragma once

#include "game/data/BaseData.h"

namespace game {

/// The look of a store's building. Its images are in the chip package.
class LayoutData : public BaseData<LayoutData> {
  public:
    static constexpr int FLAG_INIT = 1;

    static DataClass Describe();

    int wallImg_ = 0, wallImgNight_ = 0, waitWallImg_ = 0, roofImg_ = 0;
    int waitDoorImg_ = 0, waitFloorImg_ = 0, toiletDoorImg_ = 0;
    int streetlightSebFrame_ = 0;  // the next one at night
    int signBoardSebFrame_ = 0, sebFrontFrame_ = 0;
    int default_floorId_ = 0;
};

/// The slots of a shelf, and the looks that it takes when it sells only one type of product.
class ShelfTypeData : public BaseData<ShelfTypeData> {
  public:
    enum ID : int { TWO_CELL_REGISTER = 12 };

    /// An image of the window package and a sheet of the chip package; -1 where there is none.
    struct Look {
        int productType, img, seb, frame;
    };

    static DataClass Describe();

    int column_ = 1, row_ = 1;
    int temperature_ = -1;
    int shelfImg_ = 0;
    int offsetX_ = 0, offSetY_ = 0, offsetX2_ = 0, offsetY2_ = 0;
    int drinkShelfImg_ = -1, drinkSehlfSeb_ = -1;
    int cardShelfImg_ = -1, cardShelfSeb_ = -1;
    int fantasyShelfImg_ = -1, fantasyShelfSeb_ = -1;
    int umbrellaShelfImg_ = -1, umbrellaShelfSeb_ = -1;
    int steamShelfImg_ = -1, steamShelfSeb_ = -1, steamShelfFrame_ = -1;
    int friedShelfImg_ = -1, friedShelfSeb_ = -1, friedShelfFrame_ = -1;
    int roastedShelfImg_ = -1, roastedShelfSeb_ = -1, roastedShelfFrame_ = -1;
    int takeoutShelfImg_ = -1, takeoutShelfSeb_ = -1, takeoutShelfFrame_ = -1;
    int odenShelfImg_ = -1, odenShelfSeb_ = -1, odenShelfFrame_ = -1;

    /// In the order in which they are tried.
    std::array<Look, 9> Looks() const;
};

/// Rows ascend.
class ShelfGradeData : public BaseData<ShelfGradeData> {
  public:
    static DataClass Describe();

    int charmRequire_ = 0, qualityRequire_ = 0;
    int sebFrame_ = 0;
};

/// What stands on the counter. Every row after the first works like REGISTER_SHELF.
class RegiEquipmentData : public BaseData<RegiEquipmentData> {
  public:
    static constexpr int FLAG_INIT = 1;
    enum ID : int { REGISTER, REGISTER_SHELF, MAX_ID };

    static DataClass Describe();

    int seb_ = 0, equipFrame_ = 0, img_ = 0, thumbnailImg_ = 0;
    int shelfTypeId_ = -1;
    int maxStock_ = 0, init_purchase_ = 0;
    int initProcess_ = 0, maxProcess_ = 0;  // units that a store has on discovery, and at most
    int sellProductTypeNum_ = 0;
    std::vector<int> sellProductType_;
};

/// The cells around a building that gain charm from it.
class PatternData : public BaseData<PatternData> {
  public:
    static constexpr int EFFECT_TYPE_ALL = 0, EFFECT_TYPE_SAME = 1;
    static constexpr int PATTERN_SQUARE = 0, PATTERN_PLUS = 1, PATTERN_X = 2;

    static DataClass Describe();

    int effectType_ = 0, pattern_ = 0, patternSize_ = 1;
    int bonusCharm_ = 0;
};

/// A special rack: products that are worth more side by side.
class SpRackData : public BaseData<SpRackData> {
  public:
    static constexpr int FLAG_INIT = 1;

    static DataClass Describe();

    std::vector<int> productId_, typeId_, subTypeId_;  // three each; two of the lists are all -1
    int quality_ = 0, charm_ = 0, income_ = 0;
};

class ResidenceData : public BaseData<ResidenceData> {
  public:
    static constexpr int FLAG_INIT = 1;

    static DataClass Describe();
};

}  // namespace game
