#pragma once

#include "game/Prelude.h"

namespace game {

/// The targets for a year's sales, one after the other. The present one is kept in PlayerData.
class AnnualSalesManager {
  public:
    static AnnualSalesManager& GetInstance();
    bool Init() { return true; }
    void NewGame();
    void UpdateHour();
    void UpdateYear();

    void Ch_CompleteSales();
    void SetNextAnnualSalesId();
    void ExecuteScript(int id);
};

}  // namespace game
