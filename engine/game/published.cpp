#include "engine/game/published.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/raw_message.h"
#include "engine/script/script_host.h"

namespace qn {

void publishGame(ScriptHost& host) {
  host.setGlobal("g_session", &session());
  host.setGlobal("g_world", &world());
  host.setGlobal("g_types", &ThingTypes::the());
  for (Class* c : {&Thing::type(), &Item::type(), &Creature::type(), &LocalPlayer::type(), &Tile::type(),
                   &Container::type(), &ThingType::type(), &RawMessage::type()})
    host.publish(*c);
}

}  // namespace qn
