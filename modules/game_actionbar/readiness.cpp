/*
 * Answers whether an action can be used now, when its cooldown ends and which of several
 * sub-actions a slot should show. Bars writes the server's messages into Readiness; the methods
 * here only read them, together with the session's local player and inventory. Ends are compared
 * with clockMillis(), so an end in the past means ready and nothing has to be removed when a
 * cooldown is over.
 */
#include "modules/game_actionbar/readiness.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/player.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/market_terms.h"
#include "modules/gamelib/players.h"

namespace qn::game_actionbar {
namespace {

// A missing key gives 0, which counts as long past. Looking it up with find keeps the map
// unchanged.
template <class Key>
std::int64_t endIn(const std::map<Key, std::int64_t>& ends, Key key) {
  const auto found = ends.find(key);
  return found == ends.end() ? 0 : found->second;
}

// An unknown item does not share it, nor does a multi-use item of another market category.
bool sharesMultiUseCooldown(std::uint16_t itemId) {
  using enum MarketCategory;
  const ThingType* type = ThingTypes::the().thingType(itemId);
  if (!type || !type->has(ThingAttribute::MultiUse)) return false;
  const auto category = static_cast<MarketCategory>(type->marketData().category);
  return category == Potions || category == Runes || category == Tools;
}

}  // namespace

int tierInGame(const Action& action) {
  return session().hasFeature(Feature::GameThingUpgradeClassification) ? action.tier : 0;
}

std::uint32_t carriedCount(const Action& action) {
  // With a sub-type the matching carried items are counted one by one; otherwise the player's own
  // count for id and tier is used, or 0 without a player.
  if (action.subType >= 0) return static_cast<std::uint32_t>(carriedItems(action.itemId, action.subType).size());
  const LocalPlayer* player = session().localPlayer();
  return player ? player->inventoryCount(action.itemId, tierInGame(action)) : 0;
}

bool isUsedUp(const Action& action) {
  // Before the first inventory message a count of 0 proves nothing, so the item is not yet treated
  // as used up.
  return action.isItem() && carriedCount(action) == 0 && session().latest<event::UpdateInventoryItems>();
}

bool Readiness::playerCanUseSpell(const Spell& spell) const {
  const LocalPlayer* player = session().localPlayer();
  // Older servers do not tell what he has learned.
  const bool isUnknown = spell.needLearn && session().hasFeature(Feature::GameSpellList) && !learned.contains(spell.id);
  if (!player || isUnknown) return false;
  const LocalPlayer::Values& values = player->values();
  // cmp_greater_equal compares by value even if one side is signed and the other is not. An empty
  // list of vocations means that the spell is open to everyone.
  return std::cmp_greater_equal(values.mana.value, spell.mana) && values.level >= spell.level &&
         values.soul >= spell.soul && (spell.vocations.empty() || spell.isFor(player->vocation()));
}

std::int64_t Readiness::endOf(const Castable& spell) const {
  std::int64_t end = endIn(spellEnds, spell.id);
  // The latest end wins: with the spell free at 900 and its group at 500, it is ready at 900.
  for (const auto& [group, ms] : spell.group) end = std::max(end, endIn(groupEnds, group));
  return end;
}

std::int64_t Readiness::shownEndOf(const Action& action) const {
  if (action.spell) return endOf(*action.spell);
  if (action.type == UseType::PassiveAbility) return passiveEnd;
  const std::int64_t own = action.rune ? endOf(*action.rune) : 0;
  // A rune free at 2000 shows 3000 if the shared multi-use cooldown runs until then. That affects
  // the display only; endOf does not include it.
  return action.isItem() && multiUseEnd > own && sharesMultiUseCooldown(action.itemId) ? multiUseEnd : own;
}

const Action* Readiness::findNextAvailableAction(const SubActions& actions) const {
  // Both candidates are gathered in one pass: soonest among the usable actions that cool down,
  // fallback as the first that is not empty, usable or not.
  const Action *soonest = nullptr, *fallback = nullptr;
  for (const Action& action : actions) {
    if (action.isEmpty()) continue;
    if (!fallback) fallback = &action;
    if (action.spell ? !playerCanUseSpell(*action.spell) : isUsedUp(action)) continue;
    // An action that is no spell or rune has no cooldown here, so it is ready at once and ends the
    // search.
    if (!action.castable() || endOf(*action.castable()) <= clockMillis()) return &action;
    // Strictly earlier, so of two with the same end the first stays.
    if (!soonest || endOf(*action.castable()) < endOf(*soonest->castable())) soonest = &action;
  }
  return soonest ? soonest : fallback;
}

std::optional<std::int64_t> Readiness::nextEndAmong(const SubActions& actions) const {
  std::optional<std::int64_t> next;
  // Ends already past are left out. value_or(end) lets the first running cooldown stand as the
  // minimum until an earlier one is found.
  for (const Action& action : actions)
    if (const std::int64_t end = action.castable() ? endOf(*action.castable()) : 0; end > clockMillis())
      next = std::min(end, next.value_or(end));
  return next;
}

}  // namespace qn::game_actionbar
