// What the screens show of a clerk.
#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

class ClerkData;

struct ClerkRow {
    ClerkRow() = default;
    explicit ClerkRow(const ClerkData& clerk);

    bool HasGoodWeather() const { return goodWeather_ < 4; }
    bool IsTopLevel() const;
    /// The next that it would cost.
    Text GetPayName() const { return isInContract_ ? Text(u"給与") : Text(u"契約金"); }
    Text GetPay() const { return isInContract_ ? salary_ : contract_; }

    int id_ = -1;
    Text name_;        // as it is to be shown
    int shownLv_ = 1;  // the first is 1
    float expGauge_ = 0;
    int stamina_ = 0, will_ = 0, develop_ = 0;
    bool isInContract_ = false;
    Text salary_, contract_;  // for a season, and for being hired
    int goodWeather_ = 0;
    bool showTrophy_ = false;
};

/// Translated, unless the player has given it.
Text GetClerkName(const ClerkData& clerk);
/// In the uniform of that store, or with -1 in its own clothes. `tick` runs the body's sheet.
void DrawClerk(Graphics& g, int clerkId, int mapId, int sheet, int tick, int x, int y);

}  // namespace game
