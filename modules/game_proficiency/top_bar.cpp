/*
 * Shows in the stats bar how far the weapon in the left hand is on its way to the next level.
 * updateTopBar looks up the widget in the current layout, arranges its parts for that layout, and
 * takes the numbers from Training and the weapon's ladder. For a weapon that Training does not
 * know it sends a question and returns with the percentage as it was, so it has to be called again
 * once the answer is taken.
 */
#include "modules/game_proficiency/top_bar.h"

#include "engine/base/translate.h"
#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_proficiency/weapons.h"
#include "modules/game_statsbars/stats_bars.h"
#include "modules/gamelib/amounts.h"

#include <fmt/format.h>

namespace qn::game_proficiency {
namespace {

/// Layouts have only some of the parts.
void showParts(Widget& widget, std::initializer_list<const char*> ids, bool isShown) {
  for (const char* id : ids)
    if (Widget* part = widget.childById(id)) part->setVisible(isShown);
}

void showPercent(Widget& widget, int percent, const Value& tooltip) {
  if (auto* bar = dynamic_cast<ProgressBar*>(widget.childById("proficiencyProgress"))) bar->setPercent(percent);
  if (Widget* label = widget.childById("proficiencyLabel")) label->setText(std::to_string(percent) + "%");
  if (Widget* ground = widget.childById("proficiencyBg")) ground->setTooltip(tooltip);
}

/// Without a weapon the larger layouts give its room to others.
void arrange(Widget& widget, const std::string& layoutName, bool hasWeapon) {
  // "Large" layouts hide the bar and enlarge the button, "Compact" ones stay as they are, and the
  // rest, an empty name included, hide all five parts and move the neighbouring icons.
  if (layoutName.starts_with("Large")) {
    showParts(widget, {"proficiencyProgress"}, hasWeapon);
    if (Widget* button = widget.childById("proficiencyButton"))
      button->setSize(hasWeapon ? Size{20, 20} : Size{28, 28});
  } else if (!layoutName.starts_with("Compact")) {
    showParts(widget,
              {"proficiencyProgress", "proficiencyLabel", "proficiencyBg", "proficiencyIconTree", "proficiencyButton"},
              hasWeapon);
    widget.setMargin(&Borders::right, hasWeapon ? 60 : 10);
    if (Widget* icons = needed(widget.parent()).childById("icons"))
      icons->setMargin(&Borders::left, hasWeapon ? 60 : 0);
  }
}

}  // namespace

Widget* topBarWidget() {
  const auto* bars = loaded<StatsBars>();
  const Widget* layout = bars ? bars->currentLayout() : nullptr;
  if (!layout) return nullptr;
  Widget* bar = layout->descendantById("proficiencyTopBar");
  return bar ? bar : layout->descendantById("proficiencyIcon");
}

void updateTopBar(const ProficiencyData& data, Training& training) {
  const Ref<Widget> widget = topBarWidget();
  const LocalPlayer* player = session().localPlayer();
  if (!widget || !player) return;
  const Ref<Item> weapon = player->inventoryItem(InventorySlot::Left);
  // The stats bars can be used without a test, as topBarWidget found a widget through them.
  arrange(*widget, loaded<StatsBars>()->currentLayoutName().value_or(""), bool(weapon));
  showParts(*widget, {"highlightProficiencyButton"}, weapon && training.hasUnusedPerk);
  if (!weapon) return showPercent(*widget, 0, {});
  if (!training.knows(weapon->id())) return training.askAbout(weapon->id());

  const ProficiencyLadder ladder = ladderOf(data, factsOf(weapon.get(), &weapon->thingType()));
  const std::int64_t experience = training.of(weapon->id()).exp;
  const int level = ladder.levelAt(experience);
  // The tooltip counts from the start of the level: with thresholds of 1000 and 3000, an
  // experience of 1500 shows 500 / 2000.
  const std::int64_t floor = ladder.thresholdOf(level), ceiling = ladder.thresholdOf(level + 1);
  if (ladder.isMastered(experience)) return showPercent(*widget, 100, tr("Mastery achieved"));
  showPercent(*widget, ladder.levelPercent(experience, level + 1),
              tr("Proficiency Progress: %d / %d", groupThousands(experience - floor), groupThousands(ceiling - floor)));
}

}  // namespace qn::game_proficiency
