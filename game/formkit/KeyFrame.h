// The time line of a screen: what its elements do in which frames, and what happens on the way.
#pragma once

#include "base/types/Color.h"
#include "game/formkit/Kit.h"
#include "game/formkit/SoftLabel.h"
#include "game/resid/Package.h"

#include <cstdint>
#include <span>

namespace MyFormEditor {

/// A size: the screen's and one pixel more. kFull + n is n more than that.
inline constexpr int kFull = 20000;
constexpr int ResolveSize(int size, int screenSize) {
    return size > kFull / 2 ? size - kFull + screenSize + 1 : size;
}

/// An image or a sheet of a package, made from its enumerator. `Res::RESCOM_IMG::Id(77)` names one by number.
struct Picture {
    Res::Package package = Res::Package::None;
    short id = -1;
};
struct Img : Picture {
    template <class Id>
    requires std::is_enum_v<Id>
    constexpr Img(Id id) : Picture{ImagePackage(id), static_cast<short>(id)} {}
};
struct Sheet : Picture {
    template <class Id>
    requires std::is_enum_v<Id>
    constexpr Sheet(Id id) : Picture{SheetPackage(id), static_cast<short>(id)} {}
};

/// What an element does for some frames. Whatever it doesn't say stays the element's own.
struct KeyFrame {
    static constexpr short kOwn = -32768;
    enum Motion : std::uint8_t { Jump, Eased, Linear };

    short uid = 0, start = 0, length = 1;
    Motion motion = Jump;
    bool visible = true, isRotReverse = false, counts = false, hasColor = false;
    short x = kOwn, y = kOwn, w = kOwn, h = kOwn, alpha = kOwn, scale = kOwn, angle = kOwn;
    short frame = kOwn, flip = kOwn, touch = kOwn;
    Picture image{}, sheet{};
    const char16_t* text = nullptr;
    Color color{};
    SoftLabel::SOFT left = SoftLabel::MAX, right = SoftLabel::MAX;

    constexpr bool Covers(int at) const { return start <= at && at < start + length; }

    constexpr KeyFrame&& At(short dx, short dy) && { return x = dx, y = dy, Done(); }
    constexpr KeyFrame&& Size(short width, short height) && { return w = width, h = height, Done(); }
    constexpr KeyFrame&& Alpha(short value) && { return alpha = value, Done(); }
    /// In percent. Only a move goes to or from it: a Hold keeps the element's own.
    constexpr KeyFrame&& Scale(short percent) && { return scale = percent == 0 ? 100 : percent, Done(); }
    /// For elements with Turn. `reverse` goes the other way round.
    constexpr KeyFrame&& Angle(short degrees, bool reverse = false) && {
        return angle = degrees, isRotReverse = reverse, Done();
    }
    /// The sprite stands on this frame, or goes on from it with the time line.
    constexpr KeyFrame&& Frame(short value) && { return frame = value, Done(); }
    constexpr KeyFrame&& CountFrom(short value) && { return frame = value, counts = true, Done(); }
    constexpr KeyFrame&& Flip(short mode = 1) && { return flip = mode, Done(); }
    constexpr KeyFrame&& Pic(Img img) && { return image = img, Done(); }
    constexpr KeyFrame&& Sheet(MyFormEditor::Sheet seb) && { return sheet = seb, Done(); }
    /// It takes the element's arguments.
    constexpr KeyFrame&& Say(const char16_t* source) && { return text = source, Done(); }
    constexpr KeyFrame&& Tint(Color value) && { return hasColor = true, color = value, Done(); }
    constexpr KeyFrame&& Touch(bool on) && { return touch = on, Done(); }
    /// For uid 2, the screen itself.
    constexpr KeyFrame&& Labels(SoftLabel::SOFT l, SoftLabel::SOFT r) && {
        return left = l, right = r, Done();
    }

  private:
    constexpr KeyFrame&& Done() { return static_cast<KeyFrame&&>(*this); }
};

/// Happens when the time line reaches its frame, in this order: sound, report, stop or wait, end, jump.
struct MyFrameEvent {
    int frame = 0;
    int id = -1;       // for OnTimeLineEvent and for jumps to it; -1: none
    bool stop = true;  // also where it jumps: say false to play on
    bool end = false;  // closes the screen
    int wait = 0;      // updates until it plays on
    int jump = -1;     // the id of an event
    int sound = -1;
    bool jingle = false;
};

/// The values of an element that key frames move. The size is that before scaling.
struct Pose {
    int x = 0, y = 0, w = 0, h = 0;
    int alpha = 255, scale = 100, angle = 0;
};

/// The key frames of one element. Where they overlap, the first counts.
struct Track {
    std::span<const KeyFrame* const> keys;

    /// Null when there is none.
    const KeyFrame* At(int frame) const;
    /// While `key` is the current one. The screen's size is for sizes of kFull.
    Pose Evaluate(const KeyFrame& key, float frame, const Pose& own, int screenWidth, int screenHeight) const;
};

}  // namespace MyFormEditor
