#include "base/port/Extensions.h"

#include "base/port/strings/StringUtil.h"

#include <cmath>

namespace tarvex {

Text Extensions::ToString(double value, int figures, int decimals) {
    const std::int64_t whole = ToLong(value);
    const double behind = std::abs((value - static_cast<double>(whole)) * std::pow(10, decimals));
    const int fraction = decimals < 1 ? 0 : ToInt(behind);
    const Text front = whole == 0 && value < 0 && fraction > 0 ? Text(u"-0") : ToText(whole);
    const Text padded = StringUtil::FormatString(front, figures);
    return decimals < 1 ? padded : Concat(padded, u".", StringUtil::Format(fraction, decimals, u'0'));
}

}  // namespace tarvex
