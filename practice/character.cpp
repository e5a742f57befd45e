/*
 * Builds the state in which characters begin, works out what follows from their level, and holds
 * the latest state of those that were read. The map's key is the original name, which also names
 * the file, while the name inside an entry is the current one. read fills the entries from a file
 * or from a beginner and gives out missing ids afterwards; save finds an entry by its id, so ids
 * have to be distinct. Lookups answer with pointers into the map, whose entries stay in place once
 * made.
 */
#include "practice/character.h"

#include "rules/vocations.h"

namespace qn::practice {
namespace {

struct Calling {
  Vocation vocation;
  std::uint32_t health, mana, capacity;  // gained with each level
};
constexpr Calling kCallings[] = {
    {Vocation::None, 6, 4, 10},      {Vocation::Knight, 14, 4, 24}, {Vocation::Paladin, 10, 12, 18},
    {Vocation::Sorcerer, 6, 24, 12}, {Vocation::Druid, 6, 24, 12},  {Vocation::Monk, 10, 10, 24},
};

// Both sides go through translateVocation, so vocations that it maps to the same value share one
// row. Without a match the first row serves.
const Calling& callingOf(Vocation vocation) {
  for (const Calling& calling : kCallings)
    if (translateVocation(calling.vocation) == translateVocation(vocation)) return calling;
  return kCallings[0];
}

Outfit outfit(std::uint16_t type, std::uint8_t head, std::uint8_t body, std::uint8_t legs, std::uint8_t feet) {
  return {.type = type, .head = head, .body = body, .legs = legs, .feet = feet};
}

KeptItem backpack() {
  return {
      2854, 0, "", {{3031, 50}, {3585, 10}, {266, 5}, {268, 5}, {3003}, {3457}, {2920}, {2853, 0, "", {{3582, 3}}}}};
}

// The practice characters take 1001 to 1007 and, through master, 1101 to 1105. Ids given out by
// read begin at 2001, so a new practice character must stay below that.
constexpr std::uint32_t kFirstId = 1001;  // far below those of all other creatures (see Game::newId)

// The id stays 0 here, which makes read give out a new one.
Character newcomer() {
  using enum InventorySlot;
  return {.outfit = outfit(128, 58, 43, 38, 76),
          .worn = {{Body, {3367}}, {Left, {3266}}, {Back, {2853, 0, "", {{3585, 2}, {2920}}}}}};
}

/// One who can use the progression wheel, with a bag of things for it.
Character master(std::uint32_t number, const std::string& name, Vocation vocation, std::uint16_t level, Outfit looks,
                 std::uint64_t money = 2'000'000, std::vector<KeptItem> supplies = {}) {
  KeptItem bag = backpack();
  bag.contents.insert(bag.contents.end(), supplies.begin(), supplies.end());
  return {.name = name,
          .vocation = vocation,
          .level = level,
          .outfit = looks,
          .worn = {{InventorySlot::Body, {3367}}, {InventorySlot::Feet, {3552}}, {InventorySlot::Back, bag}},
          .id = kFirstId + 100 + number,
          .money = money};
}

// Names and ids must be distinct, since beginner takes the first match by name and save the first
// by id.
std::vector<Character> practiceCharacters() {
  using enum InventorySlot;
  return {
      // The first key preset suits a druid.
      {.name = "Sorrel",
       .vocation = Vocation::Druid,
       .level = 30,
       .outfit = outfit(144, 57, 82, 120, 96),
       .worn = {{Body, {3366}}, {Feet, {3552}}, {Left, {3066}}, {Back, backpack()}},
       .id = kFirstId + 4,
       .money = 30'000},
      {.name = "Rowan",
       .vocation = Vocation::Knight,
       .level = 20,
       .outfit = outfit(131, 78, 69, 58, 76),
       .worn = {{Body, {3361}}, {Leg, {3559}}, {Feet, {3552}}, {Left, {3264}}, {Right, {3412}}, {Back, backpack()}},
       .id = kFirstId,
       .money = 20'000},
      {.name = "Mira",
       .vocation = Vocation::Sorcerer,
       .level = 35,
       .outfit = outfit(138, 95, 114, 52, 115),
       .worn = {{Body, {3367}}, {Feet, {3552}}, {Left, {3072}}, {Back, backpack()}},
       .id = kFirstId + 1,
       .money = 50'000},
      {.name = "Tam", .outfit = newcomer().outfit, .worn = newcomer().worn, .id = kFirstId + 2},
      {.name = "Wren",
       .vocation = Vocation::Paladin,
       .level = 30,
       .outfit = outfit(137, 40, 101, 97, 76),
       .worn = {{Body, {3361}}, {Leg, {3559}}, {Feet, {3552}}, {Left, {3350}}, {Ammo, {3447, 100}}, {Back, backpack()}},
       .id = kFirstId + 3,
       .money = 30'000},
      {.name = "Joss",
       .vocation = Vocation::Monk,
       .level = 30,
       .outfit = outfit(133, 114, 77, 96, 116),
       .worn = {{Body, {3368}}, {Feet, {3550}}, {Back, backpack()}},
       .id = kFirstId + 5,
       .money = 30'000},
      {.name = "Warden",
       .level = 100,
       .outfit = outfit(147, 0, 87, 87, 114),
       .worn = {{Body, {3365}}, {Feet, {3552}}, {Back, backpack()}},
       .id = kFirstId + 6,
       .isGameMaster = true,
       .money = 1'000'000},
      // Aldric carries gems of each quality, both kinds of fragments and a promotion scroll.
      master(0, "Aldric", Vocation::EliteKnight, 1400, outfit(131, 19, 94, 94, 114), 200'000'000,
             {{52100, 6}, {52101, 4}, {52102, 2}, {52115, 100}, {52116, 60}, {52118}}),
      master(1, "Linnet", Vocation::RoyalPaladin, 350, outfit(137, 78, 88, 0, 76)),
      master(2, "Corvin", Vocation::MasterSorcerer, 600, outfit(130, 114, 91, 114, 95)),
      master(3, "Hazel", Vocation::ElderDruid, 180, outfit(148, 96, 101, 120, 115)),
      master(4, "Tenzo", Vocation::ExaltedMonk, 80, outfit(133, 0, 78, 77, 116)),
  };
}

/// What a character is before he has played. Only those for practice have their id then.
Character beginner(const std::string& name) {
  // The comparison is exact, unlike that of Characters::named: "rowan" would get a newcomer and
  // not Rowan.
  for (const Character& character : practiceCharacters())
    if (character.name == name) return character;
  Character character = newcomer();
  character.name = name;
  return character;
}

}  // namespace

// The bracket is divisible by 3 for whole n, so the division loses nothing. Level 1 gives 50 * 0 /
// 3 = 0, level 2 gives 50 * 6 / 3 = 100 and level 8 gives 50 * 252 / 3 = 4200. The level must be
// at least 1, as the unsigned bracket wraps for 0.
std::uint64_t experienceFor(std::uint16_t level) {
  const std::uint64_t n = level;
  return 50 * (n * n * n + 17 * n - 6 * n * n - 12) / 3;
}
// The base holds for level 1 and each further level adds the calling's share: a Knight of level 20
// without perks has 150 + 19 * 14 = 416. Level 0 would wrap in level - 1u; read turns away a file
// that has it.
std::uint32_t Character::maxHealth() const { return 150 + (level - 1u) * callingOf(vocation).health + perks.health; }
std::uint32_t Character::maxMana() const { return 50 + (level - 1u) * callingOf(vocation).mana + perks.mana; }
std::uint32_t Character::capacity() const { return 400 + (level - 1u) * callingOf(vocation).capacity + perks.capacity; }

std::vector<std::string> Characters::forPractice() {
  std::vector<std::string> names;
  for (const Character& character : practiceCharacters()) names.push_back(character.name);
  return names;
}

Characters::Known& Characters::known(const std::string& name) {
  return known_.try_emplace(name, Known{{folder_, "characters/" + name + ".json"}, {}}).first->second;
}

void Characters::read(const std::vector<std::string>& names) {
  for (const std::string& name : names) {
    // Their files may be behind: they are written when somebody leaves the world, and perhaps cannot be.
    if (known_.contains(name)) continue;
    auto& [file, character] = known(name);
    const bool isKept = file.read([&, &character = character](const Value& content) {
      character = fromValue<Character>(content);
      if (character.name != name || character.level == 0) throw std::runtime_error("it does not describe " + name);
    });
    const Character first = beginner(name);
    if (!isKept) character = first;
    // A practice character whose file holds no id gets his fixed one. For others first.id is 0 as
    // well, and the loop below takes over.
    if (character.id == 0) character.id = first.id;
  }
  // New ids are given when all old ones are known. Those after the first thousand are free for that.
  std::uint32_t highest = kFirstId + 999;
  // Starts from 2000, so the first new id is 2001; if 2005 is already in use, the next is 2006.
  for (const auto& [name, each] : known_) highest = std::max(highest, each.character.id);
  for (auto& [name, each] : known_) {
    if (each.character.id != 0) continue;
    each.character.id = ++highest;
    save(each.character);
  }
}

// Looks at current names, so after a rename the original one no longer leads to him.
const Character* Characters::named(std::string_view name) const {
  for (const auto& [firstName, each] : known_)
    if (equalsIgnoringCase(each.character.name, name)) return &each.character;
  return nullptr;
}

const Character* Characters::withId(std::uint32_t id) const {
  for (const auto& [name, each] : known_)
    if (each.character.id == id) return &each.character;
  return nullptr;
}

std::vector<const Character*> Characters::all() const {
  std::vector<const Character*> characters;
  for (const auto& [firstName, each] : known_) characters.push_back(&each.character);
  return characters;
}

void Characters::save(const Character& character) {
  // Sought by id, because the argument may carry the current name while the file goes by the
  // original. If Rowan with id 1001 is renamed Rolf, his state still goes to Rowan's file under
  // the name Rowan, and the entry in memory stays Rolf. An unknown id makes an entry under the
  // argument's own name.
  const auto found = std::ranges::find(known_, character.id, [](const auto& each) { return each.second.character.id; });
  const bool isKnown = found != known_.end();
  // Taken from the entry, since rename changes only that and the argument may hold an older name;
  // copied, as the entry is overwritten below.
  const std::string called = isKnown ? found->second.character.name : character.name;
  Character stored = character;
  if (isKnown) stored.name = found->first;
  Known& kept = known(stored.name);
  kept.file.write(toValue(stored));
  kept.character = std::move(stored);
  kept.character.name = called;
}

}  // namespace qn::practice
