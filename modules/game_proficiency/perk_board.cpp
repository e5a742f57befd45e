/*
 * Shows one weapon with its levels: buildBoard makes the widgets that stay while the weapon is on
 * show, and drawBoard fills in what depends on experience and chosen perks. The two share no
 * variables; drawBoard finds the widgets again by ids composed from the Row constants. So
 * buildBoard has to run first with the same entry, and drawBoard may then be repeated as the
 * progress changes. Levels and positions count from 1, and a chosen position of 0 means no choice.
 */
#include "modules/game_proficiency/perk_board.h"

#include "engine/base/translate.h"
#include "engine/toolkit/library/progress_bar.h"
#include "engine/view/item_view.h"
#include "modules/game_proficiency/perks.h"
#include "modules/gamelib/amounts.h"

#include <fmt/format.h>

namespace qn::game_proficiency {
namespace {

// These have to agree with the cell sizes in perks.cpp, which supplies the offsets as multiples of
// 64 and 32.
constexpr int kIcon = 64, kOverlay = 32;

// The level is appended to the last field, so the star of level 3 is "starWidget3".
struct Row {
  const char *container, *style, *idBeforeLevel;
};
constexpr Row kStars{"starsPanelBackground", "StarWidget", "starWidget"},
    kColumns{"bonusProgressBackground", "BonusSelectPanel", "perkColumn_"},
    kDetails{"bonusDetailBackground", "BonusDetailPanel", "bonusDetail_"};
/// For one, two and three perks.
constexpr const char* kIconPanels[] = {"oneBonusIconPanel", "twoBonusIconPanel", "threeBonusIconPanel"};

Widget* widgetOf(Widget& window, const Row& row, int level) {
  return window.find(row.container).childById(row.idBeforeLevel + std::to_string(level));
}

/// None for a level with no perks, or with too many.
Widget* iconPanelOf(Widget& column, const ProficiencyLevel& level) {
  // The size is unsigned: without the test for at least one, zero perks would wrap around to a
  // huge index.
  const std::size_t perks = level.Perks.size();
  return perks >= 1 && perks <= std::size(kIconPanels) ? &column.find(kIconPanels[perks - 1]) : nullptr;
}

// Positions count from 1 but the ids from 0, so position 1 is "bonusIcon0".
Widget& iconAt(Widget& panel, int position) { return panel.find("bonusIcon" + std::to_string(position - 1)); }

void showPicture(Widget& widget, std::string_view asset) {
  widget.change(&ComputedStyle::image, Image::load(proficiencyImage(asset)));
}

void showCell(Widget& widget, const std::string& source, const Rect& clip) {
  widget.change(&ComputedStyle::image, Image::load(source));
  widget.change(&ComputedStyle::imageClip, clip);
}

// Sets what depends on the perk alone. The lit and the grey pictures are both loaded here, so that
// drawIcon can switch between them by visibility.
void setUpIcon(Widget& icon, const ProficiencyPerk& perk) {
  const auto [source, at] = getImageSourceAndClip(perk);
  showCell(icon.find("icon"), source, {at.x, at.y, kIcon, kIcon});
  // In the spell sheet the row below holds other spells, so the grey form comes from a second
  // picture at the same offset.
  if (perk.Type == kSpellAugment)
    showCell(icon.find("icon-grey"), source + "-off", {at.x, at.y, kIcon, kIcon});
  else
    showCell(icon.find("icon-grey"), source, {at.x, at.y + kIcon, kIcon, kIcon});
  // A cooldown augment is in column 3, which gives the coloured cell at 96, 0 and the grey one at
  // 96, 32. Other perks get a clip too, but drawIcon keeps their overlay hidden.
  const int overlay = getAugmentIconClip(perk).x;
  icon.find("iconPerks").change(&ComputedStyle::imageClip, {overlay, 0, kOverlay, kOverlay});
  icon.find("iconPerks-grey").change(&ComputedStyle::imageClip, {overlay, kOverlay, kOverlay, kOverlay});
  const PerkText text = getBonusNameAndTooltip(perk);
  icon.setTooltip(text.name + "\n\n" + text.description);
  icon.setField("perkData", toValue(perk));
}

// A chosen perk whose level is not reached stays grey under its lock, though "active" is still
// set: the fields hold the two facts separately.
void drawIcon(Widget& icon, const ProficiencyPerk& perk, bool isChosen, bool isLocked) {
  const bool isLit = isChosen && !isLocked, hasOverlay = perk.Type == kSpellAugment;
  icon.setField("blocked", isLocked);
  icon.setField("active", isChosen);
  icon.find("icon").setVisible(isLit);
  icon.find("icon-grey").setVisible(!isLit);
  icon.find("iconPerks").setVisible(hasOverlay && isLit);
  icon.find("iconPerks-grey").setVisible(hasOverlay && !isLit);
  icon.find("locked-perk").setVisible(isLocked);
  icon.find("highlight").setVisible(isLit);
  showPicture(icon.find("border"),
              isLit ? "border-weaponmasterytreeicons-active" : "border-weaponmasterytreeicons-inactive");
}

void drawDetail(Widget& line, const ProficiencyLevel& level, int position) {
  Widget& label = line.find("bonusName");
  // Guards the index below: 0 and positions beyond the offered perks both give an empty line with
  // a lock.
  const bool isChosen = position >= 1 && position <= std::ssize(level.Perks);
  const std::string text = isChosen ? getBonusNameAndTooltip(level.Perks[position - 1]).description : "";
  label.setText(text);
  label.setTooltip(isChosen ? Value(text) : Value());
  label.change(&ComputedStyle::icon, isChosen ? nullptr : Image::load(proficiencyImage("icon-lock-grey")));
}

void drawExperience(Widget& window, const ProficiencyLadder& ladder, std::int64_t experience) {
  const std::int64_t ceiling = ladder.ceilingAt(experience);
  const bool isMastered = ladder.isMastered(experience);
  window.find("progressDescription").setText(groupThousands(experience) + " / " + groupThousands(ceiling));
  window.find("nextLevelDescription")
      .setText(isMastered ? tr("Mastery achieved") : tr("%s XP for next level", groupThousands(ceiling - experience)));
  window.find("proficiencyIconTree")
      .change(&ComputedStyle::image, Image::load(isMastered ? "/images/game/topbar/icon-proficiencytree-on"
                                                            : "/images/game/topbar/icon-proficiencytree-off"));
  // At 1500 of 2000 this is 75. The lower bound of 1 prevents a division by zero.
  window.find<ProgressBar>("proficiencyProgress")
      .setPercent(isMastered ? 100 : 100.0 * experience / std::max<std::int64_t>(ceiling, 1));
}

}  // namespace

void buildBoard(Widget& window, const MarketItem& weapon, const ProficiencyEntry* entry,
                const std::function<void(Widget& icon)>& onPerkClick) {
  Widget& panel = window.find("itemPanel");
  panel.find("itemNameTitle").setText(weapon.marketData.name.empty() ? tr("Unknown Item") : weapon.marketData.name);
  panel.find<ItemView>("item").setItem(weapon.displayItem.get());
  window.find("vocationWarning").setVisible(!weapon.fitsPlayerLevel() || !weapon.fitsPlayerVocation());

  // No entry becomes an empty list: the containers are still cleared, but the loops over levels do
  // not run, so the division by the count is not reached.
  const std::vector<ProficiencyLevel> levels = entry ? entry->Levels : std::vector<ProficiencyLevel>();
  const int count = static_cast<int>(levels.size());
  for (const Row& row : {kStars, kColumns, kDetails}) {
    Widget& container = window.find(row.container);
    // The next weapon uses the same ids, so the old widgets have to go before new ones are made.
    container.destroyChildren();
    const int room = container.paddingRect().width;
    for (int level = 1; level <= count; ++level) {
      const Ref<Widget> made = Widget::createNeeded(row.style, &container);
      made->setId(row.idBeforeLevel + std::to_string(level));
      // Subtracting rounded edges, rather than rounding one width, spends the whole room: 100 for
      // three levels gives 33, 33 and 34.
      made->setWidth(room * level / count - room * (level - 1) / count);
    }
  }
  for (int level = 1; level <= count; ++level) {
    Widget& column = needed(widgetOf(window, kColumns, level));
    Widget* icons = iconPanelOf(column, levels[level - 1]);
    if (!icons) continue;
    icons->show();
    column.setField("currentPerkPanel", icons);
    for (int position = 1; const ProficiencyPerk& perk : levels[level - 1].Perks) {
      Widget& icon = iconAt(*icons, position);
      setUpIcon(icon, perk);
      icon.setField("levelIndex", level);
      icon.setField("perkIndex", position++);
      // The callback is copied into the handler, since the parameter is a reference and clicks
      // come after this call has returned.
      connect(&icon, icon.clicked, [&icon, onPerkClick] { onPerkClick(icon); });
    }
  }
}

void drawBoard(Widget& window, const ProficiencyEntry* entry, const ProficiencyLadder& ladder,
               const TrainingProgress& shown) {
  drawExperience(window, ladder, shown.exp);
  const int reached = entry ? ladder.levelAt(shown.exp) : 0;
  const std::string metal = ladder.isMastered(shown.exp) ? "gold" : "silver";
  showPicture(window.find("iconMasteryLevel"), fmt::format("icon-masterylevel-{}", reached));
  window.find("itemMasteryLevel").setVisible(reached > 0);
  if (reached > 0) showPicture(window.find("itemMasteryLevel"), fmt::format("icon-masterylevel-{}-{}", reached, metal));
  if (!entry) return;

  for (int level = 0; const ProficiencyLevel& offered : std::vector(entry->Levels)) {
    // The level is raised inside this call, so the lines below see it counted from 1.
    const int percent = ladder.levelPercent(shown.exp, ++level);
    const int chosen = shown.perks.contains(level) ? shown.perks.at(level) : 0;
    if (Widget* star = widgetOf(window, kStars, level)) {
      auto& progress = star->find<ProgressBar>("starProgress");
      progress.setPercent(percent);
      progress.setTooltip(groupThousands(shown.exp) + " / " + groupThousands(ladder.thresholdOf(level)));
      showPicture(star->find("star"), percent == 100 ? "icon-star-tiny-" + metal : "icon-star-dark");
    }
    if (Widget* line = widgetOf(window, kDetails, level)) drawDetail(*line, offered, chosen);
    Widget* column = widgetOf(window, kColumns, level);
    Widget* icons = column ? iconPanelOf(*column, offered) : nullptr;
    if (!icons) continue;
    column->find<ProgressBar>("bonusSelectProgress").setPercent(percent);
    for (int position = 1; position <= std::ssize(offered.Perks); ++position)
      drawIcon(iconAt(*icons, position), offered.Perks[position - 1], position == chosen, level > reached);
  }
}

}  // namespace qn::game_proficiency
