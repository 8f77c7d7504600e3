// The lines of a screen's table: a builder for each kind of element, and the modifiers that follow it.
#pragma once

#include "game/formkit/KeyFrame.h"
#include "game/screens/base/Bindings.h"
#include "resid/form_editor.h"

#include <algorithm>
#include <array>
#include <span>
#include <type_traits>
#include <utility>

namespace game::layout {

using MyFormEditor::Img;
using MyFormEditor::kFull;
using MyFormEditor::Picture;
using Seb = MyFormEditor::Sheet;
/// A text in Japanese, u"…".
using Source = const char16_t*;

/// A mistake in a table stops the compiler, which names the rule, and the element's uid as a wrong subscript.
constexpr void Require(bool holds, const char* rule, int uid = 0) {
    constexpr bool kElement[1]{true};
    if (!holds && kElement[uid]) throw rule;
}

// --- Values ------------------------------------------------------------------------------------------------

/// Left, centre, right and top, middle, bottom: the anchors of Graphics.
enum Anchor : std::uint8_t {
    LT = 17,
    CT = 18,
    RT = 20,
    LM = 33,
    CM = 34,
    RM = 36,
    LB = 65,
    CB = 66,
    RB = 68
};
/// What an alpha below 255 does: darkens, lets the ground through, adds light to it, takes light from it.
enum Blend : std::uint8_t { Replace, Fade, Light, Subtract };

inline constexpr Color kNone{}, kBlack{0, 0, 0}, kWhite{255, 255, 255}, kDark{32, 32, 32}, kInk{26, 26, 26};
/// Blue is what somebody says. Red warns, gold is for what is won and for figures on dark ground.
inline constexpr Color kHeadline{0, 112, 192}, kBlue{12, 69, 251}, kRed{255, 0, 0}, kGold{255, 255, 0};
/// What has no headline is captioned in light blue. White captions on white bring a ground of teal,
/// small light ones of navy.
inline constexpr Color kSky{0, 176, 240}, kTeal{26, 138, 138}, kNavy{12, 30, 46};
inline constexpr short kScreenUid = 2;

struct Place {
    short in = kScreenUid;  // the parent
    Anchor at = LT;
    short dx = 0, dy = 0, w = 0, h = 0;
};
inline constexpr Place kScreen{kScreenUid, LT, 0, 0, kFull, kFull};

struct Pen {
    std::uint8_t size = 12;
    Color color = kBlack;
    Anchor anchor = CM;
};
struct Edges {
    short left = 0, top = 0, right = 0, bottom = 0;
};
/// Of an image; -1 reaches to its end.
struct Region {
    short u = 0, v = 0, w = -1, h = -1;
};

using BarColors = MyFormEditor::ScrollList::BarColors;
inline constexpr BarColors kOrangeBar{Color(234, 122, 0), Color(226, 226, 226), Color(201, 181, 145)};
inline constexpr BarColors kGreenBar{Color(31, 183, 91), kWhite, Color(225, 223, 223)};

/// The list's children are drawn in each of its cells.
struct ListStyle {
    int id = 0;                 // for OnCreateScrollList
    int columns = 1, rows = 1;  // in view
    int cellW = 0, cellH = 0;
    RowSource items{};
    int count = 0;         // without items
    int firstTouchId = 0;  // is added to the rows that it reports
    int firstRow = -1;     // is selected at the start
    int keysFrom = 0;      // where the keys begin while none is: after the rows that take something away
    bool horizontal = false;
    bool input = true;       // false: no touch, key or focus
    bool oneTouch = false;   // the first touch chooses
    bool selectKey = true;   // the select key chooses
    bool autoSelect = true;  // the selection follows the keys
    bool wrapAll = false;    // after the last line the keys go to the first, not to the top of the view
    bool clip = true;
    bool opening = false;    // the rows slide in one after the other
    bool drawEffect = true;  // the frame around the selected cell
    int effectSize = 6;
    Edges padding{};  // of that frame and of the key focus
    Color frame{}, back{}, cell{}, selected{}, cellLine{};
    int barGap = 4;
    BarColors bar = kOrangeBar;
};

/// Each particle shows one of the emitter's children, by chance, and crosses the emitter's rectangle.
struct EmitterStyle {
    enum Path { Still, Down, Up, Left, Right };
    static constexpr int kWidth = -1;

    int every = 1, life = 1;  // in updates
    int first = 0;            // none before so many updates
    int most = 0;             // at a time; 0: any number
    int endAlpha = 255, endScale = 100;
    Path path = Down;
    int spreadX = kWidth, spreadY = 0;  // how far from the corner they may start
    double step = 0;                    // of the sway's angle: a sine in x, a cosine in y
    int swayX = 0, swayY = 0;
    bool keepOnReset = false;  // through a pause or a change of the screen's size
};

using ModuleFactory = Ref<SubFormEx> (*)();

// --- Elements ----------------------------------------------------------------------------------------------

enum class Kind : std::uint8_t {
    Group,
    Window,
    Arrows,
    Box,
    Line,
    Circle,
    Gradient,
    Image,
    Panel,
    Pattern,
    Sprite,
    Label,
    TextBox,
    Balloon,
    Number,
    Gauge,
    List,
    Emitter,
    Module,
};

/// Its values are its own, then those bound to variables, then what the current key frame says.
struct Element {
    struct Wave {
        short move = 0, wait = 0, min = 0, max = 0;
    };

    Kind kind = Kind::Group;
    short uid = 0;
    Place place{};
    Picture picture{};
    Source text = nullptr;
    Pen pen{};  // a shape's colour too
    Blend blend = Replace;
    short alpha = 255, scale = 100;
    short image = -1, imageLayer = -1, onlyLayer = -1, frame = 0, every = 0, loops = 0, flip = 0;
    short blink = 0, alphaOf = 0, clipInset = -1, lineSpace = 0, speed = 0, margin = 0, gap = 0,
          pressFrame = -1;
    short angle = 0, pivotX = 0, lyingX = 0, lyingY = 0, bobHeight = 0, bobPeriod = 0, titleDx = 0,
          titleY = 14;
    Wave pulse{};
    Region part{};
    float driftX = 0, driftY = 0;
    Color outline{}, shadow{}, fill{}, outerLine{}, innerLine{};
    Key::ID key = Key::MAX;
    CUSTOM_KEY_ID customKey = CUSTOM_KEY_ID::MAX;
    Key::STATE state = Key::KEYCLICK;
    Edges margins{};
    bool hidden = false, early = false, onTop = false, ownSize = false, hasLying = false, blocks = false;
    bool locked = false, noFocus = false, hideFocus = false, noPress = false, opening = false,
         screenTouch = false;
    bool paged = false, plain = false, cancel = false, fromRight = false, originLeft = false, turned = false,
         commas = true;
    std::span<const Source> choices{};
    HookFn hook{}, frontHook{};
    const ListStyle* list = nullptr;
    const EmitterStyle* emitter = nullptr;
    ModuleFactory factory = nullptr;
    std::uint8_t bound = 0;
    std::array<Binding, 8> bindings{};

    constexpr std::span<const Binding> Bindings() const { return {bindings.data(), bound}; }
    constexpr bool Is(auto... kinds) const { return ((kind == kinds) || ...); }
    constexpr bool IsText() const { return Is(Kind::Label, Kind::TextBox, Kind::Balloon); }
    constexpr bool IsImage() const {
        return Is(Kind::Image, Kind::Panel, Kind::Pattern, Kind::Gauge, Kind::Window, Kind::Arrows);
    }
    constexpr bool IsSheet() const { return Is(Kind::Sprite, Kind::Number); }
    /// It stands at a point of its parent and takes no room there.
    constexpr bool IsPoint() const { return Is(Kind::Label, Kind::Balloon, Kind::Number); }
    constexpr bool IsButton() const { return key != Key::MAX || customKey != CUSTOM_KEY_ID::MAX; }

    // clang-format off

    // --- Whether it is seen. A hidden element hides its children. -----------------------------------------

    /// All of its conditions decide alone: key frames and Hidden then don't count.
    constexpr Element&& If(const Flag& v) && { return Bind(Property::Visible, v); }
    /// Unless a key frame shows it.
    constexpr Element&& Hidden() && { return hidden = true, Done(); }
    /// A child of the screen that doesn't wait for the second update.
    constexpr Element&& Early() && { return early = true, Done(); }
    /// Only while no other screen lies above.
    constexpr Element&& OnTop() && { return onTop = true, Done(); }
    /// In the first half of each period.
    constexpr Element&& Blink(short period) && { return blink = period, Done(); }

    // --- Place and size ------------------------------------------------------------------------------------

    constexpr Element&& X(const Int& v) && { return Bind(Property::X, v); }
    constexpr Element&& Y(const Int& v) && { return Bind(Property::Y, v); }
    constexpr Element&& W(const Int& v) && { return Bind(Property::W, v); }
    constexpr Element&& H(const Int& v) && { return Bind(Property::H, v); }
    /// The offsets on a screen that is wider than high.
    constexpr Element&& Lying(short dx, short dy) && { return hasLying = true, lyingX = dx, lyingY = dy, Done(); }
    /// Up and down along a sine.
    constexpr Element&& Bob(short height, short period) && { return bobHeight = height, bobPeriod = period, Done(); }
    /// In percent. It is placed by the scaled size; a group scales what it holds.
    constexpr Element&& Scale(short percent) && { return scale = percent, Done(); }
    constexpr Element&& Scale(const Int& v) && { return Bind(Property::Scale, v); }
    /// Its picture, by degrees about (pivotX, 0).
    constexpr Element&& Turn(short degrees, short pivot = 0) && { return turned = true, angle = degrees, pivotX = pivot, Done(); }
    /// Its hook and its children stay within it.
    constexpr Element&& Clip(short inset = 0) && { return clipInset = inset, Done(); }

    // --- Looks ---------------------------------------------------------------------------------------------

    constexpr Element&& Mode(Blend value) && { return blend = value, Done(); }
    constexpr Element&& Mode(const Int& v) && { return Bind(Property::Blend, v); }
    constexpr Element&& Alpha(short value) && { return alpha = value, Done(); }
    constexpr Element&& Alpha(const Int& v) && { return Bind(Property::Alpha, v); }
    constexpr Element&& AlphaOf(short ancestor) && { return alphaOf = ancestor, Done(); }
    /// The alpha swells and falls in `move` frames and rests for `wait`.
    constexpr Element&& Pulse(short move, short wait, short min, short max) && { return pulse = {move, wait, min, max}, Done(); }
    /// The colour of a text or a shape.
    constexpr Element&& Tint(const Bound<Color>& v) && { return Bind(Property::Color, v); }
    /// A box's outlines.
    constexpr Element&& Lines(Color outer, Color inner = {}) && { return outerLine = outer, innerLine = inner, For(Is(Kind::Box)); }

    // --- Pictures ------------------------------------------------------------------------------------------

    /// Drawn as large as its image; the table's size, if it has one, only places it.
    constexpr Element&& OwnSize() && { return ownSize = true, For(Is(Kind::Image, Kind::Window)); }
    constexpr Element&& Part(Region value) && { return part = value, For(Is(Kind::Image, Kind::Panel)); }
    constexpr Element&& Flip(short mode = 1) && { return flip = mode, For(Is(Kind::Image, Kind::Sprite)); }
    /// What a pattern's offset loses with each draw: positive values move it left and up.
    constexpr Element&& Drift(float x, float y) && { return driftX = x, driftY = y, For(Is(Kind::Pattern)); }
    /// Another image of the same package. In a sheet it takes the place of all layers' images, or of one's.
    constexpr Element&& Pic(Img img, short layer = -1) && {
        Require(img.package == picture.package, "the image is of another package");
        return image = img.id, imageLayer = layer, For(IsSheet());
    }
    constexpr Element&& Pic(const Int& v, short layer = -1) && { return imageLayer = layer, Bind(Property::Image, v, IsSheet() || IsImage()); }
    constexpr Element&& Sheet(const Int& v) && { return Bind(Property::Sheet, v, IsSheet()); }
    constexpr Element&& Frame(short value) && { return frame = value, For(Is(Kind::Sprite)); }
    constexpr Element&& Frame(const Int& v) && { return Bind(Property::Frame, v, Is(Kind::Sprite)); }
    /// Only this layer.
    constexpr Element&& Layer(short layer) && { return onlyLayer = layer, For(Is(Kind::Sprite)); }
    /// The next frame after so many updates. After `limit` loops it stands on frame 0.
    constexpr Element&& Every(short updates, short limit = 0) && { return every = updates, loops = limit, For(Is(Kind::Sprite)); }
    /// Flipping mirrors only the sprites' offsets.
    constexpr Element&& OriginLeft() && { return originLeft = true, For(Is(Kind::Sprite)); }

    // --- Texts and numbers ---------------------------------------------------------------------------------

    /// For <0>, <1>…; texts among them are translated too.
    constexpr Element&& Args(const std::convertible_to<Arg> auto&... v) && {
        return (Bind(Property::Arg, Arg(v), IsText() || Is(Kind::Window)), ...);
    }
    /// Its numbers are written in plain digits.
    constexpr Element&& NoCommas() && { return commas = false, For(IsText()); }
    constexpr Element&& Font(const Int& v) && { return Bind(Property::Font, v, IsText()); }
    constexpr Element&& Outline(Color color) && { return outline = color, For(Is(Kind::Label, Kind::TextBox)); }
    constexpr Element&& Shadow(Color color) && { return shadow = color, For(Is(Kind::Label, Kind::TextBox)); }
    /// Behind the text, or behind a window's title.
    constexpr Element&& Fill(Color color) && { return fill = color, For(Is(Kind::TextBox, Kind::Window)); }
    /// Between lines. Without it a Japanese text isn't broken, but drawn smaller until it fits.
    constexpr Element&& Space(short pixels) && { return lineSpace = pixels, For(Is(Kind::TextBox)); }
    /// 1000 is the usual speed. Until a blocking text is complete, a tap or a key only completes it.
    constexpr Element&& Typed(short value = 1000, bool blocking = true) && { return speed = value, blocks = blocking, For(Is(Kind::TextBox, Kind::Balloon)); }
    /// One of them by chance, for the life of the screen.
    constexpr Element&& Pick(std::span<const Source> sources) && { return choices = sources, For(IsText()); }
    /// Signs before a number.
    constexpr Element&& Prefix(Source source) && { return text = source, For(Is(Kind::Number)); }
    /// Between its digits.
    constexpr Element&& Gap(short pixels) && { return gap = pixels, For(Is(Kind::Number)); }
    /// What a gauge's filling leaves free at both ends.
    constexpr Element&& Margin(short pixels) && { return margin = pixels, For(Is(Kind::Gauge)); }
    constexpr Element&& FromRight() && { return fromRight = true, For(Is(Kind::Gauge)); }

    // --- The window ----------------------------------------------------------------------------------------

    /// The title's size, how far it is from the middle, and its middle from the top.
    constexpr Element&& Title(std::uint8_t font, short dx = 0, short y = 14) && { return pen.size = font, titleDx = dx, titleY = y, For(Is(Kind::Window)); }
    /// The title has no outline.
    constexpr Element&& Plain() && { return plain = true, For(Is(Kind::Window)); }
    /// The title ends in "2 / 3".
    constexpr Element&& Paged() && { return paged = true, For(Is(Kind::Window)); }
    /// A button in the corner for the soft key that goes back.
    constexpr Element&& Cancel() && { return cancel = true, For(Is(Kind::Window)); }

    // --- Buttons -------------------------------------------------------------------------------------------

    /// It can be touched `more` around it, and the keys reach it. An image, a panel or a sprite swells when
    /// it is pressed, and OnTouch comes six frames later.
    constexpr Element&& Button(Key::ID id, Edges more = {}, Key::STATE when = Key::KEYCLICK) && { return key = id, margins = more, state = when, Done(); }
    constexpr Element&& Button(CUSTOM_KEY_ID id, Edges more = {}, Key::STATE when = Key::KEYCLICK) && { return customKey = id, margins = more, state = when, Done(); }
    /// For a button or a list. The first takes its touch and its focus, the second only its focus.
    constexpr Element&& TouchIf(const Flag& v) && { return Bind(Property::Touch, v); }
    constexpr Element&& FocusIf(const Flag& v) && { return Bind(Property::Focus, v); }
    /// Its touch area is as large as the screen.
    constexpr Element&& ScreenTouch() && { return screenTouch = true, Done(); }
    /// Unless a key frame says Touch(true).
    constexpr Element&& Locked() && { return locked = true, Done(); }
    constexpr Element&& NoFocus() && { return noFocus = true, Done(); }
    /// The focus goes away when it has chosen this.
    constexpr Element&& HideFocus() && { return hideFocus = true, Done(); }
    /// It settles into its place as the screen opens.
    constexpr Element&& Opening() && { return opening = true, Done(); }
    /// It doesn't swell, and OnTouch comes at once.
    constexpr Element&& NoPress() && { return noPress = true, Done(); }
    constexpr Element&& PressFrame(short value) && { return pressFrame = value, For(Is(Kind::Sprite)); }

    // --- Hooks: before its children, and after them --------------------------------------------------------

    constexpr Element&& Draw(const HookFn& fn) && { return hook = fn, Done(); }
    constexpr Element&& DrawFront(const HookFn& fn) && { return frontHook = fn, Done(); }

    // clang-format on

    constexpr Element&& Bind(Property property, const Binding& binding, bool fits = true) {
        Require(bound < bindings.size(), "too many variables");
        bindings[bound] = binding;
        bindings[bound++].property = property;
        return For(fits);
    }

  private:
    constexpr Element&& Done() { return static_cast<Element&&>(*this); }
    constexpr Element&& For(bool fits) { return Require(fits, "the modifier doesn't fit this kind"), Done(); }
};

// --- Builders ----------------------------------------------------------------------------------------------

// clang-format off

/// Draws nothing: it places, clips or hides its children, or is touched.
constexpr Element Group(short uid, Place p) { return {.uid = uid, .place = p}; }
constexpr Element Hook(short uid, Place p, const HookFn& fn) { return {.uid = uid, .place = p, .blend = Fade, .hook = fn}; }
/// In the middle of the screen, moved by its offsets. What follows it waits until it has opened.
constexpr Element Window(short uid, Place p, Img i, Source title = nullptr) { return {.kind = Kind::Window, .uid = uid, .place = p, .picture = i, .text = title, .pen = {12, kWhite}}; }
/// They turn the pages, if there are several: `distance` from the middle, `y` below the parent's top.
constexpr Element Arrows(short in, short distance, short y, Edges more = {40, 40, 40, 0}, Img i = Res::RESFORMEDITOR_IMG::ARW_BASE, Key::STATE when = Key::KEYENTER) {
    return {.kind = Kind::Arrows, .place = {in, LT, 0, y}, .picture = i, .gap = distance, .state = when, .margins = more};
}

/// kNone leaves it empty within its Lines.
constexpr Element Box(short uid, Place p, Color c) { return {.kind = Kind::Box, .uid = uid, .place = p, .pen = {.color = c}}; }
/// From its corner, by its width and height.
constexpr Element Line(short uid, Place p, Color c) { return {.kind = Kind::Line, .uid = uid, .place = p, .pen = {.color = c}}; }
/// Around its corner, as wide as its width.
constexpr Element Circle(short uid, Place p, Color c) { return {.kind = Kind::Circle, .uid = uid, .place = p, .pen = {.color = c}}; }
constexpr Element Gradient(short uid, Place p, Color top, Color bottom) { return {.kind = Kind::Gradient, .uid = uid, .place = p, .pen = {.color = top}, .blend = Fade, .fill = bottom}; }

/// Stretched; in nine pieces; repeated.
constexpr Element Image(short uid, Place p, Img i) { return {.kind = Kind::Image, .uid = uid, .place = p, .picture = i}; }
constexpr Element Panel(short uid, Place p, Img i) { return {.kind = Kind::Panel, .uid = uid, .place = p, .picture = i}; }
constexpr Element Pattern(short uid, Place p, Img i) { return {.kind = Kind::Pattern, .uid = uid, .place = p, .picture = i}; }
/// The sheet's base point is the element's top left corner.
constexpr Element Sprite(short uid, Place p, Seb s) { return {.kind = Kind::Sprite, .uid = uid, .place = p, .picture = s, .blend = Fade}; }

/// One line at a point; a text fitted into a rectangle; a balloon whose tail is at a point.
constexpr Element Label(short uid, Place p, Source t, Pen pen = {}) { return {.kind = Kind::Label, .uid = uid, .place = p, .text = t, .pen = pen, .blend = Fade}; }
constexpr Element TextBox(short uid, Place p, Source t, Pen pen = {}) { return {.kind = Kind::TextBox, .uid = uid, .place = p, .text = t, .pen = pen, .blend = Fade}; }
constexpr Element Balloon(short uid, Place p, Source t, Pen pen = {9, kBlue, CB}) { return {.kind = Kind::Balloon, .uid = uid, .place = p, .text = t, .pen = pen, .blend = Fade}; }
/// A whole number, or a text of digits and signs, at a point.
constexpr Element Number(short uid, Place p, Seb s, Anchor a, const Arg& v) { return Element{.kind = Kind::Number, .uid = uid, .place = p, .picture = s, .pen = {.anchor = a}, .blend = Fade}.Bind(Property::Arg, v); }
/// From 0 to 1.
constexpr Element Gauge(short uid, Place p, Img i, const Bound<float>& v) { return Element{.kind = Kind::Gauge, .uid = uid, .place = p, .picture = i}.Bind(Property::Value, v); }

/// As large as its cells in view. The style is a constant of its own.
constexpr Element List(short uid, Place p, const ListStyle& s) { return {.kind = Kind::List, .uid = uid, .place = p, .list = &s}; }
constexpr Element Emitter(short uid, Place p, const EmitterStyle& s) { return {.kind = Kind::Emitter, .uid = uid, .place = p, .emitter = &s}; }
/// Another screen within this one: `Module(31, kScreen, MakeScreen<SubFormStatusBarSub>)`
constexpr Element Module(short uid, Place p, ModuleFactory make) { return {.kind = Kind::Module, .uid = uid, .place = p, .factory = make}; }

// clang-format on

// --- Shared parts ------------------------------------------------------------------------------------------

namespace detail {

template <class T>
struct Part {
    using Line = T;
    static constexpr std::size_t size = 1;
};
template <class T, std::size_t N>
struct Part<T[N]> {
    using Line = T;
    static constexpr std::size_t size = N;
};
template <class T, std::size_t N>
struct Part<std::array<T, N>> : Part<T[N]> {};

}  // namespace detail

/// A table of lines, and of arrays of them.
template <class First, class... Rest>
constexpr auto Join(const First& first, const Rest&... rest) {
    using Line = typename detail::Part<First>::Line;
    std::array<Line, (detail::Part<First>::size + ... + detail::Part<Rest>::size)> all{};
    auto next = all.begin();
    const auto append = [&next](const auto& part) {
        if constexpr (std::is_convertible_v<decltype(part), Line>) {
            *next++ = part;
        } else {
            next = std::ranges::copy(part, next).out;
        }
    };
    append(first);
    (append(rest), ...);
    return all;
}

/// `Repeat<3>([]<int I>() { return Label(10 + I, …).Args(Var<&S::texts_, I>); })`
template <int N, class Part>
constexpr auto Repeat(const Part& part) {
    return [&]<int... I>(std::integer_sequence<int, I...>) {
        return Join(part.template operator()<I>()...);
    }
    (std::make_integer_sequence<int, N>());
}

template <class Screen>
Ref<SubFormEx> MakeScreen() {
    return Make<Screen>();
}

}  // namespace game::layout
