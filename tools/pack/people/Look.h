#pragma once

#include "tools/pack/art/Script.h"

namespace pack {

struct Spot {
    int x = 0, y = 0;
};

/// Where the joints are, from the point between the feet, for somebody who looks down left.
struct Pose {
    int bob = 0;  // how much lower the trunk is
    Spot head, farHand, nearHand, farFoot, nearFoot;

    /// pose NAME BOB HEAD FAR-HAND NEAR-HAND FAR-FOOT NEAR-FOOT
    explicit Pose(const Line& line);
};

/// What somebody looks like: parts that are grids of letters, and the colours that the letters stand for.
class Look {
  public:
    /// The side of a head's cell.
    static constexpr int kHeadCell = 24;

    /// person NAME NUMBER SKIN HAIR FACE,PART… TRUNK TOP LEGS ACCENT HAT
    Look(const Script& script, const Line& line);

    /// A cell. Without a face's name it is their own.
    Tones DrawHead(bool back, std::string_view face = {}) const;
    Tones DrawHand() const;
    /// The hands are holes, since uniforms are worn by people of any skin.
    Tones DrawBody(const Pose& pose, bool back) const;
    /// What holds anybody's body in that pose.
    static Area BodyBounds(const Pose& pose);

  private:
    /// NAME' from behind where there is one.
    void AddPart(Tones& target, const std::string& name, Spot at, const Letters& letters, bool back) const;

    const Script& script_;
    const Line& line_;
    std::vector<std::string> parts_;
    Letters head_, body_;
};

}  // namespace pack
