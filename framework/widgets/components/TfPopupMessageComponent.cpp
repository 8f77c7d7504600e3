/*
 * Queues short messages, ages them and draws them as bars at the bottom of the screen. Frame is a
 * message's clock: negative during its delay, 0 when its script runs, and from then on the source
 * of its fade or height. Float messages run one after another from the front of the list, while
 * BottomUp ones run together, except that those with scripts wait for their turn through Reserve.
 * Updating and Float drawing go through Walk, which copes with a list that changes under it.
 * Messages with a script are the ones that get saved.
 */
#include "framework/widgets/components/TfPopupMessageComponent.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/io/StreamUtil.h"
#include "base/resources/Image.h"
#include "base/types/Graph.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/R.h"
#include "framework/data/ScriptEngine.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

namespace Component = R::Framework::Component;
using Message = TfPopupMessageComponent::Message;
using PopupStyles = TfPopupMessageComponent::PopupStyles;

constexpr float kScale = 0.6f;  // of the bars
constexpr int kTextColor = Graphics::GetColorOfRGB(30, 30, 30);
constexpr int kFontSize = 10;

// The sheet holds the BottomUp bars ten frames after the Float ones: image 2 is frame 2 for Float
// and 12 for BottomUp.
constexpr int FrameOf(PopupStyles style, int image) noexcept {
    return style == PopupStyles::BottomUp ? image + 10 : image;
}

int Scaled(int pixels) noexcept {
    return ToInt(static_cast<float>(pixels) * kScale);
}

/// The height of a bar on the screen.
int HeightOf(PopupStyles style, int image) {
    return Scaled(Component::Get(Component::POPUP_MSG)->GetBRect(FrameOf(style, image)).Height);
}

/// Between the ends of a bar.
Rect TextAreaOf(PopupStyles style, int image, int x, int top, int width) {
    const Ref<Seb>& sheet = Component::Get(Component::POPUP_MSG);
    const int frame = FrameOf(style, image);
    // Sprites 0 and 2 are the two ends. At a width of 200, ends of 10 and 15 pixels shrink to 6
    // and 9, which leaves 185 for the text, starting 6 pixels in.
    const int left = sheet->GetSprite(frame, 0).W, right = sheet->GetSprite(frame, 2).W;
    return {x + Scaled(left), top + (style == PopupStyles::BottomUp ? 7 : 5), width - Scaled(left + right),
            kFontSize};
}

/// Null before there is a view.
TfSurface::Span StayBetweenKeys(float x, float width) {
    const TfGameView* view = TfGameView::GetInstance();
    return view ? view->AdjustBottomSize(x, width) : TfSurface::Span{x, width};
}

template <class T>
void WriteObject(OutputStream& stream, const Ref<T>& object) {
    // The flag tells Deserialize whether an object follows, so a null one costs just the flag.
    StreamUtil::WriteBoolean(stream, bool(object));
    if (object) object->Serialize(stream);
}

}  // namespace

TfPopupMessageComponent::TfPopupMessageComponent(tarvex::Text name, PopupStyles type)
    : ComponentBase(std::move(name)), style_(type) {
    UIComponent::SetSize({0, 0});
    ForeColor = Graphics::BLACK;
}

// --- The queue ---------------------------------------------------------------------------------------------

int TfPopupMessageComponent::Regist(int image) {
    // The returned id is the place of the image in settings_; Add looks it up there.
    settings_.push_back(image);
    return static_cast<int>(settings_.size()) - 1;
}

Ref<Message> TfPopupMessageComponent::Add(Contents contents, int delay, int id) {
    const auto message = Make<Message>();
    message->Id = id;
    // An id outside the registered range is allowed and leaves the default image of a new message.
    if (id >= 0 && id < static_cast<int>(settings_.size()))
        message->Image = settings_[static_cast<std::size_t>(id)];
    // A delay of 5 starts the clock at -5, so five steps pass before the script's turn at 0. In a
    // Float queue the clock stands still until the message gets its turn.
    message->Frame = -delay;
    message->Text = std::move(contents.text);
    message->Chara = std::move(contents.chara);
    message->Script = std::move(contents.script);
    message->Option = std::move(contents.option);
    message->Key = std::move(contents.key);
    // A message with a script is held back until UpdateBottomUp releases it. The Float path
    // doesn't look at this flag.
    message->Reserve = bool(message->Script);
    // Those that stay keep the lowest place.
    const auto place = style_ == PopupStyles::BottomUp
                           ? std::ranges::find_if(messages_, [](const auto& other) { return other->Fixed; })
                           : messages_.end();
    messages_.insert(place, message);
    return message;
}

Ref<Message> TfPopupMessageComponent::AddFixedMessage(Contents contents, int id) {
    Ref<Message> message = Add(std::move(contents), 0, id);
    // Add has put it last; the rotation brings it to the front, from [a, b, new] to [new, a, b].
    // It has to be there because the Float walks stop after the first message that isn't fixed.
    if (style_ == PopupStyles::Float) std::rotate(messages_.begin(), messages_.end() - 1, messages_.end());
    // Set after Add, so that in BottomUp style the message has been placed ahead of the older
    // fixed ones.
    message->Fixed = true;
    return message;
}

void TfPopupMessageComponent::Clear() {
    // Messages with a script stay, so what the script does isn't lost; fixed ones without a script
    // go as well.
    std::erase_if(messages_, [](const auto& message) { return !message->Script; });
}

void TfPopupMessageComponent::Remove(const tarvex::Text& key) {
    const tarvex::Text wanted = key;  // perhaps that of a message
    // Removes all messages with this key. The copy is needed because erasing the message that owns
    // the key would leave the reference dangling during the pass.
    std::erase_if(messages_, [&](const auto& message) { return message->Key == wanted; });
}

Ref<Message> TfPopupMessageComponent::Get(const tarvex::Text& key) {
    // With equal keys the one nearest the front is returned.
    const auto found =
        std::ranges::find_if(messages_, [&](const auto& message) { return message->Key == key; });
    return found == messages_.end() ? nullptr : *found;
}

int TfPopupMessageComponent::Count() {
    // Messages still in their delay or held in reserve count as well.
    return static_cast<int>(
        std::ranges::count_if(messages_, [](const auto& message) { return !message->Fixed; }));
}

// --- Updates: scripts may change the queue -----------------------------------------------------------------

template <class Visit>
void TfPopupMessageComponent::Walk(Visit visit) {
    for (std::size_t i = 0; i < messages_.size();) {
        // This Ref keeps the message alive while the visit erases it from the list. If A goes from
        // [A, B, C], the index stays at 0 and B is next; if something is inserted ahead of A, A is
        // found at 1 and B still follows.
        const Ref<Message> message = messages_[i];
        if (!visit(message)) return;
        // It may have moved; where it has gone, the next one has taken its place.
        const auto place = std::ranges::find(messages_, message);
        if (place != messages_.end()) i = static_cast<std::size_t>(place - messages_.begin()) + 1;
    }
}

bool TfPopupMessageComponent::Step(Message& message) const {
    // Runs before the clock advances, so it happens once, in the step that starts at 0.
    if (message.Frame == 0 && message.Script) ScriptEngine::GetInstance().Execute(message.Script);
    const int age = message.Frame++;
    // True means the message is done. The text is tested after the script, so a message with a
    // script but no text can run at 0 and leave in the same step. With a ShowTime of 60 and a
    // MoveTime of 5, say, others end at age 70; fixed ones don't age out.
    return !message.Text || (!message.Fixed && age >= ShowTime + 2 * MoveTime);
}

void TfPopupMessageComponent::OnUpdate() {
    // The pause that UpdateFloat sets when a message leaves. Nothing ages meanwhile, not even the
    // fixed ones.
    if (wait_ > 0) {
        wait_--;
        return;
    }
    if (style_ == PopupStyles::Float) {
        UpdateFloat();
    } else {
        UpdateBottomUp();
    }
}

/// One after the other; the fixed ones at the front don't hold them up.
void TfPopupMessageComponent::UpdateFloat() {
    Walk([this](const Ref<Message>& message) {
        if (Step(*message)) {
            std::erase(messages_, message);
            wait_ = WAIT;
        }
        // Goes on past fixed messages and stops after the first other one, even if that has just
        // been erased. Those behind it don't age, and the next one starts after the pause.
        return message->Fixed;
    });
}

void TfPopupMessageComponent::UpdateBottomUp() {
    // Finds out whether an ordinary or released message is under way; fixed ones and those still
    // in their delay don't count.
    const bool runs = std::ranges::any_of(messages_, [](const auto& message) {
        return !message->Fixed && message->Frame >= 0 && !message->Reserve;
    });
    const auto next = std::ranges::find_if(messages_, [](const auto& message) { return message->Reserve; });
    // Releases one message an update, the frontmost in reserve. It takes its first step in the
    // walk below, within the same update.
    if (!runs && next != messages_.end()) (*next)->Reserve = false;
    Walk([this](const Ref<Message>& message) {
        // A message in reserve isn't stepped, so its delay begins when it is released.
        if (!message->Reserve && Step(*message)) std::erase(messages_, message);
        return true;
    });
}

// --- Drawing -----------------------------------------------------------------------------------------------

void TfPopupMessageComponent::OnDraw(Graphics& g, float x, float y, float width, float height) {
    if (messages_.empty()) return;
    const TfSurface::Span span = StayBetweenKeys(x, width);
    const int left = ToInt(span.x), right = ToInt(span.x + span.width), bottom = ToInt(y + height);
    if (style_ == PopupStyles::Float) {
        DrawFloat(g, left, right, bottom);
    } else {
        DrawBottomUp(g, left, right, bottom);
    }
}

/// From 0 to `full` and back to 0 in the course of a message's life.
int TfPopupMessageComponent::RiseAndSink(const Message& message, int full) const {
    // Zero or more once the sinking has begun. With a MoveTime of 5 and a ShowTime of 60, the
    // value climbs over frames 0 to 4, is full from 5 to 64, and falls from 65 until it reaches 0
    // at 70.
    const int end = message.Frame - MoveTime - ShowTime;
    if (message.Frame < MoveTime) return Graph::Easing(0, full, MoveTime, message.Frame);
    return message.Fixed || end < 0 ? full : Graph::Easing(full, 0, MoveTime, end);
}

void TfPopupMessageComponent::DrawFloat(Graphics& g, int left, int right, int bottom) {
    Walk([&](const Ref<Message>& message) {
        const int alpha = message->Frame < 1 ? 0 : RiseAndSink(*message, 255);
        // Ends the walk, so while a fixed message is still invisible, those behind it aren't drawn
        // either.
        if (alpha < 1) return false;
        const int height = HeightOf(style_, message->Image);
        // Weighs the bar against what lies behind it, the two adding up to 255: at alpha 100 the
        // background keeps 155. A fully opaque bar needs no mode.
        if (alpha < 255) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        const Finally pop([&] {
            if (alpha < 255) g.PopRenderMode();
        });
        DrawMessage(g, *message, left, right, bottom - height, bottom - 3);
        // The next bar goes above this one with a gap of 2: with a bottom of 300 and a height of
        // 20, it ends at 278.
        bottom -= height + 2;
        return message->Fixed;
    });
}

/// What of a bar has risen above the edge.
int TfPopupMessageComponent::GetVisibleHeight(const Message& message) const {
    const int height = HeightOf(style_, message.Image);
    // Fixed bars stand at full height from their first frame, without rising.
    return message.Fixed ? height : RiseAndSink(message, height);
}

/// Each stands on the one before, the newest lowest; what lies below the edge isn't seen.
void TfPopupMessageComponent::DrawBottomUp(Graphics& g, int left, int right, int bottom) {
    const auto isShown = [](const Message& message) { return !message.Reserve && message.Frame >= 0; };
    int top = bottom;
    for (const Ref<Message>& message : messages_) {
        // Neighbouring bars overlap by 2 pixels, so each takes up its visible height less 2. This
        // loop and the walk below must use the same test, or the stack won't end at the edge.
        if (isShown(*message)) top -= GetVisibleHeight(*message) - 2;
    }
    Walk([&](const Ref<Message>& message) {
        if (!isShown(*message)) return true;
        // With 20 and 8 pixels visible and the edge at 300, top starts at 276. The first bar is
        // drawn at 274, the second at 292, and 292 + 8 is 300 again.
        top -= 2;
        DrawMessage(g, *message, left, right, top, top + HeightOf(style_, message->Image));
        top += GetVisibleHeight(*message);
        return true;
    });
}

void TfPopupMessageComponent::DrawMessage(Graphics& g, const Message& message, int left, int right, int top,
                                          int charaBottom) {
    // Bar, character, text: the order puts the text on top of the other two.
    DrawPopupBar(g, left, top, right - left, style_, kScale, message.Image);
    if (message.Chara) DrawChara(g, right - 12, charaBottom, message.Chara, &message);
    g.PushFont(kFontSize);
    const Finally pop([&] { g.PopFont(); });
    g.SetColor(kTextColor);
    DrawText(g, message.Text, TextAreaOf(style_, message.Image, left, top, right - left), message);
}

void TfPopupMessageComponent::DrawText(Graphics& g, const tarvex::Text& text, const Rect& textArea,
                                       const Message& /*message*/) {
    if (text) g.DrawText(text, textArea, 0);
}

void TfPopupMessageComponent::DrawPopupBar(Graphics& g, int x, int y, int width, PopupStyles type,
                                           float scale, int image) {
    // The matrix goes on first and comes off last; the guard undoes both in reverse even if
    // drawing throws.
    g.PushMatrix(Matrix::Scale(scale, scale));
    g.BeginLocalCoordination(Point(x, y));
    const Finally pop([&] {
        g.EndLocalCoordination();
        g.PopMatrix();
    });
    // The length is measured before scaling, so it is divided by the scale: at 0.5 a width of 200
    // needs a length of 400.
    const auto length = static_cast<float>(ToInt(static_cast<float>(width) / scale));
    Component::Get(Component::POPUP_MSG)->DrawHorizontalLayer(g, 0, 0, length, FrameOf(type, image), 0);
}

// Draws a single bar at once, without the queue, so there is no clock, fade or script.
void TfPopupMessageComponent::Show(Graphics& g, int x, int bottom, int width, PopupStyles style, int image,
                                   const tarvex::Text& text, const Ref<TfDataPack>& chara) {
    const TfSurface::Span span = StayBetweenKeys(static_cast<float>(x), static_cast<float>(width));
    x = ToInt(span.x);
    width = ToInt(span.width);
    const int top = bottom - HeightOf(style, image);
    DrawPopupBar(g, x, top, width, style, kScale, image);
    if (chara) {
        // Made for this one call, to reach DrawChara. There is no message here, so DrawChara has
        // to accept null for it.
        const auto popup = EngineTypes::PopupMessageComponent.Create();
        popup->DrawChara(g, x + width - 12, style == PopupStyles::BottomUp ? bottom : bottom - 3, chara,
                         nullptr);
    }
    const Rect area = TextAreaOf(style, image, x, top, width);
    TextLayout layout;
    layout.SetColor(kTextColor);
    layout.SetFontSize(kFontSize);
    layout.SetSize(static_cast<float>(area.Width), kFontSize);
    layout.SetText(text);
    layout.Flush();
    layout.Draw(g, static_cast<float>(area.X), static_cast<float>(area.Y));
}

// --- Its record --------------------------------------------------------------------------------------------

void TfPopupMessageComponent::Serialize(OutputStream& stream) const {
    const auto hasScript = [](const auto& message) { return bool(message->Script); };
    // The count must come from the same test as the loop, because Deserialize reads exactly that
    // many records. The fields below have to keep the order in which they are read.
    StreamUtil::WriteInt(stream, static_cast<int>(std::ranges::count_if(messages_, hasScript)));
    for (const Ref<Message>& message : messages_) {
        if (!hasScript(message)) continue;
        StreamUtil::WriteInt(stream, message->Id);
        StreamUtil::WriteInt(stream, message->Image);
        // Keeps a script that has already run from running again after loading, as Step starts it
        // just at 0.
        StreamUtil::WriteInt(stream, message->Frame);
        StreamUtil::WriteString(stream, message->Key);
        WriteObject(stream, message->Chara);
        WriteObject(stream, message->Script);
        StreamUtil::WriteString(stream, message->Text);
        StreamUtil::WriteArray(stream, message->Option);
        StreamUtil::WriteBoolean(stream, message->Reserve);
        StreamUtil::WriteBoolean(stream, message->Fixed);
    }
}

void TfPopupMessageComponent::Deserialize(InputStream& stream) {
    // The saved messages replace the present ones, including those without a script.
    messages_.clear();
    const int count = StreamUtil::ReadInt(stream);
    for (int i = 0; i < count; i++) {
        const auto message = Make<Message>();
        message->Id = StreamUtil::ReadInt(stream);
        message->Image = StreamUtil::ReadInt(stream);
        message->Frame = StreamUtil::ReadInt(stream);
        message->Key = StreamUtil::ReadString(stream);
        if (StreamUtil::ReadBoolean(stream)) {
            message->Chara = EngineTypes::DataPack.Create();
            message->Chara->Deserialize(stream);
        }
        if (StreamUtil::ReadBoolean(stream)) {
            message->Script = Make<ScriptData>();
            message->Script->Deserialize(stream);
        }
        message->Text = StreamUtil::ReadString(stream);
        message->Option = StreamUtil::ReadOptionalArray<int>(stream);
        message->Reserve = StreamUtil::ReadBoolean(stream);
        message->Fixed = StreamUtil::ReadBoolean(stream);
        // Appended directly, not through Add, which would set the clock and the reserve flag anew.
        // The saved order already has the fixed messages in their places.
        messages_.push_back(message);
    }
}

}  // namespace tarvex::framework
