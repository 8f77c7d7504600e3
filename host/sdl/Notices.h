#pragma once

namespace host::dialogs {

/// Draws the notice that is to be seen now, if any, over the finished picture of a frame.
void PaintNotices();

/// The player touches the screen there. True when that was meant for a notice, which goes.
bool CloseNotice(float x, float y);
/// The same for a key, of those that close a message.
bool CloseNotice(int key);

}  // namespace host::dialogs
