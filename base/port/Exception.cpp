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

Text Describe(const std::exception& error) {
    const auto* known = dynamic_cast<const Exception*>(&error);
    if (!known) return Concat(u"std::exception: ", Text::FromUtf8(error.what()));
    Text text = known->Message().IsEmpty() ? known->Name() : Concat(known->Name(), u": ", known->Message());
    return known->Inner() ? Concat(text, u"\n", Describe(known->Inner())) : text;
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
