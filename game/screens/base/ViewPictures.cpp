// Shapes, images, sprites and particles.
#include "game/screens/base/View.h"

#include "base/graphics/Graphics.h"
#include "framework/core/FormManager.h"
#include "game/formkit/MySprite.h"
#include "game/formkit/SebImage.h"
#include "game/formkit/Shape.h"
#include "game/resid/Res.h"

#include <cmath>

namespace game::layout {
namespace {

/// Null for a package that isn't loaded and for a negative number, which both mean nothing to draw.
const Ref<tarvex::Image>& ImageOf(const Picture& picture) {
    // The result is a reference, so the empty answer needs an object that outlives the call.
    static const Ref<tarvex::Image> kNothing;
    const ResourceManager* package = Res::GetPackage(picture.package);
    return package && picture.id >= 0
               ? MyFormEditor::ResourceManagerExtension::FindImage(*package, picture.id)
               : kNothing;
}

}  // namespace

// The mode stays set after the call, so whoever calls this resets it when the drawing is done, as
// DrawPicture does for the kinds it draws.
void View::SetBlend(Graphics& g, Blend blend, int alpha) {
    // Bindings and effects can work out an alpha beyond the range: 300 is drawn as 255, and -5 as
    // 0.
    alpha = std::clamp(alpha, 0, 255);
    switch (blend) {
        case Fade:
            // What is opaque stays in one batch with its neighbours.
            return alpha == 255 ? g.SetRenderMode() : g.SetRenderMode(Graphics::OP_ADD, alpha);
        case Light:
            return g.SetRenderMode(Graphics::OP_ADD, alpha, 255);
        case Subtract:
            return g.SetRenderMode(Graphics::OP_SUB, alpha, 255);
        // Takes Replace, and also a number without a case of its own, since ApplyBindings casts a
        // bound number to Blend unchecked.
        default:
            return g.SetRenderMode(Graphics::OP_REPL, alpha, 0);
    }
}

// Draws one element from its finished Look, for the tree and for the particles of DrawEmitter
// alike. Kinds without a picture leave at once, and a module goes its own way before a matrix or a
// blend is set.
void View::DrawPicture(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    if (e.Is(Kind::Group, Kind::Window, Kind::List, Kind::Emitter)) return;
    if (e.Is(Kind::Module)) return DrawModule(g, node, look);
    // Pushed and popped under the same condition. The cases below therefore leave the switch by
    // break: a return would skip both the pop and the reset of the render mode.
    if (e.turned) g.PushMatrix(Matrix::Rotate(look.angle, e.pivotX, 0));
    SetBlend(g, look.blend, look.alpha);
    // clang-format off
    switch (e.kind) {
        case Kind::Arrows: DrawArrows(g, e, look); break;
        case Kind::Image: case Kind::Panel: DrawImage(g, e, look); break;
        case Kind::Pattern: DrawPattern(g, node, look); break;
        case Kind::Sprite: DrawSprite(g, e, look); break;
        case Kind::Gauge: DrawGauge(g, e, look); break;
        case Kind::Number: DrawNumber(g, node, parent, look); break;
        case Kind::Label: case Kind::TextBox: case Kind::Balloon: DrawText(g, node, parent, look); break;
        // Lines, circles, gradients and boxes end up here.
        default: DrawShape(g, e, look); break;
    }
    // clang-format on
    g.SetRenderMode();
    if (e.turned) g.PopMatrix();
}

void View::DrawShape(Graphics& g, const Element& e, const Look& look) {
    if (look.blend == Replace) SetBlend(g, Fade, look.alpha);  // a shape's alpha never darkens
    const Area& a = look.area;
    g.SetColor(look.color);
    // Width and height lead to the end point: from 10, 10 with a size of 30 by 0 the line goes to
    // 40, 10. It is handled before the size check further down, which would drop a level or
    // upright line.
    if (e.Is(Kind::Line)) return g.DrawLine(a.x, a.y, a.x + a.width, a.y + a.height, 1);
    if (e.Is(Kind::Circle)) return MyFormEditor::MyMath::DrawCircle(g, a.x, a.y, a.width / 2, 32);
    if (e.Is(Kind::Gradient))
        return MyFormEditor::Shape::FillGradationRectV(g, a.x, a.y, a.width, a.height, look.color, e.fill, 2);
    // Boxes with an alpha of 0 to 2 are left out.
    if (look.alpha < 3 || a.width < 1 || a.height < 1) return;
    // Room for two border lines and the fill, from the outside in. A line that isn't set takes no
    // place: with only innerLine set, DrawBox gets that line and the fill, two colours. The fill
    // is added in every case, so the span is not empty.
    std::array<Color, 3> colors;
    std::size_t count = 0;
    for (const Color line : {e.outerLine, e.innerLine}) {
        if (line != kNone) colors[count++] = line;
    }
    colors[count++] = look.color;
    MyFormEditor::Shape::DrawBox(g, a.x, a.y, a.width, a.height, true, {colors.data(), count});
}

// The part of the image to show. A size of -1 reaches to the image's edge, and a larger one is cut
// there. In an image 64 wide with u at 16, a w of -1 gives 48, 60 gives 48 as well, and 20 stays
// 20.
View::Area View::PartOf(const Element& e, const tarvex::Image& image) {
    const int width = image.GetWidth() - e.part.u, height = image.GetHeight() - e.part.v;
    return {e.part.u, e.part.v, e.part.w == -1 ? width : std::min<int>(e.part.w, width),
            e.part.h == -1 ? height : std::min<int>(e.part.h, height)};
}

void View::DrawImage(Graphics& g, const Element& e, const Look& look) {
    const Ref<tarvex::Image>& image = ImageOf(look.picture);
    if (!image) return;
    const Area part = PartOf(e, *image);
    Area a = look.area;
    // The size comes from the part shown and not from the layout: a part 48 wide at a scale of 50
    // is drawn 24 wide. Otherwise Place has already scaled the area, and scaling it here would do
    // so twice.
    if (e.ownSize) a = {a.x, a.y, part.width * look.scale / 100, part.height * look.scale / 100};
    if (a.width < 1 || a.height < 1) return;
    // Panels leave here, so flips don't apply to them.
    if (e.Is(Kind::Panel))
        return MyFormEditor::Shape::DrawNineSlice(g, image, a.x, a.y, a.width, a.height, part.x, part.y,
                                                  part.width, part.height);
    // A flip mode mirrors about the middle of the source, which would move a stretched picture off its place.
    const auto sign = [&](int axis) { return look.flip & axis ? -1.0f : 1.0f; };
    // The flip is a set of bits, so both axes can be mirrored at once.
    if (look.flip)
        g.PushMatrix(Matrix::Scale(sign(Graphics::FLIP_HORIZONTAL), sign(Graphics::FLIP_VERTICAL),
                                   a.width / 2.0f, a.height / 2.0f));
    g.DrawScaledImage(image, a.x, a.y, a.width, a.height, part.x, part.y, part.width, part.height);
    if (look.flip) g.PopMatrix();
}

// The drift is kept in the node and moves on with each drawing, so a pattern stands still while it
// isn't drawn.
void View::DrawPattern(Graphics& g, Node& node, const Look& look) {
    const Ref<tarvex::Image>& tile = ImageOf(look.picture);
    // A tile without a size would divide by zero in fmod, and the loops below would not move on.
    if (!tile || tile->GetWidth() < 1 || tile->GetHeight() < 1) return;
    const int width = tile->GetWidth(), height = tile->GetHeight();
    // fmod keeps the sign of its first argument, so the width is added to let a drift to the left
    // wrap round: from 0 with a speed of -1 and a tile 32 wide, fmod(31, 32) gives 31. This holds
    // for speeds of up to one tile a frame.
    node.driftX = std::fmod(node.driftX + node.element->driftX + width, static_cast<float>(width));
    node.driftY = std::fmod(node.driftY + node.element->driftY + height, static_cast<float>(height));
    const Area& a = look.area;
    // The tiles at the edges stick out, the first ones by the whole drift, and are cut here.
    g.ClipRect(a.x, a.y, a.width, a.height, true);
    // Starts one drift before the edge and goes on until the area is covered. Across a width of
    // 100 with tiles of 32 and a drift of 10, they start at -10, 22, 54 and 86; the next would
    // start at 118 and is left out.
    for (int y = 0; y - node.driftY < a.height; y += height) {
        for (int x = 0; x - node.driftX < a.width; x += width)
            MyFormEditor::Shape::DrawImageForNineSlice(g, tile, a.x + x - node.driftX, a.y + y - node.driftY,
                                                       0, 0, width, height);
    }
    g.PopClip();
}

void View::DrawSprite(Graphics& g, const Element& e, const Look& look) {
    using MyFormEditor::SEB_ORIGIN_KIND;
    const ResourceManager* package = Res::GetPackage(look.picture.package);
    if (!package || look.picture.id < 0) return;
    // The alpha is missing here because DrawPicture has already put it into the render mode. The
    // scale turns from percent into a factor, 150 into 1.5.
    const MyFormEditor::SebLook how{.img = look.image,
                                    .layer = e.onlyLayer != -1 ? e.onlyLayer : e.imageLayer,
                                    .scale = look.scale / 100.0f,
                                    .flip = look.flip,
                                    .origin = e.originLeft ? SEB_ORIGIN_KIND::LEFT : SEB_ORIGIN_KIND::CENTER};
    // An onlyLayer of -1 means the whole sprite. Any other value draws that one layer, and the
    // same value has gone into how.layer above.
    if (e.onlyLayer != -1) {
        MyFormEditor::ResourceManagerExtension::DrawSebImg(*package, g, look.area.x, look.area.y,
                                                           look.picture.id, look.frame, how);
    } else {
        MyFormEditor::SebImage::Draw(*package, g, look.area.x, look.area.y, look.picture.id, look.frame, how);
    }
}

void View::DrawGauge(Graphics& g, const Element& e, const Look& look) {
    // Built anew for each drawing, so it carries nothing over from the last frame. Its value comes
    // from the Value binding by way of the Look.
    MyFormEditor::Gauge gauge;
    gauge.SetImage(ImageOf(look.picture));
    gauge.MarginSize = e.margin;
    gauge.SetAlignLeft(!e.fromRight);
    gauge.SetValue(look.value);
    gauge.SetPos({look.area.x, look.area.y});
    gauge.SetWidth(look.area.width);
    gauge.SetHeight(look.area.height);
    gauge.SetAlpha(look.alpha);
    gauge.Draw(g);
}

/// The image holds the left arrow and the right one. They step outwards and back.
void View::DrawArrows(Graphics& g, const Element& e, const Look& look) {
    constexpr int kTouchHeight = 27, kStepFrames = 6;
    const Ref<tarvex::Image>& image = ImageOf(look.picture);
    // With fewer than two pages there is nowhere to turn to. Leaving here also means that no touch
    // areas and no presses are added.
    if (!image || screen_.maxPage_ < 2 || !screen_.isDispPageButton_) return;
    // Takes the place of the blend that DrawPicture set from the Look.
    if (screen_.buttonEffect_) SetBlend(g, Fade, screen_.buttonEffect_->alpha_);
    const int width = image->GetWidth() / 2, height = image->GetHeight();
    // The screen's middle as seen from the current origin: with a screen 240 wide and an origin of
    // 20 it is 120 - 20 = 100. An odd width is rounded up.
    const int middle = (size_.Width + 1) / 2 - g.GetOriginX();
    // 0 for six frames, then 1 for six, and so on.
    const int step = FormManager::GetInstance().loopCounter_ / kStepFrames % 2;
    for (const bool right : {false, true}) {
        // The gap is measured from the middle to the near edge of each arrow. With the middle at
        // 120, a gap of 50 and arrows 16 wide, the left one starts at 54 and the right one at 170.
        const Area arrow{middle + (right ? e.gap : -e.gap - width), look.area.y - height / 2, width, height};
        g.DrawImage(image, arrow.x + (right ? step : -step), arrow.y, right ? width : 0, 0, width, height);
        const Key::ID key = right ? screen_.keyIdPageRight_ : screen_.keyIdPageLeft_;
        // Key::MAX stands for no key. The arrow has been drawn by then, but takes no touch.
        if (key == Key::MAX) continue;
        // Uses the resting place without the step, so the touch area doesn't move with the arrow.
        const Area touched{arrow.x, arrow.y, width, kTouchHeight};
        Key::AddTouch(
            g, Key::WithRoom(touched, e.margins.left, e.margins.top, e.margins.right, e.margins.bottom), key,
            e.state);
        // The record gets a copy of the Look, changed to screen coordinates by adding the origin,
        // with the frame telling left (0) from right (1). The reference is used up before the next
        // turn of the loop, whose emplace_back may move the elements.
        Look& pressed = presses_.emplace_back(Press{key, &e, look}).look;
        pressed.area = arrow.Moved(g.GetOriginX(), g.GetOriginY());
        pressed.frame = right;
    }
}

// --- Particles ---------------------------------------------------------------------------------------------

void View::UpdateEmitter(Node& node) {
    using MyFormEditor::Random::Get;
    // DrawEmitter sets this flag, so nothing is born before the emitter has been drawn.
    if (!node.emits) return;
    const EmitterStyle& style = *node.element->emitter;
    // The children lie between the emitter and node.end: an emitter at 10 with an end of 14 has
    // three, 11 to 13.
    const int children = node.end - static_cast<int>(&node - nodes_.data()) - 1, counter = node.ticks;
    // Goes back to style.first at the largest int, which avoids an overflow and keeps the emitter
    // past its first wait.
    node.ticks = counter == std::numeric_limits<int>::max() ? style.first : counter + 1;
    // The modulo is taken of the counter itself, not of the time since style.first. With first 12
    // and every 5 the first particle comes at 15, then at 20. An every of 0 counts as 1, which
    // also avoids a division by zero, and a most of 0 sets no limit.
    if (counter >= style.first && counter % std::max(style.every, 1) == 0 && children > 0 &&
        (style.most == 0 || std::ssize(node.particles) < style.most)) {
        const int spreadX = style.spreadX == EmitterStyle::kWidth ? node.onScreen.width : style.spreadX;
        // ChildId counts from the node right after the emitter. DrawEmitter adds the same offset
        // to find the node.
        node.particles.push_back({.maxFrame_ = style.life,
                                  .maxScale_ = style.endScale,
                                  .maxAlpha_ = style.endAlpha / 255.0f,
                                  .ChildId = Get(children),
                                  .Start = {Get(0, spreadX), Get(0, style.spreadY)}});
    }
    // Includes the one just born. The finished ones are removed right after, so DrawEmitter
    // doesn't meet them.
    for (MyFormEditor::Particle& particle : node.particles)
        particle.Update();
    std::erase_if(node.particles, [](const MyFormEditor::Particle& particle) { return particle.IsOver(); });
}

void View::DrawEmitter(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const EmitterStyle& style = *node.element->emitter;
    node.emits = true;
    // Unless the style keeps them, the particles are thrown away on a change of screen size and
    // during a pause.
    if (!style.keepOnReset && (screen_.IsChangedScreenSize || FormManager::GetInstance().IsPause()))
        node.particles.clear();
    for (const MyFormEditor::Particle& particle : node.particles) {
        const int age = particle.PassageFrame;
        // Gives the way along one axis. A path that goes forth runs from 0 to length, one that
        // goes back from length to 0, and a path of the other axis stays at 0. With Right, x
        // crosses the width while y has just its start and its sway.
        const auto way = [&](EmitterStyle::Path forth, EmitterStyle::Path back, int length) {
            return MyFormEditor::MyMath::GetPosConstSpeed(style.life, age, style.path == back ? length : 0,
                                                          style.path == forth ? length : 0);
        };
        // The sway is a sine here and a cosine below, so the two together go round instead of
        // along a slanted line. At age 0, x is not moved at all and y by the full swayY.
        const int x = way(EmitterStyle::Right, EmitterStyle::Left, look.area.width) +
                      ToInt(std::sin(age * style.step) * style.swayX);
        const int y = way(EmitterStyle::Down, EmitterStyle::Up, look.area.height) +
                      ToInt(std::cos(age * style.step) * style.swayY);
        Node& child = *(&node + 1 + particle.ChildId);
        // Visibility is judged with the emitter's real parent. A hidden child is skipped in the
        // drawing, but its particle lives on.
        if (!IsVisible(child, parent, nullptr)) continue;
        const int scale = particle.Scale();
        // The particle's point serves as a parent without size, so the child's anchor works around
        // it: a centred child 20 wide starts 10 to the left of the point.
        Look piece = GetLook(
            child, {{look.area.x + particle.Start.x + x, look.area.y + particle.Start.y + y, 0, 0}}, nullptr);
        // Applied after the child has been placed, so a particle shrinks towards its top left
        // corner. A child with a scale of 200 and a particle at 50 give 100.
        piece.scale = piece.scale * scale / 100;
        piece.area.width = piece.area.width * scale / 100;
        piece.area.height = piece.area.height * scale / 100;
        piece.alpha = ToInt(particle.GetAlpha(piece.alpha / 255.0f) * 255);
        // Follows the particle's own age and not the node's ticks, so particles that share a child
        // each run from their own start: at age 13 with every 4, the frame is 3. A frame fixed by
        // a binding is left alone.
        if (piece.runs && child.element->every > 0) piece.frame = age / child.element->every;
        DrawPicture(g, child, parent, piece);
    }
}

}  // namespace game::layout
