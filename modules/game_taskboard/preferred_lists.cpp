/*
 * Lets the player assign creatures to the cells of his slots, clear them and buy further slots.
 * Server data refills slots_ and offered_, from which rebuildSlots and rebuildMonsters make what
 * the template shows. Payments go out through pay, and putInto then writes the change into slots_
 * without waiting for the answer. The rows depend on slots_ and the search text, the slot records
 * also on the selection and the balance, so a change to one of these needs the matching rebuild.
 */
#include "modules/game_taskboard/preferred_lists.h"

#include "engine/script/script_lists.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/modulelib/payments.h"

namespace qn::game_taskboard {
namespace {

constexpr std::uint8_t kRequest = 0, kBuySlot = 1;

// The result decides whether assign and clear touch the slots at all. Actions that name no
// creature send race 0.
bool pay(std::uint8_t action, std::uint8_t slot, std::uint16_t raceId = 0) {
  return payments().send(request::SendBountyPreferredAction{action, slot, raceId});
}

/// From scripts, who may leave out anything.
event::PreferredServerData dataOf(const Value& slots, const Value& removeCost, const Value& raceIds) {
  // What is missing or does not fit becomes 0: a slot number of 300 exceeds 8 bits, turns into 0
  // and is later replaced by the slot's position.
  event::PreferredServerData data{.removeCost = fitting<std::uint32_t>(removeCost)};
  for (const Record& slot : recordsOf(slots)) {
    data.slots.push_back({fitting<std::uint8_t>(slot.get("slot")), fitting<std::uint8_t>(slot.get("locked")),
                          fitting<std::uint16_t>(slot.get("preferred")), fitting<std::uint16_t>(slot.get("unwanted")),
                          fitting<std::uint32_t>(slot.get("price"))});
  }
  for (const Value& id : itemsOf(raceIds).value_or(List())) data.raceIds.push_back(fitting<std::uint16_t>(id));
  return data;
}

}  // namespace

void PreferredLists::onGameStart() {
  connect(board().phase(), Session::heard<event::PreferredServerData>(),
          [this](const event::PreferredServerData& data) { onServerData(data); });
}

void PreferredLists::onBalance(ResourceType kind, std::uint64_t) {
  // Only the slot records depend on the balance. A closed window can wait, since opening it asks
  // for new data, which rebuilds them.
  if (kind == ResourceType::BountyPoints && picker_.window()) rebuildSlots();
}

void PreferredLists::show() {
  if (!session().isOnline()) return;
  // This must be read before open, after which a window exists in both cases. One that was already
  // open only comes to the front, without another request.
  const bool wasOpen = picker_.window();
  picker_.open();
  if (!wasOpen) session().send(request::SendBountyPreferredAction{kRequest});
}

void PreferredLists::hide() {
  // With the window gone first, the rebuilds in reset merely replace the stored values and update
  // no bindings.
  picker_.close();
  reset();
}

void PreferredLists::reset() {
  searchText_.clear();
  selectedRaceId_ = 0;
  // An empty message clears the slots and the offers. It comes last because its rebuilds read the
  // search text and the selection.
  onServerData({});
}

// What it shows

void PreferredLists::onServerData(event::PreferredServerData data) {
  slots_ = std::move(data.slots);
  // A slot without a number gets its position, so the third becomes 3. Number 0 would be refused
  // by assign, clear and buySlot.
  for (std::size_t i = 0; i < slots_.size(); ++i)
    if (slots_[i].slot == 0) slots_[i].slot = static_cast<std::uint8_t>(i + 1);
  // The first slot is open whatever the message says.
  if (!slots_.empty()) slots_.front().locked = 0;
  removeCost_ = data.removeCost;

  offered_.clear();
  for (const std::uint16_t raceId : data.raceIds) {
    RaceLook look = lookOfRace(raceId);
    // The row is made once here and only copied by later searches. It takes its own copy of the
    // name, which is moved away below.
    Record row{{"raceId", raceId}, {"name", look.name}};
    if (look.outfit) row.append("outfit", toValue(*look.outfit));
    offered_.push_back({raceId, std::move(look.name), std::move(row)});
  }
  // The filter keeps this order, so searching never has to sort again.
  std::ranges::sort(offered_, {}, &Offered::name);
  rebuildSlots();
  rebuildMonsters();
}

void PreferredLists::rebuildSlots() {
  // He pays only for a creature that he sees.
  const bool isChosen = selectedRaceId_ != 0 && matchesSearch(lookOfRace(selectedRaceId_).name, searchText_);
  const SlotTerms terms{balanceOf(ResourceType::BountyPoints), clearCost(), isChosen};
  List records;
  for (const event::PreferredSlot& slot : slots_) records.push_back(slotRecord(slot, terms));
  slotRecords_ = std::move(records);
}

void PreferredLists::rebuildMonsters() {
  // The empty field name exempts no cell, so a race that stands in some slot is not offered.
  List rows;
  for (const Offered& each : offered_)
    if (!isRaceAssigned(each.raceId, 0, {}) && matchesSearch(each.name, searchText_)) rows.push_back(each.row);
  picker_.showRows(std::move(rows), selectedRaceId_);
}

void PreferredLists::filter(const std::string& text) {
  searchText_ = text;
  rebuildMonsters();
  picker_.scrollToTop();
  // The slots follow the search too: once it hides the selected race, that race no longer counts
  // as chosen and empty cells cannot be assigned.
  rebuildSlots();
}

void PreferredLists::select(std::uint16_t raceId) {
  selectedRaceId_ = raceId;
  // The rows stay the same, so moving the mark is enough.
  picker_.mark(raceId);
  rebuildSlots();
}

// What the player does

bool PreferredLists::isRaceAssigned(std::uint16_t raceId, int slot, std::string_view field) const {
  // Race 0 means an empty cell, and many cells may be empty at once.
  if (raceId == 0) return false;
  // Only the named cell of the named slot is passed over. With race 5 as preferred in slot 2,
  // asking for slot 2 and "preferred" gives false, but "unwanted" of the same slot gives true, so
  // one race cannot fill both.
  for (const event::PreferredSlot& each : slots_)
    for (const CellKind* cell : {&kPreferredCell, &kUnwantedCell})
      if (each.*cell->race == raceId && (each.slot != slot || field != cell->field)) return true;
  return false;
}

void PreferredLists::act(std::uint8_t slot, const std::string& action, std::optional<std::int64_t> cost) {
  // The names match those that addCell writes into the slot records, such as "assignPreferred" or
  // "clearUnwanted". Other names do nothing.
  for (const CellKind* cell : {&kPreferredCell, &kUnwantedCell}) {
    if (action == std::string("assign") + cell->Field) assign(*cell, slot);
    if (action == std::string("clear") + cell->Field) clear(*cell, slot, cost);
  }
}

void PreferredLists::assign(const CellKind& cell, std::uint8_t slot) {
  const std::uint16_t raceId = selectedRaceId_;
  if (raceId == 0 || slot == 0 || isRaceAssigned(raceId, slot, cell.field)) return;
  if (!pay(cell.assignAction, slot, raceId)) return;
  // Cleared before putInto, whose rebuilds would otherwise still show the race as selected.
  selectedRaceId_ = 0;
  putInto(cell, slot, raceId);
}

void PreferredLists::clear(const CellKind& cell, std::uint8_t slot, std::optional<std::int64_t> cost) {
  if (slot == 0) return;
  // The cell is held by reference until the player answers, and is told apart by its address
  // below. Callers must therefore pass one of the two constants, not a copy.
  const auto yes = [this, &cell, slot] {
    if (pay(cell.clearAction, slot)) putInto(cell, slot, 0);
  };
  // The cost serves only the question; the request carries just the action and the slot.
  const std::int64_t shown = cost.value_or(clearCost());
  if (&cell == &kPreferredCell)
    return board().askOne(tr("Clear Preferred"),
                          tr("Remove preferred monster? This costs %d Bounty Task Points.", shown), yes,
                          picker_.window());
  board().askOne(tr("Clear Unwanted"), tr("Remove unwanted monster? This costs %d Bounty Task Points.", shown), yes,
                 picker_.window());
}

void PreferredLists::putInto(const CellKind& cell, std::uint8_t slot, std::uint16_t raceId) {
  if (const auto found = std::ranges::find(slots_, slot, &event::PreferredSlot::slot); found != slots_.end())
    (*found).*cell.race = raceId;
  // Both are needed: the cell changes, and a race that was put in leaves the offers while one that
  // was cleared returns to them.
  rebuildSlots();
  rebuildMonsters();
}

void PreferredLists::buySlot(std::uint8_t slot, std::optional<std::int64_t> price) {
  if (slot == 0) return;
  // The slot stays locked here even after a yes, until new server data opens it. Without a price
  // from the caller the usual one is shown, 600 for slot 3.
  board().askOne(
      tr("Unlock Slot"),
      tr("Unlock this preferred slot for %d Bounty Task Points?", price.value_or(usualUnlockCost(slot))),
      [slot] { pay(kBuySlot, slot); }, picker_.window());
}

// For templates and scripts

Class& PreferredLists::type() {
  using Self = PreferredLists;
  using Any = const Value&;
  using Text = std::optional<std::string>;
  // Static, so that the lambdas below can use it without a capture.
  static constexpr auto slotOf = fitting<std::uint8_t>;
  static constexpr auto raceOf = fitting<std::uint16_t>;
  static Class c =
      Class::of<Self>("PreferredLists", Object::type())
          .property("preferredModal", [](Self& self) { return self.picker_.window(); })
          .property("preferredSlots", [](Self& self) { return self.slotRecords_; })
          .property("allAvailableMonsters", [](Self& self) { return self.picker_.rows(); })
          .property("availableMonsters", [](Self& self) { return self.picker_.rowsInSight(); })
          .property("visibleMonsters", [](Self& self) { return self.picker_.rowsInSight(); })
          .property("selectedRaceId", [](Self& self) { return self.selectedRaceId_; })
          .property(
              "searchText", [](Self& self) { return self.searchText_; },
              [](Self& self, const std::string& text) {
                // The same text again must not filter, as that would scroll the list back to the
                // top. The operation filterMonsters has no such check.
                if (text != self.searchText_) self.filter(text);
              })
          .operation("showPreferred", &Self::show)
          .operation("hidePreferred", &Self::hide)
          .operation("onPreferredServerData",
                     [](Self& self, Any slots, Any cost, Any races) { self.onServerData(dataOf(slots, cost, races)); })
          .operation("rebuildPreferredSlots", &Self::rebuildSlots)
          .operation("rebuildAvailableMonsters", &Self::rebuildMonsters)
          .operation("getPreferredActionCost", [](Self&) { return kAssignCost; })
          .operation("getPreferredMonsterScrollWidget", [](Self& self) { return self.picker_.list(); })
          .operation("resetPreferredMonsterScroll", [](Self& self) { self.picker_.scrollToTop(); })
          .operation("isRaceAssigned",
                     [](Self& self, Any race, Any slot, Text field) {
                       // Without a field no cell is exempt, so the answer covers both cells of all
                       // slots.
                       return self.isRaceAssigned(raceOf(race), slotOf(slot), field.value_or(""));
                     })
          .operation("filterMonsters", [](Self& self, Text text) { self.filter(text.value_or("")); })
          .operation("selectMonster", [](Self& self, Any race) { self.select(raceOf(race)); })
          .operation("onPreferredSlotAction",
                     [](Self& self, Any slot, Text action, Any cost) {
                       // The cost stays none when it is left out, so that clear can fall back to
                       // its own; a 0 would be shown as 0.
                       self.act(slotOf(slot), action.value_or(""), wholeOf(cost));
                     })
          .operation("assignPreferred", [](Self& self, Any slot) { self.assign(kPreferredCell, slotOf(slot)); })
          .operation("assignUnwanted", [](Self& self, Any slot) { self.assign(kUnwantedCell, slotOf(slot)); })
          .operation("clearPreferred",
                     [](Self& self, Any slot, Any cost) { self.clear(kPreferredCell, slotOf(slot), wholeOf(cost)); })
          .operation("clearUnwanted",
                     [](Self& self, Any slot, Any cost) { self.clear(kUnwantedCell, slotOf(slot), wholeOf(cost)); })
          .operation("buyPreferredSlot",
                     [](Self& self, Any slot, Any price) { self.buySlot(slotOf(slot), wholeOf(price)); });
  return c;
}

}  // namespace qn::game_taskboard
