/*
 * Draws the store's button together with its touch area, and inverts white glyphs. DrawButton
 * returns at once in other builds or without a face. It asks the current surface whether the
 * button is touched, draws the face accordingly, registers the area through the caller's method
 * and finally places a hint on the canvas.
 */
#include "base/input/SteamInputManager.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/resources/Image.h"
#include "base/resources/Seb.h"
#include "base/resources/Tarvexlib.h"

#include <algorithm>

namespace tarvex::SteamInputManager {
namespace {

constexpr int kTouchValue = 20211130, kHintId = 24, kHintOffset = 14;

void DrawFace(Graphics& g, Seb& face, int x, int y, bool touched) {
    // Pushed whether touched or not, because the pop at the end runs in both cases.
    g.PushBlendMode();
    if (touched) g.SetBlendMode(Graphics::BLEND_COLOR, 255, 255, 255, 128);
    const float scale = touched ? 0.55f : 0.5f;
    g.PushMatrix(Matrix::Scale(scale, scale));
    const Finally pop([&] {
        g.PopMatrix();
        g.PopBlendMode();
    });
    face.Draw(g, static_cast<float>(x), static_cast<float>(y));
}

}  // namespace

void Button::CreateVisibility(Image& img) {
    constexpr int kWhite = 230;
    const int width = img.GetWidth(), height = img.GetHeight();
    std::vector<host::Pixel> pixels = img.GetPixels(0, 0, width, height);
    for (host::Pixel& p : pixels) {
        if (p.a == 0) continue;
        // The pixels are a copy written back only after the loop, so one darker pixel leaves the
        // image as it was, even if earlier ones are already inverted. 230 would become 25, and 255
        // becomes 0.
        if (std::min({p.r, p.g, p.b}) < kWhite) return;
        for (std::uint8_t* channel : {&p.r, &p.g, &p.b})
            *channel ^= 0xFF;
    }
    img.SetPixels(0, 0, width, height, pixels);
    img.Apply();
}

void DrawButton(Graphics& g, int x, int y, int id, const AddTouchDelegate& method) {
    if (Config::APPLI_TYPE != Config::APPLITYPE_STEAM) return;
    const Ref<Seb> face = Tarvexlib::GetSeb(Tarvexlib::STEAM_BUTTON);
    if (!face) return;
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    DrawFace(g, *face, x, y, port::Checked(SurfaceManagerBase::CurrentSurface()).CheckTouch(id, kTouchValue));

    const Sprite sprite = face->GetSprite(0, 0);
    // Halved like the face at rest: a sprite 120 wide gets an area of 60. The value must be the
    // one that CheckTouch is asked for above, or the button never looks touched.
    method(g, id, x - sprite.TransX / 2, y + sprite.TransY / 2, sprite.W / 2, sprite.H / 2, kTouchValue,
           TouchOption::Create()->OnTouchEvent([](TouchEvent&) {}));
    const float ratio = port::Checked(IApplication::GetCurrentApp()).GetScaleRatio();
    const auto hint = [ratio](int units) {
        // With a ratio of 250, 54 units give 250 * (54 - 14) / 100 = 100.
        return ToInt(ratio * static_cast<float>(units - kHintOffset) / 100);
    };
    Canvas::GetInstance().SetJoystickButtonDraw(Canvas::JOYSTICK_INDEX_ZL, hint(x), hint(y), kHintId, 100);
}

}  // namespace tarvex::SteamInputManager
