#pragma once

#include "engine/system/disk_folder.h"
#include "practice/item.h"

namespace qn::practice {

struct WornItem {
  InventorySlot slot{};
  KeptItem item;
};
DESCRIBE(WornItem, slot, item)

/// What is kept of a character between two logins.
struct Character {
  std::string name;
  Vocation vocation{};
  std::uint16_t level = 1;
  Outfit outfit;
  std::optional<Position> position;  // none: it begins at the temple
  Direction direction = Direction::South;
  std::vector<WornItem> worn;

  /// Its number in the world: always the same for a name.
  std::uint32_t id() const;

  // What follows from level and vocation.
  std::uint64_t experience() const;
  std::uint32_t health() const;
  std::uint32_t mana() const;
  std::uint32_t capacity() const;  // ounces
  std::uint16_t speed() const { return static_cast<std::uint16_t>(200 + 2 * level); }
};
DESCRIBE(Character, name, vocation, level, outfit, position, direction, worn)

/// All characters, each in a file of its own. Those for practice are there from the start.
class Characters {
 public:
  explicit Characters(const DiskFolder& folder) : folder_(folder) {}

  /// The names of the characters for practice.
  static std::vector<std::string> forPractice();
  /// One that has never played begins anew.
  Character load(const std::string& name) const;
  /// Writes only what has changed.
  void save(const Character& character);

 private:
  DiskFolder folder_;
  std::map<std::string, std::string> saved_;  // the files' texts by name
};

}  // namespace qn::practice
