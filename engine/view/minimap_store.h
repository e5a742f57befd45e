#pragma once

#include <array>
#include <map>
#include <memory>

#include "engine/base/event_loop.h"
#include "engine/game/world.h"
#include "engine/graphics/atlas.h"

namespace qn {

/// The colours of the minimap: 0 is unknown, the others 36 r + 6 g + b with parts from 0 to 5.
Color minimapColor(int number);

/// A map of squares with their colours and how they are walked: all that the character has ever seen, or one that was
/// made by others. Kept in blocks of neighbours, as pictures too.
class MinimapStore : public ExploredMap {
  OBJECT(MinimapStore)
 public:
  /// The one that grows while somebody plays; paths out of sight lead over it.
  static MinimapStore& explored();

  std::optional<ExploredSquare> square(const Position& position) const override;
  void set(const Position& position, const ExploredSquare& square);
  /// As the character sees it now.
  void learn(const Tile& tile);
  bool isEmpty() const { return blocks_.empty(); }
  void clear();
  /// A whole file, or false and the map as it was.
  bool load(const std::string& path);
  bool save(const std::string& path) const;
  /// The blocks that have changed since the last call, or all, as the bytes of a file; empty when there are none.
  std::string takeChanges(bool all = false);
  /// Merges two files; the newer one wins where both know a square. From any thread; throws BrokenMessage.
  static std::string merged(std::string_view older, std::string_view newer);

  // For views. At level 0 a picture shows a block, a pixel each square; each further level shows twice as many squares
  // in width and height.

  static constexpr int kBlock = 64, kLevels = 6;
  /// Empty where nothing is known. Counted in pictures of the level from the map's corner.
  Region picture(int level, int x, int y, int z);

  Signal<"onMapChange", MinimapStore&> changed;

 private:
  struct Square {
    std::uint8_t color = 0;
    std::uint8_t ways = 0;  // 1: known, 2: can be walked on, 4: paths may cross it, 8: was free once
    std::uint16_t groundSpeed = 0;
    friend bool operator==(const Square&, const Square&) = default;
  };
  struct Block {
    std::array<Square, kBlock * kBlock> squares;
    bool isChanged = false;
  };
  struct Picture {
    Region region;
    bool isStale = true;
    std::int64_t usedAt = 0;  // by the clock
  };
  using Blocks = std::map<std::uint32_t, std::unique_ptr<Block>>;

  static std::uint32_t keyOf(int level, int x, int y, int z) {
    return static_cast<std::uint32_t>(level << 28 | z << 24 | y << 12 | x);
  }
  const Block* blockAt(int x, int y, int z) const;
  static Blocks read(std::string_view bytes);
  static std::string write(const Blocks& blocks, bool onlyChanged = false);
  static void fillGaps(Blocks& blocks, const Blocks& from);
  void draw(Picture& picture, int level, int x, int y, int z) const;
  void forgetPictures();
  /// Once nothing is being painted: what was painted meanwhile would show other pictures in their places.
  void dropPicturesBefore(std::int64_t moment);

  Blocks blocks_;
  std::map<std::uint32_t, Picture> pictures_;
  Ref<Event> dropping_;
  int atlasEdition_ = 0;
  bool isTold_ = false;  // a change was signalled since it was last read
};

}  // namespace qn
