#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/things/definitions.h"
#include "tools/practice/sprite_book.h"
#include "tools/practice/table.h"

namespace qn::art {

class TilePackage;

/// All things of the practice world with their sprites, made from things.txt, creatures.txt and the package's tiles.
class Catalogue {
 public:
  Catalogue(const std::vector<Row>& things, const std::vector<Row>& creatures, TilePackage& tiles);

  const Definitions& definitions() const { return definitions_; }
  const SpriteBook& sprites() const { return sprites_; }

  /// The item of this name; the first of several. Throws for an unknown one.
  std::uint16_t item(const std::string& name) const;

 private:
  void addThing(const Row& row, TilePackage& tiles);
  void addGround(const Row& row, TilePackage& tiles);
  void addWall(const Row& row, TilePackage& tiles);
  void addRoof(const Row& row);
  void addRocks(const Row& row, TilePackage& tiles);
  void addMissile(const Row& row, TilePackage& tiles);
  void addRace(const Row& row);
  void add(ThingRecord record, ThingCategory category = ThingCategory::Item);

  Definitions definitions_;
  SpriteBook sprites_;
  std::map<std::string, std::uint16_t> names_;
  std::set<std::pair<ThingCategory, std::uint16_t>> taken_;
};

}  // namespace qn::art
