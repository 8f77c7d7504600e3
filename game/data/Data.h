#pragma once

#include "game/data/AchievementData.h"
#include "game/data/AllianceData.h"
#include "game/data/AreaData.h"
#include "game/data/BusinessTables.h"
#include "game/data/ChipModel.h"
#include "game/data/ClerkData.h"
#include "game/data/CustomerData.h"
#include "game/data/Define.h"
#include "game/data/EventData.h"
#include "game/data/GoodsTables.h"
#include "game/data/ItemData.h"
#include "game/data/PeopleTables.h"
#include "game/data/ProductData.h"
#include "game/data/ProgressTables.h"
#include "game/data/SoundDefine.h"
#include "game/data/StoreTables.h"
#include "game/data/TextTables.h"

namespace tarvex {
class JarInflater;
}

/// Every table but that of the chip models: its class and its name in Data.
#define GAME_TABLES(X)                                  \
    X(AchievementData, achievementData)                 \
    X(AllianceData, allianceData)                       \
    X(AllianceNegotiationData, allianceNegotiationData) \
    X(AnnualSalesData, annualSalesData)                 \
    X(AreaData, areaData)                               \
    X(ClerkData, clerkData)                             \
    X(ClerkTaskData, clerkTaskData)                     \
    X(ClerkTypeData, clerkTypeData)                     \
    X(ClerkUniformData, clerkUniformData)               \
    X(CommentData, commentData)                         \
    X(CompeData, compeData)                             \
    X(CompeRewardData, compeRewardData)                 \
    X(CustomerData, customerData)                       \
    X(CustomerGroupData, customerGroupData)             \
    X(DemandData, demandData)                           \
    X(DreamData, dreamData)                             \
    X(EventData, eventData)                             \
    X(EventCustomerData, eventCustomerData)             \
    X(EventMsgData, eventMsgData)                       \
    X(FukidashiData, fukidashiData)                     \
    X(FukidashiSetData, fukidashiSetData)               \
    X(ItemData, itemData)                               \
    X(JobData, jobData)                                 \
    X(LayoutData, layoutData)                           \
    X(LogData, logData)                                 \
    X(ManualData, manualData)                           \
    X(MenuData, menuData)                               \
    X(MotionData, motionData)                           \
    X(NewsData, newsData)                               \
    X(OpponentData, opponentData)                       \
    X(PatternData, patternData)                         \
    X(PeddlerData, peddlerData)                         \
    X(PopupData, popupData)                             \
    X(PresentData, presentData)                         \
    X(ProductData, productData)                         \
    X(PromoteData, promoteData)                         \
    X(RankingData, rankingData)                         \
    X(RecruitCompanyData, recruitCompanyData)           \
    X(RegiEquipmentData, regiEquipmentData)             \
    X(RegularRewardData, regularRewardData)             \
    X(ResidenceData, residenceData)                     \
    X(RivalData, rivalData)                             \
    X(RivalClerkData, rivalClerkData)                   \
    X(SeasonEventData, seasonEventData)                 \
    X(SeasonRankingData, seasonRankingData)             \
    X(SecondGameBonusData, secondGameBonusData)         \
    X(ShelfGradeData, shelfGradeData)                   \
    X(ShelfTypeData, shelfTypeData)                     \
    X(SlotData, slotData)                               \
    X(SpRackData, spRackData)                           \
    X(SpecialRewardData, specialRewardData)             \
    X(SubFormData, subFormData)                         \
    X(SubTypeData, subTypeData)                         \
    X(TalkData, talkData)                               \
    X(TutorialData, tutorialData)                       \
    X(TypeData, typeData)                               \
    X(UmbrellaData, umbrellaData)

namespace game {

[[noreturn]] void ThrowMissingRow(const tarvex::framework::DataTable& table, int id);

/// The records of a table by id. A range-for meets those that exist, in the order of their ids.
template <class T>
class TableView {
  public:
    class Iterator {
      public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = T*;
        using reference = T&;
        using Slot = const Ref<tarvex::framework::BaseData>*;

        Iterator() = default;
        Iterator(Slot slot, Slot end) : slot_(slot), end_(end) { Skip(); }
        T& operator*() const noexcept { return static_cast<T&>(*slot_->Get()); }
        T* operator->() const noexcept { return &**this; }
        Iterator& operator++() noexcept {
            ++slot_;
            Skip();
            return *this;
        }
        Iterator operator++(int) noexcept {
            const Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const noexcept { return slot_ == other.slot_; }

      private:
        void Skip() noexcept {
            while (slot_ != end_ && !*slot_)
                ++slot_;
        }
        Slot slot_ = nullptr, end_ = nullptr;
    };

    /// Throws IndexOutOfRangeException where Find gives null.
    T& operator[](int id) const {
        T* record = Find(id);
        if (!record) ThrowMissingRow(TableOf<T>(), id);
        return *record;
    }
    /// Null for -1, a hole or an id past the end.
    T* Find(int id) const { return static_cast<T*>(TableOf<T>().Find(id)); }
    /// For an id from a save: -1 unless it names a row.
    int IdOrNone(int id) const { return Find(id) ? id : -1; }
    /// With the holes.
    int Size() const { return static_cast<int>(TableOf<T>().Records().size()); }

    Iterator begin() const { return {TableOf<T>().Records().data(), End()}; }
    Iterator end() const { return {End(), End()}; }

  private:
    typename Iterator::Slot End() const { return TableOf<T>().Records().data() + Size(); }
};

/// The game's tables, read from content/tables.
struct Data {
#define X(Record, name) static constexpr TableView<Record> name{};
    GAME_TABLES(X)
#undef X
    /// The framework's table, seen like the others. Load doesn't read it and InitAllData doesn't reset it.
    static constexpr TableView<ChipModel> chipModel{};

    /// At start-up: makes the chip models known to the framework.
    static void Regist();
    /// `count` rises by one for each table. Throws for a file that is missing or wrong.
    static void Load(const tarvex::JarInflater& archive, int& count);
    /// The chip models and all the others, in the state of a new game.
    static void LoadAll(const tarvex::JarInflater& archive);
    /// Before each new game and each load.
    static void InitAllData();
    /// Those that Load reads.
    static std::span<tarvex::framework::DataTable* const> Tables();
};

}  // namespace game
