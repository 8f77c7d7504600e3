// What a game consists of: how it is cleared, packed and read.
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
#include "game/store/Finds.h"
#include "game/store/StoreFigures.h"
#include "game/store/Topics.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PatternManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SeasonRankingManager.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/turn/OldBooks.h"
#include "game/turn/PlayerStart.h"
#include "game/turn/SaveManager.h"
#include "game/turn/SecondGameManager.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

/// Without a block, it isn't saved.
constexpr int kUnsaved = -1;

/// A part of a game: how the last game's is cleared, and its block of a save.
struct Part {
    int block;
    void (*reset)() = nullptr;
    void (*pack)(OutputStream& stream) = nullptr;
    void (*unpack)(InputStream& stream) = nullptr;
    SaveVersion since = SaveVersion::FIRST;
};

/// What a game changes in the rows of a table. Data::InitAllData clears all of them.
template <class Record>
constexpr Part Rows(int block) {
    return {block, nullptr,
            [](OutputStream& stream) { SaveManager::SerializeData(stream, TableView<Record>()); },
            [](InputStream& stream) { SaveManager::DeserializeData(stream, TableView<Record>()); }};
}

template <class Manager>
constexpr Part Of(int block = kUnsaved) {
    Part part{block, [] { Manager::GetInstance().Reset(); }};
    if constexpr (requires(Manager & manager, InputStream & stream) { manager.Deserialize(stream); }) {
        part.pack = [](OutputStream& stream) { Manager::GetInstance().Serialize(stream); };
        part.unpack = [](InputStream& stream) { Manager::GetInstance().Deserialize(stream); };
    }
    return part;
}

void ResetDelayEvents() {
    AppData::GetInstance().delayEvents_.clear();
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

void ResetInfoBars() {
    if (MainScreen* main = MainScreen::Current()) main->ClearInfoBars();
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

/// All that a game consists of, beside the values of S. The blocks are read in this order; those that aren't
/// listed are empty. The maps are cleared before anything else.
constexpr Part kParts[] = {
    {SaveData::SAVEB_DELAY_EVENTS, ResetDelayEvents, PackDelayEvents, UnpackDelayEvents},
    {SaveData::SAVEB_WORLD, nullptr, PackWorld, UnpackWorld},
    Of<PlayerData>(SaveData::SAVEB_PLAYERDATA),
    {SaveData::SAVEB_MAPMANAGER, nullptr, Of<MapManager>().pack, Of<MapManager>().unpack},
    {SaveData::SAVEB_RECORD, nullptr, PackRecords, UnpackRecords},
    Rows<CustomerData>(SaveData::SAVEB_CUSTOMERDATA),
    Rows<ClerkData>(SaveData::SAVEB_CLERKDATA),
    {SaveData::SAVEB_INFOBARCONTROLLER, ResetInfoBars, PackInfoBars, UnpackInfoBars},
    Rows<TutorialData>(SaveData::SAVEB_TUTORIALDATA),
    Rows<EventData>(SaveData::SAVEB_EVENTDATA),
    Of<MiddleWindowManager>(SaveData::SAVEB_MIDDLEWINDOW_MANAGER),
    Rows<ProductData>(SaveData::SAVEB_PRODUCTDATA),
    Of<SpRackManager>(SaveData::SAVEB_SPRACKMANAGER),
    Rows<AchievementData>(SaveData::SAVEB_ACHIEVEMENTDATA),
    Rows<AllianceData>(SaveData::SAVEB_ALLIANCEDATA),
    Of<RivalManager>(SaveData::SAVEB_RIVALMANAGER),
    Rows<ResidenceData>(SaveData::SAVEB_RESIDENCEDATA),
    Rows<SpecialRewardData>(SaveData::SAVEB_SPECIALREWARD),
    Rows<CompeData>(SaveData::SAVEB_COMPETITIONDATA),
    Rows<ItemData>(SaveData::SAVEB_ITEMDATA),
    Rows<PeddlerData>(SaveData::SAVEB_PEDDLERDATA),
    Of<PeddlerManager>(SaveData::SAVEB_PEDDLER_MANAGER),
    Rows<TypeData>(SaveData::SAVEB_TYPEDATA),
    Of<SeasonEventManager>(SaveData::SAVEB_SEASONEVENT_MANAGER),
    Rows<AnnualSalesData>(SaveData::SAVEB_ANNUALSALESDATA),
    Rows<RivalClerkData>(SaveData::SAVEB_RIVALCLERKDATA),
    Of<CustomerGroupManager>(SaveData::SAVEB_CUSTOMERGROUP_MANAGER),
    Rows<RegularRewardData>(SaveData::SAVEB_REGULARREWARDDATA),
    Rows<AreaData>(SaveData::SAVEB_AREADATA),
    Of<PRManager>(SaveData::SAVEB_PR_MANAGER),
    Of<DemandManager>(SaveData::SAVEB_DEMAND_MANAGER),
    Rows<SlotData>(SaveData::SAVEB_SLOT_DATA),
    Rows<PromoteData>(SaveData::SAVEB_PROMOTEDATA),
    Of<SeasonRankingManager>(),
    Of<PatternManager>(),
    Of<AchievementManager>(),
    Of<RegularRewardManager>(),
    Of<SecondGameManager>(),
    Of<TutorialManager>(),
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
        {u"store", S::CurrentMapId(), 0, CountStores() - 1},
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
    RequireInSave(mapId <= CountStores(), u"number of maps");
    RequireInSave(PlayerData::GetInstance().GetAreaId(S::CurrentMapId) != -1, u"store");
}

/// Older versions took hours to build some.
void FinishBuildings() {
    const MapManager& maps = MapManager::GetInstance();
    StoreFigures::UpdateMapShelfTotalCharm(-1);  // which no save has, and by which a store is talked about
    maps.ForBuildings(-1, [&](Building& building) {
        if (!building.IsConstructing()) return;
        building.CompleteWorking();
        maps.TakeIntoUse(building);
    });
}

/// As a new game has them. The save may be older than the towns.
void OpenNewTowns() {
    const MapManager& maps = MapManager::GetInstance();
    PlayerData& player = PlayerData::GetInstance();
    for (int mapId = static_cast<int>(maps.maps_().size()); mapId < CountStores(); mapId++) {
        maps.AddMap();
        PlayerStart::InitStore(mapId);
        player.regi_equip_process[mapId] = player.regi_equip_process[0];  // all have the same
        MapManager::InitBuildingParameter(mapId);
        Topics::InitMapTopic(mapId);
        RivalManager::GetInstance().Init(mapId);
        for (CustomerData& customer : Data::customerData)  // as to stores where they haven't been this month
            customer.monthly_canComeLeft_[mapId] = std::ranges::max(customer.monthly_canComeLeft_);
    }
}

/// The tables may have grown since.
void FindNewRows() {
    PlayerStart::FindInitialRows();
    // The peddler has stopped coming to those who had bought all that he sold.
    PlayerData::GetInstance().flg_game.Clear(PlayerData::GAME_ALL_PEDDLER_ITEM_BOUGHT);
    PeddlerManager::GetInstance().Ch_buyAllItem();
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

void SaveManager::OnInitGame() {
    // The last game's people go first: they may touch the rest as they leave.
    MapManager::GetInstance().Reset();
    Data::InitAllData();
    for (const Part& part : kParts) {
        if (part.reset) part.reset();
    }
}

Bytes SaveManager::OnPack(int index) {
    const Part* part = std::ranges::find(kParts, index, &Part::block);
    if (part == std::end(kParts)) return {};
    // A game is packed each hour: one that grows little finds room for all of it at once.
    static std::array<int, std::size(kParts)> rooms{};
    int& room = rooms[static_cast<std::size_t>(part - kParts)];
    ByteArrayOutputStream stream(room);
    part->pack(stream);
    constexpr int kStep = 1 << 16;
    if (stream.Size() > room) room = (static_cast<int>(stream.Size()) / kStep + 1) * kStep;
    return std::move(stream).ToByteArray();
}

void SaveManager::OnLoadGame() {
    try {
        CheckSavedNumbers();
        for (const Part& part : kParts) {
            if (part.block == kUnsaved || !FieldReader::Has(part.since)) continue;
            const std::optional<Bytes>& bytes = S::bins()[part.block];
            InputStream stream(bytes ? ByteView(*bytes) : ByteView());
            part.unpack(stream);
        }
        CheckStores();
        S::strName = GetStoreName(S::strName());
        StreamUtil::ExecuteFinalDeserialize();
        FinishBuildings();
        FindNewRows();
        OpenNewTowns();
        SortOldBooks();
        S::SavedataVersion = GetVersion();  // from here on it has all that this version knows
        UpdateNicknames();
        FindCarriedOverRegulars();
        begun_ = SaveSummary(Checked(S::Current()));
        hasNewerSave_ = FindNewer(Slot, begun_).has_value();
        visit_.Begin(hasNewerSave_);
    } catch (const std::exception&) {
        // Nothing of a damaged game stays.
        StreamUtil::ClearFinalDeserialize();
        OnInitGame();
        throw;
    }
}

}  // namespace game
