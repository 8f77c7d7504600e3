// The small windows that tell what the player has just been given.
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

/// A picture above a message. A touch anywhere or the select key closes it.
class ObtainedNotice : public SubFormEx {
  public:
    using SubFormEx::SubFormEx;

    bool OnClick(Key::ID keyId) override;
};

class SubFormGetItem : public ObtainedNotice {
  public:
    SubFormGetItem();

    int itemFrameId_ = 0, productImgId_ = 0;
    Text itemName_, itemRewardNum_;
    bool showCustomerItem_ = false;
};

/// Making it gives the items.
class SubFormGetItemSub : public SubFormGetItem {
  public:
    SubFormGetItemSub(int itemId, int rewardNum);
};

class SubFormGetProduct : public ObtainedNotice {
  public:
    SubFormGetProduct();

    int productImgId_ = 0;
    Text productName_;
};

class SubFormGetProductSub : public SubFormGetProduct {
  public:
    explicit SubFormGetProductSub(int productId);
};

/// Cleaning has become easier.
class SubFormPowerup : public ObtainedNotice {
  public:
    SubFormPowerup();
};

class SubFormPowerupSub : public SubFormPowerup {};

class SubFormGetReward : public ObtainedNotice {
  public:
    SubFormGetReward();

    int equipmentFrame_ = 0;
    Text equipmentName_;
};

/// Of equipment for the registers.
class SubFormGetRewardSub : public SubFormGetReward {
  public:
    explicit SubFormGetRewardSub(int equipmentId);
};

class SubFormNewChipModel : public ObtainedNotice {
  public:
    SubFormNewChipModel();

    int chipImgId_ = 0;
    Text explain_;
};

/// Making it discovers the model or raises its stock. -1 stands for the starting stock, or for one more.
class SubFormNewChipModelSub : public SubFormNewChipModel {
  public:
    SubFormNewChipModelSub(int chipModelId, int addValue);
};

}  // namespace game
