#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
class ResourceManager;
}  // namespace tarvex

namespace game::ResourceManagerExtension {

/// A frame of a sheet of the package, with one of its images in place of the sheet's own (-1: those). Layer
/// -1 means all, the scale is in percent, and the anchor places each sprite, 17 leaving it where it is. The
/// flip comes on top of the sprites' own. Draws nothing while the package isn't loaded.
void DrawSebImg(const Ref<ResourceManager>& source, Graphics& g, float x, float y, int sebId, int frame,
                int imgId, int layer = -1, int scale = 100, int anchor = 17, int flipMode = 0);

}  // namespace game::ResourceManagerExtension
