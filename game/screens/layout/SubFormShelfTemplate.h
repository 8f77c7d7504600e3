#pragma once

#include "game/screens/base/SubFormEx.h"

#include <cstdint>
#include <vector>

namespace game {

class ChipModel;
class ShelfEdit;

class SubFormShelfTemplate : public SubFormEx {
  public:
    struct Row {
        int templateNum_ = 0;
        bool isUsed = false;
        Text requirePayment_ = u"--";
        Color paymentColor{0, 0, 0};
        int totalSpRack_ = 0;
    };

    SubFormShelfTemplate();

    bool CanSave() const { return templateIndex_ != -1; }
    bool CanLoad() const { return CanSave() && port::At(rows_, templateIndex_).isUsed; }
    virtual void OnDrawFrontSellingProduct(const OnDrawData& /*data*/) {}

    Text chipName_ = u"";
    std::vector<Row> rows_;
    int templateIndex_ = -1;  // the selected row
};

/// Saves what a shelf holds into a template of its model, or loads one. A load only closes the screen with
/// the result 0 and leaves the products in PlayerData::template_productId_l.
class SubFormShelfTemplateSub : public SubFormShelfTemplate {
  public:
    explicit SubFormShelfTemplateSub(const ShelfEdit& edit);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override { templateIndex_ = id; }
    bool OnSelectedScrollList(int id) override;
    void OnDrawFrontSellingProduct(const OnDrawData& data) override;

  private:
    void UpdateTemplateList();
    std::int64_t GetRequirePayment(int index) const;
    void AskToSave();
    void AskToLoad();
    void Save();
    void Load();

    const ShelfEdit& edit_;
    ChipModel& cm_;
};

}  // namespace game
