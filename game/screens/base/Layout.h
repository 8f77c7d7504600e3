// A screen's table as a whole, and the rules that the compiler checks in it.
#pragma once

#include "game/screens/base/Element.h"

namespace game::layout {

using MyFormEditor::KeyFrame;
using MyFormEditor::MyFrameEvent;

// clang-format off
/// Key frames of element `uid`, for `length` frames from `start`: it stands, is hidden, or moves from where it
/// was in the frame before, slowly at both ends or at constant speed.
constexpr KeyFrame Hold(short uid, short start, short length = 1) { return {uid, start, length}; }
constexpr KeyFrame Hide(short uid, short start, short length = 1) { return {uid, start, length, KeyFrame::Jump, false}; }
constexpr KeyFrame Ease(short uid, short start, short length = 1) { return {uid, start, length, KeyFrame::Eased}; }
constexpr KeyFrame Glide(short uid, short start, short length = 1) { return {uid, start, length, KeyFrame::Linear}; }
// clang-format on

/// Plays once, in that update of the screen.
struct Jingle {
    int sound = -1, at = 1;
    int percent = -1;  // of the volume; -1: the usual one
};

struct Layout {
    Source name = nullptr;
    std::span<const Element> elements{};  // in drawing order: each after its parent and its elder siblings
    Jingle jingle{};
    std::span<const KeyFrame> keys{};
    std::span<const MyFrameEvent> events{};
    int frames = 0;  // of the time line, which plays from the start and begins again at its end
    SoftLabel::SOFT left = SoftLabel::NONE, right = SoftLabel::MODORU;
    Key::ID rootKey = Key::MAX;                         // a touch anywhere presses it
    Key::ID pageLeft = Key::MAX, pageRight = Key::MAX;  // with Arrows, 9 and 8 unless others are named
    int firstFocus = -1;
    int bgm = -2;                   // negative: the music goes on
    int counter = -2;               // loopCounterEx_ at the start; from 5 on the window is open at once
    int backSound = 56;             // -1: none
    bool hidesWhenCovered = false;  // the window and what follows, under another screen
    bool fadeIn = false, fadeOut = false;
    bool finishStep = true;  // the window is empty while the screen fades out
    bool blur = true;
    bool subForm = true;  // false: no back key, ripples or fades
};

namespace detail {

constexpr const Element* Find(const Layout& layout, int uid) {
    for (const Element& e : layout.elements) {
        if (e.uid == uid) return &e;
    }
    return nullptr;
}

/// An element that may still get children.
struct OpenElement {
    int uid = kScreenUid;
    const char* row = nullptr;  // the class of the rows that it lies in
    bool inList = false, isEmitter = false;
};

constexpr void CheckOwners(const Element& e, const OpenElement& parent, const char* screen) {
    const auto isOwn = [&](const char* owner) { return !owner || owner == screen; };
    for (const Binding& b : e.Bindings()) {
        Require(isOwn(b.owner) || b.owner == parent.row, "a variable of another class", e.uid);
        Require(!b.needsRow || parent.inList, "a getter for rows outside a list", e.uid);
        if (b.property == Property::Touch || b.property == Property::Focus)
            Require(e.IsButton() || e.Is(Kind::List), "TouchIf or FocusIf without Button", e.uid);
    }
    Require(isOwn(e.hook.owner) && isOwn(e.frontHook.owner), "a hook of another class", e.uid);
    Require(!e.Is(Kind::List) || isOwn(e.list->items.owner), "rows of another class", e.uid);
}

constexpr void CheckElements(const Layout& layout, const char* screen) {
    OpenElement open[24]{};
    int depth = 0, windows = 0;
    for (const Element& e : layout.elements) {
        Require(e.Is(Kind::Arrows) || (e.uid > kScreenUid && Find(layout, e.uid) == &e),
                "a uid is used twice", e.uid);
        while (depth >= 0 && open[depth].uid != e.place.in)
            --depth;
        Require(depth >= 0, "the parent isn't open here: children follow their parent", e.uid);
        const OpenElement parent = open[depth];
        CheckOwners(e, parent, screen);
        bool hasAlphaSource = e.alphaOf == 0;
        for (int i = 1; i <= depth; ++i)
            hasAlphaSource = hasAlphaSource || open[i].uid == e.alphaOf;
        Require(hasAlphaSource, "AlphaOf names no ancestor", e.uid);
        Require(!e.Is(Kind::Window) || ++windows == 1, "a second window", e.uid);
        Require(!parent.inList || !e.Is(Kind::List, Kind::Window, Kind::Emitter, Kind::Module),
                "not within a list", e.uid);
        Require(!parent.isEmitter || e.Is(Kind::Sprite, Kind::Image), "particles are sprites or images",
                e.uid);
        const bool isList = e.Is(Kind::List);
        Require(!isList || (e.list->cellW > 0 && e.list->cellH > 0), "cells without a size", e.uid);
        open[++depth] = {e.uid, isList ? e.list->items.row : parent.row, isList || parent.inList,
                         e.Is(Kind::Emitter)};
    }
    Require(layout.firstFocus == -1 || Find(layout, layout.firstFocus), "firstFocus names no element");
}

constexpr const MyFrameEvent* FindEvent(const Layout& layout, int id) {
    for (const MyFrameEvent& event : layout.events) {
        if (event.id == id) return &event;
    }
    return nullptr;
}

constexpr void CheckTimeLine(const Layout& layout) {
    for (const KeyFrame& key : layout.keys) {
        Require(key.uid == kScreenUid || Find(layout, key.uid), "a key frame of no element");
        Require(key.start >= 0 && key.length >= 0 && key.start < layout.frames,
                "a key frame beyond `frames`");
    }
    for (const MyFrameEvent& event : layout.events) {
        Require(event.frame >= 0 && event.frame < layout.frames, "an event beyond `frames`");
        Require(event.wait == 0 || !event.stop, "an event that waits needs .stop = false");
        const MyFrameEvent* at = &event;
        for (std::size_t jumps = 0; at->jump != -1 && !at->end; ++jumps) {
            Require(jumps < layout.events.size(), "jumps in a circle");
            at = FindEvent(layout, at->jump);
            Require(at, "a jump to no event");
        }
    }
}

}  // namespace detail

/// The table of that layout class, checked.
template <class Screen>
consteval Layout For(Layout layout) {
    detail::CheckElements(layout, &kTag<Screen>);
    detail::CheckTimeLine(layout);
    return layout;
}

}  // namespace game::layout
