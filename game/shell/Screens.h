// How the simulation opens screens without knowing them: it names one by a struct of its arguments, and the
// screen's folder registers what makes it.
#pragma once

#include "game/Prelude.h"

#include <functional>
#include <map>
#include <vector>

namespace tarvex::framework {
class TfFormBase;
}

namespace game {
class Building;
class ChipModel;
class Clerk;
class Customer;
class ItemData;
class MapChip;
class ShelfEdit;
}  // namespace game

namespace game::screens {

// Those that the player asks for answer his hand at once. The others open by themselves, perhaps just as he
// presses something else (FormBase::opensByItself_).

// --- The screens, by the alphabet. SubFormTalkSub is `Talk`, and takes these arguments. --------------------

struct Alliance {
    static constexpr Text NAME = u"Alliance";
    static constexpr bool IS_ASKED_FOR = true;
    int allianceId;
    int tutorialId = -1;
};

struct AnnualPoints {
    static constexpr Text NAME = u"AnnualPoints";
};

struct AnnualSales {
    static constexpr Text NAME = u"AnnualSales";
    int annualSalesId;
};

struct AreaGoal {
    static constexpr Text NAME = u"AreaGoal";
    bool isYearEnd = false;
    bool isLastYears = false;  // the sales that it tells, as at a year's end
};

struct Build {
    static constexpr Text NAME = u"Build";
    static constexpr bool IS_ASKED_FOR = true;
    int modelId = -1;  // to be selected
    int tutorialId = -1;
};

struct BuildRegi2 {
    static constexpr Text NAME = u"BuildRegi2";
    static constexpr bool IS_ASKED_FOR = true;
    Building* building;
    int tutorialId = -1;
};

struct ChipInfo2 {
    static constexpr Text NAME = u"ChipInfo2";
    static constexpr bool IS_ASKED_FOR = true;
    MapChip* chip = nullptr;
    ChipModel* model = nullptr;  // of one that is not built yet
};

struct ChipInfoOutside {
    static constexpr Text NAME = u"ChipInfoOutside";
    static constexpr bool IS_ASKED_FOR = true;
    MapChip* chip = nullptr;
    ChipModel* model = nullptr;
};

struct ChipProductSetting {
    static constexpr Text NAME = u"ChipProductSetting";
    static constexpr bool IS_ASKED_FOR = true;
    MapChip* mapChip;
    int equipId = -1, tutorialId = -1;
    int listIndex = -1;  // in shelf_l, which the player may page through
    std::vector<Building*> shelf_l = {};
};

struct ChipSelectProduct {
    static constexpr Text NAME = u"ChipSelectProduct";
    MapChip* mapChip;
    int slot = 0, equipId = -1, tutorialId = -1;
};

struct CleanUp {
    static constexpr Text NAME = u"CleanUp";
    int itemId;  // of the peddler's goods
};

struct ClerkCard {
    static constexpr Text NAME = u"ClerkCard";
    static constexpr bool IS_ASKED_FOR = true;
    Ref<Clerk> human;
    std::vector<int> clerkIds = {};  // without a person: those to page through
    int index = 0;
};

struct ClerkHire {
    static constexpr Text NAME = u"ClerkHire";
    int clerkId;  // its result is 0 when the fee was paid
};

struct ClerkList {
    static constexpr Text NAME = u"ClerkList";
    int shift = -1;
    bool showTutorial = false;
};

struct ClerkMission {
    static constexpr Text NAME = u"ClerkMission";
    static constexpr bool IS_ASKED_FOR = true;
    bool debug = false;
};

struct CompetitionGetReward {
    static constexpr Text NAME = u"CompetitionGetReward";
    bool isWinner;
    int competitionId, rewardId;
    int rewardType;  // of CompeRewardData
};

struct CompetitionList {
    static constexpr Text NAME = u"CompetitionList";
    int competitionId;
};

struct CustomerCard {
    static constexpr Text NAME = u"CustomerCard";
    static constexpr bool IS_ASKED_FOR = true;
    Ref<Customer> human;
};

struct CustomerDream {
    static constexpr Text NAME = u"CustomerDream";
    int customerId;
};

struct CustomerDreamList {
    static constexpr Text NAME = u"CustomerDreamList";
    static constexpr bool IS_ASKED_FOR = true;
    int customerId;
};

struct CustomerInfo {
    static constexpr Text NAME = u"CustomerInfo";
    int sortType = -1;
    std::vector<int> priorItemIds = {};  // the samples that are offered first
};

struct CustomerSetRegular {
    static constexpr Text NAME = u"CustomerSetRegular";
    static constexpr bool IS_ASKED_FOR = true;
};

struct CustomerVisit {
    static constexpr Text NAME = u"CustomerVisit";
    int customerId;
};

struct Debug {
    static constexpr Text NAME = u"Debug";
    static constexpr bool IS_ASKED_FOR = true;
};

struct Dev {
    static constexpr Text NAME = u"Dev";
    int typeId;
};

struct DevGetProduct {
    static constexpr Text NAME = u"DevGetProduct";
    int typeId;
};

/// A row of the event messages with a number, and one with a text.
struct Event {
    static constexpr Text NAME = u"Event";
    int id;
    std::int64_t amount = 0;  // paid when it closes
    bool isAchivement = false;
};

struct EventText {
    static constexpr Text NAME = u"EventText";
    int id;
    Text args = nullptr;
};

struct FirstVisit {
    static constexpr Text NAME = u"FirstVisit";
    int customerId;
};

struct GameMenu {
    static constexpr Text NAME = u"GameMenu";
    static constexpr bool IS_ASKED_FOR = true;
    int tutorialId = -1;
};

struct GetItem {
    static constexpr Text NAME = u"GetItem";
    int itemId, rewardNum;
};

struct GetProduct {
    static constexpr Text NAME = u"GetProduct";
    int productId;
};

struct GetReward {
    static constexpr Text NAME = u"GetReward";
    int equipmentId;
};

struct GetTreasure {
    static constexpr Text NAME = u"GetTreasure";
    std::vector<ItemData*> items;
};

struct Instock {
    static constexpr Text NAME = u"Instock";
    static constexpr bool IS_ASKED_FOR = true;
    Building* building;
};

struct LevelUp {
    static constexpr Text NAME = u"LevelUp";
    bool isAllMap = false, fromMiniGame = false;
};

struct MarzelItem {
    static constexpr Text NAME = u"MarzelItem";
};

struct MiniGame {
    static constexpr Text NAME = u"MiniGame";
    static constexpr bool IS_ASKED_FOR = true;
    int customerId;  // for whom MiniGameRules::CanPlay holds
};

struct NewAlliance {
    static constexpr Text NAME = u"NewAlliance";
    int allianceId;
};

struct NewAreaClerk {
    static constexpr Text NAME = u"NewAreaClerk";
    int mapId;
};

struct NewChipModel {
    static constexpr Text NAME = u"NewChipModel";
    int chipModelId, addValue;
};

struct NewClerk {
    static constexpr Text NAME = u"NewClerk";
    int mapId, clerkId;
};

struct NewCompetition {
    static constexpr Text NAME = u"NewCompetition";
    int competitionId;
};

struct NewProduct {
    static constexpr Text NAME = u"NewProduct";
    int productId;
};

struct News {
    static constexpr Text NAME = u"News";
    int newsId;
    Text arg = nullptr;
};

/// Its result is 1000 and the index of the shelf that was shown last.
struct Purchase {
    static constexpr Text NAME = u"Purchase";
    static constexpr bool IS_ASKED_FOR = true;
    int listIndex;
    std::vector<Building*> shelf_l;
};

struct PurchaseSelect {
    static constexpr Text NAME = u"PurchaseSelect";
    static constexpr bool IS_ASKED_FOR = true;
};

struct RankUp {
    static constexpr Text NAME = u"RankUp";
};

struct RegularUp {
    static constexpr Text NAME = u"RegularUp";
    int customerId;
};

struct RivalWithdraw {
    static constexpr Text NAME = u"RivalWithdraw";
};

struct Rivalbattle {
    static constexpr Text NAME = u"Rivalbattle";
};

struct SalesRanking {
    static constexpr Text NAME = u"SalesRanking";
};

struct SalesReport {
    static constexpr Text NAME = u"SalesReport";
    std::vector<int> areaIds, shares;  // it pays them when it closes
};

struct Satisfaction {
    static constexpr Text NAME = u"Satisfaction";
};

struct SeasonRanking {
    static constexpr Text NAME = u"SeasonRanking";
};

struct ShelfList {
    static constexpr Text NAME = u"ShelfList";
    bool showAllMap = false;
    std::optional<std::vector<Building*>> shelfList = {};
    int currentIndex = -1;
};

struct ShelfTemplate {
    static constexpr Text NAME = u"ShelfTemplate";
    static constexpr bool IS_ASKED_FOR = true;
    const ShelfEdit* edit;
};

struct Slot {
    static constexpr Text NAME = u"Slot";
    static constexpr bool IS_ASKED_FOR = true;
    MapChip* mapChip;
};

struct SpRackList {
    static constexpr Text NAME = u"SpRackList";
};

struct SpReward {
    static constexpr Text NAME = u"SpReward";
    int productId;
};

struct StoreLocation {
    static constexpr Text NAME = u"StoreLocation";
    bool canChangeArea = false;
};

struct Talk {
    static constexpr Text NAME = u"Talk";
    int talkId = -1;                   // -1: it says `texts`
    Text args = nullptr;               // between TABs
    int charaType = -1, charaId = -1;  // -1: the row's own
    int mapId = -1;
    std::vector<Text> texts = {};
    int jingleId = -1;  // -1: the row's own
};

struct TownNewCustomer {
    static constexpr Text NAME = u"TownNewCustomer";
    std::vector<int> customerIds;
};

struct UseItemConfirm {
    static constexpr Text NAME = u"UseItemConfirm";
    static constexpr bool IS_ASKED_FOR = true;
    std::vector<Building*> shelves;
    int index = 0;
};

// --- Making and opening them -------------------------------------------------------------------------------

/// Set by the screen's folder, or by a test that wants to know what is opened.
template <class Screen>
inline std::function<Ref<TfFormBase>(const Screen&)> factory;

/// The screens that scripts open, without arguments, by the name in their row of the screen table: "Ending".
inline std::map<Text, std::function<Ref<TfFormBase>()>> byName;

/// Logs that nothing makes this screen, and gives null.
Ref<TfFormBase> Missing(const Text& name);

/// The screen, not yet pushed; null when none is registered.
template <class Screen>
Ref<TfFormBase> Create(const Screen& arguments) {
    return factory<Screen> ? factory<Screen>(arguments) : Missing(Screen::NAME);
}

/// The same for one that needs no arguments.
Ref<TfFormBase> CreateByName(const Text& name);

/// Pushes it from the main screen and returns it. Nothing happens without a form or a main screen.
Ref<TfFormBase> Push(Ref<TfFormBase> form, bool isAskedFor = false);

template <class Screen>
constexpr bool IsAskedFor() {
    return requires {
        Screen::IS_ASKED_FOR;
    };
}

/// `screens::Open(screens::AreaGoal{false})`
template <class Screen>
Ref<TfFormBase> Open(const Screen& arguments) {
    return Push(Create(arguments), IsAskedFor<Screen>());
}

/// The same above whichever screen is the current one.
Ref<TfFormBase> PushOnTop(Ref<TfFormBase> form, bool isAskedFor = false);
template <class Screen>
Ref<TfFormBase> OpenOnTop(const Screen& arguments) {
    return PushOnTop(Create(arguments), IsAskedFor<Screen>());
}

/// Above all others, whichever is the current one.
Ref<TfFormBase> PushAboveAll(Ref<TfFormBase> form);

}  // namespace game::screens
