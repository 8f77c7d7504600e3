#pragma once

#include "game/data/Data.h"
#include "tests/support/game/ScreenDriver.h"

#include <map>

namespace game::playthrough {

/// What was begun can't go on, because the game has put something else on the screen.
struct Interrupted {
    std::string by;
};

bool HasMenu(int entry);

/// -1 when there is none.
template <class Rows, class Value, class Field>
int RowWith(const Rows& rows, const Value& value, Field field) {
    const auto row = std::ranges::find(rows, value, field);
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

/// The player's ways to work the game: touches and keys, and patience. Screens are named without "SubForm".
class Hands {
  public:
    explicit Hands(support::Game& program);

    static std::string TopName();
    /// Nothing lies over the store, and its clock runs.
    static bool IsPlaying();

    // --- Waiting -----------------------------------------------------------------------------------------

    /// Without painting, and only as long as IsPlaying.
    void Wait(int steps);
    /// Answers screens until `done` holds. Throws when the game doesn't let the player out.
    void AnswerUntil(const std::function<bool()>& done);
    void ReturnToStore();
    /// Answers those that lie above it, and waits until it takes input.
    void Reach(const std::string& name);
    template <class Screen>
    Ref<Screen> Reach(const std::string& name) {
        Reach(name);
        return support::Game::Top<Screen>();
    }

    /// The same for one that is still to open.
    void Await(const std::string& name);

    // --- Screens -----------------------------------------------------------------------------------------

    void OpenMenu(MenuData::ID entry);
    /// Of the menu that is open.
    void ChooseInMenu(MenuData::ID entry);
    /// False when the screen doesn't show that button.
    bool TryButton(Key::ID key);
    void Button(Key::ID key);
    /// False when no soft key shows it.
    bool TrySoftKey(const SoftButton& label);
    void SoftKey(SoftLabel::SOFT label);
    /// One touch, which in most lists only selects. The list is dragged until the row is in view.
    void TapRow(int listUid, int row);
    /// As many touches as the list needs.
    void ChooseRow(int listUid, int row);
    /// Of the screen's first list that has it.
    bool TryRow(int row);

    // --- The map -----------------------------------------------------------------------------------------

    /// Drags the map until the point is in view. False when the camera doesn't go there.
    bool TapWorld(const Point& at);
    /// One of the signs that hop over the store, by GameView::VALUE_*.
    bool TapSign(int kind);
    /// From the build menu that is open. False when the game refuses the cell.
    bool Place(const ChipModel& model, const Location& cell);
    void LookAt(const Point& at);
    void ZoomOut();

    support::Game& game;
    support::ScreenDriver screen;
    /// For screens that ask for a decision. The others are closed by whatever closes them.
    std::map<std::string, std::function<void()>> decisions;
    /// Hears of every screen, once for each time that it opens.
    std::function<void(const std::string& name)> onScreen;
    /// Before each frame, and each step that isn't painted.
    std::function<void()> onStep;

  private:
    void BeforeFrame();
    void TapSoftKey(int padId);
    void ScrollTo(int listUid, int row);
    void TryToLeave(int attempt);
    static bool IsInView(const Point& at);
    static bool IsOnButton(const Point& at);

    std::vector<Weak<FormBase>> noticed_;
    std::shared_ptr<Hands*> self_ = std::make_shared<Hands*>(this);  // tells the program's loop that it lives
};

}  // namespace game::playthrough
