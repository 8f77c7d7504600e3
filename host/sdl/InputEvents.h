#pragma once

union SDL_Event;

/// How the frame loop feeds host::input.
namespace host::input {

/// Takes note of an event, with the mouse in pixels of the picture; returns whether it was about input.
/// Nothing is seen of it before the next frame begins.
bool Collect(const SDL_Event& event);

/// Begins a frame: what was collected, and what the script holds for this frame, becomes what the program
/// polls. The size is that of the window in pixels, `seconds` the time since the last frame.
void BeginFrame(int width, int height, float seconds);

/// Lets go of everything that is held, as when the window loses the focus.
void ReleaseAll();

}  // namespace host::input
