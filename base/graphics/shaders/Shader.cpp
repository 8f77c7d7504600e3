/*
 * Reads a shader's name and feature bits out of two comment lines in its source, and keeps shaders
 * in a map by name. The constructor turns words into bits by their position in kFeatures and
 * MakeHeader turns bits back into words, so both depend on the order of that table. GetMaterial
 * enters the shader into the shared manager when Find comes up empty, and Find itself enters what
 * it loads from storage.
 */
#include "base/graphics/shaders/Shader.h"

#include "base/io/Storage.h"
#include "base/port/strings/JString.h"
#include "base/port/strings/StringUtil.h"

#include <algorithm>

namespace tarvex {
namespace {

constexpr Text kNameLine = u"// name:", kFeaturesLine = u"// features:";

/// Of Material::NameBits, from the lowest on.
constexpr std::u16string_view kFeatures[] = {
    u"GUI",    u"SETCLIP", u"USECLIP",     u"MASKMODE",    u"TEXTURE",     u"BLEND",         u"ADD",
    u"SUB",    u"OPAQUE",  u"TRANSPARENT", u"ALPHATEST",   u"OPATRANS1",   u"OPATRANS2",     u"INDEX0",
    u"INDEX1", u"INDEX2",  u"UNTICOLOR",   u"CLEAR_COLOR", u"CLEAR_DEPTH", u"CLEAR_STENCIL", u"GRAYSCALE"};
// Ties the last word to its bit, so a word added without one stops the build. Two words that swap
// places would still pass.
static_assert(1 << (std::size(kFeatures) - 1) == Material::NAMEBIT_GRAYSCALE);

/// Null when there is no such line.
Text RestOfLine(const Text& code, const Text& start) {
    const int at = code.IndexOf(start);
    return at < 0 ? nullptr : code.Substring(at + start.Length()).Split(u"\n").front().Trim();
}

}  // namespace

// The name is read from code_, not from the parameter that was moved away, which needs code_ to be
// declared before name_.
Shader::Shader(Text code) : code_(std::move(code)), name_(RestOfLine(code_, kNameLine)) {
    if (name_.IsEmpty()) throw port::FormatException(u"a shader without a name");
    for (const Text& word : StringUtil::Split(RestOfLine(code_, kFeaturesLine), u" ", true)) {
        const auto feature = std::ranges::find(kFeatures, word.View());
        if (feature == std::end(kFeatures))
            throw port::FormatException(Concat(name_, u": unknown feature ", word));
        // TEXTURE is the fifth word, so it gives 1 << 4, which is 16.
        nameId_ |= 1 << (feature - kFeatures);
    }
}

Text Shader::MakeHeader(const Text& name, int nameId) {
    TextBuilder header;
    header.Add(kNameLine).Add(u' ').Add(name).Add(u'\n').Add(kFeaturesLine);
    for (std::size_t i = 0; i < std::size(kFeatures); ++i) {
        if ((nameId >> i & 1) != 0) header.Add(u' ').Add(kFeatures[i]);
    }
    return header.Build();
}

Material Shader::GetMaterial(Ref<Image> image, std::vector<host::gpu::Shading::Parameter> parameters) const {
    ShaderManager& shaders = ShaderManager::GetInstance();
    // A shader of this name that is registered or can be loaded stays as it is; the material
    // carries this one's code all the same.
    if (!shaders.Find(name_)) shaders.Regist(*this);
    Material material;
    material.image = std::move(image);
    material.nameId = nameId_;
    material.shading =
        std::make_shared<host::gpu::Shading>(host::gpu::Shading{code_.ToUtf8(), std::move(parameters)});
    return material;
}

ShaderManager& ShaderManager::GetInstance() {
    static ShaderManager instance;
    return instance;
}

const Shader* ShaderManager::Find(const Text& name) {
    if (const auto known = shaders_.find(name); known != shaders_.end()) return &known->second;
    const std::optional<Bytes> file = Storage::Read(Storage::MEDIA_RESOURCE, GetFileName(name));
    return file ? &Regist(Shader(JString::New(*file))) : nullptr;
}

const Shader& ShaderManager::Regist(const Shader& shader) {
    // Replacing assigns into the same map node, so pointers that Find gave out stay valid and see
    // the new shader.
    return shaders_.insert_or_assign(shader.GetName(), shader).first->second;
}

}  // namespace tarvex
