// What a player sees when he looks at something.

#include <fmt/format.h>

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

std::string withArticle(const std::string& name) {
  const bool startsWithVowel = !name.empty() && std::string_view("aeiou").find(name[0]) != std::string_view::npos;
  return (startsWithVowel ? "an " : "a ") + name;
}

std::string severalOf(int count, std::string_view name) {
  return fmt::format("{} {}{}", count, name, name.ends_with("s") || name.ends_with("sh") ? "" : "s");
}

std::string describe(const Item& item, bool isClose) {
  const std::string& name = item.type().name();
  std::string text = "You see " + (item.count() > 1 ? severalOf(item.count(), name) : withArticle(name)) + ".";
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
