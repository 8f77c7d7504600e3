// A step of the game while its store is shown, and what a tap on the store opens.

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
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/SampleRules.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/turn/TutorialManager.h"

#include <limits>

namespace game {
namespace {

constexpr int kEventCheckSteps = 150;

/// While the game goes on. A full disk is no reason to end it; the next save tells the player of it.
void BackUpSlot() {
    if (!TfSaveManager::UseBackup) return;
    // The record number is copied in before the thread starts, so a later change of slot can't
    // redirect the backup.
    const auto copy = [record = AppData::RSSYS_SAVE1 + AppData::CurrentSaveSlot()] {
        // Caught inside, as the copy may run on another thread, where StateMain couldn't catch
        // anything.
        try {
            RecordStore::Backup(AppData::RS_SYSTEM, record);
        } catch (const Exception& error) {
            Log::Error(u"no backup", error);
        }
    };
    JThread(copy).StartOrRun();
}

// True for a shelf that has products set but is sold out, with no restock left this month and the
// emergency purchase not yet used. OnTapChip asks it of register equipment too.
bool NeedsEmergencyRestock(const Building& shelf) {
    return !shelf.isNoProductSetShelf() && shelf.isOutOfStockShelf() && shelf.monthly_restockLeft_ < 1 &&
           !shelf.flag_.Has(Building::FLAG_MONTHLY_EMERGENCY_PURCHASE);
}

// The chip is asked for a present and handed to the manager while its litter is still there, so
// RemoveGarbage has to come last.
void PickUpGarbage(MapChip& chip) {
    GameForm::NoteDeed();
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

// Taps open their screens through here, so that each plays a sound and calls PackForEnd first.
// GetRewardItem does without both.
template <class Screen>
void OpenWithSound(const Screen& screen, int sound = SoundDefine::ClickAndOpen) {
    AppData::PlaySe(sound);
    GameForm::PackForEnd();
    screens::Open(screen);
}

}  // namespace

void GameForm::StateMain(int frameCount, const Simulation::Turned& turned) {
    loopCounter_ = (loopCounter_ + 1) % std::numeric_limits<int>::max();
    // Or-ed in, so a request still waiting isn't lost when this step brings none.
    packForEnd_ |= turned.hour;
    autoSave_ |= turned.isSaveDue;
    if (turned.year) BackUpSlot();

    ExplainEmptyShelf();
    if (loopCounter_ % kEventCheckSteps == 0) EventCheck();
    // The calls above can put another screen on top, hence the question here. Steps with a
    // frameCount above 0 ignore the key.
    if (frameCount == 0 && AppData::IsTopForm(this) && canvas_().CheckKeyPulse(Canvas::KEY_SELECT))
        OnSelect();
}

/// As soon as one is seen that the back room can't fill.
void GameForm::ExplainEmptyShelf() {
    PlayerData& player = PlayerData::GetInstance();
    if (player.flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_PURCHASE_OUT)) return;
    const Camera& camera = GetCamera();
    // The view is measured in world units, so it covers less of the store when zoomed in. A shelf
    // counts as seen by its centre alone.
    const int width = camera.ToWorld(VIEW_W), height = camera.ToWorld(VIEW_H);
    const Point center(camera.Center());
    const Rect view(center.X - width / 2, center.Y - height / 2, width, height);
    const auto isSeenEmpty = [&](const Building* shelf) {
        return shelf->Model()->Check(ChipModel::FLAG_DRAW_STOCK) && shelf->isOutOfStockShelf() &&
               shelf->monthly_restockLeft_ < 1 && !shelf->isNoProductSetShelf() &&
               !shelf->IsNowProductSetting() && view.Contains(shelf->GetCenter().X, shelf->GetCenter().Y);
    };
    if (std::ranges::any_of(MapManager::GetInstance().GetShelfList(S::CurrentMapId, false), isSeenEmpty) &&
        player.FirstTime(PlayerData::EVENT_ACT_INIT_PURCHASE_OUT))
        ScriptEvent::Tell(EventData::INIT_PURCHASE_OUT);
}

void GameForm::OnSelect() {
    // Both touches are taken out at once, so a later press of the key can't act on them again. If
    // the person is gone by now, the lock gives null and the chip alone is treated.
    MapChip* chip = std::exchange(onTouchChip_, nullptr);
    if (const Ref<Human> human = Lock(std::exchange(onTouchHuman_, {}))) {
        OnTapHuman(human);
        // A person on a littered chip doesn't end the tap: it goes on to the chip, so the litter
        // can be picked up as well.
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
    // The first tap follows a person, the next one on the same person opens the card.
    if (GetCamera().FollowTarget() == human) return OpenCard(human);
    AppData::PlaySe(SoundDefine::FollowPerson);
    GetCamera().SetFollowTarget(human, 1, 6, 0);
}

void GameForm::OpenCard(const Ref<Human>& human) {
    if (const auto customer = As<Customer>(human)) OpenWithSound(screens::CustomerCard{.human = customer});
    if (const auto clerk = As<Clerk>(human)) OpenWithSound(screens::ClerkCard{.human = clerk});
}

void GameForm::OnTapChip(MapChip& chip) {
    Trace(u"Select chip : ", chip.ModelId(), u" X ", chip.Xi(), u" Y ", chip.Yi());
    // Litter comes before whatever stands on the chip. If it is already being cleaned, the tap
    // goes on to the building.
    if (chip.HasGarbage() && !chip.flag_.Has(MapChip::FLAG_CLEAN_ON_PROCESS)) return PickUpGarbage(chip);
    const ChipModel* model = chip.Model();
    Building* building = chip.GetBuilding();
    if (!model || !model->Check(ChipModel::FLAG_SELECT)) return;

    if (model->type_ == ChipModel::TYPE_ALLIANCE) {
        // An alliance is known by its model, so it is settled before the check for a building. The
        // tap ends here even if no screen opens.
        const int alliance = AllianceManager::GetInstance().GetAllianceId(*model);
        if (alliance != -1 && PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_CAN_NEGOTIATE_ALLIANCE))
            OpenWithSound(screens::Alliance{alliance, TutorialManager::GetInstance().tutorialId_});
        return;
    }
    if (!building) return;
    selectedChip_ = &chip;
    // The order matters: register equipment that needs a restock opens Instock even if it is a
    // register itself, and without that need it goes on to the later branches.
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
        PlayerData::GetInstance().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT);
    // The order is a ranking: an available slot comes before samples, samples before a restock,
    // and the product screen is what remains. One shelf with a reward is enough to collect for the
    // whole store.
    if (shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE))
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
    std::vector<ItemData*> items = SampleRules::ReceiveEarned(productIds);
    if (!items.empty()) screens::Open(screens::GetTreasure{std::move(items)});
}

}  // namespace game
