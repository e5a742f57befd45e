/*
 * Turns table rows into the definitions and sprites of the practice world. The constructor picks a
 * maker for each row by its section; the makers draw or load pictures, cut them into the one
 * sprite book and pass finished records to add, which guards the ids and files the names. Walls,
 * rocks, roofs and ground borders take a run of consecutive ids in which the offset tells the
 * piece, so the order of their pictures matters. A failure ends the construction with an error
 * that names the row.
 */
#include "tools/practice/catalogue.h"

#include <fmt/format.h>

#include <stdexcept>

#include "tools/practice/grounds.h"
#include "tools/practice/looks.h"
#include "tools/practice/tile_package.h"
#include "tools/practice/town.h"
#include "tools/practice/traits.h"

namespace qn::art {
namespace {

/// How often a stack's thing is drawn, by what the stack holds (see stackPattern).
constexpr int kPiles[8] = {1, 2, 3, 4, 5, 7, 9, 12};

/// Pictures of a growing pile: a single thing, then ever more of them.
std::vector<Picture> piles(const Picture& single) {
  std::vector<Picture> pictures;
  for (int count : kPiles) {
    Picture pile(single.width, single.height);
    for (int i = 0; i < count; ++i) {
      // The later ones lie in front.
      const double spread = count == 1 ? 0 : 4 + count * 0.5;
      const int x = int((noiseAt(i, 1, 31) - 0.5) * 2 * spread);
      // y grows with i, which puts the later ones in front. For 2 things the spread is 5: the
      // first moves up 3 pixels, the second none. A lone thing has a spread of 0 and stays as
      // drawn.
      const int y = int((double(i) / count - 0.5) * 1.4 * spread);
      paint(pile, single, x, y);
    }
    pictures.push_back(std::move(pile));
  }
  return pictures;
}

/// Four by four squares of one kind.
ThingFrames cutPattern(const Picture& country, SpriteBook& book) {
  std::vector<Picture> squares;
  for (int y = 0; y < country.height; y += kSpriteSize)
    for (int x = 0; x < country.width; x += kSpriteSize)
      squares.push_back(cropped(country, x, y, kSpriteSize, kSpriteSize));
  ThingFrames frames = cut(squares, book);
  frames.patternsX = frames.patternsY = 4;
  return frames;
}

/// A wall with a hole that the door fills.
Picture doorway(Picture wall, const Picture& door) {
  // The test of the pixel beneath spares the lowest pixel of the door in each column, so the wall
  // keeps a line at the door's foot.
  for (int y = 0; y < wall.height; ++y)
    for (int x = 0; x < wall.width; ++x)
      if (door.get(x, y).a > 0 && door.get(x, y + 1).a > 0) wall.set(x, y, kClear);
  return wall;
}

/// A connection that arrives mirrored: east and west change places.
int mirroredNear(int near) { return (near & 5) | (near & 2) << 2 | (near & 8) >> 2; }

}  // namespace

Catalogue::Catalogue(const std::vector<Row>& things, const std::vector<Row>& creatures, TilePackage& tiles) {
  using Maker = void (Catalogue::*)(const Row&, TilePackage&);
  const std::map<std::string, Maker> makers = {{"Grounds", &Catalogue::addGround},
                                               {"Walls", &Catalogue::addWall},
                                               {"Rocks", &Catalogue::addRocks},
                                               {"Missiles", &Catalogue::addMissile}};
  definitions_.revision = 1;
  for (const Row& row : things) {
    try {
      const auto maker = makers.find(row.section);
      if (maker != makers.end())
        (this->*maker->second)(row, tiles);
      else if (row.section == "Roofs")
        addRoof(row);
      else
        addThing(row, tiles);
    } catch (const std::exception& failure) {
      throw std::runtime_error(fmt::format("things.txt, line {}: {}", row.line, failure.what()));
    }
  }
  for (const Row& row : creatures) {
    try {
      if (row.section == "Races")
        addRace(row);
      else
        add(makeLook(row, tiles, sprites_), ThingCategory::Creature);
    } catch (const std::exception& failure) {
      throw std::runtime_error(fmt::format("the creature \"{}\": {}", row.name(), failure.what()));
    }
  }
}

std::uint16_t Catalogue::item(const std::string& name) const {
  const auto found = names_.find(name);
  if (found == names_.end()) throw std::runtime_error("there is no thing called " + name);
  return found->second;
}

void Catalogue::add(ThingRecord record, ThingCategory category) {
  // Ids count per category: an item and an effect may share a number, two items may not.
  if (!taken_.emplace(category, record.id).second)
    throw std::runtime_error(fmt::format("the id {} is taken", record.id));
  // An earlier entry stays, so the first item added under a name answers to it. Makers of several
  // pieces rely on this and add offset 0, or the ground itself, first.
  if (category == ThingCategory::Item) names_.emplace(record.name, record.id);
  definitions_.things[std::size_t(category)].push_back(std::move(record));
}

void Catalogue::addThing(const Row& row, TilePackage& tiles) {
  ThingRecord record = recordOf(row);
  std::vector<Picture> phases = picturesOf(row, tiles);
  if (row.has("stackable")) {
    // Only the first phase is used. The eight piles fill 4 by 2 patterns in the order of kPiles.
    record.frames = cut(piles(phases.at(0)), sprites_);
    record.frames.patternsX = 4;
    record.frames.patternsY = 2;
  } else {
    record.frames = cut(phases, sprites_);
    record.frames.phases = phases.size();
  }
  record.frames.timing.value.phases.assign(record.frames.phases, {150, 200});
  if (auto sales = salesOf(row); !sales.empty())
    definitions_.staticData.value.sales.push_back({record.id, std::move(sales)});
  add(std::move(record), row.section == "Effects" ? ThingCategory::Effect : ThingCategory::Item);
}

void Catalogue::addGround(const Row& row, TilePackage& tiles) {
  ThingRecord record = recordOf(row);
  Row flat = row;
  flat.traits.emplace_back("flat", "");
  const std::vector<Picture> phases = picturesOf(flat, tiles);
  if (phases.size() == 1) {
    record.frames = cutPattern(row.has("meadow") ? meadow(phases[0], record.id) : laid(phases[0], record.id), sprites_);
  } else {
    record.frames = cut(phases, sprites_);
    record.frames.phases = phases.size();
  }
  record.frames.timing.value.phases.assign(record.frames.phases, {400, 400});
  // Passed as a copy, since the borders below still need its id and name. The ground goes in
  // before them, so that the shared name finds the ground.
  add(record);

  if (!row.has("border")) return;
  // Twelve ids in a row are taken: a border of 500 uses 500 to 511.
  int id = row.number("border");
  for (const Picture& border : borders(phases[0], record.id)) {
    ThingRecord edge;
    edge.id = id++;
    edge.name = record.name;
    edge.attributes = {ThingAttribute::GroundBorder, ThingAttribute::NotMoveable};
    edge.frames = cut({border}, sprites_);
    add(std::move(edge));
  }
}

// The first 16 ids go by neighbours, added up from 1 north, 2 east, 4 south and 8 west. A wall
// with windows takes four more: 16 and 17 are windows, 18 and 19 doors, in each pair first the
// wall running east and west, then the one running north and south.
void Catalogue::addWall(const Row& row, TilePackage& tiles) {
  ThingRecord wall = recordOf(row);
  const std::string tile = row.tile(), window = row.text("window");
  const auto addPiece = [&](int offset, const Picture& picture) {
    ThingRecord piece = wall;
    piece.id += offset;
    piece.frames = cut({picture}, sprites_);
    add(std::move(piece));
  };
  // The tile's name ends in one hexadecimal digit for the mirrored neighbours: near 2 asks for
  // "_8", while near 10 stays "_A".
  const auto partOf = [&](int near) { return tiles.tile(fmt::format("{}_{:X}", tile, mirroredNear(near))); };
  if (window.empty()) {
    for (int near = 0; near < 16; ++near) addPiece(near, partOf(near));
    return;
  }
  const Picture across = thickened(partOf(10), true, false), down = thickened(partOf(5), false, true);
  for (int near = 0; near < 16; ++near) {
    // Behind a corner the walls that meet there keep their width.
    Picture piece(kSpriteSize, kSpriteSize);
    // The strips go first and the piece itself on top of them. Near 6 gets both, one along the top
    // and one down the left side.
    if (near & 2) paint(piece, cropped(across, 0, 0, kSpriteSize, kWallWidth), 0, 0);
    if (near & 4) paint(piece, cropped(down, 0, 0, kWallWidth, kSpriteSize), 0, 0);
    paint(piece, thickened(partOf(near), near & 2, near & 4), 0, 0);
    addPiece(near, piece);
  }
  addPiece(16, thickened(tiles.tile(window + "1"), true, false));
  addPiece(17, tiles.has(window + "0") ? thickened(tiles.tile(window + "0"), false, true) : down);
  // addPiece copies the wall as it is at the call, so the pieces above keep these attributes and
  // just the two doorways lose them. Moved further up, this would make the whole wall passable.
  std::erase_if(wall.attributes, [](ThingAttribute attribute) {
    return attribute == ThingAttribute::NotWalkable || attribute == ThingAttribute::BlockProjectile ||
           attribute == ThingAttribute::NotPathable;
  });
  addPiece(18, doorway(across, tiles.tile("odoor_2")));
  addPiece(19, doorway(down, tiles.tile("odoor_1")));
}

void Catalogue::addRoof(const Row& row) {
  const ThingRecord whole = recordOf(row);
  int offset = 0;
  for (const Picture& picture : roof(Color::parse(row.text("tint")), row.has("thatch"))) {
    ThingRecord piece = whole;
    piece.id += offset++;
    piece.frames = cut({picture}, sprites_);
    // roof() draws an overhanging piece against the right or lower edge of a doubled picture; the
    // displacement accounts for the kEaves pixels beyond the square.
    piece.displacement.x = picture.width > kSpriteSize ? -kEaves : 0;
    piece.displacement.y = picture.height > kSpriteSize ? -kEaves : 0;
    if (piece.displacement.x != 0 || piece.displacement.y != 0)
      piece.attributes.push_back(ThingAttribute::Displacement);
    add(std::move(piece));
  }
}

void Catalogue::addRocks(const Row& row, TilePackage& tiles) {
  const ThingRecord whole = recordOf(row);
  int near = 0;
  Row flat = row;
  flat.traits.emplace_back("flat", "");
  for (const Picture& picture : rocks(picturesOf(flat, tiles).at(0))) {
    ThingRecord piece = whole;
    piece.id += near++;
    piece.frames = cutPattern(picture, sprites_);
    add(std::move(piece));
  }
}

void Catalogue::addMissile(const Row& row, TilePackage& tiles) {
  // Three by three pictures, by where it flies; the package counts its eight directions clockwise from north, mirrored.
  constexpr char kDirections[9] = {'2', '1', '8', '3', '1', '7', '4', '5', '6'};
  std::vector<Picture> pictures;
  // The centre has no direction and borrows the picture for north. Where the package lacks a
  // direction's tile, the plain one takes its place.
  for (char direction : kDirections) {
    const std::string name = fmt::format("{}.1{}1", row.tile(), direction);
    pictures.push_back(tiles.tile(tiles.has(name) ? name : row.tile()));
  }
  ThingRecord record = recordOf(row);
  record.frames = cut(pictures, sprites_);
  record.frames.patternsX = record.frames.patternsY = 3;
  add(std::move(record), ThingCategory::Missile);
}

void Catalogue::addRace(const Row& row) {
  definitions_.staticData.value.races.push_back(
      {std::uint16_t(row.id()), row.name(), outfitOf(row), row.text("category")});
}

}  // namespace qn::art
