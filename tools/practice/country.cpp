/*
 * Lays out the land around the town from the sections Country, Growth and Streets. makeCountry
 * sets grounds and covers and then paves the streets; plant adds what grows, and has to come after
 * it, since it passes over the squares that paving marked as kept. Both work out the land anew
 * through landOf, so they need the same text and canvas size to agree on each square's letter.
 */
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

#include "engine/base/text.h"
#include "tools/practice/town.h"

namespace qn::art {
namespace {

constexpr int kLetterSize = 4;  // squares

const Section& sectionOf(const std::vector<Section>& text, std::string_view kind) {
  for (const Section& section : text)
    if (section.kind == kind) return section;
  throw std::runtime_error("town.txt lacks a section " + std::string(kind));
}

/// What a square of the country is.
struct Land {
  char letter;
  bool isPatch;  // of another ground, here and there
  friend bool operator==(const Land&, const Land&) = default;
};

/// The drawn country, its edges bent so that nothing looks drawn on squared paper.
std::vector<Land> landOf(const std::vector<std::string>& letters, int width, int height) {
  std::vector<Land> land;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const auto bend = [&](int seed) {
        return 7 * (softNoise(x, y, 200, 8, seed) - 0.5) + 3 * (softNoise(x, y, 200, 4, seed + 1) - 0.5);
      };
      // With noise from 0 to 1 the bend reaches 5 squares either way, more than one letter. At x =
      // 10 a bend of 3 reads column 3 instead of 2. Past the drawing's edge the clamp repeats its
      // last letter.
      const int row = std::clamp(int(std::floor((y + bend(13)) / kLetterSize)), 0, int(letters.size()) - 1);
      const int column = std::clamp(int(std::floor((x + bend(11)) / kLetterSize)), 0, int(letters[row].size()) - 1);
      const double patch = 0.65 * softNoise(x, y, 200, 10, 31) + 0.35 * softNoise(x, y, 200, 4, 32);
      land.push_back({letters[row][column], patch > 0.62});
    }
  // What stands alone among others becomes like them.
  for (int turn = 0; turn < 3; ++turn)
    for (int y = 1; y < height - 1; ++y)
      for (int x = 1; x < width - 1; ++x) {
        const std::size_t at = std::size_t(y) * width + x;
        // A copy of the four neighbours, so the map's outermost squares, which lack some, are left
        // out above. At most one kind can fill three of four sides, so the order of the sides
        // doesn't matter. Changes count at once for the squares that follow.
        const Land sides[] = {land[at - 1], land[at + 1], land[at - width], land[at + width]};
        for (const Land& side : sides)
          if (std::count(std::begin(sides), std::end(sides), side) >= 3) land[at] = side;
      }
  return land;
}

/// One line of [Growth].
struct Growth {
  std::string ground, cover, patches;
  std::vector<std::pair<std::string, double>> plants;  // name, how many on a hundred squares
};

// A line holds a letter, its ground and then pairs: "f grass patches=moss fir=12" gives 12 firs on
// a hundred squares. A share that is no number counts as 0 and never grows.
std::map<char, Growth> growthOf(const std::vector<Section>& text) {
  std::map<char, Growth> all;
  for (const std::string& line : sectionOf(text, "Growth").lines) {
    const auto parts = words(line);
    Growth& growth = all[parts.at(0).at(0)];
    growth.ground = parts.at(1);
    for (std::size_t i = 2; i < parts.size(); ++i) {
      const auto pair = split(parts[i], '=');
      if (pair[0] == "cover")
        growth.cover = pair.at(1);
      else if (pair[0] == "patches")
        growth.patches = pair.at(1);
      else
        growth.plants.emplace_back(pair[0], toNumber(pair.at(1)).value_or(0));
    }
  }
  return all;
}

void pave(Canvas& canvas, std::string_view line) {
  const auto parts = words(line);
  const std::uint16_t ground = canvas.id(std::string(parts.at(0)));
  const int width = int(toNumber(parts.at(1)).value_or(1));
  const std::uint16_t water = canvas.id("water"), sand = canvas.id("sand");
  const std::uint16_t bridge = canvas.id(parts[0] == "pier" ? "pier" : "bridge");
  const std::vector<Position> places = placesIn(line);
  for (std::size_t i = 1; i < places.size(); ++i) {
    const double dx = places[i].x - places[i - 1].x, dy = places[i].y - places[i - 1].y;
    // Two steps for each square of the longer direction leave no gaps: from (10, 10) to (13, 11)
    // there are 6 steps of half a square.
    const int steps = std::max(1, int(2 * std::max(std::abs(dx), std::abs(dy))));
    for (int step = 0; step <= steps; ++step) {
      const int x = int(std::lround(places[i - 1].x + dx * step / steps)),
                y = int(std::lround(places[i - 1].y + dy * step / steps));
      for (int j = 0; j < width; ++j)
        for (int k = 0; k < width; ++k) {
          Square& square = canvas.at(x + k - width / 2, y + j - width / 2);
          // The brush passes over the same square many times. Once water has become a bridge, the
          // second test keeps it one on the next pass. Sand fills the water instead, and earth
          // never replaces an earlier street.
          if (square.ground == water && ground != sand)
            square.ground = bridge;
          else if (!(square.isStreet && (parts[0] == "earth" || square.ground == bridge)))
            square.ground = ground;
          square.isStreet = square.isKept = true;
          square.joined = 0;
          square.items.clear();
        }
    }
  }
}

}  // namespace

void makeCountry(Canvas& canvas, const std::vector<Section>& text) {
  const std::vector<Land> land = landOf(sectionOf(text, "Country").lines, canvas.width(), canvas.height());
  const std::map<char, Growth> growth = growthOf(text);
  for (int y = 0; y < canvas.height(); ++y)
    for (int x = 0; x < canvas.width(); ++x) {
      const auto [letter, isPatch] = land[std::size_t(y) * canvas.width() + x];
      const Growth& here = growth.at(letter);
      Square& square = canvas.at(x, y);
      square.ground = canvas.id(isPatch && !here.patches.empty() ? here.patches : here.ground);
      if (!here.cover.empty()) canvas.put(here.cover, x, y);
    }
  // Streets come last because paving clears the covers put down above.
  for (const std::string& line : sectionOf(text, "Streets").lines) pave(canvas, line);
}

void plant(Canvas& canvas, const std::vector<Section>& text) {
  const std::vector<Land> land = landOf(sectionOf(text, "Country").lines, canvas.width(), canvas.height());
  const std::map<char, Growth> growth = growthOf(text);
  for (int y = 0; y < canvas.height(); ++y)
    for (int x = 0; x < canvas.width(); ++x) {
      if (canvas.at(x, y).isKept) continue;
      // In groups, with clearings between them.
      const double density = 0.25 + 1.5 * softNoise(x, y, 200, 8, 21);
      double chance = 100 * noiseAt(x, y, 22);
      for (const auto& [name, share] : growth.at(land[std::size_t(y) * canvas.width() + x].letter).plants) {
        // The shares are taken off one draw in turn, so a square gets one plant at most. With
        // density 1, shares of 5 and 10 and a draw of 12, the first leaves 7 and the second -3:
        // the second grows.
        chance -= share * density;
        if (chance >= 0) continue;
        canvas.put(name, x, y);
        break;
      }
    }
}

}  // namespace qn::art
