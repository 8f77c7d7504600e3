#pragma once

#include "framework/data/DataTable.h"
#include "game/Prelude.h"
#include "game/data/SaveStream.h"

#include <array>
#include <cstdint>
#include <tuple>
#include <vector>

namespace game {

using tarvex::framework::DataClass;

/// Made in Data.cpp only, which spares every other file the making of all record classes.
template <class T>
tarvex::framework::DataTable& TableOf();

/// A value for each row of a table, by its id. It begins as long as the table is and stays so when it is
/// read: the table may have grown since the save.
template <class Row, class T>
class PerRow : public std::vector<T> {
  public:
    static constexpr bool kKeepsLength = true;

    PerRow() : std::vector<T>(TableOf<Row>().Records().size()) {}
    void fill(const T& value) { this->assign(this->size(), value); }
};

/// Lines of an opcode and its numbers (game/events/ScriptEvent.h). A waiting script is known by its address:
/// pass scripts by reference.
using Script = std::vector<std::vector<int>>;

/// The state of a record that a game doesn't change.
struct NoState {
    static std::tuple<> Saved(auto& /*s*/) { return {}; }
};

/// The bits of a record that change in a game, beside the `flag_` of its table.
struct Flag2State {
    int flag2_ = 0;

    /// Whether any of the bits is set.
    bool Check2(int bits) const noexcept { return (flag2_ & bits) != 0; }
    void SetFlag2(int bits, bool on = true) noexcept { flag2_ = on ? flag2_ | bits : flag2_ & ~bits; }

    static auto Saved(auto& s) { return std::tie(s.flag2_); }
};

/// The same for contests and achievements.
struct FlagCheckState {
    int flagCheck_ = 0;

    bool IsChecked(int bits) const noexcept { return (flagCheck_ & bits) != 0; }
    void SetChecked(int bits, bool on = true) noexcept {
        flagCheck_ = on ? flagCheck_ | bits : flagCheck_ & ~bits;
    }
};

/// A row of one of the game's tables. The fields of T are its columns. `State` holds what a game changes,
/// with the values of a new game, and lists in `Saved` what a save keeps; new fields go to the end of both. T
/// hides the operations that it does otherwise.
template <class T, class State = NoState>
class BaseData : public tarvex::framework::TableData<T>, public State {
  public:
    /// Also runs before each load: it may touch nothing but the tables.
    void NewGame() {
        static_cast<State&>(*this) = State{};
        this->new_ = false;
    }
    void Serialize(OutputStream& stream) const { WriteValues(stream, State::Saved(*this)); }
    void Deserialize(InputStream& stream) { ReadValues(stream, State::Saved(*this)); }
    /// Puts right what a save may hold and the tables don't.
    void OnDeserialized() {}

  protected:
    using Row = T;
};

}  // namespace game
