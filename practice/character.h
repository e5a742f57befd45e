#pragma once

#include "practice/item.h"
#include "practice/kept_file.h"

namespace qn::practice {

struct WornItem {
  InventorySlot slot{};
  KeptItem item;
};
DESCRIBE(WornItem, slot, item)

/// What the wheel's dedication perks add to a character.
struct Perks {
  std::uint32_t health = 0, mana = 0, capacity = 0;
};
DESCRIBE(Perks, health, mana, capacity)

/// What is kept of a character between two logins.
struct Character {
  std::string name;
  Vocation vocation{};
  std::uint16_t level = 1;
  Outfit outfit;
  std::optional<Position> position;  // none: it begins at the temple
  Direction direction = Direction::South;
  std::vector<WornItem> worn;
  std::uint32_t id = 0;  // his number in the world for ever, whatever he is called
  bool isGameMaster = false;
  std::optional<std::uint32_t> health, mana;  // none: full
  std::uint64_t money = 0;                    // gold in the bank
  Perks perks;
  Record topics;  // see TopicStates

  // What follows from level, vocation and perks.
  std::uint32_t maxHealth() const;
  std::uint32_t maxMana() const;
  std::uint32_t capacity() const;  // ounces
  std::uint16_t speed() const { return static_cast<std::uint16_t>(200 + 2 * level); }
};
DESCRIBE(Character, name, vocation, level, outfit, position, direction, worn, id, isGameMaster, health, mana, money,
         perks, topics)

/// With so much a level begins.
std::uint64_t experienceFor(std::uint16_t level);

/// All characters, each in a file of its own. Those for practice are there from the start.
///
/// Files and accounts know a character by his original name for ever; Roster has his current name.
class Characters {
 public:
  explicit Characters(const DiskFolder& folder) : folder_(folder) {}

  /// The names of the characters for practice.
  static std::vector<std::string> forPractice();
  /// From now on these are known, also while they do not play. One that has never played begins anew.
  void read(const std::vector<std::string>& names);
  /// As he was last kept; none for one who is not known. The case of a name does not matter.
  const Character* named(std::string_view name) const;
  const Character* withId(std::uint32_t id) const;
  std::vector<const Character*> all() const;
  /// Throws for one who was not read.
  const Character& firstNamed(const std::string& firstName) const { return known_.at(firstName).character; }
  void rename(const std::string& firstName, const std::string& name) { known_.at(firstName).character.name = name; }
  /// Writes only what has changed, and never his name.
  void save(const Character& character);

 private:
  struct Known {
    KeptFile file;
    Character character;
  };
  Known& known(const std::string& name);

  DiskFolder folder_;
  std::map<std::string, Known> known_;
};

}  // namespace qn::practice
