#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class AllianceData;

class SubFormAlliance : public SubFormEx {
  public:
    struct Row {
        Text allianceName_;
        int allianceSebFrame_ = 0;
        Text negotiationText_;
        Color negotiationTextColor_;
        bool showNew_ = false, showLocal_ = false, showImportant_ = false, showPointer_ = false;
    };

    SubFormAlliance();

    bool HasPartners() const { return !rows_.empty(); }
    virtual void OnDrawAlliance(const OnDrawData& /*data*/) {}
    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}

    std::vector<Row> rows_;
    Text selectAlliance_ = u"???";
    bool showSuccessRate_ = false;
    int successRate_ = 0;
    int buissnessBonusSebFrame_ = 0;
    Text businessBonusMultiplier_ = u"0", businessText_ = u"0";
};

/// The partners that the player can negotiate with here. It closes when one of them has been won.
class SubFormAllianceSub : public SubFormAlliance {
  public:
    explicit SubFormAllianceSub(int allianceId = -1, int tutorialId = -1);

    /// A partner who is found here is new to the player.
    static bool GetMenuState();

    bool Init() override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnDrawAlliance(const OnDrawData& data) override;
    void OnDrawClerk(const OnDrawData& data) override;

  private:
    void CreateAllianceList();
    void UpdateAllianceList();
    void ShowPartner(int allianceId);

    int allianceId_, tutorialId_;
    int tutorialIndex_ = -1;  // the only row that answers in a tutorial
    std::vector<AllianceData*> alliance_l;
};

}  // namespace game
