// Texts and numbers. A text is put together only when its source, an argument or the language has changed.
#include "game/screens/base/View.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextFormat.h"
#include "base/text/Language.h"
#include "game/formkit/NumImage.h"
#include "game/resid/Res.h"
#include "host/Input.h"

namespace game::layout {
namespace {

// DrawText fills the area behind a focused button with it if the element has no fill of its own.
constexpr Color kFocusedText{127, 127, 255};
constexpr int kTitleWidth = 150;

// Wraps the text in outline tags and repeats the opening tag after each picture. With red,
// A<pic=1>B becomes <bo=255,0,0>A<pic=1><bo=255,0,0>B</bo>.
Text Outlined(const Text& text, Color color) {
    if (color == kNone || text.IsEmpty()) return text;
    const Text tag = Concat(u"<bo=", color.R(), u",", color.G(), u",", color.B(), u">");
    // A pictograph ends an outline.
    std::u16string tagged{std::u16string_view(text)};
    // Looks for the next picture tag and then for its closing bracket. If there is none, the inner
    // npos makes the outer search fail too, which ends the loop. The ++at steps past the bracket,
    // so the search goes on behind that picture.
    for (std::size_t at = 0; (at = tagged.find(u'>', tagged.find(u"<pic=", at))) != tagged.npos;)
        tagged.insert(++at, tag);
    return Concat(tag, Text(tagged), u"</bo>");
}

/// Translations are longer. Where the box has room for a second line they take it, rather than shrink.
int LineSpaceOf(const Element& e, int height, int font) {
    // At font size 12 a box needs a height of 24 for this. A line space set in the element is kept
    // as it is.
    return e.lineSpace == 0 && height >= 2 * font && !Language::Japanese() ? 1 : e.lineSpace;
}

}  // namespace

// Does its work only when the language differs from the one at the last call. Setting shown to
// null makes GetWords build each text again at its next use.
void View::ForgetOtherLanguage() {
    if (const Text language = Language::GetLanguageCode(); std::exchange(language_, language) == language)
        return;
    for (Node& node : nodes_) {
        for (Words& words : node.words) {
            words.shown = nullptr;
            if (words.balloon) words.balloon->SetText(nullptr);
        }
    }
}

// Finds the texts kept for one row. Consecutive rows get different slots: with 15 slots, rows 6 to
// 20 fill each slot once, row 15 taking slot 0. Scrolling hands a slot on to another row, and
// GetWords then notices the changed arguments. The resize can move the slots, so a reference from
// an earlier call shouldn't be held across this one.
View::Words& View::SlotOf(Node& node, const Parent& parent) {
    if (std::ssize(node.words) < parent.rowSlots) node.words.resize(parent.rowSlots);
    return node.words[std::max(parent.index, 0) % parent.rowSlots];
}

// Compares the source and each argument with those of the last call and returns the kept text if
// nothing differs. The arguments are therefore fetched each time, but formatting and translation
// are saved.
View::Words& View::GetWords(Node& node, const Parent& parent, Source source) {
    const Element& e = *node.element;
    Words& words = SlotOf(node, parent);
    bool changed = std::exchange(words.source, source) != source || !words.shown;
    std::size_t count = 0;
    // Once something has changed, all the arguments that follow are stored. Those before it were
    // equal and need no storing.
    const auto note = [&](std::int64_t number, Text text) {
        if (count == words.args.size()) words.args.emplace_back();
        Words::Argument& arg = words.args[count++];
        changed = changed || arg.number != number || arg.text != text;
        if (changed) arg = {number, std::move(text)};
    };
    for (const Binding& b : e.Bindings()) {
        if (b.property != Property::Arg) continue;
        const Text text = b.text ? b.text(ScopeOf(parent)) : nullptr;
        // A null text is stored as an empty one, because null marks a number when the arguments
        // are joined below.
        note(b.text ? 0 : b.number(ScopeOf(parent)), b.text && !text ? Text(u"") : text);
    }
    const std::size_t args = count;
    const bool paged = e.paged && screen_.isDispPageNumber_ && screen_.maxPage_ > 0;
    // The page goes in as one more argument behind those counted in args, so a turned page
    // rebuilds the text without being joined into it. Both numbers share 64 bits, the page above
    // and the page count below. With paging off it is 0, so switching it off is noticed too.
    if (e.paged) note(paged ? std::int64_t{screen_.pageNum_} << 32 | screen_.maxPage_ : 0, nullptr);
    if (!changed) return words;

    TextBuilder joined;
    for (std::size_t i = 0; i < args; ++i) {
        if (i > 0) joined.Add(u'\t');
        const Words::Argument& arg = words.args[i];
        joined.Add(arg.text ? arg.text : SubFormEx::Unit(arg.number, e.commas));
    }
    const Text pattern(std::u16string_view(source ? source : u""));
    const Text arguments = joined.Build();
    // A number gets its digits straight after the pattern and isn't translated.
    Text text = e.Is(Kind::Number) ? pattern + arguments : Language::LT(pattern, arguments);
    // A placeholder with nothing to fill it is removed rather than shown.
    if (text == u"<0>" || (args > 0 && arguments.IsEmpty())) text = text.Replace(u"<0>", u"");
    // Pages are counted from 0 but shown from 1: page 0 of 3 reads 1 / 3.
    if (paged) text = Concat(text, u" ", screen_.pageNum_ + 1, u" / ", screen_.maxPage_);
    // Only a text box carries its outline as tags. DrawLabel passes the colour to the drawing call
    // instead.
    words.shown = e.Is(Kind::TextBox) ? Outlined(text, e.outline) : text;
    return words;
}

// --- Typing ------------------------------------------------------------------------------------------------

MyFormEditor::MyTextLayout& View::TypedOf(const Element& e, Words& words) {
    if (!words.typed) {
        words.typed = std::make_unique<MyFormEditor::MyTextLayout>();
        words.typed->isOneCharacterAtATime = true;
        if (e.speed > 0) words.typed->SetText(u" ");  // so it hasn't ended before it began
    }
    return *words.typed;
}

MyFormEditor::MyBalloon& View::BalloonOf(const Element& e, Words& words) {
    if (!words.balloon) {
        words.balloon = std::make_unique<MyFormEditor::MyBalloon>();
        words.balloon->IsDispOneByOne = e.speed > 0;
        words.balloon->IsKeptOnScreen = true;
    }
    return *words.balloon;
}

// Works before the first drawing as well, since the slot and the layout are made on demand. The
// default Parent leads to the first slot.
MyFormEditor::MyTextLayout& View::GetText(int uid) {
    Node& node = Find(uid, Kind::TextBox);
    return TypedOf(*node.element, SlotOf(node, {}));
}

MyFormEditor::MyBalloon& View::GetBalloon(int uid) {
    Node& node = Find(uid, Kind::Balloon);
    return BalloonOf(*node.element, SlotOf(node, {}));
}

void View::UpdateTyping(Node& node) {
    if (!WasDrawn(node)) return;
    const bool released = host::input::IsMouseReleased(0);
    // Soft key 2 goes back under this label, so it must not also hurry the text.
    const bool canGoBack = screen_.softId2_ == SoftLabel::MODORU;  // without reading on
    Canvas& canvas = Canvas::GetInstance();
    for (Words& words : node.words) {
        if (words.balloon) {
            if (released) words.balloon->Flush();
            words.balloon->Update();
        }
        // isTyping is set by DrawTyped, which has made words.typed by then, so the pointer can be
        // used here. It is set only for elements that block, so the others aren't hurried by these
        // keys.
        if (words.isTyping && (released || (!canGoBack && canvas.CheckKeyPulse(Canvas::KEY_SOFT2)) ||
                               canvas.CheckKeyPulse(Canvas::KEY_SELECT)))
            words.typed->Flush();
    }
}

void View::DrawTyped(Graphics& g, const Element& e, Words& words, const Look& look) {
    MyFormEditor::MyTextLayout& typed = TypedOf(e, words);
    // The layout is set up only when a new text begins, otherwise typing would start over in each
    // frame. A change of colour, font or size alone therefore shows with the next text.
    if (words.begun != words.shown) {
        typed.SetFontSize(look.font);
        typed.SetColor(look.color);
        typed.SetSize(look.area.width, look.area.height);
        typed.SetAnchor(e.pen.anchor);
        typed.SetLineSpace(e.lineSpace);
        typed.SetSpeed(e.speed);
        typed.SetText(words.begun = words.shown);
    }
    typed.Frame();
    words.isTyping = e.blocks && !typed.IsEnd();
    // Switched off again in each frame in which a blocking text is still being typed.
    if (words.isTyping) screen_.isTouchEnableEx_ = false;
    typed.Draw(g, look.area.x, look.area.y);
}

// --- Drawing. Alphas work through the render mode, so that a fading text keeps its layout. -----------------

void View::DrawTitle(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    const Text& title = GetWords(node, parent, look.text).shown;
    if (title.IsEmpty()) return;
    // The title has a width of its own and is centred in the element: in one 240 wide at x 0 it
    // starts at 45, before titleDx is added.
    const float x = look.area.x + (look.area.width - kTitleWidth) / 2.0f + e.titleDx,
                y = look.area.y + e.titleY;
    if (e.fill != kNone) {
        const int edge = 4;
        // The plate's height puts its middle at titleY: with titleY 20 and an edge of 4 it reaches
        // from 4 to 36 below the element's top.
        g.FillRect(look.area.x + edge, look.area.y + edge, look.area.width - 2 * edge, 2 * (e.titleY - edge),
                   e.fill);
    }
    g.PushFont(look.font);
    g.SetColor(look.color);
    if (e.plain) {
        g.DrawText(title, x, y, kTitleWidth, CM);
    } else {
        g.DrawTextBold(title, x, y, kTitleWidth, kBlack, CM);
    }
    g.PopFont();
}

void View::DrawText(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    Words& words = GetWords(node, parent, look.text);
    // In a list the same button stands in each row with the same uid, so the row must have the
    // focus as well.
    const bool focused = e.IsButton() && screen_.keyFocus_.IsVisible &&
                         screen_.keyFocus_.GetFocusUId() == e.uid && parent.rowHasFocus;
    if (focused || e.fill != kNone) {
        const Area back = GetButtonArea(g, node, parent, look);
        g.FillRect(back.x, back.y, back.width, back.height, e.fill != kNone ? e.fill : kFocusedText);
    }
    g.PushFont(look.font);
    // Comes before the test for an empty text, so that DrawTyped also learns when its text has
    // been emptied.
    if (e.Is(Kind::TextBox) && e.speed > 0) {
        DrawTyped(g, e, words, look);
    } else if (words.shown.IsEmpty()) {
        // An existing balloon has to lose its old text, but none is made just for that.
        if (words.balloon) words.balloon->SetText(nullptr);
    } else if (e.Is(Kind::Label)) {
        DrawLabel(g, e, words.shown, look);
    } else if (e.Is(Kind::TextBox)) {
        DrawTextBox(g, e, words.shown, look);
    } else {
        MyFormEditor::MyBalloon& balloon = BalloonOf(e, words);
        balloon.SetText(words.shown);
        balloon.FontSize = look.font;
        balloon.TextColor = look.color;
        balloon.Update();
        balloon.Draw(g, look.area.x, look.area.y, e.pen.anchor);
    }
    g.PopFont();
}

void View::DrawLabel(Graphics& g, const Element& e, const Text& text, const Look& look) {
    float x = look.area.x, y = look.area.y;
    int anchor = e.pen.anchor;
    // Tags and line breaks need the formatted calls. Any other text takes the plain path further
    // down.
    if (text.Contains(u"<") || text.Contains(u"\n")) {
        g.SetColor(look.color);
        if (e.shadow != kNone) {
            // Lives only to the end of this block, so that the label itself, drawn after it, isn't
            // part of the shadow.
            const TextLayout::Silhouette silhouette(e.shadow);
            g.DrawString2(text, x + 1, y + 1, anchor);
        }
        return e.outline != kNone ? g.DrawStringBold2(text, x, y, e.outline, anchor)
                                  : g.DrawString2(text, x, y, anchor);
    }
    tarvex::Font font = g.GetFont();
    // Is given the font, the position and the anchor before they are used, so the drawing calls
    // have to stay below it.
    const TextPlacement localized(font, nullptr, x, y, anchor);
    g.SetFont(font);
    if (e.shadow != kNone) g.DrawPlainString(text, x + 1, y + 1, anchor, e.shadow);
    if (e.outline != kNone) return g.DrawPlainStringBold(text, x, y, anchor, look.color, e.outline);
    g.DrawPlainString(text, x, y, anchor, look.color);
}

void View::DrawTextBox(Graphics& g, const Element& e, const Text& text, const Look& look) {
    const Area& a = look.area;
    if (a.width < 1 || a.height < 1) return;
    const auto draw = [&](float y) {
        TextLayout::Draw(g, text, a.x, y, a.width, a.height, look.color | kBlack,
                         LineSpaceOf(e, a.height, look.font), e.pen.anchor);
    };
    // The shadow goes first, half a pixel lower, and the text is drawn over it with the same
    // layout.
    if (e.shadow != kNone) {
        const TextLayout::Silhouette silhouette(e.shadow);
        draw(a.y + 0.5f);
    }
    draw(a.y);
}

void View::DrawNumber(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    // Checked before GetWords, so without the package no text is put together.
    const ResourceManager* package = Res::GetPackage(look.picture.package);
    if (!package) return;
    MyFormEditor::NumImage::Draw(
        g, *package, look.picture.id, GetWords(node, parent, look.text).shown, look.area.x, look.area.y,
        {.padding = e.gap, .anchor = e.pen.anchor, .scale = look.scale / 100.0f, .imageId = look.image});
}

}  // namespace game::layout
