// The looting panel: a grid of what to loot, and a row of the bags that take it.

#include <array>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/container.h"
#include "engine/game/session.h"
#include "engine/view/item_view.h"
#include "mods/game_bot/panels/config_list_panel.h"
#include "mods/game_bot/panels/looter.h"

namespace qn::game_bot {
namespace {

constexpr std::size_t kBagSlots = 5;

/// What he opens at his locker is no loot.
bool isAtLocker() {
  // Looks for the words anywhere in the name in lower case, so one open depot window is enough,
  // whichever container opened last.
  const auto isOfDepot = [](const Container* container) {
    const std::string name = toLower(container->name());
    return std::ranges::any_of(std::array{"locker", "depot", "inbox"},
                               [&](const char* word) { return name.find(word) != name.npos; });
  };
  return std::ranges::any_of(session().containers(), isOfDepot);
}

/// Whole rows of five, with at least two free slots.
std::size_t slotsFor(std::size_t items) { return std::max<std::size_t>(10, (items + 2 + 4) / 5 * 5); }

// Shows the active config as item slots and writes it back as text. A changed slot leads to
// rewrite, which collects all slots into a new list and passes its text to the base class; show
// goes the other way and also renews the list that run gives to the looter.
class LootingPanel : public ConfigListPanel {
 public:
  LootingPanel(ScriptSet& set, Widget& parent)
      : ConfigListPanel(set, parent,
                        {"LootingPanel", "looting", N_("Looting editor"), "name:Config name",
                         tr("Do you want to remove current looting config?"), std::nullopt}),
        grid_(&ui_->find("items")) {
    for (std::size_t i = 0; i < kBagSlots; ++i) {
      bagSlots_.push_back(&ui_->find<ItemView>("item" + std::to_string(i + 1)));
      // Connected once for the panel's whole life, unlike the grid's slots, which show makes anew.
      connect(this, bagSlots_.back()->itemChanged, [this] { rewrite(); });
    }
  }

  void run() const {
    if (isEnabled()) lootOnce(set_, list_);
  }

 private:
  void show(const std::string& config, bool isActive) override {
    list_ = LootList::read(config);
    grid_->destroyChildren();
    itemSlots_.clear();
    // The rows leave spare slots for new loot: 8 items get 10 slots, 9 get 15. Without an active
    // config the grid stays empty.
    for (std::size_t i = 0; isActive && i < slotsFor(list_.items.size()); ++i) {
      const auto slot = Widget::create<ItemView>("BotItem", grid_.get());
      slot->setFocusable(true);
      if (i < list_.items.size()) slot->setItemId(list_.items[i]);
      // Connected after the item is set, so that filling the slot does not count as an edit.
      connect(this, slot->itemChanged, [this, i] {
        rewrite();
        // By position, not by slot, since show replaces the slots.
        focusEntry(*grid_, i);
      });
      itemSlots_.push_back(slot);
    }
    for (std::size_t i = 0; i < kBagSlots; ++i) {
      bagSlots_[i]->clearItem();
      if (i < list_.containers.size()) bagSlots_[i]->setItemId(list_.containers[i]);
    }
  }

  void rewrite() {
    // The bag slots stay connected while show clears and refills them; without this check a
    // half-filled row could be stored.
    if (isRefreshing()) return;
    // Starts from a copy, so that lines which are not shown here, such as the name, survive the
    // edit.
    LootList changed = list_;
    changed.items.clear();
    for (const Ref<ItemView>& slot : itemSlots_) changed.items.push_back(slot->itemId());
    changed.containers.resize(std::max(changed.containers.size(), kBagSlots));  // those without a slot stay
    // Of seven stored bags the first five are replaced by what the slots hold, and the last two
    // remain.
    for (std::size_t i = 0; i < kBagSlots; ++i) changed.containers[i] = bagSlots_[i]->itemId();
    setActiveConfig(changed.text());
  }

  const Ref<Widget> grid_;
  std::vector<Ref<ItemView>> itemSlots_, bagSlots_;
  LootList list_;
};

}  // namespace

void buildLooting(ScriptSet& set, Widget& parent) {
  const auto panel = make<LootingPanel>(set, parent);
  // Called after construction, because a virtual call from the base class constructor would not
  // reach this class's show.
  panel->refresh();
  // While the attacking panel is on, it marks the corpses alone.
  set.on("onContainerOpen", [attacking = Stored(set, "attacking")](Container& opened, Container* previous) {
    // A container opened in the window of another takes over its mark, so bags within a corpse are
    // looted too; a new window is marked unless the locker is open.
    if (!attacking.isEnabled())
      opened.setField("autoLooting", previous ? previous->field("autoLooting") : !isAtLocker());
  });
  // The closure shares ownership of the panel, which therefore lives at least as long as the
  // macro.
  set.macro(200, "", [panel] { panel->run(); });
}

}  // namespace qn::game_bot
