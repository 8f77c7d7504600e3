#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/minigame/PairingBoard.h"

#include <vector>

namespace game {

class CustomerData;
class ItemData;

class SubFormMiniGame : public SubFormEx {
  public:
    enum TimeLineEventId {
        Result,
        ResultEnd,
        Game,
        HowToPlay,
        Shuffle,
        ShuffleEnd,
        Perfect,
        PerfectEnd,
        GameStart
    };
    static constexpr Key::ID TILES = Key::_0, ANYWHERE = Key::_1, PREVIOUS_PAGE = Key::_8,
                             NEXT_PAGE = Key::_9, PLAY = Key::USER1, HINT = Key::USER2,
                             TAKE_IDEAS = Key::USER3;
    static constexpr int kGameArea = 50, GAME_WIDTH = 208, GAME_HEIGHT = 176;
    static constexpr int HOWTO_PAGE = 5;

    SubFormMiniGame();

    int GetHowToNumber() const { return howToPage_ + 1; }
    int GetHowToTotal() const { return HOWTO_PAGE; }
    bool TakesTapAnywhere() const { return !IsOnTimeLineFrame(HowToPlay) && !IsOnTimeLineFrame(Game); }
    bool ShowsHowToTop() const { return howToPage_ == 0; }

    virtual void OnDrawGame(const OnDrawData& /*data*/) {}
    virtual void OnDrawHowTo(const OnDrawData& /*data*/) {}
    virtual void OnDrawCustomer(const OnDrawData& /*data*/) {}
    virtual void OnDrawCustomerHappy(const OnDrawData& /*data*/) {}
    virtual void OnDrawItem(const OnDrawData& /*data*/) {}

    int score_ = 0, defaultIdea_ = 0;
    float gaugeValue_ = 0;  // of the time
    bool showHintButton_ = false;
    int hintLeft_ = 0;
    int charaFrame_ = 17;  // of the secretary on that button
    int howToPage_ = 0;
    Text howToText_, levelName_, endReasonText_;
};

/// A regular's game of pairing products against the clock. What was won is given as it closes.
class SubFormMiniGameSub : public SubFormMiniGame {
  public:
    enum class Phase { HowToPlay, Game, Shuffle, Result, ResultEnd, Perfect };

    /// MiniGameRules::HasProducts must hold for the customer.
    explicit SubFormMiniGameSub(CustomerData& customer);
    /// With anybody, whether he offers it or not; null with too few products.
    static Ref<SubFormMiniGameSub> MakeForAnybody();

    Phase GetPhase() const { return phase_; }
    const PairingBoard& Board() const { return board_; }
    /// The middle of a cell, from the corner of the game area.
    Point CenterOf(const Point& cell) const;

    bool Init() override;
    bool Update() override;
    bool OnTouchEvent(TouchEvent& e) override;
    bool OnTouch(Key::ID keyId) override;
    /// A tile's index.
    bool OnTouch(CUSTOM_KEY_ID keyId) override;
    void OnTimeLineEvent(int eventId) override;
    void OnFinish() override;

    void OnDrawGame(const OnDrawData& data) override;
    void OnDrawHowTo(const OnDrawData& data) override;
    void OnDrawCustomer(const OnDrawData& data) override;
    void OnDrawCustomerHappy(const OnDrawData& data) override;
    void OnDrawItem(const OnDrawData& data) override;

  private:
    struct Clerk {
        int id;
        Point at;
    };
    struct Smoke {
        static constexpr int kFrames = 40;
        Point at;
        int frame = 0;
    };

    void PlaceClerks();
    void UpdateHowTo();
    void UpdateGame();
    void StepAnimation();
    void UpdateResult();
    void UpdateButtons();
    void EndGame();
    void OnClickTile(int tileIx);
    void DoShuffle();
    bool OnTapAnywhere();
    bool OnSoftKey();
    bool IsSequenceOver() const;
    bool IsBoardAtRest() const { return board_.ConnectedFrames() == PairingBoard::CONNECTED_SPAN; }
    /// In thousandths of a cell.
    int GetRunnerProgress() const;
    int CountWonItems() const;

    // MiniGameDrawing.cpp
    void LetKeysReachTiles(const Point& origin);
    void DrawTiles(Graphics& g, const Point& origin) const;
    void DrawTile(Graphics& g, const Point& corner, int size, int kind, int alpha, bool selected) const;
    void DrawConnectedTile(Graphics& g, const Point& center, int age) const;
    void DrawTreasures(Graphics& g, const Point& origin) const;
    void DrawRunner(Graphics& g, const Point& from, const Point& to, int thousandths, int frame) const;
    void DrawCustomer(Graphics& g, const Point& at, int seb, int frame) const;

    CustomerData& customer_;
    const MiniGameRules::LevelData& level_;
    PairingBoard board_;
    int tileSize_;
    std::vector<int> productIds_;  // by kind
    std::vector<ItemData*> items_;
    std::vector<Clerk> clerk_l_;  // who stock the board while it starts

    Phase phase_ = Phase::HowToPlay;
    int leftTime_;
    int ideaScore_ = 0, ideaBonus_ = 0;
    bool isGamePlayed_ = false, isPerfect_ = false, showHints_ = false;

    // Frames that are left, or have passed
    int charaGoodCount_ = 0, charaBadCount_ = 0;
    int perfectFrame_ = 0, howToFrame_ = 0;
    int smokeProgress_ = 0;  // half cells of the last route that have their puff
    std::vector<Smoke> smokes_;
};

}  // namespace game
