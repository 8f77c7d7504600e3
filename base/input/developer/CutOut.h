#pragma once

namespace tarvex {
class Graphics;
}

/// In the editor, a window with the pixels of a phone without bezel shows what that phone would hide: round
/// corners, the camera's housing and the bar at the bottom.
namespace tarvex::CutOut {

/// A click on the housing moves it to the other side.
void Update();
void Draw(Graphics& g);

}  // namespace tarvex::CutOut
