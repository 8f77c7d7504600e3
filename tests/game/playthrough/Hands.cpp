/*
 * Turns wishes such as opening a menu or placing a model into taps, drags and keys, and waits
 * until the game has followed. Most waiting goes through AnswerUntil, which answers or closes
 * whatever screen is on top until a condition holds; Reach and Await build on it to get a named
 * screen to the front. Meanwhile BeforeFrame, registered with the host, reports steps and new
 * screens to the callbacks. Interrupted is thrown when the game has gone elsewhere than expected,
 * a runtime_error when there is no way on.
 */
#include "tests/game/playthrough/Hands.h"

#include "base/app/IApplication.h"
#include "base/input/TouchComponent.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Layout.h"
#include "game/screens/layout/SubFormBuild.h"
#include "game/screens/main/GameForm.h"
#include "game/screens/menu/SubFormGameMenu.h"
#include "game/shell/GameView.h"
#include "game/store/map/GameMap.h"
#include "game/turn/SaveManager.h"
#include "host/Display.h"
#include "host/Program.h"

namespace game::playthrough {
namespace {

// AnswerUntil gives one screen this long, and the whole wait four times as long.
constexpr int kPatience = 5000;  // frames

std::string NameOf(const FormBase& form) {
    const std::string name = form.ClassName().ToUtf8();
    return name.starts_with("SubForm") ? name.substr(7) : name;
}

bool IsOpen(const std::string& name) {
    FormManager& forms = FormManager::GetInstance();
    for (int i = 0; i < forms.GetFormsNum(); ++i) {
        if (NameOf(*forms.GetForm(i)) == name) return true;
    }
    return false;
}

Point MiddleOfView() {
    return {GameView::GetGameWidth() / 2, GameView::GetGameHeight() / 2};
}

}  // namespace

bool HasMenu(int entry) {
    return PlayerData::GetInstance().menu_find[entry];
}

Hands::Hands(support::Game& program) : game(program), screen(program) {
    // The step holds only a weak pointer, so it can outlast this object without calling into it;
    // from then on it returns true.
    host::program::StartStep([self = std::weak_ptr(self_)] {
        if (const auto hands = self.lock()) (*hands)->BeforeFrame();
        return self.expired();
    });
}

std::string Hands::TopName() {
    return NameOf(*support::Game::Top());
}

bool Hands::IsPlaying() {
    return support::Game::Top<GameForm>() && GameForm::GetInstance().InState(GameForm::STATE_MAIN);
}

// --- Waiting -----------------------------------------------------------------------------------------------

void Hands::Wait(int steps) {
    // Updates the store directly instead of by frames, which is why onStep has to be called here
    // too. Ends early as soon as another screen opens or the store leaves its main state.
    for (; steps > 0 && IsPlaying(); --steps) {
        onStep();
        GameForm::GetInstance().Update();
    }
    game.Frames();
}

void Hands::BeforeFrame() {
    // How many frames the disk takes mustn't decide anything.
    if (SaveManager& saves = Checked(SaveManager::GetInstance()); saves.IsWriting()) saves.Finish();
    onStep();

    std::erase_if(noticed_, [](const Weak<FormBase>& form) { return form.expired(); });
    const Ref<FormBase> top = support::Game::Top();
    // A form is reported once in its life, not again when it comes back to the top after another
    // one has closed.
    if (!top || std::ranges::count(noticed_, top, [](const auto& form) { return Lock(form); }) > 0) return;
    // Remembered before the callback runs, so that a frame run from within it wouldn't report the
    // same form again.
    noticed_.push_back(top);
    onScreen(NameOf(*top));
}

void Hands::AnswerUntil(const std::function<bool()>& done) {
    const int start = host::program::TotalFrames();
    Ref<FormBase> last;
    int since = start, attempt = 0;
    // The condition is tested before anything is touched, so nothing is tapped when it holds
    // already. A new screen on top restarts the patience and the attempts, and after it has
    // settled the condition is tested once more before it gets an answer.
    while (!done()) {
        const int now = host::program::TotalFrames();
        if (last != support::Game::Top()) {
            last = support::Game::Top();
            since = now;
            attempt = 0;
            screen.Settle();
            continue;
        }
        if (now - since > kPatience || now - start > 4 * kPatience)
            throw std::runtime_error("there is no way out of " + TopName());
        // An entry in decisions takes the place of TryToLeave for that screen, and must itself
        // lead out of it in time.
        if (const auto decision = decisions.find(TopName()); decision != decisions.end())
            decision->second();
        else
            TryToLeave(attempt++);
        game.Frames();
    }
}

/// Going back comes first, and the choice of a row last.
void Hands::TryToLeave(int attempt) {
    if (support::Game::Top<GameForm>()) {
        if (GameForm::GetInstance().IsBuilding()) TrySoftKey(TfSoftLabel::MODORU);
        return;
    }
    if (TopName().starts_with("Dialog") && TryButton(Key::_0)) return;
    // Every fourth attempt skips going back, in case that has no effect here. A screen that
    // ignores both gets back at attempts 0 to 2, button _0 at 3, the same again up to 7, then back
    // at 8 to 10 and button _1 at 11. One with neither goes through the other ways by attempt % 8,
    // from USER1 at 1 to a row or the middle of the view at 7.
    if (attempt % 4 != 3 && TrySoftKey(TfSoftLabel::MODORU)) return;
    if (attempt < 8 && TryButton(Key::_0)) return;
    constexpr Key::ID kButtons[] = {Key::_0, Key::USER1, Key::USER2, Key::_1, Key::USER3};
    const int way = attempt % 8;
    if (way < std::ssize(kButtons) && TryButton(kButtons[way])) return;
    if (way == 5) return TapSoftKey(TfGamePad::ID_SOFT2);
    if (way == 6) return game.Key("return");
    if (way == 7 && !TryRow(0)) game.Tap(MiddleOfView());
}

void Hands::ReturnToStore() {
    AnswerUntil([] {
        // The tutorial counts as being back, though IsPlaying is false in it; OpenMenu therefore
        // tests that separately.
        return support::Game::Top<GameForm>() &&
               GameForm::GetInstance().InState(GameForm::STATE_MAIN, GameForm::STATE_TUTORIAL);
    });
}

void Hands::Reach(const std::string& name) {
    do {
        // Also ends when the form is no longer open at all, which the next line turns into
        // Interrupted. The form must thus be open already; for one that is still to come there is
        // Await.
        AnswerUntil([&] { return TopName() == name || !IsOpen(name); });
        if (TopName() != name) throw Interrupted{TopName() + " in place of " + name};
        screen.Settle();
        if (const auto top = support::Game::Top<SubFormEx>())
            game.Until([&] { return top->isTouchEnableByLayoutText_; }, 120);
    } while (TopName() != name);
}

void Hands::Await(const std::string& name) {
    const int start = host::program::TotalFrames();
    // Gives the form 600 frames to open, answering other screens meanwhile. If it hasn't come by
    // then, Reach throws.
    AnswerUntil([&] { return IsOpen(name) || host::program::TotalFrames() > start + 600; });
    Reach(name);
}

// --- Screens -----------------------------------------------------------------------------------------------

void Hands::OpenMenu(MenuData::ID entry) {
    ReturnToStore();
    game.Frames(2);
    if (!IsPlaying() || !TrySoftKey(TfSoftLabel::MENU)) throw Interrupted{TopName() + " before the menu"};
    ChooseInMenu(entry);
}

void Hands::ChooseInMenu(MenuData::ID entry) {
    constexpr int kMainList = 4, kSubList = 10;
    using Row = SubFormGameMenu::Row;
    const auto menu = Reach<SubFormGameMenu>("GameMenu");
    const int category = Data::menuData[entry].category_;
    if (category == MenuData::CATEGORY_MAIN)
        return ChooseRow(kMainList, RowWith(menu->mainRows_, entry, &Row::id_));

    // The second list shows one category at a time. If the entry isn't in it, its category is
    // chosen in the main list first, and the rows are looked up anew after some frames. An entry
    // that is still absent gives row -1, on which TapRow throws.
    if (RowWith(menu->subRows_, entry, &Row::id_) == -1) {
        const int column = category == MenuData::CATEGORY_PRODUCT  ? MenuData::PRODUCT
                           : category == MenuData::CATEGORY_ACTION ? MenuData::ACTION
                           : category == MenuData::CATEGORY_INFO   ? MenuData::INFO
                                                                   : MenuData::SYSTEM;
        ChooseRow(kMainList, RowWith(menu->mainRows_, column, &Row::id_));
        game.Frames(8);
    }
    ChooseRow(kSubList, RowWith(menu->subRows_, entry, &Row::id_));
}

bool Hands::TryButton(Key::ID key) {
    const Ref<TouchComponent> area = SubFormEx::GetTouchComponent(key);
    if (!area) return false;
    // The middle of an area that sticks out is moved back into view: with x = 230, width 40 and a
    // view 240 wide, 250 becomes 239.
    game.Tap({std::clamp(area->x + area->width / 2, 0, GameView::GetGameWidth() - 1),
              std::clamp(area->y + area->height / 2, 0, GameView::GetGameHeight() - 1)});
    // Waits for the counter to run out, so that the next input doesn't come while the choice is
    // pending. True means that the button was tapped, not that it had an effect.
    if (const auto top = support::Game::Top<SubFormEx>())
        game.Until([&] { return top->waitSelectCounter_ == 0; }, SubFormEx::WAIT_SELECT_FRAME + 2);
    return true;
}

void Hands::Button(Key::ID key) {
    if (!game.Until([key] { return SubFormEx::GetTouchComponent(key) != nullptr; }, 120))
        throw Interrupted{TopName() + " without button " + std::to_string(key)};
    TryButton(key);
}

void Hands::TapSoftKey(int padId) {
    const TfGamePad& pad = Checked(TfGamePad::GetInstance());
    const TfGameView& view = Checked(GameView::GetInstance());
    const Ref<TouchComponent> key = pad.GetComponentId(padId);
    if (!key) return;
    const int percent = IApplication::GetCurrentApp()->GetScaleRatio();
    // The pad lies outside the view, and the distance between them is in pixels of the screen,
    // while a tap counts in those of the view. At a scale of 200 percent, a pad 960 below the
    // view's corner starts at 480; the key's own place needs no scaling.
    const Point corner = Point(pad.GetX() - view.GetX(), pad.GetY() - view.GetY()) * 100 / percent;
    game.Tap(corner + Point(key->x + key->width / 2, key->y + key->height / 2));
}

bool Hands::TrySoftKey(const SoftButton& label) {
    const Canvas& canvas = Canvas::GetInstance();
    // A soft key is known by its caption, which may be on either side; with it on neither, nothing
    // is tapped.
    const bool isLeft = canvas.GetSoftLabelL() == label.Name;
    if (!isLeft && canvas.GetSoftLabelR() != label.Name) return false;
    TapSoftKey(isLeft ? TfGamePad::ID_SOFT1 : TfGamePad::ID_SOFT2);
    return true;
}

void Hands::SoftKey(SoftLabel::SOFT label) {
    if (!TrySoftKey(SoftLabel::SoftButton(label)))
        throw Interrupted{TopName() + " without " + SoftLabel::Caption(label).ToUtf8()};
}

/// Slowly enough for the list not to glide on.
void Hands::ScrollTo(int listUid, int row) {
    const ScrollList& list = screen.Top().GetList(listUid);
    const Rect area = screen.Top().GetRect(listUid);
    const Point along = list.IsHorizontal() ? Point(1, 0) : Point(0, 1);
    const Point middle(area.X + list.GetAreaWidth() / 2, area.Y + list.GetAreaHeight() / 2);
    const int reach = list.IsHorizontal() ? 80 : 130;
    for (int drags = 0; row < list.GetTopContentsNum() || row >= list.GetLastContentsNum(); ++drags) {
        if (drags == 50) throw std::runtime_error("the list doesn't scroll to row " + std::to_string(row));
        const int line = std::clamp(row / list.Across() - list.ShownLines() / 2, 0, list.GetMaxScrollNum());
        const int most = std::max(reach / list.LineHeight(), 1);
        const int way = std::clamp(list.GetScrollNum() - line, -most, most) * list.LineHeight();
        // The finger first goes beyond the distance at which a drag starts, then by the way
        // itself, and rests on the last point before it lets go.
        const Point grip = middle + along * ((way < 0 ? -2 : 2) * ScrollList::DRAG_ASOBI_DISTANCE);
        const Point end = grip + along * way;
        game.Drag({middle, grip, end, end, end});
        game.Until([&] { return list.GetState() == ScrollList::STATE::STAY; }, 30);
    }
}

void Hands::TapRow(int listUid, int row) {
    if (row < 0 || row >= screen.Top().GetList(listUid).GetItemCount())
        throw std::runtime_error("the list has no row " + std::to_string(row));
    // Scrolling comes before the place is asked for, as it moves the rows.
    ScrollTo(listUid, row);
    game.Tap(screen.RowPlace(listUid, row));
    screen.Settle();
}

void Hands::ChooseRow(int listUid, int row) {
    const auto top = support::Game::Top<SubFormEx>();
    const ScrollList& list = top->GetList(listUid);
    // The first tap selects and the second confirms. A row that is selected already, or a list
    // that takes one touch, needs only the second; that one is left out if the first has changed
    // the screen, where it would hit something else.
    if (!list.isOneTouchSelect && list.GetSelectId() != row) TapRow(listUid, row);
    if (support::Game::Top() == top) TapRow(listUid, row);
}

bool Hands::TryRow(int row) {
    const auto top = support::Game::Top<SubFormEx>();
    if (!top || row < 0) return false;
    // Takes the first list in the layout that accepts input and is long enough to have the row.
    for (const layout::Element& element : top->GetLayout().elements) {
        if (!element.list || !element.list->input || top->GetList(element.uid).GetItemCount() <= row)
            continue;
        ChooseRow(element.uid, row);
        return true;
    }
    return false;
}

// --- The map -----------------------------------------------------------------------------------------------

/// Clear of the bars above and below.
bool Hands::IsInView(const Point& at) {
    return Rect(16, 90, GameView::GetGameWidth() - 32, GameView::GetGameHeight() - 180).Contains(at.X, at.Y);
}

/// Of those that stand over the map.
bool Hands::IsOnButton(const Point& at) {
    const TfGameView& view = Checked(GameView::GetInstance());
    for (int i = 0; i < view.GetComponentLength(); ++i) {
        const TouchComponent& area = *view.GetComponent(i);
        if (area.id == TfGameView::ID_DLGCMD &&
            Rect(area.x, area.y, area.width, area.height).Contains(at.X, at.Y))
            return true;
    }
    return false;
}

void Hands::LookAt(const Point& at) {
    const Point middle = MiddleOfView(), off = game.ToView(at) - middle;
    // The drag runs from one side of the middle to the other, so each half covers half the
    // distance: for a point 100 to the right, from +50 to -50. One drag moves the map by 180
    // across and 120 down at most, and TapWorld repeats it for points farther off.
    const Point half(std::clamp(off.X / 2, -90, 90), std::clamp(off.Y / 2, -60, 60));
    if (std::abs(half.X) + std::abs(half.Y) < 10) return;
    game.Drag(middle + half, middle - half, 16);
    PointF before;
    const auto rests = [&] {
        const PointF now = GameForm::GetCamera().Position();
        // True once the camera is where it was at the previous look, that is, when it has stopped
        // gliding.
        return std::exchange(before, now) == now;
    };
    game.Until(rests, 60);
}

bool Hands::TapWorld(const Point& at) {
    // The place in the view is worked out anew after each drag, since the camera has moved. After
    // five drags without success nothing is tapped and the result is false.
    for (int drags = 0; drags < 5 && !IsInView(game.ToView(at)) && support::Game::Top<GameForm>(); ++drags)
        LookAt(at);
    if (!support::Game::Top<GameForm>()) throw Interrupted{TopName() + " over the map"};
    if (!IsInView(game.ToView(at))) return false;
    game.Tap(game.ToView(at));
    return true;
}

bool Hands::TapSign(int kind) {
    const TfGameView& view = Checked(GameView::GetInstance());
    for (int i = 0; i < view.GetComponentLength(); ++i) {
        const TouchComponent& area = *view.GetComponent(i);
        const Point at(area.x + area.width / 2, area.y + area.height / 2);
        // The kind is in the upper bits of the value; the lower 16 don't matter here. A value of
        // 0x20005 matches the kind 0x20000.
        if ((area.value & ~0xFFFF) != kind || !IsInView(at)) continue;
        game.Tap(at);
        return true;
    }
    return false;
}

bool Hands::Place(const ChipModel& model, const Location& cell) {
    const auto menu = Reach<SubFormBuild>("Build");
    if (menu->currentCategory_ != model.category_) ChooseRow(SubFormBuild::kTabList, model.category_);
    // Looked up after the tab is chosen, because the cards depend on it. A model without a card
    // gives -1, and TapRow throws.
    const int card = RowWith(menu->cards_, &model, &SubFormBuild::Card::model);
    for (int taps = 0; taps < 3 && IsOpen("Build") && !menu->IsFinished(); ++taps) {
        Reach("Build");
        TapRow(SubFormBuild::kModelList, card);
    }

    // A tap takes the cursor to the cell, and the next one confirms.
    const GameForm& main = GameForm::GetInstance();
    // The map itself decides whether it worked, not the number of taps, so the loop ends as soon
    // as the model stands there.
    const auto isBuilt = [&] { return GameForm::Map().Mapchip(cell.Xi, cell.Yi)->Model() == &model; };
    for (int taps = 0; taps < 4 && !isBuilt() && main.IsBuilding(); ++taps) {
        // A message may have opened after the last tap, and TapWorld would throw on it.
        AnswerUntil([] { return support::Game::Top<GameForm>() != nullptr; });
        const Point at = GameForm::Map().GetCellCenter(cell);
        if (IsOnButton(game.ToView(at))) LookAt(at);  // it would build where the cursor is
        if (!TapWorld(at)) break;
        game.Frames(10);
    }
    return isBuilt();
}

/// About the middle, wherever the last tap has left the mouse.
void Hands::ZoomOut() {
    constexpr int kWideEnough = 60;
    const std::string middle =
        std::to_string(host::display::Width() / 2) + " " + std::to_string(host::display::Height() / 2);
    for (int turns = 0; turns < 12 && IsPlaying() && GameForm::GetCamera().Zoom() > kWideEnough; ++turns) {
        // The mouse is moved before the wheel turns, in pixels of the display and not of the view.
        game.Input("1 move " + middle + "\n2 wheel -1");
        game.Frames(4);
    }
}

}  // namespace game::playthrough
