/*
 * Builds the OpenGL programs that draw batches of quads, and makes one of them current together
 * with its textures, uniforms and blending. A fragment program is joined from a common start, the
 * shader's own code and a common end, with two constants in front that choose the variant. A
 * caller asks needOf for the variant of each quad, then passes the richest one to use(). Programs
 * are cached by shader number and variant, and built again when the shader's version changes.
 * Everything but needOf requires a current OpenGL context.
 */
#include "engine/graphics/programs.h"

#include <epoxy/gl.h>

#include <cmath>

#include "engine/base/log.h"
#include "engine/graphics/png.h"
#include "engine/graphics/shaders.h"
#include "engine/system/files.h"

namespace qn {

namespace {

// The locations must match the attributes that the Renderer's constructor sets up. Heights are not
// turned over: y 0 lands in the framebuffer's first row, which OpenGL counts as the lowest. For
// aligned quads, 10 units at scale 1.25 are 12.5 pixels, and floor(13.01) puts them at 13.
constexpr const char* kVertexCode = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel_;
layout(location = 2) in vec4 part_;
layout(location = 3) in uint page_;
layout(location = 4) in uint flags_;
layout(location = 5) in vec4 tint_;
uniform float scale;
uniform vec2 resolution;
out vec2 texel;
out vec4 tint;
flat out vec4 part;
flat out float layer;
flat out uint flags;
void main() {
  vec2 pixel = position * scale;
  // The hundredth keeps both edges of a letter on the same side of a half.
  if ((flags_ & 4u) != 0u) pixel = floor(pixel + 0.51);
  gl_Position = vec4(pixel / resolution * 2.0 - 1.0, 0.0, 1.0);
  texel = texel_;
  part = part_;
  layer = page_ >= 32768u ? 0.0 : float(page_);
  flags = flags_;
  tint = tint_;
}
)";

// Textures hold colours multiplied by their alpha, and so does what goes to the screen.
constexpr const char* kFragmentStart = R"(
in vec2 texel;
in vec4 tint;
flat in vec4 part;
flat in float layer;
flat in uint flags;
uniform sampler2DArray pages;
uniform sampler2D extra0, extra1;
uniform float time;
uniform vec2 resolution;
out vec4 result;
vec4 sampled(vec2 at) {
  at = clamp(at, part.xy + 0.5, part.zw - 0.5);
  return textureLod(pages, vec3(at / vec2(textureSize(pages, 0).xy), layer), 0.0);
}
vec4 pictureAt(vec2 at) {
  vec2 step = vec2(length(vec2(dFdx(texel.x), dFdy(texel.x))), length(vec2(dFdx(texel.y), dFdy(texel.y))));
  if (!PICTURES || (flags & 1u) != 0u) return tint;
  if ((flags & 2u) != 0u) at = floor(at) + 0.5;
  // Made smaller, no pixel of the picture is passed over: four places are seen, else one. As a loop, since a processor
  // that draws alone runs all that stands in branches.
  bool smaller = EVERYTHING && max(step.x, step.y) > 1.2;
  int places = smaller ? 4 : 1;
  vec4 color = vec4(0.0);
  for (int i = 0; i < places; ++i)
    color += sampled(smaller ? at + step * (vec2(i & 1, i >> 1) * 0.5 - 0.25) : at);
  color /= float(places);
  if (color.a > 0.0) color.rgb /= color.a;
  if (EVERYTHING && (flags & 8u) != 0u) color.a = pow(color.a, mix(1.0, 0.7, dot(tint.rgb, vec3(0.3, 0.6, 0.1))));
  if (EVERYTHING && (flags & 16u) != 0u) {
    vec2 inside = min(at - part.xy, part.zw - at) / max(step, 0.001);
    color.a *= clamp(min(inside.x, inside.y), 0.0, 1.0);
  }
  return color * tint;
}
vec4 picture() { return pictureAt(texel); }
)";

constexpr const char* kFragmentEnd = R"(
void main() {
  vec4 color = paint();
  result = vec4(color.rgb * color.a, color.a);
}
)";

// Returns a shader even if it does not compile. The log is appended to `failure`, and linking then
// fails, which is where the error is reported.
unsigned compiled(unsigned kind, const std::string& code, std::string& failure) {
  const unsigned shader = glCreateShader(kind);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (!good) {
    char log[1024] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    failure += log;
  }
  return shader;
}

// Returns a texture name even when there is no picture, so that the textures after it keep their
// places and units.
unsigned repeatingTexture(const std::string& path) {
  unsigned texture = 0;
  glGenTextures(1, &texture);
  const auto file = Files::the().read(path);
  std::string why = "the file cannot be read";
  const auto picture = file ? readPng(*file, &why) : std::nullopt;
  if (!picture) {
    warning("no picture {} for a shader: {}", path, why);
    return texture;
  }
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture->size.width, picture->size.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               picture->rgba.data());
  // The default filter wants mipmaps, and with none uploaded the texture would be incomplete. The
  // wrapping is left at OpenGL's default, which repeats.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  return texture;
}

/// None when the code has errors.
unsigned linked(const Shaders::Shader& shader, Programs::Need need) {
  // The version has to be the first line of the code. As the two are constants, the compiler can
  // drop the branches that a variant never takes.
  const std::string start = fmt::format("#version 330 core\nconst bool PICTURES = {}, EVERYTHING = {};",
                                        need != Programs::Need::Colors, need == Programs::Need::Everything);
  std::string failure;
  const unsigned program = glCreateProgram();
  for (unsigned part : {compiled(GL_VERTEX_SHADER, kVertexCode, failure),
                        compiled(GL_FRAGMENT_SHADER, start + kFragmentStart + shader.code + kFragmentEnd, failure)}) {
    glAttachShader(program, part);
    // Only marks the shader: it lives on while it is attached and goes with the program.
    glDeleteShader(part);
  }
  glLinkProgram(program);
  int good = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &good);
  if (good) return program;
  error("the shader \"{}\" has errors: {}", shader.name, failure);
  glDeleteProgram(program);
  return 0;
}

}  // namespace

// Reads flags and shader from the first vertex only, so all four must agree. Plain is tested ahead
// of the other flags because the fragment program, too, returns the tint before it looks at them.
Programs::Need Programs::needOf(const Vertex* quad, float scale) {
  if (quad->shader) return Need::Everything;
  if (quad->flags & Vertex::Plain) return Need::Colors;
  if ((quad->flags & (Vertex::Aligned | Vertex::Letter | Vertex::Turned)) || !isUpright(quad)) return Need::Everything;
  // A little below the fragment program's own limit, for rounding.
  const float mostTexels = 1.1f * scale;
  // Corners 0 and 2 are opposite, which gives the extent only for upright quads; others have
  // returned above. At scale 2 the limit is 2.2 texels a unit: 64 texels over 32 units pass as
  // Pictures, but over 25 units they exceed 55 and need Everything.
  const bool isSmaller = std::abs(quad[2].u - quad[0].u) > mostTexels * std::abs(quad[2].x - quad[0].x) ||
                         std::abs(quad[2].v - quad[0].v) > mostTexels * std::abs(quad[2].y - quad[0].y);
  return isSmaller ? Need::Everything : Need::Pictures;
}

Programs::~Programs() {
  for (auto& [key, program] : programs_) release(program);
}

// Leaves the entry as if new. One that was never built has the name 0 and no extras, so nothing is
// deleted for it.
void Programs::release(Program& program) {
  if (program.name) glDeleteProgram(program.name);
  if (!program.extras.empty()) glDeleteTextures(static_cast<int>(program.extras.size()), program.extras.data());
  program = {};
}

const Programs::Program& Programs::programOf(std::uint8_t number, Need need) {
  const Shaders::Shader& shader = Shaders::the().get(number);
  Program& program = programs_[{number, need}];
  if (program.version != shader.version) {
    release(program);
    program.name = linked(shader, need);
    // Kept even when linking failed, so that a faulty shader is compiled and reported once for
    // each version and not at every batch.
    program.version = shader.version;
    if (program.name) {
      program.scale = glGetUniformLocation(program.name, "scale");
      program.resolution = glGetUniformLocation(program.name, "resolution");
      program.time = glGetUniformLocation(program.name, "time");
      // glUniform writes to the current program, so it is made current first. The program
      // remembers these texture units, which are the ones that use() binds to.
      glUseProgram(program.name);
      glUniform1i(glGetUniformLocation(program.name, "pages"), 0);
      glUniform1i(glGetUniformLocation(program.name, "extra0"), 1);
      glUniform1i(glGetUniformLocation(program.name, "extra1"), 2);
      for (const std::string& path : shader.textures) program.extras.push_back(repeatingTexture(path));
    }
  }
  // A shader with errors is replaced by number 0 in the same variant. Number 0 itself is returned
  // in any case, which ends the recursion.
  return program.name || !number ? program : programOf(0, need);
}

void Programs::use(const DrawList::Batch& batch, Need need, Size target, std::int64_t time) {
  const Program& program = programOf(batch.shader, need);
  glUseProgram(program.name);
  glUniform1f(program.scale, batch.scale);
  glUniform2f(program.resolution, static_cast<float>(target.width), static_cast<float>(target.height));
  // Starts again every hour, since a float loses its fine steps as it grows: 3,600,500 ms becomes
  // 0.5 s.
  if (program.time >= 0) glUniform1f(program.time, static_cast<float>(time % 3'600'000) / 1000.f);
  // Two at most, as the fragment code declares only extra0 and extra1.
  for (unsigned i = 0; i < program.extras.size() && i < 2; ++i) {
    glActiveTexture(GL_TEXTURE1 + i);
    glBindTexture(GL_TEXTURE_2D, program.extras[i]);
  }
  // Back to unit 0, where `pages` looks, before the batch's own texture is bound.
  glActiveTexture(GL_TEXTURE0);
  // A negative page stands for no texture, and the atlas is then not touched.
  glBindTexture(GL_TEXTURE_2D_ARRAY, batch.page < 0 ? 0 : batch.atlas->textureOf(batch.page));
  // Multiplying gives source times ground: 0.5 on 0.8 makes 0.4. Otherwise the source is already
  // multiplied by its alpha: white at alpha 0.5 over 0.2 makes 0.5 + 0.2 * 0.5 = 0.6.
  glBlendFunc(batch.multiplies ? GL_DST_COLOR : GL_ONE, batch.multiplies ? GL_ZERO : GL_ONE_MINUS_SRC_ALPHA);
}

}  // namespace qn
