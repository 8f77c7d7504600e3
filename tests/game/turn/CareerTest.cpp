// Saves of each version load for ever: careers/VERSION/yearN.gz is the record of a game.
#include "base/io/RecordStore.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"

#include <zlib.h>

#include <filesystem>

namespace game {
namespace {

namespace fs = std::filesystem;

Bytes Unzip(const fs::path& path) {
    const gzFile file = gzopen(path.c_str(), "rb");
    Bytes content(4 << 20);
    content.resize(static_cast<std::size_t>(std::max(gzread(file, content.data(), 4 << 20), 0)));
    gzclose(file);
    return content;
}

using Careers = support::GameFixture;

TEST_F(Careers, OfEveryVersionGoOn) {
    std::vector<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(CAREERS)) {
        if (file.path().extension() == ".gz") files.push_back(file.path());
    }
    ASSERT_THAT(files, testing::SizeIs(testing::Ge(3)));
    for (const fs::path& file : files) {
        SCOPED_TRACE(file);
        RecordStore::WriteRecord(0, 1, Unzip(file));
        game.Load();
        EXPECT_EQ("year" + std::to_string(S::Year()), file.stem());
        const std::int64_t sold = PlayerData::GetInstance().GetOverallSellProductNum(-1);
        game.Steps(CElapsedTime::WEEK_FRAME);
        game.Frames(2);
        EXPECT_GT(PlayerData::GetInstance().GetOverallSellProductNum(-1), sold);
    }
}

}  // namespace
}  // namespace game
