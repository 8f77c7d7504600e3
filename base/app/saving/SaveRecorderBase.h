#pragma once

#include "base/port/Core.h"

namespace tarvex {

/// The lock that keeps saving and updating apart. The form manager takes it for the update of each frame; its
/// forced release then runs the saves that were asked for meanwhile.
class SaveRecorderBase {
  public:
    SaveRecorderBase() { objectInstance_ = this; }
    SaveRecorderBase(const SaveRecorderBase&) = delete;
    SaveRecorderBase& operator=(const SaveRecorderBase&) = delete;
    virtual ~SaveRecorderBase() {
        if (objectInstance_ == this) objectInstance_ = nullptr;
    }

    /// The last one made, or null.
    static SaveRecorderBase* GetInstance() noexcept { return objectInstance_; }

    virtual void Lock() = 0;
    /// Forced: whatever its depth.
    virtual void Unlock(bool forced) = 0;
    /// The player quits: packs what was asked for and could not be saved yet.
    virtual void Finish() {}
    enum class AtEnd { NoGame, Saved, NotSaved };
    /// Before the program ends, or the player is asked whether it shall: saves what would be lost, if that
    /// can be done now. The player is told why it failed, or what else there is to know, unless the caller
    /// wants to do that.
    virtual AtEnd SaveForEnd(Text* /*message*/ = nullptr) { return AtEnd::NoGame; }
    /// A save is being written: the program may not end yet.
    virtual bool IsWriting() const { return false; }

  private:
    static inline SaveRecorderBase* objectInstance_ = nullptr;
};

}  // namespace tarvex
