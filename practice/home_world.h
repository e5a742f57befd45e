#pragma once

#include "practice/character.h"
#include "practice/practice_account.h"

namespace qn::practice {

/// Under this name the world that he was made for is kept among a character's topics.
constexpr const char* kHomeWorld = "world";

inline std::string homeWorldOf(const Character& character) {
  const std::string& world = character.topics.get(kHomeWorld).text();
  return world.empty() ? kWorldName : world;
}

}  // namespace qn::practice
