/*
 * Adds up the gold value of the loot or the supplies of a hunt and shows the sum, the rate per
 * hour, a gauge, a graph and a grid of items. GoldAnalyser does what both have in common, and a
 * Side gives it the texts, widget names and settings that differ. The subclasses keep the items:
 * when one changes, they adjust goldValue_, call cellChanged and ask for an update. On refresh,
 * showCells then asks cellOf about the items in stale_ alone, so the other cells are left
 * untouched.
 */
#include "modules/game_analyser/classes/gold.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/view/item_view.h"
#include "modules/game_analyser/names.h"
#include "modules/game_analyser/target_dialog.h"

namespace qn::game_analyser {
namespace {

constexpr int kCellsInRow = 4, kRowHeight = 35;
constexpr std::int64_t kUsesAreListedFor = 3600;  // seconds

// The last three are pointers to members of GainAndWaste. Through them the same setters write the
// gain fields for loot and the waste fields for supplies, in one shared settings object.
constexpr GoldAnalyser::Side kLoot{{"lootAnalyser", "styles/loot", N_("Loot")},
                                   "loot",
                                   N_("Set Loot Per Hour Target"),
                                   N_("Loot Per Hour Gauge"),
                                   N_("Loot Per Hour Graph"),
                                   N_("Set Loot Target"),
                                   N_("Loot per hour, in gold:"),
                                   &GainAndWaste::gainGaugeTarget,
                                   &GainAndWaste::gainGaugeVisible,
                                   &GainAndWaste::gainGraphVisible};
constexpr GoldAnalyser::Side kSupply{{"wasteAnalyser", "styles/supply", N_("Supplies")},
                                     "supply",
                                     N_("Set Supply Per Hour Target"),
                                     N_("Supply Per Hour Gauge"),
                                     N_("Supply Per Hour Graph"),
                                     N_("Set Supply Target"),
                                     N_("Supplies per hour, in gold:"),
                                     &GainAndWaste::wasteGaugeTarget,
                                     &GainAndWaste::wasteGaugeVisible,
                                     &GainAndWaste::wasteGraphVisible};

}  // namespace

Class& GoldAnalyser::type() {
  using Self = GoldAnalyser;
  // checkBalance and updateBasicUI only ask for an update, while updateGraphics and updateGraph
  // run step, so each call of these adds a point to the curve and, for supplies, drops the uses
  // that are too old.
  static Class c = Class::of<Self>("GoldAnalyser", Analyser::type())
                       .operation("gaugeIsVisible", &Self::gaugeIsVisible)
                       .operation("graphIsVisible", &Self::graphIsVisible)
                       .operation("openTargetConfig", &Self::openTargetConfig)
                       .operation("checkBalance", &Self::updateWindow)
                       .operation("updateBasicUI", &Self::updateWindow)
                       .operation("updateGraphics", &Self::step)
                       .operation("updateGraph", &Self::step)
                       .property("target", &Self::target, &Self::setTarget)
                       .property("launchTime", readField<&Self::launchTime_>)
                       .property("goldValue", readField<&Self::goldValue_>)
                       .property("goldHour", &Self::goldHour)
                       .property("gaugeVisible", &Self::gaugeIsVisible)
                       .property("graphVisible", &Self::graphIsVisible);
  return c;
}

void GoldAnalyser::clear() {
  launchTime_ = clockMillis();
  goldValue_ = 0;
  curve_.clear();
  // The curve starts with a point at zero, so that it is not empty before the first step.
  curve_.add(0, clockMillis());
  // Marks the cells but does not redraw them. The subclasses empty their records after this call,
  // so the next refresh finds a count of zero for each marked item and removes its cell.
  allCellsChanged();
}

void GoldAnalyser::carry(CarriedFigures& figures) {
  // The same line saves and restores, so the order of the fields must be the same both times.
  // Subclasses call this first and then add their own fields, which keeps the whole sequence
  // fixed.
  figures(launchTime_, goldValue_, curve_, cells_, stale_);
  // Restored cells may point to widgets that are gone; as they are marked, showCells looks at each
  // one and builds it again if needed.
  allCellsChanged();
}

// What is recorded is the rate at this moment, not the sum, so the curve goes on changing while no
// gold is added.
void GoldAnalyser::step() { curve_.add(static_cast<double>(goldHour()), clockMillis()); }

std::int64_t GoldAnalyser::goldHour() const { return perHour(goldValue_, clockMillis() - launchTime_); }

void GoldAnalyser::setTarget(const Value& target) {
  // The call binds tighter than the member pointer, so this writes the field that side_ chooses in
  // the object returned by change().
  file_->change().*side_.target = numberOrZero(target);
  updateWindow();
}

void GoldAnalyser::setGaugeVisible(bool on) {
  file_->change().*side_.gaugeVisible = on;
  updateWindow();
}

void GoldAnalyser::setGraphVisible(bool on) {
  file_->change().*side_.graphVisible = on;
  updateWindow();
}

void GoldAnalyser::openTargetConfig() {
  askForTarget(*this, {tr(side_.dialogTitle), tr(side_.dialogCaption), side_.prefix, "lootTarget", target(), true},
               [this](double target) { setTarget(target); });
}

void GoldAnalyser::fillMenu(Menu& menu) {
  menu.option(N_("Reset Data"), [this] { reset(); });
  menu.separator();
  menu.option(side_.setTarget, [this] { openTargetConfig(); });
  menu.checkBox(side_.gauge, gaugeIsVisible(), [this](bool on) { setGaugeVisible(on); });
  menu.checkBox(side_.graph, graphIsVisible(), [this](bool on) { setGraphVisible(on); });
}

void GoldAnalyser::refresh() {
  // The widgets are named after the side, such as lootGraphBG and supplyGraphBG.
  const std::string prefix = side_.prefix;
  showNumber("gold", goldValue_);
  showText("goldHour", formatLargeNumber(goldHour()));
  find("gaugeSection").setVisible(gaugeIsVisible());
  showText("goldTarget", targetText(target()));
  showGauge(prefix + "TargetBG", prefix + "Arrow", goldHour(), target());
  Widget& graph = find(prefix + "GraphBG");
  graph.setVisible(graphIsVisible());
  curve_.show(graph.find<LineGraph>("graphPanel"), graph.find("graphHorizontal"));
  showCells();
}

void GoldAnalyser::allCellsChanged() {
  for (const auto& [itemId, view] : cells_) stale_.insert(itemId);
}

void GoldAnalyser::showCells() {
  Widget& grid = find("lootedItems");
  // The set is emptied before the work starts, so an item marked in the meantime waits for the
  // next refresh and is not lost.
  for (const std::uint16_t itemId : std::exchange(stale_, {})) {
    const Cell cell = cellOf(itemId);
    // For a new item this makes an empty entry in cells_, which is either erased or filled below.
    // The Ref keeps the widget alive after the entry is erased, until it is destroyed.
    Ref<Widget> view = cells_[itemId].get();
    if (cell.count == 0) {
      cells_.erase(itemId);
      if (view) view->destroy();
      continue;
    }
    if (!view) {
      view = Widget::createNeeded("LootItem", &grid);
      view->setId(std::to_string(itemId));
      cells_[itemId] = view.get();
    }
    dynamic_cast<ItemView&>(*view).showItem(itemId, cell.count);
    view->setTooltip(cell.tooltip);
  }
  grid.setHeight(rowsFor(static_cast<int>(cells_.size())) * kRowHeight);
  find("itemsSection").setVisible(!cells_.empty());
}

// Rounds up: four cells need one row and five need (5 + 3) / 4 = 2.
int GoldAnalyser::rowsFor(int cells) const { return (cells + kCellsInRow - 1) / kCellsInRow; }

// Loot

LootAnalyser::LootAnalyser(Object& module, GainAndWasteFile file) : GoldAnalyser(module, kLoot, std::move(file)) {}

Class& LootAnalyser::type() {
  using Self = LootAnalyser;
  static Class c = Class::of<Self>("LootAnalyser", GoldAnalyser::type())
                       .operation("addLootedItems", &Self::addLootedItems)
                       .operation("updateBasePriceFromLootedItems", &Self::updateBasePriceFromLootedItems)
                       .operation("checkLootHour", &Self::updateWindow)
                       .operation("setLootPerHourGauge", &Self::setGaugeVisible)
                       .operation("setLootPerHourGraph", &Self::setGraphVisible)
                       .property("lootedItems", [](Self& self) {
                         std::map<std::uint16_t, Record> all;
                         for (const auto& [id, kind] : self.lootedItems_)
                           all[id] = Record{{"name", kind.name}, {"count", kind.count}, {"basePrice", kind.basePrice}};
                         return all;
                       });
  return c;
}

void LootAnalyser::clear() {
  GoldAnalyser::clear();
  lootedItems_.clear();
}

void LootAnalyser::carry(CarriedFigures& figures) {
  GoldAnalyser::carry(figures);
  figures(lootedItems_);
}

void LootAnalyser::addLootedItems(const Item& item, const std::string& name) {
  // The name is kept from the first time the type was looted; price and count are brought up to
  // date each time.
  Looted& kind = lootedItems_.try_emplace(item.id(), Looted{name}).first->second;
  kind.basePrice = lootPrice(item.id());
  kind.count += item.count();
  goldValue_ += kind.basePrice * item.count();
  cellChanged(item.id());
  updateWindow();
}

void LootAnalyser::updateBasePriceFromLootedItems(std::uint16_t itemId, std::optional<std::uint32_t> price) {
  const auto found = lootedItems_.find(itemId);
  const std::int64_t now = price ? *price : meanPrice(itemId);
  // The exchange stores the new price and compares the old one with it in one step, so an
  // unchanged price ends here. An item that was not looted is ruled out first, as there is no
  // entry to write to.
  if (found == lootedItems_.end() || std::exchange(found->second.basePrice, now) == now) return;
  // The sum is made anew from all the kinds: 2 pieces at 10 and 3 at 50 are 170, and 200 once the
  // second price is 60.
  goldValue_ = 0;
  for (const auto& [id, kind] : lootedItems_) goldValue_ += kind.count * kind.basePrice;
  cellChanged(itemId);
  updateWindow();
}

GoldAnalyser::Cell LootAnalyser::cellOf(std::uint16_t itemId) const {
  const auto found = lootedItems_.find(itemId);
  // The empty cell has a count of zero, which tells showCells to remove the item's view.
  if (found == lootedItems_.end()) return {};
  const auto& [name, count, price] = found->second;
  return {count, tr("%s (Count: %s, Value: %dgp, Sum: %dgp)", shownName(name), formatLargeNumber(count), price,
                    price * count)};
}

// Supplies

SupplyAnalyser::SupplyAnalyser(Object& module, GainAndWasteFile file)
    : GoldAnalyser(module, kSupply, std::move(file)) {}

Class& SupplyAnalyser::type() {
  using Self = SupplyAnalyser;
  static Class c = Class::of<Self>("SupplyAnalyser", GoldAnalyser::type())
                       .operation("addSuppliesItems", &Self::addSuppliesItems)
                       .operation("getItemCount", &Self::getItemCount)
                       .operation("updateWidget", &Self::updateWidget)
                       .operation("decreaseWidget", &Self::updateWidget)
                       .operation("checkSupplyHour", &Self::updateWindow)
                       .operation("setSupplyPerHourGauge", &Self::setGaugeVisible)
                       .operation("setSupplyPerHourGraph", &Self::setGraphVisible);
  return c;
}

void SupplyAnalyser::clear() {
  GoldAnalyser::clear();
  items_.clear();
  counts_.clear();
}

void SupplyAnalyser::carry(CarriedFigures& figures) {
  GoldAnalyser::carry(figures);
  // Both belong together: counts_ holds how many uses of each type are in items_.
  figures(items_, counts_);
}

void SupplyAnalyser::step() {
  GoldAnalyser::step();
  // Uses are in order of time, so the loop stops at the first recent one. At time 10000 a use from
  // 6399 goes and one from 6400 stays. The front is read twice before the loop pops it.
  for (; !items_.empty() && items_.front().time + kUsesAreListedFor < unixTime(); items_.pop_front()) {
    // Only the count goes down. goldValue_ still includes the use, so the sum covers the whole
    // hunt while the grid shows the last hour.
    --counts_[items_.front().itemId];
    cellChanged(items_.front().itemId);
  }
}

void SupplyAnalyser::addSuppliesItems(std::uint16_t itemId) {
  items_.push_back({itemId, unixTime()});
  ++counts_[itemId];
  // The price of this moment is added, and a later change of price does not alter it. The tooltip,
  // in contrast, multiplies the count by the current price.
  goldValue_ += supplyPrice(itemId);
  updateWidget(itemId);
}

void SupplyAnalyser::updateWidget(std::uint16_t itemId) {
  // The cell is worked out again from counts_, so the same method serves for a count that rose and
  // for one that fell.
  cellChanged(itemId);
  updateWindow();
}

// Unlike the base, this adds a row when the last one is full: four cells give 4 / 4 + 1 = 2 rows,
// as do five. Without cells there is no row.
int SupplyAnalyser::rowsFor(int cells) const { return cells > 0 ? cells / kCellsInRow + 1 : 0; }

std::int64_t SupplyAnalyser::getItemCount(std::uint16_t itemId) const {
  // Looked up with find, so that asking about an item that was not used does not add an entry for
  // it.
  const auto found = counts_.find(itemId);
  return found == counts_.end() ? 0 : found->second;
}

GoldAnalyser::Cell SupplyAnalyser::cellOf(std::uint16_t itemId) const {
  const std::int64_t count = getItemCount(itemId), price = supplyPrice(itemId);
  return {count,
          tr("%s (Value: %sgp, Sum: %sgp)", itemName(itemId), groupThousands(price), groupThousands(price * count))};
}

}  // namespace qn::game_analyser
