/*
 * Runs a small program that draws one screen of samples and rings a bell when touched. OnCreate
 * builds the shop picture, the off-screen target and the bell that the other methods use, and
 * OnQuit destroys the two textures. OnUpdate turns new touches into sound and a count.
 * OnRenderTargets paints a moving scene into the target, which Figures later shows both directly
 * and through a smaller copy. OnGui lays out the sections by their distance from the top, while
 * the host's y runs upwards, so positions are converted with Up.
 */
#include "game/TestCard.h"

#include <array>
#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "host/Assets.h"
#include "host/Display.h"
#include "host/Files.h"
#include "host/Fonts.h"
#include "host/Gpu.h"
#include "host/Input.h"
#include "host/Program.h"
#include "host/Sound.h"

namespace {

using namespace host;
using gpu::Blend;
using gpu::Color;
using gpu::State;
using gpu::Stencil;

constexpr Color kPaper{0.97f, 0.94f, 0.86f, 1}, kInk{0.25f, 0.18f, 0.15f, 1}, kSign{0.85f, 0.3f, 0.25f, 1};

// A little shop, top row first.
constexpr std::array<const char*, 16> kShop = {
    "................", "..rrrrrrrrrrrr..", ".rrwwrrwwrrwwrr.", ".rrwwrrwwrrwwrr.",
    "rrwwrrwwrrwwrrww", "rrwwrrwwrrwwrrww", ".bbbbbbbbbbbbbb.", ".byyyyyybyyyyyb.",
    ".byggyyybyyyyyb.", ".byggyyybyyyyyb.", ".byyyyyybyyykyb.", ".byyyyyybyyyyyb.",
    ".bbbbbbbbyyyyyb.", ".bbbbbbbbyyyyyb.", ".bbbbbbbbyyyyyb.", "kkkkkkkkkkkkkkkk",
};

// Turns the letters of kShop into pixels, one letter each. A dot matches no case, so its pixel
// keeps the value the vector gave it.
Bitmap MakeShop() {
    Bitmap shop{16, 16, std::vector<Pixel>(16 * 16)};
    for (int y = 0; y < 16; y++) {
        for (int x = 0; x < 16; x++) {
            // The drawing starts with its top row but the bitmap's y runs upwards, so row 0 goes
            // to y = 15 and the ground row to y = 0.
            Pixel& pixel = shop.At(x, 15 - y);
            switch (kShop[y][x]) {
                case 'r':
                    pixel = {216, 76, 64, 255};
                    break;
                case 'w':
                    pixel = {255, 250, 240, 255};
                    break;
                case 'b':
                    pixel = {150, 104, 72, 255};
                    break;
                case 'y':
                    pixel = {255, 222, 140, 255};
                    break;
                case 'g':
                    pixel = {96, 168, 88, 255};
                    break;
                case 'k':
                    pixel = {64, 46, 40, 255};
                    break;
            }
        }
    }
    return shop;
}

// A bell of a third of a second, as a WAV file.
std::vector<std::uint8_t> MakeBell() {
    // 22050 / 3 gives 7350 samples, which at two bytes each make 14700 bytes of sound.
    constexpr int kRate = 22050, kSamples = kRate / 3;
    std::vector<std::uint8_t> file;
    const auto number = [&](std::uint32_t value, int bytes) {
        // Writes the lowest byte first, as WAV demands: 22050 is 0x5622 and becomes 22 56.
        for (int i = 0; i < bytes; i++)
            file.push_back(static_cast<std::uint8_t>(value >> 8 * i));
    };
    const auto name = [&](std::string_view text) { file.insert(file.end(), text.begin(), text.end()); };
    // The first size counts what follows it: 36 more bytes of header and the sound, here 14736. It
    // must change along with the header or the sample count.
    name("RIFF"), number(36 + kSamples * 2, 4), name("WAVEfmt "), number(16, 4);
    // In order: plain PCM, one channel, samples per second, bytes per second, bytes per sample and
    // bits per sample. The 2s and the 16 belong together, so another sample width changes them
    // all.
    number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
    name("data"), number(kSamples * 2, 4);
    for (int i = 0; i < kSamples; i++) {
        const double seconds = static_cast<double>(i) / kRate;
        // Two tones, the higher at half strength, so the sum stays within 1.5 either way. Times
        // 12000 that is at most 18000, which fits a signed 16-bit sample.
        const double wave = std::sin(seconds * 1760 * 6.2832) + 0.5 * std::sin(seconds * 2637 * 6.2832);
        // The fading factor falls from 1 to about exp(-4), or 0.018, at the end, so the sound
        // stops without a loud click. Going through int first keeps negative samples right: -1
        // becomes 0xFFFF.
        number(static_cast<std::uint16_t>(static_cast<int>(wave * 12000 * std::exp(-seconds * 12))), 2);
    }
    return file;
}

class Card : public program::Application {
  public:
    void OnCreate() override {
        display::SetTitle("Test card");
        shop_ = gpu::CreateTexture(MakeShop(), gpu::Filter::Point);
        target_ = gpu::CreateTarget(128, 96);
        // If the assets hold no bell, one is written to the temporary folder and that folder is
        // opened as a source of assets. Both have to happen before the Load below asks for it by
        // name.
        if (!assets::Exists("bell")) {
            files::Write(files::TempFolder() + "/card/bell.wav", MakeBell());
            assets::Open(files::TempFolder() + "/card");
        }
        bell_.SetClip(sound::Load("bell"));
    }

    void OnUpdate() override {
        for (const input::Touch& touch : input::Touches()) {
            // A finger that stays down or moves is in another phase, so one press rings once.
            if (touch.phase != input::Phase::Began) continue;
            // Going back to the start lets a quick second press ring from the beginning.
            bell_.SetPosition(0);
            bell_.Play();
            rings_++;
        }
    }

    void OnRenderTargets() override {
        gpu::SetTarget(target_);
        gpu::Clear({.depth = true, .color = true, .stencil = true}, {0.45f, 0.7f, 0.9f, 1});
        const float seconds = program::TimeSinceStart();
        gpu::DrawRect({}, {0, 0, 128, 30}, {0.5f, 0.75f, 0.4f, 1});
        // The sine moves the left edge between 10 and 70, so the shop, 48 wide, stays within the
        // 128 units of the target.
        gpu::DrawRect({.texture = shop_}, {40 + 30 * std::sin(seconds * 2), 18, 48, 48});
        // No Up here: the target is 96 high and its y runs upwards, so 92 puts the top of the text
        // 4 below the upper edge.
        fonts::Draw({.size = 14, .bold = true}, u"別の画面", 6, 92);
    }

    void OnGui(Gui event) override {
        if (event != Gui::Repaint) return;
        // Must be set before the first Fill, since Up measures from it. It is read anew at each
        // repaint and so follows a change of the display's height.
        height_ = static_cast<float>(display::Height());
        const float width = static_cast<float>(display::Width());
        Fill({}, 0, 0, width, height_, kPaper);
        Fill({}, 0, 0, width, 44, kSign);
        fonts::Draw({.size = 26, .bold = true}, u"テストカード  Test card", 16, Up(8));

        Texts(56);
        Pictures(274);
        Blends(436);
        Figures(598);
        Bell(806);
    }

    void OnQuit() override {
        gpu::Destroy(shop_);
        gpu::Destroy(target_);
    }

  private:
    // The card is laid out from the top.
    float Up(float y) const { return height_ - y; }

    // Takes the upper left corner measured from the top. DrawRect takes the lower edge measured
    // from the bottom, hence y + height: on a display 600 high, a box at 44 with height 20 is
    // drawn at 536.
    void Fill(const State& state, float x, float y, float width, float height,
              const Color& color = {}) const {
        gpu::DrawRect(state, {x, Up(y + height), width, height}, color);
    }

    void Label(std::u16string_view text, float x, float y) const {
        fonts::Draw({.size = 13, .color = kInk}, text, x, Up(y));
    }

    void Texts(float y) const {
        for (const int size : {12, 16, 24, 40}) {
            const fonts::Style style{.size = size, .color = kInk};
            // The bigger the type, the shorter the sample: sizes 12 and 16 take the long text, 24
            // the middle one and 40 the short one.
            const std::u16string_view text = size < 20 ? u"いらっしゃいませ。店を育てよう！ Welcome, 1,234円"
                                             : size < 30 ? u"店を育てよう！ Welcome, 1,234円"
                                                         : u"いらっしゃい Shop";
            fonts::Draw(style, text, 16, Up(y));
            // The rule is as long as Width says the text is, so a wrong measure shows as a rule
            // that ends before or after the last letter.
            Fill({}, 16, y + fonts::LineHeight(style) + 1, fonts::Width(style, text), 1,
                 {0.85f, 0.3f, 0.25f, 0.5f});
            y += fonts::LineHeight(style) + 8;
        }
        fonts::Draw({.size = 24, .italic = true, .color = kInk}, u"斜体 Italic", 16, Up(y));
        fonts::Draw({.size = 24, .bold = true, .color = kInk}, u"太字 Bold", 186, Up(y));
        // The outlined text goes first and the plain one on top of it at the same place, so the
        // letters keep their own colour inside the outline.
        fonts::Draw({.size = 24, .color = kSign, .outline = 3}, u"縁取り Outline", 344, Up(y));
        fonts::Draw({.size = 24}, u"縁取り Outline", 344, Up(y));
    }

    void Pictures(float y) const {
        const struct {
            const char16_t* name;
            State state;
            Color color;
            bool flipped;
        } kinds[] = {
            {u"拡大", {}, {}, false},
            {u"反転", {}, {}, true},
            {u"色", {.tint = {0.2f, 0.4f, 1, 0.6f}}, {}, false},
            {u"灰色", {.gray = true}, {}, false},
            {u"半透明", {}, {1, 1, 1, 0.4f}, false},
        };
        float x = 16;
        for (const auto& kind : kinds) {
            // A copy, because the table is const and its states carry no texture.
            State state = kind.state;
            state.texture = shop_;
            if (kind.flipped) {
                // Starting at the right edge with a negative width covers the same 96 units, but
                // with left and right exchanged.
                Fill(state, x + 96, y, -96, 96, kind.color);
            } else {
                Fill(state, x, y, 96, 96, kind.color);
            }
            Label(kind.name, x, y + 100);
            // 96 for the picture and 6 for the gap. The fifth picture starts at 424 and ends at
            // 520.
            x += 102;
        }
    }

    void Blends(float y) const {
        const struct {
            const char16_t* name;
            Blend blend;
        } kinds[] = {{u"そのまま", Blend::Off},
                     {u"重ねる", Blend::Normal},
                     {u"足す", Blend::Add},
                     {u"引く", Blend::Subtract},
                     {u"暗くする", Blend::ScaleTarget}};
        float x = 16;
        for (const auto& kind : kinds) {
            const Color stripes[] = {{0.8f, 0.2f, 0.2f, 1}, {0.2f, 0.6f, 0.3f, 1}, {0.2f, 0.3f, 0.8f, 1}, {}};
            // Four stripes of 24 make a ground 96 high. The box drawn over it runs from 8 to 88
            // and so touches all four, which shows the blend on different colours.
            for (int i = 0; i < 4; i++)
                Fill({}, x, y + 24 * static_cast<float>(i), 92, 24, stripes[i]);
            Fill({.blend = kind.blend}, x + 16, y + 8, 60, 80, {1, 0.7f, 0.2f, 0.5f});
            Label(kind.name, x, y + 100);
            x += 102;
        }
    }

    void Figures(float y) const {
        // A ring that shows stripes, and nothing beside it.
        const auto disc = [&](Stencil stencil, float radius) {
            std::vector<gpu::Vertex> corners;
            std::vector<std::uint32_t> indices;
            for (std::uint32_t i = 0; i < 48; i++) {
                const float turn = static_cast<float>(i) * 6.2832f / 48;
                corners.push_back(
                    {90 + radius * std::cos(turn), Up(y + 70) + radius * std::sin(turn), 0, 0, 0, {}});
                // Makes a fan of triangles around corner 0, starting once three corners exist. The
                // 48 corners give 46 triangles.
                if (i > 1) indices.insert(indices.end(), {0, i - 1, i});
            }
            gpu::Draw({.stencil = stencil}, gpu::Primitive::Triangles, corners, indices);
        };
        // The order makes the ring: the large disc marks the area, then the small one takes out
        // its middle. The other way round the hole would be filled again.
        disc(Stencil::Add, 66);
        disc(Stencil::Cut, 30);
        for (int i = 0; i < 15; i++) {
            // The stripes reach from 16 to 176, wider than the disc's 24 to 156, so the ends
            // missing on the screen prove that the stencil cuts.
            Fill({.stencil = Stencil::Inside}, 16, y + static_cast<float>(i) * 10, 160, 5, kSign);
        }
        // Without this the ring would stay marked for whatever uses the stencil next.
        gpu::Clear({.stencil = true});
        Label(u"切り抜き", 62, y + 142);

        Fill({.texture = target_}, 190, y + 4, 176, 132);
        Label(u"別の画面を写す", 190, y + 142);

        // A quarter of the target's 128 by 96 each way. The copy takes four taps placed diagonally
        // around each point, and enlarging it again gives the soft look.
        const gpu::TextureId small = gpu::BorrowTarget(32, 24);
        const gpu::Tap taps[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        gpu::Blit(target_, small, taps);
        Fill({.texture = small}, 380, y + 4, 144, 132);
        // Given back only after the Fill that shows it, since a borrowed target may be handed out
        // again.
        gpu::ReturnTarget(small);
        Label(u"ぼかす", 380, y + 142);
    }

    void Bell(float y) const {
        Fill({}, 16, y, 508, 60, {0.35f, 0.55f, 0.4f, 1});
        const std::u16string_view text = u"画面を押すとベルが鳴ります";
        const fonts::Style style{.size = 22};
        // 270 is the middle of the panel: 16 + 508 / 2. Half the text's width to its left centres
        // the text.
        fonts::Draw(style, text, 270 - fonts::Width(style, text) / 2, Up(y + 18));
        // One square for each ring, 42 to a row, which takes 504 of the panel's 508 units. The
        // 43rd lands on the first again, so the row then looks full and no longer changes.
        for (int i = 0; i < rings_; i++)
            Fill({}, 16 + 12 * static_cast<float>(i % 42), y + 68, 8, 8, kSign);
        for (const input::Touch& touch : input::Touches()) {
            // Touches already come in the host's upward coordinates, so this calls DrawRect
            // directly; Fill would turn them upside down.
            gpu::DrawRect({.blend = Blend::Add}, {touch.x - 20, touch.y - 20, 40, 40}, {1, 1, 0, 0.5f});
        }
    }

    gpu::TextureId shop_{}, target_{};
    sound::Source bell_;
    int rings_ = 0;
    float height_ = 0;
};

}  // namespace

int game::RunTestCard(int argc, char** argv) {
    return program::Run(argc, argv, [] { return std::make_unique<Card>(); });
}
