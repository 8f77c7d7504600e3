#pragma once

#include "base/types/Point.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"
#include "game/Prelude.h"
#include "tests/support/PrintText.h"
#include "tests/support/TempFolder.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>

namespace support {

/// The real program on the real content, without a window, run frame by frame. It has booted and stands at
/// the title. Every frame is painted, but only those of Shot get pixels. An error that escapes a frame fails
/// the test.
class Game {
  public:
    struct Options {
        bool english = false;
        int width = 480, height = 854;
        int seed = 1;
        std::string data = {};     // the player's folder; "": a new one
        std::string content = {};  // "": what the build has packed
    };
    Game() : Game(Options{}) {}
    explicit Game(const Options& options);
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;
    ~Game();

    // --- Games ---------------------------------------------------------------------------------------------

    /// In slot 0, as the player starts it: with the opening and the tutorial.
    void NewGame();
    /// The same without those, and with no event or achievement that has terms.
    void NewQuietGame();
    /// A quiet one with a store that sells: so many of the first shelves, with the first products on them.
    void NewStockedGame(int shelves = 3);
    /// More of them in the store that is shown, with products that it doesn't sell yet.
    void AddShelves(int count);
    void Save();
    void Load(int slot = 0);

    // --- Time ----------------------------------------------------------------------------------------------

    void Frames(int count = 1);
    /// False when it hasn't come true after so many frames, not counting those in which a save is written.
    bool Until(const std::function<bool()>& condition, int frames = 600);
    /// Steps of the main screen without painting, which is much faster. Screens that open are closed at once.
    void Steps(int count);
    void CloseScreens();

    // --- The player. Places are in the units of the game view; each action runs a few frames ---------------

    // Touches and keys wait until they count (base/input/PressGate.h), but for TapAtOnce.

    void Tap(const tarvex::Point& at);
    void TapAtOnce(const tarvex::Point& at);
    void Drag(const tarvex::Point& from, const tarvex::Point& to, int frames = 8);
    /// Down at the first point, at the next one in each frame, and up at the last.
    void Drag(const std::vector<tarvex::Point>& path);
    /// The middle of a touch area of the last paint that has this value; false when there is none.
    bool TapValue(int value);
    /// By the names of host/Input.h: "return", "left", "escape".
    void Key(const std::string& name);
    /// Canvas::KEY_*
    void Press(int key);
    /// False when no soft key shows it.
    bool PressSoft(const tarvex::framework::SoftButton& label);
    /// Lines of an input script, for the next frame.
    static void Input(const std::string& lines);
    void Resize(int width, int height);
    /// Where a point of the world is seen.
    static tarvex::Point ToView(const tarvex::Point& world);

    // --- What is seen --------------------------------------------------------------------------------------

    template <class T = tarvex::framework::TfFormBase>
    static port::Ref<T> Top() {
        return port::As<T>(tarvex::framework::FormManager::GetInstance().GetTopForm());
    }
    /// Runs three frames and writes the last as a PNG.
    void Shot(const std::string& path);

  private:
    void Start(const std::function<void()>& prepare);

    TempFolder folder_;
    int seed_;
};

/// `TEST_F(StoreTest, …) { game.NewStockedGame(); … }`
class GameFixture : public testing::Test {
  protected:
    Game game;
};

}  // namespace support
