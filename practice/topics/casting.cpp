/*
 * Turns said words into spells and keeps the cooldowns of spells and runes. Words that name a
 * spell pass the checks of the caster and his cooldowns, then the listeners of checking, and only
 * then cost mana and soul, start cooldowns and reach the listeners of cast. Runes share the
 * cooldowns but come in through spendRune. The ends of the cooldowns lie in the player's state,
 * from which login shows the client what is still running.
 */
#include "practice/topics/casting.h"

#include "engine/base/clock.h"
#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/player.h"
#include "practice/topics/belongings.h"
#include "practice/topics/hunt_reports.h"
#include "practice/topics/notices.h"
#include "practice/topics/progress.h"

namespace qn::practice {
namespace {

constexpr std::uint32_t kMultiUseCooldown = 1000;  // milliseconds; it is only shown

/// When they end, by the clock.
struct Cooldowns {
  std::map<int, std::int64_t> spells;
  std::map<SpellGroup, std::int64_t> groups;
};

void sendCooldown(Player& player, int spell, std::int64_t ms) {
  // Cooldowns that are over give zero or less at login. They are skipped, as a negative time would
  // turn into a huge one in the unsigned field.
  if (ms > 0 && player.dialect().has(Feature::GameSpellList))
    player.send(event::SpellCooldown{static_cast<std::uint16_t>(spell), static_cast<std::uint32_t>(ms)});
}

void sendCooldown(Player& player, SpellGroup group, std::int64_t ms) {
  if (ms > 0 && player.dialect().has(Feature::GameSpellList))
    player.send(event::SpellGroupCooldown{static_cast<std::uint8_t>(group), static_cast<std::uint32_t>(ms)});
}

/// Everybody has learnt what his vocation and level allow.
void sendLearned(Player& player) {
  if (!player.dialect().has(Feature::GameSpellList)) return;
  event::SpellsChange learned;
  for (const Spell& spell : defaultSpellProfile().spells)
    if (player.isGameMaster() || (spell.isFor(player.vocation()) && player.level() >= spell.level))
      learned.clientIds.push_back(static_cast<std::uint16_t>(spell.clientId));
  player.send(learned);
}

}  // namespace

TOPIC(casting, Casting)

void Casting::start() {
  game().saying.add([this](Player& player, const Words& words) { return onSaying(player, words); });
  // What he has learnt depends on his level, so the list is sent again whenever that changes.
  game().levelChanged.add([](Player& player, std::uint16_t) { sendLearned(player); });
  game().usedWith.add([](Player& player, const Item&, const Target&) {
    if (player.dialect().has(Feature::GameSpellList)) player.send(event::MultiUseCooldown{kMultiUseCooldown});
  });
}

void Casting::login(Player& player) {
  sendLearned(player);
  const Cooldowns& running = player.state<Cooldowns>();
  for (const auto& [spell, end] : running.spells) sendCooldown(player, spell, end - clockMillis());
  for (const auto& [group, end] : running.groups) sendCooldown(player, group, end - clockMillis());
}

bool Casting::onSaying(Player& player, const Words& words) {
  if (words.mode != MessageMode::Say) return false;
  const auto [spell, parameter] = spellSaid(trim(words.text));
  // False leaves the words to be treated as plain speech. From here on they are a spell, and end
  // in a Refusal or in true.
  if (!spell) return false;

  const Cast attempt{player, *spell, std::string(trim(replaceAll(parameter.value_or(""), "\"", "")))};
  checkCaster(player, *spell);
  checkCooldowns(player, *spell);
  // The last point at which a cast costs nothing: a listener that throws or claims the attempt
  // leaves mana, soul and cooldowns untouched.
  if (checking(attempt)) return true;

  Progress& progress = topic<Progress>();
  // Reckoned in signed numbers, because a game master skips the mana check and may have less than
  // the price: 20 - 50 has to be -30 and not wrap round.
  game().setMana(player, std::int64_t{player.mana()} - spell->mana);
  if (spell->soul > 0) progress.setSoul(player, progress.soul(player) - spell->soul);
  progress.trainMagic(player, spell->mana);
  startCooldowns(player, *spell);
  game().tell(player.position(),
              event::Talk{player.name(), player.level(), MessageMode::Spell, words.text, 0, player.position()});
  cast(attempt);
  return true;
}

void Casting::spendRune(Player& player, const Place& place) const {
  const RuneSpell* spell = runeSpellByItem(place.item->id());
  // Checked before the rune is taken, so that a refused use does not cost one. An item without a
  // rune spell is used up too, but has no cooldowns.
  if (spell) checkCooldowns(player, *spell);
  topic<HuntReports>().reportSupply(player, *topic<Belongings>().take(player, place));
  if (spell) startCooldowns(player, *spell);
}

void Casting::checkCaster(Player& player, const Spell& spell) const {
  if (player.isGameMaster()) return;
  const Progress& progress = topic<Progress>();
  if (!spell.isFor(player.vocation())) throw Refusal("Your vocation cannot cast this spell.");
  if (player.level() < spell.level) throw Refusal("Your level is too low.");
  if (progress.magicLevel(player) < spell.maglevel) throw Refusal("Your magic level is too low.");
  if (std::cmp_less(player.mana(), spell.mana)) throw Refusal("You do not have enough mana.");
  // Soul is the one shortage that also brings a hint, sent before the throw ends the check.
  if (progress.soul(player) < spell.soul) {
    giveHint(player, Hint::NoSoul);
    throw Refusal("You do not have enough soul.");
  }
}

void Casting::checkCooldowns(Player& player, const Castable& spell) const {
  Cooldowns& running = player.state<Cooldowns>();
  std::int64_t end = running.spells[spell.id];
  // The latest end counts. If the spell itself is ready at 5000 but one of its groups at 6000, he
  // is refused until 6000. A spell or group not used before gets an end of 0 here, which is long
  // past.
  for (const auto& [group, ms] : spell.group) end = std::max(end, running.groups[group]);
  if (clockMillis() < end) throw Refusal("You are exhausted.");
}

void Casting::startCooldowns(Player& player, const Castable& spell) const {
  Cooldowns& running = player.state<Cooldowns>();
  // The spell and each of its groups run for their own time, so another spell that shares a group
  // is held back by that group's time alone.
  running.spells[spell.id] = clockMillis() + spell.exhaustion;
  sendCooldown(player, spell.id, spell.exhaustion);
  for (const auto& [group, ms] : spell.group) {
    running.groups[group] = clockMillis() + ms;
    sendCooldown(player, group, ms);
  }
}

}  // namespace qn::practice
