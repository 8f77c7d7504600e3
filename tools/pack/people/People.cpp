/*
 * Reads poses, things and motions from the scripts and turns them into head, body and thing
 * images, sprite sheets and finished figures. The constructor settles where poses and things lie
 * in their images; the drawing methods later fill these same places, so a sheet's sprites fit
 * whoever's image is put in. A motion's name becomes a list of stances, and Stack turns a stance
 * into ordered layers around the feet. Compose makes sprites of these layers, while DrawFigure
 * draws the parts themselves into one picture. The free functions at the end answer requests
 * through the studio's People object.
 */
#include "tools/pack/people/People.h"

namespace pack {
namespace {

using tarvex::Sprite;

constexpr int kCell = Look::kHeadCell;
// From the point between the feet to the upper left corner of the head's cell, before the pose's
// head, its bob and the nod are added.
constexpr Spot kHeadFromFeet{-12, -32};
// These two take the cells of the upper row that kFaces leaves free, columns 0 and 3. The hand
// fills just 2 by 2 pixels of its cell.
constexpr Area kBackOfHead{0, 0, kCell, kCell}, kHandPlace{3 * kCell, 0, 2, 2};
/// The game knows these cells too.
constexpr struct {
    std::string_view name;
    // Counted in cells, not pixels. DrawHeads and PlaceOfFace both read them, so a change here
    // moves the picture and the sprite together.
    int column, row;
} kFaces[] = {{"", 0, 1},    {"happy", 1, 1}, {"surprise", 2, 1},
              {"sad", 3, 1}, {"sleep", 1, 0}, {"wakeup", 2, 0}};

// For "sleep", at column 1 and row 0, this gives {kCell, 0, kCell, kCell}. Fail must not return
// here, as no area follows it.
Area PlaceOfFace(const Line& asker, std::string_view name) {
    for (const auto& face : kFaces) {
        if (face.name == name) return {face.column * kCell, face.row * kCell, kCell, kCell};
    }
    asker.Fail("there is no face \"" + std::string(name) + "\"");
}

Sprite MakeSprite(int image, const Area& place, int x, int y) {
    return {.TexId = image, .U = place.x, .V = place.y, .W = place.w, .H = place.h, .TransX = x, .TransY = y};
}

Spot ReadOffset(const Line& line, std::string_view word) {
    const std::vector<int> numbers = ReadInts(line, word, 2);
    return {numbers[0], numbers[1]};
}

// Directions 0 and 3 look up the picture, away from the viewer. With the mirroring of directions
// below 2, two drawn sides serve all four directions.
bool IsBack(int direction) {
    return direction == 0 || direction == 3;
}

int ReadDirection(const Line& line, std::size_t word) {
    return line.Number(line.Word(word, "the direction"), 0, 3);
}

// The result points into the request's first word, so the request has to outlive it.
std::string_view NameIfAny(const Request& request) {
    return request.line.words.empty() ? std::string_view() : request.line.words[0];
}

}  // namespace

// Things and umbrellas are read in two passes because they are arranged in two separate images,
// kThings and kUmbrella. The things keep pointers to lines of script_, which must therefore stay
// as it is once they are read.
People::People(Studio& studio)
    : script_(studio.GetSources().ReadLines("art/people/"), {"person", "pose", "thing", "motion"}) {
    ReadPoses();
    ReadThings(false);
    ReadThings(true);
}

void People::ReadPoses() {
    std::vector<Picture> cells;
    for (const Block* block : script_.All("pose")) {
        const Pose pose(block->head);
        const Area bounds = Look::BodyBounds(pose);
        // Front and back have the same bounds around the feet. Their places in the image follow
        // below, once the sizes of all poses are known.
        postures_.emplace(block->head.words[1], Posture{pose, {{bounds}, {bounds}}});
        // Blank pictures of the right size are enough for arranging, one for each side; a body
        // can't be drawn until somebody's look is known.
        cells.insert(cells.end(), 2, Picture(bounds));
    }
    const std::vector<Area> places = Arrange(cells);
    auto place = places.begin();
    for (auto& [name, posture] : postures_) {
        for (Cell& side : posture.sides)
            side.place = *place++;
    }
}

// Draws the things in their own colours to learn their sizes, then gives them places. things[i],
// pictures[i] and places[i] belong together, so a line that is skipped must add to none of them.
void People::ReadThings(bool umbrellas) {
    std::vector<Thing*> things;
    std::vector<Picture> pictures;
    for (const Block* block : script_.All("thing")) {
        const Line& line = block->head;
        Thing thing{&line, Options(line, 4, {"umbrella", "behind", "over", "bare", "shadow"})};
        if (thing.IsUmbrella() != umbrellas) continue;
        pictures.push_back(DrawThing(thing));
        // A std::map leaves its elements where they are when more are added, so these pointers
        // stay good while the loop goes on.
        things.push_back(&things_.emplace(line.words[1], std::move(thing)).first->second);
    }
    const std::vector<Area> places = Arrange(pictures);
    for (std::size_t i = 0; i < things.size(); i++)
        things[i]->cell = {pictures[i].Bounds(), places[i]};
}

Picture People::DrawThing(const Thing& thing, std::span<const Colour> given) const {
    const Line& line = *thing.line;
    const std::vector<Colour> own = ReadColours(line, line.Word(2, "the colours"));
    const LetterGrid& grid = script_.NeedGrid(line, line.words[1]);
    Tones tones = grid.Draw(Letters(given.empty() ? own : given));
    // The grid's offset brings the picture to where it lies around the thing's point; ReadThings
    // keeps that as the cell's bounds.
    tones.Move(grid.x, grid.y);
    if (!thing.options.Has("shadow")) return ToPicture(thing.options.Has("bare") ? tones : Outlined(tones));
    // A shadow takes the shape of its grid but not the colours: where there is ink it gets
    // kShadow, elsewhere an empty pixel. It gets no outline either.
    Picture shadow(tones.Bounds());
    tones.ForEach([&](int x, int y, Ink ink) { shadow.Set(x, y, ink ? kShadow : host::Pixel()); });
    return shadow;
}

Look People::GetLook(const Line& asker, std::string_view name, int number) const {
    if (!name.empty()) return {script_, script_.Need(asker, "person", name).head};
    for (const Block* block : script_.All("person")) {
        // Compared as text, so a person whose line says 07 is not found under 7.
        if (block->head.Word(2, "the number") == std::to_string(number)) return {script_, block->head};
    }
    asker.Fail("no person has the number " + std::to_string(number));
}

// The part before the first plus sign is a motion or a pose; the others are faces or things that
// hold for its whole length. For "walk+bag+happy" each stance of walk gets a bag added to its
// things and "happy" in place of its face.
std::vector<Stance> People::GetMotion(const Line& asker, std::string_view name) const {
    const std::vector<std::string> names = Split(name, '+');
    std::vector<Stance> stances;
    const Block* motion = script_.Find("motion", names[0]);
    // Without a motion of that name the word is taken for a pose. It is not looked up here but in
    // Stack, through NeedPosture, which fails if there is none.
    if (!motion) stances.push_back({names[0]});
    for (const Line& line : motion ? std::span(motion->lines) : std::span<const Line>()) {
        const Options options(line, 1, {"face", "hold", "shift", "nod", "turn", "times", "flying"});
        // Checks the pose while the motion's own line is at hand, so that a failure points to that
        // line and not to the asker's.
        NeedPosture(line, line.words[0]);
        Stance stance{line.words[0], options.Get("face")};
        if (options.Has("hold")) stance.things = Split(options.Get("hold"), ',');
        stance.shift = ReadOffset(line, options.Get("shift", "0,0"));
        stance.nod = ReadOffset(line, options.Get("nod", "0,0"));
        stance.turn = line.Number(options.Get("turn", "0"), 0, 3);
        stance.hasShadow = !options.Has("flying");
        // times:3 puts in three equal stances, so the length of a motion is the sum of its times.
        stances.insert(stances.end(), static_cast<std::size_t>(line.Number(options.Get("times", "1"), 1, 99)),
                       stance);
    }
    // Happens with a motion block that has no lines. DrawFigure divides by the number of stances
    // and relies on this check.
    if (stances.empty()) asker.Fail("the motion has no frames");
    for (Stance& stance : stances) {
        for (const std::string& more : std::span(names).subspan(1)) {
            // Faces are tried first, so a thing that shares its name with a face can't be added
            // with a plus sign, but hold: can still name it.
            if (std::ranges::any_of(kFaces, [&](const auto& face) { return face.name == more; }))
                stance.face = more;
            else
                stance.things.push_back(more);
        }
    }
    return stances;
}

// Need fails for a name that the script lacks. After it, at() finds the posture, since ReadPoses
// has entered the script's poses.
const People::Posture& People::NeedPosture(const Line& asker, const std::string& name) const {
    script_.Need(asker, "pose", name);
    return postures_.at(name);
}

// The cells must stay those that Stack's sprites name, because a sheet made for anybody cuts its
// heads and hands there.
Picture People::DrawHeads(const Look& look) const {
    Tones heads(4 * kCell, 2 * kCell);
    Put(heads, look.DrawHead(true), kBackOfHead.x, kBackOfHead.y);
    Put(heads, look.DrawHand(), kHandPlace.x, kHandPlace.y);
    for (const auto& face : kFaces)
        Put(heads, look.DrawHead(false, face.name), face.column * kCell, face.row * kCell);
    return ToPicture(heads);
}

Picture People::DrawBodies(const Look& look) const {
    std::vector<Picture> pictures;
    std::vector<Area> places;
    for (const auto& [name, posture] : postures_) {
        // false and true serve as the indexes 0 and 1 of sides. A picture and its place are pushed
        // in step, since Assemble gets them as two lists.
        for (const bool back : {false, true}) {
            pictures.push_back(ToPicture(look.DrawBody(posture.pose, back)));
            places.push_back(posture.sides[back].place);
        }
    }
    return Assemble(std::move(pictures), places);
}

Picture People::DrawThings(std::span<const Colour> umbrella) const {
    std::vector<Picture> pictures;
    std::vector<Area> places;
    for (const auto& [name, thing] : things_) {
        // Without colours this skips the umbrellas, with colours everything else, as the
        // constructor arranged the two in separate images.
        if (thing.IsUmbrella() == umbrella.empty()) continue;
        pictures.push_back(DrawThing(thing, umbrella));
        places.push_back(thing.cell.place);
    }
    return Assemble(std::move(pictures), places);
}

// Lists the layers from back to front: shadow, things behind, far hand, near hand, body, head,
// things in front. Places count from the feet of an unmirrored figure; Compose and DrawFigure do
// the mirroring, each in its own way.
std::vector<People::Layer> People::Stack(const Line& asker, const Stance& stance, bool back) const {
    const Posture& posture = NeedPosture(asker, stance.pose);
    const Pose& pose = posture.pose;
    std::vector<Layer> layers;
    // A sprite lies at the sum of the cell's bounds, the point it hangs from and the stance's
    // shift. Bounds at -3,-20, a point of 5,4 and a shift of 1,0 give 3,-16.
    const auto add = [&](int image, const Cell& cell, Spot at, const Thing* thing = nullptr) {
        layers.push_back({MakeSprite(image, cell.place, cell.bounds.x + at.x + stance.shift.x,
                                     cell.bounds.y + at.y + stance.shift.y),
                          thing});
    };
    const auto addThings = [&](const std::vector<std::string>& names, bool behind) {
        for (const std::string& name : names) {
            const std::string& hand = script_.Need(asker, "thing", name).head.Word(3, "the place");
            const Thing& thing = things_.at(name);
            // Seen from behind, the body covers what is in the far hand or on the trunk, unless
            // the thing's line says "over".
            const bool isHidden = back && hand != "near" && !thing.options.Has("over");
            // The calls with true and with false share out a stance's things between them, so a
            // thing is added in one of the two and not in both.
            if ((isHidden || thing.options.Has("behind")) != behind) continue;
            // The last case takes back what add puts on, as such a thing keeps to the ground. With
            // a shift of 3,-5 the shadow isn't moved at all, while another thing of this kind
            // moves by 3,0: sideways, but not up.
            const Spot at = hand == "near"    ? pose.nearHand
                            : hand == "far"   ? pose.farHand
                            : hand == "trunk" ? Spot{0, pose.bob}
                                              : Spot{-stance.shift.x * (name == "shadow"), -stance.shift.y};
            add(thing.IsUmbrella() ? kUmbrella : kThings, thing.cell, at, &thing);
        }
    };
    // Asked for with behind set and not a second time, so in a front view the shadow's line needs
    // the word "behind" to be drawn.
    if (stance.hasShadow) addThings({"shadow"}, true);
    addThings(stance.things, true);
    // Both hands go in before the body, which covers them where they overlap.
    add(kHead, {{}, kHandPlace}, pose.farHand);
    add(kHead, {{}, kHandPlace}, pose.nearHand);
    add(kBody, posture.sides[back], {});
    add(kHead, {{kHeadFromFeet.x, kHeadFromFeet.y}, back ? kBackOfHead : PlaceOfFace(asker, stance.face)},
        {pose.head.x + stance.nod.x, pose.head.y + pose.bob + stance.nod.y});
    addThings(stance.things, false);
    return layers;
}

std::vector<Sprite> People::Compose(const Line& asker, const Stance& stance, int direction) const {
    // Has to come before Stack, as the turned direction decides which side is shown. Direction 3
    // with a turn of 2 gives 1.
    direction = (direction + stance.turn) % 4;
    std::vector<Sprite> sprites;
    for (auto [sprite, thing] : Stack(asker, stance, IsBack(direction))) {
        // The parts are drawn facing left, so directions 0 and 1 mirror the sprite and also its
        // place about the feet: one that covers x from 3 to 8 is 5 wide, moves to -8 and covers -8
        // to -3.
        if (direction < 2) sprite.ReverseU = true, sprite.TransX = -sprite.TransX - sprite.W;
        sprites.push_back(sprite);
    }
    return sprites;
}

// Takes the layers from Stack as Compose does, but draws the parts anew instead of naming places
// in images. Frame 7 of a motion with 4 stances shows stance 3.
Picture People::DrawFigure(const Line& asker, std::string_view person, int direction, std::string_view motion,
                           int frame) const {
    const Look look = GetLook(asker, person);
    const std::vector<Stance> stances = GetMotion(asker, motion);
    const Stance& stance = stances[static_cast<std::size_t>(frame) % stances.size()];
    direction = (direction + stance.turn) % 4;
    const bool back = IsBack(direction);
    // The feet are at 0,0, so there is room for 40 pixels to either side, 72 above and 16 below.
    Picture figure({-40, -72, 80, 88});
    for (const auto& [sprite, thing] : Stack(asker, stance, back)) {
        // A layer with a thing shows that thing, and one of the image kBody the body. Heads and
        // hands share an image, so there the width tells them apart.
        Picture part = thing ? DrawThing(*thing)
                       : sprite.TexId == kBody
                           ? ToPicture(look.DrawBody(postures_.at(stance.pose).pose, back))
                       : sprite.W == kCell ? ToPicture(look.DrawHead(back, stance.face))
                                           : ToPicture(look.DrawHand());
        part.MoveTo(sprite.TransX, sprite.TransY);
        Put(figure, part);
    }
    return (direction < 2 ? figure.Mirrored() : figure).Trimmed();
}

Drawing DrawHeadImage(Studio& studio, const Request& request) {
    const People& people = studio.Get<People>();
    return {people.DrawHeads(people.GetLook(request.line, NameIfAny(request), request.number))};
}

Drawing DrawBodyImage(Studio& studio, const Request& request) {
    const People& people = studio.Get<People>();
    // Image 107 holds the body of person 7.
    return {people.DrawBodies(people.GetLook(request.line, NameIfAny(request), request.number - 100))};
}

Drawing DrawThingsImage(Studio& studio, const Request& request) {
    std::vector<Colour> umbrella;
    if (!request.line.words.empty()) umbrella = ReadColours(request.line, request.line.words[0]);
    return {studio.Get<People>().DrawThings(umbrella)};
}

Drawing DrawMotionSheet(Studio& studio, const Request& request) {
    const People& people = studio.Get<People>();
    const Line& line = request.line;
    std::vector<std::vector<Sprite>> frames;
    std::size_t layers = 0;
    for (const Stance& stance : people.GetMotion(line, line.Word(0, "the motion"))) {
        frames.push_back(people.Compose(line, stance, ReadDirection(line, 1)));
        layers = std::max(layers, frames.back().size());
    }
    SheetBuilder sheet;
    for (std::size_t frame = 0; frame < frames.size(); frame++) {
        // Gives all frames the same number of layers by filling up with default sprites. If one
        // stance has five layers and another holds two things more, both get seven.
        frames[frame].resize(layers);
        for (std::size_t layer = 0; layer < layers; layer++)
            sheet.Add(static_cast<int>(frame), static_cast<int>(layer), frames[frame][layer]);
    }
    return std::move(sheet).Finish();
}

Drawing DrawFigureSheet(Studio& studio, const Request& request) {
    const People& people = studio.Get<People>();
    const Line& line = request.line;
    // Reading the third word first makes sure that the two before it are there; they are taken
    // from words without a check below.
    const int direction = ReadDirection(line, 2);
    const Options options(line, 3, {"at", "slow"});
    const Spot at = ReadOffset(line, options.Get("at", "0,0"));
    const int slow = line.Number(options.Get("slow", "1"), 1, 99);
    SheetBuilder sheet;
    for (int frame = 0; frame < std::ssize(people.GetMotion(line, line.words[1])); frame++) {
        Picture figure = people.DrawFigure(line, line.words[0], direction, line.words[1], frame);
        figure.Move(at.x, at.y);
        // With slow:3, frame 2 of the motion fills frames 6, 7 and 8 of the sheet.
        for (int again = 0; again < slow; again++)
            sheet.Add(frame * slow + again, 0, figure);
    }
    return std::move(sheet).Finish();
}

}  // namespace pack
