// What a player sees when he looks at something.

#include <fmt/format.h>

#include "practice/topics/belongings.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

std::string describe(const Item& item, bool isClose) {
  const std::string& name = item.type().name();
  std::string text = "You see " + counted(item.count(), name) + ".";
  if (isClose && item.has(ThingAttribute::Pickupable))
    text += fmt::format("\nWeight: {:.2f} oz.", item.weight() / 100.0);
  if (!item.type().description().empty()) text += "\n" + item.type().description();
  if (!item.text.empty()) text += "\nYou read: " + item.text;
  return text;
}

class Looking : public Topic {
  void start() override { hear(&Looking::onLook); }

  void onLook(Player& player, const request::Look& look) {
    if (look.thing.creatureId) {
      const Creature* creature = game().creature(look.thing.creatureId);
      if (!creature || !sees(player.position(), creature->position())) return;
      return player.tell(MessageMode::Look, "You see " + (creature == &player ? "yourself" : creature->name()) + ".");
    }
    const Place place = topic<Belongings>().findInSight(player, look.thing);
    player.tell(MessageMode::Look, describe(*place.item, !place.isOnMap() || isNear(player.position(), place.square)));
  }
};

}  // namespace

TOPIC(looking, Looking)

}  // namespace qn::practice
