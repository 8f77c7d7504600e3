#pragma once

#include "game/screens/base/MyFormBase.h"

#include <vector>

namespace tarvex::framework {
struct WindowInfo;
}

namespace game {

/// What every screen does each frame. With TYPE_DIALOG it is the framework's plain message with buttons.
class SubForm : public MyFormBase, public ThreadInterface {
  public:
    static constexpr FormState TYPE_DIALOG{0, u"TYPE_DIALOG", u"game.SubForm", TfSoftLabel::NONE,
                                           TfSoftLabel::MODORU};

    SubForm() : MyFormBase(FormStyles::Dialog) {}
    explicit SubForm(const FormState& type) : SubForm() { type_ = type; }
    SubForm(const FormState& type, int x, int y) : SubForm(type) { Position = {x, y}; }

    /// The buttons stand between TABs. Its result is the chosen one's index, or -1.
    static Ref<SubForm> MakeDialog(const Text& text, const Text& buttons = u"", int defaultSelect = 0);
    void SetDialog(const Text& text, const Text& buttons);

    Text ClassName() const override { return u"SubForm"; }
    bool Update() override;
    void Draw(Graphics& g) override;

    int GetTouchValue(int type, int index) override;
    void SetTouchValue(int type, int value) override;

    std::any OnThreadExecute(const ThreadMode&, const std::any&) override { return {}; }
    void OnThreadSuccess(const ThreadMode&, const std::any&, const std::any&) override {}
    bool OnThreadFailure(const ThreadMode&, const std::any&, const std::exception_ptr&) override {
        return false;
    }

    // --- For forms that draw a list of `num` rows themselves, `showMax` at a time ------------------------

    /// Moves select_ by the keys and keeps it in view.
    void ScrollControl(int num, int showMax);
    void ScrollUpdate(int num, int showMax) { ScrollUpdate(num, showMax, select_); }
    void ScrollUpdate(int num, int showMax, int row);
    /// The bar beside the window's box.
    void DrawScroll(Graphics& g, const WindowInfo& window, int num, int showMax, int expand,
                    int selectValueType);

    // Touch areas read and write these four.
    int select_ = 0, select2_ = 0;
    int scrollValue_ = 0;  // the first row in view
    int page_ = 0;

    // Free for the screens
    Text text_;
    std::vector<Text> selectButtons_, textAry_;

  private:
    /// Null for the kinds that aren't its own.
    int* FindTouchValue(int type);
    void UpdateDialog();
};

}  // namespace game
