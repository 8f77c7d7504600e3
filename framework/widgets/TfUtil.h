#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/port/UiThread.h"
#include "base/types/Color.h"
#include "base/types/Location.h"
#include "base/types/Point.h"

#include <algorithm>
#include <array>
#include <compare>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace tarvex::framework {

/// What the framework and the game keep needing. The game derives its own class. UI thread.
class TfUtil {
  public:
    // --- Chance: one sequence for all -------------------------------------------------------------------

    /// 0 to |n| - 1. Throws DivideByZeroException for 0.
    static int Random(int n);
    /// At most 2147483646.
    static std::int64_t Random(std::int64_t n);
    static void SetRandomSeed(std::int64_t seed);
    /// What is drawn until the pop depends on the seed alone.
    static void PushRandomSeed(std::int64_t seed);
    static void PopRandomSeed();

    /// An index, as likely as its weight; -1 when there is no weight.
    static int RandomChoice(std::span<const int> ratio);
    /// The weights are those of a column.
    static int RandomChoice(std::span<const std::vector<int>> rows, int column);

    // --- Comparing; NaN lies below all numbers ----------------------------------------------------------

    /// The minimum wins when it is greater.
    template <class T>
    static constexpr T Clamp(const T& val, const std::type_identity_t<T>& min,
                             const std::type_identity_t<T>& max) {
        return ClampMin(ClampMax(val, max), min);
    }
    template <class T>
    static constexpr T ClampMin(const T& val, const std::type_identity_t<T>& min) {
        return IsLess(val, min) ? min : val;
    }
    template <class T>
    static constexpr T ClampMax(const T& val, const std::type_identity_t<T>& max) {
        return IsLess(max, val) ? max : val;
    }
    template <class T>
    static constexpr T Max(const T& a, const std::type_identity_t<T>& b) {
        return ClampMin(a, b);
    }
    template <class T>
    static constexpr T Min(const T& a, const std::type_identity_t<T>& b) {
        return ClampMax(a, b);
    }

    // --- Layout -----------------------------------------------------------------------------------------

    struct DivisionArea {
        int Left = 0, Right = 0;

        constexpr int Center() const noexcept { return Left + (Right - Left) / 2; }
        constexpr int Width() const noexcept { return Right - Left; }
        /// 0 is the left end, 1 the right one, all others are the centre.
        constexpr int operator[](int index) const noexcept {
            return index == 0 ? Left : index == 1 ? Right : Center();
        }
    };
    /// One of `max` parts of a stretch. `widths` are percentages of an equal share, -1 for what is left. With
    /// `fix` the last part reaches the end whatever was rounded.
    static DivisionArea GetDivisionArea(int left, int right, int padding, int index, int max,
                                        bool fix = false, std::initializer_list<int> widths = {});

    /// Moves a selection by the arrow keys, `max` items a row; `table` has the number of items of each page.
    static void ControlTable(int& page, int& select, std::span<const int> table, int max);
    static void ControlTable(int& select, int table, int max);

    // --- Between the map's oblique view and the plan from above -----------------------------------------

    template <class T>
    static constexpr Vec3<T> GetTopView(T isoX, T isoY) noexcept {
        return {isoX + 2 * isoY, isoY - isoX / 2};
    }
    template <class T>
    static constexpr Vec3<T> GetIsometricView(T topX, T topY) noexcept {
        return {topX / 2 - topY, (topY + topX / 2) / 2};
    }
    /// The other corners of the rectangle that two points span on the plan.
    static PointF GetCrossPointIsometric(float x1, float y1, float x2, float y2, int side) noexcept;
    static std::array<PointF, 2> GetCrossPointIsometric(float x1, float y1, float x2, float y2) noexcept {
        return {GetCrossPointIsometric(x1, y1, x2, y2, 1), GetCrossPointIsometric(x1, y1, x2, y2, 0)};
    }
    /// A cell of a grid after so many quarter turns.
    static Location GetRotateLocation(int rot, const Location& loc, int width, int height) noexcept;

    // --- Numbers ----------------------------------------------------------------------------------------

    static constexpr std::int64_t IntsToLong(int hi, int lo) noexcept {
        return static_cast<std::int64_t>(hi) << 32 | static_cast<std::uint32_t>(lo);
    }
    /// Cut to the two leading digits, from six digits on to three.
    static std::int64_t GetRoundValue(std::int64_t value) noexcept;
    static int GetNumFigures(std::int64_t value) noexcept;
    /// baseValue at level 1; at most 1000000000.
    static int GetLevelValue(float baseValue, float add, float mul, int level) noexcept;
    static std::int64_t GetLevelValue(float baseValue, float add, float mul, std::int64_t level) noexcept;
    static std::int64_t GetRiseValue(std::int64_t init, std::int64_t add, std::int64_t mul, int count,
                                     bool round = false) noexcept;
    static int Sum(std::span<const int> ary) noexcept;
    /// "-1,234"
    static Text Comma(std::int64_t value);

    // --- Texts of numbers -------------------------------------------------------------------------------

    /// Always ends in "==": zeros are appended until it does.
    static Text Base64EncodePadding(ByteView bytes);
    /// "1,2&3,4" are two rows; "@", "#" and "$" are the next levels. Throws FormatException.
    static std::vector<int> GetIntArray(const Text& src);
    static std::vector<std::vector<int>> GetInt2Array(const Text& src);
    static std::vector<std::vector<std::vector<int>>> GetInt3Array(const Text& src);
    static std::vector<std::vector<std::vector<std::vector<int>>>> GetInt4Array(const Text& src);
    static std::vector<std::vector<std::vector<std::vector<std::vector<int>>>>> GetInt5Array(const Text& src);

  private:
    template <class T>
    static constexpr bool IsLess(const T& a, const T& b) {
        if constexpr (std::floating_point<T>)
            return a < b || (a != a && b == b);
        else
            return a < b;
    }
};

/// Nothing in this game uses it.
struct TfMacro {
    static constexpr int RGB(int r, int g, int b, int a = 255) noexcept { return Color(r, g, b, a); }
};

/// Nothing in this game uses it.
struct Macro {
    /// On the UI thread; waits for the job and gives its result, if it has one.
    static auto Run(std::invocable auto&& start) { return RunOnUiThread(start); }
};

}  // namespace tarvex::framework
