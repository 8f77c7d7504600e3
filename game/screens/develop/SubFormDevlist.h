#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class Clerk;
class TypeData;

class SubFormDevlist : public SubFormEx {
  public:
    struct Row {
        int iconSebFrame_ = 0, lvSebFrame_ = 0;
        Text typeName_{}, typeLv_{}, requirePoint_{};
        Color requirePointColor_{0, 0, 0};
        bool isNowDev_ = false, showNew_ = false, unfoundBoxVisibles_ = false;
    };

    SubFormDevlist();

    virtual void OnDrawClerk(const OnDrawData& /*feet*/) {}

    std::vector<Row> rows_;
    int devNumLeft_ = 0;  // free rooms
    bool showNoDevNumLeft_ = false;
};

/// The types of products, those that were found first, with their levels and what the next one costs.
class SubFormDevlistSub final : public SubFormDevlist {
  public:
    bool Init() override;
    bool OnSelectedScrollList(int row) override;
    void OnDrawClerk(const OnDrawData& feet) override;

  private:
    void CreateTypeList();
    void UpdateTypeList();
    static Row RowOf(const TypeData& type);

    std::vector<TypeData*> type_l_;
    std::vector<Ref<Clerk>> clerk_l;
};

}  // namespace game
