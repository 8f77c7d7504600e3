// The gallery draws every registered screen on a game in progress. One whose logic needs no arguments is
// simply opened; any other needs a sample in the file of its folder, which leaves it on top as it is to be
// seen:
//
//     SAMPLE(GetItem) { screen.Open<SubFormGetItemSub>(3, 2); }
//     VARIANT(GetItem, many) { … }   // one more picture, GetItem-many
//
// All pages of a screen are drawn. GALLERY=GetItem in the environment leaves out the other screens,
// GALLERY_SIZE=800x600 draws them in such a window, and GALLERY_KEYS=1 as a player sees them who uses the
// keys.
#pragma once

#include "tests/support/game/ScreenDriver.h"

namespace game::gallery {

inline constexpr int kShortSide = 480, kLongSide = 854;

/// Those that have screens.
std::vector<Text> Folders();

struct Sample {
    using Stage = void (*)(support::Game& game, support::ScreenDriver& screen);

    Sample(Text screen, std::string variant, Stage stage)
        : screen(std::move(screen)), variant(std::move(variant)), stage(stage) {
        All().push_back(this);
    }
    static std::vector<const Sample*>& All() {
        static std::vector<const Sample*> samples;
        return samples;
    }

    Text screen;
    std::string variant;
    Stage stage;
};

}  // namespace game::gallery

#define VARIANT(Screen, variant)                                                           \
    void Stage##Screen##variant(support::Game&, support::ScreenDriver&);                   \
    const Sample kSample##Screen##variant(u"" #Screen, #variant, &Stage##Screen##variant); \
    void Stage##Screen##variant([[maybe_unused]] support::Game& game,                      \
                                [[maybe_unused]] support::ScreenDriver& screen)
#define SAMPLE(Screen) VARIANT(Screen, )
