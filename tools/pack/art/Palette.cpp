#include "tools/pack/art/Palette.h"

#include "game/screens/base/Palette.h"

namespace pack {
namespace {

constexpr std::span kPalette = game::palette::kRamps;
static_assert(kPalette.size() == kRamps);

}  // namespace

host::Pixel Ink::ToPixel() const {
    if (!*this) return {};
    const std::uint32_t rgb = kPalette[static_cast<std::size_t>(ramp)].tones[tone];
    return {static_cast<std::uint8_t>(rgb >> 16), static_cast<std::uint8_t>(rgb >> 8),
            static_cast<std::uint8_t>(rgb), 255};
}

std::optional<Colour> FindColour(std::string_view word) {
    int shift = 0;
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
    const auto set = [this](std::string_view letters, Colour colour) {
        for (int tone = 0; tone < kTones; tone++)
            (*this)[letters[static_cast<std::size_t>(tone)]] = colour[tone];
    };
    constexpr std::string_view kOwn[] = {"012345", "oabcde", "OABCDE"};
    for (std::size_t i = 0; i < std::min(colours.size(), std::size(kOwn)); i++)
        set(kOwn[i], colours[i]);
    set("nuvwxW", {Ramp::White});
    set("mpqrst", {Ramp::Steel});
    (*this)['k'] = {Ramp::Ink, 1};
}

}  // namespace pack
