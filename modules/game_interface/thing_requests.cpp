/*
 * Builds requests about things and chat text and sends them through the session, next to a few
 * tests that let callers decide what to offer. The only state kept here is one signal, which
 * sayAloud emits before it sends the text.
 */
#include "modules/game_interface/thing_requests.h"

#include "engine/game/session.h"
#include "engine/modules/module_loader.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/loot.h"
#include "rules/quick_loot.h"

namespace qn::game_interface {

Container* containerAround(const Thing& thing) {
  // The cast gives null for a thing that is no item, so a creature counts as lying in no
  // container.
  const auto* item = dynamic_cast<const Item*>(&thing);
  return item ? item->container() : nullptr;
}

bool isPortable(const Thing& thing) {
  return !thing.isCreature() && !thing.has(ThingAttribute::NotMoveable) && thing.has(ThingAttribute::Pickupable);
}

void lookAt(const Thing& thing) { session().send(request::Look{thing.reference()}); }

void openInPlace(const Thing& thing) {
  const Container* around = containerAround(thing);
  if (!around) return openInNewWindow(thing);
  session().send(request::OpenContainer{thing.reference(), static_cast<std::uint8_t>(around->number())});
}

void openInNewWindow(const Thing& thing) { session().send(request::OpenContainer{thing.reference(), std::nullopt}); }

void pickUp(const Thing& thing) { session().send(request::Move{thing.reference(), thing.position(), 1}); }

void sayAloud(const std::string& text) {
  saidAloud()(text);
  session().send(request::Talk{text});
}
void sayHi() { sayAloud("hi"); }

Signal<"said aloud", const std::string&>& saidAloud() {
  // Built at the first call and shared by all callers, so it exists however early someone connects
  // to it.
  static Signal<"said aloud", const std::string&> signal;
  return signal;
}

bool canQuickLoot() {
  return session().hasFeature(Feature::GameThingQuickLoot) && ModuleLoader::the().find("game_quickloot");
}

void quickLoot(const Thing& thing) { session().send(request::QuickLoot{kLootThisOne, thing.reference()}); }

void stow(const Item& item, Stowing what, int count) {
  const ThingRef which = item.reference();
  // The count is cut to 16 bits: 65,535 still fits, 65,536 would be sent as 0.
  session().send(request::StowInStash{which.pos, which.itemId, static_cast<std::uint16_t>(count), which.stackPos,
                                      static_cast<std::uint8_t>(what)});
}

}  // namespace qn::game_interface
