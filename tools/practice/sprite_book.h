#pragma once

#include <map>

#include "engine/things/sprite_file.h"
#include "engine/things/thing_record.h"
#include "tools/practice/picture.h"

namespace qn::art {

/// All sprites that are made, each kept once.
class SpriteBook {
 public:
  /// Its number; 0 for a picture without anything to see.
  std::uint32_t add(const Picture& sprite);
  const std::vector<SpritePixels>& sprites() const { return sprites_; }

 private:
  std::vector<SpritePixels> sprites_;
  std::map<std::string, std::uint32_t> numbers_;
};

/// Cuts pictures of one size into the sprites of a thing, in the order in which the frames count them.
ThingFrames cut(const std::vector<Picture>& pictures, SpriteBook& book);

}  // namespace qn::art
