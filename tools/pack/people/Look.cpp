/*
 * Draws people from letter grids and limbs two pixels wide, with head, hand and body as separate
 * pictures. A person's line becomes two tables from letters to inks, which differ in the word that
 * gives the accent. Heads and bodies are stacked layer by layer and outlined once the stack is
 * complete. A body is placed relative to the point between the feet, with y growing downwards, so
 * most of it has a negative y.
 */
#include "tools/pack/people/Look.h"

#include <cmath>

namespace pack {
namespace {

// Places of the words in a person's line, counted from 0, so the order here must follow that line.
enum Word : std::size_t { kSkin = 3, kHair, kParts, kTrunk, kTop, kLegs, kAccent, kHat };

constexpr Spot kHeadInCell{5, 7};
constexpr int kNeck = -12, kBrowRows = 7;
/// Marks the hands until the outline is drawn. No ramp has this tone otherwise within a body.
constexpr Ink kHand(Ramp::Skin, 0);

Spot ReadSpot(const Line& line, std::size_t word) {
    const std::vector<int> numbers = ReadInts(line, line.Word(word, "a joint"), 2);
    return {numbers[0], numbers[1]};
}

Letters MakeLetters(const Line& line, Word accent) {
    const auto colour = [&](Word word) { return ReadColour(line, line.Word(word, "a colour")); };
    const Colour skin = colour(kSkin), hair = colour(kHair);
    const bool fair = skin.ramp == Ramp::Skin;
    const struct {
        Colour colour;
        std::string_view letters, tones;
    } sets[] = {
        {skin, "zsS", "234"},
        {hair, "dhH", hair.ramp == Ramp::Ink ? "235" : "234"},
        {colour(kTop), "ecC", "234"},
        {colour(kLegs), "qp", "23"},
        {colour(accent), "baA", "234"},
        {{Ramp::White}, "uvw", "125"},
        {{Ramp::Ink}, "kg", "03"},
        {{Ramp::Brown}, "fF", "24"},
        {{Ramp::Yellow}, "oyY", "234"},
        {{Ramp::Sky}, "itT", "124"},
        {{Ramp::Pink}, "P", "3"},
        {{Ramp::Green}, "G", "3"},
        {{Ramp::Red}, "Rmr", fair ? "335" : "314"},
    };
    Letters letters;
    for (const auto& set : sets) {
        // Letters and tones pair up by position: z, s and S get tones 2, 3 and 4 of the skin. Both
        // strings must be equally long, and a letter in two sets would keep the later colour.
        for (std::size_t i = 0; i < set.letters.size(); i++)
            letters[set.letters[i]] = set.colour[set.tones[i] - '0'];
    }
    return letters;
}

/// A line 2 wide.
void DrawLimb(Tones& target, Spot from, Spot to, Ink light, Ink shade) {
    // At least one step, so that equal ends do not divide by 0.
    const int dx = to.x - from.x, dy = to.y - from.y, steps = std::max({std::abs(dx), std::abs(dy), 1});
    const bool level = std::abs(dx) > std::abs(dy);
    for (int i = 0; i <= steps; i++) {
        const auto along = [&](int start, int way) {
            return static_cast<int>(std::nearbyint(start + static_cast<double>(way * i) / steps));
        };
        const int x = along(from.x, dx), y = along(from.y, dy);
        target.Set(x, y, light);
        // The shade lies below a limb that is more level than steep, and otherwise to its right,
        // diagonals included.
        target.Set(x + !level, y + level, shade);
    }
}

/// Lays a nearer limb on top, with a darker line beside and under it.
void Cover(Tones& target, const Tones& limb) {
    // Visits the limb's raster, which must therefore span the target's area. The darker line falls
    // to the left of the limb and below it, and just where something is drawn already, so it does
    // not widen the figure.
    limb.ForEach([&](int x, int y, Ink ink) {
        if (ink)
            target.Set(x, y, ink);
        else if (target.Get(x, y) && (limb.Get(x + 1, y) || limb.Get(x, y - 1)))
            target.Set(x, y, target.Get(x, y).Shaded(-2));
    });
}

}  // namespace

Pose::Pose(const Line& line)
    : bob(ReadInt(line, line.Word(2, "the bob"))),
      head(ReadSpot(line, 3)),
      farHand(ReadSpot(line, 4)),
      nearHand(ReadSpot(line, 5)),
      farFoot(ReadSpot(line, 6)),
      nearFoot(ReadSpot(line, 7)) {}

// Keeps references to the script and the line, which must both outlive this object.
Look::Look(const Script& script, const Line& line)
    : script_(script),
      line_(line),
      parts_(Split(line.Word(kParts, "the face"), ',')),
      head_(MakeLetters(line, kHat)),
      body_(MakeLetters(line, kAccent)) {}

void Look::AddPart(Tones& target, const std::string& name, Spot at, const Letters& letters, bool back) const {
    const LetterGrid* behind = back ? script_.FindGrid(name + "'") : nullptr;
    // A head or trunk without a grid from behind falls back to the front one; DrawHead leaves out
    // other such parts before they get here.
    const LetterGrid& grid = behind ? *behind : script_.NeedGrid(line_, name);
    Put(target, grid.Draw(letters), at.x + grid.x, at.y + grid.y);
}

Tones Look::DrawHead(bool back, std::string_view face) const {
    Tones head(kHeadCell, kHeadCell);
    AddPart(head, "head", kHeadInCell, head_, back);
    if (!back) AddPart(head, face.empty() ? parts_[0] : std::string(face), kHeadInCell, head_, false);
    for (std::size_t i = 1; i < parts_.size(); i++) {
        if (!back || script_.FindGrid(parts_[i] + "'")) AddPart(head, parts_[i], kHeadInCell, head_, back);
    }
    // Hair and hats throw a shadow on the brow.
    const Tones lit = head;
    lit.ForEach([&](int x, int y, Ink ink) {
        const Ink above = lit.Get(x, y - 1);
        // Skin of the middle tone is darkened above row 7 + 7 = 14 if another ramp lies right over
        // it. The outline is added later and so throws no shadow.
        if (y < kHeadInCell.y + kBrowRows && ink == head_['s'] && above && above.ramp != ink.ramp)
            head.Set(x, y, ink.Shaded(-1));
    });
    return Outlined(head).Cut(head.Bounds());
}

Tones Look::DrawHand() const {
    Tones hand(2, 2);
    hand.Fill(hand.Bounds(), head_['s']);
    hand.Set(1, 1, head_['z']);
    return hand;
}

Area Look::BodyBounds(const Pose& pose) {
    int left = -5, right = 5, top = kNeck + pose.bob, bottom = 0;
    for (const Spot joint : {pose.farHand, pose.nearHand, pose.farFoot, pose.nearFoot}) {
        left = std::min(left, joint.x), right = std::max(right, joint.x + 2);
        top = std::min(top, joint.y), bottom = std::max(bottom, joint.y + 1);
    }
    left = std::min(left, pose.farFoot.x - 1);
    // Leaves a pixel on each side for the outline: with bob 0 and no joint further out, -5 to 5
    // and -12 to 0 become 12x14 from -6,-13.
    return {left - 1, top - 1, right - left + 2, bottom - top + 2};
}

Tones Look::DrawBody(const Pose& pose, bool back) const {
    const Area bounds = BodyBounds(pose);
    const int neck = kNeck + pose.bob;
    const auto arm = [&](int shoulder, Spot hand, char light, char shade) {
        Tones limb(bounds);
        // Shoulders and hips move with the bob while hands and feet stay put, so a lower trunk
        // shortens the legs.
        DrawLimb(limb, {shoulder, neck + 1}, hand, body_[light], body_[shade]);
        limb.Fill({hand.x, hand.y, 2, 2}, kHand);
        return limb;
    };
    const auto leg = [&](int hip, Spot foot) {
        Tones limb(bounds);
        DrawLimb(limb, {hip, neck + 6}, {foot.x, foot.y - 1}, body_['p'], body_['q']);
        limb.Fill({foot.x - 1, foot.y, 3, 1}, body_['f']);
        return limb;
    };
    Tones body = arm(-5, pose.farHand, 'c', 'e');
    // From behind, the feet swap heights but not sides: with the far foot at y -3 and the near one
    // at 0, this leg ends at 0 and the next at -3.
    Cover(body, leg(-3, {pose.farFoot.x, (back ? pose.nearFoot : pose.farFoot).y}));
    Cover(body, leg(1, {pose.nearFoot.x, (back ? pose.farFoot : pose.nearFoot).y}));
    const Tones near = arm(3, pose.nearHand, 'C', 'c');
    const bool nearIsHidden = back && pose.nearHand.x < 1;  // it is in front of the chest
    if (nearIsHidden) Cover(body, near);
    AddPart(body, line_.Word(kTrunk, "the trunk"), {-4, neck}, body_, back);
    if (!nearIsHidden) Cover(body, near);

    Tones result = Outlined(body).Cut(bounds);
    // The hands are cleared after outlining, as the outline would otherwise take them for empty
    // space around the body.
    body.ForEach([&](int x, int y, Ink ink) {
        if (ink == kHand) result.Set(x, y, {});
    });
    return result;
}

}  // namespace pack
