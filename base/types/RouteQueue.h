#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace tarvex {

/// The open cells of a search for routes, the cheapest first. Among equals one that comes in goes behind the
/// others, and one that got cheaper in the queue before them. Which route is found depends on it.
class RouteQueue {
  public:
    void Clear() noexcept {
        heap_.clear();
        first_ = last_ = 0;
    }
    /// The cell keeps its turn, which is 0 while it isn't in the queue.
    void Push(int cell, int cost, int& turn) {
        turn = turn != 0 ? --first_ : ++last_;
        heap_.push_back({Key(cost, turn), cell});
        std::push_heap(heap_.begin(), heap_.end());
    }
    /// The next cell, or -1 when there is none. turnOf(cell) gives what it keeps.
    template <class TurnOf>
    int Pop(TurnOf&& turnOf) {
        while (!heap_.empty()) {
            std::pop_heap(heap_.begin(), heap_.end());
            const Entry entry = heap_.back();
            heap_.pop_back();
            int& turn = turnOf(entry.cell);
            if (turn == 0 || static_cast<std::uint32_t>(entry.key) != Low(turn)) continue;  // out of date
            turn = 0;
            return entry.cell;
        }
        return -1;
    }

  private:
    static constexpr std::uint32_t Low(int turn) noexcept {
        return static_cast<std::uint32_t>(turn) ^ 0x8000'0000;
    }
    static constexpr std::int64_t Key(int cost, int turn) noexcept {
        return std::int64_t{cost} << 32 | Low(turn);
    }
    struct Entry {
        std::int64_t key;
        int cell;
        // The heaps of std have the greatest in front.
        friend bool operator<(const Entry& a, const Entry& b) noexcept { return a.key > b.key; }
    };

    std::vector<Entry> heap_;
    int first_ = 0, last_ = 0;
};

}  // namespace tarvex
