#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/types/XString.h"

#include <vector>

namespace tarvex {

/// Opens the group chat of the maker's members. A game that has one derives from this.
/// Nothing in this game uses it.
class LobiManager {
  public:
    static constexpr int TYPE_CHAT = 0, TYPE_RANKING = 1;

    virtual ~LobiManager() = default;
    /// Null unless the game has set it.
    static LobiManager* GetInstance() noexcept { return instance_; }

    /// In Japan, or everywhere.
    bool IsEnabled() const { return IsGlobal() || country_.Value() == u"JP"; }
    /// Saves everything first.
    void Open(int type, int number) const;
    Bytes WriteSendData(int type, int number) const;

  protected:
    LobiManager();
    virtual std::vector<std::vector<std::int64_t>> GetScoreList() const = 0;
    virtual bool IsGlobal() const = 0;

    static inline LobiManager* instance_ = nullptr;

  private:
    XString country_;
};

}  // namespace tarvex
