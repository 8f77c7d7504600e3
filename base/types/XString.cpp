/*
 * Turns a text into units XORed with a new mask and back again, working on a copy; a null text is
 * handled apart.
 */
#include "base/types/XString.h"

namespace tarvex {

void XString::Set(const Text& text) {
    if (!text) {
        *this = XString();
        return;
    }
    mask_ = static_cast<char16_t>(XConfig::NextMask());
    value_.assign(text.View());
    for (char16_t& unit : value_)
        unit ^= mask_;
}

Text XString::Value() const {
    if (IsNull()) return nullptr;
    std::u16string plain = value_;
    for (char16_t& unit : plain)
        unit ^= mask_;
    return Text(plain);
}

}  // namespace tarvex
