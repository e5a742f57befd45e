// The menu in the title bar of the skills window.

#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_skills/combat_rows.h"
#include "modules/game_skills/skills_window.h"

namespace qn {

using namespace game_skills;

namespace {

constexpr const char *kReset = "resetExperienceCounter", *kAllBars = "showAllSkillBars";

struct BarEntry {
  const char *id, *text, *row;
};
// The row must be an id of the layout, since the menu insists on finding it. N_ only marks a text;
// tr translates it when the menu is built.
constexpr BarEntry kBarEntries[] = {
    {"showLevel", N_("Level"), "level"},
    {"showStamina", N_("Stamina"), "stamina"},
    {"showOfflineTraining", N_("Offline Training"), "offlineTraining"},
    {"showMagic", N_("Magic Level"), "magiclevel"},
    {"showFist", N_("Fist Fighting"), "skillId0"},
    {"showClub", N_("Club Fighting"), "skillId1"},
    {"showSword", N_("Sword Fighting"), "skillId2"},
    {"showAxe", N_("Axe Fighting"), "skillId3"},
    {"showDistance", N_("Distance Fighting"), "skillId4"},
    {"showShielding", N_("Shielding"), "skillId5"},
    {"showFishing", N_("Fishing"), "skillId6"},
};

struct GroupEntry {
  const char *id, *text;
  StatGroup group;
};
constexpr GroupEntry kGroupEntries[] = {
    {"showOffenceStats", N_("Offence Statistics"), StatGroup::Offence},
    {"showDefenceStats", N_("Defence Statistics"), StatGroup::Defence},
    {"showMiscStats", N_("Other Statistics"), StatGroup::Misc},
};

}  // namespace

// The menu is built anew at each opening, so its boxes start from the present state. They ignore
// the new state they are handed and call onSkillsMenuAction, which toggles by what the window
// shows; scripts take the same way.
void SkillsWindow::showSkillsContextMenu() {
  const auto menu = Widget::create<PopupMenu>("SkillsListSubMenu");
  const auto addBox = [&](const char* id, const char* text) {
    // The id is captured as a pointer, which is fine for the constants used here but not for a
    // temporary string.
    menu->addCheckBox(tr(text), getSkillVisibilityState(id), [this, id](bool) { onSkillsMenuAction(id); }).setId(id);
  };
  menu->setGameMenu(true);
  menu->addOption(tr("Reset Experience Counter"), [this] { onSkillsMenuAction(kReset); });
  menu->children().back()->setId(kReset);

  menu->addSeparator();
  addBox(kAllBars, N_("All Bars"));
  // A row that is hidden as a whole gets no entry for its bar.
  for (const BarEntry& entry : kBarEntries)
    if (needed(row(entry.row)).isShown()) addBox(entry.id, entry.text);

  if (hasCombatStatistics()) {
    menu->addSeparator();
    for (const GroupEntry& entry : kGroupEntries) addBox(entry.id, entry.text);
  }
  // Puts the top right corner of the menu on the middle of the button: at x 300 and width 20, a
  // menu 150 wide begins at 160 and ends at 310.
  const Rect button = window().find("contextMenuButton").rect();
  menu->display(Point{button.x + button.width / 2 - menu->width(), button.y + button.height / 2});
}

// An id that is in no table, the reset entry included, counts as unchecked.
bool SkillsWindow::getSkillVisibilityState(std::string_view entryId) const {
  for (const BarEntry& entry : kBarEntries)
    if (entry.id == entryId) return isSkillPercentBarVisible(entry.row);
  for (const GroupEntry& entry : kGroupEntries)
    if (entry.id == entryId) return areStatsVisible(entry.group);
  return entryId == kAllBars && areAllSkillBarsVisible();
}

// Unknown ids are ignored. The parameter is a string_view, so the comparisons below go by text and
// not by pointer.
void SkillsWindow::onSkillsMenuAction(std::string_view entryId) {
  if (entryId == kReset) return resetExperienceCounter();
  if (entryId == kAllBars) return toggleAllSkillBars();
  for (const BarEntry& entry : kBarEntries)
    if (entry.id == entryId) return toggleSkillProgressBar(entry.row);
  for (const GroupEntry& entry : kGroupEntries)
    if (entry.id == entryId) return toggleGroupVisibility(entry.group);
}

}  // namespace qn
