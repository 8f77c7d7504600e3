#pragma once

#include "framework/data/TfSaveData.h"
#include "game/state/SavedValue.h"

namespace game {

/// What the form of a saved game has gained, in order: a record knows how far it goes. A program refuses what
/// is newer than itself, and reads by the version what is older. So each change that saves more adds a line
/// here.
enum class SaveVersion {
    FIRST = 1,
    TABLE_LENGTHS,  // all lists by the rows of a table have their count: needed once one has grown
    // To save another field, name it here, and put it where its neighbours are:
    // `if (io.Has(SaveVersion::…)) io(…);`
    END,
};

/// The record of one game. Its values are listed in SaveData.def and reached through `S`.
class SaveData : public TfSaveData {
  private:
    enum Place {
#define SAVED(kind, index, property, start) AT_##index,
#include "game/state/SaveData.def"
#undef SAVED
    };
    static constexpr saved::Kind kKinds[] = {
#define SAVED(kind, index, property, start) saved::kind,
#include "game/state/SaveData.def"
#undef SAVED
    };

  public:
#define SAVED(kind, index, property, start) static constexpr int index = saved::IndexOf(kKinds, AT_##index);
#include "game/state/SaveData.def"
#undef SAVED

    struct Event {
        enum : int { FIRSTGREETING = 1, QUESTION_MEAL = 2 };
    };
    struct States {
        enum : int { WEEKDAYS = 1, WORKING = 2, TRAVELING = 4 };
    };

    static constexpr int kVersion = static_cast<int>(SaveVersion::END) - 1;

    SaveData();

    // The flag words of the record in use. A check is for any of the bits.
    static bool CheckStates(int flag);
    static void OnStates(int flag);
    static void OffStates(int flag);
    static bool CheckEvent(int flag);
    static void OnEvent(int flag);
    static void OffEvent(int flag);

  protected:
    void OnStored(XProperty& stored) override;
    void OnValues() override;
};

}  // namespace game
