/*
 * Turns a set of name bits into the text of a fragment shader, and lists the sets that are worth
 * writing out. GetCode puts header, inputs and uniforms before a main function whose statements
 * come from the same bits, so its conditions and those in Statements must agree on what is
 * declared. AllVariants describes the combinations as a tree, Variants flattens it into a set, and
 * OutputShaders writes a file for each member.
 */
#include "base/graphics/shaders/ShaderBuilder.h"

#include "base/io/Storage.h"
#include "base/port/Log.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"

namespace tarvex::ShaderBuilder {
namespace {

using enum Material::NameBits;

/// Null when every pixel is drawn.
Text DiscardCondition(int nameId) {
    const auto has = [nameId](int bits) { return (nameId & bits) != 0; };
    // The first match decides, so a figure that sets the clip drops its clear pixels in the GUI
    // too.
    if (has(NAMEBIT_SETCLIP)) return u"result.a < 0.01";
    if (has(NAMEBIT_GUI)) return nullptr;
    // The two conditions are complements: a pixel with alpha 0.995 is kept by the first and
    // dropped by the second, one with 0.5 the other way round.
    if (has(NAMEBIT_OPATRANS1)) return u"result.a <= 0.99";
    if (has(NAMEBIT_OPATRANS2)) return u"result.a > 0.99";
    if (has(NAMEBIT_ALPHATEST) && !has(NAMEBIT_TRANSPARENT)) return u"result.a < 0.01";
    return nullptr;
}

std::vector<Text> Statements(int nameId) {
    const auto has = [nameId](int bits) { return (nameId & bits) != 0; };
    // This has to return before a texture is read, because GetCode declares no picture for a
    // clear.
    if (has(NAMEBIT_CLEAR))
        return {has(NAMEBIT_CLEAR_COLOR) ? Text(u"result = shade;") : u"result = vec4(0.0);"};
    std::vector<Text> lines{has(NAMEBIT_TEXTURE) ? Text(u"result = texture(picture, uv);")
                                                 : u"result = shade;"};
    if (has(NAMEBIT_TEXTURE) && !has(NAMEBIT_SETCLIP)) {
        // Gray comes before the blend, so the blend colour itself keeps its hue.
        if (has(NAMEBIT_GRAYSCALE)) lines.push_back(u"result.rgb = vec3(dot(result.rgb, vec3(1.0 / 3.0)));");
        if (has(NAMEBIT_BLEND))
            lines.push_back(u"result.rgb = mix(result.rgb, _BlendColor.rgb, _BlendAlpha);");
        if (!has(NAMEBIT_UNTICOLOR)) lines.push_back(u"result *= shade;");
    }
    // Last, as it tests the alpha after shade has scaled it: 0.5 times 0.01 is 0.005, which falls
    // below 0.01.
    if (const Text condition = DiscardCondition(nameId))
        lines.push_back(Concat(u"if (", condition, u") discard;"));
    return lines;
}

}  // namespace

Text GetCode(int nameId) {
    // GLSL ES 3.00 takes its version directive only on the first line, so the header comments come
    // second.
    std::vector<Text> head{u"#version 300 es",        Shader::MakeHeader(Material::GetName(nameId), nameId),
                           u"precision highp float;", u"in vec2 uv;",
                           u"in vec4 shade;",         u"out vec4 result;"};
    if ((nameId & NAMEBIT_CLEAR) == 0) head.push_back(u"uniform sampler2D picture;");
    if ((nameId & NAMEBIT_TEXTURE) != 0 && (nameId & NAMEBIT_BLEND) != 0)
        head.insert(head.end(), {u"uniform vec4 _BlendColor;", u"uniform float _BlendAlpha;"});
    return StringUtil::Join(u"\n", head, StringUtil::Join(u"\n\t", u"void main() {", Statements(nameId)),
                            u"}");
}

Shader ToShader(int nameId) {
    Log::Info(u"ｼｪｰﾀﾞｰのﾗﾝﾀｲﾑ生成:" + Material::GetName(nameId));
    return Shader(GetCode(nameId));
}

std::set<int> Node::Variants(int flag) const {
    std::set<int> variants;
    // Flags are joined on the way down and collected at the leaves. The set merges ways that end
    // in the same bits: the three levels of clears have 27 ways but only 7 results.
    for (const int own : Flags) {
        if (Nodes.empty()) variants.insert(flag | own);
        for (const Node& child : Nodes)
            variants.merge(child.Variants(flag | own));
    }
    return variants;
}

Node AllVariants() {
    const std::vector<int> clears{NAMEBIT_CLEAR_COLOR, NAMEBIT_CLEAR_DEPTH, NAMEBIT_CLEAR_STENCIL};
    const std::vector<int> alphas{0, NAMEBIT_TRANSPARENT, NAMEBIT_ALPHATEST};
    const Node sorted{alphas, {Node{{0, NAMEBIT_OPATRANS1, NAMEBIT_OPATRANS2}}}};
    const auto drawing = [](int output, const std::vector<Node>& afterMode,
                            const std::vector<Node>& afterCopy) {
        const Node figure{{NAMEBIT_SETCLIP}, {Node{{0, NAMEBIT_MASKMODE}}}};
        const Node mode{{NAMEBIT_ADD, NAMEBIT_SUB},
                        {Node{{NAMEBIT_INDEX0, NAMEBIT_INDEX1, NAMEBIT_INDEX2}, afterMode}}};
        const Node copy{{NAMEBIT_OPAQUE, 0}, afterCopy};
        const Node picture{{0, NAMEBIT_USECLIP}, {Node{{0, NAMEBIT_BLEND, NAMEBIT_UNTICOLOR}, {mode, copy}}}};
        return Node{{output}, {Node{{0, NAMEBIT_TEXTURE}, {figure, picture}}}};
    };
    const Node clearing{clears, {Node{clears, {Node{clears}}}}};
    // In the GUI the ways end after the mode or the copy. Elsewhere a copy passes the alphas
    // twice, so TRANSPARENT and ALPHATEST can meet in one set.
    return {{0}, {clearing, drawing(NAMEBIT_GUI, {}, {}), drawing(0, {sorted}, {Node{alphas, {sorted}}})}};
}

void OutputShaders(const Node& node, int flag) {
    for (const int nameId : node.Variants(flag))
        Storage::Write(Storage::MEDIA_DATAFOLDER, ShaderManager::GetFileName(Material::GetName(nameId)),
                       StringEx::GetBytes(GetCode(nameId)));
}

}  // namespace tarvex::ShaderBuilder
