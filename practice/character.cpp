#include "practice/character.h"

#include "engine/base/log.h"
#include "engine/system/data.h"

namespace qn::practice {
namespace {

struct Calling {
  Vocation vocation;
  std::uint32_t health, mana, capacity;  // gained with each level
};
constexpr Calling kCallings[] = {
    {Vocation::None, 6, 4, 10},      {Vocation::Knight, 14, 4, 24}, {Vocation::Paladin, 10, 12, 18},
    {Vocation::Sorcerer, 6, 24, 12}, {Vocation::Druid, 6, 24, 12},
};

const Calling& callingOf(Vocation vocation) {
  for (const Calling& calling : kCallings)
    if (calling.vocation == vocation) return calling;
  return kCallings[0];
}

Outfit outfit(std::uint16_t type, std::uint8_t head, std::uint8_t body, std::uint8_t legs, std::uint8_t feet) {
  return {.type = type, .head = head, .body = body, .legs = legs, .feet = feet};
}

KeptItem backpack() {
  return {
      2854, 0, "", {{3031, 50}, {3585, 10}, {266, 5}, {268, 5}, {3003}, {3457}, {2920}, {2853, 0, "", {{3582, 3}}}}};
}

const std::vector<Character>& beginners() {
  using enum InventorySlot;
  static const std::vector<Character> all = {
      {"Rowan",
       Vocation::Knight,
       20,
       outfit(131, 78, 69, 58, 76),
       {},
       Direction::South,
       {{Body, {3361}}, {Leg, {3559}}, {Feet, {3552}}, {Left, {3264}}, {Right, {3412}}, {Back, backpack()}}},
      {"Mira",
       Vocation::Sorcerer,
       35,
       outfit(138, 95, 114, 52, 115),
       {},
       Direction::South,
       {{Body, {3367}}, {Feet, {3552}}, {Left, {3072}}, {Back, backpack()}}},
      {"Tam",
       Vocation::None,
       1,
       outfit(128, 58, 43, 38, 76),
       {},
       Direction::South,
       {{Body, {3367}}, {Left, {3266}}, {Back, {2853, 0, "", {{3585, 2}, {2920}}}}}},
  };
  return all;
}

std::string fileOf(const std::string& name) { return "characters/" + name + ".json"; }

}  // namespace

std::uint32_t Character::id() const {
  // Below the numbers of all others (see Game::newId).
  return static_cast<std::uint32_t>(std::stoul(sha256(name).substr(0, 7), nullptr, 16)) + 1;
}

std::uint64_t Character::experience() const {
  const std::uint64_t n = level;
  return 50 * (n * n * n + 17 * n - 6 * n * n - 12) / 3;
}
std::uint32_t Character::health() const { return 150 + (level - 1u) * callingOf(vocation).health; }
std::uint32_t Character::mana() const { return 50 + (level - 1u) * callingOf(vocation).mana; }
std::uint32_t Character::capacity() const { return 400 + (level - 1u) * callingOf(vocation).capacity; }

std::vector<std::string> Characters::forPractice() {
  std::vector<std::string> names;
  for (const Character& character : beginners()) names.push_back(character.name);
  return names;
}

Character Characters::load(const std::string& name) const {
  if (const auto text = folder_.read(fileOf(name))) try {
      return fromValue<Character>(jsonDecode(*text));
    } catch (const std::exception& failure) {
      error("The file of {} cannot be read and is kept beside the new one: {}", name, failure.what());
      folder_.move(fileOf(name), fileOf(name) + ".broken");
    }
  for (const Character& character : beginners())
    if (character.name == name) return character;
  Character beginner = beginners().back();
  beginner.name = name;
  return beginner;
}

void Characters::save(const Character& character) {
  std::string text = jsonEncode(toValue(character), 2);
  std::string& before = saved_[character.name];
  if (text != before && folder_.write(fileOf(character.name), text)) before = std::move(text);
}

}  // namespace qn::practice
