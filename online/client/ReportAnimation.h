#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"

namespace tarvex {
class Graphics;
}

/// How a report of something received unfolds, by its frame: the name slides in while sparks fly, the message
/// is uncovered, and then the player may close it.
namespace tarvex::framework::ReportAnimation {

inline constexpr int MAKET_ITEM_GET_END_FRAME = 25, MAKET_ITEM_GET_END_FRAME2 = 50;
inline constexpr int kFirstSparkFrame = 4, kFirstJumpFrame = 20;

/// The select key first skips to the end, then confirms: true.
bool Confirm(int& frame);
/// Of the four pictures of the sparks; -1 before and after.
int SparkFrame(int frame);
/// Centred in its box, where it comes to rest.
void DrawName(Graphics& g, const Text& name, const Rect& box, int frame);
void DrawMessage(Graphics& g, const Text& message, const Rect& box, int frame);

}  // namespace tarvex::framework::ReportAnimation
