#pragma once

#include "base/app/forms/FormBase.h"
#include "base/input/Keys.h"
#include "base/input/TouchEvent.h"
#include "base/port/Core.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"
#include "base/types/Size.h"

namespace tarvex {

class SurfaceBase;

/// The base of the forms that the library brings along: it counts its steps, sees the touches of the game's
/// surface first, and keeps one selected index that touch areas read and write.
class LibraryFormBase : public FormBase {
  public:
    static constexpr int ID_DLGCMD = 2, ID_ARROW = 18;  // touch areas: buttons and arrows
    /// Kinds of touch values, in the high half: the low half is a key's number to click, or the index to
    /// select.
    static constexpr int VALUE_KEY = 0x10000, VALUE_SELECT = 0x20000;

    explicit LibraryFormBase(int id) : FormBase(id) {}

    Text ClassName() const override { return u"LibraryFormBase"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;
    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    /// Translates; the argument, a number or texts joined by TABs, fills "<0>", "<1>" …
    static Text LT(const Text& text, const auto&... argument) { return Language::LT(text, argument...); }
    /// Fills them without translating.
    static Text Replace(const Text& text, const Text& arguments) {
        return StringUtil::Replace(text, arguments);
    }
    static Text Replace(const Text& text, const Text& oldStr, const Text& newStr) {
        return newStr ? text.Replace(oldStr, newStr) : text;
    }

  protected:
    /// False: the event ends here.
    virtual bool OnTouchEvent(TouchEvent& e);
    void OnTouchDlgCmd(int type, int v, TouchEvent& e);
    void OnTouchArrow(int type, int v, TouchEvent& e);

    static constexpr int Tv(int type, int value) noexcept { return type | (value & 0xFFFF); }
    static int Join(int type, int v) noexcept;
    /// The top form, whose values these read and write unless they are told others.
    static TouchValueAccessor& GetTouchValueAccessor();
    static int Get(int type);
    static int Get(TouchValueAccessor& va, int type);
    static void Set(int value, const TouchComponent& c);
    static void Set(int type, int value, const TouchComponent& c);
    static void Set(TouchValueAccessor& va, int value, const TouchComponent& c);
    static void Set(TouchValueAccessor& va, int type, int value, const TouchComponent& c);
    static int GetKey(const TouchComponent& c, int defaultKey);

    /// Areas for this frame, only while this is the top form. Without a place: all of the screen.
    static void AddTouch(int ID, int x, int y, int w, int h, int value, Ref<TouchOption> option);
    static void AddTouch(Graphics& g, int ID, int x, int y, int w, int h, int value, Ref<TouchOption> option);
    static void AddTouch(int ID, Ref<TouchOption> option);

    /// The soft key with that label, or the key (0 for none), was pressed.
    static bool IsPushSoftLabel(const Text& softlabel, int key = 0);

    // What library forms have in common. Sizes are units of the game.

    static Size ScreenSize();
    /// Of the part of the screen that the form is drawn into.
    static Size AreaSize(const Graphics& g);
    /// When the key fires, moves the selection round a list.
    bool MoveSelect(int key, int step, int count);
    /// Darkens what lies below.
    static void FillScreen(Graphics& g, int alpha);
    /// In the title bar of a window that begins at y.
    static void DrawTitle(Graphics& g, const Text& title, int x, int y);
    static void DrawButton(Graphics& g, const Text& caption, int x, int y, int width, bool selected);
    static void DrawCaption(Graphics& g, const Text& caption, int x, int y, int width, int height,
                            bool selected, int lineSpace = 6);

    Ref<SurfaceBase> view_;  // the game's, or null
    int update_ = 0, draw_ = 0;
    int select_ = 0;
};

}  // namespace tarvex
