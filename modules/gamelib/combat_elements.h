#pragma once

#include <span>

#include "engine/protocol/numbers.h"

namespace qn {

/// A kind of damage as windows show it.
struct ElementLook {
  CombatElement element;
  const char* name;     // in English
  const char* picture;  // of the resistance to it
};

/// In the order of their numbers.
std::span<const ElementLook> elementLooks();
/// None for a number that only some servers have.
const ElementLook* elementLook(CombatElement element);

}  // namespace qn
