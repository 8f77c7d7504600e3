#pragma once

#include "base/graphics/Balloon.h"
#include "base/port/Core.h"
#include "base/types/Point.h"

#include <any>
#include <concepts>
#include <functional>

namespace tarvex::framework {

class BalloonObject;
class WorldComponent;

/// How a speech balloon comes: it rises or sinks a little, or bobs.
enum class BalloonStyles { Normal, Up, Down, Shake };

/// What can have a speech balloon: the objects of a world, and the buildings on its map.
class Speaker {
  public:
    Speaker(const Speaker&) = delete;
    Speaker& operator=(const Speaker&) = delete;

    /// Shown for `length` frames after `delay` ones; -1: until it is taken away. False, and nothing changes,
    /// while a balloon of higher priority is shown. The offset counts from GetFukidashiPosition.
    bool SetFukidashi(const Point& offset, const Text& text, int length, int delay = 0,
                      int color = Balloon::Blue, BalloonStyles style = BalloonStyles::Normal,
                      const std::any& arg = {});
    bool SetFukidashi(const Point& offset, const Ref<Seb>& seb, int sebFrame, int length, int delay = 0,
                      BalloonStyles style = BalloonStyles::Normal, const std::any& arg = {});
    /// A template of TfFukidashi; -1 takes the balloon away.
    bool SetFukidashi(const Point& offset, int id, int length, int delay = 0, const std::any& arg = {});
    /// Each without an offset.
    template <class Content, class... Args>
    requires(!std::convertible_to<Content, Point>) bool SetFukidashi(const Content& content, int number,
                                                                     const Args&... args) {
        return SetFukidashi(Point(), content, number, args...);
    }
    bool CheckFukidashiPriority(int priority) const;
    /// Throws before the speaker has come into a world.
    void CheckFukidashiError() const;
    /// Null when there is none any more.
    const Ref<BalloonObject>& FukidashiObject();
    /// Null takes the present one away; another one only takes its place.
    void SetFukidashiObject(const Ref<BalloonObject>& balloon);
    virtual PointF GetFukidashiPosition() const = 0;

  protected:
    Speaker() = default;
    ~Speaker() = default;

    /// Null before it has come into one.
    virtual WorldComponent* GetFukidashiWorld() const = 0;
    /// Calls `show`, unless it has to be silent.
    virtual bool TryFukidashi(const std::function<bool()>& show) { return show(); }
    /// To where the speaker is now.
    void MoveFukidashi();
    void RemoveFukidashi();

    Ref<BalloonObject> fukidashi_;

  private:
    template <class Data>
    bool ShowFukidashi(const Point& offset, const Data& data, int length, int delay, const std::any& arg);

    Point fukidashiOffset_;
};

}  // namespace tarvex::framework
