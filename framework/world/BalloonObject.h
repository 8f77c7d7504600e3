#pragma once

#include "base/graphics/Balloon.h"
#include "base/port/Core.h"
#include "framework/world/WorldObject.h"

#include <optional>

namespace tarvex::framework {

/// A speech balloon in a world. Its owner keeps it above itself.
class BalloonObject : public WorldObject {
  public:
    using Styles = BalloonStyles;

    /// For `length` frames, -1 without end, after `delay` ones.
    explicit BalloonObject(const Balloon& balloon, int length = 20, int delay = 0,
                           Styles style = Styles::Normal);
    /// It shows nothing.
    BalloonObject(int length, int delay, Styles style);
    explicit BalloonObject(const Text& text, int length = 20, int delay = 0, int color = Balloon::Blue,
                           Styles style = Styles::Normal)
        : BalloonObject(Balloon(text, color), length, delay, style) {}
    BalloonObject(const Ref<Seb>& seb, int sebFrame, int length = 20, int delay = 0,
                  Styles style = Styles::Normal)
        : BalloonObject(MakePicture(seb, sebFrame), length, delay, style) {}

    Text ClassName() const override { return u"BalloonObject"; }

    int balloonId_ = -1;       // its template
    bool playingOnly_ = true;  // shown only while the world plays

    /// How much higher it is drawn at a frame.
    static int GetH(Styles style, int frame);
    /// Draws one at once, h above the point.
    static void Show(Graphics& g, float x, float y, float h, Balloon& balloon, Styles style = Styles::Normal,
                     int time = 0);
    static void Show(Graphics& g, float x, float y, float h, const Text& text, int color,
                     Styles style = Styles::Normal, int time = 0);
    static void Show(Graphics& g, float x, float y, float h, const Ref<Seb>& seb, int sebFrame,
                     Styles style = Styles::Normal, int time = 0);
    /// A balloon without a text around a frame of a sheet, which may be null.
    static Balloon MakePicture(const Ref<Seb>& seb, int sebFrame);

  protected:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;

  private:
    void Age();

    std::optional<Balloon> balloon_;
    int delay_, frame_ = 0, length_;
    Styles style_;
    int lastAppFrame_ = 0;
};

}  // namespace tarvex::framework
