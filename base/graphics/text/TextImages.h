#pragma once

#include "base/port/Core.h"
#include "host/Fonts.h"

namespace tarvex {

class Image;

/// Texts as pictures. Each is made once and kept as long as it is drawn.
namespace TextImages {

/// Opaque, whatever the alpha of the style. Null when there is nothing to see.
Ref<Image> Get(const host::fonts::Style& style, const Text& text);
/// After each frame: drops what hasn't been drawn for a while.
void RemoveExpired();

}  // namespace TextImages
}  // namespace tarvex
