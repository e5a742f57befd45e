#include "engine/graphics/renderer.h"

#include <epoxy/gl.h>

#include <cstddef>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/driver_time.h"
#include "engine/graphics/dry_drawing.h"
#include "engine/graphics/png.h"
#include "engine/graphics/shaders.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr const char* kVertexCode = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel_;
layout(location = 2) in vec4 part_;
layout(location = 3) in uint page_;
layout(location = 4) in uint flags_;
layout(location = 5) in vec4 tint_;
uniform vec3 view;    // scale, offset
uniform vec3 target;  // size, and -1 for a window, whose first row is its lowest
out vec2 texel;
out vec4 tint;
flat out vec4 part;
flat out float layer;
flat out uint flags;
void main() {
  vec2 pixel = position * view.x + view.yz;
  // The hundredth keeps both edges of a letter on the same side of a half.
  if ((flags_ & 4u) != 0u) pixel = floor(pixel + 0.51);
  gl_Position = vec4((pixel / target.xy * 2.0 - 1.0) * vec2(1.0, target.z), 0.0, 1.0);
  texel = texel_;
  part = part_;
  layer = page_ >= 32768u ? 0.0 : float(page_);
  flags = flags_;
  tint = tint_;
}
)";

// Textures hold colours multiplied by their alpha, and so does what goes to the screen.
constexpr const char* kFragmentStart = R"(#version 330 core
in vec2 texel;
in vec4 tint;
flat in vec4 part;
flat in float layer;
flat in uint flags;
uniform sampler2DArray pages;
uniform sampler2D extra0, extra1;
uniform float time;
uniform vec3 target;
out vec4 result;
#define resolution target.xy
vec4 sampled(vec2 at) {
  at = clamp(at, part.xy + 0.5, part.zw - 0.5);
  return textureLod(pages, vec3(at / vec2(textureSize(pages, 0).xy), layer), 0.0);
}
vec4 pictureAt(vec2 at) {
  bool plain = (flags & 1u) != 0u;
  vec2 step = vec2(length(vec2(dFdx(texel.x), dFdy(texel.x))), length(vec2(dFdx(texel.y), dFdy(texel.y))));
  if ((flags & 2u) != 0u) at = floor(at) + 0.5;
  // Made smaller, no pixel of the picture is passed over: four places are seen, else one. As a loop, since a processor
  // that draws alone runs all that stands in branches.
  bool smaller = max(step.x, step.y) > 1.2;
  int places = plain ? 0 : smaller ? 4 : 1;
  vec4 color = vec4(0.0);
  for (int i = 0; i < places; ++i)
    color += sampled(smaller ? at + step * (vec2(i & 1, i >> 1) * 0.5 - 0.25) : at);
  if (plain) return tint;
  color /= float(places);
  if (color.a > 0.0) color.rgb /= color.a;
  if ((flags & 8u) != 0u) color.a = pow(color.a, mix(1.0, 0.7, dot(tint.rgb, vec3(0.3, 0.6, 0.1))));
  if ((flags & 16u) != 0u) {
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
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  return texture;
}

}  // namespace

Framebuffer::Framebuffer(Atlas& atlas, Size pixels)
    : atlas_(atlas), edition_(atlas.edition()), size_(pixels), region_(atlas.addTarget(pixels)) {
  glGenFramebuffers(1, &framebuffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, atlas.textureOf(region_.page), 0, 0);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Framebuffer::~Framebuffer() {
  if (atlas_.edition() != edition_) return;  // it went with the window
  atlas_.remove(region_);
  glDeleteFramebuffers(1, &framebuffer_);
}

Renderer::Renderer() {
  glGenVertexArrays(1, &vertexArray_);
  glGenBuffers(1, &vertices_);
  glGenBuffers(1, &indices_);
  glBindVertexArray(vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
  constexpr int stride = sizeof(Vertex);
  const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 2, GL_FLOAT, false, stride, at(offsetof(Vertex, x)));
  glVertexAttribPointer(1, 2, GL_FLOAT, false, stride, at(offsetof(Vertex, u)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_SHORT, false, stride, at(offsetof(Vertex, left)));
  glVertexAttribIPointer(3, 1, GL_UNSIGNED_SHORT, stride, at(offsetof(Vertex, page)));
  glVertexAttribIPointer(4, 1, GL_UNSIGNED_BYTE, stride, at(offsetof(Vertex, flags)));
  glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, true, stride, at(offsetof(Vertex, color)));
  for (unsigned i = 0; i < 6; ++i) glEnableVertexAttribArray(i);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

Renderer::~Renderer() {
  for (Program& program : programs_) release(program);
  glDeleteBuffers(1, &indices_);
  glDeleteBuffers(1, &vertices_);
  glDeleteVertexArrays(1, &vertexArray_);
}

void Renderer::setTarget(const Framebuffer* target, Size windowPixels) {
  DriverTime measured;
  glBindFramebuffer(GL_FRAMEBUFFER, target ? target->name() : 0);
  targetSize_ = target ? target->size() : windowPixels;
  toWindow_ = !target;
  glViewport(0, 0, targetSize_.width, targetSize_.height);
}

void Renderer::clear(Color color) {
  DriverTime measured;
  const float a = color.a / 255.f;
  glClearColor(color.r / 255.f * a, color.g / 255.f * a, color.b / 255.f * a, a);
  if (!DryDrawing::isOn) glClear(GL_COLOR_BUFFER_BIT);
  drawCalls_ = 0;
}

void Renderer::copyWindow(const Framebuffer& to) {
  if (DryDrawing::isOn) return;
  DriverTime measured;
  const auto [width, height] = to.size();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.name());
  // A window's first row is its lowest.
  glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Renderer::setMultiplying(bool on) {
  if (on)
    glBlendFunc(GL_DST_COLOR, GL_ZERO);
  else
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

unsigned Renderer::compile(const std::string& code, const std::string& name) {
  std::string failure;
  const unsigned program = glCreateProgram();
  for (unsigned shader : {compiled(GL_VERTEX_SHADER, kVertexCode, failure),
                          compiled(GL_FRAGMENT_SHADER, kFragmentStart + code + kFragmentEnd, failure)}) {
    glAttachShader(program, shader);
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  int good = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &good);
  if (good) return program;
  error("the shader \"{}\" has errors: {}", name, failure);
  glDeleteProgram(program);
  return 0;
}

void Renderer::release(Program& program) {
  if (program.name) glDeleteProgram(program.name);
  if (!program.extras.empty()) glDeleteTextures(static_cast<int>(program.extras.size()), program.extras.data());
  program = {};
}

const Renderer::Program& Renderer::programOf(std::uint8_t number) {
  const Shaders::Shader& shader = Shaders::the().get(number);
  Program& program = programs_[number];
  if (program.version != shader.version) {
    release(program);
    program.name = compile(shader.code, shader.name);
    program.version = shader.version;
    if (program.name) {
      program.view = glGetUniformLocation(program.name, "view");
      program.target = glGetUniformLocation(program.name, "target");
      program.time = glGetUniformLocation(program.name, "time");
      glUseProgram(program.name);
      glUniform1i(glGetUniformLocation(program.name, "pages"), 0);
      glUniform1i(glGetUniformLocation(program.name, "extra0"), 1);
      glUniform1i(glGetUniformLocation(program.name, "extra1"), 2);
      for (const std::string& path : shader.textures) program.extras.push_back(repeatingTexture(path));
    }
  }
  return program.name || !number ? program : programOf(0);
}

void Renderer::needIndices(std::size_t quads) {
  if (quads <= indexedQuads_) return;
  indexedQuads_ = std::max(quads, indexedQuads_ * 2);
  std::vector<std::uint32_t> indices;
  indices.reserve(indexedQuads_ * 6);
  for (std::uint32_t first = 0; first < indexedQuads_ * 4; first += 4)
    for (std::uint32_t corner : {0, 1, 2, 2, 3, 0}) indices.push_back(first + corner);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
}

void Renderer::draw(std::span<const Vertex> quads, Atlas& atlas, float scale, float offsetX, float offsetY) {
  if (quads.empty() || targetSize_.isEmpty()) return;
  DriverTime measured;
  atlas.upload();
  if (DryDrawing::isOn) return;
  glBindVertexArray(vertexArray_);
  glBindBuffer(GL_ARRAY_BUFFER, vertices_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(quads.size_bytes()), quads.data(), GL_STREAM_DRAW);
  needIndices(quads.size() / 4);

  const auto textureOf = [](const Vertex& v) { return Atlas::isOwnTexture(v.page) ? v.page : 0; };
  for (std::size_t first = 0; first < quads.size();) {
    const Vertex& start = quads[first];
    // A plain quad fits to any texture.
    bool decided = !(start.flags & Vertex::Plain);
    int texture = textureOf(start);
    std::size_t end = first + 4;
    for (; end < quads.size() && quads[end].shader == start.shader; end += 4) {
      if (quads[end].flags & Vertex::Plain) continue;
      if (!decided) {
        texture = textureOf(quads[end]);
        decided = true;
      } else if (textureOf(quads[end]) != texture) {
        break;
      }
    }
    const unsigned pages = atlas.textureOf(texture);
    if (decided && !pages) {  // the picture was removed
      first = end;
      continue;
    }
    const Program& program = programOf(start.shader);
    glUseProgram(program.name);
    glUniform3f(program.view, scale, offsetX, offsetY);
    glUniform3f(program.target, static_cast<float>(targetSize_.width), static_cast<float>(targetSize_.height),
                toWindow_ ? -1.f : 1.f);
    if (program.time >= 0) glUniform1f(program.time, static_cast<float>(clockMillis() % 3'600'000) / 1000.f);
    for (unsigned i = 0; i < program.extras.size() && i < 2; ++i) {
      glActiveTexture(GL_TEXTURE1 + i);
      glBindTexture(GL_TEXTURE_2D, program.extras[i]);
    }
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, pages);
    glDrawElements(GL_TRIANGLES, static_cast<int>((end - first) / 4 * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first / 4 * 6 * sizeof(std::uint32_t)));
    ++drawCalls_;
    first = end;
  }
}

std::vector<std::uint8_t> Renderer::read(const Rect& part) const {
  const Rect area = part.intersection({0, 0, targetSize_.width, targetSize_.height});
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(area.width) * area.height * 4);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(area.x, toWindow_ ? targetSize_.height - area.bottom() : area.y, area.width, area.height, GL_RGBA,
               GL_UNSIGNED_BYTE, pixels.data());
  if (toWindow_)
    for (int top = 0, bottom = area.height - 1; top < bottom; ++top, --bottom)
      std::swap_ranges(pixels.begin() + static_cast<std::ptrdiff_t>(top) * area.width * 4,
                       pixels.begin() + static_cast<std::ptrdiff_t>(top + 1) * area.width * 4,
                       pixels.begin() + static_cast<std::ptrdiff_t>(bottom) * area.width * 4);
  return pixels;
}

}  // namespace qn
