#pragma once

#include "base/port/JRandom.h"
#include "tests/support/game/GameFixture.h"

#include <set>

namespace game::rough {

/// Works the program without any idea of it. Its actions throw when an error escapes a frame.
class Monkey {
  public:
    /// It has found one of the ways to quit.
    struct Quit {};

    Monkey(support::Game& game, int seed) : game_(game), random_(seed) {}

    /// One thing, in a few frames.
    void Act();
    /// Back to the running store, a lesson of the tutorial or the title. Throws when there is no way.
    void Leave();
    /// Lets the store run unpainted, and leaves the screens that come up.
    void Pass(int steps);
    /// From the store; it tries again when something else comes first.
    void OpenMenu();
    void Frames(int count);

    static std::string TopName();
    static bool IsAtTitle();
    /// Nothing lies over the store, and its clock runs.
    static bool IsPlaying();

    std::set<std::string> screensSeen;

  private:
    int Below(int count) { return random_.NextInt(count); }
    template <class List>
    auto OneOf(const List& list) {
        return std::data(list)[Below(static_cast<int>(std::size(list)))];
    }
    Point AnyPixel();
    /// Within one of the touch areas of the last paint.
    Point AimedPixel();
    void Run(const std::string& script, int frames);

    void TapArea();
    void TapAnywhere();
    void TapTwice();
    void Hold();
    void Drag();
    void TwoFingers();
    void Wheel();
    void Key();
    void HoldKey();
    void Type();
    void OtherButton();
    void SoftKey();
    void Resize();
    void Wait();

    support::Game& game_;
    JRandom random_;
};

}  // namespace game::rough
