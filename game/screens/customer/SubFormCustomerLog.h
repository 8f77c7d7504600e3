#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormCustomerLog : public SubFormEx {
  public:
    /// As it is made, it stands for an entry that is still to come.
    struct Row {
        int customerId_ = -1;
        Text customerName_ = u"---", income_ = u"---", logText_ = u"---";
        int regularSebFrame_ = 0, productImgId_ = -1, chipModelImgId_ = -1;
        bool showFinishRegularBonus_ = false, showRegularLv_ = false;
        bool showProductId_ = false, showChipModel_ = false;
    };

    SubFormCustomerLog();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    std::array<Row, 30> rows_;
};

/// Who paid in this store lately, the newest first.
class SubFormCustomerLogSub : public SubFormCustomerLog {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int id) override;
    void OnDrawCustomer(const OnDrawData& d) override;
};

}  // namespace game
