#pragma once

#include "base/port/Core.h"

#include <any>

namespace tarvex::framework {

/// What a game keeps for the whole run. The game derives its own class, which in its Construct makes the
/// game's managers and calls TarvexEngine::Start with the boot form.
class TfAppData {
  public:
    TfAppData() { instance_ = this; }
    TfAppData(const TfAppData&) = delete;
    TfAppData& operator=(const TfAppData&) = delete;
    virtual ~TfAppData();

    static TfAppData& GetInstance() { return Checked(instance_); }

    // Through the save manager, whose errors reach the caller.
    static void NewGame(int slot, const std::any& arguments = {});
    static void LoadGame(int slot);
    /// With waitForUpdated, after the present update.
    static void SaveGame(bool waitForUpdated = false);
    static void AutoSave();
    static void SaveSystem();

    /// 115 is 1.15
    virtual int GetAppliVersion() const { return 100; }

  private:
    static inline TfAppData* instance_ = nullptr;
};

}  // namespace tarvex::framework
