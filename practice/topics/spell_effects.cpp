// The effects of most spells. A few kinds serve the whole catalogue, and a spell's strength follows from its mana cost.

#include "engine/protocol/step.h"
#include "practice/topics/belongings.h"
#include "practice/topics/casting.h"
#include "practice/topics/fights.h"

namespace qn::practice {
namespace {

using enum CombatElement;

// Gives spells their effects by reading their words, group and mana instead of keeping an entry
// for each. Casting first runs check(), which refuses a missing patient or blank rune, and then
// takeEffect(), which heals, strikes, cures and conjures as far as each applies. Both look up
// patient and blank through the same helpers, so what was checked is what gets used. Attacks pick
// their squares in squaresHit and land through the Fights topic. The healing rune stands apart,
// with a fixed amount.
constexpr std::uint16_t kBlueSparks = 12, kHealingRune = 3160;

/// By a word of the spell; the last is that of all others.
constexpr struct Element {
  std::string_view word;
  CombatElement element;
  std::uint16_t effect;
} kElements[] = {{"flam", Fire, 6}, {"frigo", Ice, 16},   {"vis", Energy, 11}, {"tera", Earth, 14},
                 {"pox", Earth, 8}, {"morin", Death, 18}, {"san", Holy, 17},   {"", Physical, 9}};

// Compared with the whole of the spell's words, so one spell lifts one condition.
constexpr std::pair<std::string_view, PlayerState> kCures[] = {{"exana kor", PlayerState::Bleeding},
                                                               {"exana flam", PlayerState::Burn},
                                                               {"exana vis", PlayerState::Energy},
                                                               {"exana mort", PlayerState::Cursed},
                                                               {"exana frigo", PlayerState::Freezing}};

struct Conjured {
  // Zero means that nothing is conjured; takeEffect tests for it.
  std::uint16_t item = 0;
  int count = 0;
};
constexpr std::pair<std::string_view, Conjured> kConjured[] = {{"exevo pan", {3585, 3}},
                                                               {"exevo tiro", {3447, 10}},
                                                               {"exevo tiro flam", {3449, 8}},
                                                               {"exevo tiro frigo", {762, 8}}};

// The words must match entirely, so "exevo tiro flam" is not taken for "exevo tiro". Failing that,
// a spell named like a rune with " Rune" added makes three of that rune.
Conjured conjuredBy(const Spell& spell) {
  for (const auto& [words, conjured] : kConjured)
    if (spell.words == words) return conjured;
  for (const RuneSpell& rune : runeSpells())
    if (spell.name == rune.name + " Rune") return {static_cast<std::uint16_t>(rune.itemId), 3};
  return {};
}

// Compares whole words, and the earliest row wins if several match. The last row has an empty word
// and accepts any spell, so the search finds something and the result can be followed.
const Element& elementOf(const Spell& spell) {
  const std::vector<std::string_view> said = words(spell.words);
  return *std::ranges::find_if(
      kElements, [&](const Element& each) { return each.word.empty() || std::ranges::count(said, each.word) > 0; });
}

// In whole numbers: 25 mana at level 52 gives 15 + 12 + 10 = 37. Healing uses twice this.
int strengthOf(const Cast& cast) { return 15 + cast.spell.mana / 2 + cast.caster.level() / 5; }
// The "exana" spells lift conditions through kCures and must not restore health as well.
bool heals(const Spell& spell) {
  return spell.group.contains(SpellGroup::Healing) && !spell.words.starts_with("exana");
}

/// One square ahead, then three rows of three.
std::vector<Position> waveOf(const Player& caster) {
  const Direction ahead = caster.data.direction;
  std::vector<Position> squares{stepped(caster.position(), ahead)};
  // Ten squares in the end, 1 + 3 * 3. One and three quarter turns point to the two sides of the
  // way ahead.
  for (int row = 0; row < 3; ++row) {
    const Position middle = stepped(squares.back(), ahead);
    for (int turns : {1, 3})
      squares.push_back(stepped(middle, static_cast<Direction>((static_cast<int>(ahead) + turns) % 4)));
    // Added last, because the next row steps on from squares.back(); a side square there would
    // make the wave drift.
    squares.push_back(middle);
  }
  return squares;
}

class SpellEffects : public Topic {
  void start() override {
    // An objection is raised by throwing a Refusal, so the returned value is the same for every
    // cast.
    topic<Casting>().checking.add([this](const Cast& cast) {
      check(cast);
      return false;
    });
    topic<Casting>().cast.add([this](const Cast& cast) { takeEffect(cast); });
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      if (place.item->id() != kHealingRune || !target.creature) return false;
      topic<Casting>().spendRune(player, place);
      heal(player, *target.creature, 250);
      return true;
    });
  }

  // The results are dropped: both helpers are called only because they throw when something is
  // missing.
  void check(const Cast& cast) const {
    if (heals(cast.spell)) patientOf(cast);
    if (cast.spell.source != 0) blankFor(cast);
  }

  // The steps do not exclude each other, so a spell in several groups gets each effect.
  void takeEffect(const Cast& cast) {
    Player& caster = cast.caster;
    if (heals(cast.spell)) heal(caster, patientOf(cast), 2 * strengthOf(cast));
    if (cast.spell.group.contains(SpellGroup::Attack))
      for (const Position& square : squaresHit(cast)) hit(cast, square);
    for (const auto& [words, condition] : kCures)
      if (cast.spell.words == words) game().setCondition(caster, condition, false);
    if (const auto [item, count] = conjuredBy(cast.spell); item != 0) {
      // The blank is used up before the new runes are given.
      if (cast.spell.source != 0) topic<Belongings>().take(caster, blankFor(cast));
      topic<Belongings>().give(caster, game().newItem(item, count));
    }
  }

  // A spell without a parameter heals its caster. A named player must be in the game and in sight;
  // both failures give the same answer.
  Player& patientOf(const Cast& cast) const {
    if (!cast.spell.parameter) return cast.caster;
    Player* named = game().playerNamed(cast.parameter);
    if (!named || !sees(cast.caster.position(), named->position())) throw Refusal("Nobody of this name is near.");
    return *named;
  }

  Place blankFor(const Cast& cast) const {
    try {
      return topic<Belongings>().findCarried(cast.caster, static_cast<std::uint16_t>(cast.spell.source));
    } catch (const Refusal&) {
      // Replaces the general refusal with one that names what is needed.
      throw Refusal("You need a blank rune.");
    }
  }

  void heal(Player& healer, Creature& patient, int amount) {
    game().heal(patient, static_cast<std::uint32_t>(amount), &healer);
    game().showEffect(patient.position(), kBlueSparks, &healer);
  }

  /// The target's while it is in range, else the one ahead; a wave runs ahead, an area is all around.
  std::vector<Position> squaresHit(const Cast& cast) const {
    const Position& from = cast.caster.position();
    if (cast.spell.needTarget) {
      const Creature* target = topic<Fights>().targetOf(cast.caster);
      // A missing target, too great a distance or a blocked line of sight each turn the blow to
      // the square ahead, so the spell is still cast.
      const bool isInRange = target && stepsBetween(from, target->position()) <= cast.spell.range &&
                             game().land().isSightClear(from, target->position());
      return {isInRange ? target->position() : stepped(from, cast.caster.data.direction)};
    }
    // The leading space makes sure that a whole last word is meant and not just an ending.
    if (cast.spell.words.ends_with(" hur") || cast.spell.words.ends_with(" lux")) return waveOf(cast.caster);
    std::vector<Position> around;
    // The eight neighbouring squares; the caster's own is not among them.
    for (int direction = 0; direction < 8; ++direction)
      around.push_back(stepped(from, static_cast<Direction>(direction)));
    return around;
  }

  void hit(const Cast& cast, const Position& square) {
    const Element& element = elementOf(cast.spell);
    // Shown on empty squares too, so the whole area is seen. Only a creature that Fights does not
    // object to is struck.
    game().showEffect(square, element.effect, &cast.caster);
    if (Creature* victim = game().creatureAt(square); victim && !topic<Fights>().objection(cast.caster, *victim))
      topic<Fights>().strike(cast.caster, *victim, strengthOf(cast), element.element);
  }
};

}  // namespace

TOPIC(spell_effects, SpellEffects)

}  // namespace qn::practice
