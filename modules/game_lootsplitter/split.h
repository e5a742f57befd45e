#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

// From the text of a party's hunt to the transfers that leave all with the same profit.

namespace qn::game_lootsplitter {

struct Hunter {
  std::string name;
  double loot = 0, supplies = 0, balance = 0;
  bool isLeader = false;
};

/// The player's settings for one hunter.
struct Terms {
  double extraCost = 0;
  bool isRemoved = false;
};
using TermsByName = std::map<std::string, Terms>;

/// The leader first, then the others as the text has them. None for a text that is no session's. Throws
/// std::invalid_argument for a figure that is no number.
std::optional<std::vector<Hunter>> readHunters(std::string_view text);
/// None when nobody takes part.
std::optional<std::string> splitText(const std::vector<Hunter>& hunters, const TermsByName& terms);

}  // namespace qn::game_lootsplitter
