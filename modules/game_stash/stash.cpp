/*
 * Shows what the supply stash holds and starts withdrawals from it. A report from the server
 * passes requests_, fills items_, rebuilds the category box and then the grid. The player's
 * choices are kept in the window's own widgets, and filter() reads them back at each drawing.
 * Closing clears items_, the pending search and the amount dialog along with the window, so
 * anything that another window needs from the stash has to be copied out first.
 */
#include "modules/game_stash/stash.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/game_interface/count_window.h"
#include "modules/game_market/market.h"
#include "modules/game_quickloot/quick_loot.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"
#include "modules/modulelib/handover.h"

namespace qn {

using namespace game_stash;

namespace {

constexpr int kSearchPauseMs = 150, kJumpMs = 100;

/// In the order of StashOrder.
constexpr const char* kOrders[] = {N_("Name (A-Z)"), N_("Name (Z-A)"), N_("Quantity (High to Low)"),
                                   N_("Quantity (Low to High)")};

/// The window that a change of language has interrupted.
struct LeftOpen {
  // Only the search is carried over. The category, trader and order begin again at what a newly
  // built window has.
  std::string search;
};

// An empty name is how fillBox tells that the type is missing, and it then shows the loading text.
std::string nameOf(const StashEntry& entry) { return entry.type ? entry.type->name() : ""; }

void fillBox(Widget& box, const StashEntry& entry) {
  auto& view = box.find<ItemView>("item");
  view.showItem(entry.itemId, entry.amount);
  showRarity(view, entry.type.get());
  const std::string name = nameOf(entry);
  box.setTooltip(name.empty() ? tr("Loading...") : tr("Name: %s \nCount: %d", name, groupThousands(entry.amount)));
}

Value chosenIn(const Widget& window, const char* id) {
  const ComboBox::Option* option = window.find<ComboBox>(id).currentOption();
  return option ? option->data : Value();
}

// PageUp and PageDown step by the largest int. Its negative still fits, as the range of int
// reaches one further below zero.
constexpr int kMost = std::numeric_limits<int>::max();

/// There may be thousands of one kind.
constexpr game_interface::CountKey kAmountKeys[] = {
    {"Right", 1}, {"Shift+Right", 10}, {"Ctrl+Right", 100}, {"Ctrl+Shift+Right", 1000},
    {"Left", -1}, {"Shift+Left", -10}, {"Ctrl+Left", -100}, {"Ctrl+Shift+Left", -1000},
    {"Up", 10},   {"Down", -10},       {"PageUp", kMost},   {"PageDown", -kMost}};

}  // namespace

MODULE(game_stash, Stash, 1110)

Class& Stash::type() {
  static Class c = Class::of<Stash>("Stash", Controller::type())
                       .property("stashController", [](Stash& self) { return &self; })
                       .operation("isOpen", &Stash::isOpen)
                       .operation("onSupplyStashClose", &Stash::onSupplyStashClose)
                       .operation("openManageContainers", &Stash::openManageContainers)
                       .operation("onSearchChange", &Stash::onSearchChange)
                       .operation("renderItems", &Stash::renderItems);
  return c;
}

// Connects for the length of this game, then reopens a window that was interrupted. Without both a
// left search and a stored report it stays closed until a report arrives.
void Stash::onGameStart() {
  connect(phase(), Session::heard<event::SupplyStash>(), [this](const event::SupplyStash& report) {
    if (requests_.answered()) onReport(report);
  });
  // He may open it again, though a refused request was not answered.
  connect(phase(), session().used, [this](const Position&, int itemId, int, int) {
    // Compared with openedBy_, which onReport sets when it builds the window. If item 100 opened
    // the stash and is used again while the window is closed, the requests start afresh; another
    // item leaves them alone.
    if (!hasUi() && itemId == openedBy_) requests_ = {};
    usedLast_ = itemId;
  });
  const auto left = takeOver<LeftOpen>();
  const auto* report = session().latest<event::SupplyStash>();
  if (!left || !report) return;
  // Goes straight to onReport, past the check of requests_, because this report had already
  // arrived and answers no new request.
  onReport(*report);
  // The search field exists only after onReport has built the window.
  ui().find("searchEdit").setText(left->search);
}

void Stash::onGameEnd() {
  // Read before the close below destroys the field. With no window there is no field, nothing is
  // handed over, and the next start opens nothing.
  if (const Widget* search = findWidget("#searchEdit")) handOver(LeftOpen{search->text()});
  onSupplyStashClose();
  requests_ = {};
}

// The window

void Stash::onReport(const event::SupplyStash& report) {
  // Only the first report builds the window. Later ones refresh it and leave openedBy_ as it was.
  if (!hasUi()) {
    openedBy_ = usedLast_;
    buildWindow();
  }
  // The order matters: the categories are taken from the new items, and the drawing reads the
  // category that is chosen in the refilled box.
  items_.report(report.items);
  offerCategories();
  renderItems();
}

void Stash::buildWindow() {
  Widget& window = loadUi("game_stash");
  auto &traders = window.find<ComboBox>("sellerCombo"), &orders = window.find<ComboBox>("sortCombo");
  traders.addOption(tr("No Trader Selected"));
  // The plain name is stored as the option's data, so that the filter does not depend on the
  // translated label.
  for (const std::string& name : buyingTraders()) traders.addOption(tr("Sell to %s", name), name);
  // The index is stored as data and cast back to StashOrder in filter(), so a new order needs the
  // same position in both lists.
  for (std::size_t order = 0; order < std::size(kOrders); ++order) orders.addOption(tr(kOrders[order]), order);
  // Connected after the traders and orders are filled in, so that filling them draws nothing. The
  // categories are filled later, under isFillingChoices_.
  for (const char* id : {"stashCombo", "sellerCombo", "sortCombo"})
    connect(&window, window.find<ComboBox>(id).optionChanged, [this] { renderItems(); });
  connect(&window, window.find("searchEdit").textChanged, [this] { onSearchChange(); });

  auto& grid = window.find<ListView>("itemsPanel");
  connect(&window, grid.rowCreated, [this, &grid](Widget& box) {
    connect(&box, box.mouseReleased, [this, &grid](Widget& released, Point at, MouseButton button) {
      // The entry is looked up at the release and not when the box is made, so it is the one that
      // the box stands for at that moment.
      const auto* entry = grid.itemOf<StashEntry>(released);
      // A click counts if the box holds the selected entry and the pointer is still over it;
      // dragging off the box before the release cancels it.
      if (!entry || entry != grid.selected<StashEntry>() || !released.containsPoint(at)) return false;
      // A plain left click asks for an amount. Left with Ctrl falls through to the menu, as does
      // the right button. Other buttons do nothing but still count as handled.
      if (button == MouseButton::Left && !keyboard().isCtrlPressed())
        askForAmount(entry->itemId, entry->amount);
      else if (button == MouseButton::Left || button == MouseButton::Right)
        showMenu(*entry, at);
      return true;
    });
  });
  showOnTop(window, &grid);
}

void Stash::offerCategories() {
  auto& box = ui().find<ComboBox>("stashCombo");
  // Remembered before the options are cleared, so that a new report does not undo the player's
  // choice.
  const Value chosen = chosenIn(ui(), "stashCombo");
  // Keeps renderItems from drawing on behalf of a box that is only half filled.
  isFillingChoices_ = true;
  box.clearOptions();
  box.addOption(tr("Show All"), StashFilter::kAnyCategory);
  for (int category : items_.categories()) box.addOption(tr("Show %s", tr(categoryLabel(category))), category);
  box.addOption(tr("Show Imbuement Items"), StashFilter::kImbuementItems);
  box.setCurrentOptionByData(chosen);
  isFillingChoices_ = false;
}

// Needs the window, since the widgets are the only place where these choices are kept.
StashFilter Stash::filter() const {
  return {.search = ui().find("searchEdit").text(),
          .category = static_cast<int>(chosenIn(ui(), "stashCombo").whole()),
          .trader = chosenIn(ui(), "sellerCombo").text(),
          .order = static_cast<StashOrder>(chosenIn(ui(), "sortCombo").whole())};
}

void Stash::onSearchChange() {
  scheduleNamed(
      "search", [this] { renderItems(); }, kSearchPauseMs);
}

void Stash::renderItems() {
  // Scripts can call this without a window, so it has to bear being called when there is nothing
  // to draw.
  if (!hasUi() || isFillingChoices_) return;
  auto& grid = ui().find<ListView>("itemsPanel");
  const StashFilter wanted = filter();
  grid.setItems(items_.listed(wanted), &StashEntry::itemId, fillBox, wanted);
  // Shown for an empty stash as well as for a filter that lets nothing through.
  ui().find("noItems").setVisible(grid.count() == 0);
}

// Also runs when no window is open, as at the end of a game, so each step has to bear finding
// nothing to do.
void Stash::onSupplyStashClose() {
  requests_.windowClosed();
  items_ = {};
  cancelNamed("search");
  if (amountDialog_) amountDialog_->destroy();
  destroyUi();
}

// One item

void Stash::askForAmount(std::uint16_t itemId, std::uint32_t amount) {
  // At most one amount dialog exists at a time. An amount of 0 opens none, but still closes the
  // earlier one.
  if (amountDialog_) amountDialog_->destroy();
  const Ref<WindowWidget> dialog = amount > 0 ? openModal<WindowWidget>("StashSelectAmount") : nullptr;
  if (!dialog) return;
  amountDialog_ = dialog.get();
  game_interface::askForCount(
      itemId, static_cast<int>(amount), *dialog,
      [this, itemId](int count) {
        // Holds the id and not the entry, since a new report may replace the list while the dialog
        // is open.
        requests_.send(request::WithdrawFromStash{itemId, static_cast<std::uint32_t>(count)});
      },
      kAmountKeys);
}

void Stash::showMenu(const StashEntry& entry, Point at) {
  const Ref<PopupMenu> menu = openModal<PopupMenu>("PopupMenu");
  if (!menu) return;
  menu->setGameMenu(true);
  // The entry is copied into the action, because the reference belongs to the grid's list, which a
  // report may replace before the player picks.
  menu->addOption(tr("Retrieve"), [this, entry] { askForAmount(entry.itemId, entry.amount); });
  menu->addSeparator();
  menu->addOption(tr("Cyclopedia"), [this, id = entry.itemId] { showInCyclopedia(id); });
  if (entry.type && entry.type->has(ThingAttribute::Market)) {
    menu->addSeparator();
    menu->addOption(tr("Show in Market"), [this, type = entry.type] { showInMarket(type); });
  }
  if (const auto* loot = loaded<QuickLoot>()) {
    menu->addSeparator();
    loot->addMenuEntry(*menu, entry.itemId);
  }
  menu->display(at);
}

// To other windows

void Stash::showInCyclopedia(std::uint16_t itemId) {
  auto* cyclopedia = loaded<Cyclopedia>();
  // Checked before closing, so that the stash stays open when there is no cyclopedia to go to.
  if (!cyclopedia) return;
  onSupplyStashClose();
  cyclopedia->openItem(itemId);
}

void Stash::showInMarket(const Ref<ThingType>& type) {
  auto* market = loaded<Market>();
  if (!market) return;
  std::vector<game_market::Stock::Entry> held;
  // An empty filter lists all that is held. This has to come before the close, which empties
  // items_.
  for (const StashEntry& entry : items_.listed({})) held.push_back({entry.itemId, 0, entry.amount});
  onSupplyStashClose();
  market->openWith(held);
  // Keeps its own reference to the type and looks the market up again, as the module may be gone
  // when the delay of 100 ms is over.
  const auto redirect = [type] {
    if (auto* open = loaded<Market>()) open->onShowRedirect(*type);
  };
  scheduleNamed("showDeliveryItemMarket", redirect, kJumpMs);
}

void Stash::openManageContainers() {
  onSupplyStashClose();
  if (auto* loot = loaded<QuickLoot>()) loot->toggle();
}

}  // namespace qn
