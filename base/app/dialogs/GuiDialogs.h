#pragma once

#include "base/app/dialogs/TextField.h"
#include "base/port/Core.h"
#include "host/MessageBox.h"

#include <array>
#include <optional>
#include <vector>

namespace tarvex {

class Graphics;

/// Two dialogs that the application draws over the whole game: one in which the player enters a line of text,
/// and one with a message and buttons. While one is open, the forms get no touches.
class GuiDialogs {
  public:
    GuiDialogs(const GuiDialogs&) = delete;
    GuiDialogs& operator=(const GuiDialogs&) = delete;

    /// Lines of the title below its first one stand above the field.
    void StartGUI_Input(const Text& title, const Text& text, int mode, const Text& positive,
                        const Text& negative);
    /// The captions are joined by commas; null for those of the type, see Dialog.
    void StartGUI_Dialog(int type, const Text& title, const Text& msg, const Text& cmds);

    bool IsGuiOpen() const noexcept { return guiMode_ != GUI_MODE_NONE; }
    /// None is open, or it ends now.
    bool IsEndGUI() { return !IsGuiOpen() || UpdateGUI(); }
    /// Shows it over an empty screen, in frames of its own, until it is answered. It counts as cancelled when
    /// the program ends or nobody is there to answer.
    void WaitForGUI();
    /// 1 for OK and 2 for cancel, or the code of the button; 0 while it is open.
    int GetGUI_Result() const noexcept { return guiResult_; }
    const Text& GetGUI_InputText() const noexcept { return field_.GetText(); }
    /// Neither dialog has any.
    static std::vector<Text> GetGUI_ResultTexts() { return {}; }
    /// Closes it with that result.
    void EndGUI(int result);
    /// The escape key.
    void CancelGUI_Dialog();
    /// What the player types is still being composed by the input method.
    static bool ImeComposition();

  protected:
    GuiDialogs() = default;
    virtual ~GuiDialogs();

    /// Takes what is typed and touched, once a frame; true when the dialog ended by that.
    bool UpdateGUI();
    void DrawGUI();

  private:
    static constexpr int GUI_MODE_NONE = 0, GUI_MODE_INPUT = 1, GUI_MODE_DIALOG = 2;
    enum Part { FIELD, NEGATIVE, POSITIVE, PARTS };  // from the top and the left

    void Start(int mode);
    /// What was chosen in the panel: a button, or FIELD for none.
    Part UpdateGUI_InputField();
    Part TakePanelKeys();
    void DrawGUI_InputField(Graphics& g);

    int guiMode_ = GUI_MODE_NONE;
    int guiSelect_ = FIELD;
    int guiResult_ = 0;
    int polledFrame_ = -1;
    bool waitsForKeys_ = false;  // the key that opened it is still held

    TextField field_;
    Text inputTitle_ = u"Title";
    std::array<Text, PARTS> inputButtonsText_;
    std::array<host::gpu::RectF, PARTS> places_{};  // on the screen
    host::dialogs::Press press_;

    std::optional<host::dialogs::MessageBox> message_;
    std::vector<int> inputButtonsResult_;
};

}  // namespace tarvex
