/*
 * Fills the hooks through which the translation reaches Font and TextLayout, and draws the
 * built-in translation table in two columns for developers.
 */
#include "base/graphics/text/LanguageDrawing.h"

#include "base/graphics/Font.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/port/Log.h"
#include "base/text/BuiltInTexts.h"
#include "base/text/Language.h"
#include "base/text/LanguageHooks.h"

namespace tarvex::Language {

void RegisterFonts() {
    Hooks& hooks = GetHooks();
    hooks.setFontScale = [](int scale, int offset) {
        Font::SetScale(scale);
        Font::SetOffset(static_cast<float>(offset));
    };
    // Layouts hold widths that were measured with the typeface, so the cached ones go when it is
    // reloaded.
    hooks.clearTextLayouts = [] {
        Font::ReloadTypeface();
        TextLayout::ClearCache();
    };
    hooks.removeTags = TextLayout::RemoveTag;
    hooks.stringWidth = [](const Text& text) { return Font().StringWidth(text); };
}

void DrawDisplay_BUILTIN_TRANSLATE_TABLE(Graphics& g, int viewW, int viewH, int frame) {
    if (!Japanese()) {
        Log::Info(u"DrawDisplay_BUILTIN_TRANSLATE_TABLE    [not japanese]");
        return;
    }
    constexpr int kLineHeight = 12;
    const std::int64_t rows = static_cast<std::int64_t>(BUILTIN_TRANSLATE_TABLE.size());
    const int lines = viewH / kLineHeight;
    g.SetColor(255, 255, 255);
    // Each frame goes on where the one before ended: a height of 240 has 20 lines, so frame 3
    // begins at row 120.
    for (std::int64_t i = 0, row = std::int64_t{frame} * lines * 2; i < lines * 2; ++i, ++row) {
        // The second remainder keeps negative rows in the table too: of 100 rows, -1 gives 99.
        const Text key{
            BUILTIN_TRANSLATE_TABLE[static_cast<std::size_t>((row % rows + rows) % rows)].japanese};
        g.DrawString(key, i % 2 == 0 ? 0.0f : static_cast<float>(viewW / 2),
                     static_cast<float>(i / 2 * kLineHeight));
    }
}

}  // namespace tarvex::Language
