#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

/// One of the peddler's goods with its price. His shop asks by a plain dialog instead.
class SubFormPeddlerConfirm : public SubFormEx {
  public:
    SubFormPeddlerConfirm();

    Text itemName_ = u"0", storePrizeText_ = u"0", totalPrizeText_ = u"0", explain_ = u"0";
    int itemSebFrame_ = 0, haveNum_ = 0;
    bool showPopup_ = false, showArrow_ = false;
    int popupPosX_ = 0, popupPosY_ = 0, popupAlpha_ = 0;
    Text popupProcess_ = u"0";
};

class SubFormPeddlerConfirmSub final : public SubFormPeddlerConfirm {};

}  // namespace game
