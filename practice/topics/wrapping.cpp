// Furniture is wrapped into a kit that can be carried, and unwrapped on the floor.

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kKit = 23398, kChair = 2330, kPuff = 3;

struct KitContent {
  static constexpr const char* kKeptAs = "wrapped";
  std::uint16_t id = kChair;
};
DESCRIBE(KitContent, id)

class Wrapping : public Topic {
  void start() override { hear(&Wrapping::onWrap); }

  void onWrap(Player& player, const request::Wrap& wrap) {
    Belongings& belongings = topic<Belongings>();
    const Place place = belongings.find(player, wrap.item);
    const bool isKit = place.item->has(ThingAttribute::Unwrapable);
    if (!isKit && !place.item->has(ThingAttribute::Wrapable)) throw Refusal("You cannot wrap this.");
    if (!place.isOnMap()) throw Refusal("Put it on the floor first.");
    // A new item, since the two lie at different heights of the square.
    const Ref<Item> other = game().newItem(isKit ? place.item->state<KitContent>().id : kKit);
    if (!isKit) other->state<KitContent>().id = place.item->id();
    belongings.take(player, place);
    belongings.put(player, {.square = place.square}, other);
    game().showEffect(place.square, kPuff, &player);
  }
};

}  // namespace

TOPIC(wrapping, Wrapping)

}  // namespace qn::practice
