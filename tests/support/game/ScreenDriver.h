#pragma once

#include "game/screens/base/SubFormEx.h"
#include "tests/support/game/DrawingRecord.h"
#include "tests/support/game/GameFixture.h"

#include <set>

namespace support {

/// Works the screen on top as a player does: by real touches and keys. Each action runs frames until its
/// result is there, and throws when the player couldn't do it.
class ScreenDriver {
  public:
    explicit ScreenDriver(Game& game) : game_(game) {}

    /// Pushes it and waits until it takes input.
    template <class Screen, class... Arguments>
    port::Ref<Screen> Open(Arguments&&... arguments) {
        return Open(port::Make<Screen>(std::forward<Arguments>(arguments)...));
    }
    template <class Screen>
    port::Ref<Screen> Open(const port::Ref<Screen>& screen) {
        Push(screen);
        return screen;
    }
    /// Until a pressed button has acted and the screen that is then on top has opened.
    void Settle();
    static game::SubFormEx& Top();

    void TapButton(game::Key::ID key);
    void TapButton(game::CUSTOM_KEY_ID key, int row = 0);
    /// The middle of an element.
    void Tap(int uid);
    /// One touch, which in most lists only selects. The row is brought into view first.
    void TapRow(int listUid, int row);
    /// As many touches as the list needs to choose it.
    void ChooseRow(int listUid, int row);
    /// The soft key that shows the label.
    void PressSoft(game::SoftLabel::SOFT label);
    void Back() { PressSoft(game::SoftLabel::MODORU); }
    /// Names of host/Input.h between blanks: "down down return".
    void Keys(const std::string& names);

    /// The middle of a cell on the screen.
    static tarvex::Point RowPlace(int listUid, int row);
    /// In the next frame, on any screen. Line breaks don't count.
    bool Shows(const port::Text& text);
    /// The uids of the buttons and lists that no way of arrow keys leads to. Those keys are really pressed.
    std::set<int> OutOfReach();

    DrawingRecord record;

  private:
    void Push(const port::Ref<tarvex::FormBase>& screen);
    void TapAt(const tarvex::Point& at);
    void TapArea(const port::Ref<tarvex::TouchComponent>& area);

    Game& game_;
};

/// `TEST_F(ItemListTest, …) { game.NewStockedGame(); screen.Open<SubFormItemListSub>(); screen.Back(); }`
/// The test also fails for what the DrawingRecord finds.
class ScreenFixture : public GameFixture {
  protected:
    void TearDown() override { EXPECT_THAT(screen.record.TakeFaults(), testing::IsEmpty()); }

    ScreenDriver screen{game};
};

}  // namespace support
