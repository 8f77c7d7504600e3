/*
 * Shows a help page about the cursor mode of a controller over the darkened screen. Start pushes
 * the form, Update moves the animation on and closes it, and Draw paints it and registers the
 * touch that OnTouchEvent looks for.
 */
#include "base/app/dialogs/ControllerForm.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"

#include <utility>

namespace tarvex {

void ControllerForm::Start() {
    // The flag is set before the push, so further calls do nothing while it stays set.
    if (std::exchange(disp, true)) return;
    port::Checked(port::Checked(IApplication::GetCurrentApp()).GetFormManager()).Push(Make<ControllerForm>());
}

bool ControllerForm::Init() {
    LibraryFormBase::Init();
    frame_ = 0;
    SetSoftLabel(u"", u"戻る");
    return true;
}

bool ControllerForm::Update() {
    LibraryFormBase::Update();
    frame_ = (frame_ + 1) % FRAME_MAX;
    Canvas& canvas = Canvas::GetInstance();
    // Leaving the cursor mode closes the page too. The label has to be the same text as in Init,
    // or the soft key would not be recognised.
    if (!canvas.IsScreenCursor() || canvas.CheckKeyPulse(Canvas::KEY_SELECT) || IsPushSoftLabel(u"戻る"))
        Pop();
    return true;
}

bool ControllerForm::OnTouchEvent(TouchEvent& e) {
    if (e.component && e.component->id == ID_DLGCMD) OnTouchDlgCmd(e.type, e.component->value, e);
    return false;
}

void ControllerForm::Draw(Graphics& g) {
    LibraryFormBase::Draw(g);
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    FillScreen(g, 128);
    const Size screen = ScreenSize();
    // Centres an area of 310 by 170: a screen of 480 by 320 puts its corner at 85, 75.
    const auto x = static_cast<float>(screen.Width / 2 - 155), y = static_cast<float>(screen.Height / 2 - 85);
    Tarvexlib::DrawSeb(g, x, y, Tarvexlib::SCREEN_CURSOR, 0, 0);
    TextLayout::Draw(
        g,
        Language::TranslateText(u"<btn=10>ボタンを押すとカーソルモードになります。<br><btn=16,1>/<btn=29,0>で"
                                u"カーソルを移動して<br><btn=3>/<btn=0>ボタンでタッチしたのと同じ動きをするよ"
                                u"<br>もう一度、<btn=10>ボタンを押すと元に戻ります。"),
        x + 24, y + 16, 263, 80, Graphics::GetColorOfRGB(30, 30, 30), 6, 0);
    // Each picture stays for 12 updates: counts 0 to 11 show picture 0, 12 to 23 picture 1.
    const int frame = frame_ / 12;
    g.PushMatrix(Matrix::Scale(0.5f, 0.5f));
    Tarvexlib::DrawSeb(g, x + 100, y + 120, Tarvexlib::SCREEN_CURSOR, frame, 1);
    g.PopMatrix();
    Tarvexlib::DrawSeb(g, x + 171, y + 102, Tarvexlib::SCREEN_CURSOR, frame, 2);
    AddTouch(ID_DLGCMD, nullptr);
}

}  // namespace tarvex
