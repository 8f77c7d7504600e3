/*
 * Draws picture buttons and turns touches and keys into presses. While a finger is down the
 * picture shrinks over time and lights up, and each draw registers the touch area anew. A press
 * goes through NotePress, which sets IsPressed, asks the handler and leaves a spreading effect on
 * the form. Without a handler that takes the press, IsPressed stays set until CheckPressed reads
 * and clears it. The static Draw functions find or make a button by its name, so its state lasts
 * between draws.
 */
#include "framework/widgets/components/ButtonComponent.h"

#include "base/app/forms/FormBase.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/input/TouchEvent.h"
#include "base/types/Graph.h"
#include "framework/widgets/components/EffectComponent.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

constexpr int kCentered = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
constexpr float kShrink = 3;  // pixels of the mean side

}  // namespace

// --- Both kinds --------------------------------------------------------------------------------------------

ImageButton::ImageButton(tarvex::Text name, RenderContents image, float scale, PressedDelegate press)
    : ComponentBase(std::move(name)), OnPressed(std::move(press)), scale_(scale), image_(std::move(image)) {
    UpdateSize();
}

void ImageButton::SetScale(float scale) {
    scale_ = scale;
    UpdateSize();
}

void ImageButton::SetImage(std::optional<RenderContents> image) {
    image_ = std::move(image);
    UpdateSize();
}

void ImageButton::UpdateSize() {
    // With no picture the last size stays, so taking the picture away doesn't collapse the button.
    if (image_) SetSize(EffectComponent::SizeOf(*image_, scale_));
}

void ImageButton::OnPreDraw(Graphics& /*g*/, SurfaceBase* surface) {
    // A disabled button, or one drawn without a surface, never counts as pushed here.
    IsPushing = Enable && surface && surface->CheckTouch(TfGameView::ID_BUTTON);
}

void ImageButton::OnDraw(Graphics& g, float x, float y, float width, float height) {
    const std::int64_t step = clock_.Next();
    // The time runs up while pushed and back down after release, so a short tap reverses from
    // where it got to: 200 after a hold, then a step of 50 gives 150. The clamp keeps it within
    // the easing's range.
    touchTime_ = std::clamp<std::int64_t>(touchTime_ + (IsPushing ? step : -step), 0, LENGTH);
    const Looks looks = GetLooks();
    float scale = scale_;
    // A button of 60 by 40 has a mean side of 50 and shrinks towards 47 / 50 = 0.94 of its scale.
    // The test for side keeps an empty button from dividing by zero.
    if (const float side = (width + height) / 2; looks.shrink && side > 0)
        scale *= Graph::Easing(1.0f, (side - kShrink) / side, LENGTH, touchTime_, IsPushing ? 80 : -80);

    // Both choices are members of one type, so this binds to the member itself and copies nothing.
    const std::optional<RenderContents>& image = IsPushing && pushingImage_ ? pushingImage_ : image_;
    const float centerX = x + width / 2, centerY = y + height / 2;
    {
        // Fixed once, so that the pop below matches the push.
        const bool dimmed = !Enable;
        if (dimmed) g.PushBlendMode(Graphics::BLEND_LIGHT, 255, 255, 255, 128);
        g.PushMatrix(Matrix::Scale(scale, scale));
        // Runs at the end of this block, before the light is drawn, which then sets up its own
        // matrix from the state that the caller had.
        const Finally pop([&] {
            g.PopMatrix();
            if (dimmed) g.PopBlendMode();
        });
        if (image) EffectComponent::DrawCentered(g, *image, centerX, centerY);
        // The label doesn't depend on the picture: a button without one still shows its text.
        if (Text.Text) Text.Draw(g, centerX, centerY, kCentered);
    }
    // The light is the picture added over itself at the same shrunken scale. The label isn't drawn
    // again, so it keeps its colour.
    if (!IsPushing || !looks.light || !image) return;
    g.PushMatrix(Matrix::Scale(scale, scale));
    g.PushRenderMode(Graphics::OP_ADD, 128, 255);
    const Finally pop([&] {
        g.PopRenderMode();
        g.PopMatrix();
    });
    EffectComponent::DrawCentered(g, *image, centerX, centerY);
}

void ImageButton::NotePress(const PointF& origin) {
    IsPressed = true;
    // IsPressed is set before the call, so the handler sees it as true. A handler that returns
    // true uses up the press, and CheckPressed won't report it.
    if (OnPressed && OnPressed(*this)) IsPressed = false;
    // Chosen after the handler, so a picture that the handler has changed is the one that spreads.
    const std::optional<RenderContents>& image = pushingImage_ ? pushingImage_ : image_;
    // The handler may have closed the form.
    if (!GetLooks().diffusion || !image || !Form) return;
    // The middle of the button, moved by the drawing origin: position 100, width 60 and origin 10
    // give x = 140.
    const PointF center(Position().X + Size().Width * 0.5f + origin.X,
                        Position().Y + Size().Height * 0.5f + origin.Y);
    // Uses scale_ and not the shrunken scale, so the effect starts from the button's full size.
    Form->AddComponent(EffectComponent::MakeDiffusion(nullptr, center, *image, scale_), DisplayModes::Float);
}

// --- ButtonComponent ---------------------------------------------------------------------------------------

ButtonComponent::ButtonComponent(tarvex::Text name, RenderContents image, float scale, int flag,
                                 PressedDelegate press, int key, int shortcutKey)
    : ImageButton(std::move(name), std::move(image), scale, std::move(press)),
      Flag(flag),
      Key(key),
      ShortcutKey(shortcutKey) {
    // Looks only at the argument: setting ShortcutKey later leaves the input mode as it is.
    if (shortcutKey != Keys::None) KeyInputMode = KeyInputModes::Modeless;
}

ImageButton::Looks ButtonComponent::GetLooks() const {
    // The flags switch effects off, so 0 has all three; 5 (1 + 4) leaves only the light.
    return {!(Flag & NotPushingShrink), !(Flag & NotPushingLight), !(Flag & NotPressedDiffusion)};
}

void ButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    // Kept for Press, which runs outside drawing and has no Graphics to ask.
    origin_ = {static_cast<float>(g.GetOriginX()), static_cast<float>(g.GetOriginY())};
    ImageButton::OnDraw(g, x, y, width, height);
    // Without PressEnable the button looks the same but gets no touch area.
    if (PressEnable) TfGameView::AddTouch(&g, TfGameView::ID_BUTTON, x, y, width, height);
}

void ButtonComponent::Press() {
    NotePress(origin_);
    // Comes after the handler and whatever it returned, so a press that the handler has used up
    // still clicks the key.
    if (Key != Keys::None) Canvas::GetInstance().KeyClick(Key);
}

void ButtonComponent::OnUpdate() {
    // A press that nobody has taken yet blocks the shortcut, so it isn't noted twice. Touches have
    // no such test.
    if (!IsPressed && ShortcutKey != Keys::None && Canvas::GetInstance().CheckKeyPulse(ShortcutKey)) Press();
}

// True lets an event go on. Other ids, and touches before the finger is lifted, pass through; the
// lift presses the button and ends the event.
bool ButtonComponent::OnTouchEvent(TouchEvent& e) {
    if (e.component->id != TfGameView::ID_BUTTON) return true;
    if (OnTouch && !OnTouch(e)) return false;
    if (e.type != TouchEvent::TYPE_UP) return true;
    Press();
    return false;
}

Ref<ButtonComponent> ButtonComponent::Draw(Graphics& g, const tarvex::Text& name, float x, float y,
                                           const Ref<Seb>& seb, int frame, const ButtonOptions& options) {
    std::optional<RenderContents> pushing;
    // No pushing picture is made when it would equal the usual one; OnDraw then falls back to
    // that.
    if (options.pushingFrame != -1 && options.pushingFrame != frame)
        pushing.emplace(seb, options.pushingFrame);
    return Draw(g, name, x, y, RenderContents(seb, frame), pushing, options);
}

Ref<ButtonComponent> ButtonComponent::Draw(Graphics& g, const tarvex::Text& name, float x, float y,
                                           const RenderContents& image,
                                           const std::optional<RenderContents>& pushingImage,
                                           const ButtonOptions& options) {
    // The function runs only when the button is made. Picture, scale, flags, label, keys and
    // handler thus come from the first draw under this name, and other values passed later have no
    // effect.
    const Ref<ButtonComponent> button = FindOrCreate<ButtonComponent>(name, [&] {
        const auto made = Make<ButtonComponent>(name, image, options.scale, options.flag, options.onPress,
                                                options.key, options.shortcutKey);
        made->SetPushingImage(pushingImage);
        made->Text = options.label;
        return made;
    });
    const tarvex::SizeF& size = button->Size();
    // Worked out at each draw from the button's size, so the button can move and change its
    // anchor.
    button->SetPosition(Graphics::GetAnchorPositionF(x, y, size.Width, size.Height, options.anchor));
    button->Enable = options.enable;
    button->Draw(g);
    return button;
}

// --- BackButtonComponent -----------------------------------------------------------------------------------

BackButtonComponent::BackButtonComponent(tarvex::Text name, RenderContents image, float scale, int flag,
                                         PressedDelegate press)
    : ImageButton(std::move(name), std::move(image), scale, std::move(press)), Flag(flag) {}

ImageButton::Looks BackButtonComponent::GetLooks() const {
    // There is never a light here, and the values differ from those of ButtonComponent: 2 turns
    // off the diffusion here but the light there.
    return {!(Flag & NotPushingShrink), false, !(Flag & NotPressedDiffusion)};
}

void BackButtonComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    ImageButton::OnDraw(g, x, y, width, height);
    TfGameView::AddTouch(&g, TfGameView::ID_BUTTON, x, y, width, height);
}

void BackButtonComponent::OnUpdate() {
    // The key leads straight to NotePress with a zero origin, so the effect is centred by the
    // button's position alone.
    if (Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) NotePress({});
}

void BackButtonComponent::Draw(Graphics& g, const tarvex::Text& name, float x, float y, const Ref<Seb>& seb,
                               int frame, int pushingFrame, const TextContents& label, float scale,
                               int flag) {
    const Ref<BackButtonComponent> button = FindOrCreate<BackButtonComponent>(name, [&] {
        // Made without a handler, so a press is found through CheckPressed.
        const auto made = Make<BackButtonComponent>(name, RenderContents(seb, frame), scale, flag);
        if (pushingFrame != -1 && pushingFrame != frame)
            made->SetPushingImage(RenderContents(seb, pushingFrame));
        made->Text = label;
        return made;
    });
    // There is no anchor: x and y are the position as it is.
    button->SetPosition({x, y});
    button->Draw(g);
}

}  // namespace tarvex::framework
