#pragma once

#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/LibraryFormBase.h"
#include "base/port/Core.h"
#include "base/types/Size.h"

#include <memory>

namespace tarvex {

class TextLayout;

/// A message with buttons in a row or a column, drawn by the game. Read its answer when it has left the
/// stack.
class DialogForm : public LibraryFormBase {
  public:
    static constexpr int NO_RESULT = -99;

    /// The captions are joined by commas; null for those of the type.
    DialogForm(int type, Text title, Text message, const Text& cmds, bool cmdsVertical = false);
    ~DialogForm() override;

    /// On top of the application's forms.
    static Ref<DialogForm> Start(int type, const Text& title, const Text& message, const Text& cmds);
    /// No dialog form is on top.
    static bool IsEnd();
    /// The last answer of any dialog form.
    static int GetResult() noexcept { return dialogResult_; }
    /// This one's: a button's code, -1 when the player backed out, NO_RESULT before.
    int Result() const noexcept { return result_; }
    /// It has left the stack, answered or not.
    bool IsClosed() const noexcept { return closed_; }

    /// The line space -1 follows from the message.
    void ResizeWindow(int windowW, int windowH, int lineSpace = -1);
    void SetDrawBG(bool draw) noexcept { bgDraw_ = draw; }
    void Decide();
    void Back();

    Text ClassName() const override { return u"DialogForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;

  private:
    static constexpr int FRAME_MAX = 24, BUTTON_H = 21, DEFAULT_WINDOW_W = 200;
    static constexpr int BUTTON_PADING = 6;

    void Answer(int result);
    void CountRemoval();
    int Count() const noexcept { return static_cast<int>(buttons_.captions.size()); }
    int CountLines() const;
    int LineSpace() const;
    int ButtonBlockHeight() const;
    void DrawButtons(Graphics& g, int x, int bottom);

    static inline int dialogResult_ = NO_RESULT;

    int frame_ = 0;
    int removeCount_ = 0;  // presses of the key 0
    bool end_ = false, closed_ = false;
    bool bgDraw_ = true, cmdsVertical_;
    int result_ = NO_RESULT;
    Text title_, message_;
    std::unique_ptr<TextLayout> textLay_;
    int buttonWidth_ = 0;
    Dialog::Buttons buttons_;
    Size windowSize_, messageSize_;
};

}  // namespace tarvex
