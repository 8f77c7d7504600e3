/*
 * Keeps a balance in memory and in the settings under one key. Init loads it, and AddBalance and
 * SubBalance both go through SetBalance, which limits, logs and saves it at once.
 */
#include "online/platform/Tapjoy.h"

#include "base/port/Log.h"
#include "host/Settings.h"

namespace tarvex {

Tapjoy::Tapjoy(Text key, Text offerwallName, Text movieName, bool log)
    : key_(std::move(key)),
      offerwallName_(std::move(offerwallName)),
      movieName_(std::move(movieName)),
      log_(log) {
    instance_ = this;
    const auto shown = [](const Text& name) { return name ? name : Text(u"null"); };
    Print(Concat(u"Create(", shown(offerwallName_), u",", shown(movieName_), u")    movieOnly_:",
                 !offerwallName_ && movieName_));
}

Tapjoy::~Tapjoy() {
    // An older object that dies after a newer one was made must not clear the newer one's entry.
    if (instance_ == this) instance_ = nullptr;
}

void Tapjoy::Init() {
    // Must run before the balance is changed: until then it counts from 0, and a change would be
    // saved over the stored value.
    if (std::exchange(initialize_, true)) return;
    Print(u"Init");
    balance_ = host::settings::GetInt(PREFS_KEY);
    Print(Concat(u"Init_balance:", balance_));
}

void Tapjoy::Quit() const {
    if (initialize_) Print(u"Quit");
}

bool Tapjoy::ShowOffers() {
    offerState_ = OfferState::Failed;
    return false;
}

void Tapjoy::AddBalance(int add) {
    // Widened before adding, so that 2147483647 + 1 is cut to the limit and does not overflow.
    SetBalance(u"AddBalance:", std::int64_t{balance_} + add);
}

void Tapjoy::SubBalance(int sub) {
    SetBalance(u"SubBalance:", std::int64_t{balance_} - sub);
}

void Tapjoy::SetBalance(const Text& caller, std::int64_t balance) {
    balance_ = static_cast<int>(std::clamp<std::int64_t>(balance, 0, INT32_MAX));
    Print(Concat(caller, balance_));
    host::settings::SetInt(PREFS_KEY, balance_);
    host::settings::Save();
}

void Tapjoy::Print(const Text& line) const {
    if (log_) Log::Info(u"[Tapjoy] " + line);
}

}  // namespace tarvex
