#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"

#include <cstdint>
#include <vector>

namespace tarvex {

class Graphics;

/// Two dialogs that the application draws over the whole game: one in which the player enters a line of text,
/// and one with a message and buttons. While one is open, the forms get no touches.
class GuiDialogs {
  public:
    GuiDialogs(const GuiDialogs&) = delete;
    GuiDialogs& operator=(const GuiDialogs&) = delete;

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
    const Text& GetGUI_InputText() const noexcept { return inputText_; }
    /// Neither dialog has any.
    static std::vector<Text> GetGUI_ResultTexts() { return {}; }
    /// The escape key.
    void CancelGUI_Dialog();

  protected:
    GuiDialogs() = default;
    virtual ~GuiDialogs();

    /// Takes the keys; true when the dialog ended by that.
    bool UpdateGUI();
    /// Takes what is typed and touched, and draws the dialog.
    void DrawGUI();
    /// Fixes the sizes before each drawing; derive it for another style.
    virtual void InitGUI(float scale);

    /// Sizes of the fonts.
    struct Style {
        int input, button, label, message;
    };
    Style style_{20, 20, 20, 12};

  private:
    static constexpr int LABEL_H = 42, BUTTON_W = 80, BUTTON_H = 32;
    static constexpr int INPUTFIELD_W = 200, INPUTFIELD_H = 26, OFFSET = 12, BOX_W = 240;
    static constexpr int BOX_H = LABEL_H + INPUTFIELD_H + 2 * OFFSET + BUTTON_H, MESSAGE_BOX_H = 160;
    static constexpr int GUI_MODE_NONE = 0, GUI_MODE_INPUT = 1, GUI_MODE_DIALOG = 2;

    void Start(int mode);
    bool UpdateGUI_InputField();
    bool UpdateGUI_Dialog();
    void DrawGUI_InputField(Graphics& g, float scale);
    void DrawGUI_Dialog(Graphics& g, float scale);
    void DrawMessage(Graphics& g, const RectF& area, float scale);
    void EndGUI(int result);
    void TypeText();

    int guiMode_ = GUI_MODE_NONE;
    int guiSelect_ = 0;  // the text field 0, cancel 1, OK 2; or the button
    int guiResult_ = 0;
    float scroll_ = 0;            // pixels of the message above its area
    int typedFrame_ = -1;         // whose text is taken
    std::int64_t nextErase_ = 0;  // while the backspace key is held
    Text inputTitle_ = u"Title", inputText_ = u"Empty", inputPositive_ = u"OK", inputNegative_ = u"Cancel";
    std::vector<Text> inputButtonsText_;
    std::vector<int> inputButtonsResult_;
};

}  // namespace tarvex
