#pragma once

#include "base/port/Core.h"

namespace tarvex {

class ITapjoy {
  public:
    virtual ~ITapjoy() = default;
    virtual void CallBalance() = 0;
};

/// The player's free tickets. No offer wall is connected, so opening one fails. UI thread.
class Tapjoy : public ITapjoy {
  public:
    enum class OfferState { None, Start, Failed, Disp };
    static constexpr std::string_view PREFS_KEY = "_Tapjoy";

    Tapjoy(const Tapjoy&) = delete;
    Tapjoy& operator=(const Tapjoy&) = delete;
    ~Tapjoy() override;

    /// Null until the game has made its own.
    static Tapjoy* GetInstance() noexcept { return instance_; }

    /// Reads the stored balance, once.
    void Init();
    void Quit() const;
    void CallBalance() override { Print(u"CallBalance"); }

    bool ShowOffers();
    bool ShowMovie() { return ShowOffers(); }
    OfferState GetOfferState() const noexcept { return offerState_; }

    int GetBalance() const noexcept { return balance_; }
    void AddBalance(int add);
    /// Down to 0.
    void SubBalance(int sub);

  protected:
    /// Either name of a placement may be null.
    Tapjoy(Text key, Text offerwallName, Text movieName, bool log);

  private:
    void Print(const Text& line) const;
    void SetBalance(const Text& caller, std::int64_t balance);

    static inline Tapjoy* instance_ = nullptr;
    Text key_, offerwallName_, movieName_;
    bool log_, initialize_ = false;
    int balance_ = 0;
    OfferState offerState_ = OfferState::None;
};

}  // namespace tarvex
