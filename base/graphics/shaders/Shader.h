#pragma once

#include "base/graphics/Material.h"

#include <map>

namespace tarvex {

/// A caller's own way of colouring pixels. Its code is that of a host::gpu::Shading, with two comment lines
/// that tell its name and, as Material::NAMEBIT_* do, how it blends, clips and is sorted:
///     // name: Sepia
///     // features: TEXTURE TRANSPARENT
/// Nothing in this game uses it.
class Shader {
  public:
    /// Throws FormatException without a name, and for an unknown feature.
    explicit Shader(Text code);

    const Text& GetName() const noexcept { return name_; }
    int GetNameId() const noexcept { return nameId_; }
    const Text& GetCode() const noexcept { return code_; }

    /// The two comment lines.
    static Text MakeHeader(const Text& name, int nameId);

    /// For Graphics::SetMaterial, with values for the shader's uniforms. An image is given as its GetImage().
    /// The shader is registered unless one of its name is.
    Material GetMaterial(Ref<Image> image, std::vector<host::gpu::Shading::Parameter> parameters = {}) const;

  private:
    Text code_, name_;
    int nameId_ = 0;
};

/// The shaders by name. UI thread.
/// Nothing in this game uses it.
class ShaderManager {
  public:
    static ShaderManager& GetInstance();

    /// A registered one, else the packaged file "shader/NAME.shader", else null.
    const Shader* Find(const Text& name);
    /// In place of an earlier one of its name.
    const Shader& Regist(const Shader& shader);

    static Text GetFileName(const Text& name) { return Concat(u"shader/", name, u".shader"); }

  private:
    std::map<Text, Shader> shaders_;
};

}  // namespace tarvex
