/*
 * Opens the registered screens in a running game, saves pictures of them and reports what looks
 * wrong. The folders of the registry, times two languages and two orientations, give the walls,
 * and the suite runs once for each wall. Shows picks the entries of its folder and hands them to
 * Hang, which stages a screen by its samples or its own logic, runs the checks and takes the
 * pictures. Paths gather in pictures_ on the way and are read back at the end for one contact
 * sheet.
 */
#include "tests/game/gallery/Gallery.h"

#include "game/player/AppData.h"
#include "game/screens/RegisterScreens.h"
#include "game/screens/base/Layout.h"
#include "game/screens/base/ScreenRegistry.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "host/Images.h"
#include "tests/support/PackedContent.h"

#include <filesystem>
#include <fstream>
#include <map>

namespace game::gallery {

// Fills the registry itself, since the suites ask for their parameters while tests are still being
// registered, before a fixture has been built.
std::vector<Text> Folders() {
    RegisterScreens();
    std::vector<Text> folders;
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
        // Compares with the last folder only, so entries of one folder must stand together in the
        // registry. A folder that came up twice would give two tests of the same name, which
        // GoogleTest refuses.
        if (folders.empty() || folders.back() != entry.folder) folders.push_back(entry.folder);
    }
    return folders;
}

namespace {

namespace fs = std::filesystem;

host::Bitmap ReadPicture(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    const std::vector<std::uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
    return host::images::Decode(bytes).value();
}

/// Windows of every shape, from the narrowest to the widest.
constexpr Size kShapes[] = {{360, 840}, {600, 800}, {600, 620}, {600, 600},
                            {640, 512}, {800, 600}, {1120, 480}};

/// What a screen shows lies within the view, and no soft key that lies over the view covers any of it.
std::vector<std::string> FindMisfits(SubFormEx& screen) {
    std::vector<std::string> misfits;
    const Size view = TfGameView::GameSize();
    const GamePad& pad = Checked(GamePad::GetInstance());
    const Canvas& canvas = Canvas::GetInstance();
    std::vector<Rect> plates;
    // A soft key counts only where it is drawn over the view and has a label; without one there is
    // nothing to cover a screen.
    if (pad.IsOverlapStyle() && !canvas.GetSoftLabelL().IsEmpty()) plates.push_back(pad.LeftSoftRect);
    if (pad.IsOverlapStyle() && !canvas.GetSoftLabelR().IsEmpty()) plates.push_back(pad.RightSoftRect);
    const auto expect = [&](int uid, const Rect& area) {
        const std::string name = "element " + std::to_string(uid) + " at " + area.ToString().ToUtf8();
        // One pixel above the view and two below are let pass. In a view 320 high, a bottom edge
        // at 322 is fine and one at 323 is reported.
        if (area.Top() < -1 || area.Bottom() > view.Height + 2)
            misfits.push_back(name + " reaches out of the view");
        for (const Rect& plate : plates) {
            // The two must overlap by more than 2 pixels both across and down. With a plate
            // starting at x 100, an area ending at 102 passes and one ending at 103 doesn't. Areas
            // as wide as the view are left out.
            if (area.Width < view.Width && area.X + 2 < plate.Right() && plate.X + 2 < area.Right() &&
                area.Y + 2 < plate.Bottom() && plate.Y + 2 < area.Bottom())
                misfits.push_back(name + " lies under a soft key");
        }
    };
    for (const layout::Element& e : screen.GetLayout().elements) {
        if (e.kind != layout::Kind::Window) continue;
        // A window on show is centred, give or take its offset dy. One of height 236 in a view of
        // 300 lies at 32, and 2 * 32 + 236 - 300 = 0. Left over from a view of 320 it would lie at
        // 42, which gives 20 and is skipped.
        const Rect area = screen.GetRect(e.uid);
        // One that isn't shown now is still where it was in another shape.
        const bool isShown = std::abs(2 * (area.Y - e.place.dy) + area.Height - view.Height) <= 3;
        if (isShown) expect(e.uid, area);
    }
    for (const KeyFocusRect& rect : screen.keyFocus_.ListKeyFocusRects()) {
        // A focus rectangle inside a list stands for the list as a whole, as single cells may be
        // scrolled out of sight.
        const Rect whole = rect.scrollList
                               ? screen.GetRect(rect.uId)
                               : Rect(rect.area.x, rect.area.y, rect.area.width, rect.area.height);
        expect(rect.uId, whole);
    }
    return misfits;
}

/// The pictures in rows, in the order of the registry.
void WriteContactSheet(const fs::path& path, const std::vector<fs::path>& pictures, int width, int height) {
    constexpr int kGap = 8, kWidest = 2000;
    const int count = static_cast<int>(pictures.size());
    // Needs at least one picture, or the division for the rows fails. At a width of 480, 2000 /
    // 488 gives 4 columns, and ten pictures take (10 + 3) / 4 = 3 rows.
    const int columns = std::min(count, kWidest / (width + kGap)), rows = (count + columns - 1) / columns;
    host::Bitmap sheet{columns * (width + kGap), rows * (height + kGap), {}};
    sheet.pixels.assign(static_cast<std::size_t>(sheet.width) * sheet.height, {40, 40, 48, 255});
    for (int i = 0; i < count; ++i) {
        const host::Bitmap picture = ReadPicture(pictures[i]);
        const int left = i % columns * (width + kGap), bottom = (rows - 1 - i / columns) * (height + kGap);
        // The smaller size wins, so a picture that is larger than its cell can't run into the next
        // one, and a smaller one leaves background around it.
        for (int y = 0; y < std::min(height, picture.height); ++y)
            std::copy_n(&picture.At(0, y), std::min(width, picture.width), &sheet.At(left, bottom + y));
    }
    const std::vector<std::uint8_t> png = host::images::EncodePng(sheet);
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::ssize(png));
}

/// GALLERY_SIZE=800x600
std::optional<Size> AskedSize() {
    const char* asked = std::getenv("GALLERY_SIZE");
    Size size;
    // Both numbers must be read. A value such as 800 alone counts as no size at all.
    if (!asked || std::sscanf(asked, "%dx%d", &size.Width, &size.Height) != 2) return {};
    return size;
}

// One parameter of the suite: a folder in one language and one orientation. A size asked for in
// the environment overrides the orientation, but Look still tells the two apart in the file names.
struct Wall {
    Text folder;
    bool english, lying;

    std::string Look() const { return std::string(english ? "en" : "ja") + (lying ? "-lying" : "-upright"); }
    int Width() const { return AskedSize() ? AskedSize()->Width : lying ? kLongSide : kShortSide; }
    int Height() const { return AskedSize() ? AskedSize()->Height : lying ? kShortSide : kLongSide; }
    // GoogleTest finds this by its name and argument and uses it to show the parameter in its
    // messages.
    friend void PrintTo(const Wall& wall, std::ostream* out) {
        *out << wall.folder.ToUtf8() << " " << wall.Look();
    }
};

std::vector<Wall> Walls() {
    std::vector<Wall> walls;
    for (const Text& folder : Folders()) {
        // The four looks count up in two bits: 0 is Japanese upright, 1 Japanese lying, 2 English
        // upright and 3 English lying.
        for (int look = 0; look < 4; ++look)
            walls.push_back({folder, look >= 2, look % 2 == 1});
    }
    return walls;
}

class Gallery : public testing::TestWithParam<Wall> {
  protected:
    Gallery() {
        fs::create_directories(folder_);
        // A store that has sold for a while, and the means to buy things
        game_.NewStockedGame();
        game_.Steps(1500);
        AppData::AddMoney(1'000'000);
        AppData::AddIdea(300);
        AppData::AddKPoint(100);
        // Hang loads this save before each stage, so that what one screen does to the game isn't
        // carried into the next.
        game_.Save();
    }

    void Hang(const ScreenRegistry::Entry& entry) {
        bool hasSample = false;
        for (const Sample* sample : Sample::All()) {
            if (sample->screen != entry.name) continue;
            // Only a sample without a variant stands in for the screen itself. A screen that has
            // just variants is opened by its logic as well, further down.
            hasSample = hasSample || sample->variant.empty();
            Hang(entry.name.ToUtf8() + (sample->variant.empty() ? "" : "-" + sample->variant),
                 [&] { sample->stage(game_, screen_); });
        }
        if (hasSample) return;
        ASSERT_TRUE(entry.logic) << entry.name.ToUtf8() << " needs a SAMPLE";
        Hang(entry.name.ToUtf8(), [&] { screen_.Open(entry.logic()); });
    }

    void Hang(const std::string& name, const std::function<void()>& stage) {
        // An exception is noted as a failure of this screen alone, and the wall goes on with the
        // next.
        try {
            game_.CloseScreens();
            game_.Load();
            game_.Frames(2);
            // Remembered to tell whether the stage opened anything: if the same form is still on
            // top afterwards, the pictures would show the main game.
            const auto main = support::Game::Top();
            stage();
            ExpectSteadyTexts(name, 20);
            EXPECT_NE(support::Game::Top(), main) << name << " isn't open";
            Shoot(name);
            ShootOtherPages(name);
            ExpectFits(name);
            ExpectReach(name);
        } catch (const std::exception& error) {
            ADD_FAILURE() << name << ": " << port::Describe(error).ToUtf8();
        }
        // Taken after the catch, so that faults of a screen that threw are reported under its name
        // and not under the next one's.
        for (const std::string& fault : screen_.record.TakeFaults())
            ADD_FAILURE() << name << ": " << fault;
        screen_.record.TakeLetters();
    }

    /// Runs the frames. No text may be laid out anew in all of them.
    void ExpectSteadyTexts(const std::string& name, int frames) {
        // A text laid out in 19 of 20 frames still passes, as an animation may do that for a
        // while; only a count that reaches the number of frames fails.
        std::map<Text, int> layouts;
        for (int frame = 0; frame < frames; ++frame) {
            game_.Frames();
            for (const Text& text : screen_.record.TakeLaidOut())
                ++layouts[text];
        }
        for (const auto& [text, count] : layouts)
            EXPECT_LT(count, frames) << name << ": laid out in every frame: " << text.ToUtf8();
    }

    void ExpectFits(const std::string& name) {
        const auto top = support::Game::Top<SubFormEx>();
        // Runs on the Japanese upright wall only. The shapes replace the wall's own size, so the
        // lying wall would repeat the same check.
        if (!top || GetParam().english || GetParam().lying) return;
        for (const Size& shape : kShapes) {
            game_.Resize(shape.Width, shape.Height);
            for (const std::string& misfit : FindMisfits(*top))
                ADD_FAILURE() << name << " at " << shape.Width << "x" << shape.Height << ": " << misfit;
        }
        // Back to the size of the wall, which later screens and their pictures rely on.
        game_.Resize(GetParam().Width(), GetParam().Height());
    }

    /// By the arrow keys.
    void ExpectReach(const std::string& name) {
        if (!support::Game::Top<SubFormEx>() || !GetParam().english || GetParam().lying) return;
        for (const int uid : screen_.OutOfReach())
            ADD_FAILURE() << name << ": no key leads to element " << uid;
    }

    void ShootOtherPages(const std::string& name) {
        constexpr int kMostPages = 5;
        const auto top = support::Game::Top<SubFormEx>();
        // The first page has been shot already, so this begins at 2 and stops at page 5 even if
        // there are more. Turning the page is part of the condition inside: when no key takes the
        // screen onward, the rest is given up.
        for (int page = 2; top && page <= std::min(top->maxPage_, kMostPages); ++page) {
            if (!top->InputKeyIdForPage(top->keyIdPageRight_)) return;
            game_.Frames(20);
            Shoot(name + "-page" + std::to_string(page));
        }
    }

    void Shoot(const std::string& name) {
        if (std::getenv("GALLERY_KEYS")) {
            game_.Key("home");  // which does nothing but tell that keys are used
            game_.Frames(6);
        }
        // The path is stored for the contact sheet and passed on in one step, as emplace_back
        // returns the new element.
        game_.Shot(pictures_.emplace_back(PathOf(name)));
    }
    // Gives names such as GetItem-many-en-lying.png. An asked size is added at the end, so such
    // pictures don't replace the usual ones.
    fs::path PathOf(const std::string& name) const {
        return folder_ /
               (name + "-" + GetParam().Look() + (AskedSize() ? std::getenv("GALLERY_SIZE") : "") + ".png");
    }

    const fs::path folder_ = fs::path(support::PackedContent()).parent_path() / "gallery";
    support::Game game_{
        {.english = GetParam().english, .width = GetParam().Width(), .height = GetParam().Height()}};
    // Must stay below game_: members are built in the order of their declaration, and the driver
    // takes the game.
    support::ScreenDriver screen_{game_};
    std::vector<fs::path> pictures_;
};

TEST_P(Gallery, Shows) {
    const Wall& wall = GetParam();
    const char* only = std::getenv("GALLERY");
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
        if (entry.folder == wall.folder && (!only || entry.name.ToUtf8() == only)) Hang(entry);
    }
    // Not with a single screen asked for, as that would overwrite the sheet of the whole folder
    // with a few pictures.
    if (!pictures_.empty() && !only)
        WriteContactSheet(PathOf("_" + wall.folder.ToUtf8()), pictures_, wall.Width(), wall.Height());
}

// GoogleTest allows only letters, digits and underscores in these names, hence the change from
// en-lying to en_lying.
INSTANTIATE_TEST_SUITE_P(, Gallery, testing::ValuesIn(Walls()), [](const auto& info) {
    std::string name = info.param.folder.ToUtf8() + "_" + info.param.Look();
    std::ranges::replace(name, '-', '_');
    return name;
});

// A misspelt sample would otherwise go unnoticed, since Hang only looks for samples that match an
// entry.
TEST(GallerySamples, NameRegisteredScreens) {
    for (const Sample* sample : Sample::All())
        EXPECT_TRUE(ScreenRegistry::GetInstance().Find(sample->screen)) << sample->screen.ToUtf8();
}

}  // namespace
}  // namespace game::gallery
