/*
 * Prepares the global state that drawing text depends on, and lets tests draw, measure what was
 * painted and build sprite sheets. Data folder, settings, clock, fonts and language are set up
 * when a test begins; the destructor puts the language and the static drawing settings back, which
 * would otherwise carry over into the next test. Around() scans the picture for painted pixels,
 * and MakeBoxes() stores images in package_, to which its sheets then point.
 */
#pragma once

#include "base/graphics/text/LanguageDrawing.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/ResourceManager.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Settings.h"
#include "tests/base/graphics/Picture.h"
#include "tests/support/PrintText.h"
#include "tests/support/TempFolder.h"
#include "tools/pack/SebWriter.h"

namespace tarvex {

/// Pictures of texts, in Japanese at first.
class TextPictureTest : public PictureTest {
  protected:
    TextPictureTest() {
        host::files::OpenDataFolder(folder_.Path().string());
        host::settings::Open();
        host::clock::UseVirtual(1'600'000'000'000);
        Language::RegisterFonts();
        SetLanguage(Language::TARVEX_JAPANESE);
    }
    ~TextPictureTest() override {
        SetLanguage(Language::TARVEX_JAPANESE);
        Graphics::SetAutoTextLayout(false);
        Graphics::SetLineSpace(0);
        Graphics::SetOutlineWidth(1);
        Graphics::SetOutlineQuality(0);
        TextLayout::ClearPictographs();
    }

    // ASSERT_TRUE returns from the function it stands in, so a constructor can't hold it but can
    // call this one. After a failure the caller still goes on.
    static void SetLanguage(const Text& language) {
        ASSERT_TRUE(Language::SetLanguagePack(language, std::nullopt, false));
        const std::vector<Text> rows[] = {{u"りんご", u"Nice red apples"}, {u"なし", u"A pear"}};
        if (language != Language::TARVEX_JAPANESE) Language::SetTextTable(rows);
    }

    template <class Paint>
    void Draw(Paint paint) {
        PictureTest::Draw(Output::Screen, paint);
    }
    /// Around all pixels that `wanted` is true of, or that aren't black.
    template <class Wanted>
    Rect Around(Wanted wanted) const {
        // The bounds start inside out, so the first hit sets all four. One pixel at (3, 4) gives
        // {3, 4, 1, 1}; without a hit, width and height come out negative.
        int left = kWidth, top = kHeight, right = 0, bottom = 0;
        for (int y = 0; y < kHeight; y++) {
            for (int x = 0; x < kWidth; x++) {
                if (!wanted(Color(At(x, y)))) continue;
                left = std::min(left, x);
                top = std::min(top, y);
                right = std::max(right, x + 1);
                bottom = std::max(bottom, y + 1);
            }
        }
        return {left, top, right - left, bottom - top};
    }
    Rect Around() const {
        return Around([](Color c) { return c != Graphics::BLACK; });
    }

    /// A sheet of coloured boxes, one a frame.
    Ref<Seb> MakeBoxes(const std::vector<std::pair<int, Rect>>& boxes) {
        std::vector<Sprite> keys;
        for (const auto& [color, box] : boxes) {
            const auto image = Image::CreateImage(box.Width, box.Height);
            image->Clear(color);
            // Both numbers are read before the pushes: a sheet of two boxes made after one of
            // three has frames 0 and 1, but textures 3 and 4.
            keys.push_back({.FrameNo = static_cast<int>(keys.size()),
                            .TexId = static_cast<int>(package_.img.size()),
                            .W = box.Width,
                            .H = box.Height,
                            .TransX = box.X,
                            .TransY = box.Y});
            package_.img.push_back(image);
        }
        const auto seb = Make<Seb>(ByteView(WriteSeb(static_cast<int>(boxes.size()), {keys})));
        // This is the address of a member of the fixture, so the sheet must not be used once the
        // test is over.
        seb->Resource = &package_;
        return seb;
    }

  private:
    support::TempFolder folder_;
    ResourceManager package_;
};

}  // namespace tarvex
