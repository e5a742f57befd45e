#include "modules/game_interface/clicks.h"

#include "engine/game/session.h"
#include "engine/graphics/keys.h"
#include "engine/protocol/messages/combat.h"
#include "engine/toolkit/keyboard.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_interface {

void openOrUse(Thing& thing) {
  auto* item = dynamic_cast<Item*>(&thing);
  auto* screen = loaded<GameInterface>();
  if (item && item->has(ThingAttribute::Container)) {
    const Container* parent = item->container();
    session().send(request::OpenContainer{item->reference(), parent ? std::optional(parent->number()) : std::nullopt});
  } else if (item && item->has(ThingAttribute::MultiUse) && screen) {
    screen->startUseWith(*item);
  } else {
    session().send(request::Use{thing.reference()});
  }
}

bool answerClick(const ThingClick& click) {
  LocalPlayer* player = session().localPlayer();
  if (!player) return false;
  const int modifiers = keyboard().modifiers();
  if (modifiers == ShiftModifier && click.look) return session().send(request::Look{click.look->reference()}), true;
  if (keyboard().isPrimaryModifierOnly(modifiers) && click.use) return openOrUse(*click.use), true;

  player->stopAutoWalk();
  if (!click.place || modifiers != 0 || click.button != MouseButton::Left) return false;
  player->autoWalkTo(*click.place);
  if (options().autoChaseOverride && session().attackedCreature() && session().chaseMode() == ChaseMode::ChaseOpponent)
    session().send(request::SetChaseMode{ChaseMode::DontChase});
  return true;
}

}  // namespace qn::game_interface
