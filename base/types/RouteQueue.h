#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace tarvex {

/// The open cells of a search for routes, the cheapest first. Among equals one that comes in goes behind the
/// others, and one that got cheaper in the queue before them. Which route is found depends on it.
class RouteQueue {
  public:
    void Clear() noexcept {
        heap_.clear();
        isFirstTaken_ = false;
        first_ = last_ = 0;
    }
    /// The cell keeps its turn, which is 0 while it isn't in the queue.
    void Push(int cell, int cost, int& turn) {
        turn = turn != 0 ? --first_ : ++last_;
        const Entry entry{std::int64_t{cost} << 32 | Low(turn), cell};
        // What follows on the first one costs little more and so stays near the top.
        if (std::exchange(isFirstTaken_, false)) return SetFirst(entry);
        heap_.push_back(entry);
        std::push_heap(heap_.begin(), heap_.end());
    }
    /// The next cell, or -1 when there is none. turnOf(cell) gives what it keeps.
    template <class TurnOf>
    int Pop(TurnOf&& turnOf) {
        for (;;) {
            if (std::exchange(isFirstTaken_, false)) {
                const Entry last = heap_.back();
                heap_.pop_back();
                if (!heap_.empty()) SetFirst(last);
            }
            if (heap_.empty()) return -1;
            isFirstTaken_ = true;
            const Entry& entry = heap_.front();
            int& turn = turnOf(entry.cell);
            if (turn == 0 || Low(turn) != static_cast<std::uint32_t>(entry.key)) continue;  // it has moved
            turn = 0;
            return entry.cell;
        }
    }

  private:
    struct Entry {
        std::int64_t key;  // cost and turn
        int cell;
        // The heaps of std have the greatest in front.
        friend bool operator<(const Entry& a, const Entry& b) noexcept { return a.key > b.key; }
    };
    /// Turns in the order of unsigned numbers.
    static constexpr std::uint32_t Low(int turn) noexcept {
        return static_cast<std::uint32_t>(turn) ^ 0x8000'0000;
    }
    /// In place of the first one.
    void SetFirst(const Entry& entry) noexcept {
        std::size_t at = 0;
        for (std::size_t next = 1; next < heap_.size(); next = 2 * at + 1) {
            if (next + 1 < heap_.size()) next += heap_[next] < heap_[next + 1];
            if (!(entry < heap_[next])) break;
            heap_[at] = heap_[next];
            at = next;
        }
        heap_[at] = entry;
    }

    std::vector<Entry> heap_;
    bool isFirstTaken_ = false;  // it is still there
    int first_ = 0, last_ = 0;
};

}  // namespace tarvex
