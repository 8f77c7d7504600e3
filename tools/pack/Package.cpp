/*
 * Reads the manifest of a package and makes its archive of pictures, sheets and lists, and the
 * sounds beside it. The constructor only plans: images collect parts with an area each, and sheets
 * collect keys that point at such areas. Draw then fills the pictures, and Build and GetPictures
 * use its result. Sheets know a picture by its place in pictures_, so that vector may grow but
 * must not be sorted or shortened; WriteSheet swaps the place for the picture's number.
 */
#include "tools/pack/Package.h"

#include "base/io/JarWriter.h"
#include "base/resources/ResourceList.h"
#include "host/Images.h"
#include "tools/pack/Generators.h"
#include "tools/pack/Parallel.h"
#include "tools/pack/music/Mixer.h"
#include "tools/pack/music/SoundFile.h"

#include <algorithm>
#include <set>

namespace pack {
namespace {

using tarvex::Sprite;

// Frames wrap to another line at kMostWidth; kMostSide bounds the sizes, edges and offsets that a
// row gives.
constexpr int kMostWidth = 1024, kMostSide = 4096, kMostFrames = 999;

std::string Lower(std::string text) {
    // tolower needs the value of an unsigned char; a negative char, as in UTF-8 text, would be
    // undefined behaviour.
    for (char& c : text)
        c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return text;
}

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

/// KIND NUMBER NAME =GENERATOR…
bool IsGenerated(const Line& line) {
    return line.words.size() > 3 && line.words[3].starts_with('=');
}

Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

/// KIND NUMBER NAME
template <class T>
T ReadHead(const Line& line, const std::vector<T>& others) {
    // Image, Sheet and Sound all begin with line, name and number, and this initialiser relies on
    // that order.
    T entry{line, line.Word(2, "the name"),
            line.Number(line.Word(1, "the number"), 0, tarvex::ResourceList::kMaxIndex)};
    // Names are compared in lower case because the files are named that way: PERSON and Person
    // would be the same file.
    for (const T& other : others) {
        if (Lower(other.name) == Lower(entry.name) || other.number == entry.number)
            line.Fail("line " + std::to_string(other.line.number) + " has the same name or number");
    }
    return entry;
}

/// "image 0-9 PERSON" stands for PERSON_0 to PERSON_9, as far as no other line has the number.
std::vector<Line> ExpandRanges(std::span<const Line> manifest) {
    // Kind and number are kept as words, so "image 3 HAT" takes 3 out of a range of images,
    // whether it stands above or below it.
    std::set<std::pair<std::string, std::string>> taken;
    for (const Line& line : manifest) {
        if (line.words.size() > 1) taken.emplace(line.words[0], line.words[1]);
    }
    std::vector<Line> lines;
    for (std::size_t i = 0, next; i < manifest.size(); i = next) {
        for (next = i + 1; next < manifest.size() && manifest[next].indented;)
            next++;
        const Line& line = manifest[i];
        const std::vector<std::string> ends = Split(line.words.size() > 2 ? line.words[1] : "", '-');
        const std::span<const Line> entry = manifest.subspan(i, next - i);
        if (ends.size() != 2) {
            lines.insert(lines.end(), entry.begin(), entry.end());
            continue;
        }
        // The end is read first because it is the upper limit for the start.
        const int last = line.Number(ends[1], 0, tarvex::ResourceList::kMaxIndex);
        for (int number = line.Number(ends[0], 0, last); number <= last; number++) {
            const std::string word = std::to_string(number);
            if (taken.contains({line.words[0], word})) continue;
            // Each number gets a copy of the head and of its indented rows. The copies keep the
            // line number of the range, so errors point there. "image 0-2 PERSON" gives PERSON_0,
            // PERSON_1 and PERSON_2.
            const std::size_t head = lines.size();
            lines.insert(lines.end(), entry.begin(), entry.end());
            lines[head].words[1] = word;
            lines[head].words[2] += "_" + word;
        }
    }
    return lines;
}

}  // namespace

/// Frames that lie side by side in a picture and look alike, or parts of a picture that others use too:
///   [+] [@FRAME] [at:X,Y] WIDTHxHEIGHT [xFRAMES] [nine:EDGE] [bar:EDGE] [column:EDGE] [apart] [SHAPE
///   [COLOUR…] or =GENERATOR WORD…]
///   [+] [@FRAME] [at:X,Y] of PICTURE PART…
struct Package::Row {
    // Not owned, so a row must not outlive the lines of the manifest.
    const Line& line;
    bool beside = false;  // more lines of the frames before
    int width = 0, height = 0, frames = 1;
    int firstFrame = -1;  // the next one
    int x = 0, y = 0;
    int edgeX = 0, edgeY = 0;  // cut into its edges and its middle, which are lines
    bool apart = false;        // or frames of their own
    std::string source = {};
    std::vector<int> sourceParts = {};
    std::string shape = "plate";
    int shapeFrame = 0;  // SHAPE:FRAME begins with another one
    std::vector<std::string> colours = {};
    Order order = {};

    // Options may come in any order, but a shape, a generator or "of" takes all the words after it
    // and so has to be last. What matches none of the tests is a shape; x counts frames only
    // before a digit, so a shape's name may begin with x.
    Row(const Line& from, std::size_t word) : line(from) {
        for (; word < line.words.size(); word++) {
            const std::string& text = line.words[word];
            if (text == "+") {
                beside = true;
            } else if (text[0] == '@') {
                firstFrame = line.Number(text.substr(1), 0, kMostFrames);
            } else if (text[0] == 'x' && text.size() > 1 && IsDigit(text[1])) {
                frames = line.Number(text.substr(1), 1, kMostFrames);
            } else if (IsDigit(text[0])) {
                ReadPair(text, 'x', 1, width, height);
            } else if (text.starts_with("at:")) {
                ReadPair(text.substr(3), ',', -kMostSide, x, y);
            } else if (text.starts_with("nine:")) {
                // "nine:4" sets both edges to 4 and cuts a frame into three by three pieces; bar
                // and column set one edge and cut it into three.
                ReadPair(text.substr(5), ',', 1, edgeX, edgeY);
            } else if (text.starts_with("bar:")) {
                edgeX = line.Number(text.substr(4), 1, kMostSide);
            } else if (text.starts_with("column:")) {
                edgeY = line.Number(text.substr(7), 1, kMostSide);
            } else if (text.starts_with('=')) {
                order = ReadOrder(line, word);
                break;
            } else if (text == "apart") {
                apart = true;
            } else if (text == "of") {
                source = line.Word(word + 1, "the picture");
                for (word += 2; word < line.words.size(); word++)
                    sourceParts.push_back(line.Number(line.words[word], 0, kMostFrames));
            } else {
                const std::vector<std::string> parts = Split(text, ':');
                shape = parts[0];
                if (parts.size() > 1) shapeFrame = line.Number(parts[1], 0, kMostFrames);
                colours.assign(line.words.begin() + static_cast<std::ptrdiff_t>(word) + 1, line.words.end());
                break;
            }
        }
        // Parts of another picture bring their own size, but new frames need one: AddParts divides
        // by the width.
        if (source.empty() && width == 0) line.Fail("the size is missing, such as 32x32");
        // A width of 32 allows an edge of up to 16, which leaves a middle of 0.
        if (edgeX * 2 > width || edgeY * 2 > height) line.Fail("the edges are wider than the picture");
    }

  private:
    /// One number stands for both.
    void ReadPair(const std::string& text, char divider, int least, int& first, int& second) const {
        // With one number, front and back are the same part. A size needs both, so "32" fails
        // where "nine:4" doesn't.
        const std::vector<std::string> parts = Split(text, divider);
        if (parts.size() > 2 || (divider == 'x' && parts.size() < 2))
            line.Fail("\"" + text + "\" should be two numbers");
        first = line.Number(parts.front(), least, kMostSide);
        second = line.Number(parts.back(), least, kMostSide);
    }
};

Package::Package(Sources& sources, const std::string& name)
    : sources_(sources), studio_(sources), art_("art/" + name) {
    const std::vector<Line> lines = ExpandRanges(sources.ReadLines("manifest/" + name + ".txt"));
    const std::span<const Line> manifest = lines;
    // Sheets are cut from images, wherever those stand in the manifest.
    static constexpr struct {
        std::string_view name;
        void (Package::*read)(const Line& line, Rows rows);
    } kKinds[] = {
        {"image", &Package::ReadImage}, {"sheet", &Package::ReadSheet}, {"sound", &Package::ReadSound}};
    for (const auto& kind : kKinds) {
        for (std::size_t i = 0, next; i < manifest.size(); i = next) {
            for (next = i + 1; next < manifest.size() && manifest[next].indented;)
                next++;
            const Line& line = manifest[i];
            if (line.words[0] == kind.name) (this->*kind.read)(line, manifest.subspan(i + 1, next - i - 1));
        }
    }
    // This pass comes after the sheets because a copy also takes the parts that a sheet has added
    // to its source. GiveNumbers has to be last, as it fails on a picture that still has nothing
    // to draw.
    for (const Line& line : manifest) {
        if (const bool isHead = line.words[0] == "package"; isHead || line.words[0] == "options") {
            if (isHead) library_ = line.Word(1, "game or library") != "game";
            // The options hold from this line down to the next entry. Each word gets a comma
            // before it, because Build appends the string to a file name. A line "options" without
            // words ends the earlier ones.
            std::string& options = options_[line.number];
            for (std::size_t i = isHead ? 2 : 1; i < line.words.size(); i++)
                options += "," + line.words[i];
        } else if (line.words[0] == "image" && line.words.size() > 3 && line.words[3] == "like") {
            CopyPicture(line);
        } else if (!line.indented && std::ranges::find(kKinds, line.words[0], [](const auto& kind) {
                                         return kind.name;
                                     }) == std::end(kKinds)) {
            line.Fail("expected an image, a sheet or a sound, not \"" + line.words[0] + "\"");
        }
    }
    GiveNumbers();
}

// --- The manifest --------------------------------------------------------------------------------

void Package::ReadImage(const Line& line, Rows rows) {
    Image picture = ReadHead(line, pictures_);
    if (IsGenerated(line)) {
        picture.order = ReadOrder(line, 3, rows);
    } else {
        // With neither words nor rows the picture has no parts yet. A sheet of the same name can
        // still fill it, else GiveNumbers fails.
        if (line.words.size() > 3 && line.words[3] != "like") AddParts(picture, Row(line, 3), picture.number);
        for (const Line& row : rows)
            AddParts(picture, Row(row, 0), picture.number);
    }
    pictures_.push_back(std::move(picture));
}

void Package::ReadSheet(const Line& line, Rows rows) {
    Sheet sheet = ReadHead(line, sheets_);
    if (IsGenerated(line)) {
        // The picture gets the generator, and the sheet only remembers its place: WriteSheet takes
        // the frames and keys from that drawing.
        sheet.drawnWith = NeedOwnPicture(sheet);
        pictures_[*sheet.drawnWith].order = ReadOrder(line, 3, rows);
        sheets_.push_back(std::move(sheet));
        return;
    }
    std::vector<Row> all;
    if (line.words.size() > 3) all.emplace_back(line, 3);
    for (const Line& row : rows)
        all.emplace_back(row, 0);
    if (all.empty()) line.Fail("the sheet has no frames");
    std::optional<std::size_t> own;
    for (const Row& row : all) {
        // Asked for once, at the first row that draws something. After AddRow the picture has
        // parts, so a second call would take it for another's and add a new one. A sheet made only
        // of other pictures' parts needs none.
        if (row.source.empty() && !own) own = NeedOwnPicture(sheet);
        AddRow(sheet, row.source.empty() ? *own : NeedPicture(row.line, row.source), row);
    }
    sheets_.push_back(std::move(sheet));
}

/// The image of the sheet's name, unless that is a picture of its own; else one without a number.
std::size_t Package::NeedOwnPicture(const Sheet& sheet) {
    const std::size_t own = FindPicture(sheet.name);
    const bool isNamed = own < pictures_.size();
    // An image line without contents lends the sheet its number; a picture added here has -1 until
    // GiveNumbers. The place is returned and not a reference, which push_back could leave
    // dangling.
    if (isNamed && pictures_[own].parts.empty() && !pictures_[own].order.generator) return own;
    pictures_.push_back({sheet.line, isNamed ? sheet.name + "_SHEET" : sheet.name});
    return pictures_.size() - 1;
}

Package::Order Package::ReadOrder(const Line& line, std::size_t word, Rows rows) {
    // The line and the rows are copied, since the constructor's lines are gone when Draw runs the
    // generator.
    Order order{
        NeedGenerator(line, std::string_view(line.words[word]).substr(1)), line, {rows.begin(), rows.end()}};
    // Only the words after the generator's name are left: "16x16 =GENERATOR 3 5" hands over 3 and
    // 5.
    order.line.words.erase(order.line.words.begin(),
                           order.line.words.begin() + static_cast<std::ptrdiff_t>(word) + 1);
    return order;
}

/// sound NUMBER NAME
void Package::ReadSound(const Line& line, Rows rows) {
    if (line.words.size() > 3 || !rows.empty()) line.Fail("the notes of a sound belong in art/music");
    sounds_.push_back(ReadHead(line, sounds_));
}

/// image NUMBER NAME like PICTURE [COLOUR…]
void Package::CopyPicture(const Line& line) {
    // To copy a copy, that one must stand above: its parts arrive only when its own line is
    // reached.
    const Image source = pictures_[NeedPicture(line, line.Word(4, "the picture that it is like"))];
    Image& picture = pictures_[FindPicture(line.words[2])];
    picture.width = source.width;
    picture.height = source.height;
    picture.parts = source.parts;
    picture.order = source.order;
    // The parts still carry the name and number of the source, or of a sheet that added them, and
    // Draw hands these on. Colours on the line replace those of every part.
    for (auto& [area, placeholder, order] : picture.parts) {
        placeholder.name = picture.name;
        placeholder.number = picture.number;
        if (line.words.size() > 5) placeholder.colours.assign(line.words.begin() + 5, line.words.end());
    }
}

void Package::GiveNumbers() {
    int next = 0;
    for (const Image& picture : pictures_) {
        // A picture without a number has -1 and so adds nothing here. With 0, 7 and two without a
        // number, next becomes 8 and those two get 8 and 9.
        next = std::max(next, picture.number + 1);
        if (picture.parts.empty() && !picture.order.generator)
            picture.line.Fail("the size is missing, or a sheet of this name");
    }
    for (Image& picture : pictures_) {
        if (picture.number < 0) picture.number = next++;
    }
}

// Gives pictures_.size() when there is none of that name; upper and lower case differ here.
std::size_t Package::FindPicture(std::string_view name) const {
    return static_cast<std::size_t>(std::ranges::find(pictures_, name, &Image::name) - pictures_.begin());
}

std::size_t Package::NeedPicture(const Line& line, const std::string& name) const {
    const std::size_t found = FindPicture(name);
    if (found == pictures_.size()) line.Fail("there is no picture " + name + " above");
    return found;
}

/// The frames go below what is there, and begin another line where the picture would get too wide.
std::vector<Area> Package::AddParts(Image& picture, const Row& row, int number) {
    std::vector<Area> areas;
    // As many columns as fit, but at least one for a frame wider than kMostWidth, and no more than
    // there are frames. 25 frames that are 100 wide get 10 columns, so frame 23 lies at x = 300,
    // two lines down.
    const int columns = std::clamp(kMostWidth / row.width, 1, row.frames), top = picture.height;
    for (int frame = 0; frame < row.frames; frame++) {
        const Area area{frame % columns * row.width, top + frame / columns * row.height, row.width,
                        row.height};
        areas.push_back(area);
        picture.parts.push_back(
            {area,
             {row.line, row.shape, row.shapeFrame + frame, row.colours, picture.name, number},
             row.order});
    }
    picture.width = std::max(picture.width, columns * row.width);
    // A row has at least one frame, so back() exists. The next row of the picture begins at this
    // height.
    picture.height = areas.back().y + row.height;
    return areas;
}

void Package::AddRow(Sheet& sheet, std::size_t picture, const Row& row) {
    std::vector<Area> areas;
    if (row.source.empty()) {
        areas = AddParts(pictures_[picture], row, sheet.number);
    } else {
        const auto& parts = pictures_[picture].parts;
        for (const int part : row.sourceParts) {
            if (part >= std::ssize(parts)) row.line.Fail(row.source + " has no part " + std::to_string(part));
            areas.push_back(parts[static_cast<std::size_t>(part)].area);
        }
    }
    if (!row.beside) {
        sheet.firstFrame = row.firstFrame < 0 ? sheet.frames : row.firstFrame;
        sheet.nextLine = 0;
    }
    // Pairs of start and length: a size of 32 with an edge of 4 gives (0, 4), (4, 24) and (28, 4).
    const auto cut = [](int size, int edge) -> std::vector<std::pair<int, int>> {
        if (edge == 0) return {{0, size}};
        return {{0, edge}, {edge, size - 2 * edge}, {size - edge, edge}};
    };
    int line = sheet.nextLine, frame = sheet.firstFrame;
    for (const Area& area : areas) {
        line = sheet.nextLine;
        for (const auto& [y, h] : cut(area.h, row.edgeY)) {
            for (const auto& [x, w] : cut(area.w, row.edgeX)) {
                // The line rises by at most one from key to key, so adding a single one is enough.
                if (std::ssize(sheet.lines) <= line) sheet.lines.emplace_back();
                // The place in pictures_ for now, because some pictures get their number only in
                // GiveNumbers.
                Sprite key{.FrameNo = frame, .TexId = static_cast<int>(picture)};
                key.U = area.x + x, key.V = area.y + y, key.W = w, key.H = h;
                // Pieces of one frame keep their places in it, while those apart all stand at the
                // row's own x and y.
                key.TransX = row.x + (row.apart ? 0 : x), key.TransY = row.y + (row.apart ? 0 : y);
                sheet.lines[static_cast<std::size_t>(line)].push_back(key);
                (row.apart ? frame : line)++;
            }
        }
        if (!row.apart) frame++;
    }
    // Here frame is one past the last used. The maximum keeps a row with a low @FRAME from
    // shortening the sheet.
    sheet.frames = std::max(sheet.frames, frame);
    sheet.nextLine = line;
}

// --- The files -----------------------------------------------------------------------------------

void Package::Draw(Image& picture) {
    // A generator for the whole picture gets 0 for width, height and frame, and the size is that
    // of its drawing. One for a part gets the part's size and frame.
    if (const Order& order = picture.order; order.generator) {
        picture.drawing = order.generator(studio_, {order.line, order.rows, 0, 0, 0, picture.number});
        return;
    }
    Picture& image = picture.drawing.image = Picture(picture.width, picture.height);
    for (const auto& [area, placeholder, order] : picture.parts) {
        if (order.generator) {
            const Drawing cell = order.generator(
                studio_, {order.line, {}, area.w, area.h, placeholder.frame, placeholder.number});
            // Cut to the area, so that a larger cell doesn't cover its neighbours.
            Put(image, cell.image.Cut({0, 0, area.w, area.h}), area.x, area.y);
        } else {
            host::Bitmap cell = ToBitmap(Picture(area.w, area.h));
            studio_.Get<Shapes>().Draw(cell, {0, 0, area.w, area.h}, placeholder);
            Put(image, ToPicture(cell), area.x, area.y);
        }
    }
}

void Package::Draw() {
    // Each call changes its own picture alone, while studio_ and sources_ are used by several
    // threads at once. ReadOwn comes second because it compares sizes with the finished drawing.
    InParallel(pictures_.size(), [this](std::size_t i) {
        Draw(pictures_[i]);
        pictures_[i].own = ReadOwn(pictures_[i]);
    });
    for (const Sheet& sheet : sheets_) {
        if (sheet.drawnWith && pictures_[*sheet.drawnWith].drawing.frames == 0)
            sheet.line.Fail("this gives an image and no frames: a size must stand before it");
    }
}

std::vector<std::string> Package::ListStandIns() {
    std::vector<std::string> names;
    for (const Image& picture : pictures_) {
        // One shape among generated parts is enough. The file is looked up here and not taken from
        // own, so this works before Draw too.
        const bool hasShape =
            std::ranges::any_of(picture.parts, [](const Part& part) { return !part.order.generator; });
        if (hasShape && !sources_.Read(art_ + "/" + Lower(picture.name) + ".png"))
            names.push_back(picture.name);
    }
    return names;
}

std::map<std::string, host::Bitmap> Package::GetPictures() const {
    std::map<std::string, host::Bitmap> pictures;
    for (const Image& picture : pictures_) {
        if (!picture.drawing.image.IsEmpty()) pictures[Lower(picture.name)] = ToBitmap(picture.drawing.image);
    }
    return pictures;
}

/// Empty when nobody has drawn it.
Bytes Package::ReadOwn(const Image& picture) const {
    const std::string path = art_ + "/" + Lower(picture.name) + ".png";
    std::optional<Bytes> own = sources_.Read(path);
    if (!own) return {};
    const std::optional<host::Bitmap> bitmap = host::images::Decode(*own);
    if (!bitmap) throw std::runtime_error(path + ": this is no picture");
    // Sheets store their cuts as pixels of the drawn picture, so with several parts, or a sheet of
    // the same name, a file of another size would show the wrong pieces.
    const bool isCut = picture.parts.size() > 1 || std::ranges::any_of(sheets_, [&](const Sheet& sheet) {
                           return sheet.name == picture.name;
                       });
    const Area& size = picture.drawing.image.Bounds();
    if (isCut && (bitmap->width != size.w || bitmap->height != size.h))
        throw std::runtime_error(path + ": sheets are cut from this picture, so it must have " +
                                 std::to_string(size.w) + "x" + std::to_string(size.h) + " pixels");
    return std::move(*own);
}

Bytes Package::WriteSheet(const Sheet& sheet) const {
    const Image* const drawn = sheet.drawnWith ? &pictures_[*sheet.drawnWith] : nullptr;
    // A copy, because the keys are changed for the file below.
    tarvex::SebLines lines = drawn ? drawn->drawing.layers : sheet.lines;
    for (std::vector<Sprite>& keys : lines) {
        std::ranges::sort(keys, {}, &Sprite::FrameNo);
        // With keys at frames 0 and 3, empty ones for 1 and 2 are put between them. They go
        // straight into the new list and so skip the change of TexId. This needs the keys sorted
        // by frame.
        std::vector<Sprite> all;
        for (Sprite key : keys) {
            // What isn't seen in a frame mustn't fade over it.
            while (!all.empty() && all.back().FrameNo + 1 < key.FrameNo)
                all.push_back({.FrameNo = all.back().FrameNo + 1});
            // AddRow left the picture's place here. A generator's keys say kOwnImage for the
            // picture drawn with them, and their other ids stay as they are.
            if (!drawn)
                key.TexId = pictures_[static_cast<std::size_t>(key.TexId)].number;
            else if (key.TexId == Drawing::kOwnImage)
                key.TexId = drawn->number;
            all.push_back(key);
        }
        keys = std::move(all);
    }
    return tarvex::WriteSeb(drawn ? drawn->drawing.frames : sheet.frames, lines);
}

Bytes Package::Build() const {
    tarvex::JarWriter archive;
    std::string lists[3];
    const auto list = [](std::string& lines, int number, const std::string& file) {
        if (!lines.empty()) lines += "\n";  // one at the end would begin another entry
        lines += std::to_string(number) + "\t" + file;
    };
    const auto add = [&](const std::string& name, const Bytes& content) {
        archive.Add(tarvex::Text::FromUtf8(name), content);
    };
    for (const Image& picture : pictures_) {
        const std::string file = Lower(picture.name) + ".png";
        if (picture.drawing.image.IsEmpty()) continue;
        list(lists[0], picture.number, file + std::prev(options_.upper_bound(picture.line.number))->second);
        add(file,
            picture.own.empty() ? host::images::EncodePng(ToBitmap(picture.drawing.image)) : picture.own);
    }
    for (const Sheet& sheet : sheets_) {
        const std::string file = Lower(sheet.name) + ".seb";
        list(lists[1], sheet.number, file);
        add(file, WriteSheet(sheet));
    }
    // Sounds are only listed in the archive; their files come from BuildSounds.
    for (const Sound& sound : sounds_)
        list(lists[2], sound.number, "sound/" + Lower(sound.name) + ".ogg");
    // The three lists must stand in the order of LIST_FILE.
    for (std::size_t i = 0; i < std::size(lists); i++)
        archive.Add(tarvex::Text(tarvex::ResourceList::LIST_FILE[i]), ToBytes(lists[i]));
    return archive.Build();
}

std::map<std::string, Bytes> Package::BuildSounds() const {
    if (sounds_.empty()) return {};
    const music::Songbook songbook(sources_.ReadLines("art/music/"));
    const auto make = [&](const Sound& sound) -> std::pair<std::string, Bytes> {
        const std::string name = Lower(sound.name);
        // A file that somebody has made goes before the notes, and .ogg before .wav if both are
        // there.
        for (const char* extension : {".ogg", ".wav"}) {
            if (std::optional<Bytes> own = sources_.Read(art_ + "/" + name + extension))
                return {"sound/" + name + extension, std::move(*own)};
        }
        const music::Score score = songbook.Read(sound.line, name);
        if (score.kind != music::Kind::Effect)
            return {"sound/" + name + ".ogg", music::EncodeOgg(Mix(score))};
        return {"sound/" + name + ".wav", music::EncodeWav(Mix(score))};
    };
    // The vector has its full size before the threads start and each call fills its own place, so
    // no lock is needed; the map is built afterwards by one thread.
    std::vector<std::pair<std::string, Bytes>> files(sounds_.size());
    InParallel(files.size(), [&](std::size_t i) { files[i] = make(sounds_[i]); });
    return {files.begin(), files.end()};
}

}  // namespace pack
