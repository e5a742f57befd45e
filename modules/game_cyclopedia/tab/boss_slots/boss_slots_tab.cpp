/*
 * Shows boss points, the boosted boss and two boss slots, and lets the player fill or empty a
 * slot. onShow wires both panels, shows them locked and asks the server; the answer reaches load,
 * which switches an unlocked slot to its active boss, the choice or the locked text. unlockBosses_
 * feeds the search lists and removalPrices_ the remove buttons. Choosing and removing go out
 * through payments(), and the buttons follow the balance and the payment state.
 */
#include "modules/game_cyclopedia/tab/boss_slots/boss_slots_tab.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/payments.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kPointsBarWidth = 278, kKillsBarWidth = 126;

void showFilling(Widget& fill, std::uint32_t value, std::uint32_t target, int room) {
  // Widened to 64 bits before the multiplication, which could overflow 32. Capping value at target
  // keeps the width within room: 250 of 1000 in a room of 278 gives 69. A target of 0 gives no
  // filling instead of a division by zero.
  const int width = target == 0 ? 0 : static_cast<int>(std::int64_t{std::min(value, target)} * room / target);
  fill.setVisible(width > 0);
  fill.setWidth(width);
}

/// On a "BossSlotBoss".
void showBoss(Widget& block, std::uint32_t raceId, const event::BossDetails& details) {
  const KillGoals goals = bossGoals(details.category);
  showRace(block.find("Sprite"), raceId);
  showBossCategory(block.find("TypeIcon"), details.category);
  showBossStars(block.find("stars"), details.kills, details.category);
  showGoalTooltips(block, details.kills, goals);
  block.find("ProgressValue").setText(groupThousands(details.kills));
  Widget& fill = block.find("ProgressBack");
  showFilling(fill, details.kills, goals[2], kKillsBarWidth);
  showImage(fill, details.kills >= goals[2] ? "bestiary/fill" : "bestiary/progressbar-orange-small");
}

void fillEntry(Widget& entry, const BossSlotsTab::Unlocked& boss) {
  entry.setId(std::to_string(boss.bossId));
  entry.setText(boss.name);
  entry.setTooltip(boss.name);
  showRace(entry.find("Sprite"), boss.bossId);
  showBossCategory(entry.find("TypeIcon"), boss.category);
}

}  // namespace

Class& BossSlotsTab::type() {
  static Class c = Class::of<BossSlotsTab>("BossSlots", Tab::type())
                       .property("UnlockBosses", [](BossSlotsTab& self) { return self.unlockBosses_; })
                       .operation("loadBossSlots", &BossSlotsTab::load);
  return c;
}

void BossSlotsTab::onGameStart() {
  connect(this, Session::heard<event::BossSlots>(), [this](const event::BossSlots& info) { load(info); });
}

void BossSlotsTab::onShow(Widget& page) {
  // Bosses from an earlier opening must not be offered before the new answer.
  unlockBosses_.clear();
  for (int slot : {1, 2}) {
    Widget& panel = panelOf(slot);
    connect(&page, panel.find("SearchEdit").textChanged, [this, slot] {
      // The selection goes first, as the boss it names may not be in the newly filtered list.
      panelOf(slot).find<ListView>("List").select({});
      listBosses(slot);
    });
    connect(&page, panel.find<ListView>("List").selectionChanged, [this, slot] { showSelection(slot); });
    connect(&page, panel.find("SelectButton").clicked, [this, slot] { select(slot); });
    connect(&page, panel.find("RemoveButton").clicked, [this, slot] { remove(slot); });
  }
  // Both buttons depend on whether a payment is open, and the removal also on the player's money,
  // so either signal refreshes both slots.
  const auto showButtons = [this] {
    for (int slot : {1, 2}) showSelection(slot), showRemoval(slot);
  };
  connect(&page, session().balanceChanged, showButtons);
  connect(&page, payments().changed, showButtons);
  // Until the answer arrives both slots look locked; the second can already name its points.
  showPart(1, "LockLabel", tr("Locked (slot)"));
  showLocked(2, kPointsForSecondBossSlot);
  session().send(request::RequestBossSlots{});
}

void BossSlotsTab::load(const event::BossSlots& info) {
  // Nothing is kept from a message that comes while the tab is hidden; onShow asks anew.
  if (!isShown()) return;
  page().find("BonusLabel").setText(tr("Equipment Loot Bonus: %s%% Next: %s%%", info.currentBonus, info.nextBonus));
  showFilling(page().find("PointsFill"), info.bossPoints, info.pointsForNextBonus, kPointsBarWidth);
  page()
      .find("PointsValue")
      .setText(fmt::format("{} / {}", groupThousands(info.bossPoints), groupThousands(info.pointsForNextBonus)));
  showBoosted(info);

  unlockBosses_.clear();
  for (const event::UnlockedBoss& boss : info.unlockedBosses)
    unlockBosses_.push_back({boss.raceId, boss.category, raceName(boss.raceId)});
  std::ranges::stable_sort(unlockBosses_, {}, &Unlocked::name);
  for (int number : {1, 2}) {
    const event::BossSlot& slot = info.slots[number - 1];
    if (!slot.unlocked) continue;
    // An assigned boss comes first, then a choice if there is anything to choose from, else the
    // locked text. bossField changes its meaning with the case: a race id for an assigned boss, a
    // number of points for the locked text.
    if (slot.details)
      showActive(number, slot.bossField, *slot.details);
    else if (info.hasUnlockedBosses && !unlockBosses_.empty())
      showChoice(number);
    else
      showLocked(number, slot.bossField);
  }
}

void BossSlotsTab::showBoosted(const event::BossSlots& info) {
  Widget& panel = page().find("BoostedBase");
  const auto& details = info.boostedDetails;
  panel.setText(tr("Boosted Boss: %s", raceName(info.boostedRaceId)));
  // Without details the title still names the boss, but its block is hidden.
  panel.find("boss").setVisible(details.has_value());
  if (!details) return;
  showBoss(panel.find("boss"), info.boostedRaceId, *details);
  panel.find("LootBonus")
      .setText(tr("Equipment loot bonus: %s%%\nKill bonus: %sx", details->lootBonus, details->killBonus));
}

// The slots

Widget& BossSlotsTab::showPart(int slot, std::string_view id, const std::string& title) {
  Widget& panel = panelOf(slot);
  panel.setText(tr("Slot %s: %s", slot, title));
  // Exactly one part stays visible, so id has to be one of these three.
  for (const char* part : {"LockLabel", "SelectBoss", "ActivedBoss"}) panel.find(part).setVisible(part == id);
  return panel.find(id);
}

void BossSlotsTab::showLocked(int slot, std::uint32_t points) {
  showPart(slot, "LockLabel", tr("Locked (slot)")).setText(tr("Unlocks at %s Boss Points", groupThousands(points)));
}

void BossSlotsTab::showChoice(int slot) {
  // Has to be read before showPart, which makes the part visible and would hide the difference.
  const bool isNew = !panelOf(slot).find("SelectBoss").isShown();  // else he may be searching already
  Widget& part = showPart(slot, "SelectBoss", tr("Select Boss"));
  if (isNew) {
    part.find("SearchEdit").setText("");
    part.find<ListView>("List").select({});
  }
  listBosses(slot);
}

void BossSlotsTab::showActive(int slot, std::uint32_t raceId, const event::BossDetails& details) {
  Widget& part = showPart(slot, "ActivedBoss", raceName(raceId));
  showBoss(part, raceId, details);
  part.find("LootBonus").setText(tr("Equipment loot bonus: %s%%", details.lootBonus));
  // Stored before showRemoval, which reads it, as do the confirmation and later balance changes.
  removalPrices_[slot - 1] = details.removalPrice;
  showRemoval(slot);
}

std::string BossSlotsTab::removalText(int slot) const {
  return tr("It will cost you %s gold to remove the currently selected boss from this slot.",
            groupThousands(removalPrices_[slot - 1]));
}

void BossSlotsTab::showSelection(int slot) {
  Widget& panel = panelOf(slot);
  panel.find("SelectButton").setEnabled(panel.find<ListView>("List").selectedIndex() && !payments().isOpen());
}

void BossSlotsTab::showRemoval(int slot) {
  Widget& part = panelOf(slot).find("ActivedBoss");
  const std::uint64_t price = removalPrices_[slot - 1];
  const bool isCovered = price <= totalMoney();
  showPrice(part.find("Value"), groupThousands(price), isCovered);
  part.find("RemoveButton").setEnabled(isCovered && !payments().isOpen());
  part.find("RemoveButton").setTooltip(removalText(slot));
}

void BossSlotsTab::listBosses(int slot) {
  const std::string& text = panelOf(slot).find("SearchEdit").text();
  // Filters a copy, so that the next search again starts from all unlocked bosses.
  std::vector<Unlocked> found = unlockBosses_;
  std::erase_if(found, [&](const Unlocked& boss) { return !matchesSearch(boss.name, text); });
  panelOf(slot).find<ListView>("List").setItems(std::move(found), &Unlocked::bossId, fillEntry, text);
}

void BossSlotsTab::select(int slot) {
  const Unlocked* boss = panelOf(slot).find<ListView>("List").selected<Unlocked>();
  if (!boss) return;
  // Once the request is sent, the old choices are dropped, and searches find nothing until load
  // brings a new list.
  if (payments().send(request::SendBossSlotAction{static_cast<std::uint8_t>(slot), boss->bossId}))
    unlockBosses_.clear();
}

void BossSlotsTab::remove(int slot) {
  cyclopedia().confirm(tr("Remove"), removalText(slot), [slot] {
    // Boss id 0 empties the slot; the same request with an id fills it.
    payments().send(request::SendBossSlotAction{static_cast<std::uint8_t>(slot), 0});
  });
}

}  // namespace qn::game_cyclopedia
