#pragma once

#include "base/graphics/Font.h"
#include "base/port/Core.h"

#include <functional>
#include <memory>
#include <vector>

namespace tarvex {

class DialogForm;

/// A message with buttons: of the platform, where the call waits for the answer, or with Config::GUI_DIALOG a
/// form of the game, where the answer comes later through the handler.
class Dialog : public std::enable_shared_from_this<Dialog> {
  public:
    static constexpr int BUTTON_OK = 1, BUTTON_CANCEL = 2, BUTTON_YES = 4, BUTTON_NO = 8;
    static constexpr int DIALOG_INFO = 0, DIALOG_WARNING = 1, DIALOG_ERROR = 2;
    static constexpr int DIALOG_YESNO = 3, DIALOG_YESNOCANCEL = 4;

    /// The button's code, or -1 when the player backed out.
    using OnFinishMethod = std::function<void(int)>;

    /// The buttons of a type, with their codes. Captions, joined by commas, replace the usual ones; those of
    /// an unknown type answer their index.
    struct Buttons {
        std::vector<Text> captions;
        std::vector<int> results;
    };
    static Buttons GetButtons(int type, const Text& captions);

    /// A message as it is; returns the code of the pressed button, -1 at once while dialogs are forms.
    static int Ask(int type, const Text& title, const Text& msg) {
        const auto dialog = Make<Dialog>(type, title);
        dialog->SetText(msg);
        return dialog->Show();
    }

    /// `Make<Dialog>(type, title)`. Translates the title.
    Dialog(int type, const Text& title);

    /// A text, and after a TAB perhaps a link that is opened after yes or OK. Translates the text.
    void SetText(const Text& msg);
    void SetButtons(std::vector<Text> buttons) { cmds_ = std::move(buttons); }
    /// Kept for the caller: neither way of showing uses them.
    void SetFont(const Font& font) { font_ = font; }
    void SetBackground(int argb) noexcept { background_ = argb; }
    static void SetSoftLabel(int /*key*/, const Text& /*label*/) {}

    /// The button's code; -1 at once while dialogs are forms.
    int Show() { return ShowSelection(); }
    int ShowSelection();
    void Show(OnFinishMethod onFinishMethod);

    /// The last opened of those that are forms of the game, or null; the form manager polls it.
    static Ref<Dialog> Current() { return open_.empty() ? nullptr : open_.back(); }
    /// True once, when it has ended.
    bool Update();

  private:
    void Start();
    void OpenLink(int answer) const;
    Text JoinedCaptions() const;

    static inline std::vector<Ref<Dialog>> open_;  // each above the ones before

    int type_;
    Text title_, msg_ = u"", url_;
    std::vector<Text> cmds_;  // empty: the usual ones
    Font font_;
    int background_ = 0xFF << 24;
    OnFinishMethod onFinishMethod_;
    Ref<DialogForm> form_;
};

}  // namespace tarvex
