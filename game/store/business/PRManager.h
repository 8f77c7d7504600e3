#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/FlagSet.h"
#include "game/Prelude.h"

#include <array>

namespace game {

/// The chosen promotion and its four products, which gain levels for a monthly fee.
class PRManager {
  public:
    struct MONTH {
        static constexpr int CURRENT = 0, PREVIOUS = 1, MAX = 2;
    };
    static constexpr int ID_NONE = -1;
    enum Flag : int { FLAG_PR_MONTLY_PAID = 1 };
    static constexpr int kSlots = 4;

    static PRManager& GetInstance();
    void Reset() { *this = {}; }
    bool Init() { return true; }
    void NewGame();
    /// In the first week of a month.
    void UpdateWeek();
    void UpdateMonth();

    int GetSelectedPR(int monthType) const;
    void SetCurrentPR(int prId) noexcept { prId_[MONTH::CURRENT] = prId; }
    void SetPRProduct(int index, int productId);
    void RemovePRProduct(int index);
    bool Ch_canLevelUp(int index) const;
    /// Returns the levels gained.
    int PRLevelUp(int index);
    Text GetPRExpalin(int prId) const;
    int GetAvailablePrProductSlotNum() const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    std::array<int, MONTH::MAX> prId_{ID_NONE, ID_NONE};
    std::array<std::array<int, kSlots>, MONTH::MAX> productIds{{{-1, -1, -1, -1}, {-1, -1, -1, -1}}};
    int elapsedMonth_ = 0;  // since the promotion screen was closed
    FlagSet<Flag> flag_;

  private:
    PRManager() = default;
};

}  // namespace game
