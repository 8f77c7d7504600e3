// What a facility does for the store, indoors and outdoors.
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class ChipModel;
class MapChip;

/// What both windows show.
class SubFormChipInfo : public SubFormEx {
  public:
    using SubFormEx::SubFormEx;

    virtual void OnDrawChip(const OnDrawData& /*data*/) {}

    Text chipName_ = u"";
    int chipImgId_ = 0;
    bool isUseableChip_ = true;  // it has a level
    int level_ = 0;
    float expGauge_ = 0;
    bool showMoneyGet_ = false;
    Text moneyGet_ = u"", upkeep_ = u"0";
    Text explain1_ = u"", explain2_ = u"";  // what customers must do, and the reward

    // Only outdoors
    Text topic_ = u"0";
    int topicPosY_ = 0;

  protected:
    /// The chip's model if there is a chip, which counts as opened once more. Null for none.
    const ChipModel* ShowModel(MapChip* chip, const ChipModel* model);
    void ShowUse(const ChipModel& model);

  private:
    static Text GetExplain1(const ChipModel& model);
};

class SubFormChipInfo2 : public SubFormChipInfo {
  public:
    SubFormChipInfo2();
};

class SubFormChipInfoOutside : public SubFormChipInfo {
  public:
    SubFormChipInfoOutside();
};

/// Of a facility on the map, or of a model that is being placed.
class SubFormChipInfo2Sub : public SubFormChipInfo2 {
  public:
    explicit SubFormChipInfo2Sub(MapChip* mapChip = nullptr, const ChipModel* model = nullptr)
        : mapchip_(mapChip), cm_(model) {}

    bool Init() override;

  private:
    MapChip* mapchip_;
    const ChipModel* cm_;
};

class SubFormChipInfoOutsideSub : public SubFormChipInfoOutside {
  public:
    explicit SubFormChipInfoOutsideSub(MapChip* mapChip = nullptr, const ChipModel* model = nullptr)
        : mapchip_(mapChip), cm_(model) {}

    bool Init() override;
    /// The signboard, in the design of the store.
    void OnDrawChip(const OnDrawData& data) override;

  private:
    MapChip* mapchip_;
    const ChipModel* cm_;
};

}  // namespace game
