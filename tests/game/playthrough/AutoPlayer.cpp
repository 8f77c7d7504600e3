#include "tests/game/playthrough/AutoPlayer.h"

#include "game/map/GameMap.h"
#include "game/map/MapManager.h"
#include "game/player/CElapsedTime.h"
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "game/screens/main/GameForm.h"
#include "host/Files.h"
#include "host/Program.h"
#include "tests/support/PackedContent.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

namespace game::playthrough {
namespace {

const bool kIsLogging = std::getenv("PLAY_LOG") != nullptr;
const char* const kPictureFolder = std::getenv("PLAY_PICTURES");
const char* const kSaveFolder = std::getenv("PLAY_SAVES");

std::string Now() {
    if (!MapManager::GetInstance().world_) return "before the game";
    return Concat(u"year ", S::Year(), u" day ", S::Month(), u" ", CElapsedTime::GetHour(), u" h").ToUtf8();
}

void Tell(const std::string& line) {
    if (kIsLogging)
        std::printf("%s, frame %d: %s\n", Now().c_str(), host::program::TotalFrames(), line.c_str());
}

bool IsTutorialOver() {
    return PlayerData::GetInstance().flg_game & PlayerData::GAME_COMPLETE_ALL_TUTORIAL;
}

}  // namespace

AutoPlayer::AutoPlayer(support::Game& game, Style style) : hands(game), style_(style) {
    hands.onScreen = [this](const std::string& name) { OnScreen(name); };
    hands.decisions["CustomerRegularBonus"] = [this] { ChooseBonus(); };
    if (style == Style::Idle) return;
    hands.decisions["StoreLocation"] = [this] { ChooseLocation(); };
    hands.decisions["Peddler"] = [this] { BuyFromPeddler(); };
}

void AutoPlayer::OnScreen(const std::string& name) {
    Tell(name);
    if (chronicle.screens[name]++ == 0 && kPictureFolder) KeepPicture(name);
}

void AutoPlayer::KeepPicture(const std::string& name) {
    const std::filesystem::path folder =
        kPictureFolder ? kPictureFolder
                       : std::filesystem::path(support::PackedContent()).parent_path() / "playthrough";
    std::filesystem::create_directories(folder);
    hands.game.Shot(std::filesystem::absolute(folder / (name + ".png")).string());
}

// --- The beginning -----------------------------------------------------------------------------------------

void AutoPlayer::StartGame(int slot) {
    constexpr int kSaveList = 6, kSavedGame = 1;
    hands.Button(Key::_0);
    hands.game.Until([] { return Hands::TopName() == "SaveSlot"; });
    if (hands.Reach<SubFormEx>("SaveSlot")->pageNum_ != slot) hands.screen.TapButton(Key::_9);
    hands.screen.ChooseRow(kSaveList, kSavedGame);

    hands.decisions["SecondGameSelect"] = [this] { ChooseCarryOver(); };
    hands.decisions["CustomerSetRegular"] = [this] {
        hands.TryRow(0);
        hands.Button(Key::USER1);
        hands.Button(Key::USER1);
    };
    hands.decisions["NewGame"] = [this] { hands.Button(Key::_0); };
    hands.decisions["MapSelect"] = [this] { hands.TryButton(Key::USER1); };
    hands.ReturnToStore();
    hands.decisions.erase("MapSelect");
}

void AutoPlayer::FollowTutorial() {
    const GameForm& main = GameForm::GetInstance();
    for (int turns = 0; !IsTutorialOver(); ++turns) {
        if (turns > 300) throw std::runtime_error("the tutorial doesn't end");
        hands.AnswerUntil([&] { return Hands::IsPlaying() || main.tutorialId_ != -1; });
        if (main.tutorialId_ == -1)
            hands.game.Frames(10);
        else
            Follow(&AutoPlayer::DoTutorialStep);
    }
}

void AutoPlayer::DoTutorialStep() {
    const GameForm& main = GameForm::GetInstance();
    const int step = main.tutorialId_;
    Tell("step " + std::to_string(step) + " of the tutorial");
    if (step == TutorialData::TUTORIAL_BUILD_SHELF) {
        const ChipModel& shelf = Data::chipModel[Data::tutorialData[step].endScript_.at(0).at(1)];
        hands.ChooseInMenu(MenuData::BUILD);
        hands.Place(shelf, plan_.FindCell(shelf).value());
        return PutProducts(*MapManager::GetInstance().GetShelfList(S::CurrentMapId).at(0));
    }
    hands.ReturnToStore();
    hands.game.Until([&] { return main.tmp_targetPos.empty(); });
    if (!main.tutorialChip_) return;
    if (kPictureFolder) KeepPicture("tutorial" + std::to_string(step));
    const Building& target = *main.tutorialChip_->GetBuilding();
    OpenShelf(target);
    if (main.tutorialId_ != step) return;
    if (target.isNoProductSetShelf()) {
        hands.Button(Key::USER2);
        return PutProducts(target);
    }
    hands.Button(Key::USER1);
    hands.Reach("UseItemConfirm");
    hands.Button(Key::USER1);
    hands.AnswerUntil([&] { return main.tutorialId_ != step; });
}

// --- The days ----------------------------------------------------------------------------------------------

void AutoPlayer::PlayUntil(int year, int day) {
    try {
        while (std::pair<int, int>(S::Year(), S::Month()) < std::pair(year, day))
            PlayHour();
        hands.ReturnToStore();
    } catch (const std::exception& error) {
        const std::string message = Now() + ", on " + Hands::TopName() + ": " + error.what();
        if (!host::program::HasFailed()) KeepPicture("failure");
        throw std::runtime_error(message);
    }
}

void AutoPlayer::PlayHour() {
    static constexpr Rule kRules[] = {
        &AutoPlayer::TidyUp,        &AutoPlayer::RestockDryShelves, &AutoPlayer::ClaimAchievements,
        &AutoPlayer::FillShelves,   &AutoPlayer::BuildShelf,        &AutoPlayer::SetPurchaseAddition,
        &AutoPlayer::BuildFacility, &AutoPlayer::Develop,           &AutoPlayer::SeatClerks,
        &AutoPlayer::Advertise,     &AutoPlayer::LookAround,        &AutoPlayer::TrainClerk,
        &AutoPlayer::EnterContest,  &AutoPlayer::Negotiate,         &AutoPlayer::HandOutSamples,
        &AutoPlayer::PlayMiniGames, &AutoPlayer::RaiseLevels};
    const auto hour = [] { return CElapsedTime::GetTotalFrame() / CElapsedTime::HOUR_FRAME; };
    const int begun = hour();
    Follow(nullptr);
    chronicle.Check();
    if (CElapsedTime::GetHour() == 23) PrintDay();
    if (CElapsedTime::GetHour() == 13 && S::Month() == CElapsedTime::SEASON_ID::WINTER) {
        const Rect lot = GameForm::Map().Lot.Range();
        hands.LookAt(GameForm::Map().GetCellCenter(lot.X + lot.Width / 2, lot.Y + lot.Height / 2));
        KeepPicture("year" + std::to_string(S::Year()));
        Save();
    }
    if (style_ == Style::Careful) {
        for (const Rule rule : kRules)
            Follow(rule);
    }
    constexpr int kGlance = CElapsedTime::HOUR_FRAME / 6;
    while (hour() == begun) {
        const int left = CElapsedTime::YEAR_FRAME - static_cast<int>(S::ElapsedTime());
        if (left <= 2 * kGlance && std::ssize(chronicle.years) < S::Year()) chronicle.CloseYear();
        hands.Wait(kGlance);
        Follow(style_ == Style::Careful ? &AutoPlayer::TidyUp : nullptr);
    }
    hands.screen.record.TakeLetters();
}

/// Null only answers what is on the screen.
void AutoPlayer::Follow(Rule rule) {
    try {
        if (IsTutorialOver()) hands.ReturnToStore();
        if (rule) (this->*rule)();
    } catch (const Interrupted& interruption) {
        Tell("interrupted: " + interruption.by);
    }
}

void AutoPlayer::PrintDay() {
    const PlayerData& player = PlayerData::GetInstance();
    const int day = S::Month();
    Tell(Concat(u"the day had ", player.GetCustomerComeNum(day, -1), u" visits, ",
                player.GetSellProductNum(day, -1), u" units, sales ", player.GetProductSales(day, -1),
                u", ideas ", player.GetIdeaGet(day, -1), u"; money ", S::Money(), u", addition ",
                S::AutoPurchaseAdditionNum(), u", topic ", player.GetMapTopic(S::CurrentMapId), u", stops ",
                GameForm::Map().maxHashigo_)
             .ToUtf8());
}

void AutoPlayer::Save() {
    for (const int saved = chronicle.screens["DialogOK"]; chronicle.screens["DialogOK"] == saved;) {
        Follow(&AutoPlayer::AskToSave);
        hands.ReturnToStore();
    }
    if (!kSaveFolder) return;
    const std::string copy = kSaveFolder + ("/year" + std::to_string(S::Year()));
    host::files::RemoveTree(copy);
    host::files::MakeFolder(kSaveFolder);
    host::files::Copy(host::files::DataFolder(), copy);
}

void AutoPlayer::AskToSave() {
    hands.OpenMenu(MenuData::SAVE);
}

// --- Reserves ----------------------------------------------------------------------------------------------

const AreaData* AutoPlayer::NextArea() {
    const PlayerData& player = PlayerData::GetInstance();
    const AreaData* next = Data::areaData.Find(player.CurrentArea().id_ + 1);
    return next && player.area_find[next->id_] && player.CurrentArea().isGoalCleared() ? next : nullptr;
}

std::int64_t AutoPlayer::SpareMoney() {
    const PlayerData& player = PlayerData::GetInstance();
    const int yesterday = (S::Month() + kMonths - 1) % kMonths;
    const int units =
        std::max(player.GetSellProductNum(yesterday, -1), player.GetSellProductNum(S::Month(), -1));
    const AreaData* next = Data::areaData.Find(player.CurrentArea().id_ + 1);
    const bool saves = next && S::Month() >= CElapsedTime::SEASON_ID::AUTUMN;
    return S::Money() - 60'000 - 60 * units - (saves ? next->GetPrice() : 0);
}

std::int64_t AutoPlayer::SpareIdeas() {
    const bool saves = S::Month() >= CElapsedTime::SEASON_ID::AUTUMN && S::Year() < 10;
    return S::Idea() - (saves ? 5 * MapManager::GetInstance().GetTotalShelf(S::CurrentMapId) : 0);
}

}  // namespace game::playthrough
