#pragma once

#include "engine/base/text.h"
#include "practice/creature.h"

namespace qn::practice {

/// "boots of haste", but not "amulet of shields" or "compass".
inline bool isPlural(std::string_view name) {
  const std::string_view thing = name.substr(0, name.find(" of "));
  return thing.ends_with("s") && !thing.ends_with("ss") && !thing.ends_with("us") && !thing.ends_with("is");
}

/// "a rat", "an orc", "leather boots".
inline std::string withArticle(const std::string& name) {
  if (isPlural(name)) return name;
  return (name.find_first_of("aeiou") == 0 ? "an " : "a ") + name;
}

/// "an apple", "3 apples", "2 small rubies".
inline std::string counted(int count, const std::string& name) {
  if (count <= 1) return withArticle(name);
  const std::string number = std::to_string(count) + " ";
  const bool endsInY = name.ends_with("y") && !name.ends_with("ey") && !name.ends_with("ay");
  if (endsInY) return number + name.substr(0, name.size() - 1) + "ies";
  return number + name + (name.ends_with("s") || name.ends_with("sh") ? "" : "s");
}

/// How a sentence names it: a monster by its kind, bosses and others by their names.
inline std::string mention(const Creature& creature) {
  const bool isBoss = creature.monster && creature.monster->lore.boss;
  const bool isOfAKind = creature.data.type == CreatureType::Monster && !isBoss;
  return isOfAKind ? withArticle(toLower(creature.name())) : creature.name();
}

}  // namespace qn::practice
