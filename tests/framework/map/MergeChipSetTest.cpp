/*
 * Checks how joined pieces such as fences choose a frame from their neighbours. Keys and pattern
 * numbers are tried alone. The other tests put a set into merges_, fill in its models and frames,
 * load a small map and read the frames off the chips. The set is filled before Load, because
 * loading already merges.
 */
#include "framework/map/models/MergeChipSet.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

TEST(MergeChipSetKeys, StandForPatterns) {
    EXPECT_EQ(MergeChipSet::GetIdFromKey(64), 0);
    // 7399 has bits 0 to 2, 5 to 7 and 10 to 12 set. Bit 3 lies outside these, so adding it still
    // gives 48.
    EXPECT_EQ(MergeChipSet::GetIdFromKey(7399), 48);
    EXPECT_EQ(MergeChipSet::GetIdFromKey(7399 | 1 << 3), 48);
    EXPECT_EQ(MergeChipSet::GetIdFromKey(1), -1);
    for (int i = 0; i < MergeChipSet::PATTERNS; ++i)
        EXPECT_EQ(MergeChipSet::GetIdFromKey(MergeChipSet::GetKeyFromId(i)), i);
    EXPECT_TRUE(MergeChipSet::GetPatterns()[1][0][1]);
}

class MergeChipSetTest : public MapTest {
  protected:
    /// The frames that a row of fence pieces takes on.
    std::string Frames(std::map<int, int> patterns, const std::vector<std::string_view>& rows) {
        MergeChipSet& set = merges_.emplace_back();
        set.modelIds_ = {fence_};
        for (const auto& [pattern, frame] : patterns)
            set.frames_[static_cast<std::size_t>(pattern)] = frame;
        const auto map = Load(rows);
        std::string frames;
        for (const TfMapChip* chip : map->GetMapchips())
            frames += chip->ModelId() == fence_ ? static_cast<char>('0' + chip->Frame()) : '.';
        return frames;
    }

    int fence_ = AddModel({1, 1}, RouteType::Stop).Id();
};

TEST_F(MergeChipSetTest, TakesTheRichestPatternThatFits) {
    legend_['f'] = {{fence_, 0}};
    // The top piece has no frame for a neighbour below and falls back to pattern 0. The middle one
    // joins both ways and takes 13, the bottom one takes 1.
    EXPECT_EQ(Frames({{0, 1}, {1, 2}, {13, 3}},
                     {".f.",  //
                      ".f.",  //
                      ".f.",  //
                      "...",  //
                      "f.."}),
              ".1..3..2....1..");
}

TEST_F(MergeChipSetTest, NeedsAFrameForAPieceAlone) {
    legend_['f'] = {{fence_, 4}};
    // The lower piece fits pattern 1, yet both keep frame 4: without a frame for pattern 0 the set
    // changes nothing.
    EXPECT_EQ(Frames({{1, 2}}, {"f", "f"}), "44");
}

TEST_F(MergeChipSetTest, FollowsChanges) {
    legend_['f'] = {{fence_, 0}};
    MergeChipSet& set = merges_.emplace_back();
    set.modelIds_ = {fence_, 99};
    set.frames_[0] = 1;
    set.frames_[2] = 2;    // with one on the right
    set.frames_[14] = 77;  // the sheet hasn't that many
    const auto map = Load({"f..."});
    EXPECT_EQ(map->GetMapchip(0, 0)->Frame(), 1);
    map->Build(fence_, 1, 0, false);
    EXPECT_EQ(map->GetMapchip(0, 0)->Frame(), 2);
    EXPECT_EQ(map->GetMapchip(1, 0)->Frame(), 1);
    map->Build(fence_, 2, 0, false);
    EXPECT_EQ(map->GetMapchip(1, 0)->Frame(), 2);
    // Writing to the layer directly records no change, so the empty batch merges no cell again.
    map->GetMapchip(0, 0)->Layers()[0].SetModelId(fence_, 0);
    { const MapBatch empty(*map); }
    EXPECT_EQ(map->GetMapchip(0, 0)->Frame(), 0) << "nothing has changed";
    EXPECT_EQ(map->GetMerge(fence_, {{{0, 0, 0}, {0, 0, fence_}, {0, 0, 0}}}), 2);
    EXPECT_EQ(map->GetMerge(ground_, {}), -1);

    // Model 99 is dropped, and the impossible frame becomes -1, the mark of a pattern without a
    // frame.
    set.ErrorCheck(Folder());
    EXPECT_EQ(set.modelIds_, std::vector{fence_});
    EXPECT_EQ(set.frames_[14], -1);
    EXPECT_EQ(set.frames_[2], 2);
}

}  // namespace
}  // namespace tarvex::framework
