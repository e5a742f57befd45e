/*
 * Remembers map squares in blocks of 64 by 64 and turns them into small pictures for views. A
 * square comes in through set, directly or from a tile by way of learn; set marks its block as
 * changed for takeChanges and the pictures over it as stale. A view asks for pictures while it
 * paints, and a stale one is drawn anew at that moment. Files and byte strings share one format,
 * so load, save, takeChanges and merged all go through read and write. Pictures live in the shared
 * atlas and hold only for the atlas edition they were drawn in.
 */
#include "engine/view/minimap_store.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/graphics/window.h"
#include "engine/protocol/wire.h"
#include "engine/system/files.h"

namespace qn {
namespace {

constexpr std::string_view kMark = "qnmm\x01";
// A picture has 64 x 64 pixels of 4 bytes, so 16 KB.
constexpr std::size_t kMostPictures = 2000;  // 32 MB

enum Way : std::uint8_t { Known = 1, Walkable = 2, Pathable = 4, Free = Walkable | Pathable, WasFree = 8 };

}  // namespace

// The number is read as three digits to base 6, and each digit from 0 to 5 is stretched to 0 to
// 255 in steps of 51. 129 gives the digits 3, 3, 3 and so the grey 153, 153, 153; 180 gives 5, 0,
// 0, pure red. Numbers outside 1 to 215 are black, which draw takes for nothing to show.
Color minimapColor(int number) {
  const auto part = [&](int share) { return static_cast<std::uint8_t>(number / share % 6 * 51); };
  return number > 0 && number < 216 ? Color{part(36), part(6), part(1)} : Color{0, 0, 0};
}

Class& MinimapStore::type() {
  static Class c = Class::of<MinimapStore>("MinimapStore", Object::type())
                       .operation("load", &MinimapStore::load)
                       .operation("save", &MinimapStore::save)
                       .operation("clear", &MinimapStore::clear)
                       .signal(&MinimapStore::changed);
  return c;
}

// The first call makes the store, connects it to the world's tile changes and hands it to the
// world, so tiles that changed earlier are not in it.
MinimapStore& MinimapStore::explored() {
  static const Ref<MinimapStore> store = [] {
    Ref<MinimapStore> store = make<MinimapStore>();
    connect(store.get(), world().tileChanged, [map = store.get()](Tile& tile) { map->learn(tile); });
    world().setExploredMap(store.get());
    return store;
  }();
  return *store;
}

const MinimapStore::Block* MinimapStore::blockAt(int x, int y, int z) const {
  const auto found = blocks_.find(keyOf(0, x, y, z));
  return found == blocks_.end() ? nullptr : found->second.get();
}

std::optional<ExploredSquare> MinimapStore::square(const Position& position) const {
  const Block* block = blockAt(position.x / kBlock, position.y / kBlock, position.z);
  if (!block) return std::nullopt;
  // Rows lie one after another: y 31000 is row 24 of its block and x 32000 is column 0, which
  // gives index 24 * 64 + 0 = 1536.
  const Square& square = block->squares[static_cast<std::size_t>(position.y % kBlock * kBlock + position.x % kBlock)];
  // A block is made whole for its first square, so a block that exists still has squares nobody
  // has seen.
  if (!(square.ways & Known)) return std::nullopt;
  return ExploredSquare{(square.ways & Walkable) != 0, (square.ways & Pathable) != 0, square.groundSpeed, square.color,
                        (square.ways & WasFree) != 0};
}

void MinimapStore::learn(const Tile& tile) {
  // A tile without things says nothing about the square, so what was remembered stays.
  if (tile.things().empty()) return;
  // set replaces the whole square, so the old wasFree must be fetched here and passed on, or a
  // door seen open would lose it once it is shut.
  const auto before = square(tile.position());
  set(tile.position(), {tile.isWalkable(true), tile.isPathable(), static_cast<std::uint16_t>(tile.groundSpeed()),
                        tile.minimapColor(), before && before->wasFree});
}

void MinimapStore::set(const Position& position, const ExploredSquare& told) {
  if (!position.isOnMap() || position.z > kLowestFloor) return;
  const int x = position.x / kBlock, y = position.y / kBlock, z = position.z;
  std::unique_ptr<Block>& block = blocks_[keyOf(0, x, y, z)];
  if (!block) block = std::make_unique<Block>();
  Square& square = block->squares[static_cast<std::size_t>(position.y % kBlock * kBlock + position.x % kBlock)];
  // A square that is both walkable and pathable now counts as having been free, whatever the
  // caller said.
  const bool wasFree = told.wasFree || (told.isWalkable && told.isPathable);
  const Square now{static_cast<std::uint8_t>(told.minimapColor),
                   static_cast<std::uint8_t>(Known | (told.isWalkable ? Walkable : 0) |
                                             (told.isPathable ? Pathable : 0) | (wasFree ? WasFree : 0)),
                   told.groundSpeed};
  if (square == now) return;
  // Only the colour shows in pictures. A change of ways or speed still marks the block for
  // takeChanges, but redraws and signals nothing.
  const bool looksDifferent = square.color != now.color;
  square = now;
  block->isChanged = true;
  if (!looksDifferent) return;
  // One picture at each level covers this block, at the block's place halved once per level: block
  // 500 lies in picture 62 of level 3. Pictures nobody has asked for have no entry and start stale
  // anyway.
  for (int level = 0; level < kLevels; ++level)
    if (const auto picture = pictures_.find(keyOf(level, x >> level, y >> level, z)); picture != pictures_.end())
      picture->second.isStale = true;
  // One signal is enough until a view reads again; picture lowers the flag, so a burst of new
  // squares does not signal for each.
  if (!std::exchange(isTold_, true)) changed(*this);
}

// Known squares in blocks win over those in from, except that having been free is taken over from
// either side. Unknown ones are copied whole.
void MinimapStore::fillGaps(Blocks& blocks, const Blocks& from) {
  for (const auto& [key, theirs] : from) {
    std::unique_ptr<Block>& block = blocks[key];
    if (!block) block = std::make_unique<Block>();
    for (std::size_t i = 0; i < block->squares.size(); ++i)
      if (block->squares[i].ways & Known)
        block->squares[i].ways |= theirs->squares[i].ways & WasFree;
      else
        block->squares[i] = theirs->squares[i];
  }
}

void MinimapStore::clear() {
  blocks_.clear();
  forgetPictures();
  changed(*this);
}

void MinimapStore::forgetPictures() {
  // Regions are given back only to the edition they came from; after a change of edition they are
  // simply forgotten.
  if (Atlas::shared().edition() == atlasEdition_)
    for (const auto& [key, picture] : pictures_) Atlas::shared().remove(picture.region);
  pictures_.clear();
  atlasEdition_ = Atlas::shared().edition();
}

// The file: a mark, then each block: its key, and runs of equal squares.

bool MinimapStore::save(const std::string& path) const { return Files::the().write(path, write(blocks_)); }

// The marks are cleared for every block, so bytes that the caller loses are not offered again
// unless all is asked for. With no block written the result is empty and not a bare mark; read,
// and so merged, would refuse it.
std::string MinimapStore::takeChanges(bool all) {
  std::string bytes = write(blocks_, !all);
  for (const auto& [key, block] : blocks_) block->isChanged = false;
  return bytes == kMark ? std::string() : bytes;
}

std::string MinimapStore::merged(std::string_view older, std::string_view newer) {
  Blocks blocks = read(newer);
  fillGaps(blocks, read(older));
  return write(blocks);
}

std::string MinimapStore::write(const Blocks& blocks, bool onlyChanged) {
  OutputMessage out;
  out.addBytes(kMark);
  for (const auto& [key, block] : blocks) {
    if (onlyChanged && !block->isChanged) continue;
    out.add(key);
    // Runs go across row ends through all 4096 squares, unknown ones too. A block with only square
    // 1536 known is written as runs of 1536, 1 and 2559.
    for (std::size_t i = 0; i < block->squares.size();) {
      const Square& square = block->squares[i];
      std::uint16_t length = 0;
      while (i < block->squares.size() && block->squares[i] == square) ++i, ++length;
      out.add(length);
      out.add(square.color);
      out.add(square.ways);
      out.add(square.groundSpeed);
    }
  }
  return std::string(out.bytes());
}

MinimapStore::Blocks MinimapStore::read(std::string_view bytes) {
  if (!bytes.starts_with(kMark)) throw BrokenMessage("it is no map");
  InputMessage in(bytes.substr(kMark.size()));
  Blocks blocks;
  while (in.unread() > 0) {
    const auto key = in.get<std::uint32_t>();
    auto block = std::make_unique<Block>();
    for (std::size_t i = 0; i < block->squares.size();) {
      const auto length = in.get<std::uint16_t>();
      Square square;
      square.color = in.get<std::uint8_t>();
      square.ways = in.get<std::uint8_t>();
      if ((square.ways & Free) == Free) square.ways |= WasFree;  // older files do not say it
      square.groundSpeed = in.get<std::uint16_t>();
      // A run of zero would not move on, and one longer than the rest would write past the block's
      // end, so both are refused before the fill.
      if (length == 0 || length > block->squares.size() - i) throw BrokenMessage("a block has too many squares");
      std::fill_n(block->squares.begin() + static_cast<std::ptrdiff_t>(i), length, square);
      i += length;
    }
    // The bits from 28 up hold the level, which is 0 in the key of a block.
    if (key >= 1u << 28) throw BrokenMessage("a block lies nowhere");
    blocks[key] = std::move(block);
  }
  return blocks;
}

bool MinimapStore::load(const std::string& path) {
  const auto bytes = Files::the().read(path);
  if (!bytes) return false;
  try {
    // Everything is read into a local map first, so a broken file throws before clear touches the
    // present one. Blocks from a file do not count as changed.
    Blocks blocks = read(*bytes);
    clear();
    blocks_ = std::move(blocks);
    changed(*this);
    return true;
  } catch (const BrokenMessage& broken) {
    error("The map {} cannot be read: {}", path, broken.what());
    return false;
  }
}

// Pictures

Region MinimapStore::picture(int level, int x, int y, int z) {
  isTold_ = false;
  if (atlasEdition_ != Atlas::shared().edition()) forgetPictures();
  // Dropping is left to an event, and a new one is added only after the last has run. It spares
  // pictures used since the moment it was ordered.
  if (pictures_.size() > kMostPictures && (!dropping_ || dropping_->isExecuted()))
    dropping_ = addEvent(this, [this, now = clockMillis()] { dropPicturesBefore(now); });
  // A level has 1024 >> level pictures each way: 1024 at level 0, 32 at level 5.
  if (x < 0 || y < 0 || x >= 65536 / kBlock >> level || y >= 65536 / kBlock >> level) return {};
  Picture& picture = pictures_[keyOf(level, x, y, z)];
  picture.usedAt = clockMillis();
  // The flag is lowered even when the picture turns out empty, so blank land is not searched again
  // until set marks it stale.
  if (std::exchange(picture.isStale, false)) draw(picture, level, x, y, z);
  return picture.region;
}

void MinimapStore::dropPicturesBefore(std::int64_t moment) {
  const std::size_t dropped = std::erase_if(pictures_, [&](const auto& entry) {
    const Picture& picture = entry.second;
    if (picture.usedAt >= moment) return false;
    if (atlasEdition_ == Atlas::shared().edition()) Atlas::shared().remove(picture.region);
    return true;
  });
  if (dropped > 0) Window::the().repaintNeeded();  // a view may still show one that it painted long ago
}

// At level 2 a picture gathers 4 by 4 blocks, each filling 16 by 16 pixels, and pixel 3 of a block
// takes its colour from square 3 * 4 + 2 = 14. Pixels without a colour stay fully transparent.
void MinimapStore::draw(Picture& picture, int level, int x, int y, int z) const {
  std::vector<std::uint8_t> pixels(kBlock * kBlock * 4);
  bool isEmpty = true;
  // Of the squares that share a pixel, one in the middle stands for all.
  const int across = 1 << level, part = kBlock >> level;
  for (int by = 0; by < across; ++by)
    for (int bx = 0; bx < across; ++bx) {
      const Block* block = blockAt((x << level) + bx, (y << level) + by, z);
      if (!block) continue;
      for (int py = 0; py < part; ++py)
        for (int px = 0; px < part; ++px) {
          const int sx = (px << level) + across / 2, sy = (py << level) + across / 2;
          const Color color = minimapColor(block->squares[static_cast<std::size_t>(sy * kBlock + sx)].color);
          if (color == Color{0, 0, 0}) continue;
          std::uint8_t* pixel = &pixels[static_cast<std::size_t>((by * part + py) * kBlock + bx * part + px) * 4];
          pixel[0] = color.r, pixel[1] = color.g, pixel[2] = color.b, pixel[3] = 255;
          isEmpty = false;
        }
    }
  Atlas::shared().remove(picture.region);
  picture.region = isEmpty ? Region() : Atlas::shared().add({kBlock, kBlock}, pixels.data());
}

}  // namespace qn
