// A knife takes the skin off a slain beast, which leaves a carcass.

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kKnife = 5908, kCarcass = 4012;
const std::map<std::uint16_t, std::uint16_t> kTrophies = {{4025, 5897}, {4047, 5893}};  // by the corpse

class Skinning : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const Ref<Item>& corpse = target.place.item;
      if (place.item->id() != kKnife || !corpse || !corpse->type().name().starts_with("slain ")) return false;
      const auto trophy = kTrophies.find(corpse->id());
      if (topic<Belongings>().become(player, target.place, kCarcass) && trophy != kTrophies.end())
        topic<Belongings>().give(player, game().newItem(trophy->second));
      return true;
    });
  }
};

}  // namespace

TOPIC(skinning, Skinning)

}  // namespace qn::practice
