#pragma once

#include "tools/practice/canvas.h"

namespace qn::art {

/// A part of town.txt: "[House inn]  at=115,104", then its lines as they stand.
struct Section {
  std::string kind, name;  // "House", "inn"
  Row head;                // its traits
  std::vector<std::string> lines;
};
std::vector<Section> readSections(std::string_view text);

/// Places such as "12,34", in the order in which they stand in a text.
std::vector<Position> placesIn(std::string_view text);

/// "look=137 colors=113,120,95,115".
Outfit outfitOf(const Row& row);

// Each takes its own sections of the text, in this order.
void makeCountry(Canvas& canvas, const std::vector<Section>& text);
void makeHouses(Canvas& canvas, const std::vector<Section>& text, TownMap& map);
void furnish(Canvas& canvas, const std::vector<Section>& text);
/// What grows wild, where nothing else is.
void plant(Canvas& canvas, const std::vector<Section>& text);
void settle(const std::vector<Section>& text, const std::vector<Row>& creatures, TownMap& map);

/// The places of the kind "house", numbered from 1, each with its ground floor.
std::vector<std::pair<HouseFacts, MapPlace>> housesToLet(std::string_view text, const TownMap& town,
                                                         const Catalogue& things);

/// The whole town.
TownMap makeTown(std::string_view text, const Catalogue& things, const std::vector<Row>& thingRows,
                 const std::vector<Row>& creatureRows);

}  // namespace qn::art
