// One step of the simulation, and what a tap on the store opens.

#include "base/io/RecordStore.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "framework/data/TfSaveManager.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/Advisor.h"
#include "game/turn/SecondGameManager.h"
#include "game/turn/TutorialManager.h"

#include <numeric>

namespace game {
namespace {

constexpr int kEventCheckSteps = 150, kShareHour = 4, kLastYear = 10;

/// True the first time after the flag's owner has cleared it.
bool Once(bool& done) noexcept {
    return !std::exchange(done, true);
}

void BeginHour(PlayerData& player) {
    player.Update_hour();
    const int hour = CElapsedTime::GetHour();
    if (hour == kShareHour && Once(player.flg_initAreaShare)) {
        MapManager::GetAreaShareMoney();
        player.flg_game &= ~PlayerData::GAME_ANNUAL_SALES_REGISTERED;
    }
    Advisor::UpdateHour();
    GameForm::packForEnd_ = true;
    if (hour == 7 || hour == 14 || hour == 21) GameForm::autoSave_ = true;
}

void ReachEnding() {
    ScriptEvent::ExecEvent(S::Score < S::System::Highscore ? EventData::ENDING0 : EventData::ENDING1);
    S::System::GameEnding = 1;
    S::StopRecordHiscore = 1;
    S::System::OpenHighspeed = 1;
}

bool NeedsEmergencyRestock(const Building& shelf) {
    return !shelf.isNoProductSetShelf() && shelf.isOutOfStockShelf() && shelf.monthly_restockLeft_ < 1 &&
           !(shelf.flag_ & Building::FLAG_MONTHLY_EMERGENCY_PURCHASE);
}

void PickUpGarbage(MapChip& chip) {
    GarbageManager& garbage = *static_cast<GameMap*>(chip.Map)->garbageManager_;
    if (chip.HasPresent()) {
        AppData::PlaySe(SoundDefine::Present);
        garbage.GetPresent(chip, nullptr, true);
    } else {
        AppData::PlaySe(SoundDefine::Sweep);
        garbage.GetIdea(chip, true, true);
    }
    garbage.RemoveGarbage(&chip);
}

template <class Screen>
void OpenWithSound(const Screen& screen, int sound = SoundDefine::ClickAndOpen) {
    AppData::PlaySe(sound);
    GameForm::PackForEnd();
    screens::Open(screen);
}

}  // namespace

void GameForm::StateMain(int frameCount) {
    CElapsedTime::Update();
    MapManager::GetInstance().Update();
    AllianceManager::GetInstance().Update();
    TutorialManager::GetInstance().Ch_Tutorial();
    CustomerGroupManager::GetInstance().Update();
    TypeDevelopManager::GetInstance().Update();
    loopCounter_ = (loopCounter_ + 1) % std::numeric_limits<int>::max();
    PlayerData::GetInstance().Update(CElapsedTime::WEEK_FRAME);
    ProgressTime();
    ScriptEvent::UpdateDelayEvents();

    if (screens::Push(ScriptEvent::ExecEvent(true))) return;
    if (loopCounter_ % kEventCheckSteps == 0) EventCheck();
    if (std::exchange(eventCheck_, false) && screens::Push(ScriptEvent::ExecEvent())) return;
    if (frameCount == 0 && canvas_().CheckKeyPulse(Canvas::KEY_SELECT)) OnSelect();
}

namespace {

/// While the game goes on. A full disk is no reason to end it; the next save tells the player of it.
void BackUpSlot() {
    if (!TfSaveManager::UseBackup) return;
    const auto copy = [record = AppData::RSSYS_SAVE1 + AppData::CurrentSaveSlot()] {
        try {
            RecordStore::Backup(AppData::RS_SYSTEM, record);
        } catch (const Exception& error) {
            Log::Error(u"no backup", error);
        }
    };
    JThread(copy).Start();
}

}  // namespace

void GameForm::ProgressTime() {
    PlayerData& player = PlayerData::GetInstance();
    if (CElapsedTime::isUpdateWeek()) player.Update_week();
    if (CElapsedTime::isUpdateHour()) BeginHour(player);
    if (CElapsedTime::isUpdateYear()) {
        player.Update_year();
        BackUpSlot();
    }
    if (CElapsedTime::isUpdateMonth()) {
        player.Update_month();
        player.flg_initMiddleWindow = false;
    }

    MiddleWindowManager& window = MiddleWindowManager::GetInstance();
    if (!player.flg_initMiddleWindow && window.GetMiddleWindowMode() != -1) window.Regist_middleWindow();
    if (PlayerData::ChAnnualReport() && Once(player.flg_initAnnualReport)) OpenAnnualReport();
    if (PlayerData::Ch_seasonRanking() && Once(player.flg_initSeasonRanking))
        screens::Open(screens::SeasonRanking{});
    if (PlayerData::Ch_ClerkShiftStart() && Once(player.flg_initClerkShiftStart))
        HumanManager::GetInstance().UpdateClerkStartShift(S::CurrentMapId, -1);
    RivalManager::GetInstance().Update(CElapsedTime::WEEK_FRAME);
}

/// Each screen comes right above this one, so they are shown in the order in which they are opened.
void GameForm::OpenAnnualReport() {
    PlayerData& player = PlayerData::GetInstance();
    const auto score = player.GetAnnualScore();
    player.annualHighScore_ = ToLong(std::accumulate(score.begin(), score.end(), 0.0));

    ScriptEvent::ExecEvent(EventData::BEFORE_ANNUAL_REPORT, S::strName());
    screens::Open(screens::AnnualPoints{});
    const bool awards = SaleRankingManager::GetInstance().Ch_canAppear();
    ScriptEvent::ExecEvent(awards ? EventData::BEFORE_ANNUAL_REPORT1 : EventData::BEFORE_ANNUAL_REPORT2,
                           S::strName());
    if (awards) screens::Open(screens::SalesRanking{});

    if (CElapsedTime::GetYear() == kLastYear) ReachEnding();
    if (CElapsedTime::GetYear() >= kLastYear) SecondGameManager::GetInstance().CreateSecondGameParam();
}

void GameForm::OnSelect() {
    MapChip* chip = std::exchange(onTouchChip_, nullptr);
    if (const Ref<Human> human = Lock(std::exchange(onTouchHuman_, {}))) {
        OnTapHuman(human);
        if (!chip || !chip->HasGarbage()) return;
    }
    if (!chip) {  // by a key: what the bar tells of
        chip = SavedCursorChip();
        const Ref<Human> followed = As<Human>(GetCamera().FollowTarget());
        if (followed && !(chip && chip->GetBuilding())) return OpenCard(followed);
    }
    if (chip) OnTapChip(*chip);
}

void GameForm::OnTapHuman(const Ref<Human>& human) {
    selectedChip_ = nullptr;
    if (GetCamera().FollowTarget() == human) return OpenCard(human);
    AppData::PlaySe(SoundDefine::FollowPerson);
    GetCamera().SetFollowTarget(human, 1, 6, 0);
}

void GameForm::OpenCard(const Ref<Human>& human) {
    if (human->type_ == Human::TYPE_CUSTOMER) OpenWithSound(screens::CustomerCard{.human = human});
    if (human->type_ == Human::TYPE_CLERK) OpenWithSound(screens::ClerkCard{.human = human});
}

void GameForm::OnTapChip(MapChip& chip) {
    if (chip.HasGarbage() && !(chip.flag_ & MapChip::FLAG_CLEAN_ON_PROCESS)) return PickUpGarbage(chip);
    const ChipModel* model = chip.Model();
    Building* building = chip.GetBuilding();
    if (!model || !model->Check(ChipModel::FLAG_SELECT)) return;

    if (model->type_ == ChipModel::TYPE_ALLIANCE) {
        const int alliance = AllianceManager::GetInstance().GetAllianceId(*model);
        if (alliance != -1 && PlayerData::GetInstance().flg_game & PlayerData::GAME_CAN_NEGOTIATE_ALLIANCE)
            OpenWithSound(screens::Alliance{alliance, tutorialId_});
        return;
    }
    if (!building) return;
    selectedChip_ = &chip;
    if (building->IsShelf())
        OnTapShelf(chip, *building);
    else if (building->IsRegiEquipment() && NeedsEmergencyRestock(*building))
        OpenWithSound(screens::Instock{building});
    else if (building->IsRegister())
        OpenWithSound(screens::BuildRegi2{building});
    else if (Map().CheckLot(chip.Xi(), chip.Yi()))
        OpenWithSound(screens::ChipInfo2{.chip = &chip});
    else
        OpenWithSound(screens::ChipInfoOutside{.chip = &chip});
}

void GameForm::OnTapShelf(MapChip& chip, Building& shelf) {
    const bool samplesKnown =
        PlayerData::GetInstance().flg_eventAct & PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT;
    if (shelf.flag_ & Building::FLAG_SLOT_AVAILABLE)
        OpenWithSound(screens::Slot{&chip}, SoundDefine::Present);
    else if (samplesKnown && shelf.HasItemReward())
        GetRewardItemsOfStore();
    else if (NeedsEmergencyRestock(shelf))
        OpenWithSound(screens::Instock{&shelf});
    else
        OpenWithSound(screens::ChipProductSetting{&chip});
}

void GameForm::GetRewardItemsOfStore() {
    std::vector<int> products;
    for (const Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId, true))
        products.insert(products.end(), shelf->sellProductId.begin(), shelf->sellProductId.end());
    GetRewardItem(products);
}

void GameForm::GetRewardItem(std::span<const int> productIds) {
    std::vector<ItemData*> items;
    for (const int productId : productIds) {
        ItemData* item =
            productId == -1 ? nullptr : Data::itemData.Find(Data::productData[productId].soldReward_);
        if (item && item->isRewardReady() && std::ranges::count(items, item) == 0) items.push_back(item);
    }
    if (items.empty()) return;
    for (ItemData* item : items)
        item->GetItemReward(1);
    screens::Open(screens::GetTreasure{std::move(items)});
}

}  // namespace game
