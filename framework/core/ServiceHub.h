#pragma once

#include "base/app/OnlineServices.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/Progress.h"

#include <exception>
#include <functional>
#include <optional>

namespace tarvex {
struct TouchEvent;
}

namespace tarvex::framework {

/// The base of a wallet, for a game that sells coins.
class TfCoin {
  public:
    virtual ~TfCoin() = default;
};

/// What the framework asks of the online services beyond the application frame. They register themselves as
/// OnlineServices; without them the game is offline.
class ServiceHub : public OnlineServices {
  public:
    static ServiceHub& GetInstance();

    /// From its settings: initialised before the first form.
    virtual bool IsEnabled() const { return false; }
    virtual bool IsInit() const { return false; }
    /// Once; later calls do nothing. The state is what Write gave.
    virtual void Init(int /*appliVersion*/, const std::optional<Bytes>& /*state*/) {}

    /// The boot form starts it.
    virtual bool AutoConnect() const { return false; }
    virtual bool OfflineMode() const { return true; }
    /// On a worker; throws TarvexException.
    virtual void Start() {}
    virtual int GetStartProgress() const { return 100; }  // percent

    // Its state, kept with the system record, and that of the game, kept with the game
    virtual Bytes Write() { return {}; }
    virtual void NewGame() {}
    virtual Bytes WriteGame() { return {}; }
    virtual void LoadGame(const std::optional<Bytes>& /*state*/) {}

    // Support. On a worker; both throw when the service refuses, and raise the progress to 100.
    virtual void SpOut(Progress& /*progress*/, ByteView /*saves*/, const Text& /*name*/,
                       const Text& /*information*/, const std::exception_ptr& /*error*/) {
        throw port::NotSupportedException(u"offline");
    }
    /// Empty when there is nothing under that code.
    virtual Bytes SpIn(Progress& /*progress*/, const Text& /*code*/) {
        throw port::NotSupportedException(u"offline");
    }

    // What opened notifications brought
    virtual int GetValuesNum() const { return 0; }
    virtual Text GetValue(int /*index*/) const { return nullptr; }
    virtual void RemoveValue(int /*index*/) {}
    /// A gift that was pushed, unless there is nothing in it.
    virtual void AddPushGift(const Text& /*gift*/) {}
    /// Received and not yet shown.
    virtual int GetGiftsNum() const { return 0; }
    virtual void ShowGifts() {}

    // The choice of a language
    virtual void DrawLanguageButton(Graphics& /*g*/, float /*x*/, float /*y*/,
                                    const std::function<void()>& /*onChanged*/) {}
    /// True when the touch was the button's.
    virtual bool TouchLanguageButton(TouchEvent& /*e*/) { return false; }
    virtual void ShowLanguageForm() {}
};

}  // namespace tarvex::framework
