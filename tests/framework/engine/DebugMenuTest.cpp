/*
 * Plays a debug menu with keys in a running game and checks the row callbacks and the selection.
 * The form declares its rows anew in each draw, so the game must run some frames after the push
 * before a key has a row to act on.
 */
#include "framework/core/TfFormBase.h"
#include "framework/engine/TfDebugFormEngine.h"
#include "tests/framework/engine/Screens.h"

#include <gmock/gmock.h>

#include <functional>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;

/// Declares its rows in each draw.
class MenuForm : public TfFormBase {
  public:
    // rows must be set before the first draw, since calling an empty std::function throws.
    MenuForm() : TfFormBase(FormStyles::Game), menu(SetEngine(Make<TfDebugFormEngine>())) {}
    void Draw(Graphics& /*g*/) override { rows(*menu); }

    Ref<TfDebugFormEngine> menu;
    std::function<void(TfDebugFormEngine&)> rows;
};

constexpr int kLeft = Canvas::KEY_LEFT, kRight = Canvas::KEY_RIGHT, kDown = Canvas::KEY_DOWN,
              kUp = Canvas::KEY_UP, kSelect = Canvas::KEY_SELECT;

TEST(DebugMenuTest, KeysChangeTheSelectedRow) {
    ScreenGame game;
    const auto form = Make<MenuForm>();
    std::vector<int> indexes, clicks;
    std::int64_t money = 95;
    int writes = 0;
    // weather starts at 0 of 3, so left wraps to 2, then come 1 and 2; select reports nothing. The
    // row with no choices never calls back. Money goes from 95 by 10 but is held at 100, and the
    // second press changes nothing, so it isn't written again.
    form->rows = [&](TfDebugFormEngine& menu) {
        menu.AddIndex(u"weather", u"", 3, [&](int index) { indexes.push_back(index); });
        menu.AddIndex(u"nothing", u"", 0, [&](int index) { indexes.push_back(index); });
        menu.AddValue(
            u"money", u"", 0, 100, 10, [&] { return money; }, [&](std::int64_t v) { money = v, writes++; });
        menu.AddButton(u"go", [&] { clicks.push_back(1); });
    };
    game.Forms().Push(form);
    game.Frames(3);
    game.Press({kLeft, kLeft, kRight, kSelect});
    EXPECT_THAT(indexes, ElementsAre(2, 1, 2));
    EXPECT_EQ(2, form->menu->GetIndex(u"weather"));

    game.Press({kDown, kLeft, kRight});
    EXPECT_EQ(3u, indexes.size());

    game.Press({kDown, kRight, kRight});
    EXPECT_EQ(100, money);
    EXPECT_EQ(1, writes);

    game.Press({kDown, kSelect});
    EXPECT_THAT(clicks, ElementsAre(1));
    game.Press({kDown});
    EXPECT_EQ(u"weather", form->menu->Current());
}

// Up from the first of 30 rows wraps to 29. Page b, shown for the first time, takes over that
// position, and two steps down wrap to b1. Page a then comes back at 29, so a selection belongs to
// its set of rows.
TEST(DebugMenuTest, APageKeepsItsSelection) {
    ScreenGame game;
    const auto form = Make<MenuForm>();
    int page = 0;
    form->rows = [&](TfDebugFormEngine& menu) {
        for (int i = 0; i < 30; i++)
            menu.AddButton(Concat(page == 0 ? u"a" : u"b", i), [] {});
    };
    game.Forms().Push(form);
    game.Frames(3);
    game.Press({kUp});
    EXPECT_EQ(u"a29", form->menu->Current());
    page = 1;
    game.Frame();
    EXPECT_EQ(u"b29", form->menu->Current());
    game.Press({kDown, kDown});
    EXPECT_EQ(u"b1", form->menu->Current());
    page = 0;
    game.Frame();
    EXPECT_EQ(u"a29", form->menu->Current());
}

}  // namespace
}  // namespace tarvex::framework
