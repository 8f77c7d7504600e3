/*
 * Tests for ASCII digits only; full-width digits don't count.
 */
#pragma once

namespace tarvex::Language {

constexpr bool IsDigit(char16_t c) {
    return c >= u'0' && c <= u'9';
}

}  // namespace tarvex::Language
