/*
 * Plays key presses to the application while it is set to the Steam type, and checks what differs
 * there: deleting the saves from a dialog, the keyboard's keys, and the recolouring of button
 * glyphs.
 */
#include "base/app/dialogs/DialogForm.h"
#include "base/input/SteamInputManager.h"
#include "base/io/RecordStore.h"
#include "base/resources/Image.h"
#include "tests/base/app/Phone.h"

#include <gmock/gmock.h>

namespace tarvex {
namespace {

class DesktopStore : public Phone {
  protected:
    const Temporarily<int> type_{Config::APPLI_TYPE, Config::APPLITYPE_STEAM};
};

TEST_F(DesktopStore, DeletesTheSavesAtTheTenthZeroInADialog) {
    RecordStore::Setup();
    RecordStore::WriteRecord(0, 0, Bytes{1});
    DialogForm::Start(Dialog::DIALOG_ERROR, u"", u"", nullptr);
    Frames(2);
    // Tells whether the save is still there after the presses; its one byte makes the record's
    // size more than 0.
    const auto press = [this](int times) {
        for (int i = 0; i < times; ++i)
            Play("0 key 0\n", 2);
        return RecordStore::OpenRecordStore(0).GetRecordSize(0) > 0;
    };
    {
        // The twelve presses on the other type must not even count: otherwise the nine that follow
        // would already delete the save.
        const Temporarily phone(Config::APPLI_TYPE, Config::APPLITYPE_ANDROID);
        EXPECT_TRUE(press(12));
    }
    EXPECT_TRUE(press(9));
    EXPECT_FALSE(press(1));
}

TEST_F(DesktopStore, HasKeysOfItsOwn) {
    Canvas& canvas = Canvas::GetInstance();
    const auto keysOf = [&](const std::string& key) {
        Play("0 key " + key + "\n", 1);
        // Runs after the return value is taken, so the state is read while the key is down and the
        // next frame lets it go.
        const Finally release([this] { Frames(1); });
        return canvas.GetKeyState();
    };
    EXPECT_EQ(keysOf("q"), Canvas::KEY_SOFT3);
    EXPECT_EQ(keysOf("f12"), 0);
    EXPECT_EQ(keysOf("w"), Canvas::KEY_UP);
    canvas.ChangeControllerType();
    EXPECT_EQ(keysOf("w"), 0) << "it moves the cursor";
    EXPECT_EQ(keysOf("space"), Canvas::KEY_SELECT);
    // Back to the first type, as the canvas outlives this test.
    canvas.ChangeControllerType();
}

TEST_F(DesktopStore, TurnsOnlyWhiteGlyphsBlack) {
    const auto visible = [](std::vector<unsigned> argb) {
        const Ref<Image> glyph = Image::CreateImage(2, 1, Image::Format::ARGB32);
        glyph->SetARGBPixels(0, 0, 2, 1, std::vector<int>(argb.begin(), argb.end()));
        SteamInputManager::Button::CreateVisibility(*glyph);
        const std::vector<int> pixels = glyph->GetARGBPixels(0, 0, 2, 1);
        return std::vector<unsigned>(pixels.begin(), pixels.end());
    };
    // The colour is inverted and the alpha kept: 0x80FFFFF0 becomes 0x8000000F. The fully
    // transparent pixel neither prevents this nor changes. In the next case one red pixel is
    // enough to leave the whole glyph alone, its white pixel included.
    EXPECT_THAT(visible({0x80FFFFF0, 0}), testing::ElementsAre(0x8000000F, 0));
    EXPECT_THAT(visible({0xFFFFFFFF, 0xFFFF0000}), testing::ElementsAre(0xFFFFFFFF, 0xFFFF0000));
}

}  // namespace
}  // namespace tarvex
