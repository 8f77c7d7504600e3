#pragma once

#include "base/port/Bytes.h"
#include "online/hub/NotifyManager.h"

namespace tarvex {

/// A part of the service's client with records of its own in the state and in each game.
class ITarvexServiceData {
  public:
    virtual ~ITarvexServiceData() = default;
    /// Names its records.
    virtual Text TAG() const = 0;
    virtual void Init() {}
    virtual void Finish() {}
    virtual void LoadSystem(ByteView /*data*/) {}
    virtual Bytes WriteSystem() { return {}; }
    virtual void NewGame(int /*take*/) {}
    virtual void LoadGame(ByteView /*data*/) {}
    virtual Bytes WriteGame() { return {}; }
};

class TfNotify : public NotifyManager, public ITarvexServiceData {
  public:
    Text TAG() const override { return u"NOTIFY"; }
    void Init() override { notifyBonus_.clear(); }
    void NewGame(int /*take*/) override { notifyBonus_.clear(); }
    void LoadGame(ByteView data) override;
    Bytes WriteGame() override;

    static void AddPushGift(const Text& data);

    std::vector<Text> notifyBonus_;
};

}  // namespace tarvex
