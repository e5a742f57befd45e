/*
 * Lists the worn items that have imbuements or room for them, with the time left on each, in a
 * side window. Updates from the server arrive as events during a game, and each one rebuilds the
 * whole list, leaving out items whose filter is off. The filters live in the settings rather than
 * in the object, so they are read anew whenever they are needed. Opening, closing and changing a
 * filter all send a request that tells the server whether the window is open.
 */
#include "modules/game_imbuementtracker/imbuement_tracker.h"

#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/view/item_view.h"
#include "modules/game_imbuementtracker/remaining_time.h"
#include "modules/gamelib/item_worth.h"
#include "modules/modulelib/game_menu.h"

namespace qn {

using namespace game_imbuementtracker;

MODULE(game_imbuementtracker, ImbuementTracker, 1155)

namespace {

constexpr const char* kSettings = "ImbuementTracker";

Record loadFilters() {
  const Record& node = settings().node(kSettings);
  // Until filters have been saved, all of them count as on.
  if (node.has("filters")) return node.get("filters").record();
  Record all;
  for (const Filter& filter : kFilters) all.set(filter.key, true);
  return all;
}

void saveFilters(const Record& filters) { settings().merge(kSettings, {{"filters", filters}}); }

// Fills one place of an item. Imbuements carry their own slot index, so the one for this place is
// searched for instead of being taken by position. An item with 3 slots and one imbuement at index
// 1 shows inactive, active, inactive.
void addSlot(Widget& slots, const event::TrackedItem& item, int index) {
  const auto imbuement = std::ranges::find(item.active, index, &event::ActiveImbuement::slotIndex);
  if (imbuement == item.active.end())
    return Widget::createNeeded("ImbuementSlotInactive", &slots)->setId(fmt::format("inactiveSlot{}", index));
  const Ref<Widget> slot = Widget::createNeeded("ImbuementSlot", &slots);
  slot->setId(fmt::format("slot{}", index));
  slot->change(&ComputedStyle::image, Image::load(fmt::format("/images/game/imbuing/icons/{}", imbuement->icon)));
  const TimeLabel time = labelOf(imbuement->duration);
  Widget& label = slot->find("duration");
  // labelOf() gives an empty text for a duration of 0; the icon then stands without a label.
  label.setVisible(!time.text.empty());
  label.setText(time.text);
  label.change(&ComputedStyle::color, time.color);
}

void addRow(Widget& list, const event::TrackedItem& item) {
  const Ref<Widget> row = Widget::createNeeded("InventoryItem", &list);
  const auto shown = make<Item>(item.item);
  auto& view = row->find<ItemView>("item");
  view.setItem(shown.get());
  view.setVirtual(true);
  showTier(view, shown->tier());
  // The slot count comes from the item, so places without an imbuement get a widget too.
  for (int index = 0; index < item.imbuementSlots; ++index) addSlot(row->find("imbuementSlots"), item, index);
}

}  // namespace

Class& ImbuementTracker::type() {
  using Self = ImbuementTracker;
  // The saveFilters operation writes back what loadFilters() gives, which stores the defaults if
  // nothing was saved before.
  static Class c = Class::of<Self>("ImbuementTracker", SideWindow::type())
                       .operation("getFilter", &Self::getFilter)
                       .operation("setFilter", &Self::setFilter)
                       .operation("loadFilters", [](Self&) { return loadFilters(); })
                       .operation("saveFilters", [](Self&) { saveFilters(loadFilters()); })
                       .operation("onUpdateImbuementTracker", &Self::showItems)
                       .property("imbuementTracker", [](Self& self) { return &self.window(); })
                       .property("imbuementTrackerButton", [](Self& self) { return self.button(); });
  return c;
}

void ImbuementTracker::onInit() {
  loadWindow({.layout = "imbuementtracker",
              .buttonId = "imbuementTrackerButton",
              .tooltip = tr("Imbuement Tracker"),
              .icon = "/images/options/button_imbuementtracker"});
  window().setContentMinimumHeight(80);
  window().find("miniwindowTitle").setText(tr("Imbuements"));
  window().find("miniwindowIcon").change(&ComputedStyle::image, Image::load("images/title"));
  addTitleButton(TitleButton::Menu, [this](Point) { showFilterMenu(); });
}

void ImbuementTracker::onGameStart() {
  follow<event::UpdateImbuementTracker>([this](const event::UpdateImbuementTracker& list) { showItems(list.items); });
  if (!isOpen()) requestDurations();  // an open window has asked for them
}

// An empty list clears the rows, so the next game does not begin with the items of the last one.
void ImbuementTracker::onGameEnd() { showItems({}); }

void ImbuementTracker::requestDurations() const { session().send(request::RequestImbuementDurations{isOpen()}); }

void ImbuementTracker::showItems(const std::vector<event::TrackedItem>& items) {
  Widget& list = window().find("contentsPanel");
  list.destroyChildren();
  // An item without a filter is never listed; otherwise the switch of its one filter decides.
  for (const event::TrackedItem& item : items)
    if (const Filter* filter = filterOf(item); filter && getFilter(filter->key)) addRow(list, item);
}

bool ImbuementTracker::getFilter(const std::string& key) const { return Config::asFlag(loadFilters().get(key)); }

bool ImbuementTracker::setFilter(const std::string& key) {
  // Refusing unknown keys keeps stray entries out of the saved record.
  if (std::ranges::none_of(kFilters, [&](const Filter& filter) { return filter.key == key; })) return false;
  Record filters = loadFilters();
  filters.set(key, !getFilter(key));
  saveFilters(filters);
  // The rows are not redrawn here: the new filter shows when the next update reaches showItems().
  requestDurations();
  return true;
}

void ImbuementTracker::showFilterMenu() {
  const auto menu = createGameMenu("ImbuementTrackerMenu");
  // The handlers may hold a reference to the filter, since kFilters outlives the menu. They ignore
  // the box's new state and flip the saved one.
  for (const Filter& filter : kFilters)
    menu->addCheckBox(tr(filter.text), getFilter(filter.key), [this, &filter](bool) { setFilter(filter.key); })
        .setId(filter.key);
  menu->display();
}

}  // namespace qn
