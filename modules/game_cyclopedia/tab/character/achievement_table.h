#pragma once

#include <span>

namespace qn::game_cyclopedia {

struct Achievement {
  int id;
  const char* name;
  int grade;  // 1 to 3
  int points;
  const char* description;
  bool secret = false;
};

/// All that the game has, by id.
std::span<const Achievement> achievements();

}  // namespace qn::game_cyclopedia
