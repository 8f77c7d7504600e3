/*
 * Shows an event window with a picture, a text that is uncovered from the top, and characters on
 * the picture. Init comes first, then SetChara and SetText; updates count the frames and handle
 * the key, and drawing lays out the window and derives the picture and text areas from its box.
 * Both sides share switch_, which says that the text is fully uncovered: only then does the prompt
 * appear and a key lead to the next text.
 */
#include "framework/widgets/components/EventDialogComponent.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/SoundPlayer.h"
#include "base/types/Color.h"
#include "framework/core/R.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

// The component's size allows for a picture of this size; OnDraw adds the difference for others.
constexpr int kPictureWidth = 180, kPictureHeight = 81;  // usual size
constexpr int kEventSide = 8, kEventFrameHeight = 10;
constexpr int kRevealSpeed = 3;  // pixels an update

// Offsets of the characters, each for two updates
constexpr int CHARA_UP[] = {10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 4, 3, 2, 1, 0};
// Must be as long as CHARA_UP: DrawCharas chooses between them by reference, and std::size
// wouldn't compile for unequal arrays.
constexpr int CHARA_DOWN[] = {0, 0, 1, 1, 2, 2, 3, 4, 4, 5, 5, 6, 6, 7, 7, 6, 5, 4, 3, 2, 1, 1, 1, 2, 3};

/// The pixels of the ring that lies so far inside the picture have one colour.
bool IsUniformRing(const std::vector<int>& pixels, int width, int height, int ring) {
    const auto at = [&](int x, int y) { return pixels[static_cast<std::size_t>(y * width + x)]; };
    // Ring 2 of a picture 180 wide runs from x = 2 to x = 177.
    const int color = at(ring, ring), right = width - ring - 1, bottom = height - ring - 1;
    for (int x = ring; x <= right; x++) {
        if (at(x, ring) != color || at(x, bottom) != color) return false;
    }
    for (int y = ring; y <= bottom; y++) {
        if (at(ring, y) != color || at(right, y) != color) return false;
    }
    return true;
}

}  // namespace

EventDialogComponent::EventDialogComponent(tarvex::Text name) : ComponentBase(std::move(name)) {
    SetSize(DefaultWindowSize);
    ForeColor = Color(37, 35, 54);
    DefaultLayer = -1;
}

void EventDialogComponent::Init(const Ref<Seb>& bg, int bgFrame, const Ref<SoundBase>& jingle) {
    backgroundSeb_ = bg;
    backgroundFrame_ = bgFrame;
    jingle_ = jingle;
    // Init drops the characters, so SetChara has to come after it. The texts stay.
    charaSeb_ = nullptr;
    frame_ = textFrame_ = 0;
    switch_ = false;
    KeyInputMode = KeyInputModes::Modal;
    // Measured last, as it reads the sheet and frame set above.
    padding_ = MeasureBorder();
}

// Counts the plain rings from the outside inwards, each of one colour, though two rings may
// differ: a white line around a black one gives 2. Without a sheet or a usable image there is no
// border.
int EventDialogComponent::MeasureBorder() const {
    if (!backgroundSeb_) return 0;
    Sprite sprite;
    // Stops at the first layer of the frame that holds an image.
    for (int line = 0; line < backgroundSeb_->GetLayersNum() && !sprite.IsImage(); line++)
        sprite = backgroundSeb_->GetSprite(backgroundFrame_, line);
    const Ref<Image> image = sprite.IsImage() ? backgroundSeb_->GetImage(sprite.TexId) : nullptr;
    if (!image) return 0;
    image->Use();
    const std::vector<int> pixels = image->GetARGBPixels(sprite.U, sprite.V, sprite.W, sprite.H);
    // IsUniformRing indexes by width and height, so a list of another length would be read out of
    // bounds.
    if (pixels.size() != static_cast<std::size_t>(sprite.W * sprite.H)) return 0;
    int ring = 0;
    // The limit leaves a middle even in a plain picture: 180 by 81 stops at 39 rings, with 3 rows
    // left.
    while (ring < std::min(sprite.W, sprite.H) / 2 - 1 && IsUniformRing(pixels, sprite.W, sprite.H, ring))
        ring++;
    return ring;
}

void EventDialogComponent::OnDispose() {
    if (backgroundSeb_ && backgroundSeb_->Resource) backgroundSeb_->Resource->UnuseAllImages();
}

void EventDialogComponent::SetText(std::vector<tarvex::Text> textList) {
    // The first text is uncovered; those that replace it show at once.
    if (textList_.empty() || (textList_.size() == 1 && textList_[0].IsEmpty())) {
        switch_ = false;
        textFrame_ = 0;
    }
    textList_ = std::move(textList);
    TextIndex = 0;
    // An empty list gives an empty text, which DrawText counts as uncovered at once.
    Text = textList_.empty() ? tarvex::Text(u"") : textList_[0];
}

void EventDialogComponent::SetChara(const Ref<Seb>& seb, CharaStyles style) {
    charaSeb_ = seb;
    charaStyle_ = style;
}

void EventDialogComponent::Flush() noexcept {
    // 20 frames at 3 pixels uncover 60 pixels of text. The maximum never covers up what is already
    // visible.
    textFrame_ = std::max(textFrame_, 20);
}

void EventDialogComponent::OnUpdate() {
    // While it isn't playing, the animation stands still, the jingle waits and the key isn't
    // looked at.
    if (!IsPlaying) return;
    frame_++;
    textFrame_++;
    // Taking the jingle out of the member makes it play once, at the first update that plays.
    if (const Ref<SoundBase> jingle = std::exchange(jingle_, nullptr))
        SoundPlayer::GetInstance().PlayJingle(jingle);
    if (!PushOffset || !Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) return;
    // The first key only uncovers the rest of the text, here up to 300 pixels; later ones go on to
    // the next.
    if (!switch_) {
        switch_ = true;
        textFrame_ = 100;
    } else if (!IsFinished() && ++TextIndex < static_cast<int>(textList_.size())) {
        // TextIndex has already moved on in the condition. After the last text it no longer fits
        // the list, and that text stays in view.
        Text = port::At(textList_, TextIndex);
    }
}

// --- Drawing -----------------------------------------------------------------------------------------------

void EventDialogComponent::OnDraw(Graphics& g, float /*x*/, float /*y*/, float width, float height) {
    Rect picture(0, 0, kPictureWidth, kPictureHeight);
    if (backgroundSeb_) {
        const Rect frame = backgroundSeb_->GetBRect(backgroundFrame_);
        picture = {0, 0, frame.Width, frame.Height};
    }
    // A picture of 200 by 101 makes the window 20 wider and 20 higher than the usual one. This
    // must come first, as all areas below depend on the box it returns.
    WindowInfo =
        Window::Draw(&g, ToInt(width) + picture.Width - kPictureWidth,
                     ToInt(height) + picture.Height - kPictureHeight + HeaderSize + FooterSize + TextExpand -
                         kEventFrameHeight,
                     {.title = Title, .side = kEventSide, .header = HeaderSize, .footer = FooterSize});
    const framework::WindowInfo::BoxInfo& box = WindowInfo.Box;
    picture.X = box.Left + box.Width() / 2 - picture.Width / 2;
    picture.Y = box.Top + 4;
    // The picture without its border: with a padding of 2, 180 by 81 becomes 176 by 77.
    BackGroundArea = {picture.X + padding_, picture.Y + padding_, picture.Width - 2 * padding_,
                      picture.Height - 2 * padding_};
    const int top = picture.Bottom() + TextPadding.Top;
    // Takes what is left of the box below the picture, so a larger TextExpand gives the text more
    // height.
    TextArea = {box.Left + TextPadding.Left, top, box.Width() - TextPadding.Left - TextPadding.Right,
                box.Bottom - top - TextPadding.Bottom};

    if (backgroundSeb_) DrawPicture(g, picture);
    // May set switch_, so the prompt below can appear in the same draw.
    DrawText(g);
    if (charaSeb_) DrawCharas(g, picture);
    // Until the text is uncovered there is neither a prompt nor a touch area for it.
    if (!switch_ || !PushOffset) return;
    R::Framework::Component::Get(R::Framework::Component::PUSH)
        ->Draw(g, static_cast<float>(PushOffset.X + box.Right - 7),
               static_cast<float>(PushOffset.Y + box.Bottom - 4));
    TfGameView::AddTouch(TfGameView::ID_DLGCMD);
}

void EventDialogComponent::DrawPicture(Graphics& g, const Rect& picture) const {
    // One pixel larger on each side, which leaves a black line around the picture.
    g.FillRect(Rect(picture.X - 1, picture.Y - 1, picture.Width + 2, picture.Height + 2), Graphics::BLACK);
    backgroundSeb_->DrawAnchor(g, Point(picture.X, picture.Y), backgroundFrame_, Graphics::kDefaultAnchor);
}

void EventDialogComponent::DrawText(Graphics& g) {
    // A text area 60 high is uncovered after 20 frames; the minimum keeps the clip inside it after
    // that.
    const int seen = std::min(textFrame_ * kRevealSpeed, TextArea.Height);
    if (seen == TextArea.Height || Text.IsEmpty()) switch_ = true;
    if (Text.IsEmpty()) return;
    g.PushClip(Rect(WindowInfo.Box.Left + 5, TextArea.Y, WindowInfo.Box.Width() - 10, seen));
    const Finally pop([&] { g.PopClip(); });
    const RectF area = TextArea;
    // Laid out in the whole area and only clipped, so the lines don't move while they are
    // uncovered.
    TextLayout::Draw(g, Text, area.X, area.Y, area.Width, area.Height, ForeColor, 4,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
}

/// An animation over the picture, or a row of characters on its lower edge.
void EventDialogComponent::DrawCharas(Graphics& g, const Rect& picture) const {
    const int count = charaSeb_->GetMaxFrame();
    // Also keeps the remainder below from dividing by zero.
    if (count <= 0) return;
    if (charaStyle_ == CharaStyles::Play)
        return charaSeb_->Draw(g, Point(picture.X, picture.Y), frame_ % count);

    // The widest frame sets the distance, but at least 46, so that wide characters don't overlap.
    int step = 46;
    for (int i = 0; i < count; i++)
        step = std::max(step, charaSeb_->GetBRect(i).Width);
    const auto& offsets = charaStyle_ == CharaStyles::LargeHappy ? CHARA_UP : CHARA_DOWN;
    // Each offset lasts two updates. From frame 48 on the last one holds: 0 for LargeHappy, 3 for
    // the others.
    const int offset = offsets[std::clamp(frame_ / 2, 0, static_cast<int>(std::size(offsets)) - 1)];
    // Spreads the row evenly about the middle: three characters at a step of 46 stand at -46, 0
    // and 46, two at -23 and 23.
    const int left = picture.X + picture.Width / 2 - (count - 1) * step / 2;
    // A larger offset puts the characters lower, and the clip cuts off what would cover the border
    // or the text.
    g.PushClip(BackGroundArea);
    const Finally pop([&] { g.PopClip(); });
    for (int i = 0; i < count; i++)
        charaSeb_->Draw(g, Point(left + i * step, picture.Bottom() + offset), i);
}

}  // namespace tarvex::framework
