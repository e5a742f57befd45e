#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/graphics/draw_list.h"

namespace qn {

/// The shaders as the graphics card runs them, each compiled when it is first used.
class Programs {
 public:
  /// The shader variant that a batch needs. A software renderer pays for each feature at every pixel, so a batch gets
  /// the cheapest variant that serves its quads; a richer one would give the same pixels.
  enum class Need : std::uint8_t {
    Colors,
    Pictures,  // upright, and not made smaller
    Everything,
  };
  static Need needOf(const Vertex* quad, float scale);

  Programs() = default;
  ~Programs();
  Programs(const Programs&) = delete;
  Programs& operator=(const Programs&) = delete;

  /// What is drawn next has the batch's shader, texture and blending. `time` is in milliseconds.
  void use(const DrawList::Batch& batch, Need need, Size target, std::int64_t time);

 private:
  struct Program {
    unsigned name = 0;
    int version = -1;
    int scale = -1, resolution = -1, time = -1;
    std::vector<unsigned> extras;  // textures of its own
  };
  const Program& programOf(std::uint8_t shader, Need need);
  static void release(Program& program);

  std::map<std::pair<std::uint8_t, Need>, Program> programs_;
};

}  // namespace qn
