// The pages on fighting: one in older versions, three in newer ones.

#include "engine/base/log.h"
#include "engine/base/translation_marker.h"
#include "engine/things/thing_types.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/game_cyclopedia/tab/character/stat_rows.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/text_colors.h"

namespace qn::game_cyclopedia {
namespace {

// The total behind the slash: three blessings read as 3/8.
constexpr int kAllBlessings = 8;

// Pairs the server's skill id with its name. An id that is not listed still gets a row, but
// without a name.
constexpr std::pair<int, const char*> kForgeSkills[] = {
    {13, N_("Onslaught")}, {14, N_("Ruse")}, {15, N_("Momentum")}, {16, N_("Transcendence")}};

// An element without a known look clears both picture and tooltip, so nothing from an earlier
// answer remains. The value then moves left by the icon's width and 3 pixels, to leave room for
// it.
void showElement(Widget& row, CombatElement element) {
  const ElementLook* look = elementLook(element);
  Widget& icon = row.find("icon");
  icon.change(&ComputedStyle::image, look ? Image::load(look->picture) : nullptr);
  icon.setTooltip(look ? Value(tr(look->name)) : Value());
  row.find("value").setMargin(&Borders::right, icon.width() + 3);
}

// Makes one row at the end of the column. The style follows from the content: a sub row keeps its
// own style even without a value, a main row without a value becomes a heading, and the rest are
// ordinary rows. The row is returned so that callers can give it an id.
Widget& renderCharacterStat(Widget& column, const StatRow& stat) {
  const bool isSub = stat.kind == StatRow::Kind::Sub;
  Widget& row = *Widget::createNeeded(isSub                ? "CharacterSubStat"
                                      : stat.value.empty() ? "CharacterStatHeader"
                                                           : "CharacterSkillBase",
                                      &column);
  Widget &name = row.find("name"), &value = row.find("value");
  // The colon goes to main rows that have both a name and a value. Headings, sub rows and nameless
  // rows are shown as they are.
  name.setText(isSub || stat.value.empty() || stat.name.empty() ? stat.name : stat.name + ":");
  // A name of several lines does not fit the usual height, so the row grows to the text plus 4
  // pixels.
  if (stat.name.find('\n') != stat.name.npos) row.setHeight(name.height() + 4);
  value.setText(stat.value);
  if (stat.color) value.change(&ComputedStyle::color, *stat.color);
  if (stat.element) showElement(row, *stat.element);
  return row;
}

std::string marketNameOf(std::uint16_t itemId) {
  // A missing name and an empty one both end up as the unknown item.
  const std::string name = ThingTypes::the().marketName(itemId).value_or("");
  return name.empty() ? tr("unknown item") : name;
}

Widget& addItem(Widget& grid, std::uint16_t itemId, const std::string& tooltip) {
  ItemView& view = needed(Widget::create<ItemView>("CharacterEffectItem", &grid).get());
  view.setItemId(itemId);
  view.setTooltip(tooltip);
  return view;
}

// From version 1410 on

void showColumns(Widget& page, const StatColumns& columns) {
  // The rows are passed by pointer, which spares a copy of both lists. Clearing a panel also
  // removes the grids that showEffects has added to it.
  for (const auto& [id, rows] : {std::pair("leftPanel", &columns.left), {"rightPanel", &columns.right}}) {
    Widget& column = page.find(id);
    column.destroyChildren();
    for (const StatRow& row : *rows) renderCharacterStat(column, row);
  }
}

// Adds a heading and a grid of items below what the column already holds. Without effects it adds
// neither, so no heading stands alone.
void showEffects(Widget& column, const char* id, const char* caption, const std::vector<event::ActiveEffect>& effects) {
  if (effects.empty()) return;
  renderCharacterStat(column, {StatRow::Kind::Main, tr(caption), {}});
  Widget& grid = *Widget::createNeeded("CharacterEffectGrid", &column);
  grid.setId(id);
  for (const auto& [itemId, seconds] : effects) {
    // The tooltip drops the seconds once there is more than a minute, while the label keeps them:
    // 150 seconds give "2m" and "2m30". Exactly 60 still reads "60s" in the tooltip.
    const std::string left = seconds > 60 ? fmt::format("{}m", seconds / 60) : fmt::format("{}s", seconds);
    addItem(grid, itemId, tr("%s: %s", marketNameOf(itemId), left))
        .find("duration")
        .setText(fmt::format("{}m{:02}", seconds / 60, seconds % 60));
  }
}

void onCyclopediaCharacterOffenceStats(Widget& page, const event::CyclopediaCharacterOffenceStats& stats) {
  showColumns(page, offenceRows(stats));
}

void onCyclopediaCharacterDefenceStats(Widget& page, const event::CyclopediaCharacterDefenceStats& stats) {
  showColumns(page, defenceRows(stats));
}

void onCyclopediaCharacterMiscStats(Widget& page, const event::CyclopediaCharacterMiscStats& stats) {
  // Must come first, since it empties the right panel to which the two calls below append.
  showColumns(page, miscRows(stats));
  showEffects(page.find("rightPanel"), "concoctions", N_("Active Concoctions"), stats.concoctions);
  showEffects(page.find("rightPanel"), "cooldowns", N_("Consumables"), stats.activeFoods);
}

// Before it

std::string hundredthsText(double hundredths) { return groupThousands(fmt::format("{:.2f}%", hundredths / 100)); }

// Lists the reductions anew, one row per element, from values in hundredths of a percent. An
// element without a look is logged and still gets its row, without a name.
void showReductions(Widget& list, const std::vector<event::Reduction>& reductions) {
  list.destroyChildren();
  int position = 0;
  for (const auto& [element, value] : reductions) {
    const ElementLook* look = elementLook(element);
    // Counts unknown elements too, so the number in a row's id is its place in the answer,
    // starting at 1.
    ++position;
    if (!look)
      warning("WARNING: Element not found for combat array index {} with key {}.", position, static_cast<int>(element));
    // The server counts a weakness down from 65535, not from 65536.
    const bool isWeakness = value < 0;
    // A value of 250 reads "+2.50%". For a weakness of -501, -1 - value gives 500, which reads
    // "-5.00%" in red.
    renderCharacterStat(list, {StatRow::Kind::Main, look ? tr(look->name) : "",
                               isWeakness ? "-" + hundredthsText(-1 - value) : "+" + hundredthsText(value), element,
                               isWeakness ? text_colors::kRed : kRaisedStat})
        .setId(fmt::format("reduction_{}", position));
  }
  if (reductions.empty()) renderCharacterStat(list, {StatRow::Kind::Sub, tr("None"), {}});
}

void showSpecialSkills(Widget& page, const event::CharacterCombatStats& answer) {
  // In the order of the answer, which is matched by position. There are four names, so the answer
  // may not hold more skills than that. The last two are the leeches.
  const char* const ids[] = {"criticalChance", "criticalDamage", "lifeLeech", "manaLeech"};
  for (std::size_t i = 0; i < answer.additionalSkills.size(); ++i) {
    const std::uint16_t amount = answer.additionalSkills[i].value;
    const bool isLeech = i >= 2;
    Widget& value = page.find(ids[i]).find("value");
    // A leech of zero is shown as a plain "0%", whereas a critical value of zero keeps its
    // decimals: "0.00%".
    value.setText(isLeech && amount == 0 ? "0%" : hundredthsText(amount));
    value.setOn(amount > 0);
  }
  Widget& forge = page.find("forgeSkills");
  forge.destroyChildren();
  for (const auto& [skill, amount] : answer.forgeSkills) {
    // Skills that the character does not have are left out, so the panel may stay empty.
    if (amount == 0) continue;
    const auto* known = std::ranges::find(kForgeSkills, static_cast<int>(skill), &std::pair<int, const char*>::first);
    renderCharacterStat(
        forge, {StatRow::Kind::Main, known == std::end(kForgeSkills) ? "" : tr(known->second), hundredthsText(amount)})
        .setId(fmt::format("special_{}", static_cast<int>(skill)));
  }
}

void loadCharacterCombatStats(Widget& page, const event::CharacterCombatStats& answer) {
  const event::CombatStats& stats = answer.stats;
  const auto set = [&page](const char* id, std::string text) { page.find(id).find("value").setText(std::move(text)); };
  set("attack", std::to_string(stats.attackValue));
  showElement(page.find("attack"), stats.attackElement);
  Widget& converted = page.find("converted");
  set("converted", fmt::format("{}%", stats.convertedDamagePercent));
  showElement(converted, stats.convertedDamageElement);
  // Without converted damage the row shows its "none" label in place of the value and the icon.
  // Both sides are set each time, because a later answer may turn it round.
  for (const char* id : {"value", "icon"}) converted.find(id).setVisible(stats.convertedDamagePercent > 0);
  converted.find("none").setVisible(stats.convertedDamagePercent == 0);
  set("defence", std::to_string(stats.defence));
  set("armor", std::to_string(stats.armour));
  set("mitigation", groupThousands(fmt::format("{:.2f}%", answer.mitigation)));
  set("blessings", fmt::format("{}/{}", stats.blessings, kAllBlessings));
  showReductions(page.find("reductionNone"), answer.reductions);
  showSpecialSkills(page, answer);

  Widget& concoctions = page.find("concoctionPanel");
  concoctions.destroyChildren();
  // Minutes are rounded here and not cut off as on the newer page: 100 seconds read as 2 minutes.
  for (const auto& [itemId, seconds] : answer.concoctions)
    addItem(concoctions, itemId, tr("%s: %.0f minutes", marketNameOf(itemId), seconds / 60.0))
        .setId(fmt::format("concoction_{}", itemId));
  page.find("concoctionHeader").setVisible(!answer.concoctions.empty());
}

}  // namespace

// The four pages differ only in the handler they pass on. Its second parameter is the type of
// answer that the page shows.
void setUpCombatStats(Widget& page) { showAnswers(page, loadCharacterCombatStats); }
void setUpOffenceStats(Widget& page) { showAnswers(page, onCyclopediaCharacterOffenceStats); }
void setUpDefenceStats(Widget& page) { showAnswers(page, onCyclopediaCharacterDefenceStats); }
void setUpMiscStats(Widget& page) { showAnswers(page, onCyclopediaCharacterMiscStats); }

}  // namespace qn::game_cyclopedia
