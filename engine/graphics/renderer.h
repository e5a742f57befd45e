#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/graphics/atlas.h"

namespace qn {

/// A picture that is drawn into: the map before a shader changes it, a screenshot. Shown like any other picture, by
/// its region in the atlas that its quads use.
class Framebuffer {
 public:
  Framebuffer(Atlas& atlas, Size pixels);
  ~Framebuffer();
  Framebuffer(const Framebuffer&) = delete;
  Framebuffer& operator=(const Framebuffer&) = delete;

  Size size() const { return size_; }
  const Region& region() const { return region_; }
  unsigned name() const { return framebuffer_; }

 private:
  Atlas& atlas_;
  int edition_;
  Size size_;
  Region region_;
  unsigned framebuffer_ = 0;
};

/// Sends quads to the graphics card: one call for all that follow each other with the same texture and shader, which
/// is nearly everything. Made once for each OpenGL context; everybody who draws there uses it.
class Renderer {
 public:
  Renderer();
  ~Renderer();
  Renderer(const Renderer&) = delete;
  Renderer& operator=(const Renderer&) = delete;

  /// What is drawn from now on goes there: none for the window, whose size is then given.
  void setTarget(const Framebuffer* target, Size windowPixels = {});
  Size targetSize() const { return targetSize_; }
  void clear(Color color);
  /// What is drawn from now on multiplies the colours that are there, as light does, instead of covering them.
  void setMultiplying(bool on);
  /// `scale`: target pixels for each unit; `offset`, in target pixels, moves everything.
  void draw(std::span<const Vertex> quads, Atlas& atlas, float scale, float offsetX = 0, float offsetY = 0);

  /// Fills a picture of the window's size with what is drawn there.
  void copyWindow(const Framebuffer& to);
  /// The target's pixels, four bytes each, from the top.
  std::vector<std::uint8_t> read(const Rect& part) const;
  /// Calls to the graphics card since the last clear.
  int drawCalls() const { return drawCalls_; }

 private:
  struct Program {
    unsigned name = 0;
    int version = -1;
    int view = -1, target = -1, time = -1;
    std::vector<unsigned> extras;  // textures of its own
  };
  const Program& programOf(std::uint8_t shader);
  static void release(Program& program);
  static unsigned compile(const std::string& code, const std::string& name);
  void needIndices(std::size_t quads);

  std::array<Program, 256> programs_;
  unsigned vertexArray_ = 0, vertices_ = 0, indices_ = 0;
  std::size_t indexedQuads_ = 0;
  Size targetSize_;
  bool toWindow_ = true;
  int drawCalls_ = 0;
};

}  // namespace qn
