// What a player sees when he looks at something.

#include <fmt/format.h>

#include "practice/topics/belongings.h"
#include "practice/wording.h"
#include "rules/vocations.h"

namespace qn::practice {
namespace {

constexpr const char* kGuild = "Alderbrook Watch";  // of all who have a vocation

// The weight is kept in hundredths of an ounce: 1250 reads as 12.50 oz. It is told just for things
// that are close and can be picked up, while the description and any written text show at every
// distance.
std::string describeItem(const Item& item, bool isClose) {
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

  std::string describe(Creature& creature) {
    const Player* seen = creature.player();
    if (!seen) return "You see " + creature.name() + ".";
    const char* who = game().roster().sexOf(seen->id()) == Sex::Female ? "She" : "He";
    const std::string text = fmt::format("You see {} (Level {}). {} ", seen->name(), seen->level(), who);
    // Without a vocation there is no guild to name, so the text ends here.
    if (seen->vocation() == Vocation::None) return text + "has no vocation.";
    ServerVocation vocation = translateVocation(seen->vocation());
    // Vocations that come before EliteKnight in the enum are told by their base name, so this
    // comparison depends on the order of the enum.
    if (seen->vocation() < Vocation::EliteKnight) vocation = baseVocation(vocation);
    return text + fmt::format("is {}. {} is a member of the {}, which meets at the temple.",
                              withArticle(toLower(std::string(serverVocationName(vocation)))), who, kGuild);
  }

  void onLook(Player& player, const request::Look& look) {
    if (look.thing.creatureId) {
      Creature* creature = game().creature(look.thing.creatureId);
      // A creature that is gone or out of view gets no answer at all, rather than a refusal.
      if (!creature || !sees(player.position(), creature->position())) return;
      return player.tell(MessageMode::Look, creature == &player ? "You see yourself." : describe(*creature));
    }
    const Place place = topic<Belongings>().findInSight(player, look.thing);
    // What is not on the map counts as near, so its weight can show.
    player.tell(MessageMode::Look,
                describeItem(*place.item, !place.isOnMap() || isNear(player.position(), place.square)));
  }
};

}  // namespace

TOPIC(looking, Looking)

}  // namespace qn::practice
