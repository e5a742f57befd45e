#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace qn {

/// Named ways to colour a picture: fragment programs that a painter or a batch asks for by name. Each is GLSL with a
/// function `vec4 paint()` that gives the colour of one pixel, alpha apart; it may use
///
///     vec4 picture()              what would be seen without it: the picture in its tint
///     vec4 pictureAt(vec2 texel)  the same, elsewhere in the picture
///     vec2 texel, vec4 part       where this pixel lies in the texture, and the picture's rectangle there
///     vec4 tint                   the colour that the painter gave
///     float time                  seconds, running
///     vec2 resolution             the target's size in pixels
///     sampler2D extra0, extra1    the pictures added to the shader, from 0 to 1
class Shaders {
 public:
  static Shaders& the();

  /// Replaces one of the same name. Errors in the code show in the log when it is first used; it then paints plainly.
  void add(const std::string& name, std::string code);
  /// A further picture for its code, by its resource path: the first is extra0, the second extra1. It repeats
  /// endlessly.
  void addTexture(const std::string& name, const std::string& imagePath);
  /// An outfit that it paints keeps the sprites' own colours.
  void leaveOutOutfitColors(const std::string& name) {
    if (const std::uint8_t number = numberOf(name)) shaders_[number].drawsOutfitColors = false;
  }
  void clear();

  /// The number that quads carry; 0, which paints plainly, for a name that no shader bears.
  std::uint8_t numberOf(std::string_view name) const;
  /// Whether its code uses the time: what it paints is to be drawn again every kPeriod milliseconds.
  bool isMoving(std::uint8_t number) const { return get(number).isMoving; }
  bool isMoving(std::string_view name) const { return isMoving(numberOf(name)); }
  static constexpr int kPeriod = 33;

  struct Shader {
    std::string name, code;
    std::vector<std::string> textures;
    bool isMoving = false;
    int version = 0;  // another one: compile again
    bool drawsOutfitColors = true;
  };
  /// For the renderer; number 0 is the plain one.
  const Shader& get(std::uint8_t number) const { return shaders_[number < shaders_.size() ? number : 0]; }

 private:
  Shaders();
  std::vector<Shader> shaders_;
  int version_ = 0;
};

}  // namespace qn
