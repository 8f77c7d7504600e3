/*
 * Translates the bits of nameId into a queue number, a readable name and the GPU state for a draw.
 * The three methods read the same bits independently, so a change to a bit's meaning has to be
 * carried through each of them. Image, clip, tint and shading come from the other fields and
 * matter only to GetState.
 */
#include "base/graphics/Material.h"

#include "base/resources/Image.h"

namespace tarvex {

int Material::RenderQueue() const noexcept {
    int queue = 2000;
    // Transparency outranks the alpha test, and setting the clip counts as transparent. An
    // alpha-tested material with offset 5 gets 2455.
    if ((nameId & (NAMEBIT_TRANSPARENT | NAMEBIT_SETCLIP)) != 0)
        queue = 3000;
    else if ((nameId & NAMEBIT_ALPHATEST) != 0)
        queue = 2450;
    return queue + renderQueueOffset;
}

Text Material::GetName(int nameId) {
    struct Piece {
        int bits;
        Text word, otherwise = nullptr;
    };
    static const Piece kClearPieces[] = {{NAMEBIT_CLEAR, u"Clear/"},
                                         {NAMEBIT_CLEAR_COLOR, u"Color"},
                                         {NAMEBIT_CLEAR_DEPTH, u"Depth"},
                                         {NAMEBIT_CLEAR_STENCIL, u"Stencil"}};
    static const Piece kPieces[] = {
        {NAMEBIT_GUI, u"GUI/"},           {NAMEBIT_MASKMODE, u"Mask/"},
        {NAMEBIT_SETCLIP, u"Clip/"},      {NAMEBIT_UNTICOLOR, u"Unc/"},
        {NAMEBIT_USECLIP, u"Clipped"},    {NAMEBIT_TEXTURE, u"Texture", u"Shape"},
        {NAMEBIT_BLEND, u"Blend"},        {NAMEBIT_GRAYSCALE, u"Gray"},
        {NAMEBIT_ADD, u"-Add"},           {NAMEBIT_SUB, u"-Sub"},
        {NAMEBIT_INDEX0, u"0"},           {NAMEBIT_INDEX1, u"1"},
        {NAMEBIT_INDEX2, u"2"},           {NAMEBIT_OPAQUE, u"-Opaque"},
        {NAMEBIT_TRANSPARENT, u"-Trans"}, {NAMEBIT_ALPHATEST, u"-Alpha"},
        {NAMEBIT_OPATRANS1, u"OT1"},      {NAMEBIT_OPATRANS2, u"OT2"},
    };
    // Mask mode means something only while the clip is set, as in GetState. So at most one of
    // "Mask/" and "Clip/" can appear in a name.
    nameId &= (nameId & NAMEBIT_MASKMODE) != 0 && (nameId & NAMEBIT_SETCLIP) != 0 ? ~NAMEBIT_SETCLIP
                                                                                  : ~NAMEBIT_MASKMODE;
    TextBuilder name;
    name.Add(u"Tarvex/");
    for (const Piece& piece : (nameId & NAMEBIT_CLEAR) != 0 ? std::span<const Piece>(kClearPieces) : kPieces)
        name.Add((nameId & piece.bits) != 0 ? piece.word : piece.otherwise);
    return name.Build();
}

host::gpu::State Material::GetState(int targetHeight) const {
    using namespace host::gpu;
    const auto has = [this](int bits) { return (nameId & bits) != 0; };
    State state;
    if (image) state.texture = image->GetImage();
    state.shading = shading;
    state.vertexColors = !has(NAMEBIT_UNTICOLOR);

    // Clearing and clip setting return early, so blend, tint and depth test bits have no effect on
    // them.
    if (has(NAMEBIT_CLEAR)) {
        // Without the colour its shader gives clear pixels, which change nothing.
        if (has(NAMEBIT_CLEAR_COLOR)) state.blend = Blend::Off;
        if (has(NAMEBIT_CLEAR_STENCIL)) state.stencil = Stencil::Erase;
        state.depthWrite = has(NAMEBIT_CLEAR_DEPTH);
        return state;
    }
    if (has(NAMEBIT_SETCLIP)) {
        state.stencil = has(NAMEBIT_MASKMODE) ? Stencil::Cut : Stencil::Add;
        // Pixels that fail the alpha test are dropped and leave the stencil as it was.
        state.alphaTest = AlphaTest::Visible;
        return state;
    }

    if (has(NAMEBIT_USECLIP)) {
        // A clip rectangle becomes a scissor, counted from the bottom: height 600 with clip 100 to
        // 300 starts at 300 and is 200 high. An inverted clip gets size 0. Without a rectangle the
        // stencil limits the drawing.
        if (clip)
            state.scissor = host::gpu::Rect{clip->left, targetHeight - clip->bottom,
                                            std::max(clip->Width(), 0), std::max(clip->Height(), 0)};
        else
            state.stencil = Stencil::Inside;
    }
    // The first match wins, and with none of these bits the default blend stays.
    if (has(NAMEBIT_INDEX2))
        state.blend = Blend::ScaleTarget;
    else if (has(NAMEBIT_SUB))
        state.blend = Blend::Subtract;
    else if (has(NAMEBIT_INDEX1))
        state.blend = Blend::Add;
    else if (has(NAMEBIT_OPAQUE))
        state.blend = Blend::Off;
    state.gray = has(NAMEBIT_GRAYSCALE);
    if (has(NAMEBIT_BLEND)) state.tint = {blendColor.r, blendColor.g, blendColor.b, blendColor.a};

    if (!has(NAMEBIT_GUI)) {
        state.depthTest = DepthTest::LessEqual;
        // Transparent surfaces are tested against depth but do not write it, so they cannot hide
        // what is drawn later behind them.
        state.depthWrite = !has(NAMEBIT_TRANSPARENT);
        if (has(NAMEBIT_OPATRANS1))
            state.alphaTest = AlphaTest::Solid;
        else if (has(NAMEBIT_OPATRANS2))
            state.alphaTest = AlphaTest::Sheer;
        else if (has(NAMEBIT_ALPHATEST))
            state.alphaTest = AlphaTest::Visible;
    }
    return state;
}

}  // namespace tarvex
