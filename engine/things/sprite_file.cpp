/*
 * Packs sprites into one file and unpacks them singly. The constructor loads the table of places
 * and throws when it cannot be right, whereas read answers a broken sprite with false, so that one
 * bad sprite does not spoil the others. Sprites are numbered from 1, but places_ is indexed from
 * 0.
 */
#include "engine/things/sprite_file.h"

#include <cstring>
#include <limits>

#include "engine/protocol/wire.h"

namespace qn {
namespace {

constexpr std::size_t kPixels = kSpriteSize * kSpriteSize;

// Three clear pixels, two coloured ones and a clear rest become the numbers 3 and 2 and eight
// bytes of colour. A wholly clear sprite takes no bytes, and the colours of clear pixels are lost.
void pack(const SpritePixels& pixels, OutputMessage& out) {
  const auto isClear = [&](std::size_t at) { return pixels[at * 4 + 3] == 0; };
  for (std::size_t at = 0; at < kPixels;) {
    const std::size_t start = at;
    while (at < kPixels && isClear(at)) ++at;
    if (at == kPixels) break;
    const std::size_t first = at;
    while (at < kPixels && !isClear(at)) ++at;
    out.add(static_cast<std::uint16_t>(first - start));
    out.add(static_cast<std::uint16_t>(at - first));
    out.addBytes({reinterpret_cast<const char*>(&pixels[first * 4]), (at - first) * 4});
  }
}

}  // namespace

SpriteFile::SpriteFile(LargeFile file, const Dialect& dialect) : file_(std::move(file)) {
  const bool hasWideCount = dialect.has(Feature::GameSpritesU32);
  const std::size_t head = sizeof(signature_) + (hasWideCount ? sizeof(std::uint32_t) : sizeof(std::uint16_t));
  const std::string start = file_.read(0, head);
  InputMessage in(start, dialect);
  signature_ = in.get<std::uint32_t>();
  const std::size_t count = hasWideCount ? in.get<std::uint32_t>() : in.get<std::uint16_t>();
  // Checked before places_ grows, so that a false count cannot claim a huge amount of memory;
  // dividing avoids an overflow.
  if (count > (file_.size() - head) / sizeof(std::uint32_t))
    throw BrokenMessage("the file names more sprites than it has");
  places_.resize(count);
  const std::string table = file_.read(head, count * sizeof(std::uint32_t));
  if (count > 0) std::memcpy(places_.data(), table.data(), table.size());
  for (std::uint32_t place : places_)
    if (place > file_.size()) throw BrokenMessage("a sprite lies beyond the file's end");
}

bool SpriteFile::read(std::uint32_t number, SpritePixels& pixels) const {
  pixels.fill(0);
  if (number == 0 || number > places_.size()) return false;
  const std::size_t begin = places_[number - 1];
  // A sprite ends where the next begins, and the last one at the end of the file. Equal places
  // mean an empty sprite.
  const std::size_t end = number < places_.size() ? places_[number] : file_.size();
  if (begin >= end) return false;
  try {
    const std::string packed = file_.read(begin, end - begin);
    InputMessage in(packed);
    for (std::size_t at = 0; in.unread() > 0;) {
      at += in.get<std::uint16_t>();
      const std::size_t count = in.get<std::uint16_t>();
      if (at + count > kPixels) throw BrokenMessage("a sprite has too many pixels");
      std::memcpy(&pixels[at * 4], in.getBytes(count * 4).data(), count * 4);
      at += count;
    }
    return true;
  } catch (const BrokenMessage&) {
    // Runs before the broken one may already have been drawn.
    pixels.fill(0);
    return false;
  }
}

std::string SpriteFile::write(std::uint32_t signature, std::span<const SpritePixels> sprites, const Dialect& dialect) {
  OutputMessage out(dialect);
  out.add(signature);
  if (dialect.has(Feature::GameSpritesU32)) {
    out.add(static_cast<std::uint32_t>(sprites.size()));
  } else {
    if (sprites.size() > std::numeric_limits<std::uint16_t>::max()) throw BrokenMessage("too many sprites");
    out.add(static_cast<std::uint16_t>(sprites.size()));
  }
  const std::size_t table = out.size();
  // The table gets its room first, as each place is known only once the sprites before it are
  // packed. With a short count and two sprites it fills bytes 6 to 13, and the first sprite begins
  // at 14.
  out.bytes().resize(table + sprites.size() * sizeof(std::uint32_t));
  for (std::size_t i = 0; i < sprites.size(); ++i) {
    out.patch(table + i * sizeof(std::uint32_t), static_cast<std::uint32_t>(out.size()));
    pack(sprites[i], out);
  }
  return std::move(out.bytes());
}

}  // namespace qn
