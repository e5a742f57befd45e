#pragma once

#include "engine/game/creature.h"
#include "engine/graphics/quads.h"
#include "engine/graphics/window.h"

namespace qn {

/// What the player wants to see over creatures.
struct PlateParts {
  bool name = true, health = true, mana = true, harmony = true;
  friend bool operator==(const PlateParts&, const PlateParts&) = default;
};

/// The name, the bars and the marks over a creature on the map, in layout units around the middle of the figure's upper
/// edge. Rebuilt only when something of it has changed; worthless after Window::repaintNeeded.
class CreaturePlate {
 public:
  const Quads& quads(const Creature& creature, const PlateParts& parts, std::int64_t now);
  /// quads() has the bars and marks first, which belong to the figure, then what is written above them.
  struct Part {
    std::size_t end = 0;  // in quads()
    Rect bounds;
  };
  const Part& bars() const { return bars_; }
  const Part& texts() const { return texts_; }
  /// Milliseconds until it looks different by itself.
  std::int64_t left(std::int64_t now) const;

 private:
  struct Content {
    PlateParts parts;
    double scale = 1;
    std::string name, text, shader;
    int health = 0, mana = -1, harmony = 0;  // percent; without mana -1
    bool isNpc = false, isNameBlue = false, isBlinking = false, isShieldSeen = true;
    Skull skull{};
    Shield shield{};
    Emblem emblem{};
    CreatureType type{};
    NpcIcon npcIcon{};
    std::vector<CreatureMark> icons;
    friend bool operator==(const Content&, const Content&) = default;
  };
  static Content contentOf(const Creature& creature, const PlateParts& parts, std::int64_t now);
  void draw();

  Content content_;
  bool isDrawn_ = false;
  Quads quads_;
  Part bars_, texts_;
};

/// Of a life bar.
Color healthColor(int percent);
/// Of the name over it: the same hue, light enough for letters.
Color nameColor(int healthPercent);

}  // namespace qn
