/*
 * Builds the houses of the town's text on the canvas. The first pass takes the sections in their
 * order, fills the gaps of each head, and draws the rows as one storey, noting stairs and hearths
 * on the way. The second pass adds roofs, chimneys, passages between floors and named places. It
 * must come second, since an arrival beside the stairs is sought among squares that are already
 * drawn. A ground floor has to stand in the text before the storeys that take over its traits.
 */
#include <algorithm>
#include <map>
#include <stdexcept>

#include "engine/base/text.h"
#include "tools/practice/town.h"

namespace qn::art {
namespace {

/// Letters of things that need a chimney.
constexpr std::string_view kHearths = "FSf";

/// One floor of a house, as it is drawn.
struct Storey {
  int x = 0, y = 0, z = 7;
  std::vector<std::string> rows;
  std::vector<Position> up, down;  // its stairs
  std::vector<Position> hearths;
};

// The head is the ground floor's, plus an "up" that another storey names. The storeys stand in the
// order of the text, not by height.
struct House {
  Row head;
  std::vector<Storey> storeys;
};

// A line is a letter and then its names, split at commas: "F oven, pot" gives F the names oven and
// pot. Several lines for one letter add up.
std::map<char, std::vector<std::string>> lettersOf(const std::vector<Section>& text) {
  std::map<char, std::vector<std::string>> letters;
  for (const Section& section : text)
    if (section.kind == "Letters")
      for (const std::string& line : section.lines)
        for (std::string_view name : split(trim(std::string_view(line).substr(1)), ','))
          letters[line[0]].emplace_back(trim(name));
  return letters;
}

void draw(Canvas& canvas, const Row& head, Storey& storey, const std::map<char, std::vector<std::string>>& letters) {
  const std::uint16_t wall = head.has("wall") ? canvas.id(head.text("wall")) : 0;
  const std::uint16_t floor = head.has("floor") ? canvas.id(head.text("floor")) : 0;
  for (std::size_t j = 0; j < storey.rows.size(); ++j) {
    // The roof takes its width from the first row, so storeys from the ground up must be
    // rectangles. A cellar may have ragged rows.
    if (storey.z <= 7 && storey.rows[j].size() != storey.rows[0].size())
      throw std::runtime_error(head.name() + ": its rows are not equally long");
    for (std::size_t i = 0; i < storey.rows[j].size(); ++i) {
      const char letter = storey.rows[j][i];
      if (letter == ' ') continue;
      const int x = storey.x + int(i), y = storey.y + int(j);
      Square& square = canvas.at(x, y, storey.z);
      // The outside of southern and eastern walls stands on what was there before, but for what a door shows.
      const bool isOutside = letter != '.' && !isDoor(letter) && storey.z == 7 &&
                             (j + 1 == storey.rows.size() || i + 1 == storey.rows[j].size());
      // The whole square is replaced, so what joined it before is gone; its old ground is read
      // before that happens. On a ground floor with five rows of six letters, row 4 and column 5
      // keep the old ground, unless the letter is a dot or a door.
      if (floor != 0) square = {.ground = isOutside ? square.ground : floor};
      square.isKept = true;
      square.items.clear();
      const Position here{std::uint16_t(x), std::uint16_t(y), std::uint8_t(storey.z)};
      if (letter == '#' || letter == 'o' || isDoor(letter)) {
        square.joined = wall;
        square.part = letter;
        if (isDoor(letter))  // nothing grows before a door
          for (int step = -2; step <= 2; ++step) {
            canvas.at(x + step, y, storey.z).isKept = true;
            canvas.at(x, y + step, storey.z).isKept = true;
          }
      } else if (letter == '<') {
        storey.up.push_back(here);
        canvas.put(head.text("up", "wooden_stairs_up"), x, y, storey.z);
      } else if (letter == '>') {
        storey.down.push_back(here);
        square.joined = 0;
        canvas.put(head.text("down", "wooden_stairs_down"), x, y, storey.z);
      } else if (letter != '.') {
        const auto known = letters.find(letter);
        if (known == letters.end()) throw std::runtime_error(head.name() + ": nothing is called " + letter);
        for (const std::string& name : known->second) canvas.put(name, x, y, storey.z);
        if (kHearths.find(letter) != kHearths.npos) storey.hearths.push_back(here);
      }
    }
  }
}

/// Over a storey, its ridge from west to east.
void cover(Canvas& canvas, std::uint16_t roof, const Storey& storey) {
  const int height = int(storey.rows.size()), width = int(storey.rows[0].size()), ridge = height / 2;
  for (int j = 0; j < height; ++j)
    for (int i = 0; i < width; ++i) {
      // The eaves are asked first, so a house of two rows has no ridge. Six rows give 0, 1, 1, 2,
      // 3, 4. The ids follow one another in rows of three, so the middle of the southern slope is
      // roof + 10.
      const int row = j == 0 ? 0 : j == height - 1 ? 4 : j < ridge ? 1 : j == ridge ? 2 : 3;
      const int column = i == 0 ? 0 : i == width - 1 ? 2 : 1;
      canvas.at(storey.x + i, storey.y + j, storey.z - 1).ground = roof + row * 3 + column;
    }
}

/// Who takes the stairs arrives beside those of the other floor.
Position beside(Canvas& canvas, Position stairs) {
  // Straight steps come before diagonal ones, south first. A door is passed over even when it is
  // free, so nobody arrives in a doorway.
  constexpr int kSteps[8][2] = {{0, 1}, {1, 0}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
  for (const auto& [x, y] : kSteps)
    if (canvas.isFree(stairs.x + x, stairs.y + y, stairs.z) &&
        !isDoor(canvas.at(stairs.x + x, stairs.y + y, stairs.z).part))
      return {std::uint16_t(stairs.x + x), std::uint16_t(stairs.y + y), stairs.z};
  throw std::runtime_error("there is no way from the stairs at " + stairs.text());
}

// Stairs are matched by their order in the rows: the second way down of a floor leads to the
// second way up of the floor below. So both floors need equally many, in the same order.
void connect(Canvas& canvas, const House& house, TownMap& map) {
  const auto isUsed = [&](const char* way) {
    const std::string name = house.head.text(way);
    return name == "ladder" || name == "sewer_grate";
  };
  for (const Storey& upper : house.storeys)
    for (const Storey& lower : house.storeys) {
      if (lower.z != upper.z + 1) continue;
      if (upper.down.size() != lower.up.size())
        throw std::runtime_error(house.head.name() + ": its stairs end nowhere");
      for (std::size_t i = 0; i < upper.down.size(); ++i) {
        map.passages.push_back({upper.down[i], beside(canvas, lower.up[i]), isUsed("down")});
        if (house.head.text("up") == "rope_spot") continue;  // no way without a rope
        map.passages.push_back({lower.up[i], beside(canvas, upper.down[i]), isUsed("up")});
      }
    }
}

}  // namespace

void makeHouses(Canvas& canvas, const std::vector<Section>& text, TownMap& map) {
  const std::map<std::string, int> floors = {{"Upstairs", 6}, {"House", 7}, {"Cellar", 8}};
  const auto letters = lettersOf(text);
  std::map<std::string, House> houses;
  for (const Section& section : text) {
    const auto floor = floors.find(section.kind);
    if (floor == floors.end()) continue;
    House& house = houses[section.name];
    // Other storeys are like the ground floor, but for what they say themselves.
    Row head = section.head;
    // What a section says itself wins. Missing traits come from the house it is like, or else from
    // its own ground floor, so an upper floor that names neither "at" nor "like" lies where the
    // ground floor does.
    for (const auto& [name, value] : head.has("like") ? houses.at(head.text("like")).head.traits : house.head.traits)
      if (!head.has(name)) head.traits.emplace_back(name, value);
    if (floor->second == 7) house.head = head;
    // connect() asks the house and not the storey, so a cellar's own way up has to be handed on.
    if (section.head.has("up")) house.head.traits.emplace_back("up", section.head.text("up"));

    const Position at = placesIn(head.text("at")).at(0);
    const auto& rows = head.has("like") ? houses.at(head.text("like")).storeys.at(0).rows : section.lines;
    Storey storey{at.x, at.y, floor->second, rows, {}, {}, {}};
    draw(canvas, head, storey, letters);
    house.storeys.push_back(std::move(storey));
  }

  for (auto& [name, house] : houses) {
    // The smallest z is the highest floor. With an upper floor at 6 the roof lies at 5, and the
    // chimney of a hearth on the ground floor stands there too, straight above it.
    const Storey& top = *std::min_element(house.storeys.begin(), house.storeys.end(),
                                          [](const Storey& a, const Storey& b) { return a.z < b.z; });
    if (house.head.has("roof")) {
      cover(canvas, canvas.id(house.head.text("roof")), top);
      for (const Storey& storey : house.storeys)
        if (storey.z <= 7 && !storey.hearths.empty())
          canvas.put("chimney", storey.hearths[0].x, storey.hearths[0].y, top.z - 1);
    }
    connect(canvas, house, map);
    if (!house.head.has("title")) continue;
    std::string title = house.head.text("title");
    std::replace(title.begin(), title.end(), '_', ' ');
    for (const Storey& storey : house.storeys) {
      const std::uint8_t z = storey.z;
      // Both corners belong to the place: from x 100, six letters reach to 105.
      const std::uint16_t right = storey.x + storey.rows[0].size() - 1, bottom = storey.y + storey.rows.size() - 1;
      map.places.push_back({title,
                            house.head.text("kind"),
                            {std::uint16_t(storey.x), std::uint16_t(storey.y), z},
                            {right, bottom, z},
                            house.head.has("protected")});
    }
  }
}

}  // namespace qn::art
