/*
 * Puts the computed rows into the widgets beside the wheel. PerkList remembers the rows it showed
 * last and touches just the widgets whose row has changed. PerkPanels shows either the summary or
 * the four separate panels, and fills what is visible; a hidden panel keeps its old content until
 * show is called for it again. The revelation rows are made once and afterwards found by id.
 */
#include "modules/game_wheel/perk_panels.h"

#include "modules/game_wheel/perk_texts.h"
#include "modules/game_wheel/widgets.h"

namespace qn::game_wheel {

namespace {

constexpr int kBarGap = 2;

/// The rows of the revelation panel, by domain.
struct RevelationIds {
  const char *row, *name, *info;
};
// Indexed by domain, not by position on screen. Taken in kRevelationOrder, which is 3, 1, 0, 2,
// the names run from perk1 to perk4.
constexpr RevelationIds kRevelationIds[kDomains] = {{"spell2", "perk3", "infoSpell2"},
                                                    {"spell1", "perk2", "infoSpell1"},
                                                    {"spell3", "perk4", "infoSpell3"},
                                                    {"avatar", "perk1", "infoAvatar"}};

void fillRow(const PerkRow& row, Widget& name, Widget& value, Widget& info) {
  name.setText(row.perk);
  value.setText(row.value);
  value.setVisible(!row.value.empty());
  // A reused row may have had an info before, so visibility and tooltip are set on each call, even
  // for an empty info.
  info.setVisible(!row.info.isNone());
  showTooltip(info, row.info);
}

}  // namespace

PerkList::PerkList(Widget& panel)
    : content_(&panel.find("tabContent")),
      bar_(&panel.find("tabContentScroll")),
      rowStyle_(panel.field("rowStyle").text()) {}

void PerkList::show(PerkRows rows) {
  // Widget i must belong to shown_[i]. If the counts differ, the children were changed elsewhere,
  // and the list is built anew from nothing.
  if (content_->children().size() != shown_.size()) {
    content_->destroyChildren();
    shown_.clear();
  }
  if (rows == shown_) return;
  // A copy, because the loop inserts and destroys children while it still needs the old widget at
  // each position.
  const std::vector<Ref<Widget>> old = content_->children();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    if (i < old.size() && rows[i] == shown_[i]) continue;
    const bool isSeparator = rows[i].perk.empty();
    Ref<Widget> row = i < old.size() ? old[i] : nullptr;
    // A separator and a perk row are different widgets, so a change between the two needs a new
    // one. shown_[i] is read only where an old row exists, which keeps the index within range.
    if (!row || isSeparator != shown_[i].perk.empty()) {
      if (row) row->destroy();
      row = Widget::createNeeded(isSeparator ? "PerkSeparator" : rowStyle_);
      content_->insertChild(i, row);
    }
    if (!isSeparator) fillRow(rows[i], row->find("perk"), row->find("value"), row->find("info"));
  }
  // Old widgets beyond the new length have no row any more.
  for (std::size_t i = rows.size(); i < old.size(); ++i) old[i]->destroy();

  // Whether the bar is needed is worked out again only when the number of rows changes. The margin
  // keeps the text clear of the bar, by its width and a gap of 2 pixels.
  if (rows.size() != shown_.size()) {
    bar_->setVisible(!rows.empty() && content_->childrenRect().height > content_->height());
    content_->setMargin(&Borders::right, bar_->isShown() ? bar_->width() + kBarGap : 0);
  }
  // Comes last, since the comparisons above need the rows that were shown before.
  shown_ = std::move(rows);
}

// The lists are built from the panel pointers, so the class must declare those pointers first:
// members are initialised in the order of their declaration.
PerkPanels::PerkPanels(Widget& menu)
    : dedications_(&menu.find("dedicationPerks")),
      convictions_(&menu.find("convictionPerks")),
      vessels_(&menu.find("vessels")),
      revelations_(&menu.find("revelationPerks")),
      summary_(&menu.find("summary")),
      convictionList_(*convictions_),
      vesselList_(*vessels_),
      summaryList_(*summary_) {
  for (int domain : kRevelationOrder) {
    const RevelationIds& ids = kRevelationIds[domain];
    const Ref<Widget> row = addWidget("PerksPanel", revelations_->find("rows"), ids.row);
    // The generic ids of the new row are replaced by those of its domain, which showRevelations
    // uses to find the parts again.
    row->find("perk").setId(ids.name);
    row->find("info").setId(ids.info);
  }
}

void PerkPanels::show(const WheelState& state, bool asSummary) {
  summary_->setVisible(asSummary);
  for (const Ref<Widget>& panel : {dedications_, convictions_, vessels_, revelations_}) panel->setVisible(!asSummary);
  if (asSummary) return summaryList_.show(summaryRows(state));

  // In the order of dedicationValues, since the loop pairs the two by position.
  constexpr const char* kTotals[] = {"hitPoints", "manaPoints", "capPoints", "mitigationPoints"};
  // Counts the plan's own dedications, without what the mods add.
  const auto values = dedicationValues(state.plan.dedications(state.vocation));
  for (std::size_t i = 0; i < values.size(); ++i) dedications_->find(kTotals[i]).find("value").setText(values[i]);
  convictionList_.show(convictionRows(state));
  vesselList_.show(vesselRows(state));
  showRevelations(state);
}

void PerkPanels::showRevelations(const WheelState& state) {
  int damage = 0;
  for (int domain = 0; domain < kDomains; ++domain) {
    const int points = state.revelationPoints(domain);
    // Sums the bonuses of the four stages alone; the bonus from the vessels appears in the vessel
    // list.
    damage += damageAndHealingOfStage(revelationStage(points));
    PerkRow row = revelationRow(state.vocation, domain, points);
    row.info = revelationSummary(state, domain);
    const RevelationIds& ids = kRevelationIds[domain];
    Widget& line = revelations_->find(ids.row);
    fillRow(row, line.find(ids.name), line.find("value"), line.find(ids.info));
  }
  // The plus is for a positive sum, so without a bonus the field reads a plain "0".
  revelations_->find("damage").find("value").setText(damage > 0 ? numbered("+", damage) : "0");
}

}  // namespace qn::game_wheel
