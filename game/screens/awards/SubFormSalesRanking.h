#pragma once

#include "game/screens/base/SubFormEx.h"

#include <span>

namespace game {

class SpecialRewardData;

class SubFormSalesRanking : public SubFormEx {
  public:
    // clang-format off
    enum TimeLineEventId { reward1, preReward1, preReward2, reward2, preReward3, reward3, preSpecial, special,
                           opening, preInterim, interim, closing, end };
    // clang-format on
    static constexpr int kAwards = 3, kHostsLine = 34, kBehindTheWings = 20;
    /// Of the programme. The name slides up and out, and the line with the winner follows it.
    struct Row {
        Text awardName_, interimText_;
        int interimPosY_ = 0, icon_ = 0;
        bool showFinger_ = false;
    };

    SubFormSalesRanking();
    virtual void OnDrawSecretary(const OnDrawData&) {}

    std::array<Row, kAwards> rows_;
    Text explain_, point_, storeName_, rewardName_, flavourText_, cmText_, playerName_, playerPoint_;
    int mcFrame_ = 0, mcSebId_, secretaryPosX_ = kBehindTheWings, iconSebFrame_ = 0, flashAlpha_ = 0;
};

/// The yearly awards: three of them, the programme in between, and perhaps a special prize before the last.
/// The prizes are handed over as it closes.
class SubFormSalesRankingSub : public SubFormSalesRanking {
  public:
    struct Winner {
        Text storeName, flavour;
        std::int64_t point = 0;
    };

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawSecretary(const OnDrawData& data) override;
    void OnFinish() override;

    std::array<Winner, kAwards> winners_;
    int playerWinType_ = -1;
    SpecialRewardData* spReward_ = nullptr;
    int currentAnnounce_ = 0;  // awards that are over

  private:
    void ChooseWinners();
    void UpdateStage();
    void UpdateProgramme();
    void Flash();

    // The steps of a click. Each returns its sound, or -1.
    int Step();
    int LeaveProgramme();
    int LeadToAward();
    int Announce();
    int Congratulate();
    int BeginSpecial();
    int LeadToSpecial();
    int CongratulateSpecial();
    bool HasSaid(std::span<const Text> lines) const;
    /// False when all the lines have been said.
    bool SayNext(std::span<const Text> lines, const Text& winner = nullptr, int prize = 0);
    void ShowAward();

    int prevBgmId_ = -1;
    int nextLine_ = 0;  // the host's
    // Updates since the secretary came on, since the flash began, and since the programme's row began to turn
    int secretaryFrame_ = 0, flashFrame_ = 0, turnFrame_ = 0;
    bool isSpecialOver_ = false;
};

}  // namespace game
