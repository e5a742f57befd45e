// The names of what a player carries, for the tooltips of his action bars.

#include <set>

#include "engine/protocol/messages/containers.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

/// All kinds that he has carried since his login.
struct Named {
  std::set<std::uint16_t> ids;
};

class ItemNames : public Topic {
  void start() override {
    game().carriedChanged.add([this](Player& player) { sendWhenNew(player); });
  }

  void login(Player& player) override {
    player.state<Named>() = {};
    sendWhenNew(player);
  }

  void sendWhenNew(Player& player) const {
    std::set<std::uint16_t>& ids = player.state<Named>().ids;
    const std::size_t before = ids.size();
    const auto add = [&](const auto& self, const Item& item) -> void {
      ids.insert(item.id());
      for (const Ref<Item>& inside : item.contents()) self(self, *inside);
    };
    for (const Ref<Item>& worn : player.worn)
      if (worn) add(add, *worn);
    if (ids.size() == before) return;
    event::HotkeyItems names;
    for (const std::uint16_t id : ids) {
      const Ref<Item> item = game().newItem(id);
      names.items.push_back({game().describe(*item), item->type().name()});
    }
    player.send(names);
  }
};

}  // namespace

TOPIC(item_names, ItemNames)

}  // namespace qn::practice
