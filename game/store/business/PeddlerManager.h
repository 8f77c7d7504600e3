#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/FlagSet.h"
#include "game/Prelude.h"

#include <vector>

namespace game {

/// When the peddler comes and what he brings. His counters live in PlayerData, his offers in the records.
class PeddlerManager {
  public:
    static constexpr int UNBUYABLE = -1, NOT_REAPPEAR = -1;
    enum Flag : int { FLAG_MOP_BOUGHT = 1, FLAG_POLISHER_BOUGHT = 2 };
    enum class TYPE { ITEM, CHIPMODEL };
    enum class PaymentMode { Money, Point };

    /// One of the goods that he offers.
    struct PeddlerItem {
        TYPE type_;
        int id_, price_;
        bool isNew_;

        std::int64_t CalcPrice(PaymentMode mode) const;
        bool CanPay(PaymentMode mode) const;
    };

    static PeddlerManager& GetInstance();
    void Reset() noexcept { flag_ = {}; }
    void NewGame();
    void UpdateHour();

    bool IsPeddlerComingSoon() const;
    void Ch_PeddlerCome();
    void UpdateReappear();
    void InitPeddlerChipModel();
    void InitPeddlerItem();
    /// True when something has been added to the offer.
    bool Ch_NewPeddlerChipModel();
    bool Ch_NewPeddlerItem();
    void SetFlgPeddler(TYPE type, int id);
    /// Tools before chip models, and of each the new ones last.
    static std::vector<PeddlerItem> GetOffer();
    /// Takes the price and the offer. A tool is handed over; a chip model comes with its notice.
    void Sell(const PeddlerItem& item, PaymentMode mode);
    void AddPeddlerItemMaxStock(int itemId, int amount);
    /// After each purchase; once it is true he comes no more.
    bool Ch_buyAllItem();

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    FlagSet<Flag> flag_;

  private:
    PeddlerManager() = default;
    /// They return how many.
    int OfferChipModels(bool waitForReturn);
    int OfferItems(bool waitForReturn);
};

}  // namespace game
