// Everybody has a horse.

#include "engine/protocol/messages/outfits.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Lets a player mount or dismount on request by changing the mount in a copy of his outfit and
// handing that to the game; a request for the state he is already in is dropped.
constexpr std::uint16_t kHorse = 300;

class Riding : public Topic {
  void start() override { hear(&Riding::onMount); }

  void onMount(Player& player, const request::SetMounted& mounted) {
    Outfit outfit = player.data.outfit;
    if (mounted.on == (outfit.mount.value != 0)) return;
    outfit.mount.value = mounted.on ? kHorse : 0;
    game().setOutfit(player, outfit);
  }
};

}  // namespace

TOPIC(riding, Riding)

}  // namespace qn::practice
