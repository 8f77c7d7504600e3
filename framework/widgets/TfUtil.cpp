/*
 * Collects helpers for chance, for sharing out a row, for moving through paged tables by keys, for
 * map positions and for numbers and their texts. The random functions share one generator and a
 * stack of seeds, so PushRandomSeed and PopRandomSeed belong in pairs around a sequence that must
 * be repeatable. ControlTable reads the keys from Canvas and changes the caller's page and
 * selection in place.
 */
#include "framework/widgets/TfUtil.h"

#include "base/input/Canvas.h"
#include "base/port/JRandom.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/StringUtil.h"
#include "base/types/Dir.h"
#include "framework/data/Padded.h"

#include <cstdlib>

namespace tarvex::framework {
namespace {

JRandom& Generator() {
    static JRandom random;
    return random;
}
std::vector<std::int64_t> seeds;  // with which the sequences go on that others interrupt

// Draws a number below the sum of the weights and subtracts weights until it falls under zero.
// With 2, 0 and 3 the total is 5: 0 and 1 choose index 0, 2 to 4 choose index 2, and a weight of 0
// is never chosen. The weights are asked for twice, so they must not change in between. Gives -1
// when the total isn't positive.
template <class GetWeight>
int Choose(std::size_t count, GetWeight weight) {
    std::int64_t total = 0;
    for (std::size_t i = 0; i < count; i++)
        total += weight(i);
    if (total <= 0) return -1;
    std::int64_t rest = TfUtil::Random(total);
    for (std::size_t i = 0; i < count; i++) {
        rest -= weight(i);
        if (rest < 0) return static_cast<int>(i);
    }
    return -1;
}

// Negating as unsigned also works for the lowest 64-bit value, whose magnitude a signed one can't
// hold.
constexpr std::uint64_t Magnitude(std::int64_t value) noexcept {
    return value < 0 ? 0 - static_cast<std::uint64_t>(value) : static_cast<std::uint64_t>(value);
}

constexpr int CountDigits(std::uint64_t value) noexcept {
    int digits = 1;
    for (; value >= 10; value /= 10)
        digits++;
    return digits;
}

// Level 1 is the base, and later levels add a linear and a quadratic part: base 10, add 2 and mul
// 0.5 give 10 + 6 + 4.5 + 0.1 = 20.6 at level 4. The 0.1 lifts results that float rounding leaves
// just below a whole number.
template <class T>
float LevelValue(float baseValue, float add, float mul, T level) noexcept {
    const T l = level - 1;
    return (static_cast<float>(l) * add + baseValue) + static_cast<float>(l * l) * mul + 0.1f;
}

template <class Part>
auto SplitBy(const Text& src, std::u16string_view separator, Part parse) {
    std::vector<decltype(parse(src))> parts;
    if (!src) throw port::ArgumentException(u"null text");
    for (const Text& part : StringUtil::Split(src, separator))
        parts.push_back(parse(part));
    return parts;
}

}  // namespace

// --- Chance ---------------------------------------------------------------------------------------------

int TfUtil::Random(int n) {
    // The sign is dropped after the remainder, not before, because the lowest int has no positive
    // counterpart. For a positive n the result is 0 to n - 1.
    return std::abs(port::Remainder(Generator().NextInt(), n));
}

std::int64_t TfUtil::Random(std::int64_t n) {
    return std::abs(port::Remainder(Generator().NextLong(), n));
}

void TfUtil::SetRandomSeed(std::int64_t seed) {
    Generator().SetSeed(seed);
}

void TfUtil::PushRandomSeed(std::int64_t seed) {
    // Has to be drawn before the new seed is set. The interrupted sequence later goes on from this
    // draw, not from the generator's exact state, but the same calls still give the same numbers.
    seeds.push_back(Generator().NextLong());
    SetRandomSeed(seed);
}

void TfUtil::PopRandomSeed() {
    if (seeds.empty()) return;
    SetRandomSeed(seeds.back());
    seeds.pop_back();
}

int TfUtil::RandomChoice(std::span<const int> ratio) {
    return Choose(ratio.size(), [&](std::size_t i) { return ratio[i]; });
}

int TfUtil::RandomChoice(std::span<const std::vector<int>> rows, int column) {
    return Choose(rows.size(), [&](std::size_t i) { return port::At(rows[i], column); });
}

// --- Layout ---------------------------------------------------------------------------------------------

TfUtil::DivisionArea TfUtil::GetDivisionArea(int left, int right, int padding, int index, int max, bool fix,
                                             std::initializer_list<int> widths) {
    // Widths are percentages of an even share; cells with -1 or without an entry split the rest.
    // From 0 to 320 with padding 10 and 3 cells the share is 100, so widths {50} give 50, 125 and
    // 125, and index 1 covers 60 to 185.
    if (index < 0 || index >= max) throw port::IndexOutOfRangeException(Concat(index, u" of ", max));
    const int free = right - left - padding * (max - 1), share = free / max;
    // -1 for those that get what is left
    const auto given = [&](int i) {
        const int percent = i < static_cast<int>(widths.size()) ? widths.begin()[i] : -1;
        return percent == -1 ? -1 : share * percent / 100;
    };
    int fixed = 0, automatic = 0;
    for (int i = 0; i < max; i++) {
        const int width = given(i);
        if (width == -1) {
            automatic++;
        } else {
            fixed += width;
        }
    }
    const int rest = automatic > 0 ? (free - fixed) / automatic : 0;
    const auto widthOf = [&](int i) {
        const int width = given(i);
        return width == -1 ? rest : width;
    };
    DivisionArea area{left, 0};
    for (int i = 0; i < index; i++)
        area.Left += padding + widthOf(i);
    // Integer division can leave some pixels over; fix gives them to the last cell by ending it at
    // right.
    area.Right = fix && index == max - 1 ? right : area.Left + widthOf(index);
    return area;
}

// The table holds the number of entries of each page, and max is the number of columns. Going
// sideways past the edge wraps within the row when there is one page and turns the page otherwise.
void TfUtil::ControlTable(int& page, int& select, std::span<const int> table, int max) {
    const int count = port::At(table, page), last = count - 1, pages = static_cast<int>(table.size());
    if (count < 1) return;
    const int row = port::Divide(select, max), column = port::Remainder(select, max);
    const int before = page;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.CheckKeyRepeat(Canvas::KEY_RIGHT)) {
        if (select != last && column != max - 1) {
            select++;
        } else if (pages == 1) {
            select = row * max;
        } else {
            page = (page + 1) % pages;
            select = 0;
        }
    } else if (canvas.CheckKeyRepeat(Canvas::KEY_LEFT)) {
        if (column != 0) {
            select--;
        } else if (pages == 1) {
            // The last row may be short: with 8 entries in rows of 3, left from 6 goes to 7, as
            // there is no 8.
            select = std::min(row * max + max - 1, last);
        } else {
            page = (page - 1 + pages) % pages;
            // Lands at the end of the new page's first row. An empty page gives -1, which the last
            // line raises to 0.
            select = std::min(max, port::At(table, page)) - 1;
        }
    }
    // After a turn, count and last still belong to the old page, so up and down are left for a
    // later call.
    if (page == before) {
        const int place = select % max;
        if (canvas.CheckKeyRepeat(Canvas::KEY_DOWN)) {
            select = select + max < count ? select + max : std::min(place, last);
        } else if (canvas.CheckKeyRepeat(Canvas::KEY_UP)) {
            // The same column in the last row, or one row higher where that row is too short. With
            // 8 entries in rows of 3, up from 1 goes to 7, but from 2 to 5.
            const int lowest = place + last - last % max;
            select = select >= max ? select - max : lowest < count ? lowest : std::min(lowest - max, last);
        }
    }
    select = std::max(select, 0);
}

void TfUtil::ControlTable(int& select, int table, int max) {
    int page = 0;
    ControlTable(page, select, std::span(&table, 1), max);
}

// --- Between the map's oblique view and the plan from above ---------------------------------------------

PointF TfUtil::GetCrossPointIsometric(float x1, float y1, float x2, float y2, int side) noexcept {
    // In the plan the two points span a rectangle along the axes, and side chooses which of its
    // other two corners is returned.
    const PointF p = GetTopView(x1, y1), q = GetTopView(x2, y2);
    return side == 1 ? GetIsometricView(q.X, p.Y) : GetIsometricView(p.X, q.Y);
}

Location TfUtil::GetRotateLocation(int rot, const Location& loc, int width, int height) noexcept {
    // Width and height are those before the turn. On a map of 4 by 3, location (3, 0) turned by 1
    // becomes (2, 3).
    switch ((rot + Dir::END) % Dir::END) {
        case 1:
            return {height - 1 - loc.Yi, loc.Xi};
        case 2:
            return {width - 1 - loc.Xi, height - 1 - loc.Yi};
        case 3:
            return {loc.Yi, width - 1 - loc.Xi};
        default:
            return loc;
    }
}

// --- Numbers --------------------------------------------------------------------------------------------

int TfUtil::GetNumFigures(std::int64_t value) noexcept {
    return CountDigits(Magnitude(value));
}

std::int64_t TfUtil::GetRoundValue(std::int64_t value) noexcept {
    const int digits = GetNumFigures(value);
    std::int64_t unit = 1;
    // Up to 2 digits stay as they are, 3 to 5 digits keep the leading 2 and longer values keep 3,
    // cut towards zero: 98765 becomes 98000 and 1234567 becomes 1230000.
    for (int i = digits < 3 ? digits : digits < 6 ? 2 : 3; i < digits; i++)
        unit *= 10;
    return value / unit * unit;
}

int TfUtil::GetLevelValue(float baseValue, float add, float mul, int level) noexcept {
    // The cap comes before the conversion, as a float beyond the range of int couldn't be
    // converted properly.
    return ToInt(std::min(LevelValue(baseValue, add, mul, level), 1e9f));
}

std::int64_t TfUtil::GetLevelValue(float baseValue, float add, float mul, std::int64_t level) noexcept {
    return ToLong(LevelValue(baseValue, add, mul, level));
}

std::int64_t TfUtil::GetRiseValue(std::int64_t init, std::int64_t add, std::int64_t mul, int count,
                                  bool round) noexcept {
    // With init 100, add 10, mul 2 and count 3 this is 100 + 3 * (10 + 6) = 148, or 140 when
    // rounded.
    const std::int64_t value = init + count * (add + count * mul);
    return round ? GetRoundValue(value) : value;
}

int TfUtil::Sum(std::span<const int> ary) noexcept {
    int sum = 0;
    for (const int value : ary)
        sum += value;
    return sum;
}

Text TfUtil::Comma(std::int64_t value) {
    if (Magnitude(value) < 1000) return ToText(value);
    std::u16string digits;
    std::uint64_t rest = Magnitude(value);
    // Works from the last digit forward, so that commas count from the right, and turns the text
    // round at the end: -1234567 is collected as 765,432,1- and becomes -1,234,567.
    for (int place = 0; place == 0 || rest > 0; place++, rest /= 10) {
        if (place > 0 && place % 3 == 0) digits += u',';
        digits += static_cast<char16_t>(u'0' + rest % 10);
    }
    if (value < 0) digits += u'-';
    std::ranges::reverse(digits);
    return Text(digits);
}

// --- Texts of numbers -----------------------------------------------------------------------------------

Text TfUtil::Base64EncodePadding(ByteView bytes) {
    return Padded::Encode(Bytes(bytes.begin(), bytes.end()));
}

std::vector<int> TfUtil::GetIntArray(const Text& src) {
    return SplitBy(src, u",", [](const Text& part) { return port::Parse<int>(part); });
}

std::vector<std::vector<int>> TfUtil::GetInt2Array(const Text& src) {
    // Each depth has its own separator and leaves the parts to the function one depth below, so
    // 1,2&3 gives {1, 2} and {3}.
    return SplitBy(src, u"&", GetIntArray);
}

std::vector<std::vector<std::vector<int>>> TfUtil::GetInt3Array(const Text& src) {
    return SplitBy(src, u"@", GetInt2Array);
}

std::vector<std::vector<std::vector<std::vector<int>>>> TfUtil::GetInt4Array(const Text& src) {
    return SplitBy(src, u"#", GetInt3Array);
}

std::vector<std::vector<std::vector<std::vector<std::vector<int>>>>> TfUtil::GetInt5Array(const Text& src) {
    return SplitBy(src, u"$", GetInt4Array);
}

}  // namespace tarvex::framework
