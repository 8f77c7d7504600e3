#pragma once

namespace tarvex {
class Graphics;
}

namespace tarvex::Language {

/// Gives the translation its measure of texts and the scale of fonts. At start-up, before Init.
void RegisterFonts();

/// For developers: lists the Japanese texts built into the library, a page a frame. Only in Japanese.
void DrawDisplay_BUILTIN_TRANSLATE_TABLE(Graphics& g, int viewW, int viewH, int frame);

}  // namespace tarvex::Language
