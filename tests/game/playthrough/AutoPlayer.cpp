/*
 * Plays whole games through the screens, as a player would, in one of several styles. StartGame or
 * ContinueGame leads into a store, FollowTutorial gets through the opening steps, and PlayUntil
 * then plays hour by hour. Each hour runs the rules of the style through Follow, which brings the
 * game back to the store before a rule and drops the rule when a screen interrupts it. Screens
 * that come up meanwhile are answered by the table in hands.decisions, and the chronicle and the
 * memory take note of them.
 */
#include "tests/game/playthrough/AutoPlayer.h"

#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAlliance.h"
#include "game/screens/main/GameForm.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/turn/TutorialManager.h"
#include "host/Files.h"
#include "host/Program.h"
#include "tests/support/PackedContent.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace game::playthrough {
namespace {

const bool kIsLogging = std::getenv("PLAY_LOG") != nullptr;
const char* const kSaveFolder = std::getenv("PLAY_SAVES");

std::string Now() {
    // Error messages use this too, and an error can come before there is a world to ask for the
    // time.
    if (!MapManager::GetInstance().world_) return "before the game";
    // The month is printed as a day, as it is 24 hours long. The number behind the plus is the
    // frames into the hour.
    return Concat(u"year ", S::Year(), u" day ", S::Month(), u" ", CElapsedTime::GetHour(), u" h +",
                  S::ElapsedTime() % CElapsedTime::HOUR_FRAME)
        .ToUtf8();
}

/// The steps that open the store. Others come when there is something new to do.
bool IsTutorialOver() {
    return Data::tutorialData[TutorialData::TUTORIAL_USE_ITEM].tutorialState_ == TutorialData::COMPLETE;
}

}  // namespace

AutoPlayer::AutoPlayer(support::Game& game, Style style, std::string name)
    : hands(game), style_(style), name_(std::move(name)) {
    // The callbacks keep this, so the player has to stay at its address for as long as hands may
    // call them.
    hands.onScreen = [this](const std::string& screen) {
        const bool opensByItself = support::Game::Top()->opensByItself_;
        Tell(opensByItself ? "! " + screen : screen);
        chronicle.Note(screen, opensByItself);
        memory.Note(screen);
    };
    hands.onStep = [this] { chronicle.Glance(); };
    hands.decisions["CustomerRegularBonus"] = [this] { ChooseBonus(); };
    hands.decisions["FirstVisit"] = [this] { hands.TrySoftKey(TfSoftLabel::MODORU); };
    // The style settles which screens get an answer of their own: an idle player has none for the
    // choice of a location, and only a careful one buys from the peddler.
    if (style != Style::Idle) hands.decisions["StoreLocation"] = [this] { ChooseLocation(); };
    if (style == Style::Careful) hands.decisions["Peddler"] = [this] { BuyFromPeddler(); };
}

void AutoPlayer::Tell(const std::string& line) const {
    if (!kIsLogging) return;
    std::printf("%s, %s: %s\n", name_.c_str(), Now().c_str(), line.c_str());
    // Flushed line by line, so that the log is complete up to the point where a run breaks off.
    std::fflush(stdout);
}

void AutoPlayer::KeepPicture(const std::string& name) {
    const auto folder = std::filesystem::path(support::PackedContent()).parent_path() / "playthrough" / name_;
    std::filesystem::create_directories(folder);
    hands.game.Shot((folder / (name + ".png")).string());
}

// --- The beginning -----------------------------------------------------------------------------------------

void AutoPlayer::ChooseSlot(int slot) {
    constexpr int kSaveList = 6, kSavedGame = 1;
    hands.Button(Key::_0);
    hands.game.Until([] { return Hands::TopName() == "SaveSlot"; });
    // The slot is compared with the page number, so each slot is a page of its own. The tap is
    // left out when the page is already right.
    if (hands.Reach<SubFormEx>("SaveSlot")->pageNum_ != slot) hands.screen.TapButton(Key::_9);
    hands.ChooseRow(kSaveList, kSavedGame);
}

void AutoPlayer::ContinueGame(int slot) {
    ChooseSlot(slot);
    hands.Reach("SlotSelect");
    hands.Button(Key::_0);
    const auto isPlaying = [] { return support::Game::Top<GameForm>() != nullptr; };
    // Either the game comes up at once or a dialog asks something first, so both have to end the
    // wait.
    hands.game.Until([&] { return isPlaying() || Hands::TopName() == "Dialog"; });
    if (isPlaying()) return;
    hands.Button(Key::_1);  // not the one of the program's end, which is newer
    hands.game.Until(isPlaying);
}

void AutoPlayer::StartGame(int slot) {
    ChooseSlot(slot);
    // The answers must be in place before ReturnToStore, which works through the screens of the
    // new game.
    hands.decisions["SecondGameSelect"] = [this] { ChooseCarryOver(); };
    hands.decisions["CustomerSetRegular"] = [this] {
        hands.TryRow(0);
        hands.Button(Key::USER1);
        hands.Button(Key::USER1);
    };
    hands.decisions["NewGame"] = [this] { hands.Button(Key::_0); };
    hands.decisions["MapSelect"] = [this] { hands.TryButton(Key::USER1); };
    hands.ReturnToStore();
    // This answer is for the start alone. Left in the table, it would press on whenever the map is
    // opened later.
    hands.decisions.erase("MapSelect");
}

void AutoPlayer::FollowTutorial() {
    const TutorialManager& tutorial = TutorialManager::GetInstance();
    for (int turns = 0; !IsTutorialOver(); ++turns) {
        // A step that can't be completed would come back for ever; the limit turns that into a
        // failure with a clear message.
        if (turns > 300) throw std::runtime_error("the tutorial doesn't end");
        hands.AnswerUntil([&] { return Hands::IsPlaying() || tutorial.tutorialId_ != -1; });
        // With no step at hand, the game needs a little time to bring the next one.
        if (tutorial.tutorialId_ == -1)
            hands.game.Frames(10);
        else
            Follow(&AutoPlayer::DoTutorialStep);
    }
}

void AutoPlayer::DoTutorialStep() {
    const TutorialManager& tutorial = TutorialManager::GetInstance();
    // A copy, as tutorialId_ moves on while the step is being carried out and is compared with it
    // below.
    const int step = tutorial.tutorialId_;
    Tell("step " + std::to_string(step) + " of the tutorial");
    if (step == TutorialData::TUTORIAL_BUILD_SHELF) {
        // The script of the step names the shelf, so the one the tutorial expects is built.
        // Without a free cell, value() throws.
        const ChipModel& shelf = Data::chipModel[Data::tutorialData[step].endScript_.at(0).at(1)];
        hands.ChooseInMenu(MenuData::BUILD);
        hands.Place(shelf, plan_.FindCell(shelf).value());
        return FillChosenShelf(*MapManager::GetInstance().GetShelfList(S::CurrentMapId).at(0));
    }
    if (step == TutorialData::TUTORIAL_HIRE_CLERK) return HireInTutorial();
    if (step == TutorialData::TUTORIAL_CLERK_PARAM_UP) {
        hands.ChooseInMenu(MenuData::ARRANGEMENT);
        hands.Reach("ClerkList");
        hands.TryRow(0);
        hands.Reach("ClerkCard");
        return hands.Button(Key::USER1);
    }
    hands.ReturnToStore();
    // The tap turns a place on the map into one on the view, so it waits until no target position
    // is pending.
    hands.game.Until([&] { return GameForm::GetInstance().tmp_targetPos.empty(); });
    // Nothing to tap yet. FollowTutorial comes round again while the step is open.
    if (!tutorial.tutorialChip_) return;
    if (step == TutorialData::TUTORIAL_NEGOTIATION) {
        hands.game.Tap(support::Game::ToView(tutorial.tutorialChip_->GetCenter()));
        const auto& rows = hands.Reach<SubFormAlliance>("Alliance")->rows_;
        hands.TryRow(RowWith(rows, true, &SubFormAlliance::Row::showPointer_));
        return Present(0);
    }
    const Building& target = *tutorial.tutorialChip_->GetBuilding();
    OpenShelf(target);
    // Opening the shelf can be all the step asked for; the buttons below would then hit the wrong
    // screen.
    if (tutorial.tutorialId_ != step) return;
    // An empty shelf has to be filled. For one with products the step is about using an item,
    // which asks for confirmation.
    if (target.isNoProductSetShelf()) {
        hands.Button(Key::USER2);
        return FillChosenShelf(target);
    }
    hands.Button(Key::USER1);
    hands.Reach("UseItemConfirm");
    hands.Button(Key::USER1);
    // Waits for the change of step, or the same one would be started a second time.
    hands.AnswerUntil([&] { return tutorial.tutorialId_ != step; });
}

// --- The days ----------------------------------------------------------------------------------------------

void AutoPlayer::PlayUntil(int year, int day, int hour) {
    try {
        // Tuples compare from the left, so year 1, month 3, hour 23 comes before year 2, month 0,
        // hour 0. PlayHour goes on to the next hour, and the run may end a little past the one
        // asked for.
        while (std::tuple(S::Year(), S::Month(), CElapsedTime::GetHour()) < std::tuple(year, day, hour))
            PlayHour();
        hands.ReturnToStore();
    } catch (const std::exception& error) {
        // Put together before the picture is taken, while the screen on top is still the one where
        // it happened.
        const std::string message = Now() + ", on " + Hands::TopName() + ": " + error.what();
        if (!host::program::HasFailed()) KeepPicture("failure");
        throw std::runtime_error(message);
    }
}

std::span<const AutoPlayer::Rule> AutoPlayer::RulesOfTheHour() const {
    using P = AutoPlayer;
    // The order is the priority: earlier rules spend money and time first. The arrays are static,
    // as the span that is returned only points to them.
    static constexpr Rule kCareful[] = {&P::TidyUp,
                                        &P::RestockDryShelves,
                                        &P::ClaimAchievements,
                                        &P::SetPurchaseAddition,
                                        &P::BuildShelf,
                                        &P::BuildFacility,
                                        &P::FillShelves,
                                        &P::Develop,
                                        &P::SeatClerks,
                                        &P::TrainClerk,
                                        &P::EnterContest,
                                        &P::Negotiate,
                                        &P::Advertise,
                                        &P::HandOutSamples,
                                        &P::PlayPairs,
                                        &P::TrainCleaning,
                                        &P::LookAround,
                                        &P::Shop,
                                        &P::RaiseLevels};
    static constexpr Rule kCareless[] = {
        &P::TidyUp,  &P::ClaimAchievements, &P::BuildShelf, &P::BuildFacility,     &P::FillShelves,
        &P::Develop, &P::SeatClerks,        &P::TrainClerk, &P::RestockDryShelves, &P::RaiseLevels};
    if (style_ == Style::Careful) return kCareful;
    constexpr bool kLooksIn[] = {true, true, false, true, false, true, false, true, true, false};
    // Days are counted through the years, to walk along the pattern of ten. Year 2, month 1 is day
    // 5 and has visits; year 1, month 2 is day 2 and has none. On such days the player acts in
    // every third hour.
    const int day = (S::Year() - 1) * kMonths + S::Month();
    // A store without a shelf sells nothing, so the careless player doesn't wait for the next
    // visit there.
    const bool hasJustMoved = MapManager::GetInstance().GetTotalShelf(S::CurrentMapId) == 0;
    const bool looksIn =
        hasJustMoved || (kLooksIn[day % std::ssize(kLooksIn)] && CElapsedTime::GetHour() % 3 == 2);
    if (style_ == Style::Careless && looksIn) return kCareless;
    return {};
}

void AutoPlayer::PlayHour() {
    const auto hour = [] { return CElapsedTime::GetTotalFrame() / CElapsedTime::HOUR_FRAME; };
    // Counted over the whole game and not by the hour of the day, so midnight needs no special
    // case.
    const int begun = hour();
    Follow(nullptr);
    chronicle.Check();
    if (kIsLogging) PrintHour();
    // Holds for one hour of the last month, so a year is kept once at most.
    if (CElapsedTime::GetHour() == 13 && S::Month() == CElapsedTime::SEASON_ID::WINTER) KeepYear();
    // Each rule is followed on its own, so an interruption costs that rule alone and not the rest
    // of the hour.
    for (const Rule rule : RulesOfTheHour())
        Follow(rule);

    constexpr int kGlance = CElapsedTime::HOUR_FRAME / 6;
    // The rules may have used up the hour already; then there is no wait. Otherwise the screen is
    // looked at about six times an hour.
    while (hour() == begun) {
        hands.Wait(kGlance);
        Follow(style_ == Style::Careful ? &AutoPlayer::TidyUp : nullptr);
    }
    hands.screen.record.TakeLetters();
}

void AutoPlayer::KeepYear() {
    const Rect lot = GameForm::Map().Lot.Range();
    // Always the middle of the lot, so that the pictures of different years can be compared.
    hands.LookAt(GameForm::Map().GetCellCenter(lot.X + lot.Width / 2, lot.Y + lot.Height / 2));
    KeepPicture("year" + std::to_string(S::Year()));
    Save();
}

/// Null only answers what is on the screen.
void AutoPlayer::Follow(Rule rule) {
    try {
        // During the opening steps FollowTutorial passes DoTutorialStep as the rule itself; doing
        // it here as well would take the step twice. Afterwards a new step goes before the rule.
        if (IsTutorialOver()) {
            if (TutorialManager::GetInstance().tutorialId_ != -1) DoTutorialStep();
            hands.ReturnToStore();
        }
        if (rule) (this->*rule)();
    } catch (const Interrupted& interruption) {
        Tell("interrupted: " + interruption.by);
    }
}

void AutoPlayer::PrintHour() const {
    // The store is -1 in these calls, so the figures are those of all stores together.
    const PlayerData& player = PlayerData::GetInstance();
    const int day = S::Month();
    Tell(Concat(u"so far ", player.GetCustomerComeNum(day, -1), u" visits, ",
                player.GetSellProductNum(day, -1), u" units, sales ", player.GetProductSales(day, -1),
                u", ideas ", player.GetIdeaGet(day, -1), u"; money ", S::Money(), u", addition ",
                S::AutoPurchaseAdditionNum(), u", topic ", Topics::GetMapTopic(S::CurrentMapId), u", stops ",
                GameForm::Map().maxHashigo_)
             .ToUtf8());
}

void AutoPlayer::Save() {
    // Asking to save can be interrupted as well. The loop goes on until the chronicle has noted
    // the dialog once more, which shows that the question was really reached.
    for (const int saved = chronicle.screens["DialogSave"]; chronicle.screens["DialogSave"] == saved;) {
        Follow(&AutoPlayer::AskToSave);
        hands.ReturnToStore();
    }
    if (!kSaveFolder) return;
    const std::string copy = kSaveFolder + ("/" + name_ + "/year" + std::to_string(S::Year()));
    // Cleared first, so that no file of an earlier run is left among the new ones.
    host::files::RemoveTree(copy);
    host::files::MakeFolder(kSaveFolder + ("/" + name_));
    host::files::Copy(host::files::DataFolder(), copy);
}

void AutoPlayer::AskToSave() {
    // A method of its own, as Follow takes its steps as pointers to members.
    hands.OpenMenu(MenuData::SAVE);
}

}  // namespace game::playthrough
