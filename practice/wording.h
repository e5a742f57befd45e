#pragma once

#include "engine/base/text.h"
#include "practice/creature.h"

namespace qn::practice {

/// "a rat", "an orc".
inline std::string withArticle(const std::string& name) {
  return (name.find_first_of("aeiou") == 0 ? "an " : "a ") + name;
}

/// "an apple", "3 apples".
inline std::string counted(int count, const std::string& name) {
  if (count <= 1) return withArticle(name);
  return std::to_string(count) + " " + name + (name.ends_with("s") || name.ends_with("sh") ? "" : "s");
}

/// How a sentence names it: a monster by its kind, others by their names.
inline std::string mention(const Creature& creature) {
  return creature.data.type == CreatureType::Monster ? withArticle(toLower(creature.name())) : creature.name();
}

}  // namespace qn::practice
