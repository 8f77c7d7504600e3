/*
 * Sets rendered models and drawn people together on a slanted map and returns scenes and
 * thumbnails. DrawScene reads a scene's head and lets Direct turn its lines into calls to a Stage;
 * DrawThumbnail makes such calls itself. The stage paints ground at once but collects whatever
 * stands, sorted by depth, until Finish draws it from back to front. night and snow must be set
 * before the first such call, as they act while a thing is being put there.
 */
#include "tools/pack/people/People.h"
#include "tools/pack/solids/Sheets.h"
#include "tools/pack/solids/Workshop.h"

namespace pack::solids {
namespace {

/// Models and people on the cells of a map, whose first cell has its upper corner at a pixel of the picture.
class Stage {
  public:
    Stage(Studio& studio, Picture backdrop, int left, int top)
        : studio_(studio),
          workshop_(studio.Get<Workshop>()),
          picture_(std::move(backdrop)),
          left_(left),
          top_(top) {}

    bool night = false, snow = false;

    /// Of the subjects, one by chance for each cell.
    void Pave(const std::vector<Subject>& subjects, const Area& cells) {
        // A subject is drawn once, however many cells it is laid on.
        std::vector<Picture> tiles;
        for (const Subject& subject : subjects)
            tiles.push_back(Dimmed(workshop_.Draw(subject)));
        for (int y = cells.y; y < cells.y + cells.h; y++) {
            for (int x = cells.x; x < cells.x + cells.w; x++) {
                // The noise comes from the cell's place, so a cell keeps its tile from frame to
                // frame. It has to stay below 1 or the index would pass the end: .7 with three
                // tiles gives 2.
                const auto chosen = static_cast<std::size_t>(Noise(x, y) * static_cast<double>(tiles.size()));
                Put(picture_, Moved(tiles[chosen], x, y), -kCell);
            }
        }
    }

    /// With its first cell at (x, y), and drawn as if it stood `nearer` cells nearer.
    void Place(const Subject& subject, double x, double y, double nearer = 0, bool isLit = false) {
        const Model model = workshop_.Build(subject);
        // An odd turn swaps the sides of the footprint and so does mirroring; both together leave
        // them as they were. A model of 3 by 1 cells covers 1 by 3 at turn 1.
        const bool isSwapped = (subject.view.turn % 2 == 1) != subject.view.mirrored;
        const int columns = isSwapped ? model.rows : model.columns,
                  rows = model.columns + model.rows - columns;
        View view = subject.view;
        view.snow = snow && model.sun;
        Picture picture = Render(model, view);
        if (!isLit) picture = Dimmed(std::move(picture));
        view.light = Light::Lamps;
        // The lamps are rendered by themselves and put on after the dimming, so that they stay
        // bright.
        if (night) Put(picture, Render(model, view));
        // The picture hangs on the last cell of the footprint: with 2 by 1 cells at 3,4 it moves
        // to 4,4.
        picture = Moved(std::move(picture), x + columns - 1, y + rows - 1);
        picture.Move(-kCell, 0);
        // Sorted by the middle of what the solids really cover and not by the first cell, so a
        // thin model at the back of its cell comes behind a person who stands in the middle of it.
        standing_.emplace(x + y + MiddleOf(model, subject.view.turn) + nearer, std::move(picture));
    }

    // x and y are where the feet stand, so the picture needs no move by kCell as models do. At
    // .75,1.85 the depth is 2.6 plus nearer.
    void Stand(const Line& line, std::string_view person, double x, double y, int direction,
               std::string_view motion, int frame = 0, double nearer = 0) {
        standing_.emplace(
            x + y + nearer,
            Moved(studio_.Get<People>().DrawFigure(line, person, direction, motion, frame), x, y));
    }

    Picture Finish() && {
        // A small x + y is farther away and goes first. At equal depth a multimap keeps the order
        // of insertion, so what was put there later covers the earlier.
        for (const auto& [depth, picture] : standing_)
            Put(picture_, picture);
        return std::move(picture_);
    }

  private:
    Picture Dimmed(Picture picture) const {
        if (!night) return picture;
        picture.ForEach([&](int x, int y, host::Pixel pixel) {
            // Pixels that are partly transparent keep their colour and alpha.
            if (pixel.a == 255) picture.Set(x, y, Mix(pixel, Ink(Ramp::Blue, 0).ToPixel(), .55f));
        });
        return picture;
    }

    Picture Moved(Picture picture, double x, double y) const {
        // A step along x goes right and half as far down, one along y goes left and down: u = 32
        // and v = 16 move the picture by 16,24. The shift rounds down below zero too, where a
        // division would round up.
        const auto u = static_cast<int>(std::lround(x * kCell)), v = static_cast<int>(std::lround(y * kCell));
        picture.Move(left_ + u - v, top_ + ((u + v) >> 1));
        return picture;
    }

    /// x + y of the middle of its footprint, in cells.
    static double MiddleOf(const Model& model, int turn) {
        // These lie beyond any real solid, so the first one replaces both.
        Vec least = All(1e9), most = All(-1e9);
        for (const Solid& solid : model.solids)
            least = Min(least, solid.pos), most = Max(most, solid.pos + solid.size);
        const Vec cells{model.columns / 2., model.rows / 2., 0};
        // Turns the middle about the centre of the footprint. An odd turn swaps the footprint's
        // sides, but cells can be added back as it is, since just the sum of x and y is returned.
        const Vec middle = Turned((least + most) * (.5 / kCell) - cells, turn) + cells;
        return middle.x + middle.y;
    }

    Studio& studio_;
    const Workshop& workshop_;
    Picture picture_;
    int left_, top_;
    std::multimap<double, Picture> standing_;
};

Picture MakeBackdrop(const Line& line, int width, int height, const std::string& colour) {
    Picture picture(width, height);
    if (!colour.empty()) picture.Fill(picture.Bounds(), ReadColour(line, colour)[3].ToPixel());
    return picture;
}

/// Confetti, petals, snow: thickest at the top. They fall through the picture in 24 frames.
void AddSpecks(Picture& picture, int count, const std::vector<Colour>& colours, int frame) {
    constexpr int kFrames = 24;
    // At frame 24 the fall equals the whole height, which the remainder below turns into 0, so the
    // motion repeats without a jump.
    const int fall = picture.Height() * frame / kFrames;
    for (int i = 0; i < count; i++) {
        const Colour colour = colours[static_cast<std::size_t>(i) % colours.size()];
        const auto x = static_cast<int>(Noise(i, 1) * picture.Width());
        // A power above 1 draws the specks towards the top. Noise of .5 in a height of 96 gives
        // 25; frame 6 adds 24 and makes 49, while frame 18 adds 72 and wraps round to 1.
        const int y =
            (static_cast<int>(std::pow(Noise(i, 2), 1.6) * picture.Height() * .8) + fall) % picture.Height();
        picture.Fill({x, y, 2, 1}, colour[4].ToPixel());
        picture.Fill({x + i % 3 - 1, y + 1, 2, 1}, colour[2].ToPixel());
    }
}

/// `common` holds for all models that say nothing else.
void Direct(Stage& stage, const Script& script, const Block& scene, const Choice& common, int depth = 0) {
    // The requested scene has depth 0, so four includes inside one another pass and the fifth
    // fails.
    if (depth > 4) scene.head.Fail("this scene includes itself");
    for (const Line& line : scene.lines) {
        const std::string &kind = line.words[0], &what = line.Word(1, "what it shows");
        if (kind == "include") {
            // Takes the lines of the other scene but not its head: at, back, night and the rest
            // hold as the requested scene gives them. This stands before the place is read because
            // an include has none.
            Direct(stage, script, script.Need(line, "scene", what), common, depth + 1);
            continue;
        }
        const double x = ReadFloat(line, line.Word(2, "the place")),
                     y = ReadFloat(line, line.Word(3, "the place"));
        // A ground line has two more words before its options, the width and the depth.
        const Options options(line, kind == "ground" ? 6 : 4,
                              {"c", "v", "s", "dir", "turn", "n", "z", "as", "frame", "lit"});
        const double nearer = ReadFloat(line, options.Get("z", "0"));
        std::vector<Subject> subjects;
        for (const std::string& name : Split(what, ',')) {
            Subject& subject = subjects.emplace_back(line, name, options);
            if (!options.Has("v")) subject.choice.variant = common.variant;
            if (!options.Has("s")) subject.choice.step = common.step;
        }
        const std::vector<float> repeat = ReadFloats(line, options.Get("n", "1,0,0"), 3);
        if (kind == "ground") {
            stage.Pave(subjects,
                       {static_cast<int>(x), static_cast<int>(y), ReadInt(line, line.Word(4, "the width")),
                        ReadInt(line, line.Word(5, "the depth"))});
            continue;
        }
        if (kind != "put" && kind != "person") line.Fail("nothing is known of \"" + kind + "\"");
        for (int i = 0; i < static_cast<int>(repeat[0]); i++) {
            // The names take turns over the repeats: "a,b" with n:3,1,0 at 2,5 puts a at 2,5, b at
            // 3,5 and a again at 4,5.
            const Subject& subject = subjects[static_cast<std::size_t>(i) % subjects.size()];
            const double u = x + i * double{repeat[1]}, v = y + i * double{repeat[2]};
            if (kind == "put")
                stage.Place(subject, u, v, nearer, options.Has("lit"));
            else
                stage.Stand(line, subject.name, u, v, ReadInt(line, options.Get("dir", "2")),
                            options.Get("as", "stand"), ReadInt(line, options.Get("frame", "0")), nearer);
        }
    }
}

}  // namespace

Drawing DrawScene(Studio& studio, const Request& request) {
    constexpr int kWinter = 3;
    const Line& line = request.line;
    if (request.width == 0) line.Fail("the size is missing, such as 218x96");
    // Lets a comma list change with the frame, for the scene's name and for its variant: of "a,b",
    // frame 2 shows a again.
    const auto forFrame = [&](const std::string& list) {
        const std::vector<std::string> all = Split(list, ',');
        return all[static_cast<std::size_t>(request.frame) % all.size()];
    };
    const Script& script = studio.Get<Workshop>().GetScript();
    const Block& scene = script.Need(line, "scene", forFrame(line.Word(0, "the scene")));
    const Line& head = scene.head;
    const Options options(head, 2, {"at", "back", "s", "night", "specks", "of"});
    const Choice common{.variant = line.Number(forFrame(Options(line, 1, {"v"}).Get("v", "0")), 0, 99),
                        .step = head.Number(options.Get("s", "0"), 0, 99)};

    const std::vector<int> at = ReadInts(head, options.Get("at", "0,0"), 2);
    // The upper corner of the map's first cell lies in the middle of the picture, moved by at.
    Stage stage(studio, MakeBackdrop(head, request.width, request.height, options.Get("back")),
                request.width / 2 + at[0], request.height / 2 + at[1]);
    stage.night = options.Has("night"), stage.snow = common.step == kWinter;
    Direct(stage, script, scene, common);
    Picture picture = std::move(stage).Finish();
    AddSpecks(picture, ReadInt(head, options.Get("specks", "0")),
              ReadColours(head, options.Get("of", "red/yellow/sky/pink/lime")), request.frame);
    return {std::move(picture)};
}

Drawing DrawThumbnail(Studio& studio, const Request& request) {
    constexpr int kWidth = 120, kHeight = 85;
    const Line& line = request.line;
    const Options options(line, 1, {"c", "v", "s", "on", "with", "by"});
    const Workshop& workshop = studio.Get<Workshop>();
    const Subject subject(line, line.Word(0, "the model"), options);
    // Starts after the last word and so holds no options: c:, v: and s: are for the model, not for
    // the floor or for what goes with it.
    const Options plain(line, line.words.size(), {});
    // A given size works as a switch here: it leaves out the floor and the person, while the
    // picture stays 120 by 85. A thing named by with: is still drawn.
    const bool isAlone = request.width > 0 && line.words[0] != "nothing";

    Stage stage(studio, Picture(kWidth, kHeight), kWidth / 2, 24);
    if (!isAlone) stage.Pave({Subject(line, options.Get("on", "floor"), plain)}, {0, 0, 2, 2});
    // A model of more than one row starts farther back, at .2. What goes with it has the same
    // place and counts as 1 nearer, to come out in front.
    const bool isDeep = workshop.Build(subject).rows > 1;
    const double y = isDeep ? .2 : .8;
    stage.Place(subject, .5, y);
    if (options.Has("with")) stage.Place(Subject(line, options.Get("with"), plain), .5, y, isDeep ? 1 : 0);
    // Direction 0 shows the person from behind, looking up right into the picture.
    if (options.Has("by") && !isAlone) stage.Stand(line, options.Get("by"), .75, 1.85, 0, "stand", 0, 1);
    return {std::move(stage).Finish()};
}

}  // namespace pack::solids
