// What is to be seen on a player besides his outfit: some gear, and the effects that tests attach. A client is told
// of both whenever he comes into its sight.

#include "engine/protocol/messages/outfits.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

struct ShownGear {
  InventorySlot slot;
  std::uint16_t item, paperdoll;
};
constexpr ShownGear kShownGear[] = {
    {InventorySlot::Head, 3375, 1},   // soldier's helmet
    {InventorySlot::Left, 3264, 2},   // sword
    {InventorySlot::Right, 3412, 3},  // wooden shield
    {InventorySlot::Body, 3357, 4},   // plate armour
    {InventorySlot::Back, 2858, 5},   // red backpack
};

constexpr std::uint16_t kArmedLook = 35;  // the centipede wears a helmet, a sword and a shield

struct Attached {
  std::vector<std::uint16_t> paperdolls;
  std::map<std::uint16_t, bool> effects;  // also those that have ended: a client may still remember them
};

class Attachments : public Topic {
  void start() override {
    game().entered.add([this](Creature& creature) {
      Player* player = creature.player();
      if (!player) return;
      showGear(*player);
      player->told.add([this, player](const MessageKind& kind, const void* body) { onTold(*player, kind, body); });
    });
    game().carriedChanged.add([this](Player& player) { showGear(player); });
    offer("setAttachedEffect", [this](const std::string& name, std::uint16_t id, bool on) {
      Player& owner = game().player(name);
      owner.state<Attached>().effects[id] = on;
      for (const Ref<Player>& viewer : game().players())
        if (sees(viewer->position(), owner.position())) tellEffect(*viewer, owner, id, on);
    });
  }

  void showGear(Player& player) {
    std::vector<std::uint16_t> paperdolls;
    for (const ShownGear& gear : kShownGear)
      if (const Ref<Item>& worn = player.worn[static_cast<std::size_t>(gear.slot)]; worn && worn->id() == gear.item)
        paperdolls.push_back(gear.paperdoll);
    if (std::exchange(player.state<Attached>().paperdolls, paperdolls) != paperdolls)
      game().tell(player.position(), event::CreaturePaperdolls{player.id(), paperdolls});
  }

  void onTold(Player& viewer, const MessageKind& kind, const void* body) {
    if (&kind == &kindOf<event::AddThing>()) introduce(viewer, static_cast<const event::AddThing*>(body)->thing);
    if (&kind == &kindOf<event::MapTiles>())
      for (const auto& tile : static_cast<const event::MapTiles*>(body)->tiles)
        for (const ThingData& thing : tile.things) introduce(viewer, thing);
  }

  void introduce(Player& viewer, const ThingData& thing) {
    Creature* creature = thing.creature ? game().creature(thing.creature->id) : nullptr;
    if (creature && creature->monster && creature->data.outfit.type == kArmedLook)
      viewer.send(event::CreaturePaperdolls{creature->id(), {1, 2, 3}});
    if (!creature || !creature->player()) return;
    const Attached& attached = creature->state<Attached>();
    // Also when there is none: he may have taken off his last piece out of sight.
    viewer.send(event::CreaturePaperdolls{creature->id(), attached.paperdolls});
    for (const auto& [id, on] : attached.effects) tellEffect(viewer, *creature, id, on);
  }

  static void tellEffect(Player& viewer, const Creature& owner, std::uint16_t id, bool on) {
    if (on)
      viewer.send(event::AttachEffect{owner.id(), id});
    else
      viewer.send(event::DetachEffect{owner.id(), id});
  }
};

}  // namespace

TOPIC(attachments, Attachments)

}  // namespace qn::practice
