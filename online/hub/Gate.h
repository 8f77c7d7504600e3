#pragma once

#include <atomic>
#include <utility>

namespace tarvex {

/// Lets one in at a time. A thread that is inside doesn't get in again, either.
class Gate {
  public:
    /// Whoever holds a true one is inside.
    class [[nodiscard]] Pass {
      public:
        explicit Pass(Gate* gate) noexcept : gate_(gate) {}
        Pass(Pass&& other) noexcept : gate_(std::exchange(other.gate_, nullptr)) {}
        Pass& operator=(Pass&& other) noexcept {
            std::swap(gate_, other.gate_);
            return *this;
        }
        ~Pass() { Leave(); }
        void Leave() noexcept {
            if (gate_) std::exchange(gate_, nullptr)->taken_ = false;
        }
        explicit operator bool() const noexcept { return gate_ != nullptr; }

      private:
        Gate* gate_;
    };

    Pass TryEnter() noexcept { return Pass(taken_.exchange(true) ? nullptr : this); }
    bool IsTaken() const noexcept { return taken_; }

  private:
    std::atomic<bool> taken_ = false;
};

}  // namespace tarvex
