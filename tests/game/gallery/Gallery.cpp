#include "tests/game/gallery/Gallery.h"

#include "game/player/AppData.h"
#include "game/screens/RegisterScreens.h"
#include "game/screens/base/ScreenRegistry.h"
#include "host/Images.h"
#include "tests/support/PackedContent.h"

#include <filesystem>
#include <fstream>
#include <map>

namespace game::gallery {

std::vector<Text> Folders() {
    RegisterScreens();
    std::vector<Text> folders;
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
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

/// The pictures in rows, in the order of the registry.
void WriteContactSheet(const fs::path& path, const std::vector<fs::path>& pictures, int width, int height) {
    constexpr int kGap = 8, kWidest = 2000;
    const int count = static_cast<int>(pictures.size());
    const int columns = std::min(count, kWidest / (width + kGap)), rows = (count + columns - 1) / columns;
    host::Bitmap sheet{columns * (width + kGap), rows * (height + kGap), {}};
    sheet.pixels.assign(static_cast<std::size_t>(sheet.width) * sheet.height, {40, 40, 48, 255});
    for (int i = 0; i < count; ++i) {
        const host::Bitmap picture = ReadPicture(pictures[i]);
        const int left = i % columns * (width + kGap), bottom = (rows - 1 - i / columns) * (height + kGap);
        for (int y = 0; y < std::min(height, picture.height); ++y)
            std::copy_n(&picture.At(0, y), std::min(width, picture.width), &sheet.At(left, bottom + y));
    }
    const std::vector<std::uint8_t> png = host::images::EncodePng(sheet);
    std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::ssize(png));
}

struct Wall {
    Text folder;
    bool english, lying;

    std::string Look() const { return std::string(english ? "en" : "ja") + (lying ? "-lying" : "-upright"); }
    int Width() const { return lying ? kLongSide : kShortSide; }
    int Height() const { return lying ? kShortSide : kLongSide; }
    friend void PrintTo(const Wall& wall, std::ostream* out) {
        *out << wall.folder.ToUtf8() << " " << wall.Look();
    }
};

std::vector<Wall> Walls() {
    std::vector<Wall> walls;
    for (const Text& folder : Folders()) {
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
        game_.Save();
    }

    void Hang(const ScreenRegistry::Entry& entry) {
        bool hasSample = false;
        for (const Sample* sample : Sample::All()) {
            if (sample->screen != entry.name) continue;
            hasSample = hasSample || sample->variant.empty();
            Hang(entry.name.ToUtf8() + (sample->variant.empty() ? "" : "-" + sample->variant),
                 [&] { sample->stage(game_, screen_); });
        }
        if (hasSample) return;
        ASSERT_TRUE(entry.logic) << entry.name.ToUtf8() << " needs a SAMPLE";
        Hang(entry.name.ToUtf8(), [&] { screen_.Open(entry.logic()); });
    }

    void Hang(const std::string& name, const std::function<void()>& stage) {
        try {
            game_.CloseScreens();
            game_.Load();
            game_.Frames(2);
            const auto main = support::Game::Top();
            stage();
            ExpectSteadyTexts(name, 20);
            EXPECT_NE(support::Game::Top(), main) << name << " isn't open";
            Shoot(name);
            ShootOtherPages(name);
        } catch (const std::exception& error) {
            ADD_FAILURE() << name << ": " << port::Describe(error).ToUtf8();
        }
        for (const std::string& fault : screen_.record.TakeFaults())
            ADD_FAILURE() << name << ": " << fault;
        screen_.record.TakeLetters();
    }

    /// Runs the frames. No text may be laid out anew in all of them.
    void ExpectSteadyTexts(const std::string& name, int frames) {
        std::map<Text, int> layouts;
        for (int frame = 0; frame < frames; ++frame) {
            game_.Frames();
            for (const Text& text : screen_.record.TakeLaidOut())
                ++layouts[text];
        }
        for (const auto& [text, count] : layouts)
            EXPECT_LT(count, frames) << name << ": laid out in every frame: " << text.ToUtf8();
    }

    void ShootOtherPages(const std::string& name) {
        constexpr int kMostPages = 5;
        const auto top = support::Game::Top<SubFormEx>();
        for (int page = 2; top && page <= std::min(top->maxPage_, kMostPages); ++page) {
            if (!top->InputKeyIdForPage(top->keyIdPageRight_)) return;
            game_.Frames(20);
            Shoot(name + "-page" + std::to_string(page));
        }
    }

    void Shoot(const std::string& name) { game_.Shot(pictures_.emplace_back(PathOf(name))); }
    fs::path PathOf(const std::string& name) const {
        return folder_ / (name + "-" + GetParam().Look() + ".png");
    }

    const fs::path folder_ = fs::path(support::PackedContent()).parent_path() / "gallery";
    support::Game game_{
        {.english = GetParam().english, .width = GetParam().Width(), .height = GetParam().Height()}};
    support::ScreenDriver screen_{game_};
    std::vector<fs::path> pictures_;
};

TEST_P(Gallery, Shows) {
    const Wall& wall = GetParam();
    const char* only = std::getenv("GALLERY");
    for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
        if (entry.folder == wall.folder && (!only || entry.name.ToUtf8() == only)) Hang(entry);
    }
    if (!pictures_.empty() && !only)
        WriteContactSheet(PathOf("_" + wall.folder.ToUtf8()), pictures_, wall.Width(), wall.Height());
}

INSTANTIATE_TEST_SUITE_P(, Gallery, testing::ValuesIn(Walls()), [](const auto& info) {
    std::string name = info.param.folder.ToUtf8() + "_" + info.param.Look();
    std::ranges::replace(name, '-', '_');
    return name;
});

TEST(GallerySamples, NameRegisteredScreens) {
    for (const Sample* sample : Sample::All())
        EXPECT_TRUE(ScreenRegistry::GetInstance().Find(sample->screen)) << sample->screen.ToUtf8();
}

}  // namespace
}  // namespace game::gallery
