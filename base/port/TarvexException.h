#pragma once

#include "base/port/Core.h"

namespace tarvex {

using port::IOException;

/// Stored data is damaged.
PORT_EXCEPTION(IllegalFileException, IOException);

/// An error with a message for the player next to the technical one.
class TarvexException : public Exception {
  public:
    explicit TarvexException(Text displayMessage) : displayMessage_(std::move(displayMessage)) {}
    TarvexException(Text message, Text displayMessage, std::exception_ptr inner)
        : Exception(std::move(message), std::move(inner)), displayMessage_(std::move(displayMessage)) {}

    Text Name() const override { return u"TarvexException"; }
    const Text& DisplayMessage() const noexcept { return displayMessage_; }

  private:
    Text displayMessage_;
};

/// The player hasn't allowed what the program needs.
class NotPermitException : public TarvexException {
  public:
    enum class PermissionType { Storage };

    /// The player is told how to allow it.
    NotPermitException(PermissionType type, const Text& message, std::exception_ptr inner = nullptr);
    NotPermitException(PermissionType type, Text message, Text displayMessage, std::exception_ptr inner)
        : TarvexException(std::move(message), std::move(displayMessage), std::move(inner)), type_(type) {}

    Text Name() const override { return u"NotPermitException"; }
    /// That of the refused access, if it is known.
    Text ToString() const override { return Inner() ? port::Describe(Inner()) : TarvexException::ToString(); }
    PermissionType Type() const noexcept { return type_; }

  private:
    PermissionType type_;
};

/// Why, in the player's words if the error has some.
Text ReasonOf(const std::exception& error);

}  // namespace tarvex
