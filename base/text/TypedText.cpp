/*
 * Puts kTypedMark at the front of a text and behind each "<" and backslash, and takes such marks
 * out again.
 */
#include "base/text/TypedText.h"

#include <string>

namespace tarvex {

Text AsTyped(const Text& text) {
    // Old marks go first, so that marking twice gives the same text as once.
    const Text typed = WithoutTypedMarks(text);
    if (typed.IsEmpty()) return typed;
    std::u16string marked(1, kTypedMark);
    for (const char16_t c : typed) {
        marked += c;
        if (c == u'<' || c == u'\\') marked += kTypedMark;
    }
    return Text(marked);
}

Text WithoutTypedMarks(const Text& text) {
    std::u16string typed{std::u16string_view(text)};
    const auto isMark = [](char16_t c) { return c == kTypedMark || c == u'\b'; };
    return std::erase_if(typed, isMark) > 0 ? Text(typed) : text;
}

}  // namespace tarvex
