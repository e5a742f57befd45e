#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/image.h"

namespace qn {

/// Effects of many small pictures that drift over a widget, as ".qnps" files describe them:
///
///     effect background-effect
///       emitter:
///         texture: /particles/mote   a picture; without one, a soft dot
///         area: 0 90 100 10          where they begin, in percent of the widget: x, y, width, height
///         rate: 12                   so many each second
///         life: 4 9                  seconds, the shortest and the longest; two numbers here and below
///         direction: 250 290         degrees, clockwise from the right
///         speed: 8 20                units each second
///         size: 2 6
///         colors: #ffcc88 #ff884400  from the first to the last in the course of its life
struct Emitter {
  struct Range {
    double low = 0, high = 0;
  };
  std::string texture;
  Range x{0, 100}, y{0, 100};
  double rate = 10;
  Range life{2, 4}, direction{0, 360}, speed{10, 20}, size{4, 8};
  std::vector<Color> colors;
};

class ParticleEffects {
 public:
  static ParticleEffects& the();
  /// False, with a log line, when the file cannot be read. An effect of the same name is replaced.
  bool import(std::string_view path);
  void read(std::string_view text);
  /// Forgets all of them.
  void drop() { effects_.clear(); }
  /// None for an unknown name.
  const std::vector<Emitter>* find(std::string_view name) const;

 private:
  std::map<std::string, std::vector<Emitter>, std::less<>> effects_;
};

}  // namespace qn
