#include "base/port/Exception.h"

namespace port {

const char* Exception::what() const noexcept {
    try {
        if (what_.empty()) what_ = Concat(Name(), u": ", message_).ToUtf8();
        return what_.c_str();
    } catch (...) {
        return "Exception";
    }
}

Text Exception::ToString() const {
    const Text text = message_.IsEmpty() ? Name() : Concat(Name(), u": ", message_);
    return inner_ ? Concat(text, u"\n", Describe(inner_)) : text;
}

Text Describe(const std::exception& error) {
    const auto* known = dynamic_cast<const Exception*>(&error);
    return known ? known->ToString() : Concat(u"std::exception: ", Text::FromUtf8(error.what()));
}

Text Describe(const std::exception_ptr& error) {
    if (!error) return nullptr;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return Describe(known);
    } catch (const ThreadAbort&) {
        return u"ThreadAbort";
    } catch (...) {
        return u"unknown error";
    }
}

}  // namespace port
