/*
 * Fills the detail panel of one creature from the message that describes it. showCreatureDetail
 * splits the work among helpers for the counts, the values, the resistance bars and the loot, and
 * calculateCombatValues supplies the colour, margin and wording of a bar. No state is kept outside
 * the widgets, so a repeated call on the same panel has to overwrite or clear what an earlier
 * creature left there.
 */
#include "modules/game_cyclopedia/tab/bestiary/creature_detail.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/files.h"
#include "engine/things/thing_types.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/game_quickloot/quick_loot.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/capitals.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/item_worth.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kSegmentWidth = 60, kStarWidth = 9, kStars = 5, kDiamonds = 4;
constexpr int kEmptyBarMargin = 65;
constexpr std::size_t kResistances = 8, kSlotsInRow = 15;
constexpr int kGroupHeight = 45, kFurtherRowHeight = 36;
/// In the order of the elements.
constexpr const char* kSensitivities[kResistances] = {
    N_("Sensitive to physical : %s"), N_("Sensitive to fire : %s"),   N_("Sensitive to earth : %s"),
    N_("Sensitive to energy : %s"),   N_("Sensitive to ice : %s"),    N_("Sensitive to holy : %s"),
    N_("Sensitive to death : %s"),    N_("Sensitive to healing : %s")};
constexpr const char* kRarities[] = {N_("Common"), N_("Uncommon"), N_("Semi-Rare"), N_("Rare"), N_("Very Rare")};

// Widens the fill by 9 for each symbol, so 3 gives 27. Counts above most stop at the full row, and
// zero hides the fill.
void showCount(Widget& fill, int count, int most) {
  const int width = std::min(count, most) * kStarWidth;
  fill.setVisible(width > 0);
  fill.setWidth(width);
}

void showValues(Widget& info, const event::BestiaryCreature& creature) {
  const std::pair<const char*, std::string> values[] = {{"Value1", groupThousands(creature.hitPoints)},
                                                        {"Value2", groupThousands(creature.experience)},
                                                        {"Value3", groupThousands(creature.speed)},
                                                        {"Value4", std::to_string(creature.armour)},
                                                        {"Value5", groupThousands(creature.mitigation) + '%'},
                                                        {"BonusValue", groupThousands(creature.charmPoints)}};
  for (const auto& [id, text] : values) info.find(id).setText(creature.progressLevel > 1 ? text : "?");
  info.find("SubTextLabel").change(&ComputedStyle::imageClip, {creature.attackMode == 1 ? 18 : 0, 0, 18, 9});
}

void showResistances(Widget& info, const std::vector<std::int16_t>& percents) {
  // One index serves the percents, elementLooks() and kSensitivities, so all three must keep the
  // same order.
  for (std::size_t i = 0; i < kResistances; ++i) {
    const ElementLook& element = elementLooks()[i];
    Widget& bar = info.find(fmt::format("{}Progress", element.name));
    Widget& fill = bar.find("Fill");
    // A shorter list leaves the remaining bars empty. Their tooltips go too, or they would still
    // tell of an earlier creature.
    if (i >= percents.size()) {
      fill.setMargin(&Borders::right, kEmptyBarMargin);
      bar.removeTooltip();
      continue;
    }
    const CombatValues values = calculateCombatValues(percents[i]);
    fill.setMargin(&Borders::right, static_cast<int>(values.margin));
    fill.change(&ComputedStyle::background, Color::parse(values.color));
    bar.setTooltip(tr(kSensitivities[i], values.tooltip));
  }
}

bool showLootMenu(std::uint16_t itemId, Point at) {
  const auto* loot = loaded<QuickLoot>();
  if (!loot) return true;
  const auto menu = createGameMenu();
  loot->addMenuEntry(*menu, itemId);
  menu->display(at);
  return true;
}

void showLootItem(ItemView& slot, const event::BestiaryLoot& loot) {
  // Item id 0 names no item: the slot shows its placeholder and gets no tooltip, rarity or menu.
  if (loot.itemId == 0) return slot.find("undefinedItem").show();
  const ThingType* type = ThingTypes::the().thingType(loot.itemId);
  slot.setItemId(loot.itemId);
  slot.find("Stackable").setText(loot.stackable ? "1+" : "1");
  if (type) slot.setTooltip(type->name());
  showRarity(slot, type);
  // The id is copied into the handler because the loot record belongs to the message, which may be
  // gone by the time of a click.
  connect(&slot, slot.mouseReleased, [id = loot.itemId](Point at, MouseButton) { return showLootMenu(id, at); });
}

void showLoot(Widget& list, const std::vector<event::BestiaryLoot>& loot) {
  // The map puts the groups in order of rarity class, lowest first.
  std::map<std::size_t, std::vector<event::BestiaryLoot>> byRarity;
  for (const event::BestiaryLoot& item : loot) byRarity[item.rarityClass].push_back(item);
  list.destroyChildren();
  for (const auto& [rarity, items] : byRarity) {
    const Ref<Widget> group = Widget::createNeeded("BestiaryItemGroup", &list);
    // Rows are filled up with empty slots: 16 items make two rows with 14 slots left over, in a
    // group 45 + 36 = 81 high.
    const int rows = pageCount(items.size(), kSlotsInRow);
    group->setId(std::to_string(rarity));
    group->setHeight(kGroupHeight + (rows - 1) * kFurtherRowHeight);
    // Classes past the last title share it: class 6 gets a group of its own, headed "Very Rare"
    // like class 4.
    group->find("Title").setText(tr(kRarities[std::min(rarity, std::size(kRarities) - 1)]) + ':');
    for (std::size_t i = 0; i < rows * kSlotsInRow; ++i) {
      const auto slot = Widget::create<ItemView>("BestiaryItem", &group->find("Items"));
      if (i < items.size()) showLootItem(needed(slot.get()), items[i]);
    }
  }
}

}  // namespace

void showCreatureDetail(Widget& info, const event::BestiaryCreature& creature) {
  info.find("LeftBase").setText(capitalizeRuns(raceName(creature.raceId)));
  showRace(info.find("Sprite"), creature.raceId);
  showCount(info.find("StarFill"), creature.difficulty, kStars);
  // Occurrence counts from 0, so 0 lights one diamond and 3 all four.
  showCount(info.find("DiamondFill"), creature.occurrence + 1, kDiamonds);
  showKillProgress(info.find("progress"), kSegmentWidth, creature.kills,
                   {creature.goal1, creature.goal2, creature.finalGoal});
  showValues(info, creature);
  showResistances(info, creature.resistances);
  showLoot(info.find("Itemlist"), creature.loot);
  info.find("LocationField").find("Text").setText(creature.locationText.empty() ? "?" : creature.locationText);
  // The bonus arrives in tenths of a percent: 25 becomes 2.5.
  showAnimusMastery(info.find("AnimusMastery"), creature.animusMasteryCount > 1, creature.animusMasteryBonus / 10.0,
                    creature.animusMasteryCount);
}

void showAnimusMastery(Widget& mark, bool isUnlocked, double bonus, int masteries) {
  mark.setVisible(isUnlocked);
  if (!isUnlocked) return mark.removeTooltip();
  mark.setTooltip(
      tr("The Animus Mastery for this creature is unlocked.\n"
         "It yields %s%% bonus experience points, plus an additional 0.1%% for every 10 Animus Masteries unlocked, up "
         "to a maximum of 4%%.\n"
         "You currently benefit from %s%% bonus experience points due to having unlocked %d Animus Masteries.",
         groupThousands(bonus), groupThousands(bonus), masteries));
}

std::string categoryPicture(std::string_view category) {
  const std::string folder = "bestiary/creatures/", name = replaceAll(toLower(category), " ", "_");
  // Only letters from a to z and underscores may go into the path, so a name with a dot, slash or
  // digit gets the general picture without a look at the files. "Extra Dimensional" becomes
  // extra_dimensional.
  const bool isPlain = std::ranges::all_of(name, [](char c) { return (c >= 'a' && c <= 'z') || c == '_'; });
  return folder + (isPlain && Files::the().exists(kImages + folder + name + ".png") ? name : "general");
}

CombatValues calculateCombatValues(double percent) {
  // A larger percent gives a smaller margin and so a longer fill. The two lines have separate
  // slopes: 50 gives 22 + 50 * 0.21 = 32.5, 100 gives 22, and 125 gives 15. Above about 178 the
  // margin would turn negative, and the clamp below holds it at 0.
  const double margin = percent > 100 ? 15 + (125 - percent) * 0.28 : 22 + (100 - percent) * 0.21;
  // Zero is tested first, since it is also below 100 and would otherwise read as strong.
  const auto [color, word] = percent == 0     ? std::pair("#AE0F0F", N_("immune"))
                             : percent < 100  ? std::pair("#E4C00A", N_("strong"))
                             : percent == 100 ? std::pair("#FFFFFF", N_("neutral"))
                                              : std::pair("#18CE18", N_("weak"));
  return {color, fmt::format("{}% ({})", groupThousands(percent), tr(word)),
          std::clamp<double>(margin, 0, kEmptyBarMargin)};
}

}  // namespace qn::game_cyclopedia
