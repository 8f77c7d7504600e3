/*
 * Plays the contest as a show of eight timed phases whose outcome is already fixed when it opens.
 * Init settles the winner, then seats the three entrants at random and gives them scores, shelves
 * and clerks. Update counts frames, changes phase and moves the lights, while the drawing hooks
 * only read that state. The same seat index, 0 to 2 from the left, is used for scores, shelves,
 * clerks and places on stage. Rewards and the final rank are handed out in OnFinish.
 */
#include "game/screens/compe/SubFormCompetitionResult.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "game/shell/Easing.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Human.h"

#include <cmath>

namespace game::layout::competition_result {

using S = SubFormCompetitionResult;
// The stage picture, the three drawing hooks and the frame around them share this place, so what
// the hooks draw stays lined up with the picture.
constexpr Place kStage{34, LT, 0, 0, 220, 96};

constexpr Element Score(short uid, short plate, const Arg& score) {
    return Number(uid, {plate, LT, 36, 1}, NumSeb::NUM_RANK, RT, score).Gap(-4);
}

// clang-format off
constexpr Element kElements[] = {
  Image(37, kScreen, Win::CURTAIN00).Early(),
  Window(3, {2, LT, 0, 48, 218, 54}, Win::NINE_SLICE_00),
    TextBox(9, {3, CM, 0, 0, 199, 47}, u"それでは新商品案の発表です！", {12, kDark, LM}).Space(3).Typed(3000),
    Group(34, {3, LM, 0, -78, 220, 96}).Clip(),
      Image(4, kStage, Ev::COMPETITION_EV).Part({0, 4, 220, 96}).Mode(Fade),
        Sprite(28, {4, LT, 184, 76}, ComSeb::MC).Frame(Var<&S::mcFrame_>),
      Hook(39, kStage, Call<&S::OnDrawShelf>),
      Hook(41, kStage, Call<&S::OnDrawCharacter>),
      Hook(15, kStage, Call<&S::OnDrawLighthing>),
      Box(38, kStage, kNone).Lines(kWhite, kWhite),
        Image(43, {38, LT, 22, 69, 40, 24}, Ev::COMPE_FRAME0).Hidden(), Score(44, 43, Var<&S::score_, 0>),
        Image(46, {38, LT, 69, 69, 40, 24}, Ev::COMPE_FRAME0).Hidden(), Score(48, 46, Var<&S::score_, 1>),
        Image(50, {38, LT, 116, 69, 40, 24}, Ev::COMPE_FRAME0).Hidden(), Score(52, 50, Var<&S::score_, 2>),
};
// The last number is how many frames a key holds. LightMove with 2 keeps its line through
// LightToWin, and Winner with 3 keeps the score plates up through Result and End.
constexpr KeyFrame kKeys[] = {
  Hold(9, S::MoveIn).Say(u"みなさん、こんにちは。<br>名店がしのぎを削る<br>商品発表会のお時間です!"),
  Hold(9, S::Wait).Say(u"今回出場する3つのお店は<br>こちらになります。"),
  Hold(9, S::LightOut).Say(u"ここから、会場のお客さんによる<br>投票が行われます。"),
  Hold(9, S::LightMove, 2).Say(u"それでは投票結果の発表です･･･"),
  Hold(9, S::Winner).Say(u"見事な商品棚が1位を取りました!"),
  Hold(9, S::Result).Say(u"今回もすてきな棚が<br>集まりましたね。"),
  Hold(9, S::End).Say(u"また次回お会いしましょう。<br>さようなら。"),
  Hold(43, S::Winner, 3), Hold(46, S::Winner, 3), Hold(50, S::Winner, 3),
};
// Each frame number equals the value of its event, because Phase() returns the frame id and it is
// then compared with the enumerators.
constexpr MyFrameEvent kEvents[] = {
  {0, S::MoveIn}, {1, S::Wait}, {2, S::LightOut}, {3, S::LightMove}, {4, S::LightToWin}, {5, S::Winner}, {6, S::Result}, {7, S::End},
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormCompetitionResult",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 8,
                                   .right = SoftLabel::NONE,
                                   .rootKey = Key::_0});

}  // namespace game::layout::competition_result

namespace game {
namespace {

// Lengths in updates, indexed by phase, so a new phase needs an entry at the same position as its
// enumerator. The 0 belongs to End, which Update never leaves by itself.
constexpr int kPhaseLengths[] = {75, 75, 60, 120, 45, 30, 90, 0};
// Offsets from the top left corner of the stage, one per seat from the left.
constexpr Point kEntrantPlaces[] = {{40, 72}, {85, 72}, {130, 72}}, kStageCenter{110, 48};
constexpr int kStageDarkness = 128;

/// It loops, a frame in `every` updates.
template <class Id>
void DrawStageEffect(Graphics& g, Id sheet, Point at, int counter, int every, int alpha = 255) {
    // The two weights add up to 255, so a rising alpha fades the effect in while the picture
    // behind it gives way.
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    Res::GetPackage(SheetPackage(sheet))
        ->DrawSeb(g, at.X, at.Y, sheet, counter / every % Res::GetSeb(sheet)->GetMaxFrame());
    g.PopRenderMode();
}

}  // namespace

SubFormCompetitionResult::SubFormCompetitionResult() : SubFormEx(layout::competition_result::kLayout) {}

// --- The decision ----------------------------------------------------------------------------------------

bool SubFormCompetitionResultSub::Init() {
    SubFormCompetitionResult::Init();
    SetCurrentTimeLineFrame(MoveIn, false);
    const PlayerData& player = PlayerData::GetInstance();
    // Without a contest under way, or with an id that is not in the table, compe_ stays null. The
    // form then asks to close, and OnFinish gives nothing.
    if (player.flg_game.Has(PlayerData::GAME_IS_COMPETING))
        compe_ = Data::compeData.Find(player.competition_current_id_);
    if (!compe_) {
        RequestEnd();
        return true;
    }
    const auto& shelf = player.competition_shelfInfo_;
    playerBuilding_ = MapManager::GetInstance().GetBuildingByUid(shelf[PlayerData::COMPE_SHELF::UID]);
    // The building found by uid must still be the model that was entered; otherwise the contest is
    // lost without asking the manager.
    isWinner_ = playerBuilding_ && playerBuilding_->ModelId() == shelf[PlayerData::COMPE_SHELF::CHIPID] &&
                CompetitionManager::GetInstance().Ch_winCompetition(*playerBuilding_);
    // The order matters: TakePlaces needs isWinner_, and ChooseClerks needs the playerIndex that
    // TakePlaces sets.
    TakePlaces();
    ChooseClerks();
    return true;
}

void SubFormCompetitionResultSub::TakePlaces() {
    const PlayerData& player = PlayerData::GetInstance();
    // Each entry is the seat of one entrant. After a shuffle to {2, 0, 1} the first rival stands
    // on the right, the second on the left and the player in the middle.
    std::array slots{0, 1, 2};  // of the two rivals, and the player's
    MyExtensions::Shuffle(slots);
    for (const int rival : {CompeData::ONE, CompeData::TWO}) {
        score_[slots[rival]] =
            port::At(compe_->clerkParameter_rival_, rival) + port::At(compe_->shelfParameter_rival_, rival);
        compeChipId_[slots[rival]] = port::At(compe_->rivalShelf_, rival);
    }
    // The comparison is strict, so rivals with equal scores leave the first one as the better.
    const int bestRival =
        slots[score_[slots[CompeData::ONE]] < score_[slots[CompeData::TWO]] ? CompeData::TWO
                                                                            : CompeData::ONE];
    playerIndex = slots.back();
    winnerIndex = isWinner_ ? playerIndex : bestRival;
    Trace(u"CompeId ", compe_->id_, u" Winner Index ", winnerIndex, u" PlayerIndex =", playerIndex,
          u" Rival one index = ", slots[CompeData::ONE], u" Rival two index = ", slots[CompeData::TWO]);

    const auto& shelf = player.competition_shelfInfo_;
    // If the building no longer exists, the model id stored at entry is used, so the shelf can
    // still be shown.
    compeChipId_[playerIndex] = playerBuilding_ ? playerBuilding_->ModelId()
                                                : static_cast<int>(shelf[PlayerData::COMPE_SHELF::CHIPID]);
    Trace(u" Chip0 ", compeChipId_[0], u", Chip1 ", compeChipId_[1], u", Chip2 ", compeChipId_[2]);
    std::int64_t& score = score_[playerIndex];
    // Each part is raised to at least 0 before adding, so a negative stored score cannot pull the
    // other one down.
    score = std::max(player.competition_clerkInfo_[PlayerData::COMPE_CLERK::SCORE], 0) +
            std::max<std::int64_t>(shelf[PlayerData::COMPE_SHELF::SCORE], 0);
    // The win was decided separately from these numbers, so a winning score that does not beat the
    // rivals is lifted to agree with it. With a best rival at 300, an own score of 280 and an
    // offset of 5, the plate shows 305.
    if (isWinner_ && score <= score_[bestRival])
        score = score_[bestRival] + player.competition_player_score_offset_;
}

void SubFormCompetitionResultSub::ChooseClerks() {
    std::vector<const RivalData*> chains;
    for (const RivalData& chain : Data::rivalData) {
        // Chains without clerks are left out because a random clerk is drawn from each chain used
        // below.
        if (!chain.clerk_.empty()) chains.push_back(&chain);
    }
    MyExtensions::Shuffle(chains);
    for (std::size_t slot = 0; slot < kSlots && !chains.empty(); ++slot) {
        // The remainder reuses chains when there are fewer than three: two chains serve the seats
        // as 0, 1, 0. With three or more, each seat gets a different one.
        const RivalData& chain = *chains[slot % chains.size()];
        clerkId_[slot] = IListExtension::Random(chain.clerk_);
        if (static_cast<int>(slot) != playerIndex)
            Trace(u"Set RIVAL ID ", chain.id_, u" with clerk ID ", clerkId_[slot], u" to do a competition");
    }
    // The loop above also filled the player's seat, so this has to come after it.
    clerkId_[playerIndex] = PlayerData::GetInstance().competition_clerkInfo_[PlayerData::COMPE_CLERK::ID];
    Trace(u"Set clerk ID ", clerkId_[playerIndex], u" to do a competition");
}

// A loss never gives 1, whatever the scores say. Two higher scores make it 3, and one or none
// makes it 2; an equal score does not count as higher.
int SubFormCompetitionResultSub::GetPlace() const {
    if (isWinner_) return 1;
    return std::ranges::count_if(score_, [&](std::int64_t score) { return score > score_[playerIndex]; }) == 2
               ? 3
               : 2;
}

void SubFormCompetitionResultSub::OnFinish() {
    if (!compe_) return;
    CompetitionManager& contests = CompetitionManager::GetInstance();
    contests.GetReward(isWinner_);
    contests.EndCompetition(isWinner_);
    // GetPlace reads only this form's own fields, so it still works after the contest has been
    // ended. The rank is written into the entry of the contest table that Init found.
    compe_->LastRank = GetPlace();
    apdat_->UpdateMainBGM();
}

// --- The phases ------------------------------------------------------------------------------------------

bool SubFormCompetitionResultSub::Update() {
    const int length = kPhaseLengths[Phase()];
    if (Phase() != End && phaseFrame_ >= length) {
        BeginPhase(Phase() + 1);
    } else if (Phase() != End &&
               (canvas_().CheckKeyPulse(Canvas::KEY_SELECT) || canvas_().CheckKeyState(Canvas::KEY_0))) {
        // Skipping jumps to the last frame of the phase instead of the next phase, so MoveLights
        // still runs once with the final values. Holding the key therefore takes two updates per
        // phase.
        phaseFrame_ = length;
    } else {
        ++phaseFrame_;
    }
    MoveLights();
    // Switches between frames 1 and 2 every five updates: phase frames 5 to 9 give 2, and 10 to 14
    // give 1.
    if (Phase() >= Winner) mcFrame_ = phaseFrame_ / 5 % 2 + 1;
    defaultSoftId2_ = Phase() == End ? SoftLabel::NEXT : SoftLabel::NONE;
    return SubFormCompetitionResult::Update();
}

// Counting starts at 1 because the update that changes phase already shows the first frame of the
// new one. Phases not named here leave the sound as it is.
void SubFormCompetitionResultSub::BeginPhase(int phase) {
    phaseFrame_ = 1;
    SetCurrentTimeLineFrame(phase, false);
    if (phase == LightOut) {
        AppData::StopBgm();
        apdat_->PlayJingle(SoundDefine::CompeDrumroll);
    } else if (phase == LightToWin) {
        AppData::PlaySe(SoundDefine::CompeToWin);
    } else if (phase == Winner) {
        AppData::PlayBgm(SoundDefine::BgmCompeResult);
        apdat_->PlayJingle(isWinner_ ? SoundDefine::JingleCompeWin : SoundDefine::JingleCompeLose);
    }
}

/// They circle, and then close in on the winner from wherever they are.
void SubFormCompetitionResultSub::MoveLights() {
    const int length = kPhaseLengths[Phase()];
    const Point target = kEntrantPlaces[winnerIndex] + Point(0, -15);
    if (Phase() == LightOut) {
        // Rises from 0 to 128 over 60 updates, so it is 64 at frame 30. No later phase changes it,
        // and the stage stays dark to the end.
        stageAlpha_ = Util::RateConvert(phaseFrame_, 0, length, 0, kStageDarkness, true);
    } else if (Phase() == LightMove) {
        constexpr int MAX_RADIUS = 80;
        // Five degrees in each of 120 updates makes 600 degrees, or one and two thirds turns. The
        // halved sine flattens the circle to 80 by 40, and the two lights stay opposite each other
        // across the centre.
        angle = (angle + 5) % 360;
        const double radians = AppData::ConvertToRadians(angle);
        const Point ray(static_cast<int>(std::cos(radians) * MAX_RADIUS),
                        static_cast<int>(std::sin(radians) * MAX_RADIUS / 2));
        lights_ = {kStageCenter + ray, kStageCenter - ray};
    } else if (Phase() == LightToWin) {
        // Each step starts from the light's present position and not from where the phase began,
        // so the steps build on each other and close in faster than a single curve would.
        for (Point& light : lights_)
            light = {Easing::InCubic(phaseFrame_, length, target.X, light.X),
                     Easing::OutSine(phaseFrame_, length, target.Y, light.Y)};
    } else if (Phase() >= Winner) {
        lights_.fill(target);
    }
}

bool SubFormCompetitionResultSub::OnClick(Key::ID keyId) {
    SubFormCompetitionResult::OnClick(keyId);
    // Before End a click does nothing here; skipping is handled in Update.
    if (Phase() == End && IsTapOrSoftKey(*this, keyId)) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Pop(false);
    }
    return false;
}

// --- The stage -------------------------------------------------------------------------------------------

void SubFormCompetitionResultSub::OnDrawShelf(const OnDrawData& data) {
    data.g_.PushMatrix(Matrix::Scale(0.7f, 0.7f));
    for (int slot = 0; slot < kSlots; ++slot) {
        ChipModel* model = Data::chipModel.Find(compeChipId_[slot]);
        // An entrant whose model is not in the table leaves its place empty instead of stopping
        // the loop.
        if (!model) continue;
        const Point at = Point(data.x_ - 27, data.y_ - 13) + kEntrantPlaces[slot];
        const int frame = model->rotation_ ? std::max(model->Core->GetRotationFrame(Dir::DOWN), 0) : 0;
        // Only the player's shelf has a real building to pass on; a rival's is drawn from its
        // model alone.
        exhibits::DrawShelf(data.g_, at.X, at.Y, *model, frame, Dir::DOWN,
                            slot == playerIndex ? playerBuilding_ : nullptr);
    }
    data.g_.PopMatrix();
}

void SubFormCompetitionResultSub::OnDrawCharacter(const OnDrawData& data) {
    for (int slot = 0; slot < kSlots; ++slot) {
        // The losers are blown away during LightToWin, so from Winner on only the winner is left
        // to draw.
        if (Phase() < Winner || slot == winnerIndex) DrawEntrant(data, slot);
    }
    if (Phase() < Winner) return;
    const int alpha =
        Phase() == Winner ? Util::RateConvert(phaseFrame_, 0, kPhaseLengths[Winner], 0, 255, true) : 255;
    DrawStageEffect(data.g_, Res::RESEFFECT_SEB::HALO_SHINING,
                    Point(data.x_, data.y_) + kEntrantPlaces[winnerIndex], phaseFrame_, 3, alpha);
}

void SubFormCompetitionResultSub::DrawEntrant(const OnDrawData& data, int slot) const {
    using Body = Res::RESBODY_SEB;
    Graphics& g = data.g_;
    const int length = kPhaseLengths[Phase()];
    Point at = Point(data.x_, data.y_) + kEntrantPlaces[slot];
    // Everyone starts 170 to the left, beyond the edge of the stage: the right seat at 130 begins
    // at -40.
    if (Phase() == MoveIn) at.X += Util::RateConvert(phaseFrame_, 0, length, -170, 0, true);
    const bool isBlownAway = Phase() == LightToWin && slot != winnerIndex;
    // Two full turns over the phase. This push is matched by the pop in the branch below that
    // tests the same flag, so the two must change together.
    if (isBlownAway)
        g.PushMatrix(Matrix::Rotate(static_cast<float>(Easing::InCubic(phaseFrame_, length, 720, 0))));
    if (slot == playerIndex)
        DrawStageEffect(g, Res::RESCOM_SEB::CURSOR_01, at + Point(0, -25), phaseFrame_, 2);

    if (isBlownAway) {
        const int flown = Easing::InQuart(phaseFrame_, length, 100, 0);
        // The factor slot - 1 sends the left seat to the left, the right seat to the right and the
        // middle one straight up, each by up to 100.
        DrawClerk(g, slot, at + Point(flown * (slot - 1), -flown), Body::BLOW, -1);
        g.PopMatrix();
    } else {
        const int sheet = Phase() == MoveIn   ? Body::WALK_D_U
                          : Phase() >= Winner ? Body::HAPPY_D
                                              : Body::STAND_D;
        DrawClerk(g, slot, at, sheet,
                  Phase() >= LightOut && Phase() < Winner ? Human::FLAG_FACE_SURPRISE : -1);
    }
}

void SubFormCompetitionResultSub::DrawClerk(Graphics& g, int slot, Point at, int sheet, int face) const {
    // The entrant kind decides how the id in clerkId_ is read, and only the player's clerk wears
    // the store's uniform.
    const bool isOwn = slot == playerIndex;
    AppDraw::DrawCharacter(g, isOwn ? AppDraw::CLERK : AppDraw::RIVAL_CLERK, at.X, at.Y, clerkId_[slot],
                           sheet, BodySet::GetFrame(sheet, phaseFrame_, true),
                           isOwn ? AppDraw::UniformOf(S::CurrentMapId) : -1, nullptr, face);
}

void SubFormCompetitionResultSub::OnDrawLighthing(const OnDrawData& data) {
    Graphics& g = data.g_;
    if (Phase() >= LightMove) {
        const auto& spot = Res::GetImage(Res::RESCOM_IMG::LIGHT);
        // The stage rectangle is taken into the clip and the light images are then cut out of it,
        // so the darkening below misses the two spots. Before LightMove there is no clip and the
        // whole stage darkens.
        g.SetFigureClipBegin(true);
        g.FillRect(data.x_, data.y_, data.width_, data.height_, layout::kBlack);
        g.SetFigureClipMode(false);
        for (const Point& light : lights_)
            g.DrawImage(spot, data.x_ + light.X - spot->GetWidth() / 2,
                        data.y_ + light.Y - spot->GetHeight() / 2);
        g.SetFigureClipEnd();
    }
    g.PushRenderMode(Graphics::OP_ADD, stageAlpha_, 255 - stageAlpha_);
    g.FillRect(data.x_, data.y_, data.width_, data.height_, layout::kBlack);
    g.PopRenderMode();
    // The clip has to be gone before the badge is drawn, or the badge would be cut by the same
    // shape.
    g.ClearFigureClip();
    if (Phase() >= LightToWin) DrawBadge(data);
}

/// It swells as it rises over the winner's head, and settles there.
void SubFormCompetitionResultSub::DrawBadge(const OnDrawData& data) const {
    constexpr int kLength = kPhaseLengths[LightToWin], kHalf = kLength / 2;
    // After LightToWin the time is held at 45, so each value rests at its last one: full size, 26
    // up and opaque. During the phase the middle values come at frame 22, and at frame 11 the
    // scale is 125 percent.
    const int t = Phase() == LightToWin ? phaseFrame_ : kLength;
    const auto through = [&](int from, int middle, int to) {
        return t < kHalf ? Util::RateConvert(t, 0, kHalf, from, middle, true)
                         : Util::RateConvert(t, kHalf, kLength, middle, to, true);
    };
    const float scale = static_cast<float>(through(100, 150, 100)) / 100;
    data.g_.PushMatrix(Matrix::Scale(scale, scale));
    DrawStageEffect(data.g_, t < kLength ? Res::RESCOM_SEB::COMPE_WIN_00 : Res::RESCOM_SEB::COMPE_WIN_01,
                    Point(data.x_, data.y_ + through(0, -8, -26)) + kEntrantPlaces[winnerIndex], phaseFrame_,
                    2, through(0, 128, 255));
    data.g_.PopMatrix();
}

}  // namespace game
