/*
 * Carries out a drag and drop by rewriting the store. After the lock check, moveAction chooses
 * between swapping whole slots, putting a slot's own action on a sub-position, and exchanging from
 * a sub-position.
 */
#include "modules/game_actionbar/slot_moves.h"

namespace qn::game_actionbar {
namespace {

bool slotOntoSlot(Store& store, SlotId from, SlotId to) {
  const SlotContent target = store.content(to);
  if (store.content(from).isMulti() && (target.isMulti() || target.own.canBeSubAction())) return false;
  return store.swap(from, to);
}

bool slotOntoSub(Store& store, SlotId from, Place to) {
  const SlotContent source = store.content(from);
  if (source.isMulti()) return store.swap(from, to.slot);
  const Action replaced = store.content(to.slot).at(to.sub);
  // The source slot gets what stood at the sub-position; if that was empty, the assign clears the
  // slot.
  return source.own.canBeSubAction() && store.assign(to, source.own) && store.assign({from}, replaced);
}

/// Swaps the two actions.
bool exchange(Store& store, Place sub, Place to) {
  const SlotContent target = store.content(to.slot);
  // Assigning to position 0 replaces all that a slot holds, so a drop there would wipe its
  // sub-actions.
  if (to.sub == 0 && target.isMulti()) return false;
  const Action moved = store.content(sub.slot).at(sub.sub), other = target.at(to.sub);
  return !moved.isEmpty() && (other.isEmpty() || other.canBeSubAction()) && store.assign(to, moved) &&
         store.assign(sub, other);
}

}  // namespace

bool moveAction(Store& store, Place from, Place to) {
  if (isBarLocked(from.slot.bar) || isBarLocked(to.slot.bar)) return false;
  // Position 0 is the slot itself, so within one slot only two sub-positions can change places.
  if (from.slot == to.slot) return from.sub > 0 && to.sub > 0 && exchange(store, from, to);
  if (from.sub > 0) return exchange(store, from, to);
  return to.sub > 0 ? slotOntoSub(store, from.slot, to) : slotOntoSlot(store, from.slot, to.slot);
}

}  // namespace qn::game_actionbar
