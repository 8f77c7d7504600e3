// Shaders, and which of them a draw needs.
#include "host/gpu/Device.h"

#include "host/Error.h"

namespace host::gpu {
namespace {

// Has no #version line and doesn't compile alone: a header that defines STRAIGHT and BETWEEN goes
// before it. The matrix gives positions in pixels, which `size` turns into clip space: with a
// width of 200, x = 50 and w = 1 become 50 / 200 * 2 - 1 = -0.5. The depth is clamped, so that
// what lies before the nearest or behind the farthest z is drawn at that limit and not cut away.
constexpr char kDrawVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec4 color;
uniform mat4 matrix;
uniform vec2 size;
uniform vec2 depth;  // nearest z, 1 / (farthest - nearest)
uniform vec2 modes;  // use the vertex colour, grey
STRAIGHT out vec2 uv;
BETWEEN out vec4 shade;
void main() {
    vec4 p = matrix * vec4(position, 1.0);
    float z = clamp((p.z / p.w - depth.x) * depth.y, 0.0, 1.0);
    gl_Position = vec4(p.xy / size * 2.0 - p.w, (z * 2.0 - 1.0) * p.w, p.w);
    uv = corner;
    shade = modes.x > 0.5 ? color : vec4(1.0);
})";

// NEED adds steps one upon the other: 0 has only the colour, 1 reads the picture, 2 also tests the
// alpha, 3 also changes the tones. At 3 the test is still there, so `alpha` has to be set for such
// a draw too. The test comes after the product with `shade`, so that a vertex's alpha counts in
// it.
constexpr char kDrawFragment[] = R"(
precision highp float;
STRAIGHT in vec2 uv;
BETWEEN in vec4 shade;
uniform PRECISION sampler2D picture;
uniform vec2 modes;
uniform vec4 tint;
uniform vec2 alpha;  // least and greatest alpha that is drawn
out vec4 result;
void main() {
#if NEED > 0
    vec4 texel = texture(picture, uv);
#else
    const vec4 texel = vec4(1.0);
#endif
#if NEED > 2
    if (modes.y > 0.5) texel.rgb = vec3((texel.r + texel.g + texel.b) / 3.0);
    texel.rgb = mix(texel.rgb, tint.rgb, tint.a);
#endif
    result = texel * shade;
#if NEED > 1
    if (result.a < alpha.x || result.a > alpha.y) discard;
#endif
})";

/// What both shaders of a draw begin with. Nothing is drawn in perspective, so there is nothing to divide by
/// for each pixel.
std::string DrawHeader(Between between, Precision precision, Need need) {
    // GLSL ES wants #version on the very first line, and #extension before any declaration. Where
    // the driver lacks the extension, STRAIGHT is empty and the shader still compiles.
    std::string header = R"(#version 300 es
#extension GL_NV_shader_noperspective_interpolation : enable
#ifdef GL_NV_shader_noperspective_interpolation
#define STRAIGHT noperspective
#else
#define STRAIGHT
#endif
)";
    // With flat, a whole triangle takes the colour of one vertex, so that fits only where its
    // corners agree.
    header += between == Flat ? "#define BETWEEN flat\n" : "#define BETWEEN smooth\n";
    header += precision == Low ? "#define PRECISION lowp\n" : "#define PRECISION highp\n";
    // No line break at the end: the shaders that follow begin with one.
    return header + "#define NEED " + std::to_string(need);
}
/// Before the vertices of a draw with a fragment shader of its own.
constexpr char kOwnHeader[] = "#version 300 es\n#define STRAIGHT\n#define BETWEEN smooth";

// One triangle without any vertex data: the uv (0,0), (2,0), (0,2) give the corners (-1,-1),
// (3,-1), (-1,3), which cover the whole viewport; there uv runs from 0 to 1.
constexpr char kBlitVertex[] = R"(#version 300 es
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
})";

// The mean of `tapCount` samples, from 1 to 16, whose offsets are in pixels of the source. The
// clamp keeps them half a pixel inside, so that none mixes in what is beyond the edge.
constexpr char kBlitFragment[] = R"(#version 300 es
precision highp float;
in vec2 uv;
uniform sampler2D picture;
uniform vec2 taps[16];
uniform int tapCount;
uniform vec2 sourceSize;
out vec4 result;
void main() {
    vec2 edge = 0.5 / sourceSize;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < tapCount; i++)
        sum += texture(picture, clamp(uv + taps[i] / sourceSize, edge, 1.0 - edge));
    result = sum / float(tapCount);
})";

GLuint Compile(GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint ok = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
    if (!ok) {
        char log[1000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        throw Error(std::string("The graphics driver can't compile a shader; update the driver. ") + log);
    }
    return shader;
}

Program Link(const char* vertex, const char* fragment) {
    Program program{glCreateProgram()};
    for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program.name, shader);
        // A shader that is attached is only marked by this, and goes together with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program.name);
    GLint ok = 0;
    glGetProgramiv(program.name, GL_LINK_STATUS, &ok);
    if (!ok) throw Error("The graphics driver can't link a shader; update the driver.");
    return program;
}

// The header goes before the vertex shader only; the fragment shader has to arrive complete.
DrawProgram LinkDraw(const std::string& header, const std::string& fragment) {
    const Program program = Link((header + kDrawVertex).c_str(), fragment.c_str());
    return {program,
            program.Uniform("matrix"),
            program.Uniform("size"),
            program.Uniform("depth"),
            program.Uniform("tint"),
            program.Uniform("alpha"),
            program.Uniform("modes")};
}

}  // namespace

const DrawProgram& ProgramOf(Device& device, const Shading& shading) {
    std::string key = shading.code;
    // The zero between the names keeps them apart: "ab", "c" and "a", "bc" get different keys.
    for (const Shading::Parameter& parameter : shading.parameters)
        key += '\0' + parameter.name;
    const auto known = device.shaders.find(key);
    if (known != device.shaders.end()) return known->second;
    // If linking throws, nothing has been stored, and the next draw tries again.
    return device.shaders.emplace(std::move(key), LinkDraw(kOwnHeader, shading.code)).first->second;
}

const DrawProgram& ProgramFor(Device& device, const State& state) {
    const bool hasPicture = state.texture != TextureId::None;
    // A tint counts only with a picture, grey also without one.
    const bool toned = state.gray || (hasPicture && state.tint.a != 0);
    // The most demanding need wins: a tinted picture with an alpha test becomes Toned, whose
    // shader can do both.
    const Need need = toned ? Toned : state.alphaTest != AlphaTest::Off ? Tested : hasPicture ? Plain : Shape;
    const Between between = device.hasGradients ? Smooth : Flat;
    const Precision precision = !toned && (!device.hasColors || state.blend == Blend::Add) ? High : Low;
    DrawProgram& program = device.draw[between][precision][need];
    // Linked at its first use. The name stays 0 until that has succeeded.
    if (!program.name) {
        const std::string header = DrawHeader(between, precision, need);
        // Both shaders get the same header, for they have to agree on how `shade` is passed.
        program = LinkDraw(header, header + kDrawFragment);
    }
    return program;
}

Program LinkBlit() {
    return Link(kBlitVertex, kBlitFragment);
}

}  // namespace host::gpu
