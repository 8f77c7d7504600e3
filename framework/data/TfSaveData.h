#pragma once

#include "base/port/Core.h"
#include "framework/data/SaveDataBase.h"

namespace tarvex::framework {

/// The saved game.
class TfSaveData : public SaveDataBase {
  public:
    enum class States { None, NewGame, LoadGame, OK };
    static inline States State = States::None;

    static constexpr int SYSBIN_DATAPACK = 0, SYSBIN_TEXTTABLE = 1, SYSBIN_TARVEX_SERVICE = 2, SYSBIN_END = 3;

    explicit TfSaveData(const Property& values = {});

    /// The one that is played, or null.
    static TfSaveData* Current() noexcept;

    Text TimeZone() const { return timezone_; }
    /// Also the zone of the game's calendar; null means the device's.
    void SetTimeZone(const Text& id);

  protected:
    void OnInnerSerialize(OutputStream& stream) const override;
    void OnInnerDeserialize(InputStream& stream) override;

  private:
    XString timezone_;
};

}  // namespace tarvex::framework
