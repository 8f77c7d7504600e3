// Whether an element is seen, where it stands and how it looks in this frame.
#include "game/screens/base/View.h"

#include "game/resid/Res.h"

#include <cmath>
#include <numbers>

namespace game::layout {
namespace {

// Any number but 0 counts as true, and negated turns the answer round: 5 negated fails, 0 negated
// holds.
bool Holds(const Binding& condition, const Scope& scope) {
    return (condition.number(scope) != 0) != condition.negated;
}

/// `anchor` has the bits for left, centre and right.
int Align(int start, int room, int size, int anchor) {
    // The centre bit is tested before the right one, and neither set means left. For a room of 100
    // and a size of 30 the offsets are 35, 70 and 0. Place uses it for the vertical axis too, with
    // the anchor shifted by four bits.
    return start + (anchor & 2 ? (room - size) / 2 : anchor & 4 ? room - size : 0);
}

}  // namespace

// The first tests can each hide the element, whatever comes after them. Then all Visible bindings
// must hold, and if there is at least one, it outranks both the timeline key and the element's own
// hidden flag.
bool View::IsVisible(const Node& node, const Parent& parent, const KeyFrame* key) const {
    const Element& e = *node.element;
    const int counter = screen_.loopCounterEx_;
    // While the counter is below zero, elements placed straight on the screen wait, apart from
    // early ones.
    if (e.place.in == kScreenUid && !e.early && counter < 0) return false;
    // The frame of the keys is never empty.
    const bool isFramed = screen_.keyFocus_.IsVisible && screen_.keyFocus_.GetFocusUId() == e.place.in &&
                          screen_.GetElement(e.place.in).Is(Kind::Group);
    // Shown in the first half of the period and hidden in the second: with a blink of 20, counts 0
    // to 9 show it and 10 to 19 don't. An element in the group that holds the key focus doesn't
    // blink.
    if (e.blink > 0 && !isFramed && counter % e.blink >= e.blink / 2) return false;
    if (e.onTop && !screen_.IsTop()) return false;
    bool isBound = false;
    for (const Binding& binding : e.Bindings()) {
        if (binding.property != Property::Visible) continue;
        if (!Holds(binding, ScopeOf(parent))) return false;
        isBound = true;
    }
    return isBound || (key ? key->visible : !e.hidden);
}

// Layers the sources, and a later one wins: the element's own values, the bindings, the position
// for a wide screen, then the timeline. Placing comes after these, as it needs the final scale and
// picture, and the effects come last, as they work on the finished area.
View::Look View::GetLook(const Node& node, const Parent& parent, const KeyFrame* key) const {
    using MyFormEditor::ResolveSize;
    const Element& e = *node.element;
    MyFormEditor::Pose pose{e.place.dx,
                            e.place.dy,
                            ResolveSize(e.place.w, size_.Width),
                            ResolveSize(e.place.h, size_.Height),
                            node.alphaSource ? node.alphaSource->alpha : e.alpha,
                            e.scale,
                            e.angle};
    Look look{.area = {},
              .alpha = 0,
              .scale = 0,
              .angle = 0,
              .blend = e.blend,
              .picture = e.picture,
              .image = e.image,
              .frame = e.frame,
              .flip = e.flip,
              .font = e.pen.size,
              .color = e.pen.color,
              .text = node.text,
              .touch = !e.locked};
    // A list is as large as its rows and columns make it, whatever size the element gives. A
    // binding can still change that.
    if (node.list) pose.w = node.list->GetAreaWidth(), pose.h = node.list->GetAreaHeight();
    // Set before the bindings, which can take touch away but not give it back.
    if (key && key->touch != KeyFrame::kOwn) look.touch = key->touch != 0;
    ApplyBindings(e, ScopeOf(parent), pose, look);
    // Replaces a bound X or Y as well. The timeline below starts from this position.
    if (e.hasLying && size_.Width > size_.Height) pose.x = e.lyingX, pose.y = e.lyingY;
    if (key) {
        pose = node.track.Evaluate(*key, screen_.fCurrentTimeLineFrameId_, pose, size_.Width, size_.Height);
        ApplyKeyFrame(*key, look);
    }
    // For image kinds the image number is the picture itself. It may come from the element, a
    // binding or a key, so it is taken over after all three.
    if (e.IsImage() && look.image != -1) look.picture.id = static_cast<short>(look.image);
    look.alpha = pose.alpha;
    // Scales multiply: an element at 50 in a parent at 200 ends at 100.
    look.scale = pose.scale * parent.scale / 100;
    look.angle = pose.angle;
    look.area = Place(node, parent, pose, look);
    ApplyEffects(node, parent, look);
    return look;
}

// Goes through the bindings in their order, so of two on the same property the later one counts.
// Touch and Focus are different: one condition that fails is enough to switch them off.
void View::ApplyBindings(const Element& e, const Scope& scope, MyFormEditor::Pose& pose, Look& look) {
    for (const Binding& b : e.Bindings()) {
        // A lambda, so that the number is fetched only in the cases that use it. Value reads
        // b.real instead, which keeps its fraction.
        const auto read = [&] { return static_cast<int>(b.number(scope)); };
        // clang-format off
        switch (b.property) {
            case Property::X: pose.x = read(); break;
            case Property::Y: pose.y = read(); break;
            case Property::W: pose.w = read(); break;
            case Property::H: pose.h = read(); break;
            case Property::Alpha: pose.alpha = read(); break;
            case Property::Scale: pose.scale = read(); break;
            case Property::Blend: look.blend = static_cast<Blend>(read()); break;
            case Property::Image: look.image = read(); break;
            case Property::Sheet: look.picture.id = static_cast<short>(read()); break;
            // A bound frame is final: with runs off, ApplyEffects doesn't add the ticks to it.
            case Property::Frame: look.frame = read(), look.runs = false; break;
            case Property::Color: look.color = read(); break;
            case Property::Font: look.font = read(); break;
            case Property::Value: look.value = b.real(scope); break;
            case Property::Touch: look.touch = look.touch && Holds(b, scope); break;
            case Property::Focus: look.focus = look.focus && Holds(b, scope); break;
            // Visible is dealt with in IsVisible, and Arg in GetWords.
            default: break;
        }
        // clang-format on
    }
}

/// What it says beside the pose.
void View::ApplyKeyFrame(const KeyFrame& key, Look& look) const {
    // kOwn leaves the frame as it was. A key that counts goes on from its start: frame 3 in a key
    // that starts at 40 shows 3 + 45 - 40 = 8 at timeline frame 45.
    if (key.frame != KeyFrame::kOwn) {
        look.frame = key.frame + (key.counts ? screen_.currentTimeLineFrameId_ - key.start : 0);
        look.runs = false;
    }
    if (key.flip != KeyFrame::kOwn) look.flip = key.flip;
    // The image changes the package and look.image. A sheet in the next line replaces the whole
    // picture, so if both are given, the package is the sheet's.
    if (key.image.id != -1) look.picture.package = key.image.package, look.image = key.image.id;
    if (key.sheet.id != -1) look.picture = key.sheet;
    if (key.text) look.text = key.text;
    if (key.hasColor) look.color = key.color;
}

View::Area View::Place(const Node& node, const Parent& parent, const MyFormEditor::Pose& pose,
                       const Look& look) const {
    const Element& e = *node.element;
    int width = pose.w, height = pose.h;
    // Only a width of 0 asks for the image's own size, and then the height is taken from the image
    // as well. If there is no image, the size stays as it was.
    if (const tarvex::Image* own =
            e.ownSize && width == 0 ? Res::GetImage(look.picture.package, look.picture.id).Get() : nullptr)
        width = own->GetWidth(), height = own->GetHeight();
    width = width * look.scale / 100;
    height = height * look.scale / 100;
    const int anchor = e.Is(Kind::Window) ? LT : e.place.at;  // the origin centres it
    const Area& in = parent.area;
    // A point is aligned without regard to its size. The offset grows with the parent's scale, not
    // the element's own. In a parent at x 20 with width 200, a centred element 50 wide with an
    // offset of 10 starts at 20 + 75 + 10 = 105 at a scale of 100.
    return {Align(in.x, in.width, e.IsPoint() ? 0 : width, anchor) + pose.x * parent.scale / 100,
            Align(in.y, in.height, e.IsPoint() ? 0 : height, anchor >> 4) + pose.y * parent.scale / 100,
            width, height};
}

/// What moves by itself.
void View::ApplyEffects(const Node& node, const Parent& parent, Look& look) const {
    const Element& e = *node.element;
    const int counter = screen_.loopCounterEx_;
    // One full sine wave in each period: with a period of 60 and a height of 4, the element is 4
    // lower at count 15 and 4 higher at 45.
    if (e.bobPeriod > 0)
        look.area.y +=
            ToInt(static_cast<float>(std::sin(2 * std::numbers::pi / e.bobPeriod * counter)) * e.bobHeight);
    // Puts its own alpha in place of the one so far, so it has to come before the two fades below,
    // or it would undo them.
    if (e.pulse.move > 0)
        look.alpha =
            MyFormEditor::MyMath::GetAutoAlpha(counter, e.pulse.move, e.pulse.wait, e.pulse.min, e.pulse.max);
    // A limit and not a factor: an element already paler than its row stays as it is.
    if (parent.rowAlpha != 255) look.alpha = std::min(look.alpha, parent.rowAlpha);
    // Here the alphas multiply: 200 under an opening of 128 becomes 100.
    if (const auto& opening = screen_.buttonEffect_; opening && e.opening) {
        look.alpha = look.alpha * opening->alpha_ / 255;
        look.area = look.area.Moved(opening->addX_, opening->addY_);
    }
    if (e.every > 0 && look.runs) {
        look.frame += node.ticks;
        const Ref<tarvex::Seb>& sheet = Res::GetSeb(look.picture.package, look.picture.id);
        // Once the loops are through, frame 0 is shown for as long as the ticks keep rising. Two
        // loops of a sheet of 8 frames run up to frame 15, and from 16 on the frame is 0. Without
        // a sheet the length isn't known, and the frame runs on.
        if (e.loops > 0 && sheet && look.frame >= e.loops * sheet->GetMaxFrame()) look.frame = 0;
    }
}

}  // namespace game::layout
