/*
 * Turns buttons, elements and list rows of the top screen into touches and keys, and waits after
 * each until the screen on top is ready again. Places are read from the layout at the moment of
 * the action, because an action may scroll a list or bring up another screen. A target that isn't
 * there throws, so a test stops at the step that failed.
 */
#include "tests/support/game/ScreenDriver.h"

#include "base/input/TouchComponent.h"
#include "base/text/TypedText.h"

#include <sstream>
#include <stdexcept>

namespace support {

using game::KeyFocusRect;
using game::ScrollList;
using game::SubFormEx;

void ScreenDriver::Push(const port::Ref<tarvex::FormBase>& screen) {
    Game::Top()->Push(screen);
    game_.Frames();
    Settle();
}

void ScreenDriver::Settle() {
    // Lets the input act first. Otherwise the old screen, which is still ready, would end the wait
    // at once.
    game_.Frames();
    game_.Until(
        [] {
            // A form of another kind has no such states and counts as settled.
            const auto top = Game::Top<SubFormEx>();
            return !top || (top->GetState() == SubFormEx::STATE::STAY && top->loopCounterEx_ > 10 &&
                            top->waitSelectCounter_ == 0 && !top->IsFinished());
        },
        120);
    game_.Frames(2);
}

// The reference holds only as long as the screen stays open, so ask again after an action that may
// close it.
SubFormEx& ScreenDriver::Top() {
    const auto top = Game::Top<SubFormEx>();
    if (!top) throw std::runtime_error("no screen is on top, but " + Game::Top()->ClassName().ToUtf8());
    return *top;
}

// --- Touches -----------------------------------------------------------------------------------------------

void ScreenDriver::TapAt(const tarvex::Point& at) {
    game_.Tap(at);
    Settle();
}

void ScreenDriver::TapArea(const port::Ref<tarvex::TouchComponent>& area) {
    if (!area) throw std::runtime_error(Game::Top()->ClassName().ToUtf8() + " doesn't show that button");
    TapAt({area->x + area->width / 2, area->y + area->height / 2});
}

void ScreenDriver::TapButton(game::Key::ID key) {
    TapArea(SubFormEx::GetTouchComponent(key));
}

// The ids of the rows follow that of the first, so row 2 is the key's id plus 2.
void ScreenDriver::TapButton(game::CUSTOM_KEY_ID key, int row) {
    TapArea(SubFormEx::GetTouchComponent(static_cast<game::CUSTOM_KEY_ID>(static_cast<int>(key) + row)));
}

void ScreenDriver::Tap(int uid) {
    const tarvex::Rect area = Top().GetRect(uid);
    TapAt({area.X + area.Width / 2, area.Y + area.Height / 2});
}

// Cells count from the corner of their list: a list at X 20 with a cell at 10 that is 100 wide
// gives 20 + 10 + 50 = 80.
tarvex::Point ScreenDriver::RowPlace(int listUid, int row) {
    const tarvex::Rect list = Top().GetRect(listUid);
    const MyFormEditor::Rect cell = Top().GetList(listUid).GetCell(row);
    return {list.X + cell.x + cell.width / 2, list.Y + cell.y + cell.height / 2};
}

void ScreenDriver::TapRow(int listUid, int row) {
    ScrollList& list = Top().GetList(listUid);
    if (row < 0 || row >= list.GetItemCount())
        throw std::runtime_error("the list has no row " + std::to_string(row));
    if (row < list.GetTopContentsNum() || row >= list.GetLastContentsNum()) {
        list.SetScroll(std::min(row / list.Across(), list.GetMaxScrollNum()));
        game_.Frames(2);
    }
    TapAt(RowPlace(listUid, row));
}

void ScreenDriver::ChooseRow(int listUid, int row) {
    const ScrollList& list = Top().GetList(listUid);
    // The first touch only selects, so it is left out where one touch is enough or the row is
    // selected already.
    if (!list.isOneTouchSelect && list.GetSelectId() != row) TapRow(listUid, row);
    TapRow(listUid, row);
}

// --- Keys --------------------------------------------------------------------------------------------------

void ScreenDriver::PressSoft(game::SoftLabel::SOFT label) {
    if (!game_.PressSoft(game::SoftLabel::SoftButton(label)))
        throw std::runtime_error("no soft key shows " + game::SoftLabel::Caption(label).ToUtf8());
    Settle();
}

void ScreenDriver::Keys(const std::string& names) {
    std::istringstream words(names);
    for (std::string name; words >> name;) {
        game_.Key(name);
        Settle();
    }
}

std::set<int> ScreenDriver::OutOfReach() {
    constexpr int kLongestList = 30;
    // Holding the screen keeps the focus reference below valid if the screen closes during the
    // walk.
    const auto page = Game::Top<game::SubFormEx>();  // some close by themselves meanwhile
    game::KeyFocus& focus = Top().keyFocus_;
    std::set<int> left;
    for (const KeyFocusRect& rect : focus.ListKeyFocusRects())
        left.insert(rect.uId);
    if (!focus.IsVisible) Keys("down");

    std::vector<int> reached{focus.GetFocusUId()};
    left.erase(reached.front());
    // Searches breadth first: what is reached joins the end of the list and is tried in its turn.
    // The list grows meanwhile, hence the index.
    for (std::size_t i = 0; i < reached.size() && !left.empty(); ++i) {
        const int from = reached[i];
        for (const char* key : {"down", "up", "left", "right"}) {
            // Listed afresh, since the keys pressed before may have changed the screen.
            const auto rects = focus.ListKeyFocusRects();
            const auto start = std::ranges::find(rects, from, &KeyFocusRect::uId);
            if (start == rects.end()) break;
            if (focus.GetFocusUId() != from) focus.SetFocus(KeyFocusRect(*start));
            // Inside a list the arrows first move through its rows, so the key is repeated until
            // the focus leaves or the limit is reached.
            const int presses = start->scrollList ? kLongestList : 1;
            for (int n = 0; n < presses && focus.GetFocusUId() == from; ++n)
                Keys(key);
            // Erasing succeeds only the first time, so no element is queued twice.
            if (left.erase(focus.GetFocusUId())) reached.push_back(focus.GetFocusUId());
        }
    }
    return left;
}

// --- What is seen ------------------------------------------------------------------------------------------

bool ScreenDriver::Shows(const port::Text& text) {
    // Throws away what was drawn earlier, so that only the next frame counts.
    record.TakeLetters();
    game_.Frames();
    return record.TakeLetters().Contains(tarvex::WithoutTypedMarks(text));
}

}  // namespace support
