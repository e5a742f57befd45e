/*
 * Turns a slot into the flat record from which the template draws its two cells and their buttons.
 * slotRecord settles the lock, the prices and what the balance covers, then addCell adds the same
 * fields for both kinds under names built from the kind's two spellings.
 */
#include "modules/game_taskboard/preferred_slots.h"

#include <fmt/format.h>

#include "engine/base/translation_marker.h"
#include "modules/game_taskboard/helpers.h"

namespace qn::game_taskboard {
namespace {

void addCell(Record& record, const CellKind& kind, int raceId, bool hasSelection) {
  const auto add = [&](const char* pattern, const char* word, Value value) {
    // "show{}Clear" with "Preferred" becomes "showPreferredClear". The pattern is known only at
    // run time, which fmt has to be told.
    record.append(fmt::format(fmt::runtime(pattern), word), std::move(value));
  };
  const bool isFilled = raceId > 0;
  const RaceLook look = isFilled ? lookOfRace(raceId) : RaceLook{N_("Empty"), {}};
  add("{}Id", kind.field, raceId);
  add("{}Name", kind.field, look.name);
  if (look.outfit) add("{}Outfit", kind.field, toValue(*look.outfit));
  for (const char* shown : {"show{}Creature", "show{}Clear"}) add(shown, kind.Field, int{isFilled});
  for (const char* shown : {"show{}Placeholder", "show{}Assign"}) add(shown, kind.Field, int{!isFilled});
  add("{}ButtonText", kind.field, isFilled ? N_("Clear") : N_("Assign"));
  add("{}Action", kind.field, std::string(isFilled ? "clear" : "assign") + kind.Field);
  // This covers only the selection; whether the balance suffices is told by canAssign and
  // canClear.
  add("can{}Act", kind.Field, isFilled || hasSelection);
}

}  // namespace

std::uint32_t usualUnlockCost(int slotNumber) {
  return kUnlockCosts.contains(slotNumber) ? kUnlockCosts.at(slotNumber) : 0;
}

Record slotRecord(const event::PreferredSlot& slot, const SlotTerms& terms) {
  const bool isLocked = slot.locked == 1;
  // Without a price from the server, slot 4 costs 900. Slot 1 has no usual price and gets 0, which
  // the test below keeps from counting as affordable.
  const std::uint32_t price = slot.price > 0 ? slot.price : usualUnlockCost(slot.slot);
  Record record{
      {"slotNum", int{slot.slot}},    {"slotTitle", slot.slot == 1 ? N_("Main Slot") : N_("Additional Slots")},
      {"unlocked", int{!isLocked}},   {"locked", int{isLocked}},
      {"lockPrice", price},           {"canUnlock", price > 0 && terms.balance >= price},
      {"actionCost", kAssignCost},    {"canAssign", terms.balance >= kAssignCost},
      {"clearCost", terms.clearCost}, {"canClear", terms.balance >= terms.clearCost}};
  for (const CellKind& kind : {kPreferredCell, kUnwantedCell})
    addCell(record, kind, slot.*kind.race, terms.hasSelection);
  return record;
}

}  // namespace qn::game_taskboard
