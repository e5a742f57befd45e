// The facts of the houses that characters can rent. Size, beds and rent follow from what is built.

#include <algorithm>

#include "tools/practice/town.h"

namespace qn::art {
namespace {

constexpr int kRentOfSquare = 20, kRentOfBed = 150;

std::string spaced(std::string text) {
  std::ranges::replace(text, '_', ' ');
  return text;
}

// The outermost squares do not count: from 100 to 105 the columns 101 to 104 are measured. A
// square without a stack adds nothing.
void measure(HouseFacts& house, const MapPlace& floor, const TownMap& town, const Catalogue& things) {
  for (std::uint16_t y = floor.from.y + 1; y < floor.to.y; ++y)
    for (std::uint16_t x = floor.from.x + 1; x < floor.to.x; ++x)
      if (const MapStack* stack = town.stackAt({x, y, floor.from.z})) {
        ++house.sqm;
        for (const char* bed : {"bed", "white bed"})
          house.beds += std::ranges::count(*stack, things.item(bed), &MapItem::id);
      }
}

}  // namespace

std::vector<std::pair<HouseFacts, MapPlace>> housesToLet(std::string_view text, const TownMap& town,
                                                         const Catalogue& things) {
  std::vector<std::pair<HouseFacts, MapPlace>> houses;
  for (const Section& section : readSections(text)) {
    const Row& head = section.head;
    if (section.kind != "House" || head.text("kind") != "house") continue;
    auto& [house, groundFloor] = houses.emplace_back();
    // Ids count from 1 in the order of the text, so a house put in between shifts the ids after
    // it.
    house = {.id = std::uint32_t(houses.size()),
             .name = spaced(head.text("title")),
             .description = spaced(head.text("about")),
             .town = head.text("town", town.name),
             .isGuildHall = head.has("guildhall"),
             .isShop = head.has("shop")};
    for (const MapPlace& floor : town.places) {
      // makeHouses() also writes titles with spaces, so the names agree. The storeys of a house
      // share its title, and the squares and beds of each are added up.
      if (floor.name != house.name) continue;
      measure(house, floor, town, things);
      if (floor.from.z == 7) groundFloor = floor;
    }
    // 30 squares and 2 beds make 600 + 300 = 900.
    house.rent = house.sqm * kRentOfSquare + house.beds * kRentOfBed;
  }
  return houses;
}

}  // namespace qn::art
