#pragma once

#include "game/data/BaseData.h"

namespace game {

/// Runs the season events. How the next one turns out is drawn ahead and saved, so that loading changes
/// nothing.
class SeasonEventManager {
  public:
    static SeasonEventManager& GetInstance();
    void Reset() {
        *this = {};
        Init();
    }
    bool Init();
    static int GetRandSuccessRate();
    void UpdateHour();
    void ExecuteScript(int seasonEventId);

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int randSuccessRate_ = -1;            // 0 to 99 in a game
    const Script* execScript_ = nullptr;  // that the last event chose

  private:
    SeasonEventManager() = default;
};

}  // namespace game
