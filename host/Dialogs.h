#pragma once

#include <span>
#include <string>
#include <string_view>

/// Message boxes and short notices of the platform.
namespace host::dialogs {

class MessageBox;

/// Shows a message with these buttons and returns the index of the pressed one. Nothing else runs meanwhile
/// but the function below. UI thread. A headless run takes the next scripted answer, or else the last button.
int Show(std::string_view title, std::string_view message, std::span<const std::string> buttons);

/// A message while the program ends, until the player confirms it or closes the window. It doesn't hold up
/// the end for long.
void ShowLast(std::string_view title, std::string_view message);

/// Draws message boxes in the program's own style: onto the screen, and places their parts. Until there is
/// one, or when it throws, they are plain. Null for plain ones again.
void SetPainter(void (*paint)(MessageBox& box));

/// Called over and over while a message box is open, so that what waits for the UI thread goes on.
void SetIdle(void (*idle)());

/// The answer for the next message box that has none yet: the button's index.
void AddAnswer(int button);

/// Shows a notice and writes it to the log. It goes after two seconds, or stays until the player touches it
/// or presses a key that closes messages.
void Toast(std::string_view text, bool stays = false);

}  // namespace host::dialogs
