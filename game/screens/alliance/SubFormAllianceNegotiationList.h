#pragma once

#include "game/screens/base/SubFormEx.h"

#include <vector>

namespace game {

class SubFormAllianceNegotiationList : public SubFormEx {
  public:
    static constexpr int kList = 4;
    struct Row {
        int allianceSebFrame_ = 0;
        Text negotiationName_, requireCost_ = u"";
        int alpha_ = 0;  // of the veil
        bool favoriteStarVisibles_ = false;
    };

    SubFormAllianceNegotiationList();

    std::vector<Row> rows_;
};

/// Picks the method for a slot of a negotiation. Its result is the method's id, or REMOVE_RESULT.
class SubFormAllianceNegotiationListSub : public SubFormAllianceNegotiationList {
  public:
    static constexpr int REMOVE_INDEX = 0, REMOVE_RESULT = 1000;

    /// `chosen`: the method that the slot has now, or -1.
    explicit SubFormAllianceNegotiationListSub(int allianceId = -1, int chosen = -1)
        : allianceId_(allianceId), chosen_(chosen) {}

    bool Init() override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;

    /// As the store's topic was when the screen opened.
    bool IsAvailableNegotiation(int negotiationId) const;
    /// Empty for a method that can't be chosen, and for -1.
    Text GetCostText(int negotiationId) const;

  private:
    int allianceId_, chosen_;
    int currentMapTopic_ = 0;
};

}  // namespace game
