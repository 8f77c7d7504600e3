/*
 * Turns the text of a model into a flat list of solids with their coats, paints and decals. The
 * Model constructor reads the head and hands the block to Statement::Expand, which settles each
 * line's alternatives for the wanted variant and step and runs it for its repeats. A line that
 * makes solids appends them to one shared list; a paint, band or decal changes those that the
 * latest such line has added, so the order of lines matters. A use line calls Expand again for
 * another model, with a Setting that carries place, colours and flags down.
 */
#include "tools/pack/solids/Model.h"

#include <numbers>

namespace pack::solids {
namespace {

// Stops models that use each other in a circle from recursing without end. The outermost model has
// depth 0, so 12 uses inside one another pass and the 13th fails.
constexpr int kDeepestUse = 12;

/// The word of a list that is meant; the last one stands for all that would follow.
std::string Alternative(const std::string& word, char divider, int index) {
    if (word.find(divider) == std::string::npos) return word;
    // npos plus 1 wraps to 0, so a word without a colon is split from its start. For "c:red|blue"
    // value is 2: index 1 gives "c:blue", and so does index 5.
    const std::size_t value = word.find(':') + 1;  // 0 unless it is an option
    const std::vector<std::string> all = Split(word.substr(value), divider);
    return word.substr(0, value) + all[std::min(static_cast<std::size_t>(index), all.size() - 1)];
}

// Works on a copy, since the script's text has to serve other choices too. Variants are settled
// first and steps within what is left: "a~b|c~d" with variant 1 and step 0 becomes "c~d" and then
// "c".
Line Chosen(Line line, const Choice& choice) {
    for (std::string& word : line.words)
        word = Alternative(Alternative(word, '|', choice.variant), '~', choice.step);
    return line;
}

/// a,b,c: one for each repeat in turn.
std::string InTurn(std::string_view word, std::size_t repeat) {
    const std::vector<std::string> all = Split(word, ',');
    // Repeat 4 of "a,b,c" takes "b", as 4 % 3 is 1.
    return all[repeat % all.size()];
}

Options ReadHead(const Line& head) {
    return {head, 2, {"cells", "colours", "flat", "sun", "noshadow", "joins"}};
}

Pattern ReadPattern(const Line& line, const std::string& name) {
    // The position in this list becomes the Pattern value, such as 1 for siding, so the order has
    // to be that of the enum.
    constexpr std::string_view kNames[] = {"none",  "siding",  "vent", "slats", "ribs",
                                           "brick", "shingle", "tile", "leaf",  "grain"};
    const auto found = std::ranges::find(kNames, name);
    if (found == std::end(kNames)) line.Fail("there is no pattern \"" + name + "\"");
    return static_cast<Pattern>(found - std::begin(kNames));
}

/// Small balls in a spiral over the surface of a large one.
void AddFoliage(std::vector<Solid>& solids, Solid ball, int count, double radius) {
    const Vec radii = ball.size * .5, centre = ball.pos + radii;
    // The seed is the number of solids so far, so two crowns in one model differ, yet the model
    // comes out alike whenever it is built.
    const auto seed = static_cast<double>(solids.size());
    // The small balls are copies and take this along; by it Decorate treats them as one crown and
    // gives them the same colour of a list.
    ball.crown = {centre, radii};
    // The large ball shrinks by 1 on each side and becomes the core under the small ones.
    ball.pos = ball.pos + All(1), ball.size = ball.size - All(2);
    solids.push_back(ball);
    for (int i = 0; i < count; i++) {
        // z falls from near 1 to near -.75, so the underside stays bare: 10 balls run from .9125
        // to -.6625. ring is the radius of the unit sphere at that height.
        const double z = 1 - 1.75 * (i + .5) / count, ring = std::sqrt(1 - z * z);
        // 2.4 radians is close to the golden angle, which keeps the balls from lining up; the
        // noise moves them a little and varies their size.
        const double angle = i * 2.4 + Noise(seed, i) * .5, r = radius * (.85 + .3 * Noise(i, seed + 99));
        // The centre lies .55 of the radius inside the surface, so a ball of exactly that radius
        // sticks out by .45 of it.
        const Vec at =
            centre + (radii - All(radius * .55)) * Vec{ring * std::cos(angle), ring * std::sin(angle), z};
        ball.pos = at - All(r), ball.size = All(2 * r);
        solids.push_back(ball);
    }
}

/// Where a model stands within the one that is drawn, and what that one has handed down.
struct Setting {
    Vec at;
    bool sideways = false;  // x and y change places
    std::vector<Colour> colours = {};
    int row = 0, depth = 0;
    bool frontOnly = false;
};

/// One line of a model, for one of its repeats.
class Statement {
  public:
    // Keeps references to the choice, the setting and the line, which must outlive the statement.
    // Reading the options calls WordsBeforeOptions, which needs line_ and kind_, so options_ must
    // stay declared after these two.
    Statement(const Script& script, const Choice& choice, const Setting& setting, const Line& line)
        : script_(script),
          choice_(choice),
          setting_(setting),
          line_(line),
          kind_(line.words[0]),
          options_(line, WordsBeforeOptions(),
                   {"n",    "m",      "spin",  "c",     "if",      "on",   "top",  "bevel", "axis",
                    "tip",  "clumps", "tex",   "glow",  "pane",    "lamp", "some", "dark",  "glass",
                    "fine", "bare",   "front", "sides", "sectors", "row",  "side"}) {}

    // A use line counts as one that makes solids, so paints after it go onto the whole used model.
    bool MakesSolids() const { return kind_ != "paint" && kind_ != "band" && kind_ != "decal"; }
    // if:0,2 keeps a line for variants 0 and 2, and on: does the same for steps. Without the
    // option a line holds for all of them.
    bool IsWanted() const { return IsAmong("if", choice_.variant) && IsAmong("on", choice_.step); }

    /// The solids from `first` on are those of the line before, which paints and decals go onto.
    void Run(std::vector<Solid>& solids, std::size_t first) {
        // n and m hold a count and the way from one repeat to the next, and together they make a
        // grid: n:3,8,0,0 with m:2,0,0,16 gives six, 8 apart along x and 16 apart in height.
        const std::vector<float> n = Numbers("n", "1,0,0,0"), m = Numbers("m", "1,0,0,0");
        const std::vector<float> spin = Numbers("spin", "1,0,0");
        const auto times = [](const std::vector<float>& repeat) { return static_cast<int>(repeat[0]); };
        for (int j = 0; j < times(m); j++) {
            for (int i = 0; i < times(n); i++) {
                moved_ = Vec{n[1], n[2], n[3]} * i + Vec{m[1], m[2], m[3]} * j;
                // repeat_ runs on through the three loops, so lists that are taken in turn don't
                // start again with a new row: with n counting 3, the second row of m begins at
                // repeat 3.
                for (int k = 0; k < times(spin); k++, repeat_++) {
                    // A spin of 4 gives 0, 90, 180 and 270 degrees.
                    angle_ = 2 * std::numbers::pi * k / spin[0];
                    hub_ = {spin[1], spin[2], spin[2]};
                    RunOnce(solids, first);
                }
            }
        }
    }

    static void Expand(const Script& script, const Choice& choice, const Block& model, Setting setting,
                       std::vector<Solid>& solids) {
        if (setting.depth > kDeepestUse) model.head.Fail("this model uses itself");
        const Line head = Chosen(model.head, choice);
        if (const Options options = ReadHead(head); options.Has("colours")) {
            const std::vector<Colour> own = ReadColours(head, options.Get("colours"));
            // Colours handed down take the first places and the model's own fill up the rest: with
            // one handed down and three of its own, own[1] and own[2] are added. The setting is a
            // copy, so the caller's colours stay as they were.
            for (std::size_t i = setting.colours.size(); i < own.size(); i++)
                setting.colours.push_back(own[i]);
        }
        // Begins at the end of the list, so a paint that comes before this model's first solid
        // finds nothing and leaves the solids of the model around it alone.
        std::size_t first = solids.size();
        for (const Line& text : model.lines) {
            const Line line = Chosen(text, choice);
            Statement statement(script, choice, setting, line);
            // Set even if the line is not wanted, so that paints meant for a box that is left out
            // go onto nothing, and not onto the solids before it.
            if (statement.MakesSolids()) first = solids.size();
            if (statement.IsWanted()) statement.Run(solids, first);
        }
    }

  private:
    // The number takes in the kind itself: a box has 8 words with its kind, three for the place,
    // three for the size and one for the coat. Where a line has a coat, that is the last word
    // before the options.
    std::size_t WordsBeforeOptions() const {
        constexpr std::pair<std::string_view, std::size_t> kKinds[] = {
            {"box", 8},   {"cyl", 8},  {"cone", 8},  {"ball", 8},  {"rod", 9},
            {"paint", 8}, {"band", 4}, {"decal", 6}, {"stamp", 6}, {"use", 5}};
        for (const auto& [kind, words] : kKinds) {
            if (kind != kind_) continue;
            // Asks for the last word that the kind needs, so that a short line fails here and the
            // other methods can index line_.words directly.
            line_.Word(words - 1, "a word of the " + kind_);
            return words;
        }
        line_.Fail("nothing is known of \"" + kind_ + "\"");
    }

    bool IsAmong(std::string_view option, int number) const {
        if (!options_.Has(option)) return true;
        const std::vector<int> numbers = ReadInts(line_, options_.Get(option));
        return std::ranges::find(numbers, number) != numbers.end();
    }
    std::vector<float> Numbers(std::string_view option, std::string_view otherwise) const {
        // The default also says how many numbers are expected: "1,0,0,0" stands for four.
        return ReadFloats(line_, options_.Get(option, otherwise), Split(otherwise, ',').size());
    }
    double Number(std::size_t word) const { return ReadFloat(line_, line_.words[word]); }
    Vec Three(std::size_t word) const { return {Number(word), Number(word + 1), Number(word + 2)}; }
    Vec Oriented(Vec v) const { return setting_.sideways ? Vec{v.y, v.x, v.z} : v; }
    int Axis(const std::string& name) const {
        if (name != "x" && name != "y" && name != "z") line_.Fail("\"" + name + "\" is none of x, y, z");
        // Gives 0, 1 and 2 for x, y and z. Sideways swaps the first two, so x gives 1 and y gives
        // 0.
        return name == "z" ? 2 : (name == "y") != setting_.sideways;
    }

    /// A point of this line in the whole model. spin:COUNT,X,Z turns it like a wheel that faces +y.
    Vec Place(Vec point) const {
        const double dx = point.x - hub_.x, dz = point.z - hub_.z, c = std::cos(angle_), s = std::sin(angle_);
        // Turns about an axis along y, from +x towards +z: a point 5 to the +x side of the hub is
        // 5 above it after a quarter.
        if (angle_ != 0) point = {hub_.x + dx * c - dz * s, point.y, hub_.z + dx * s + dz * c};
        // The order counts. Repeats move along the line's own axes, after the turn, so a wheel
        // moves as a whole; then x and y change places; at is already in the whole model's axes
        // and comes last.
        return setting_.at + Oriented(point + moved_);
    }

    /// $1 is the model's first colour, $wall one that a `colour` line names, $1-1 a tone darker.
    Colour ReadOne(const std::string& word) const {
        if (!word.starts_with('$')) return ReadColour(line_, word);
        // Without a sign this is the word's length, and the name then takes everything after the
        // dollar sign.
        const std::size_t sign = std::min(word.find_first_of("+-"), word.size());
        const std::string name = word.substr(1, sign - 1);
        Colour colour;
        // Names from colour lines go before numbers, and such a line is settled for the choice
        // too, so the colour can change with the step. Otherwise the name must be a number from 1
        // to the count of the model's colours.
        if (const Block* named = script_.Find("colour", name))
            colour = ReadColour(named->head, Chosen(named->head, choice_).Word(2, "the colour"));
        else
            colour = setting_.colours[static_cast<std::size_t>(
                line_.Number(name, 1, static_cast<int>(setting_.colours.size())) - 1)];
        // Skips a plus but leaves a minus for ReadInt. Shifts add up: if a model is handed $1-1
        // and itself writes $1-1, the colour ends at -2.
        if (sign < word.size()) colour.shift += ReadInt(line_, word.substr(sign + (word[sign] == '+')));
        return colour;
    }
    std::vector<Colour> Colours(const std::string& word, std::size_t repeat) const {
        std::vector<Colour> colours;
        for (const std::string& part : Split(word, '/')) {
            // "red,blue/white" gives blue and white for repeat 1. Empty parts are dropped, so an
            // empty word yields no colours.
            if (!part.empty()) colours.push_back(ReadOne(InTurn(part, repeat)));
        }
        return colours;
    }
    Coat ReadCoat(const std::string& word, std::size_t repeat) const {
        const bool pane = options_.Has("pane"), lamp = options_.Has("lamp");
        // The noise depends on the repeat alone, so the same panes stay dark in every build. Being
        // asleep changes just the last value below; the pane and the glow remain.
        const bool asleep =
            options_.Has("dark") || (options_.Has("some") && Noise(static_cast<double>(repeat), 1) < .4);
        return {ReadOne(InTurn(Split(word, '/')[0], repeat)), ReadPattern(line_, options_.Get("tex", "none")),
                lamp || options_.Has("glow"), pane, (pane || lamp) && !asleep};
    }
    Tones ReadGrid(const std::string& colours, std::size_t repeat) const {
        return script_.NeedGrid(line_, InTurn(line_.words[1], repeat))
            .Draw(Letters(Colours(colours, repeat)));
    }
    int Row() const { return options_.Has("row") ? ReadInt(line_, options_.Get("row")) : setting_.row; }

    Solid ReadShape() const {
        if (kind_ == "stamp") {
            Solid stamp{Solid::Kind::Stamp, Place(Three(2)), {}};
            stamp.stamp = ReadGrid(line_.words[5], repeat_);
            return stamp;
        }
        if (kind_ == "rod") return Solid::Rod(Place(Three(1)), Place(Three(4)), Number(7));
        // Places the middle and not the corner, because a spin carries a solid round without
        // tilting its box. A box at 10,0,0 of size 2,2,2 has its middle at 11,1,1; a quarter round
        // the hub 0,0 takes that to -1,1,11, so pos is -2,0,10.
        const Vec half = Three(4) * .5, size = Oriented(Three(4)),
                  pos = Place(Three(1) + half) - Oriented(half);
        if (size.x <= 0 || size.y <= 0 || size.z <= 0)
            line_.Fail("a solid needs a width, a depth and a height");
        if (kind_ == "ball") return {Solid::Kind::Ball, pos, size};
        if (kind_ == "cyl") return Solid::Cylinder(pos, size, Axis(options_.Get("axis", "z")));
        if (kind_ == "cone") return Solid::Cone(pos, size, Numbers("tip", "0")[0]);
        std::vector<float> top = Numbers("top", "0,0,0,0");
        // Sideways swaps the first pair of numbers with the second, as it swaps x and y: 1,2,3,4
        // becomes 3,4,1,2.
        if (setting_.sideways) std::rotate(top.begin(), top.begin() + 2, top.end());
        return Solid::Box(pos, size, {top[0], top[1], top[2], top[3]}, Numbers("bevel", "0")[0]);
    }

    void AddSolid(std::vector<Solid>& solids) const {
        Solid solid = ReadShape();
        // The coat and the flags must be set before AddFoliage, whose balls are copies of this
        // solid.
        solid.coat = ReadCoat(line_.words[WordsBeforeOptions() - 1], repeat_);
        solid.row = Row();
        solid.glass = options_.Has("glass");
        solid.fine = options_.Has("fine") || solid.kind == Solid::Kind::Stamp || solid.row != 0;
        solid.bare = options_.Has("bare");
        solid.frontOnly = options_.Has("front") || setting_.frontOnly;
        const std::vector<float> clumps = Numbers("clumps", "0,0");
        if (clumps[0] > 0)
            AddFoliage(solids, std::move(solid), static_cast<int>(clumps[0]), clumps[1]);
        else
            solids.push_back(std::move(solid));
    }

    void Decorate(Solid& solid, std::size_t index) const {
        if (kind_ == "decal") {
            // The second number of a decal runs against z, hence the minus: a repeat that is 8
            // higher gets 8 less.
            solid.decals.push_back({ReadGrid(line_.words[5], index + repeat_), Axis(line_.words[2]),
                                    Number(3) + moved_.x, Number(4) - moved_.z, ReadCoat(line_.words[5], 0),
                                    options_.Has("front")});
            return;
        }
        const bool isBand = kind_ == "band";
        // A band reaches from -999 to 9000 along x and y and so goes right round; its two numbers
        // are the start and the height along z. "band 4 6" covers z from 4 to 10.
        const Vec pos = isBand ? Vec{-999, -999, Number(1)} : Three(1);
        const Vec size = isBand ? Vec{9999, 9999, Number(2)} : Three(4);
        // A list of colours moves on with the solid as well as with the paint's own repeat: the
        // second solid at repeat 1 takes entry 2, counted from 0.
        solid.paints.push_back({Oriented(pos + moved_), Oriented(size),
                                ReadCoat(line_.words[WordsBeforeOptions() - 1], index + repeat_),
                                options_.Has("sides"), static_cast<int>(Numbers("sectors", "0")[0])});
    }

    void RunOnce(std::vector<Solid>& solids, std::size_t first) const {
        if (kind_ == "use") {
            // Place and colours are worked out here, so $1 in c: means a colour of this model and
            // not of the used one. The != lets sideways within sideways cancel out. The same
            // choice goes down, so variant and step hold for the used model too.
            Expand(script_, choice_, script_.Need(line_, "model", InTurn(line_.words[1], repeat_)),
                   {Place(Three(2)), setting_.sideways != options_.Has("side"),
                    Colours(options_.Get("c"), repeat_), Row(), setting_.depth + 1,
                    setting_.frontOnly || options_.Has("front")},
                   solids);
        } else if (MakesSolids()) {
            AddSolid(solids);
        } else {
            for (std::size_t i = first; i < solids.size(); i++)
                Decorate(solids[i], solids[i].crown ? 0 : i - first);
        }
    }

    const Script& script_;
    const Choice& choice_;
    const Setting& setting_;
    const Line& line_;
    const std::string& kind_;
    const Options options_;
    std::size_t repeat_ = 0;
    Vec moved_, hub_;
    double angle_ = 0;
};

}  // namespace

Model::Model(const Script& script, const Line& asker, std::string_view name, const Choice& choice) {
    const Block& block = script.Need(asker, "model", name);
    const Line head = Chosen(block.head, choice);
    const Options options = ReadHead(head);
    const std::vector<int> cells = ReadInts(head, options.Get("cells", "1,1"), 2);
    columns = cells[0], rows = cells[1];
    flat = options.Has("flat"), sun = options.Has("sun");
    if (options.Has("joins")) joined = ReadInts(head, options.Get("joins"));
    // Needs flat and joined, so it has to follow them.
    shadow = !flat && joined.empty() && !options.Has("noshadow");
    // The choice's colours enter as if handed down by another model, which puts them in place of
    // the model's first ones.
    Statement::Expand(script, choice, block, {.at = {}, .colours = choice.colours}, solids);
}

}  // namespace pack::solids
