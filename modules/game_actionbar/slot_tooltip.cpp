/*
 * Builds the tooltip of a slot from rows of label and value. The kind of action decides the rows,
 * slotTooltip adds the key and the title, and inLine sets them in two columns by measuring the
 * text and padding it with blanks. Whether the player wears the item decides between the words for
 * equipping and unequipping.
 */
#include "modules/game_actionbar/slot_tooltip.h"

#include <cmath>

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/graphics/text_layout.h"
#include "engine/things/thing_types.h"
#include "modules/game_hotkeys/key_actions.h"

namespace qn::game_actionbar {
namespace {

constexpr int kValueWidth = 300;  // with the longest label, less than the widest tooltip

struct Row {
  std::string label, value;
};

/// Blanks bring the ends of the labels in line, and all lines of a value.
std::string inLine(const std::vector<Row>& rows) {
  const auto widthOf = [](const std::string& text) { return TextLayout(text, Font::standard()).size().width; };
  int widest = 0;
  for (const Row& row : rows) widest = std::max(widest, widthOf(row.label));
  // The advance is in 64ths of a pixel. It stays a fraction here, so that rounding happens once
  // for a line and not for each blank.
  const double blank = Font::standard()->advance(' ') / 64.0;
  std::string text;
  for (const auto& [label, value] : rows) {
    std::string before = label + "  ";
    const TextLayout wrapped(value, Font::standard(), kValueWidth);
    for (const TextLayout::Line& line : wrapped.lines()) {
      // With a blank of 4 pixels, a widest label of 60 and a label of 40, the room is 60 + 8 - 48
      // = 20, so 5 blanks go before the label. A further line of the same value has nothing before
      // it and gets 68 / 4 = 17.
      const double room = widest + 2 * blank - widthOf(before);
      text += "\n" + std::string(static_cast<std::size_t>(std::lround(room / blank)), ' ') + before +
              value.substr(line.first, line.length);
      before.clear();
    }
  }
  return text;
}

void addFigures(std::vector<Row>& rows, const Castable& spell, int mana) {
  rows.push_back({tr("Cooldown:"), numberText(spell.exhaustion / 1000.0) + "s"});
  rows.push_back({tr("Mana:"), std::to_string(mana)});
}

std::string useOf(const Action& action, const std::string& name) {
  if (action.type != UseType::Equip) return tr(useTypeTip(action.type), name);
  const ThingType* type = ThingTypes::the().thingType(action.itemId);
  // An item id without a type counts as not stackable.
  const bool isAdded = type && type->has(ThingAttribute::Stackable);  // arrows, to those that he wears
  return (isWorn(action) && !isAdded ? tr("Unequip") : tr("Equip")) + " " + name +
         (action.tier > 0 ? " (" + tr("Tier %d", action.tier) + ")" : "");
}

std::vector<Row> description(const Action& action, const Readiness& readiness) {
  const std::string label = tr("Action:");
  if (action.isEmpty()) return {{label, tr("None (action)")}};
  if (const PassiveAbility* passive = passiveAbility(action.passive)) return {{tr("Passive Ability:"), passive->name}};
  // A spell is assigned as a text action, so this test has to come before isText, or the spell
  // would read as something to say.
  if (action.spell) {
    std::vector<Row> rows{{label, tr("Cast %s", action.spell->name)}, {tr("Formula:"), action.text}};
    addFigures(rows, *action.spell, action.spell->mana);
    return rows;
  }
  if (action.isText())
    return {{label, tr("Say: \"%s\"", action.text)},
            {tr("Auto sent:"), action.sendAutomatically ? tr("Yes") : tr("No")}};
  if (action.isItem()) {
    // The names come with the readiness that the caller passes; an item that has none there is
    // called "this object".
    const auto name = readiness.itemNames.find(action.itemId);
    std::vector<Row> rows{{label, useOf(action, name == readiness.itemNames.end() ? tr("this object") : name->second)},
                          {tr("Amount:"), std::to_string(carriedCount(action))}};
    // Runes show 0 mana, whatever their spell data say.
    if (action.rune) addFigures(rows, *action.rune, 0);
    return rows;
  }
  const SpecialAction* special = specialActionNamed(action.special);
  return {{label, special ? tr(special->text) : tr("Unknown action")}};
}

}  // namespace

// False without a local player, so that useOf then offers to equip.
bool isWorn(const Action& action) {
  const LocalPlayer* player = session().localPlayer();
  return action.type == UseType::Equip && player && player->isEquipped(action.itemId, tierInGame(action));
}

std::string slotTooltip(SlotId id, const Action& action, const std::string& key, const Readiness& readiness) {
  std::vector<Row> rows = description(action, readiness);
  rows.push_back({tr("Hotkeys:"), key.empty() ? tr("None (hotkey)") : key});
  return tr("Action Button %s", id.text()) + "\n" + inLine(rows);
}

}  // namespace qn::game_actionbar
