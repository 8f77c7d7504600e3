// The walk over a table.
#include "game/screens/base/View.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/TextPlaces.h"
#include "game/formkit/effects/ButtonEffect.h"
#include "game/resid/Res.h"
#include "game/shell/GameView.h"

#include <algorithm>

namespace game::layout {

// Turns a screen's table of elements into nodes and walks them in a draw to put pictures, texts,
// touch areas and focus places on the screen. The constructor links the flat table into subtrees
// by giving each node the index after its last descendant. DrawNode places a node and records
// where it was drawn, then DrawContents goes down into its children. A window that is covered or
// still opening sets outcome_, which stops the walk at all levels. AddButton fills presses_ during
// a draw, and HasPress and StartPress later work from that.
View::View(SubFormEx& screen) : screen_(screen), nodes_(screen.GetLayout().elements.size()) {
    const Layout& table = screen.GetLayout();
    for (const KeyFrame& key : table.keys)
        keys_.push_back(&key);
    // Stable, so that the key frames of one uid keep the order of the table, and sorted because
    // trackOf finds their range by binary search.
    std::ranges::stable_sort(keys_, {}, &KeyFrame::uid);
    const auto trackOf = [&](short uid) {
        return MyFormEditor::Track{{std::ranges::lower_bound(keys_, uid, {}, &KeyFrame::uid),
                                    std::ranges::upper_bound(keys_, uid, {}, &KeyFrame::uid)}};
    };
    screenTrack_ = trackOf(kScreenUid);

    std::vector<Node*> open;
    for (int i = 0; i < std::ssize(nodes_); ++i) {
        Node& node = nodes_[i];
        const Element& e = *(node.element = &table.elements[i]);
        // The table must list a parent before its children. With A, B in A and C in A, C takes B
        // off the stack and keeps A, so B ends at 2 and A at 3. An element whose parent isn't open
        // starts a new root.
        while (!open.empty() && open.back()->element->uid != e.place.in)
            open.pop_back();
        open.push_back(&node);
        for (Node* ancestor : open) {
            ancestor->end = i + 1;
            if (e.alphaOf != 0 && ancestor->element->uid == e.alphaOf) node.alphaSource = ancestor;
        }
        node.track = trackOf(e.uid);
        node.text = e.choices.empty() ? e.text : e.choices[MyFormEditor::Random::Get(std::ssize(e.choices))];
        // These pointers hold because nodes_ gets its full size up front; it must not grow later.
        if (e.Is(Kind::List)) lists_.push_back(&node);
        if (e.Is(Kind::Module)) modules_.push_back(&node);
    }
}

// Returns the first element with the uid; a missing one, or one of another kind than asked for,
// throws.
View::Node& View::Find(int uid, std::optional<Kind> kind) {
    const auto node = std::ranges::find(nodes_, uid, [](const Node& n) { return n.element->uid; });
    if (node == nodes_.end() || (kind && node->element->kind != *kind))
        throw port::ArgumentException(Concat(screen_.subFormName_, u" has no such element: ", uid));
    return *node;
}

bool View::Update() {
    bool atRest = true;
    for (Node& node : nodes_) {
        const Element& e = *node.element;
        if (e.every > 0 && screen_.loopCounterEx_ % e.every == 0)
            node.ticks = port::SaturatingAdd(node.ticks, 1);
        if (e.speed > 0) UpdateTyping(node);
        if (e.Is(Kind::Emitter)) UpdateEmitter(node);
        // UpdateList stands first so that it runs for later lists even when an earlier one is
        // still moving.
        if (e.Is(Kind::List)) atRest = UpdateList(node) && atRest;
        if (e.Is(Kind::Module)) {
            ModuleOf(node)->Update();
            // A finished module is let go; the next call of ModuleOf makes a new one from the
            // factory.
            if (node.module->IsFinished()) node.module = nullptr;
        }
    }
    return atRest;
}

// --- Drawing -----------------------------------------------------------------------------------------------

View::Outcome View::Draw(Graphics& g) {
    ++draws_;
    outcome_ = Outcome::Whole;
    size_ = TfGameView::GameSize();
    presses_.clear();
    ForgetOtherLanguage();
    screen_.keyFocus_.BeginRects();
    if (screen_.keyFocus_.IsVisible) TextPlaces::Begin();  // for the hand that points at the focus
    if (const Key::ID key = screen_.GetLayout().rootKey; key != Key::MAX) Key::AddScreenTouch(g, key);

    DrawChildren(g, 0, std::ssize(nodes_), {{screen_.leftX_, screen_.topY_, size_.Width, size_.Height + 1}});

    // The focus keeps its place while the screen isn't all there.
    if (outcome_ != Outcome::Whole || screen_.loopCounterEx_ < 0) return outcome_;
    for (Node* node : lists_) {
        if (node->list && !WasDrawn(*node)) node->list->SetIsKeyFocus(false);
    }
    screen_.keyFocus_.EndRects();
    return outcome_;
}

void View::DrawChildren(Graphics& g, int first, int end, const Parent& parent) {
    for (int i = first; i < end && outcome_ == Outcome::Whole; i = nodes_[i].end)
        DrawNode(g, nodes_[i], parent);
}

void View::DrawNode(Graphics& g, Node& node, const Parent& parent) {
    const Element& e = *node.element;
    const KeyFrame* key = node.track.At(screen_.currentTimeLineFrameId_);
    if (!IsVisible(node, parent, key)) {
        // A hidden emitter loses its particles, so it doesn't come back with old ones. The
        // descendants aren't reached, and lastDraw stays old for the whole subtree.
        node.emits = false;
        node.particles.clear();
        return;
    }
    if (e.Is(Kind::List)) ListOf(node);  // which has its size
    const Look look = GetLook(node, parent, key);
    const bool isWindow = e.Is(Kind::Window);
    if (isWindow) g.PushOrigin();
    if (!isWindow || OpenWindow(g, node, parent, look)) {
        node.lastDraw = draws_;
        // Must follow OpenWindow, which moves the origin. An area at (10, 20) under an origin of
        // (100, 50) is at (110, 70) on the screen.
        node.onScreen = look.area.Moved(g.GetOriginX(), g.GetOriginY());
        node.alpha = look.alpha;
        node.takesTouch = look.touch;
        DrawPicture(g, node, parent, look);
        if (e.IsButton() && look.touch) AddButton(g, node, parent, look);
        DrawContents(g, node, parent, look);
    }
    if (isWindow) g.PopOrigin();
}

/// Moves the origin so that the window is in the middle. False ends the draw.
bool View::OpenWindow(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    if (screen_.IsCovered()) return outcome_ = Outcome::Covered, false;
    const Element& e = *node.element;
    const Ref<tarvex::Image>& named = Res::GetImage(look.picture.package, look.picture.id);
    const Ref<tarvex::Image>& image = named ? named : Res::GetImage(Res::RESFORMEDITOR_IMG::WINDOW_BASE);
    Area frame = look.area;
    if (e.ownSize && image) frame = {frame.x, frame.y, image->GetWidth(), image->GetHeight()};
    MyFormEditor::MyMath::SetOffsetPosCenter(g, frame.width, frame.height);
    if (!screen_.DrawWindow(g, image, frame, !e.ownSize)) return outcome_ = Outcome::Opening, false;
    if (e.cancel) screen_.DrawCancelButton(g, frame);
    DrawTitle(g, node, parent, look);
    return true;
}

/// The hooks and the children, within the element's clip.
void View::DrawContents(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    if (e.clipInset >= 0) {
        Area clip = look.area.Grown(-e.clipInset, -e.clipInset, -e.clipInset, -e.clipInset);
        if (clip.x + clip.width == size_.Width) ++clip.width;  // the screen may end within a unit
        g.PushClip();
        // Outside a list row the outer clip is lifted, so the element may draw beyond its
        // ancestors' clips; within a row the outer clip still cuts.
        if (parent.index == -1) g.ClearClip();
        g.ClipRect(clip.x, clip.y, clip.width, clip.height, false);
    }
    CallHook(g, e.hook, e, parent, look);
    if (e.Is(Kind::List)) {
        DrawList(g, node, look);
    } else if (e.Is(Kind::Emitter)) {
        DrawEmitter(g, node, parent, look);
    } else {
        // A copy, so the row, its index and its alpha reach the descendants. The area is replaced
        // at each level, the scale by groups alone.
        Parent inner = parent;
        inner.area = look.area;
        if (e.Is(Kind::Group)) inner.scale = look.scale;
        DrawChildren(g, static_cast<int>(&node - nodes_.data()) + 1, node.end, inner);
    }
    CallHook(g, e.frontHook, e, parent, look);
    if (e.clipInset >= 0) g.PopClip();
}

void View::CallHook(Graphics& g, const HookFn& hook, const Element& e, const Parent& parent,
                    const Look& look) {
    if (!hook.call) return;
    if (e.Is(Kind::Group)) SetBlend(g, look.blend, look.alpha);
    const Area& a = look.area;
    hook.call(screen_, {g, a.x, a.y, a.width, a.height, parent.index,
                        e.Is(Kind::Sprite) ? look.picture.id : -1, look.alpha});
    g.SetRenderMode();
}

// --- Buttons -----------------------------------------------------------------------------------------------

void View::AddButton(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    const bool isCustom = e.key == Key::MAX;
    // In a list the row picks the key: a customKey of 40 in row 2 gives 42, so the ids of the rows
    // must follow one another. Outside a list the index is -1 and adds nothing.
    const auto customKey = static_cast<CUSTOM_KEY_ID>(static_cast<int>(e.customKey) +
                                                      (isCustom ? std::max(parent.index, 0) : 0));
    const int value = isCustom ? SubFormEx::TouchValueOf(customKey) : e.key;
    const Area area = GetButtonArea(g, node, parent, look);
    // The origin is taken off so that the area begins at the corner of the screen: with an origin
    // of (100, 50) it starts at (-100, -50).
    const Area touched =
        e.screenTouch ? Area{-g.GetOriginX(), -g.GetOriginY(), size_.Width, size_.Height} : area;
    Key::AddTouch(g, Key::WithRoom(touched, e.margins.left, e.margins.top, e.margins.right, e.margins.bottom),
                  value, e.state);

    if (!e.noPress && e.Is(Kind::Image, Kind::Panel, Kind::Sprite) &&
        (e.state == Key::KEYCLICK || e.state == Key::KEYENTER)) {
        presses_.push_back({value, &e, look});
        // Kept in screen coordinates, since FindPress compares it with the last touch and
        // StartPress uses it after the origin of this draw is gone.
        presses_.back().look.area = node.onScreen;
    }
    if (e.noFocus || !look.focus || !parent.rowHasFocus) return;
    screen_.keyFocus_.AddRect(
        {.area = area.Moved(g.GetOriginX(), g.GetOriginY()),
         .uId = e.uid,
         .keyId = e.key,
         .customKeyId = customKey,
         .option = e.IsText() || e.Is(Kind::Window) ? KeyFocusRect::LABEL : KeyFocusRect::NONE,
         .isHiddenKeyFocusAfterSelect = e.hideFocus});
}

/// Where its picture is, which for sprites and for what stands at a point isn't where it was placed.
View::Area View::GetButtonArea(Graphics& g, Node& node, const Parent& parent, const Look& look) {
    const Element& e = *node.element;
    Area area = look.area;
    if (e.Is(Kind::Sprite)) {
        const Ref<tarvex::Seb>& sheet = Res::GetSeb(look.picture.package, look.picture.id);
        const tarvex::Sprite first = sheet ? sheet->GetSprite(0, 0) : tarvex::Sprite();
        // A sprite's first part may lie off its point: a TransX of -20 at a scale of 50 moves the
        // area by -10.
        return area.Moved(first.TransX * look.scale / 100, first.TransY * look.scale / 100);
    }
    if (!e.IsPoint()) return area;
    // Text at a point may have no width of its own, so the words it shows are measured in the font
    // of its look.
    if (area.width == 0 && e.IsText()) {
        g.PushFont(look.font);
        area.width = g.StringWidth(SlotOf(node, parent).shown);
        g.PopFont();
    }
    if (area.height == 0) area.height = look.font;
    const Point corner = Graphics::GetAnchorPosition(area.x, area.y, area.width, area.height, e.pen.anchor);
    return {corner.X, corner.Y, area.width, area.height};
}

// Takes the last element drawn with the key, or the first in the table when none was drawn. MAX
// marks elements without a key, so it gives -1.
int View::GetUidOf(Key::ID keyId) const {
    const Node* found = nullptr;
    for (const Node& node : nodes_) {
        if (node.element->key == keyId && (!found || WasDrawn(node))) found = &node;
    }
    return found && keyId != Key::MAX ? found->element->uid : -1;
}

/// Of several with one key, the one that was touched.
const View::Press* View::FindPress(int value) const {
    const TfGameView* view = GameView::GetInstance();
    const Press* found = nullptr;
    for (const Press& press : presses_) {
        if (press.value != value) continue;
        found = &press;
        if (view && press.look.area.Contains(view->lastTouchX, view->lastTouchY)) break;
    }
    return found;
}

void View::StartPress(int value) const {
    using namespace MyFormEditor::MyEffect;
    const Press* press = FindPress(value);
    if (!press) return;
    const Element& e = *press->element;
    const Look& look = press->look;
    if (e.Is(Kind::Sprite)) {
        const Ref<tarvex::Seb>& sheet = Res::GetSeb(look.picture.package, look.picture.id);
        if (!sheet || sheet->GetMaxFrame() < 1) return;
        // Wraps around the sheet: frame 5 of 4 becomes 1. The test above keeps out an empty sheet,
        // which would divide by zero.
        const int frame = (e.pressFrame != -1 ? e.pressFrame : look.frame) % sheet->GetMaxFrame();
        AddButtonEffect({look.area.x, look.area.y}, *sheet, frame, 0, look.scale, look.flip, look.image);
        return;
    }
    const Ref<tarvex::Image>& image = Res::GetImage(look.picture.package, look.picture.id);
    if (!image) return;
    // The frames of arrows lie side by side in one image: frame 2 at a width of 30 starts at x 60.
    const Area part = e.Is(Kind::Arrows)
                          ? Area{look.frame * look.area.width, 0, look.area.width, look.area.height}
                          : PartOf(e, *image);
    if (e.Is(Kind::Panel)) return AddPanelEffect(look.area, image, part);
    AddButtonEffect(look.area, image, part, look.flip);
}

// --- Modules -----------------------------------------------------------------------------------------------

const Ref<SubFormEx>& View::ModuleOf(Node& node) {
    if (node.module) return node.module;
    SubFormEx& module = *(node.module = node.element->factory());
    module.isModule_ = true;
    module.Init();
    // Comes after Init so that these end up off whatever Init sets.
    module.isPlayTimeLine_ = module.keyFocus_.IsEnable = module.keyFocus_.IsVisible = false;
    return node.module;
}

void View::DrawModule(Graphics& g, Node& node, const Look& look) {
    const Ref<SubFormEx> module = ModuleOf(node);
    module->MoveTimeLineTo(0);
    module->SetPos(node.onScreen.x, node.onScreen.y);
    module->SetFormAlpha(look.alpha);
    g.PushOrigin();
    module->Draw(g);
    g.PopOrigin();
    // The module's own focus is off, so its places join the screen's and the keys can reach them
    // there.
    for (const KeyFocusRect& rect : module->keyFocus_.ListKeyFocusRects())
        screen_.keyFocus_.AddRect(rect);
}

}  // namespace game::layout
