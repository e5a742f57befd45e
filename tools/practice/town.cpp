/*
 * Builds a TownMap from the town's text. makeTown splits the text into sections, takes position
 * and size from the head of the first, and lets the steps work in turn on one Canvas or on the map
 * itself. Up to the end they use the map's own coordinates, which start at its corner; only then
 * are the collected places shifted into the world.
 */
#include "tools/practice/town.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>

#include "engine/base/text.h"

namespace qn::art {

std::vector<Section> readSections(std::string_view text) {
  std::vector<Section> sections;
  for (std::string_view line : split(text, '\n')) {
    // In the drawn sections a "#" at the start of a line belongs to the drawing and is kept. Only
    // "#" followed by a blank marks a remark there.
    const bool isDrawn = !sections.empty() && (sections.back().kind == "House" || sections.back().kind == "Cellar" ||
                                               sections.back().kind == "Upstairs");
    if (line.starts_with('[')) {
      const std::string_view title = line.substr(1, line.find(']') - 1);
      const std::size_t blank = title.find(' ');
      // "[House Old Mill]" gives the kind "House" and the name "Old Mill"; without a blank the
      // name stays empty.
      Section section;
      section.kind = title.substr(0, blank);
      if (blank != title.npos) section.name = title.substr(blank + 1);
      // A head reads like a row of a catalogue.
      section.head = readTable(fmt::format("[{}]{}\n0  {}", title, line.substr(line.find(']') + 1), title), 2).at(0);
      sections.push_back(std::move(section));
    } else if (!sections.empty() && !trim(line).empty() && (isDrawn || !line.starts_with('#')) &&
               !line.starts_with("# ")) {
      sections.back().lines.emplace_back(line);
    }
  }
  return sections;
}

std::vector<Position> placesIn(std::string_view text) {
  std::vector<Position> places;
  for (std::string_view word : words(text)) {
    const auto parts = split(word, ',');
    // Words that are not two numbers around a comma are passed over, so a whole line with its name
    // can be given.
    if (parts.size() != 2) continue;
    const auto x = toNumber(parts[0]), y = toNumber(parts[1]);
    if (x && y) places.push_back({std::uint16_t(*x), std::uint16_t(*y), 7});
  }
  return places;
}

void furnish(Canvas& canvas, const std::vector<Section>& text) {
  for (const Section& section : text) {
    if (section.kind != "Outside" && section.kind != "Lying" && section.kind != "Fences") continue;
    for (const std::string& line : section.lines) {
      // The sign's text runs to the end of the line, so it must come last. It is cut off first, so
      // that numbers in it are not taken for places.
      const std::size_t written = line.find("text=");
      const std::string sign = written == line.npos ? "" : line.substr(written + 5);
      const std::string_view rest = std::string_view(line).substr(0, written);
      const std::string name(trim(rest.substr(0, rest.find("  "))));
      const std::vector<Position> places = placesIn(rest);
      if (section.kind == "Fences") {
        // The first two places are opposite corners in either order, and the whole rectangle
        // between them is filled except for streets: "10,5 14,5" covers five squares.
        for (int x = std::min(places.at(0).x, places.at(1).x); x <= std::max(places[0].x, places[1].x); ++x)
          for (int y = std::min(places[0].y, places[1].y); y <= std::max(places[0].y, places[1].y); ++y)
            if (!canvas.at(x, y).isStreet) canvas.put(name, x, y);
        continue;
      }
      int count = 0;
      // The number follows the name, as in "gold coin  25  12,34"; it has no comma, so placesIn
      // skips it.
      if (section.kind == "Lying") count = int(toNumber(words(rest.substr(rest.find("  "))).at(0)).value_or(1));
      for (const Position& place : places) canvas.put(name, place.x, place.y, 7, count, sign);
    }
  }
}

TownMap makeTown(std::string_view text, const Catalogue& things, const std::vector<Row>& thingRows,
                 const std::vector<Row>& creatureRows) {
  const std::vector<Section> sections = readSections(text);
  // The first section must be the one that describes the map, whatever its kind.
  const Row& head = sections.at(0).head;
  TownMap map;
  map.name = head.text("name");
  map.x = head.number("x"), map.y = head.number("y");
  map.width = head.number("width"), map.height = head.number("height");
  map.temple = placesIn(head.text("temple")).at(0);

  Canvas canvas(things, thingRows, map.width, map.height);
  makeCountry(canvas, sections);
  makeHouses(canvas, sections, map);
  furnish(canvas, sections);
  plant(canvas, sections);
  settle(sections, creatureRows, map);
  canvas.finish(map);

  // From the map's own places to those of the world.
  const auto move = [&](Position& place) { place.x += map.x, place.y += map.y; };
  // Each place may be moved only once, as the shift is added in place: 12,34 in a map at 1000,2000
  // becomes 1012,2034. The floor stays as it is.
  move(map.temple);
  for (MapPlace& place : map.places) move(place.from), move(place.to);
  for (MapPassage& passage : map.passages) move(passage.from), move(passage.to);
  for (MapSpawn& spawn : map.spawns) move(spawn.at);
  for (MapCitizen& citizen : map.citizens) move(citizen.at);
  return map;
}

}  // namespace qn::art
