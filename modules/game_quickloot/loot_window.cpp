// Quick loot's window: a row of containers for each category, and the items of the active list.

#include "engine/base/translation_marker.h"
#include "engine/game/tile.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/item_view.h"
#include "modules/game_quickloot/quick_loot.h"
#include "rules/quick_loot.h"

namespace qn {

using namespace game_quickloot;

namespace {

/// The market's categories, and two of its own.
constexpr std::pair<std::uint8_t, const char*> kCategories[] = {{kUnassignedLoot, N_("Unassigned")},
                                                                {kGoldLoot, N_("Gold")},
                                                                {1, N_("Armors")},
                                                                {2, N_("Amulets")},
                                                                {3, N_("Boots")},
                                                                {4, N_("Containers")},
                                                                {24, N_("Creature\nProducts")},
                                                                {5, N_("Decoration")},
                                                                {6, N_("Food")},
                                                                {7, N_("Helmets\nand Hats")},
                                                                {8, N_("Legs")},
                                                                {9, N_("Others")},
                                                                {10, N_("Potions")},
                                                                {11, N_("Rings")},
                                                                {12, N_("Runes")},
                                                                {13, N_("Shields")},
                                                                {14, N_("Tools")},
                                                                {15, N_("Valuables")},
                                                                {16, N_("Weapons:\nAmmo")},
                                                                {17, N_("Weapons:\nAxes")},
                                                                {18, N_("Weapons:\nClubs")},
                                                                {19, N_("Weapons:\nDistance")},
                                                                {20, N_("Weapons:\nSwords")},
                                                                {21, N_("Weapons:\nWands")}};

/// What a control of a container row means.
struct RowAction {
  // The caller names the field that holds its action: "Select" to choose, "click" to open,
  // "borrar" to clear. The category is read from the parent, so the control has to be a direct
  // child of a row made by buildWindow().
  RowAction(const Widget& control, const char* field)
      : action(static_cast<LootAction>(fromValue<std::uint8_t>(control.field(field)))),
        category(fromValue<std::uint8_t>(needed(control.parent()).field("category"))) {}

  // Gives a reference into the report, so that callers can assign the new id directly. It holds
  // until the report's containers change.
  std::uint16_t& slotIn(event::QuickLootContainers& report) const {
    auto row = std::ranges::find(report.containers, category, &event::LootContainer::category);
    // A category the server has not reported gets a new row at the end.
    if (row == report.containers.end()) row = report.containers.insert(row, {category});
    return isForObtainer(action) ? row->obtainerId : row->lootId;
  }
  // The default stands for no container, as opening and clearing need no more than action and
  // category. Callers change report_ only if this gives true.
  bool send(const ThingRef& container = {.stackPos = 0}) const {
    return session().send(request::SendLootContainer{static_cast<std::uint8_t>(action), category, container.pos,
                                                     container.itemId, container.stackPos});
  }

  LootAction action;
  std::uint8_t category;
};

std::string nameOf(std::uint16_t id) {
  // An id without a type or with a nameless one shows as "Unknown". The search runs over the same
  // text, so that word finds such items.
  const ThingType* type = ThingTypes::the().thingType(id);
  return type && !type->name().empty() ? type->name() : tr("Unknown");
}

void fillItemRow(Widget& row, std::uint16_t id) {
  row.setId(std::to_string(id));
  row.find("label").setText(nameOf(id));
  row.find<ItemView>("item").setItemId(id);
}

/// A left click on a slot or a square, which may be empty. Any other release cancels.
bool isChoice(const ItemPicker::Pick& pick) { return pick.button == MouseButton::Left && (pick.isSlot || pick.tile); }

Ref<Item> chosenItem(const ItemPicker::Pick& pick) {
  // Null means a cancelled pick, but also an empty slot or a square whose top thing is no item.
  // Callers that must tell these apart ask isChoice() too.
  if (!isChoice(pick)) return nullptr;
  return pick.tile ? dynamic_cast<Item*>(pick.tile->topMoveThing()) : pick.item;
}

}  // namespace

void QuickLoot::show() {
  if (!session().isOnline()) return;
  // The window is built at the first showing and kept while hidden, until onGameEnd() destroys it.
  if (!hasUi()) buildWindow();
  // This widget is on for characters without premium.
  ui().find("premium").setOn(!needed(session().localPlayer()).values().premium);
  showOnTop(ui());
  // Comes after the window is shown, because loadFilterItems() does nothing for a hidden one.
  loadFilterItems();
}

void QuickLoot::hide() {
  if (hasUi()) ui().hide();
}

void QuickLoot::toggle() { hasUi() && ui().isShown() ? hide() : show(); }

void QuickLoot::buildWindow() {
  const CodeOwnerScope own(this);
  Widget& list = loadUi("quickloot").find("list");
  for (const auto& [category, label] : kCategories) {
    const Ref<Widget> row = Widget::createNeeded("QuicklootBagLabel", &list);
    row->setId(std::to_string(category));
    // RowAction and showContainers() find the row's category in this field, not in its id.
    row->setField("category", int{category});
    row->find("label").setText(tr(label));
  }
  // The server's report may have come before there was a window, and start() draws it only if
  // there is one.
  showContainers();
}

// The active list

void QuickLoot::loadFilterItems() {
  // Edits from menus and scripts come here too. A hidden window is left as it is, since show()
  // fills it again.
  if (!hasUi() || !ui().isShown()) return;
  const CodeOwnerScope own(this);  // the rows are this module's, whoever has changed the list
  const bool isAccepted = activeList() == Accepted;
  ui().find("skipped").setChecked(!isAccepted);
  ui().find("accepted").setChecked(isAccepted);
  Widget& filters = ui().find("filters");
  filters.find("add").setText(isAccepted ? tr("Add to Accepted Loot List") : tr("Add to Skipped Loot List"));
  filters.find("clear").setText(isAccepted ? tr("Clear Accepted Loot List") : tr("Clear Skipped Loot List"));
  filters.find("meaning").setText(isAccepted ? tr("Only these items are looted.")
                                             : tr("All but these items are looted."));
  ui().find<ListView>("ignoreList")
      .setItems(shownItems(), std::identity(), fillItemRow, isAccepted, ui().find("search").text());
}

// Works on a copy of the active list, so filtering leaves the stored one alone. It reads the
// search field and therefore needs the window.
std::vector<std::uint16_t> QuickLoot::shownItems() const {
  std::vector<std::uint16_t> shown = ids({});
  if (const std::string& search = ui().find("search").text(); !search.empty())
    std::erase_if(shown, [&](std::uint16_t id) { return !matchesSearch(nameOf(id), search); });
  return shown;
}

void QuickLoot::clearShownItems() {
  // Fixed before the question is asked and captured by value, so the answer removes the ids the
  // player was asked about, even if the search text has changed meanwhile.
  const std::vector<std::uint16_t> shown = shownItems();
  if (shown.empty()) return;
  const std::string question = shown.size() == 1
                                   ? tr("Do you want to take %s off this list?", nameOf(shown.front()))
                                   : tr("Do you want to take all %d items that are shown off this list?", shown.size());
  // The button's text serves as the title because loadFilterItems() keeps the active list's name
  // in it.
  confirm(ui().find("filters").find("clear").text(), question, [this, shown] {
    change({}, [&](std::vector<std::uint16_t>& ids) {
      std::erase_if(ids, [&](std::uint16_t id) { return std::ranges::count(shown, id) > 0; });
    });
  });
}

void QuickLoot::pickListItem() {
  const auto add = [this](const ItemPicker::Pick& pick) {
    const Ref<Item> item = chosenItem(pick);
    // Things that cannot be picked up are ignored without a message. The edit finds the window
    // hidden, so it is the show() below that brings the new row.
    if (item && item->has(ThingAttribute::Pickupable)) addLootList(item->id());
    show();
  };
  // The window makes way only once the picker has really started; otherwise no callback would come
  // to show it again.
  if (session().isOnline() && picker_.start(add)) hide();
}

// The containers

void QuickLoot::showContainers() {
  ui().find("fallbackPanel").find("checkbox").setChecked(report_.fallback);
  // Walks over a copy of the children, whose references keep the rows alive during the loop.
  for (const Ref<Widget>& row : std::vector(ui().find("list").children())) {
    const auto chosen = std::ranges::find(report_.containers, fromValue<int>(row->field("category")),
                                          [](const event::LootContainer& each) { return int{each.category}; });
    // A category without an entry gets 0 in both slots, which clears what was shown before. "item"
    // is the container for loot, "item2" the one for obtaining.
    const bool isChosen = chosen != report_.containers.end();
    row->find<ItemView>("item").setItemId(isChosen ? chosen->lootId : 0);
    row->find<ItemView>("item2").setItemId(isChosen ? chosen->obtainerId : 0);
  }
}

void QuickLoot::chooseItem(Widget& control) {
  // Action and category are read now and captured by value, so the later callback does not depend
  // on the control still being there.
  const auto onChooseItem = [this, rowAction = RowAction(control, "Select")](const ItemPicker::Pick& pick) {
    const Ref<Item> item = chosenItem(pick);
    // A cancelled pick skips this check and just brings the window back. A made one needs a
    // container that does not lie on the map; an empty slot is refused as well.
    if (isChoice(pick) && (!item || !item->has(ThingAttribute::Container) || item->position().isOnMap())) {
      tell(tr("Invalid Loot Container"), tr("You can only select containers you carry in your inventory."),
           [this] { show(); });
      return;
    }
    // The item cannot be null here, because the check above has returned for a choice without one.
    // The report changes only if the request went out, so the rows do not show a container the
    // server was not told of.
    if (isChoice(pick) && rowAction.send(item->reference())) rowAction.slotIn(report_) = item->id();
    show();
    showContainers();
  };
  if (session().isOnline() && picker_.start(onChooseItem)) hide();
}

/// Also when it may be open already: two containers of one kind look the same from here.
bool QuickLoot::openContainer(Widget& control) const { return RowAction(control, "click").send(); }

void QuickLoot::clearItem(Widget& control) {
  const RowAction rowAction(control, "borrar");
  // Clearing is a request without a container, and 0 in the report makes the slot empty at the
  // redraw.
  if (rowAction.send()) rowAction.slotIn(report_) = 0;
  showContainers();
}

void QuickLoot::fallback(bool isOn) {
  // The old value is compared with the new one, so a call that repeats the known state sends
  // nothing.
  if (std::exchange(report_.fallback, isOn) != isOn)
    session().send(
        request::SendLootContainer{.action = static_cast<std::uint8_t>(LootAction::SetFallback), .fallback = isOn});
}

}  // namespace qn
