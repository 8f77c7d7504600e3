// Every table by itself, without its logic.
#include "base/resources/Seb.h"
#include "game/resid/Res.h"
#include "game/screens/base/Layout.h"
#include "game/screens/base/ScreenRegistry.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

using layout::Element;
using layout::KeyFrame;

// A negative id means that no image is set, which is fine.
void ExpectImage(Res::Package package, int id, int uid) {
    EXPECT_TRUE(id < 0 || Res::GetImage(package, id)) << "element " << uid << ": no image " << id;
}

void ExpectFrame(const layout::Picture& sheet, int frame, int uid) {
    const Ref<Seb>& seb = Res::GetSeb(sheet.package, sheet.id);
    // Ends this helper before the sheet is used below; the caller goes on with its next element.
    ASSERT_TRUE(seb) << "element " << uid << ": no sheet " << sheet.id;
    EXPECT_LT(frame, seb->GetMaxFrame()) << "element " << uid << ": a frame of sheet " << sheet.id;
}

void ExpectPictures(const layout::Layout& table) {
    for (const Element& e : table.elements) {
        if (e.IsImage()) ExpectImage(e.picture.package, e.picture.id, e.uid);
        if (!e.IsSheet()) continue;
        // The larger of the two frames is enough: if it lies within the sheet, so does the other.
        ExpectFrame(e.picture, std::max(e.frame, e.pressFrame), e.uid);
        ExpectImage(e.picture.package, e.image, e.uid);
    }
    for (const KeyFrame& key : table.keys) {
        ExpectImage(key.image.package, key.image.id, key.uid);
        const Element* e = layout::detail::Find(table, key.uid);
        // A key frame without a sheet of its own, marked by a negative id, plays on the sheet of
        // its element, so its frame is measured against that one.
        if (e && e->IsSheet()) ExpectFrame(key.sheet.id >= 0 ? key.sheet : e->picture, key.frame, key.uid);
    }
}

/// Shows a table frame by frame, whatever its events would do.
class Easel : public SubForm {
  public:
    // Stops the form's own time line, as Update below sets the frame by hand.
    explicit Easel(Ref<SubFormEx> bare) : bare_(std::move(bare)) { bare_->isPlayTimeLine_ = false; }

    bool Update() override {
        bare_->Update();
        // The form runs for 10 updates before frame 0 is set. After the last frame the ids are no
        // longer touched, and the form stays where it is.
        const int frame = bare_->loopCounterEx_ - kOpening;
        if (frame >= 0 && frame < bare_->GetLayout().frames)
            bare_->fCurrentTimeLineFrameId_ = bare_->currentTimeLineFrameId_ = frame;
        return true;
    }
    void Draw(Graphics& g) override { bare_->Draw(g); }
    // Time for the opening, the start effect, the frames of the table and 10 more. It depends on
    // kOpening just as Update does, so that a longer opening can't cut off the last frames.
    int Length() const {
        return 2 * kOpening + SubFormEx::START_SCREEN_EFFECT_FRAME + bare_->GetLayout().frames;
    }

  private:
    static constexpr int kOpening = 10;
    Ref<SubFormEx> bare_;
};

class BareTables : public support::ScreenFixture, public testing::WithParamInterface<Text> {};

TEST_P(BareTables, HaveTheirPicturesAndDrawAllFrames) {
    game.NewQuietGame();
    for (const bool lying : {false, true}) {
        // Upright comes first, in the size the game starts with; the window is turned once and
        // stays so for the second round.
        if (lying) game.Resize(kLongSide, kShortSide);
        for (const ScreenRegistry::Entry& entry : ScreenRegistry::GetInstance().Entries()) {
            if (entry.folder != GetParam()) continue;
            SCOPED_TRACE(entry.name.ToUtf8());
            const Ref<SubFormEx> bare = entry.bare();
            // Once is enough, since the ids in a table don't depend on the shape of the window.
            if (!lying) ExpectPictures(bare->GetLayout());
            const auto easel = Make<Easel>(bare);
            support::Game::Top()->Push(easel);
            game.Frames(easel->Length());
            game.CloseScreens();
            // Taken after each table, so that a fault is reported under the screen named in the
            // trace.
            EXPECT_THAT(screen.record.TakeFaults(), testing::IsEmpty());
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, BareTables, testing::ValuesIn(Folders()),
                         [](const auto& info) { return info.param.ToUtf8(); });

}  // namespace
}  // namespace game::gallery
