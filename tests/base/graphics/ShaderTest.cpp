/*
 * Tests shaders from their source text to the pixels. A Shader reads its name and features from
 * comments in the source and is then found by that name; GetMaterial binds parameters to it, and
 * Graphics draws with the material. ShaderBuilder writes such sources from name bits, and these
 * are compared with the built-in drawing and exported to files.
 */
#include "base/graphics/shaders/ShaderBuilder.h"
#include "host/Assets.h"
#include "host/Error.h"
#include "host/Files.h"
#include "tests/base/graphics/Picture.h"
#include "tests/support/PrintText.h"
#include "tests/support/TempFolder.h"

namespace tarvex {

using G = Graphics;

TEST_F(PictureTest, AShaderOfOnesOwnGetsItsParameters) {
    const Shader shader(
        uR"(#version 300 es
        // name: Sum
        // features: GUI TEXTURE
        precision highp float;
        in vec2 uv;
        out vec4 result;
        uniform sampler2D picture, other;
        uniform vec4 light;
        uniform int lit;
        void main() { result = texture(picture, uv) + texture(other, vec2(0.9, 0.9)) + light * float(lit); })");
    const auto image = MakeQuarters(16), other = MakeQuarters(4);
    const host::gpu::Color blue{0, 0, 1, 0};
    // The sample of the other image at (0.9, 0.9) is its green quarter. Red + green + blue gives
    // white; the second material leaves lit unset, which counts as 0, so it lacks the blue and
    // gives yellow.
    const Material lit =
        shader.GetMaterial(nullptr, {{"other", other->GetImage()}, {"light", blue}, {"lit", 1}});
    const Material dark = shader.GetMaterial(nullptr, {{"other", other->GetImage()}, {"light", blue}});
    EXPECT_TRUE(ShaderManager::GetInstance().Find(u"Sum"));
    for (const Output output : kOutputs) {
        Draw(output, [&](G& g) {
            float x = 0;
            for (const std::optional<Material>& material :
                 {std::optional(lit), std::optional(dark), std::optional<Material>()}) {
                g.SetMaterial(material);
                // The exchange returns the old x, so the images lie at 0, 20 and 40.
                g.DrawImage(image, std::exchange(x, x + 20), 0);
            }
        });
        EXPECT_EQ(At(2, 2), G::WHITE);
        EXPECT_EQ(At(22, 2), G::YELLOW);
        EXPECT_EQ(At(42, 2), G::RED);
    }
}

TEST_F(PictureTest, ABrokenShaderIsAnErrorThatDrawingSurvives) {
    // Without a name, or with an unknown feature, the text is refused at once.
    EXPECT_THROW(Shader(u"void main() {}"), port::FormatException);
    EXPECT_THROW(Shader(u"// name: A\n// features: SHINY"), port::FormatException);
    Draw(Output::Screen, [](G& g) {
        // A source with just a name is accepted here and fails only when it is first drawn with.
        g.SetMaterial(Shader(u"// name: Broken").GetMaterial(nullptr));
        EXPECT_THROW(g.FillRect(0, 0, 5, 5, G::RED), host::Error);
        g.SetMaterial(std::nullopt);
        g.FillRect(0, 0, 2, 2, G::RED);
    });
    // Only the 2 by 2 square after the error left pixels.
    EXPECT_EQ(Count(), 4);
}

TEST_F(PictureTest, WrittenShadersDrawAsTheBuiltInOne) {
    using enum Material::NameBits;
    const auto image = MakeQuarters(16);
    // A half transparent corner, so that the point (1, 1) shows how the variants treat alpha.
    image->Clear(0, 0, 4, 4, 0x80FF0000);
    const int rows[] = {
        NAMEBIT_GUI | NAMEBIT_ADD | NAMEBIT_INDEX1, NAMEBIT_TEXTURE | NAMEBIT_BLEND | NAMEBIT_TRANSPARENT,
        NAMEBIT_TEXTURE | NAMEBIT_UNTICOLOR | NAMEBIT_OPATRANS1,
        NAMEBIT_TEXTURE | NAMEBIT_GRAYSCALE | NAMEBIT_OPATRANS2, NAMEBIT_CLEAR_COLOR | NAMEBIT_CLEAR_STENCIL};
    for (const int nameId : rows) {
        const auto paint = [&](const Material& material) {
            Draw(Output::Target, [&](G& g) {
                g.FillRect(0, 0, 16, 16, G::NAVY);
                g.SetMaterial(material);
                g.SetBlendMode(G::BLEND_LIGHT, G::GRAY);
                if ((nameId & NAMEBIT_TEXTURE) != 0)
                    g.DrawImage(image, 0, 0);
                else
                    g.FillRect(0, 0, 4, 4, G::RED);
            });
            return std::array{At(1, 1), At(6, 6), At(12, 12)};
        };
        Material builtIn;
        builtIn.nameId = nameId;
        builtIn.blendColor = {0, 1, 0, 0.5f};
        // The written shader takes the colour and its strength as two parameters, where the
        // built-in material has the strength as the alpha of blendColor.
        const Material written = ShaderBuilder::ToShader(nameId).GetMaterial(
            nullptr, {{"_BlendColor", host::gpu::Color{0, 1, 0, 1}}, {"_BlendAlpha", 0.5f}});
        EXPECT_EQ(paint(written), paint(builtIn)) << Material::GetName(nameId).ToUtf8();
    }
}

TEST(Shaders, AreExportedUnderTheNamesThatTheyAreFoundBy) {
    using enum Material::NameBits;
    std::set<Text> names;
    for (const int nameId : ShaderBuilder::AllVariants().Variants())
        names.insert(Material::GetName(nameId));
    // The set drops duplicates, so the sum, 7 + 100 + 940 = 1047, also proves that no two variants
    // share a name.
    EXPECT_EQ(names.size(), 7u + 2 * (2 + 6 * 8) + 2 * (2 + 6 * (54 + 24)));
    for (const Text& name : {Text(u"Tarvex/Clear/ColorDepth"), Text(u"Tarvex/Mask/Texture"),
                             Text(u"Tarvex/GUI/Unc/Texture-Opaque")})
        EXPECT_TRUE(names.contains(name)) << name.ToUtf8();

    const support::TempFolder folder;
    host::files::OpenDataFolder(folder.Path().string());
    ShaderBuilder::OutputShaders({{NAMEBIT_SUB, NAMEBIT_ADD}}, NAMEBIT_TEXTURE);
    // The export wrote to the folder for data files; renamed, the same files are found as assets.
    host::files::Rename((folder.Path() / "files").string(), (folder.Path() / "Data").string());
    host::assets::Open(folder.Path().string());
    EXPECT_EQ(Checked(ShaderManager::GetInstance().Find(u"Tarvex/Texture-Sub")).GetNameId(),
              NAMEBIT_TEXTURE | NAMEBIT_SUB);
    // Only variants with a texture were exported, so the one for shapes is not found.
    EXPECT_FALSE(ShaderManager::GetInstance().Find(u"Tarvex/Shape-Sub"));
}

}  // namespace tarvex
