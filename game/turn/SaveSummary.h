#pragma once

#include "game/Prelude.h"

#include <cstdint>
#include <optional>
#include <tuple>

namespace game {

class SaveData;

/// What the list of saves shows of one. Files 0 and 1 are the two slots' saves by hand, 2 and 3 their
/// automatic ones.
struct SaveSummary {
    static constexpr int kSlots = 2;

    SaveSummary() = default;
    explicit SaveSummary(SaveData& data);
    /// None when there is nothing to continue. The saves decide about that, and tell it themselves; for one
    /// that can't be read there is what the system's record knows.
    static std::optional<SaveSummary> Read(int file);
    /// Of the save that was set aside from this file; none that can't be loaded.
    static std::optional<SaveSummary> ReadKept(int file);
    /// Into the system's record, which is still to be saved.
    void Note(int file) const;

    /// Not when the save can't be read and the system's record doesn't know it.
    bool IsKnown() const noexcept { return date >= 0; }
    bool WasRead() const noexcept { return frame >= 0; }
    /// "Year 3 Summer 14:00"
    Text GetDay() const;
    /// Further on in the same game, or of a later one in that slot. Whoever goes on from an older save than
    /// he could begins a later one, too.
    bool IsNewerThan(const SaveSummary& other) const {
        const auto order = [](const SaveSummary& s) { return std::tuple(s.game, s.lap, s.date, s.frame); };
        return order(*this) > order(other);
    }

    int date = -1;  // year * 10000 + season * 100 + hour
    // Only if the save was read
    int frame = -1;  // of that hour
    int game = 0, lap = 0;
    std::int64_t money = 0;
    Text storeName = u"";
};

}  // namespace game
