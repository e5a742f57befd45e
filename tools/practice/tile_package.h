#pragma once

#include <string>
#include <unordered_map>

#include "tools/practice/picture.h"

namespace qn::art {

/// The tiles of the package crossfire-client-images, in the game's own colours and light.
class TilePackage {
 public:
  /// Throws std::runtime_error when the package is not installed.
  TilePackage();

  /// A tile by the last part of its name: "sword_1" or, for one phase or direction of it, "sword_1.112".
  /// Its outlines lean to the left, as everything in the game does. Throws for an unknown one.
  const Picture& tile(const std::string& name);
  bool has(const std::string& name) const { return bytes_.contains(withPhase(name)); }

 private:
  static std::string withPhase(const std::string& name);

  std::string content_;
  std::unordered_map<std::string, std::string_view> bytes_;
  std::unordered_map<std::string, Picture> tiles_;
};

/// One palette: soft colours, warm in the light and cool in the dark, without pure black.
Color inDaylight(Color color);

}  // namespace qn::art
