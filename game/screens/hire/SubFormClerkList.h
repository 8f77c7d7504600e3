#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class ClerkData;

class SubFormClerkList : public SubFormEx {
  public:
    static constexpr short kList = 5;

    struct Row {
        int clerkId = 0;
        Text clerkName_, salary_, shiftText_;
        int clerkLv_ = 0;
        float expGauge_ = 0;
        bool showTrophy_ = false;
        std::array<int, 3> param_{};  // stamina, will, development
    };

    SubFormClerkList();

    int GetClerkNum() const { return static_cast<int>(rows_.size()); }
    bool HasClerks() const { return !rows_.empty(); }
    bool ShowsParam() const { return pageNum_ == 1; }
    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}

    std::vector<Row> rows_;
    bool showDetailButton_ = false;
    int buttonAlpha_ = 255;
    int lvSebScale_ = 100;
};

/// The clerks under contract, the highest level first. A row leads to the clerk's card.
class SubFormClerkListSub : public SubFormClerkList {
  public:
    /// Only the shift -1, which stands for all, lists anybody.
    explicit SubFormClerkListSub(int shift = -1, bool showTutorial = false)
        : shift_(shift), showTutorial_(showTutorial) {}

    bool Init() override;
    bool Update() override;
    void UpdatePage() override;
    bool OnSelectedScrollList(int id) override;
    bool OnTouch(Key::ID keyId) override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    void InitClerkList();
    static Row MakeRow(const ClerkData& clerk);
    void OpenClerkCard();
    /// Selects the clerk that the card showed last; -1: the one that it was opened on.
    void ReturnFromCard(int index);

    int shift_;
    bool showTutorial_;
};

}  // namespace game
