#include "modules/game_taskboard/soulseal_fights.h"

#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/modulelib/handover.h"

namespace qn::game_taskboard {
namespace {

struct LeftOpen {
  int selectedIndex;
};

std::uint64_t seals() { return balanceOf(ResourceType::Soulseals); }

/// From scripts, who may leave out anything.
event::SoulsealsData dataOf(const Value& entries) {
  event::SoulsealsData data;
  for (const Record& entry : recordsOf(entries)) {
    const Value category = entry.get("category"), done = entry.get("done");
    data.seals.push_back(
        {fitting<std::uint16_t>(entry.get("raceId")), fromValue<std::optional<std::string>>(entry.get("name")),
         fromValue<std::optional<Outfit>>(entry.get("outfit")),
         wholeOf(category) ? std::optional(fitting<std::uint8_t>(category)) : std::nullopt,
         fitting<std::uint16_t>(entry.get("soulsealPoints")), done == Value(true) || wholeOf(done) == 1});
  }
  return data;
}

}  // namespace

void SoulsealFights::onGameStart() {
  connect(board().phase(), Session::heard<event::SoulsealsData>(),
          [this](const event::SoulsealsData& data) { onServerData(data); });
  const auto left = takeOver<LeftOpen>();
  const auto* data = session().latest<event::SoulsealsData>();
  if (!left || !data) return;
  onServerData(*data);
  select(left->selectedIndex);
}

void SoulsealFights::onGameEnd() {
  if (picker_.window()) handOver(LeftOpen{detailed().listIndex});
  hide();
}

void SoulsealFights::onBalance(ResourceType kind, std::uint64_t) {
  if (kind == ResourceType::Soulseals) refreshAffordability();
}

void SoulsealFights::onServerData(const event::SoulsealsData& data) {
  resetState(true);
  for (const event::Soulseal& seal : data.seals) entries_.push_back({{seal, static_cast<int>(entries_.size()) + 1}});
  std::ranges::sort(entries_, &SoulsealEntry::standsBefore, &Listed::entry);
  show();
}

void SoulsealFights::show() {
  if (!session().isOnline()) return;
  picker_.open();
  syncCategorySelect();
  rebuild();
}

void SoulsealFights::hide() {
  picker_.close();
  resetState(false);
}

void SoulsealFights::resetState(bool dropsEntries) {
  if (dropsEntries) entries_.clear();
  selected_.reset();
  searchText_.clear();
  categoryIndex_ = kAllCategories;
  picker_.replaceRows({});
}

// The list

bool SoulsealFights::passes(const SoulsealEntry& entry) const {
  return (categoryIndex_ == kAllCategories || entry.category + 1 == categoryIndex_) &&
         matchesSearch(entry.name, searchText_);
}

List SoulsealFights::passingRows() {
  const std::uint64_t balance = seals();
  List rows;
  for (Listed& each : entries_) {
    if (!passes(each.entry)) continue;
    const bool couldFight = std::exchange(each.canFight, each.entry.canFight(balance));
    if (each.row.isNone() || couldFight != each.canFight) each.row = each.entry.row(balance);
    rows.push_back(each.row);
  }
  return rows;
}

void SoulsealFights::rebuild() {
  if (!passes(detailed())) selected_.reset();
  picker_.showRows(passingRows(), detailed().listIndex);
  picker_.scrollToTop();
}

void SoulsealFights::refreshAffordability() {
  if (!picker_.rows().list().empty()) picker_.replaceRows(passingRows());
}

void SoulsealFights::filter(const std::string& text) {
  searchText_ = text;
  rebuild();
}

void SoulsealFights::changeCategory(const Value& event) {
  const Record told = event.isRecord() || event.isTable() ? fromValue<Record>(event) : Record();
  const Value text = told.get("text").isText() ? told.get("text") : told.get("value");
  categoryIndex_ = wholeIn(told, "data", wholeIn(told, "value", soulsealFilterNamed(text.isText() ? text.text() : "")));
  syncCategorySelect();
  rebuild();
}

void SoulsealFights::syncCategorySelect() {
  Widget* window = picker_.window();
  if (auto* box = window ? dynamic_cast<ComboBox*>(window->descendantById("soulsealCategorySelect")) : nullptr)
    box->setCurrentOptionByData(std::to_string(categoryIndex_), true);
}

const char* SoulsealFights::emptyText() const {
  if (!picker_.rows().list().empty()) return "";
  return picker_.window() && !entries_.empty() ? N_("No Soulseal creatures match the current filters.")
                                               : N_("No Soulseal creatures available.");
}

// The chosen creature

void SoulsealFights::select(int listIndex) {
  const auto found = std::ranges::find(entries_, listIndex, [](const Listed& each) { return each.entry.listIndex; });
  selected_ = found == entries_.end() ? std::nullopt : std::optional<std::size_t>(found - entries_.begin());
  picker_.mark(selected_ ? listIndex : 0);
}

const SoulsealEntry& SoulsealFights::detailed() const {
  static const SoulsealEntry blank({}, 0);
  return selected_ ? entries_[*selected_].entry : blank;
}

bool SoulsealFights::canFightSelected() const { return selected_ && detailed().canFight(seals()); }

const char* SoulsealFights::hint() const {
  if (!selected_) return N_("Select a creature from the list.");
  if (detailed().done) return N_("Animus Mastery already unlocked for this creature.");
  return canFightSelected() ? N_("Battle the chosen creature in the Soul Pit.")
                            : N_("You do not have enough Soulseals to fight this creature.");
}

void SoulsealFights::fight() {
  if (!canFightSelected()) return;
  const SoulsealEntry& entry = detailed();
  const auto ok = [this, raceId = entry.raceId] {
    session().send(request::FightSoulseal{raceId});
    hide();
  };
  board().askOne(tr("Confirm"),
                 tr("Are you sure you want to fight \"%s\" for %d Soulseal points?", entry.name, entry.price), ok,
                 picker_.window(), tr("Cancel"), tr("Ok"));
}

// For templates and scripts

Class& SoulsealFights::type() {
  using Self = SoulsealFights;
  static Class c =
      Class::of<Self>("SoulsealFights", Object::type())
          .property("soulsealModal", [](Self& self) { return self.picker_.window(); })
          .property("filteredSoulsealEntries", [](Self& self) { return self.picker_.rows(); })
          .property("soulsealEntries", [](Self& self) { return self.picker_.rowsInSight(); })
          .property("soulsealHasEntries", [](Self& self) { return !self.picker_.rows().list().empty(); })
          .property("soulsealEmptyText", &Self::emptyText)
          .property(
              "soulsealSearchText", [](Self& self) { return self.searchText_; },
              [](Self& self, const std::string& text) {
                if (text != self.searchText_) self.filter(text);
              })
          .property("soulsealCategoryIndex", [](Self& self) { return self.categoryIndex_; })
          .property("soulsealHasSelection", [](Self& self) { return self.selected_.has_value(); })
          .property("soulsealSelectedIndex", [](Self& self) { return self.detailed().listIndex; })
          .property("soulsealSelectedName",
                    [](Self& self) { return self.selected_ ? self.detailed().name : N_("No creature selected"); })
          .property("soulsealSelectedRaceId", [](Self& self) { return self.detailed().raceId; })
          .property("soulsealSelectedOutfit", [](Self& self) { return self.detailed().outfit; })
          .property("soulsealSelectedPoints", [](Self& self) { return std::to_string(self.detailed().price); })
          .property("soulsealSelectedDone", [](Self& self) { return self.detailed().done; })
          .property("soulsealSelectedCategoryLabel",
                    [](Self& self) { return self.selected_ ? soulsealCategoryLabel(self.detailed().category) : ""; })
          .property("soulsealSelectedCanFight", &Self::canFightSelected)
          .property("soulsealSelectedHint", &Self::hint)
          .operation("onSoulsealsData", [](Self& self, const Value& entries) { self.onServerData(dataOf(entries)); })
          .operation("showSoulseal", &Self::show)
          .operation("hideSoulseal", &Self::hide)
          .operation("resetSoulsealState", [](Self& self, const Value& drops) { self.resetState(drops.isTrue()); })
          .operation("rebuildSoulsealEntries", &Self::rebuild)
          .operation("updateSoulsealSelection", [](Self& self) { self.select(self.detailed().listIndex); })
          .operation("refreshSoulsealAffordability", &Self::refreshAffordability)
          .operation("syncSoulsealCategorySelect", &Self::syncCategorySelect)
          .operation("getSoulsealScrollWidget", [](Self& self) { return self.picker_.list(); })
          .operation("resetSoulsealScroll", [](Self& self) { self.picker_.scrollToTop(); })
          .operation("filterSoulseals",
                     [](Self& self, std::optional<std::string> text) { self.filter(text.value_or("")); })
          .operation("clearSoulsealSearch", [](Self& self) { self.filter(""); })
          .operation("changeSoulsealCategory", &Self::changeCategory)
          .operation("selectSoulseal", [](Self& self, const Value& index) { self.select(fitting<int>(index)); })
          .operation("fightSoulseal", &Self::fight);
  return c;
}

}  // namespace qn::game_taskboard
