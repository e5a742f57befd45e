#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/protocol/dialect.h"
#include "engine/system/large_file.h"

namespace qn {

inline constexpr int kSpriteSize = 32;
/// Red, green, blue and opacity of each pixel, row by row.
using SpritePixels = std::array<std::uint8_t, kSpriteSize * kSpriteSize * 4>;

/// All sprites of the game in one file, each read and unpacked when it is asked for.
///
/// The file: signature, number of sprites, where each begins, then the sprites. A sprite is a list of runs: so many
/// transparent pixels, so many others, then the colours of these. What is left is transparent.
class SpriteFile {
 public:
  SpriteFile() = default;
  /// Throws BrokenMessage. GameSpritesU32 decides how wide the number of sprites is.
  SpriteFile(LargeFile file, const Dialect& dialect);

  std::uint32_t signature() const { return signature_; }
  std::size_t size() const { return places_.size(); }
  /// Sprites count from 1. False, and nothing but transparent pixels, for one that is unknown, empty or broken.
  bool read(std::uint32_t number, SpritePixels& pixels) const;

  static std::string write(std::uint32_t signature, std::span<const SpritePixels> sprites, const Dialect& dialect);

 private:
  LargeFile file_;
  std::uint32_t signature_ = 0;
  std::vector<std::uint32_t> places_;
};

}  // namespace qn
