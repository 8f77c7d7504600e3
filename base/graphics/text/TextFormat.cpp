/*
 * Reads short formats that give a text another size and place, and applies them to a font and its
 * coordinates. Create keeps the parsed formats, and TextPlacement uses one for as long as it
 * lives: it changes the caller's font, moves the position and puts the font back in its
 * destructor. The font must therefore outlive the placement.
 */
#include "base/graphics/text/TextFormat.h"

#include "base/graphics/Graphics.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/text/Language.h"

#include <unordered_map>

namespace tarvex {

TextFormat::TextFormat(const Text& format) {
    const std::vector<Text> parts = StringUtil::Split(format, u",");
    // Parts missing at the end count as empty, so "16" sets the size alone.
    const auto part = [&](std::size_t i) { return i < parts.size() ? parts[i] : Text(u""); };
    if (!part(0).IsEmpty()) font_ = Parse<int>(part(0));
    x_ = ReadPlace(part(1));
    y_ = ReadPlace(part(2));
    if (!part(3).IsEmpty()) anchor_ = Parse<int>(part(3));
}

const TextFormat* TextFormat::Create(const Text& format) {
    static auto& formats = *new std::unordered_map<Text, TextFormat>;
    const auto found = formats.find(format);
    // Parsed before it is inserted, so a format that throws leaves no entry. The map never moves
    // its elements, which keeps the returned pointers valid.
    return found != formats.end() ? &found->second
                                  : &formats.emplace(format, TextFormat(format)).first->second;
}

std::optional<TextFormat::Place> TextFormat::ReadPlace(const Text& part) {
    if (part.IsEmpty()) return {};
    const bool relative = std::u16string_view(u"+-*/").find(part[0]) != std::u16string_view::npos;
    const auto number = Parse<float>(relative ? part.Substring(1) : part);
    // "*1.5" becomes '*' and 15. As a leading minus is an operation, "-5" moves by 5 and can't
    // mean the place -5.
    return Place{relative ? part[0] : char16_t(0), ToInt(number * 10)};
}

float TextFormat::Place::Apply(float given) const {
    const float number = static_cast<float>(value) / 10;
    switch (operation) {
        case u'+':
            return given + number;
        case u'-':
            return given - number;
        case u'*':
            return given * number;
        case u'/':
            return number == 0 ? given : given / number;
        default:
            return number;
    }
}

int TextFormat::GetAnchor(int anchor) const noexcept {
    if (anchor_ == -1) return anchor;
    constexpr int kHorizontal = 7, kVertical = 0x70;
    for (const int axis : {kHorizontal, kVertical}) {
        // Clears only an axis that the format names: 2 applied to 0x11 gives 0x12, with the
        // vertical part kept.
        if ((anchor_ & axis) != 0) anchor &= ~axis;
    }
    return anchor | anchor_;
}

TextPlacement::TextPlacement(Font& font, const TextFormat* lf) : font_(font), saved_(font) {
    if (lf && lf->GetFont() != -1) {
        if (!Language::Japanese()) font.SetSize(lf->GetFont());
        // A format with a size rules out the smaller size of translated texts, even in Japanese,
        // where the size itself is not applied.
        return;
    }
    if (!font.IsNeedLocalizeScale()) return;
    font.SetSize(font.GetLocalizeScale());
    lowered_ = static_cast<float>(saved_.GetHeight() - font.GetHeight()) * 0.5f;
    Font::LockLocalizeSetting();
    locked_ = true;
}

TextPlacement::TextPlacement(Font& font, const TextFormat* lf, float& x, float& y, int& anchor)
    : TextPlacement(font, lf) {
    if (lf && !Language::Japanese()) {
        x = lf->GetX(x);
        y = lf->GetY(y);
        anchor = lf->GetAnchor(anchor);
    }
    // Comes last, since the format may have changed the anchor that decides here.
    if ((anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)) == 0) y += lowered_;
}

TextPlacement::~TextPlacement() {
    font_ = saved_;
    if (locked_) Font::UnlockLocalizeSetting();
}

}  // namespace tarvex
