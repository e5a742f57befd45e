/*
 * Holds the bosses that the character waits for, each with the end of its cooldown, and shows one
 * row for each with a countdown. A new list replaces bosses_ and removes the old rows; refresh
 * builds the missing rows, sorts the bosses, puts the rows in the same order and writes the times.
 * The search text goes through checkBossSearch into search_, which refresh matches against the
 * names. Changes to the list, the search or the sorting end in updateWindow, and the data can be
 * set before there is a window.
 */
#include "modules/game_analyser/classes/boss_cooldown.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/script/results.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/creature_view.h"
#include "modules/game_analyser/names.h"
#include "modules/game_cyclopedia/cyclopedia.h"

namespace qn::game_analyser {

namespace {
constexpr std::uint16_t kStrangersLook = 130;
constexpr int kRowHeight = 35, kBelowRows = 40;
}  // namespace

Class& BossCooldown::type() {
  using Self = BossCooldown;
  static Class c = Class::of<Self>("BossCooldown", Analyser::type())
                       .operation("setupCooldown", &Self::setupCooldown)
                       .operation("checkTicks", &Self::updateWindow)
                       .operation("hasCooldown",
                                  [](Self& self, std::uint16_t raceId) {
                                    const auto [name, end] = self.hasCooldown(raceId);
                                    return several(name, end);
                                  })
                       .property("cooldown",
                                 [](Self& self) {
                                   List all;
                                   for (const Boss& boss : self.bosses_)
                                     all.emplace_back(Record{{"bossId", boss.bossId},
                                                             {"cooldown", boss.cooldown},
                                                             {"name", boss.name},
                                                             {"outfit", toValue(boss.outfit)}});
                                   return all;
                                 })
                       .property("sort", [](Self& self) { return self.isByName_ ? 1 : 0; })
                       .property("search", readField<&Self::search_>)
                       .operation("getCooldown", &Self::getCooldown);  // in the place of the property's
  return c;
}

void BossCooldown::setupCooldown(const std::vector<event::CoolingBoss>& list) {
  // The member is emptied first and the loop runs over the old list. A row is still null if
  // refresh has not built it yet.
  for (const Boss& boss : std::exchange(bosses_, {}))
    if (boss.row) boss.row->destroy();
  for (const auto& [raceId, end] : list) {
    // An unknown race becomes an empty Race, so its name is empty and it gets the stranger's look;
    // it is still listed.
    const Race race = ThingTypes::the().race(raceId).value_or(Race());
    bosses_.push_back({raceId, end, race.name, race.outfit.value_or(Outfit{.type = kStrangersLook})});
  }
  // Besides dropping the old filter, this asks for the update that shows the new list.
  clearSearch();
}

std::pair<std::string, std::int64_t> BossCooldown::hasCooldown(std::uint16_t raceId) const {
  const auto boss = std::ranges::find(bosses_, raceId, &Boss::bossId);
  if (boss == bosses_.end()) return {"", -1};
  return {boss->name, boss->cooldown};
}

std::string BossCooldown::getCooldown(std::uint16_t raceId) const {
  const auto [name, end] = hasCooldown(raceId);
  // The end is tested and not the name, because a listed boss of an unknown race has an empty name
  // too. A cooldown that is over still has its end, so it goes on to countdownText with a
  // difference of zero or less.
  return end < 0 ? "" : countdownText(end - unixTime());
}

// The search

void BossCooldown::onBuild() {
  search_.clear();
  connect(this, find("searchText").textChanged,
          [this](Widget&, const std::string& text, const std::string&) { checkBossSearch(text); });
}

void BossCooldown::checkBossSearch(const std::string& text) {
  search_ = text.size() > 1 ? text : "";
  updateWindow();
}

void BossCooldown::clearSearch() {
  if (builtWindow()) find("searchText").setText("");
  // Called directly as well, so that search_ is emptied and the update asked for even when there
  // is no window to hold the field.
  checkBossSearch("");
}

void BossCooldown::updateBossFocus() {
  if (!builtWindow()) return;
  scheduleEvent(
      &window(), [this] { find<ScrollBar>("miniwindowScrollBar").setValue(0); }, 1);
}

void BossCooldown::toggleBossCDFocus(bool on) {
  if (!isOpen()) return;
  auto& field = find<SearchField>("searchText");
  on ? field.focus() : field.stopWriting();
}

// The rows

Widget& BossCooldown::addRow(Widget& list, const Boss& boss) {
  Widget& row = *Widget::createNeeded("BossInfo", &list);
  const std::string name = trim(boss.name).empty() ? tr("Boss %d", boss.bossId) : shownName(boss.name);
  row.find<CreatureView>("creature").setOutfit(boss.outfit);
  row.find("bossName").setText(name);
  row.setTooltip(name);
  connect(this, row.clicked, [] {
    if (auto* cyclopedia = loaded<Cyclopedia>()) cyclopedia->show("bosstiary");
  });
  return row;
}

void BossCooldown::refresh() {
  const std::int64_t now = unixTime();
  // By cooldown, the next boss to be ready comes first and those already ready go last: at time
  // 1000, ends of 900, 1300 and 1100 are shown as 1100, 1300, 900. The sort is stable, so bosses
  // with equal keys do not change places from one refresh to the next.
  if (isByName_)
    std::ranges::stable_sort(bosses_, {}, &Boss::name);
  else
    std::ranges::stable_sort(bosses_, {},
                             [now](const Boss& boss) { return boss.cooldown > now ? boss.cooldown : INT64_MAX; });

  Widget& list = find("bosses");
  for (std::size_t i = 0; i < bosses_.size(); ++i) {
    Boss& boss = bosses_[i];
    if (!boss.row) boss.row = &addRow(list, boss);
    Widget& row = *boss.row.get();
    // Rows before i are already in place, so a row moves only if another one stands at its index.
    // The size is tested before the child is read.
    if (i < list.children().size() && list.children()[i].get() != &row) list.moveChild(&row, i);
    // Rows that do not match are hidden, not destroyed, so that the children keep the same order
    // as bosses_.
    row.setVisible(matchesSearch(boss.name, search_));
    Widget& label = row.find("bossNCooldown");
    label.setText(countdownText(boss.cooldown - now));
    label.setOn(boss.cooldown > now);
  }
  // Hidden rows count too, and there is room for one row more: three bosses give 40 + 35 * 4 =
  // 180.
  list.setHeight(kBelowRows + kRowHeight * (static_cast<int>(bosses_.size()) + 1));
  find("hint").setVisible(bosses_.empty());
}

void BossCooldown::sortBy(bool isByName) {
  isByName_ = isByName;
  clearSearch();
}

bool BossCooldown::showMenu(std::optional<Point> at) { return session().localPlayer() && Analyser::showMenu(at); }

void BossCooldown::fillMenu(Menu& menu) {
  menu.checkBox(N_("sort by cooldown"), !isByName_, [this](bool) { sortBy(false); });
  menu.checkBox(N_("sort by name"), isByName_, [this](bool) { sortBy(true); });
}

}  // namespace qn::game_analyser
