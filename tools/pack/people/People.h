#pragma once

#include "tools/pack/art/Studio.h"
#include "tools/pack/people/Look.h"

namespace pack {

/// One frame of a motion.
struct Stance {
    std::string pose = "stand";
    std::string face = {};  // none: their own
    std::vector<std::string> things = {};
    Spot shift = {};  // of all but the shadow
    Spot nod = {};    // of the head
    int turn = 0;     // quarters, with the clock
    bool hasShadow = true;
};

/// People from the parts, poses and motions in art/people. All heads have one cutting and all bodies another,
/// so that the game can put anybody's images into any sheet. Directions 0 to 3 are up right, down right, down
/// left and up left; a figure's point is between its feet.
class People {
  public:
    /// The images that a sheet's sprites name. The game replaces all but the things.
    enum Image { kHead = 0, kThings = 1, kUmbrella = 2, kBody = 300 };

    explicit People(Studio& studio);

    /// The line of that name or, without one, of that number.
    Look GetLook(const Line& asker, std::string_view name, int number = -1) const;
    /// A pose is a motion of one frame. "walk+bag" holds a thing all the time.
    std::vector<Stance> GetMotion(const Line& asker, std::string_view name) const;

    Picture DrawHeads(const Look& look) const;
    Picture DrawBodies(const Look& look) const;
    /// With colours, the umbrellas in those.
    Picture DrawThings(std::span<const Colour> umbrella = {}) const;

    /// The layers of a sheet's frame, from the back.
    std::vector<tarvex::Sprite> Compose(const Line& asker, const Stance& stance, int direction) const;
    /// All of them in one picture, for scenes. The frames repeat.
    Picture DrawFigure(const Line& asker, std::string_view person, int direction,
                       std::string_view motion = "stand", int frame = 0) const;

  private:
    /// Where a picture lies around its point, and in its image.
    struct Cell {
        Area bounds, place = {};
    };
    struct Posture {
        Pose pose;
        Cell sides[2];  // front, back
    };
    struct Thing {
        const Line* line;
        Options options;
        Cell cell = {};

        bool IsUmbrella() const { return options.Has("umbrella"); }
    };
    /// A sprite before it is mirrored, and the thing that it shows, if any.
    struct Layer {
        tarvex::Sprite sprite;
        const Thing* thing = nullptr;
    };

    void ReadPoses();
    void ReadThings(bool umbrellas);
    Picture DrawThing(const Thing& thing, std::span<const Colour> given = {}) const;
    const Posture& NeedPosture(const Line& asker, const std::string& name) const;
    std::vector<Layer> Stack(const Line& asker, const Stance& stance, bool back) const;

    Script script_;
    std::map<std::string, Posture> postures_;
    std::map<std::string, Thing> things_;
};

/// =head [NAME]: without a name, the person who has the image's number.
Drawing DrawHeadImage(Studio& studio, const Request& request);
/// =body [NAME]: without a name, the person whose number is 100 less than the image's.
Drawing DrawBodyImage(Studio& studio, const Request& request);
/// =things, or =things CLOTH/SPOTS for an umbrella.
Drawing DrawThingsImage(Studio& studio, const Request& request);
/// =motion NAME DIRECTION: a sheet for anybody.
Drawing DrawMotionSheet(Studio& studio, const Request& request);
/// =figure PERSON MOTION DIRECTION [at:X,Y] [slow:TIMES]: a sheet of one person, with an image of its own.
Drawing DrawFigureSheet(Studio& studio, const Request& request);

}  // namespace pack
