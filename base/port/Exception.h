#pragma once

#include "base/port/Text.h"

#include <exception>

namespace port {

/// The root of everything that a frame's error handling catches, logs and reports.
class Exception : public std::exception {
  public:
    explicit Exception(Text message = nullptr, std::exception_ptr inner = nullptr)
        : message_(std::move(message)), inner_(std::move(inner)) {}

    /// The class's name as it appears in logs and reports.
    virtual Text Name() const { return u"Exception"; }
    const Text& Message() const noexcept { return message_; }
    const std::exception_ptr& Inner() const noexcept { return inner_; }
    const char* what() const noexcept override;
    /// "Name: message", then each inner error on a line of its own.
    virtual Text ToString() const;

  private:
    Text message_;
    std::exception_ptr inner_;
    mutable std::string what_;
};

/// Declares an exception class that differs from its base only by its name.
#define PORT_EXCEPTION(Type, Base)                             \
    class Type : public Base {                                 \
      public:                                                  \
        using Base::Base;                                      \
        port::Text Name() const override { return u"" #Type; } \
    }

PORT_EXCEPTION(ArgumentException, Exception);
PORT_EXCEPTION(ArgumentOutOfRangeException, ArgumentException);
PORT_EXCEPTION(NullReferenceException, Exception);
PORT_EXCEPTION(IndexOutOfRangeException, Exception);
PORT_EXCEPTION(FormatException, Exception);
PORT_EXCEPTION(ArithmeticException, Exception);
PORT_EXCEPTION(OverflowException, ArithmeticException);
PORT_EXCEPTION(DivideByZeroException, ArithmeticException);
PORT_EXCEPTION(InvalidCastException, Exception);
PORT_EXCEPTION(InvalidOperationException, Exception);
PORT_EXCEPTION(NotSupportedException, Exception);
PORT_EXCEPTION(NotImplementedException, NotSupportedException);
PORT_EXCEPTION(IOException, Exception);
PORT_EXCEPTION(EndOfStreamException, IOException);

/// Ends a worker thread. No Exception, so that no worker's catch block can swallow it.
class ThreadAbort {};

/// As the error's ToString. Also knows std::exception.
Text Describe(const std::exception& error);
Text Describe(const std::exception_ptr& error);

}  // namespace port
