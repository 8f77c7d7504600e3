#pragma once

#include "game/formkit/Key.h"
#include "game/formkit/effects/EffectSelect.h"

#include <optional>
#include <span>
#include <vector>

namespace MyFormEditor {

class ScrollList;

enum class RESULT_ONCLICK { NONE, CHANGE_SELECT, SELECTED };

/// Something that the keys can reach, by the screen's coordinates.
struct KeyFocusRect {
    enum OPTION {
        NONE,
        SCROLL_BAR,  // the select key lets the arrows scroll its list
        LABEL,       // without the frame
    };
    /// What a key to one side does in place of moving.
    struct Forced {
        bool nextPage = false;
        Key::ID key = Key::MAX;
        CUSTOM_KEY_ID customKey = CUSTOM_KEY_ID::MAX;
    };

    Rect area{};   // for a whole list, its first cell
    int uId = -1;  // -1: it is never reached
    Key::ID keyId = Key::MAX;
    CUSTOM_KEY_ID customKeyId = CUSTOM_KEY_ID::MAX;
    ScrollList* scrollList = nullptr;
    int scrollListElementId = -1;  // -1: the whole list
    OPTION option = NONE;
    bool isHiddenKeyFocusAfterSelect = false;
    bool isSelectByFocus = false;
    Forced left{}, right{};
    /// LEFT, UP, RIGHT, DOWN: the focus may leave it that way.
    std::array<bool, 4> isEnableMoveToOtherFocus{true, true, true, true};

    /// With the row added.
    CUSTOM_KEY_ID CustomKeyId() const;
    bool HasKey() const { return keyId != Key::MAX || customKeyId != CUSTOM_KEY_ID::MAX; }
    bool IsRow() const { return scrollList && scrollListElementId != -1; }
    bool CanLeave(Key::ID key) const {
        return !Key::IsDirection(key) || isEnableMoveToOtherFocus[key - Key::LEFT];
    }
};

/// What a screen may say about the way of its focus. `current` is null while there is none.
class KeyFocusOwner {
  public:
    /// True: it has chosen `next` itself, or nothing.
    virtual bool OnNextFocus(std::span<const KeyFocusRect> /*list*/, const KeyFocusRect* /*current*/,
                             Key::ID /*keyId*/, std::optional<KeyFocusRect>& /*next*/) {
        return false;
    }
    /// The same by the element's uid; -1 leaves it to the search.
    virtual int GetNextFocusUid(const KeyFocusRect* /*current*/, Key::ID /*keyId*/) { return -1; }
    virtual void OnChangedKeyFocus(const KeyFocusRect& /*keyFocusRect*/) {}

  protected:
    ~KeyFocusOwner() = default;
};

/// The mark that the arrow keys move over a screen. A key is noted by OnTouch, the next draw tells what can
/// be reached, and the Update after it moves the mark. Within a list, the list moves it.
class KeyFocus {
  public:
    explicit KeyFocus(KeyFocusOwner* owner = nullptr);
    KeyFocus(const KeyFocus&) = delete;
    KeyFocus& operator=(const KeyFocus&) = delete;

    // --- Each draw of the screen -------------------------------------------------------------------------

    void BeginRects() { rects_.clear(); }
    void AddRect(const KeyFocusRect& rect) { rects_.push_back(rect); }
    /// The mark follows its element, and leaves one that has gone.
    void EndRects();
    std::span<const KeyFocusRect> ListKeyFocusRects() const { return rects_; }
    void Draw(Graphics& g);
    void DrawRect(Graphics& g);

    // --- Each update -------------------------------------------------------------------------------------

    /// Gives the rectangle that the select key chooses.
    std::optional<KeyFocusRect> OnTouch(Key::ID keyId, bool isFirst = false);
    /// Scrolls the list whose bar is being driven.
    void OnKeyRepeat(Key::ID keyId);

    struct Result {
        std::optional<KeyFocusRect> chosen;
        bool isLooped = false;                   // it went over the edge, which turns the page
        bool isChangedScrollListSelect = false;  // a row counts as chosen
        int selectScrollListId = -1;             // the row that became the selected one
    };
    Result Update(bool isChangePageByKeyFocusOut = false);

    /// Shows the mark where it was, or else at the first element, for a player who uses the keys.
    void Appear();
    /// The next time it begins at that element, or with -1 at the first one.
    void ResetFocus(int uidFocus = -1);
    /// True when a list that it entered counts its row as chosen.
    bool SetFocus(const KeyFocusRect& next, Key::ID keyId = Key::MAX);
    /// The nearest one that way; with a band, only among those beside it.
    std::optional<KeyFocusRect> GetNextFocus(const Rect* band, Key::ID keyId) const;
    /// Brings the far end of a row's list into view; false when it is there.
    bool AutoScroll(const KeyFocusRect& next) const;
    int GetFocusUId() const { return RectFocus ? RectFocus->uId : -1; }
    bool IsForceNextPageOnTouchLeft() const { return RectFocus && RectFocus->left.nextPage; }
    bool IsForceNextPageOnTouchRight() const { return RectFocus && RectFocus->right.nextPage; }

    static inline bool IsShowKeyFocusRectInScrollList = true;

    bool IsEnable = true, IsVisible = false;
    bool IsEnterOnly = false;  // it is never drawn, and what it reaches is chosen
    bool IsShowFinger = true, IsShowRect = true;
    bool IsScrollListScrollLeftRight = false, IsScrollListScrollUpDown = false;  // these keys aren't for it
    bool IsUseHitCheckInNextFocus = true;
    bool IsWindowAutoScale = false;
    int FirstFocusUid = -1;
    std::optional<KeyFocusRect> RectFocus;
    Key::ID KeyId = Key::MAX;  // the last direction

  private:
    const KeyFocusRect* Find(int uid) const;
    const KeyFocusRect* Current() const { return RectFocus ? &*RectFocus : nullptr; }
    void Resolve(Result& result, bool changesPage);
    bool ApplyForcedKey(Result& result);
    std::optional<KeyFocusRect> Search(bool changesPage) const;
    bool AskOwner(std::optional<KeyFocusRect>& next);
    bool StepAlongRows();
    void Land(const KeyFocusRect& next, bool wraps, Result& result);
    Rect BesideTexts(Graphics& g, const Rect& area) const;
    void DrawFinger(Graphics& g, int bob) const;
    void DrawScrollArrows(Graphics& g, int bob) const;

    KeyFocusOwner* form_;
    std::vector<KeyFocusRect> rects_;
    bool isPending_ = false;        // a key waits
    bool isSelectWaiting_ = false;  // so does the select key, for where that one leads
    bool isGathered_ = false;       // and a draw has passed since
    bool isSelectingScrollBar_ = false, isAutoScroll_ = false;
    int animCounter_ = 0, fingerCounter_ = 0;
    EffectSelectKeyFocus effectSelect_;
};

}  // namespace MyFormEditor
