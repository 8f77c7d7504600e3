#include "base/port/Log.h"
#include "game/data/Data.h"
#include "game/data/Nicknames.h"
#include "game/events/SeasonEventManager.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/TypedName.h"
#include "game/state/CElapsedTime.h"
#include "game/state/SaveFields.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SaveManager.h"

namespace game {
namespace {

struct SaveBlock {
    int index;
    void (*pack)(OutputStream& stream);
    void (*unpack)(InputStream& stream);
    SaveVersion since = SaveVersion::FIRST;
};

template <class Record>
constexpr SaveBlock TableBlock(int index) {
    return {index, [](OutputStream& stream) { SaveManager::SerializeData(stream, TableView<Record>()); },
            [](InputStream& stream) { SaveManager::DeserializeData(stream, TableView<Record>()); }};
}

template <class Manager>
constexpr SaveBlock ManagerBlock(int index) {
    return {index, [](OutputStream& stream) { Manager::GetInstance().Serialize(stream); },
            [](InputStream& stream) { Manager::GetInstance().Deserialize(stream); }};
}

void PackDelayEvents(OutputStream& stream) {
    const std::vector<DelayEvent>& events = AppData::GetInstance().delayEvents_;
    StreamUtil::WriteInt(stream, static_cast<int>(events.size()));
    for (const DelayEvent& event : events)
        event.Serialize(stream);
}

void UnpackDelayEvents(InputStream& stream) {
    for (int count = SaveStream::ReadLength(stream); count > 0; count--)
        AppData::GetInstance().delayEvents_.emplace_back().Deserialize(stream);
}

void PackWorld(OutputStream& stream) {
    MapManager::GetInstance().world_->Serialize(stream);
}

void UnpackWorld(InputStream& stream) {
    Ref<WorldComponent>& world = MapManager::GetInstance().world_;
    world = Make<WorldComponent>(u"world");
    world->Deserialize(stream);
}

void PackRecords(OutputStream& stream) {
    PlayerData::GetInstance().SerializeRecord(stream);
}

/// A game is worth going on with even without its books.
void UnpackRecords(InputStream& stream) {
    try {
        PlayerData::GetInstance().DeserializeRecord(stream);
    } catch (const Exception& error) {
        Log::Error(u"The player's records are incomplete", error);
    }
}

void PackInfoBars(OutputStream& stream) {
    if (const MainScreen* main = MainScreen::Current())
        main->SerializeInfoBars(stream);
    else
        WriteValues(stream, 0, 0);  // two empty lists
}

void UnpackInfoBars(InputStream& stream) {
    if (MainScreen* main = MainScreen::Current()) main->DeserializeInfoBars(stream);
}

static_assert(ChipModel::SAVE_BLOCK == SaveData::SAVEB_CHIP_MODELS, "the framework packs this one");

/// In the order in which they are read. Those that aren't listed are empty.
constexpr SaveBlock kSaveBlocks[] = {
    {SaveData::SAVEB_DELAY_EVENTS, PackDelayEvents, UnpackDelayEvents},
    {SaveData::SAVEB_WORLD, PackWorld, UnpackWorld},
    ManagerBlock<PlayerData>(SaveData::SAVEB_PLAYERDATA),
    ManagerBlock<MapManager>(SaveData::SAVEB_MAPMANAGER),
    {SaveData::SAVEB_RECORD, PackRecords, UnpackRecords},
    TableBlock<CustomerData>(SaveData::SAVEB_CUSTOMERDATA),
    TableBlock<ClerkData>(SaveData::SAVEB_CLERKDATA),
    {SaveData::SAVEB_INFOBARCONTROLLER, PackInfoBars, UnpackInfoBars},
    TableBlock<TutorialData>(SaveData::SAVEB_TUTORIALDATA),
    TableBlock<EventData>(SaveData::SAVEB_EVENTDATA),
    ManagerBlock<MiddleWindowManager>(SaveData::SAVEB_MIDDLEWINDOW_MANAGER),
    TableBlock<ProductData>(SaveData::SAVEB_PRODUCTDATA),
    ManagerBlock<SpRackManager>(SaveData::SAVEB_SPRACKMANAGER),
    TableBlock<AchievementData>(SaveData::SAVEB_ACHIEVEMENTDATA),
    TableBlock<AllianceData>(SaveData::SAVEB_ALLIANCEDATA),
    ManagerBlock<RivalManager>(SaveData::SAVEB_RIVALMANAGER),
    TableBlock<ResidenceData>(SaveData::SAVEB_RESIDENCEDATA),
    TableBlock<SpecialRewardData>(SaveData::SAVEB_SPECIALREWARD),
    TableBlock<CompeData>(SaveData::SAVEB_COMPETITIONDATA),
    TableBlock<ItemData>(SaveData::SAVEB_ITEMDATA),
    TableBlock<PeddlerData>(SaveData::SAVEB_PEDDLERDATA),
    ManagerBlock<PeddlerManager>(SaveData::SAVEB_PEDDLER_MANAGER),
    TableBlock<TypeData>(SaveData::SAVEB_TYPEDATA),
    ManagerBlock<SeasonEventManager>(SaveData::SAVEB_SEASONEVENT_MANAGER),
    TableBlock<AnnualSalesData>(SaveData::SAVEB_ANNUALSALESDATA),
    TableBlock<RivalClerkData>(SaveData::SAVEB_RIVALCLERKDATA),
    ManagerBlock<CustomerGroupManager>(SaveData::SAVEB_CUSTOMERGROUP_MANAGER),
    TableBlock<RegularRewardData>(SaveData::SAVEB_REGULARREWARDDATA),
    TableBlock<AreaData>(SaveData::SAVEB_AREADATA),
    ManagerBlock<PRManager>(SaveData::SAVEB_PR_MANAGER),
    ManagerBlock<DemandManager>(SaveData::SAVEB_DEMAND_MANAGER),
    TableBlock<SlotData>(SaveData::SAVEB_SLOT_DATA),
    TableBlock<PromoteData>(SaveData::SAVEB_PROMOTEDATA),
};

/// Those by which lists are indexed.
void CheckSavedNumbers() {
    const struct {
        Text name;
        std::int64_t value, least, most;
    } numbers[] = {
        {u"rank", S::Rank(), 0, Data::rankingData.Size() - 1},
        {u"year", S::Year(), 1, INT32_MAX / CElapsedTime::YEAR_FRAME},
        {u"month", S::Month(), 0, 3},
        {u"week", S::Week(), 0, 3},
        {u"hour", S::Hour(), 0, 23},
        {u"time", S::ElapsedTime(), 0, CElapsedTime::YEAR_FRAME},
        {u"store", S::CurrentMapId(), 0, Define::MAX_MAP - 1},
    };
    for (const auto& [name, value, least, most] : numbers) {
        if (value < least || value > most)
            throw port::FormatException(Concat(u"the saved ", name, u" is ", value));
    }
}

/// A store is found by its place among the maps, and its map knows it by its own id.
void CheckStores() {
    int mapId = 0;
    for (const Ref<GameMap>& map : MapManager::GetInstance().world_->GetObjects<GameMap>())
        RequireInSave(map->Id == mapId++ && !map->IsDisposed(), u"id of a map");
    RequireInSave(mapId == kStores, u"number of maps");
    RequireInSave(PlayerData::GetInstance().GetAreaId(S::CurrentMapId) != -1, u"store");
}

/// The regulars from the last playthrough whose game was saved before they got their rewards.
void FindCarriedOverRegulars() {
    auto& waiting = PlayerData::GetInstance().carryOverRegularCustomer_l;
    for (CustomerData& customer : Data::customerData) {
        if (customer.IsRegular() && !customer.Check2(CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE))
            waiting.push_back(&customer);
    }
}

}  // namespace

Bytes SaveManager::OnPack(int index) {
    ByteArrayOutputStream stream;
    if (const SaveBlock* block = std::ranges::find(kSaveBlocks, index, &SaveBlock::index);
        block != std::end(kSaveBlocks))
        block->pack(stream);
    return std::move(stream).ToByteArray();
}

void SaveManager::OnLoadGame() {
    try {
        CheckSavedNumbers();
        for (const SaveBlock& block : kSaveBlocks) {
            if (!FieldReader::Has(block.since)) continue;
            const std::optional<Bytes>& bytes = S::bins()[block.index];
            InputStream stream(bytes ? ByteView(*bytes) : ByteView());
            block.unpack(stream);
        }
        CheckStores();
        S::strName = GetStoreName(S::strName());
        StreamUtil::ExecuteFinalDeserialize();
        PlayerData::GetInstance().SortOldBooks();
        S::SavedataVersion = SaveData::kVersion;  // from here on it has all that this version knows
        UpdateNicknames();
        FindCarriedOverRegulars();
    } catch (const std::exception&) {
        // Nothing of a damaged game stays.
        StreamUtil::ClearFinalDeserialize();
        OnInitGame();
        throw;
    }
}

}  // namespace game
