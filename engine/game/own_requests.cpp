// What this client's own requests change on its side, before the server answers.

#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"

namespace qn {

void Session::cancelAttackAndFollow() {
  if (player_) player_->stopAutoWalk();
  send(request::CancelAttackAndFollow());
}

// Without a player, no step may be asked.
bool Session::mayAsk(const request::Walk&) const { return player_ && player_->mayAskStep(); }

bool Session::mayAsk(const request::Turn& turn) const { return turn.direction <= Direction::West; }

void Session::asked(const request::Move& move) { noteMove(move.thing); }
void Session::asked(const request::MoveToParentContainer& move) { noteMove(move.item); }
void Session::noteMove(const ThingRef& moved) {
  // The cast gives null both for no thing and for a thing that is not an item, so moving a
  // creature, or an item outside a container, notes nothing.
  auto* item = dynamic_cast<Item*>(find(moved));
  if (Container* around = item ? item->container() : nullptr) around->noteMove(*item);
}

void Session::asked(const request::Use& use) {
  // When nothing is found there, no container is expected, but the use is still reported below.
  if (const Thing* thing = find(use.thing); thing && thing->has(ThingAttribute::Container)) containerAsked(use.thing);
  used(use.thing.pos, use.thing.itemId, use.thing.stackPos, 0);
}
// The request names an item by its id alone, so an invalid position and stack place 0 fill in for
// where it lies.
void Session::asked(const request::UseInventoryItem& use) { used(Position::invalid(), use.itemId, 0, use.subType); }
void Session::asked(const request::UseWith& use) {
  usedWith(use.thing.pos, use.thing.itemId, find(use.target), use.subType);
}
void Session::asked(const request::UseInventoryItemWith& use) {
  usedWith(Position::invalid(), use.itemId, find(use.target), use.subType);
}

void Session::asked(const request::OpenPrivateChannel& open) { privateChatAsked(open.name); }
void Session::asked(const request::RemoveVip& vip) { vips_.erase(vip.id); }
// Changes only an entry that exists: find() is used rather than operator[], so an unknown id adds
// none.
void Session::asked(const request::EditVip& edit) {
  const auto vip = vips_.find(edit.id);
  if (vip == vips_.end()) return;
  vip->second.description = edit.description;
  vip->second.icon = edit.icon;
  vip->second.notify = edit.notify;
  vip->second.groups = edit.groups;
}

}  // namespace qn
