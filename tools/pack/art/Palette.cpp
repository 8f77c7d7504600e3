/*
 * Translates between the words and letters of the scripts and the colours of the palette. A word
 * gives a Colour, a ramp with a shift; a Colour and a tone give an Ink; only ToPixel looks up the
 * actual RGB. Letters ties this together for grids by giving each letter its Ink.
 */
#include "tools/pack/art/Palette.h"

namespace pack {
namespace {

struct Hue {
    std::string_view name;
    std::uint32_t rgb[kTones];
};

// The rows must stand in the order of Ramp, because a row's index is used as the ramp and back.
// The assertion below checks their number only, not their order.
constexpr Hue kPalette[] = {
    {"white", {0x4a4660, 0x9290aa, 0xc2c4d6, 0xe4e6ee, 0xf7f6f2, 0xffffff}},
    {"steel", {0x2c2f48, 0x525c7a, 0x76839f, 0x9aa8bf, 0xbfcbdb, 0xe4ecf4}},
    {"ink", {0x17142a, 0x24223c, 0x33334f, 0x464a66, 0x5e6582, 0x828ba6}},
    {"cream", {0x6a4c48, 0xb08f74, 0xd6b890, 0xeed8ae, 0xf9ebc8, 0xfffae6}},
    {"wood", {0x4a2a2c, 0x80492f, 0xa8683c, 0xcc8e50, 0xe6b26e, 0xf7d69a}},
    {"brown", {0x2a1820, 0x43272a, 0x5e3830, 0x7d4e3a, 0x9e6c4a, 0xc29264}},
    {"red", {0x4e1630, 0x8e2238, 0xc23440, 0xe8524a, 0xf9826a, 0xffb79a}},
    {"orange", {0x5e2a26, 0xa84a24, 0xd86e26, 0xf59632, 0xffbc58, 0xffe09a}},
    {"yellow", {0x664022, 0xb47c24, 0xe2aa2c, 0xfad040, 0xffe878, 0xfff8c0}},
    {"lime", {0x2a4a30, 0x47803a, 0x66a444, 0x84be50, 0xa6d662, 0xd2ec8e}},
    {"green", {0x14343a, 0x1e5a44, 0x2a7c4c, 0x3ea058, 0x6cc46a, 0xa8e48c}},
    {"teal", {0x123448, 0x16606c, 0x1a8a8a, 0x28b2a2, 0x62d6bc, 0xaaf0d8}},
    {"sky", {0x2a4470, 0x4a80b4, 0x68aad8, 0x8ecdee, 0xbce8fa, 0xecfcff}},
    {"blue", {0x1a1e4c, 0x263a82, 0x3058b4, 0x447edc, 0x6ea8f2, 0xa8d2ff}},
    {"purple", {0x2c1a48, 0x4e2e7c, 0x7044a6, 0x9666cc, 0xbc92e6, 0xe0c4f8}},
    {"pink", {0x5a2246, 0xa63e70, 0xd85e8e, 0xf588aa, 0xffb2c4, 0xffdee2}},
    {"skin", {0x6a3434, 0xc0785c, 0xeaa680, 0xfcc9a0, 0xffe0bc, 0xfff2dc}},
};
static_assert(std::size(kPalette) == kRamps);

}  // namespace

host::Pixel Ink::ToPixel() const {
    // Has to come first: the ramp of an empty ink is -1 and would index before the table.
    if (!*this) return {};
    const std::uint32_t rgb = kPalette[static_cast<std::size_t>(ramp)].rgb[tone];
    return {static_cast<std::uint8_t>(rgb >> 16), static_cast<std::uint8_t>(rgb >> 8),
            static_cast<std::uint8_t>(rgb), 255};
}

std::optional<Colour> FindColour(std::string_view word) {
    int shift = 0;
    // Takes shifts off the end one by one and adds them up, so `red+2-1` is red with a shift of 1.
    // Each is a sign and a single digit: `red-12` isn't split, and then no ramp has that name.
    for (; word.size() > 2 && word.find_last_of("+-") == word.size() - 2; word.remove_suffix(2)) {
        if (word.back() < '0' || word.back() > '5') return std::nullopt;
        shift += (word[word.size() - 2] == '-' ? -1 : 1) * (word.back() - '0');
    }
    for (int ramp = 0; ramp < kRamps; ramp++) {
        if (kPalette[static_cast<std::size_t>(ramp)].name == word)
            return Colour{static_cast<Ramp>(ramp), shift};
    }
    return std::nullopt;
}

Colour ReadColour(const Line& line, std::string_view word) {
    const std::optional<Colour> colour = FindColour(word);
    if (!colour) line.Fail("the palette has no colour \"" + std::string(word) + "\"");
    return *colour;
}

std::vector<Colour> ReadColours(const Line& line, std::string_view word) {
    std::vector<Colour> colours;
    for (const std::string& name : Split(word, '/'))
        colours.push_back(ReadColour(line, name));
    return colours;
}

Letters::Letters(std::span<const Colour> colours) {
    // The letter at position n gets tone n, moved by the colour's shift. With `red-1` the letter 3
    // gets tone 2, 1 and 2 both get tone 1, and 0 remains the outline.
    const auto set = [this](std::string_view letters, Colour colour) {
        for (int tone = 0; tone < kTones; tone++)
            (*this)[letters[static_cast<std::size_t>(tone)]] = colour[tone];
    };
    constexpr std::string_view kOwn[] = {"012345", "oabcde", "OABCDE"};
    // Colours after the third are ignored. With fewer, the letters of the others stay without ink,
    // and a grid that uses them fails when it is drawn.
    for (std::size_t i = 0; i < std::min(colours.size(), std::size(kOwn)); i++)
        set(kOwn[i], colours[i]);
    set("nuvwxW", {Ramp::White});
    set("mpqrst", {Ramp::Steel});
    (*this)['k'] = {Ramp::Ink, 1};
}

}  // namespace pack
