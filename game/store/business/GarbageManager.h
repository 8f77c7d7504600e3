#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <array>

namespace tarvex {
class Graphics;
}  // namespace tarvex

namespace game {

class GameMap;
class Clerk;
class Customer;
class MapChip;

/// The litter and the presents on the floor of one store, and how clean that leaves it. They lie on its
/// chips.
class GarbageManager {
  public:
    /// What lies on a chip.
    struct GARBAGE_TYPE {
        static constexpr int NONE = 0, SMALL = 1, MEDIUM = 2, LARGE = 3, PRESENT = 4, RARE_PRESENT = 5,
                             MAX = 6;
    };
    enum class ADD_TYPE { GABAGE, PRESENT, RARE_PRESENT, MAX };
    enum class GARBAGE_FIND_TYPE { ALL, PRESENT, GARBAGE, MAX };
    struct GARBAGE_IDEA_TYPE {
        static constexpr int NORMAL = 0, BONUS = 1, MAX = 2;
    };
    static constexpr int SMALL_INDEX = 0, MEDIUM_INDEX = 1, LARGE_INDEX = 2, MAX_INDEX = 3;

    static constexpr bool IsGarbage(int type) noexcept {
        return type >= GARBAGE_TYPE::SMALL && type <= GARBAGE_TYPE::LARGE;
    }
    static constexpr bool IsPresent(int type) noexcept {
        return type == GARBAGE_TYPE::PRESENT || type == GARBAGE_TYPE::RARE_PRESENT;
    }

    explicit GarbageManager(GameMap& map) noexcept : parent_(&map) {}
    void Init();
    bool Update() { return false; }
    void UpdateHour();
    void UpdateYear();

    void RecalculateCleanliness();
    void RecordAverageCleanliness();
    int getMapCleanPercent() const;
    int GetAverageCleanliness() const;

    /// A customer has come in; now and then one drops something.
    void UpdateCustomerNum();
    int GetNextCustomerCnt() const;
    int GetGarbageType(ADD_TYPE addType) const;
    bool CreateGarbage();
    /// -1: one that fits the customer.
    bool CreatePresent(const Customer& human, int forcePresentId);

    /// These pay for what lies there, before it is removed. `finder` is null when the player has tapped it.
    void GetPresent(const MapChip& chip, const Clerk* finder, bool addEffect);
    void GetIdea(const MapChip& chip, bool addEffect, bool byTapClean);
    void RemoveGarbage(MapChip* chip);
    /// How long it has lain there.
    static int GetGarbageFrames(const MapChip& chip);
    void DrawGarbage(Graphics& g, const MapChip& chip) const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    GameMap* parent_;
    int maxGarbage_ = 0, garbageNum_ = 0;
    int maxCleanliness_ = 0, cleanliness_ = 0;
    int nextCustomerCnt_ = 0;                               // visits until the next may fall
    std::array<int, MAX_INDEX> availableGarbageTypeNum_{};  // how many of each size may still fall

  private:
    int AreaSize() const;
    /// Null when there is no free chip near it.
    MapChip* ChipToDropOn(const Customer& human) const;
};

}  // namespace game
