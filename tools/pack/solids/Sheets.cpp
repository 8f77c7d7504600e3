/*
 * Turns script lines into sprite sheets of rendered solid models. DrawSheet feeds its lines in
 * order to one SheetMaker, whose Read picks a member function by the line's kind; that function
 * fills frames from frame_ on, in layer layer_. The order of lines matters, as a line with a
 * leading "+" goes back to the first frame of the group before it, one layer higher. DrawCut
 * instead packs the pieces of a cutting side by side into one image, or points its sprites at
 * another image with the same layout.
 */
#include "tools/pack/solids/Sheets.h"

#include "tools/pack/people/People.h"
#include "tools/pack/solids/Workshop.h"

namespace pack::solids {
namespace {

constexpr int kRowsOfGoods = 3, kSeasons = 4, kWinter = 3, kDirections = 4;

/// A line of a sheet that shows nothing: the game reads its place.
tarvex::Sprite Mark(int x, int y) {
    return {.TransX = x, .TransY = y};
}

/// What the first picture shows otherwise than the second.
Picture Difference(const Picture& with, const Picture& without) {
    // A row of goods may also change the shadows and outlines around it, and those pixels come
    // along. Equal pixels stay unset.
    Picture changed(with.Bounds());
    with.ForEach([&](int x, int y, host::Pixel pixel) {
        if (pixel != without.Get(x, y)) changed.Set(x, y, pixel);
    });
    return changed;
}

/// A line of a cutting: SHEET FRAME MODEL OPTION…
struct Piece {
    // Held by reference, so the cutting's block has to outlive the pieces.
    const Line& line;
    Options options;
    Area box;  // from the sheet's point
    int u;     // where it lies in the image

    tarvex::Sprite In(int image) const {
        // Word 1 of the line is the frame. The box's corner becomes the sprite's offset, so the
        // piece shows where the model was drawn.
        return {line.Number(line.words[1], 0, 99), image, u, 0, box.w, box.h, box.x, box.y};
    }
};

// Lays the pieces in a row with one free column between them: widths 20 and 30 get u 0 and 21, in
// an image 51 wide. DrawPieces writes to these places and In reads from them, so both depend on
// the order of the lines.
std::vector<Piece> ReadPieces(const Block& cutting) {
    std::vector<Piece> pieces;
    int u = 0;
    for (const Line& line : cutting.lines) {
        // The result is not used here, but In, DrawPieces and DrawCut index words 0 to 2 directly,
        // so a line needs at least three.
        line.Word(2, "the model");
        const Options options(line, 3, {"c", "s", "dir", "turn", "box"});
        // The default is an argument, so the head is asked for its box even when a piece has its
        // own.
        const Area box = ReadArea(line, options.Get("box", cutting.head.Word(2, "the box of its pieces")));
        pieces.push_back({line, options, box, u});
        u += box.w + 1;
    }
    // DrawPieces takes the last and the tallest piece, and AddPiece counts up to size - 1; none of
    // these works on an empty list.
    if (pieces.empty()) cutting.head.Fail("the cutting has no pieces");
    return pieces;
}

class SheetMaker {
  public:
    explicit SheetMaker(Studio& studio) : studio_(studio), workshop_(studio.Get<Workshop>()) {}

    /// [+] KIND MODEL OPTION…, or [+] mark X,Y
    void Read(const Line& line) {
        const bool beside = line.words[0] == "+";
        // A new group starts behind all frames so far. If the first line makes 8 frames, a "+"
        // line starts again at frame 0 in layer 1, and the next line without "+" at frame 8 in
        // layer 0.
        if (!beside) first_ = end_, layer_ = -1;
        frame_ = first_, layer_++;
        const std::string& kind = line.Word(beside, "the kind of frames");
        const std::string& what = line.Word(beside + 1u, "the model");
        if (kind == "mark") {
            const std::vector<int> place = ReadInts(line, what, 2);
            // Marks, cut pieces and riders fill frames that exist already. On a line without "+",
            // frame_ equals end_ and nothing is added.
            for (; frame_ < end_; frame_++)
                sheet_.Add(frame_, layer_, Mark(place[0], place[1]));
            return;
        }
        const Options options(line, beside + 2u,
                              {"c", "v", "s", "dir", "turn", "night", "box", "at", "steps", "variants",
                               "hold", "lit", "seats", "image", "piece"});
        const auto found = std::ranges::find(kKinds, kind, &Kind::name);
        if (found == std::end(kKinds)) line.Fail("there is no kind of frames \"" + kind + "\"");
        (this->*found->add)(Subject(line, what, options), options);
        // A "+" line may make fewer frames than its group has, and must not shorten it.
        end_ = std::max(end_, frame_);
    }

    Drawing Finish() && { return std::move(sheet_).Finish(); }

  private:
    void Add(Picture picture, const Line& line, const Options& options) {
        const std::vector<int> at = ReadInts(line, options.Get("at", "0,0"), 2);
        // The shift comes before the cut, so the box is measured from the sheet's point and not
        // from the model's own.
        picture.Move(at[0], at[1]);
        picture = options.Has("box") ? picture.Cut(ReadArea(line, options.Get("box"))) : picture.Trimmed();
        // The same picture fills "hold" frames in a row, and frame_ is left at the next free one.
        for (int i = line.Number(options.Get("hold", "1"), 1, 99); i > 0; i--)
            sheet_.AddWhole(frame_++, layer_, picture);
    }

    // Steps run within variants, and with "lit" a frame of the lamps alone follows each step: 2
    // variants of 3 steps make 12 frames when each is held once.
    void AddFrames(Subject subject, const Options& options) {
        const auto count = [&](std::string_view name) {
            return subject.line.Number(options.Get(name, "1"), 1, 99);
        };
        // The loops overwrite the choice in subject, so the numbers they count from are kept
        // apart.
        const Choice first = subject.choice;
        for (int variant = 0; variant < count("variants"); variant++) {
            for (int step = 0; step < count("steps"); step++) {
                subject.choice.variant = first.variant + variant, subject.choice.step = first.step + step;
                const Model model = workshop_.Build(subject);
                View view = subject.view;
                Add(Render(model, view), subject.line, options);
                view.light = Light::Lamps;
                // Snow replaces the coat beneath it with one that is not lit, which would blot out
                // a lamp that looks upward.
                view.snow = false;
                if (options.Has("lit")) Add(Render(model, view), subject.line, options);
            }
        }
    }

    void AddSeasons(Subject subject, const Options& options) {
        for (int season = 0; season < kSeasons; season++) {
            // The season goes in as the first step, so a model tells seasons apart by its step.
            // Only the last one has snow.
            subject.choice.step = season, subject.view.snow = season == kWinter;
            AddFrames(subject, options);
        }
    }

    /// Facing down right and up left; the game mirrors these for the other two.
    void AddSides(Subject subject, const Options& options) {
        for (const int direction : {1, 3}) {
            subject.view.Face(direction);
            AddFrames(subject, options);
        }
    }

    void AddShelf(Subject subject, const Options& options) {
        const Model model = workshop_.Build(subject);
        for (const int direction : {1, 3}) {
            // A fresh view, so nothing of subject.view is used. Row 0 leaves out all goods, since
            // the renderer keeps a solid of row 0 and one of the row asked for.
            View view{.onlyRow = 0};
            view.Face(direction);
            const Picture empty = Render(model, view);
            Add(empty, subject.line, options);
            // Each direction gives the bare shelf and then three pictures of one row alone, which
            // can be laid over it: eight frames in all if each is held once.
            for (view.onlyRow = 1; view.onlyRow <= kRowsOfGoods; view.onlyRow++)
                Add(Difference(Render(model, view), empty), subject.line, options);
        }
    }

    /// A frame for each direction, with a further line for each seat.
    void AddTable(Subject subject, const Options& options) {
        for (int direction = 0; direction < kDirections; direction++) {
            subject.view.Face(direction);
            // Counted apart from layer_, in which the table itself is drawn; the marks take the
            // layers above it.
            int layer = layer_;
            for (const std::string& seat : Split(options.Get("seats"), '/')) {
                std::vector<int> at = ReadInts(subject.line, seat, 2);
                // Seats are given for the unturned table, so a turned view takes them half way
                // round the cell: 10,20 becomes 20,10.
                if (subject.view.turn != 0) at = {kCell - at[0], kCell - at[1]};
                if (subject.view.mirrored) std::swap(at[0], at[1]);
                // The same projection as for the models, with the cell's upper corner at x =
                // kCell: seat 10,20 gives the place 20,15. The marks come before Add, which steps
                // frame_.
                sheet_.Add(frame_, ++layer, Mark(kCell + at[0] - at[1], (at[0] + at[1]) / 2));
            }
            Add(workshop_.Draw(subject), subject.line, options);
        }
    }

    /// The layers of a person in a pose or motion, for the game to fill with anybody's images.
    void AddRider(Subject subject, const Options& options) {
        const People& people = studio_.Get<People>();
        const std::vector<Stance> motion = people.GetMotion(subject.line, subject.name);
        const std::vector<int> at = ReadInts(subject.line, options.Get("at", "0,0"), 2);
        const int first = layer_, direction = ReadInt(subject.line, options.Get("dir", "2"));
        for (; frame_ < end_; frame_++) {
            // Spreads the motion over the frames: with 8 frames from frame 0 and 4 stances, frames
            // 0 and 1 take stance 0, and frames 6 and 7 stance 3.
            Stance stance = motion[static_cast<std::size_t>(frame_ * std::ssize(motion) / end_)];
            stance.hasShadow = false;
            int layer = first;
            for (tarvex::Sprite sprite : people.Compose(subject.line, stance, direction)) {
                sprite.TransX += at[0], sprite.TransY += at[1];
                // Poses may differ in their number of layers. The highest one used is kept, so
                // that the next "+" line goes above them all.
                layer_ = std::max(layer_, layer);
                sheet_.Add(frame_, layer++, sprite);
            }
        }
    }

    /// A piece of an image that has a cutting.
    void AddPiece(Subject subject, const Options& options) {
        const Line& line = subject.line;
        const std::vector<Piece> pieces =
            ReadPieces(workshop_.GetScript().Need(line, "cutting", subject.name));
        const int index = line.Number(options.Get("piece"), 0, static_cast<int>(pieces.size()) - 1);
        const std::vector<int> at = ReadInts(line, options.Get("at", "0,0"), 2);
        // Refers to a place in an image given by number; nothing is drawn here.
        tarvex::Sprite sprite =
            pieces[static_cast<std::size_t>(index)].In(ReadInt(line, options.Get("image")));
        sprite.TransX += at[0], sprite.TransY += at[1];
        for (; frame_ < end_; frame_++)
            sheet_.Add(frame_, layer_, sprite);
    }

    // A line's kind is looked up here by name. Each function starts at frame_ and leaves it behind
    // the last frame that it filled.
    struct Kind {
        std::string_view name;
        void (SheetMaker::*add)(Subject, const Options&);
    };
    static constexpr Kind kKinds[] = {{"plain", &SheetMaker::AddFrames}, {"seasons", &SheetMaker::AddSeasons},
                                      {"sides", &SheetMaker::AddSides},  {"shelf", &SheetMaker::AddShelf},
                                      {"table", &SheetMaker::AddTable},  {"cut", &SheetMaker::AddPiece},
                                      {"rider", &SheetMaker::AddRider}};

    Studio& studio_;
    const Workshop& workshop_;
    SheetBuilder sheet_;
    int first_ = 0, frame_ = 0, end_ = 0;  // of the frames of the line that is read, and of all
    // Read steps it before use, so the first line of a group gets layer 0.
    int layer_ = -1;
};

Picture DrawPieces(const Workshop& workshop, const std::vector<Piece>& pieces, const Subject& common) {
    const auto tallest = std::ranges::max_element(pieces, {}, [](const Piece& piece) { return piece.box.h; });
    Picture image(pieces.back().u + pieces.back().box.w, tallest->box.h);
    for (const Piece& piece : pieces) {
        Subject subject(piece.line, piece.line.words[2], piece.options);
        // The variant and the light belong to the whole image; the model and its other options
        // come from the piece's own line.
        subject.choice.variant = common.choice.variant, subject.view.light = common.view.light;
        // Brings the box's corner to u,0: a box at 5,-10 with u 21 is shifted by 16 and 10.
        Put(image, workshop.Draw(subject).Cut(piece.box), piece.u - piece.box.x, -piece.box.y);
    }
    return image;
}

}  // namespace

Drawing DrawSheet(Studio& studio, const Request& request) {
    SheetMaker maker(studio);
    // The request's own line may hold the first row, and then counts as the group that a "+" row
    // joins.
    if (!request.line.words.empty()) maker.Read(request.line);
    for (const Line& row : request.rows)
        maker.Read(row);
    return std::move(maker).Finish();
}

Drawing DrawCut(Studio& studio, const Request& request) {
    const Workshop& workshop = studio.Get<Workshop>();
    const Line& line = request.line;
    const std::vector<Piece> pieces =
        ReadPieces(workshop.GetScript().Need(line, "cutting", line.Word(0, "the cutting")));
    const Options options(line, 1, {"v", "night", "sheet", "image"});
    Drawing drawing;
    // With "image" the pixels are in another image, so no model is drawn. Otherwise the image
    // holds all pieces, even those of other sheets.
    if (!options.Has("image")) drawing.image = DrawPieces(workshop, pieces, Subject(line, "", options));
    const int image = options.Has("image") ? ReadInt(line, options.Get("image")) : Drawing::kOwnImage;
    drawing.layers.resize(1);
    for (const Piece& piece : pieces) {
        if (piece.line.words[0] != options.Get("sheet")) continue;
        drawing.layers[0].push_back(piece.In(image));
        // FrameNo comes from the script and may leave gaps: pieces for frames 0 and 5 give 6
        // frames.
        drawing.frames = std::max(drawing.frames, drawing.layers[0].back().FrameNo + 1);
    }
    return drawing;
}

}  // namespace pack::solids
