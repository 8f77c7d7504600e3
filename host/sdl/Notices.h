#pragma once

namespace host::dialogs {

/// Draws the notice that is to be seen now, if any, over the finished picture of a frame.
void PaintNotices();

}  // namespace host::dialogs
