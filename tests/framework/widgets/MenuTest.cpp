/*
 * Drives menus and popup messages through the real engine loop with keys, touches and frames, and
 * checks what is selected, decided and laid out. The entries are registered once for the whole
 * program and each menu is filled from their Ids, so tests share the entries but not the menus.
 * Some state outlives a menu or a popup: the place where the last menu ended, and the messages
 * themselves. The fixtures therefore settle it before or after each test. With a folder set, the
 * screen is also kept as pictures, which no test compares.
 */
#include "framework/widgets/components/TfMenuComponent.h"

#include "framework/core/R.h"
#include "framework/engine/TarvexEngine.h"
#include "framework/widgets/components/TfPopupMessageComponent.h"
#include "host/Images.h"
#include "host/sdl/InputEvents.h"
#include "tests/framework/world/Stage.h"
#include "tests/support/PackedContent.h"

#include <fstream>

namespace tarvex::framework {
namespace {

/// With labels, and a hidden entry.
class Menu : public TfMenuComponent {
  public:
    using TfMenuComponent::TfMenuComponent;
    // Static, because the engine makes menus of this type by itself. -1 hides none of the entries.
    static inline int hidden = -1;

  protected:
    void OnDrawMenuItem(Graphics& g, float /*x*/, float /*y*/, int /*width*/, int /*height*/,
                        const MenuItem& menu, const RectF& textRect, Styles /*style*/,
                        MenuStates /*state*/) override {
        g.DrawText(menu.Name(), textRect.X, textRect.Y, textRect.Width, Graphics::ANCHOR_CENTER);
    }
    bool OnCheckParam(const Id& menuId, std::u16string_view key) override {
        // Any key but "visible" is answered with false.
        return key == u"visible" && menuId != hidden;
    }
};

class MenuTest : public Stage {
  protected:
    MenuTest() {
        TarvexEngine::Types::MenuComponent.Bind<Menu>();
        R::Framework::Load();
        const auto first = Make<Menu>();  // the next one begins where it ends
        first->AddMenu(kBuild);
        // It has to be gone before a test opens its own, which then starts from kBuild and with no
        // sub menu open.
        first->Dispose();
        host::input::ReleaseAll();
        Canvas::GetInstance().SetInputGuard(0);
        Frames(15);
    }
    ~MenuTest() override { R::Framework::Dispose(); }

    Ref<Menu> Open(TfMenuComponent::Styles style) {
        const auto menu = Make<Menu>(u"menu", style);
        // The order here is the order on the screen. Of the two entries below kPeople the first
        // can be chosen and the second is disabled.
        for (const Id& id : {kBuild, kPeople, kSystem})
            menu->AddMenu(id);
        menu->AddMenu(kPeople, kHire, true);
        menu->AddMenu(kPeople, kTrain, false);
        form_->AddComponent(menu);
        Frames(5);
        return menu;
    }
    void Press(std::initializer_list<int> keys) {
        for (const int key : keys) {
            Canvas::GetInstance().KeyClick(key);
            // Frames pass after each key, so that one press is handled before the next arrives.
            Frames(2);
        }
    }
    void Touch(int x, int y) {
        // Down and up come as two events with a frame between them, as from a finger. More frames
        // follow for the menu to act on the touch.
        for (const int action : {MotionEvent::ACTION_DOWN, MotionEvent::ACTION_UP}) {
            MotionEvent evt;
            evt.pointers.push_back(
                {.x = static_cast<float>(x), .y = static_cast<float>(y), .action = action});
            view_->OnReceiveTouchEvent(evt);
            Frames(1);
        }
        Frames(2);
    }
    /// With the variable PICTURES set to a folder.
    static void Keep(const char* name) {
        const char* folder = std::getenv("PICTURES");
        if (!folder) return;
        const auto png = host::images::EncodePng(host::gpu::ReadPixels(host::gpu::kScreen, {0, 0, 240, 240}));
        std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    }

    static inline const Id kBuild = TfMenuComponent::Regist(u"建設", nullptr),
                           kPeople = TfMenuComponent::Regist(u"人材", nullptr),
                           kSystem = TfMenuComponent::Regist(u"システム", nullptr),
                           kHire = TfMenuComponent::Regist(u"採用", nullptr),
                           kTrain = TfMenuComponent::Regist(u"教育", nullptr);

  private:
    // As a member it is open before the constructor body loads R, and closes only after the
    // destructor body has disposed of it.
    support::OpenContent content_;
};

TEST_F(MenuTest, IsChosenFromByKeys) {
    const auto menu = Open(TfMenuComponent::Styles::Classic);
    Keep("menu-classic");
    EXPECT_EQ(menu->GetMenuRect(), Rect(0, 0, 72, 81));
    // Rows of 26 that begin at y = 1 put the third one at 1 + 2 * 26 = 53.
    EXPECT_EQ(menu->GetMenuItem(kSystem)->DisplayRect, Rect(1, 53, 69, 26));
    EXPECT_EQ(menu->SelectedItemId(), kBuild);
    // Up from the first entry wraps to the last. One more leads to kPeople, where right opens the
    // sub menu and selects its first entry.
    Press({Canvas::KEY_UP});
    EXPECT_EQ(menu->SelectedItemId(), kSystem);
    Press({Canvas::KEY_UP, Canvas::KEY_RIGHT});
    EXPECT_TRUE(menu->IsExpand(kPeople));
    EXPECT_EQ(menu->SelectedItemId(), kHire);
    Keep("menu-expanded");
    Press({Canvas::KEY_DOWN, Canvas::KEY_SELECT});
    EXPECT_EQ(menu->DecidedItem, nullptr);  // disabled
    Press({Canvas::KEY_UP, Canvas::KEY_SELECT});
    EXPECT_EQ(menu->DecidedItem, menu->GetMenuItem(kHire));
    // Left closes the sub menu and puts the selection back on the entry that it belongs to.
    Press({Canvas::KEY_LEFT});
    EXPECT_FALSE(menu->IsExpand());
    EXPECT_EQ(menu->SelectedItemId(), kPeople);

    // Lets the next menu open the sub menu again, although this one is disposed of and the next
    // has another style.
    menu->RestoreSubMenu = true;
    Press({Canvas::KEY_RIGHT});
    menu->Dispose();
    const auto next = Open(TfMenuComponent::Styles::Icon);
    EXPECT_TRUE(next->IsExpand(kPeople));
    EXPECT_EQ(next->SelectedItemId(), kHire);
    // This style sits in the lower right corner of the 240 by 240 screen: 204 + 36 and 157 + 83
    // are both 240.
    EXPECT_EQ(next->GetMenuRect(), Rect(204, 157, 36, 83));
    Keep("menu-icon");
    // Closed first, so that no open sub menu is left for the menu of a later test.
    next->Collapse();
    next->Dispose();
}

TEST_F(MenuTest, IsChosenFromByTouches) {
    const auto menu = Open(TfMenuComponent::Styles::Classic);
    Touch(30, 70);
    EXPECT_EQ(menu->DecidedItem, menu->GetMenuItem(kSystem));
    // Takes the decision back, so that DecidedItem can show that the touch on kPeople decides
    // nothing.
    menu->CancelDecide();
    Touch(30, 40);
    EXPECT_TRUE(menu->IsExpand(kPeople));
    // Unlike the right key, a touch opens the sub menu but leaves the selection on kPeople.
    EXPECT_EQ(menu->SelectedItemId(), kPeople);
    EXPECT_EQ(menu->DecidedItem, nullptr);
    const Rect hire = menu->GetMenuItem(kHire)->DisplayRect;
    Touch(hire.Center().X, hire.Center().Y);
    EXPECT_EQ(menu->DecidedItem, menu->GetMenuItem(kHire));
    menu->Dispose();
}

TEST_F(MenuTest, MayBeBuiltAnewByOneOfItsEntries) {
    // The handler is registered for the rest of the program and captures nothing, so it finds the
    // menu through this static pointer. It has to be set before kRenew is decided.
    static Menu* opened;
    static const Id kRenew = TfMenuComponent::Regist(u"更新", []() -> Ref<FormBase> {
        opened->Clear();
        opened->AddMenu(kPeople);
        opened->AddMenu(kPeople, kTrain, true);
        return nullptr;
    });
    const auto menu = Open(TfMenuComponent::Styles::Classic);
    opened = menu.Get();
    menu->AddMenu(kPeople, kRenew, true);
    menu->Expand(kPeople);
    menu->DecideMenu(menu->GetMenuItem(kRenew));
    Frames(3);
    // The handler has thrown out the entry that was being decided, yet DecidedItem and its Parent
    // have to stay readable. The menu no longer knows kRenew, but kPeople is there again and still
    // open.
    EXPECT_EQ(menu->DecidedItem->Id, kRenew);
    EXPECT_EQ(menu->DecidedItem->Parent->Id, kPeople);
    EXPECT_TRUE(menu->IsExpand(kPeople));
    EXPECT_FALSE(menu->GetMenuItem(kRenew));
}

TEST_F(MenuTest, MayBeClearedWhileItIsDrawn) {
    struct Vanishing : Menu {
        std::vector<Text> names;
        void OnDrawMenuItem(Graphics&, float, float, int, int, const MenuItem& item, const RectF&, Styles,
                            MenuStates) override {
            // Clears the menu in the middle of its own drawing and only then reads the item, which
            // has to outlive the list. The second entry is not drawn any more, so a single name is
            // noted.
            Clear();
            names.push_back(item.Name());
        }
    };
    const auto menu = Make<Vanishing>();
    menu->AddMenu(kBuild);
    menu->AddMenu(kPeople);
    // SetName cuts the blanks at both ends.
    menu->GetMenuItem(kBuild)->SetName(u" Shelves ");
    form_->AddComponent(menu);
    Frames(3);
    EXPECT_EQ(menu->names, std::vector<Text>{u"Shelves"});
}

TEST_F(MenuTest, HidesWhatTheGameDoesntShow) {
    const Temporarily hide(Menu::hidden, kBuild.Value);
    const auto menu = Open(TfMenuComponent::Styles::Command);
    // A hidden entry takes no cell: kPeople moves up to row 0 and kSystem to row 1.
    EXPECT_EQ(menu->GetItemCellNum().rows, 2);
    EXPECT_EQ(menu->GetCell(kSystem).row, 1);
    EXPECT_EQ(menu->GetItemId(0, 0), kPeople);
    // The number is a place in the menu, and 10 lies far behind the last entry.
    EXPECT_THROW(menu->AddMenu(10, kSystem), port::IndexOutOfRangeException);
    menu->Dispose();
}

// --- Messages ------------------------------------------------------------

class PopupTest : public MenuTest {
  protected:
    using Styles = TfPopupMessageComponent::PopupStyles;

    ~PopupTest() override {
        // The messages belong to the class and not to one popup, so leftovers would be counted in
        // the next test. The fixed one is taken out by its key.
        TfPopupMessageComponent::Clear();
        TfPopupMessageComponent::Remove(u"fixed");
    }
    Ref<TfPopupMessageComponent> Show(Styles style) {
        const auto popup = Make<TfPopupMessageComponent>(u"popup", style);
        popup->SetPosition(0, 0, 240, 240);
        return form_->AddComponent(popup);
    }
    // Calls Update directly until the number of messages changes, and returns how many calls that
    // took. The limit of 200 ends the loop for a message that never goes, and the expected number
    // then fails.
    static int UpdatesUntilGone(TfPopupMessageComponent& popup) {
        int updates = 0;
        for (const int count = TfPopupMessageComponent::Count();
             TfPopupMessageComponent::Count() == count && updates < 200; updates++)
            popup.Update(true);
        return updates;
    }
};

TEST_F(PopupTest, ComeOneAfterTheOther) {
    const auto popup = Show(Styles::Float);
    popup->AddFixedMessage({.text = u"いつも", .key = u"fixed"});
    popup->Add({.text = u"開店しました"});
    popup->Add({.text = u"閉店しました"});
    Frames(11);
    Keep("popup-float");
    // The 11 frames before count as updates, so 50 more are left for the first message. The second
    // then needs 64 of its own, which shows that it waited for its turn. The fixed one is still
    // there after both.
    EXPECT_EQ(11 + UpdatesUntilGone(*popup), 61);
    EXPECT_EQ(UpdatesUntilGone(*popup), 64);
    EXPECT_TRUE(TfPopupMessageComponent::Get(u"fixed"));
}

TEST_F(PopupTest, RiseTogetherAndWaitWithTheirScripts) {
    const auto popup = Show(Styles::BottomUp);
    popup->Add({.text = u"開店しました"});
    popup->Add({.text = u"閉店しました"});
    const auto scripted = popup->Add({.text = u"イベント", .script = Make<ScriptData>(), .key = u"event"});
    Frames(11);
    Keep("popup-bottomup");
    // Reserve marks the message with a script as waiting while the two plain ones are on show.
    EXPECT_TRUE(scripted->Reserve);

    // Written while all three messages are there, and read back further down when only the
    // scripted one is left.
    ByteArrayOutputStream out;
    popup->Serialize(out);
    EXPECT_EQ(11 + UpdatesUntilGone(*popup), 61);
    // The loop above stops at the first change of the count, so 1 left of 3 means that both plain
    // messages went in the same update. The next update lets the waiting one start.
    EXPECT_EQ(TfPopupMessageComponent::Count(), 1);
    popup->Update(true);
    EXPECT_FALSE(scripted->Reserve);

    InputStream in(out.View());
    popup->Deserialize(in);
    // Reading brings back neither the plain messages nor a second copy of the event.
    EXPECT_EQ(TfPopupMessageComponent::Count(), 1);
    EXPECT_EQ(TfPopupMessageComponent::Get(u"event")->Text, u"イベント");
    TfPopupMessageComponent::Remove(u"event");
}

}  // namespace
}  // namespace tarvex::framework
