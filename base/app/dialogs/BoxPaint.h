#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "host/Gpu.h"

#include <optional>

namespace host::dialogs {
class MessageBox;
}

namespace tarvex {

class Graphics;

/// A window in the middle of the screen, over the whole game and in its style: what messages and the panel
/// for typing have in common. While it lives, positions are units of the game from the window's corner.
class BoxPaint {
  public:
    static constexpr int BUTTON_H = 30, GAP = 6;

    /// With letters of that size on its buttons, and in its title as far as they fit.
    BoxPaint(Graphics& g, const Text& title, const Size& size, float scale, int fontSize);
    ~BoxPaint();
    BoxPaint(const BoxPaint&) = delete;
    BoxPaint& operator=(const BoxPaint&) = delete;

    /// In pixels of the screen from its bottom left corner.
    host::gpu::RectF OnScreen(const RectF& area) const;

    /// The light ground of a text.
    void DrawPanel(const RectF& area) const;
    /// One that confirms has a check mark.
    void DrawButton(const RectF& area, const Text& caption, bool confirms, bool held, bool focus) const;
    /// One line as it stands, in the middle of the area and no wider.
    void DrawLine(const Text& text, const RectF& area, int fontSize, int color,
                  std::optional<int> outline = {}) const;

  private:
    Graphics& g_;
    const float outerScale_, scale_;
    const int fontSize_;
    PointF corner_;
};

/// In units. Between the two heights, a message has as much room as it needs.
struct BoxMeasures {
    int width, leastHeight = 0, mostHeight, titleHeight, messageWidth, buttonWidth;
    int fontSize;  // of the title and the buttons
    float scale;   // pixels a unit
};

/// Draws it and places its parts.
void DrawMessageBox(Graphics& g, host::dialogs::MessageBox& box, const BoxMeasures& measures);
/// The same for a box that opens anywhere, even within a paint.
void DrawMessageBox(host::dialogs::MessageBox& box);

}  // namespace tarvex
