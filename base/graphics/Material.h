#pragma once

#include "base/graphics/Rectangle.h"
#include "base/port/Core.h"
#include "base/types/Color.h"
#include "host/Gpu.h"

#include <optional>

namespace tarvex {

class Image;

/// How a primitive is drawn: its picture and the features that the drawing state asks for. Neighbours with
/// equal materials are drawn as one.
struct Material {
    enum NameBits {
        NAMEBIT_GUI = 1 << 0,           // drawn at once, over all that was drawn before
        NAMEBIT_SETCLIP = 1 << 1,       // adds to the clip figure instead of drawing
        NAMEBIT_USECLIP = 1 << 2,       // confined to `clip` or, without one, to the clip figure
        NAMEBIT_MASKMODE = 1 << 3,      // with SETCLIP: cuts out of the clip figure
        NAMEBIT_TEXTURE = 1 << 4,       // a picture; otherwise a shape in the vertex colours
        NAMEBIT_BLEND = 1 << 5,         // the picture is tinted toward blendColor
        NAMEBIT_ADD = 1 << 6,           // additive render mode
        NAMEBIT_SUB = 1 << 7,           // subtractive render mode
        NAMEBIT_OPAQUE = 1 << 8,        // replaces what is there
        NAMEBIT_TRANSPARENT = 1 << 9,   // drawn after everything solid, leaves no depth
        NAMEBIT_ALPHATEST = 1 << 10,    // invisible pixels leave no depth
        NAMEBIT_OPATRANS1 = 1 << 11,    // the solid pixels of a picture that has both kinds
        NAMEBIT_OPATRANS2 = 1 << 12,    // its other pixels
        NAMEBIT_INDEX0 = 1 << 13,       // with ADD or SUB: one pass does source and target
        NAMEBIT_INDEX1 = 1 << 14,       // with ADD or SUB: the source over an unchanged target
        NAMEBIT_INDEX2 = 1 << 15,       // with ADD or SUB: only fades the target
        NAMEBIT_UNTICOLOR = 1 << 16,    // the picture without the vertex colours
        NAMEBIT_CLEAR_COLOR = 1 << 17,  // with these three it only clears what they name
        NAMEBIT_CLEAR_DEPTH = 1 << 18,
        NAMEBIT_CLEAR_STENCIL = 1 << 19,
        NAMEBIT_CLEAR = 7 << 17,
        NAMEBIT_GRAYSCALE = 1 << 20,  // the picture in grey
    };

    Ref<Image> image;
    int nameId = 0;  // NAMEBIT_*
    int renderQueueOffset = 0;
    ColorF blendColor;                                  // alpha is how much of it
    std::optional<Rectangle> clip;                      // pixels of the target, y downwards
    std::shared_ptr<const host::gpu::Shading> shading;  // null: the built-in shader; see Shader::GetMaterial

    friend bool operator==(const Material&, const Material&) = default;

    /// Lower ones are drawn first: 2000 solid, 2450 alpha-tested, 3000 transparent, plus the offset.
    int RenderQueue() const noexcept;
    /// A readable name of the features, for logs.
    static Text GetName(int nameId);
    /// `targetHeight` turns the clip to the GPU's upward y.
    host::gpu::State GetState(int targetHeight) const;
};

}  // namespace tarvex
