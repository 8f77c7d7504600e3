#pragma once

#include "base/types/Color.h"
#include "game/formkit/State.h"
#include "game/formkit/effects/EffectSelect.h"
#include "game/formkit/lists/KeyFocus.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

namespace MyFormEditor {

/// The scrolling, the selection and the key focus of a grid of cells, which its owner draws. It scrolls by
/// lines: rows, or the columns of a horizontal list. Cells are numbered line by line.
class ScrollList {
  public:
    enum class STATE { START, STAY, PUSH, DRAG, DRAG_BAR, AUTO_SCROLL };
    using RESULT_ONCLICK = MyFormEditor::RESULT_ONCLICK;
    /// Where the keys go on after the last line: at the top of the view, at the top of the list, nowhere.
    enum LoopKindByButtonId { SCROLL_DISP_NUM, SCROLL_ALL_NUM, NOT_SCROLL };
    /// A touch selects as it goes down, or as it is lifted.
    enum SELECT_TYPE { DOWN, UP };
    enum OrientationId { Vertical, Horizontal };

    /// A press that moves further is a drag.
    static constexpr int DRAG_ASOBI_DISTANCE = 10;
    static constexpr int kOpeningFrames = 14;

    struct BarColors {
        int bar, border, back;
    };
    static constexpr BarColors kDefaultBar{Color(235, 122, 0), Color(227, 227, 227), Color(201, 182, 146)};

    struct Setup {
        int dispXNum = 1, dispYNum = 1;
        int elementWidth = 0, elementHeight = 0;
        OrientationId orientation = Vertical;
        int allNum = 0;
        KeyFocus* keyFocus = nullptr;
        int uid = -1;
        int maxSizeEffectSelect = EffectSelect::DEFAULT_MAX_SIZE;
    };
    explicit ScrollList(const Setup& setup);

    // --- Shape -------------------------------------------------------------------------------------------

    /// An allNum of -1: every cell is in use. A selection beyond the items is dropped.
    void SetNum(int xNum, int yNum, int allNum = -1);
    /// With as many lines as the items need, and scrolling if they don't fit.
    void SetItemCount(int count);
    int GetItemCount() const { return allNum_; }
    int GetMaxNum() const { return XNum * YNum; }
    bool IsHorizontal() const { return Orientation == Horizontal; }
    bool IsMultiCoumn() const { return Across() > 1; }
    int Lines() const { return IsHorizontal() ? XNum : YNum; }
    int ShownLines() const { return IsHorizontal() ? dispXNum : dispYNum; }
    /// The cells of a line.
    int Across() const { return std::max(IsHorizontal() ? YNum : XNum, 1); }
    int LineHeight() const { return std::max(IsHorizontal() ? elementWidth : elementHeight, 1); }
    int GetAreaWidth() const { return dispXNum * (elementWidth + columnSpace) - columnSpace; }
    int GetAreaHeight() const { return dispYNum * (elementHeight + lineSpace) - lineSpace; }

    void SetPadding(int left, int right, int top, int bottom) { padding_ = {left, top, right, bottom}; }
    void SetStartTouchId(int startId) { startTouchId_ = startId; }
    void SetMaxPageNum(int maxPage) { maxPageNum_ = maxPage; }
    /// Where it is on the screen.
    void SetTouchRect(const Rect& touchRect) { touchRect_ = touchRect; }
    const std::optional<Rect>& AllRect() const { return touchRect_; }
    /// A cell from the list's corner, as it is scrolled now.
    Rect GetCell(int elementId) const;
    int GetElementY(int elementId) const { return touchRect_ ? touchRect_->y + GetCell(elementId).y : 0; }

    // --- Scrolling. The offset is in pixels: 0 at the start, negative further on. ------------------------

    int GetScroll() const { return touchScroll_; }
    int GetMaxScroll() const {
        const int length = Along(GetAreaWidth(), GetAreaHeight()) + GetMaxScrollNum() * LineHeight();
        return std::max(length - SeenLength(), 0);
    }
    /// The first line in view, and the last one that can be.
    int GetScrollNum() const { return -(touchScroll_ / LineHeight()); }
    int GetMaxScrollNum() const { return std::max(Lines() - ShownLines(), 0); }
    /// The first item in view, and the one after the last.
    int GetTopContentsNum() const { return Across() * GetScrollNum(); }
    int GetLastContentsNum() const { return Shown() >= allNum_ ? allNum_ : Shown() + GetTopContentsNum(); }
    bool IsScrollStart() const { return touchScroll_ >= 0; }
    bool IsScrollEnd() const { return touchScroll_ <= -GetMaxScroll(); }
    STATE GetState() const { return state_.Get(); }

    /// To a line at once; gives the pixels that it moved.
    int SetScroll(int contentsNum);
    /// By lines; true when that led round to the other end.
    bool AddScroll(int addNum);
    void GotoScrollStart() { touchScroll_ = 0; }
    void GotoScrollEnd() { touchScroll_ = -GetMaxScroll(); }
    /// To a line, smoothly.
    void RequestAutoScroll(int scrollId);
    /// Keeps the item of a list of one column a line away from the ends of the view.
    int SetScrollForKeyFocus(int elementId);
    /// Scrolling goes with the bar.
    void SetDrawsScrollBar(bool draws);
    void SetEnableScrollBar(bool isEnable) { isScrollEnable_ = isEnable; }
    bool IsDrawScrollBar() const { return isDrawsScrollBar_; }

    // --- Selection ---------------------------------------------------------------------------------------

    /// -1 for none.
    int GetSelectId(bool isPlusStartTouchId = false) const;
    /// Scrolls on until it is in view, never back. -1 also gives up the key focus.
    void SetSelectId(int selectId);
    bool IsFocseRelaseSelect() const;

    // --- Each frame --------------------------------------------------------------------------------------

    /// True when it is at rest.
    bool Update(bool isTouchEnable, bool isTopForm);
    /// Any touch of the screen.
    RESULT_ONCLICK OnTouchEvent(const TouchEvent& e);
    /// The item at a point of the screen, or -1.
    int GetTouchId(int x, int y) const;
    RESULT_ONCLICK UpdateSelect(const TouchEvent& e);
    void OnTouchList(const TouchEvent& e);
    int GetTouchingElementIndex() const { return touchingElementIndex_; }

    void AddTouch(Graphics& g);
    /// The frame around the selected cell.
    void Draw(Graphics& g) const;
    /// The bar can be touched `padding` around it.
    void DrawScrollBar(Graphics& g, int x, int y, const BarColors& colors = kDefaultBar, int padding = 4);
    /// Fills the cell that is being selected, for a list drawn at (x, y).
    void DrawBg(Graphics& g, int x, int y, int color) const;
    /// Track, knob and border. The knob lies `knobAt` from the start; it has none for a size of 0.
    static void DrawBar(Graphics& g, const Rect& track, bool horizontal, int knobAt, int knobSize,
                        const BarColors& colors);
    static int GetScrollBarSize(int height, int maxNum, int numView);

    // --- Keys --------------------------------------------------------------------------------------------

    bool IsKeyFocus() const { return isKeyFocus_; }
    void SetIsKeyFocus(bool holds);
    void SetKeyFocus(KeyFocus* keyFocus) { keyFocus_ = keyFocus; }
    int KeyFocusId() const { return keyFocusId_; }
    void SetKeyFocusId(int id);
    /// To the nearest cell in view.
    void SetKeyFocus(int keyFocusId);
    void SetKeyFocusLast() { SetKeyFocus(allNum_ - 1); }
    int GetMaxFocus() const;
    /// Puts the screen's mark on the list's.
    RESULT_ONCLICK UpdateKeyFocus();
    /// The same cell on the screen, without its padding.
    Rect GetFocusArea() const;
    RESULT_ONCLICK OnClickNew(Key::ID keyId);
    bool OnClick(Key::ID keyId) { return OnClickNew(keyId) == RESULT_ONCLICK::SELECTED; }
    /// Comes in again after a key led out. True when the cell then counts as chosen.
    bool UpdateFocusId(Key::ID keyId, RESULT_ONCLICK& resultClick);

    // --- A cursor of its own, over dispYNum elements in lines of XNum ------------------------------------

    void SetElementsMaxNum(int n) {
        if (std::exchange(dispYNum, n) != n) EffectData.assign(n, {});
    }
    int GetCursorIndex() const { return cursor_.x + XNum * cursor_.y; }
    void SetCursorIndex(int index) { cursor_ = {port::Remainder(index, XNum), port::Divide(index, XNum)}; }
    int GetColumnsNum() const { return port::Divide(dispYNum, YNum); }
    int GetLinesNum() const { return XNum == 0 ? 0 : (dispYNum + XNum - 1) / XNum; }
    int GetLineElementsNum(int lineNo) const;
    int GetCurrentLineElementsNum() const { return GetLineElementsNum(cursor_.y); }
    int GetCurrentColumnElementsNum() const;

    // --- Settings ----------------------------------------------------------------------------------------

    int XNum = 0, YNum = 0;  // all columns and rows
    int dispXNum, dispYNum;  // those in view
    int elementWidth, elementHeight;
    int lineSpace = 0, columnSpace = 0;       // between the cells in view
    int listAreaWidthMax, listAreaHeightMax;  // how much of them is seen
    OrientationId Orientation;
    int UId;
    int ScrollBarSize = 6;
    SELECT_TYPE SelectType = UP;
    LoopKindByButtonId LoopKind = SCROLL_DISP_NUM;
    bool isShowSelectEffect = true;    // without it no cell can be chosen
    bool isOneTouchSelect = false;     // else a first touch selects and a second one chooses
    bool isAutoSelectKeyFocus = true;  // the selection follows the keys
    bool isAutoSelected = false;       // and that counts as choosing
    bool IsEnableInputBySelectButton = true;
    bool IsGotoOutFocusWhenLoop = false;  // the keys leave at the end of a line instead of going round
    bool IsDesselectWhenOutForcus = false;
    bool IsKeyFocusSelectEnableOverAllNum_ = false;
    std::array<bool, 4> isEnableMoveToOtherFocus{true, true, true, true};  // LEFT, UP, RIGHT, DOWN
    std::function<void(Key::ID)> OnLoopedKeyFocus_;                        // a key reached the end of a line

    int SelectedId = -1;  // writing it has no other effect
    int SelectingId = -1;
    std::vector<MyFormEditor::EffectData> EffectData;  // how each row in view comes in

    struct Padding {
        int left = 0, top = 0, right = 0, bottom = 0;
    };
    // Nothing in this game uses these.
    Padding Margin;
    int listAreaOffsetX = 0, listAreaOffsetY = 0, scrollBarOffset = 3, touchOptionFlag = 5;

  private:
    int Shown() const { return dispXNum * dispYNum; }
    int Along(int x, int y) const { return IsHorizontal() ? x : y; }
    int SeenLength() const { return Along(listAreaWidthMax, listAreaHeightMax); }
    Rect Padded(const Rect& cell) const;
    void AddCellTouch(Graphics& g, int id) const;

    RESULT_ONCLICK Press(const TouchEvent& e);
    RESULT_ONCLICK Release(const TouchEvent& e);
    void Follow(const TouchEvent& e);
    /// By how many pixels it was pulled over.
    int PastEnd() const;
    void Drag(int position);
    void DragBar(int position);
    void UpdateMotion();
    int GetAutoScrollTarget() const;

    RESULT_ONCLICK FollowKeyFocus();
    RESULT_ONCLICK PressSelect();
    // They give true when the move leads out of the list.
    bool MoveToLine(bool forward);
    bool MoveInLine(bool forward, Key::ID keyId);
    void WrapLines(bool forward);

    State<STATE> state_;
    int allNum_ = 0, startTouchId_ = 0, maxPageNum_ = 1;
    Padding padding_;
    std::optional<Rect> touchRect_;
    Rect touchRectBar_;
    int barStart_ = 0;
    bool isTouchEnable_ = true, isDrawsScrollBar_ = true, isScrollEnable_ = true;

    int touchScroll_ = 0;
    int oldPos_ = 0;                     // of the finger
    int frameDrag_ = 0, dragSpeed_ = 0;  // how far it dragged in this frame, and in the last
    int startAutoScroll_ = 0, endAutoScroll_ = 0, requestScroll_ = -1;
    int touchingElementIndex_ = -1;

    EffectSelect effectSelect_;
    KeyFocus* keyFocus_;
    int keyFocusId_ = -1;
    bool isKeyFocus_ = false;
    Pos cursor_;
};

}  // namespace MyFormEditor
