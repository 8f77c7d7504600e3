// The phases of the pairing game, and what touches and keys do in them.
#include "game/screens/minigame/SubFormMiniGame.h"

#include "base/input/TouchComponent.h"
#include "base/input/TouchEvent.h"
#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/MiniGameRules.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// Indexed by page like kHowToPictures, so a text and its picture must keep the same place.
constexpr Text kHowToTexts[SubFormMiniGame::HOWTO_PAGE] = {
    u"商品をそろえて<br>アイデアを手に入れよう！",
    u"同じ商品を２つタップして<br>ペアを作りましょう",
    u"２回までしか曲がらずに行けるペア<br>なら、お客さまが購入してくれます",
    u"最初はとなり合っているものを<br>見つけてみましょう！",
    u"お客さまはお店の外側も歩けます<br>このようなペアも探してみましょう",
};
constexpr int kShuffleBonusTime = 90, kReactionFrames = 10, kBonusCountFrames = 30;

void LogIdeaCurve(const CustomerData& customer, const MiniGameRules::LevelData& level) {
    Text log = Concat(u"(IDEA) level = ", customer.minigameLevel_, u"\n");
    for (int removed = 0, before = level.GetIdeaScore(0); removed <= level.TileNum(); removed += 2) {
        const int score = level.GetIdeaScore(removed), rise = score - std::exchange(before, score);
        log = Concat(log, removed, u"\t", score, u"\t",
                     rise > 0 ? SubFormEx::ExchangePlusAndComma(rise) : u"", u"\n");
    }
    Trace(log);
}

}  // namespace

// The board and the tile size are made from level_, so it must be declared ahead of them in the
// class. The smaller of the two quotients becomes the tile size, which lets the whole grid fit in
// both directions.
SubFormMiniGameSub::SubFormMiniGameSub(CustomerData& customer)
    : customer_(customer),
      level_(MiniGameRules::GetLevel(customer)),
      board_(PairingBoard::Deal(level_)),
      tileSize_(std::min(GAME_WIDTH / level_.fieldWidth_, GAME_HEIGHT / level_.fieldHeight_)),
      productIds_(MiniGameRules::PickProducts()),
      items_(MiniGameRules::PickItems()),
      leftTime_(level_.gameTime_) {}

Ref<SubFormMiniGameSub> SubFormMiniGameSub::MakeForAnybody() {
    const std::vector<CustomerData*> customers = RecordsOf(Data::customerData, MiniGameRules::HasProducts);
    return customers.empty() ? nullptr : Make<SubFormMiniGameSub>(*IListExtension::Random(customers));
}

Point SubFormMiniGameSub::CenterOf(const Point& cell) const {
    // Centres the grid: what the tiles leave of the area is halved, so 10 spare pixels put 5
    // before the first column.
    return {(GAME_WIDTH - level_.fieldWidth_ * tileSize_) / 2 + cell.X * tileSize_ + tileSize_ / 2,
            (GAME_HEIGHT - level_.fieldHeight_ * tileSize_) / 2 + cell.Y * tileSize_ + tileSize_ / 2};
}

bool SubFormMiniGameSub::Init() {
    SubFormMiniGame::Init();
    // The return key must not close the form by itself, since OnSoftKey asks first during the game
    // and reshuffles in Phase::Shuffle.
    IsCloseBySoftKeyModoru = false;
    levelName_ = level_.name_;
    hintLeft_ = level_.hint_;
    defaultIdea_ = level_.DefaultIdea();
    score_ = ideaScore_ = level_.GetIdeaScore(0);
    GotoTimeLineFrame(HowToPlay);
    UpdateHowTo();
    PlaceClerks();
    if (Config::PRINT) LogIdeaCurve(customer_, level_);
    return true;
}

/// Where they stand gives treasures and pairs away, more often than not.
void SubFormMiniGameSub::PlaceClerks() {
    constexpr std::size_t kMost = 5;
    HumanManager::ClerkList clerks = HumanManager::GetInstance().GetClerkList(S::CurrentMapId);
    MyExtensions::Shuffle(clerks);
    // Goes through the tiles from the top row and stops at five clerks or when the map has no
    // more. A treasure counts before a hint, 80 against 30, and a tile with neither gets nobody.
    for (int i = 0; i < level_.TileNum() && clerk_l_.size() < std::min(clerks.size(), kMost); ++i) {
        const PairingBoard::Tile& tile = port::At(board_.Tiles(), i);
        if ((tile.item_ || tile.hint_) && Util::Hits(tile.item_ ? 80 : 30))
            clerk_l_.push_back(
                {clerks[clerk_l_.size()]->cl_data_->id_, CenterOf(board_.CellOf(i)) + Point(9, 13)});
    }
}

void SubFormMiniGameSub::UpdateHowTo() {
    howToFrame_ = 0;
    howToText_ = kHowToTexts[howToPage_];
}

// --- Each frame --------------------------------------------------------------------------------------------

bool SubFormMiniGameSub::Update() {
    // These are tests in turn, not alternatives: when UpdateGame sets Phase::Result, UpdateResult
    // runs in the same frame. UpdateButtons comes after them so that it sees the phase they settle
    // on.
    if (phase_ == Phase::HowToPlay) Tick(howToFrame_);
    if (phase_ == Phase::Game) UpdateGame();
    if (phase_ == Phase::Result) UpdateResult();
    if (phase_ == Phase::Perfect) {
        // Counts the bonus up on the display over 30 frames and then stays at the sum; ideaScore_
        // is left alone because OnFinish adds the bonus itself.
        perfectFrame_ = std::min(perfectFrame_ + 1, kBonusCountFrames);
        score_ = ideaScore_ + Graph::Easing(0, ideaBonus_, kBonusCountFrames, perfectFrame_, 0);
    }
    UpdateButtons();
    return SubFormMiniGame::Update();
}

void SubFormMiniGameSub::UpdateGame() {
    // The phase is Game from the start of the lead-in, but the clock runs just while the time line
    // stands on the Game frame.
    if (IsOnTimeLineFrame(Game)) {
        AppData::GetInstance().StopJingle();
        AppData::PlayBgm(SoundDefine::BgmMiniGame);
        leftTime_ = std::max(leftTime_ - 1, 0);
    }
    gaugeValue_ = static_cast<float>(leftTime_) / static_cast<float>(level_.gameTime_);
    StepAnimation();
    const bool atRest = IsBoardAtRest();
    // Time running out ends the game at once, even with a customer on the way; an empty board
    // waits until the run is over.
    if (leftTime_ == 0 || (atRest && board_.CountLeftTile() == 0)) return EndGame();
    // Past here time and tiles are left, so a board at rest with no hint has no pair, and play
    // can't go on without a shuffle.
    if (!atRest || board_.IsHintExist()) return;
    AppData::GetInstance().PlayJingle(SoundDefine::MiniGameShuffle);
    GotoTimeLineFrame(Shuffle, true);
    phase_ = Phase::Shuffle;
}

void SubFormMiniGameSub::StepAnimation() {
    // Ages have to advance first, because the uncovering, the runner and the smoke are all read
    // from them.
    board_.Step();
    const auto isUncovered = [](const PairingBoard::Tile& tile) {
        return tile.item_ && tile.age_ == PairingBoard::CONNECTED_SPAN;
    };
    if (std::ranges::any_of(board_.Tiles(), isUncovered)) AppData::PlaySe(SoundDefine::MiniGameGetItem);
    std::erase_if(smokes_, [](const Smoke& puff) { return puff.frame > Smoke::kFrames; });
    for (Smoke& puff : smokes_)
        ++puff.frame;
    if (IsBoardAtRest()) return;
    const std::vector<Point>& route = board_.LastRoute();
    // Smoke is laid at every half cell. A route of 3 cells gives last = 3: half 1 is the middle of
    // the first step, 2 the second cell, 3 the middle of the next; the goal gets none, and index
    // half / 2 + 1 stays inside the route.
    const int last = 2 * static_cast<int>(route.size()) - 3;
    while (smokeProgress_ < std::min(GetRunnerProgress() / 500, last)) {
        const int half = ++smokeProgress_;
        const Point at = CenterOf(port::At(route, half / 2)), next = CenterOf(port::At(route, half / 2 + 1));
        smokes_.push_back({half % 2 == 0 ? at : Point((at.X + next.X) / 2, (at.Y + next.Y) / 2)});
    }
}

int SubFormMiniGameSub::GetRunnerProgress() const {
    constexpr int kRunFrames = 18;
    const int steps = static_cast<int>(board_.LastRoute().size()) - 1;
    // The result is in thousandths of a cell. Two cells give 0 to 1000 and five give 0 to 4000 in
    // the same 18 frames, so longer ways are run faster.
    return Graph::Easing(0, steps * 1000, kRunFrames, board_.ConnectedFrames(), 0);
}

void SubFormMiniGameSub::EndGame() {
    isGamePlayed_ = true;
    // Judged by the tiles alone, so time that runs out during the last pair's run still counts as
    // perfect.
    isPerfect_ = board_.CountLeftTile() == 0;
    ideaBonus_ = isPerfect_ ? level_.ideaPerfect_ : 0;
    endReasonText_ = isPerfect_ ? Text(u"パーフェクト") : Text(u"タイムアップ");
    AppData::StopBgm();
    GotoTimeLineFrame(Result, true);
    phase_ = Phase::Result;
}

void SubFormMiniGameSub::UpdateResult() {
    if (!IsSequenceOver()) return;
    AppData::GetInstance().PlayJingle(isPerfect_ ? SoundDefine::MiniGamePerfect
                                                 : SoundDefine::MiniGameNotPerfect);
    if (isPerfect_) GotoTimeLineFrame(Perfect, true);
    phase_ = isPerfect_ ? Phase::Perfect : Phase::ResultEnd;
}

bool SubFormMiniGameSub::IsSequenceOver() const {
    return !isPlayTimeLine_;
}

void SubFormMiniGameSub::UpdateButtons() {
    constexpr int kIdle = 6, kPleased = 10, kSorry = 14;
    defaultSoftId2_ = phase_ != Phase::Game && !IsSequenceOver() ? SoftLabel::NONE
                      : phase_ == Phase::Shuffle                 ? SoftLabel::NEXT
                                                                 : SoftLabel::MODORU;
    charaFrame_ = charaBadCount_ > 0 ? kSorry : charaGoodCount_ > 0 ? kPleased : kIdle + frame_ / 7 % 2;
    charaGoodCount_ = std::max(charaGoodCount_ - 1, 0);
    charaBadCount_ = std::max(charaBadCount_ - 1, 0);
    showHintButton_ = phase_ == Phase::Game && !showHints_ && hintLeft_ > 0;
}

// --- Input -------------------------------------------------------------------------------------------------

bool SubFormMiniGameSub::OnTouchEvent(TouchEvent& e) {
    if (phase_ == Phase::Game && e.type == TouchEvent::TYPE_DOWN && e.component &&
        e.component->id == Key::KeyIds[Key::KEYCLICK] && e.component->value == TILES) {
        const Point corner = CenterOf({0, 0}) - Point(tileSize_ / 2, tileSize_ / 2);
        const int x = e.x - e.component->x - corner.X, y = e.y - e.component->y - corner.Y;
        // Negative values are caught before the division, which rounds towards 0 and would take -5
        // for the first column. The -1 still reaches OnClickTile, so a tap beside the grid puts
        // the hints away.
        OnClickTile(x < 0 || y < 0 ? -1 : board_.IndexOf({x / tileSize_, y / tileSize_}));
    }
    return SubFormMiniGame::OnTouchEvent(e);
}

void SubFormMiniGameSub::OnClickTile(int tileIx) {
    using enum PairingBoard::Click;
    showHints_ = false;
    switch (board_.OnClickTile(tileIx)) {
        case Nothing:
            return;
        case Selected:
            return AppData::PlaySe(SoundDefine::MiniGameSelect);
        case Cancelled:
            return AppData::PlaySe(SoundDefine::MiniGameCancel);
        case Missed:
            charaBadCount_ = kReactionFrames;
            return AppData::PlaySe(SoundDefine::MiniGameMiss);
        case Paired:
            // Starts the smoke afresh for the new route; a count left from the last one would
            // suppress its first puffs.
            smokeProgress_ = 0;
            charaGoodCount_ = kReactionFrames;
            score_ = ideaScore_ = level_.GetIdeaScore(level_.TileNum() - board_.CountLeftTile());
            return AppData::PlaySe(SoundDefine::MiniGamePair);
    }
}

bool SubFormMiniGameSub::OnTouch(Key::ID keyId) {
    if (keyId == ANYWHERE) return OnTapAnywhere();
    if (keyId == Key::SOFT2 || keyId == Key::BACK) return OnSoftKey();
    if (keyId == HINT && showHintButton_) {
        AppData::PlaySe(SoundDefine::MiniGameHint);
        showHints_ = true;
        --hintLeft_;
    }
    if (phase_ != Phase::HowToPlay) return false;
    if (keyId == PREVIOUS_PAGE || keyId == NEXT_PAGE) {
        // Adding the page count first keeps the remainder from going negative: with 5 pages, back
        // from 0 gives 4.
        howToPage_ = (howToPage_ + HOWTO_PAGE + (keyId == PREVIOUS_PAGE ? -1 : 1)) % HOWTO_PAGE;
        AppData::PlaySe(SoundDefine::MiniGameCursor);
        UpdateHowTo();
    } else if (keyId == PLAY) {
        AppData::GetInstance().PlayJingle(SoundDefine::MiniGameStart);
        GotoTimeLineFrame(GameStart, true);
        phase_ = Phase::Game;
    } else if (keyId == TAKE_IDEAS) {
        AppData::GetInstance().PlayJingle(SoundDefine::MiniGameGetItem);
        // Marks the game as played so that OnFinish pays the default ideas; no treasure has been
        // uncovered, so no item goes with them.
        isGamePlayed_ = true;
        ideaScore_ = defaultIdea_;
        return true;
    }
    return false;
}

bool SubFormMiniGameSub::OnTouch(CUSTOM_KEY_ID keyId) {
    if (phase_ == Phase::Game) OnClickTile(static_cast<int>(keyId));
    return false;
}

bool SubFormMiniGameSub::OnTapAnywhere() {
    const bool waits = phase_ == Phase::Shuffle || phase_ == Phase::ResultEnd || phase_ == Phase::Perfect;
    return waits && IsSequenceOver() && OnSoftKey();
}

bool SubFormMiniGameSub::OnSoftKey() {
    if (phase_ == Phase::Game) {
        if (dialog_) return false;
        AppData::PlaySe(SoundDefine::MiniGameMiss);
        // Nothing on this path sets isGamePlayed_, the flag on which OnFinish gives the reward.
        Push(SubFormDialogSub::MakeDialog(u"途中ですが<br>通常の営業に戻ります"), [this](TfFormBase& answer) {
            if (answer.result_ != AppData::Yes) return;
            AppData::PlaySe(SoundDefine::CloseSubForm);
            Pop(false);
        });
        return false;
    }
    AppData::PlaySe(SoundDefine::CloseSubForm);
    if (phase_ != Phase::Shuffle) return true;
    DoShuffle();
    return false;
}

void SubFormMiniGameSub::DoShuffle() {
    // A new order may hold no pair either; UpdateGame then calls for the next shuffle, and each
    // adds a hint and 90 frames. Going straight to Game skips the lead-in, so the clock runs at
    // once.
    board_.ShuffleProducts();
    ++hintLeft_;
    leftTime_ += kShuffleBonusTime;
    GotoTimeLineFrame(Game);
    phase_ = Phase::Game;
}

void SubFormMiniGameSub::OnTimeLineEvent(int eventId) {
    Trace(u"OnTimeLineEvent ", eventId);
}

// --- The end -----------------------------------------------------------------------------------------------

int SubFormMiniGameSub::CountWonItems() const {
    // The board may have uncovered more treasures than there are items; the cap keeps the range in
    // OnFinish and the icons in OnDrawItem within items_.
    return std::min(board_.CountTreasures(), static_cast<int>(items_.size()));
}

void SubFormMiniGameSub::OnFinish() {
    if (isGamePlayed_) {
        MiniGameRules::Reward(customer_, ideaScore_ + ideaBonus_,
                              {items_.begin(), items_.begin() + CountWonItems()}, isPerfect_);
    }
    AppData::GetInstance().UpdateMainBGM();
}

}  // namespace game
