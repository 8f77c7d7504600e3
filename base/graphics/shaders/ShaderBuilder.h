#pragma once

#include "base/graphics/shaders/Shader.h"

#include <set>

/// Writes out what the built-in shader does for one set of Material::NAMEBIT_*: the start of a shader of
/// one's own.
/// Nothing in this game uses it.
namespace tarvex::ShaderBuilder {

Text GetCode(int nameId);
Shader ToShader(int nameId);

/// A level of alternatives. Each way down to a node without children takes one flag of each level.
struct Node {
    std::vector<int> Flags{0};
    std::vector<Node> Nodes{};

    /// What the ways give, each together with `flag`.
    std::set<int> Variants(int flag = 0) const;
};

/// Every set that drawing can ask for.
Node AllVariants();

/// For developers: writes each variant into the data folder, under the name that ShaderManager looks for.
void OutputShaders(const Node& node = AllVariants(), int flag = 0);

}  // namespace tarvex::ShaderBuilder
