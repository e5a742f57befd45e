/*
 * Edits one creature rule in a window and hands the result to a callback. The tables of bars,
 * stances and switches drive both directions: showBars and showSwitches fill the controls from the
 * rule or its defaults, and ruleIn reads them back under the same names. Opening closes an earlier
 * editor first; accepting reads the controls, closes the window and then reports.
 */
#include "mods/game_bot/panels/monster_editor.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/item_view.h"
#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {
namespace {

// A field of the rule is the id of its control.

struct Bar {
  const char* field;
  // Shown when the rule has no number in this field.
  int otherwise;
  // The caption is marked for translation here and translated when it is shown.
  const char *caption, *unit = "";
};
constexpr Bar kBars[] = {{"priority", 1, N_("Priority: ")},
                         {"danger", 1, N_("Danger: ")},
                         {"maxDistance", 6, N_("Max distance to target: ")},
                         {"distance", 1, N_("Keep distance: ")},
                         {"minHealth", 0, N_("Minimum health: "), "%"},
                         {"maxHealth", 100, N_("Maximum health: "), "%"}};
// Exactly one is meant to be on. The first is the default.
constexpr const char* kStances[] = {"attack", "ignore", "avoid"};
// Each with the value that stands for a missing field.
constexpr std::pair<const char*, bool> kSwitches[] = {{"keepDistance", false}, {"avoidAttacks", false},
                                                      {"chase", false},        {"loot", true},
                                                      {"monstersOnly", true},  {"dontWalk", false}};

void showBars(Widget& window, const Record& rule) {
  for (const Bar& each : kBars) {
    auto& bar = window.find<ScrollBar>(each.field);
    const auto showCaption = [&window, &bar, &each] {
      // The label's id is the field plus "Text". A minHealth of 20 reads "Minimum health: 20%".
      window.find(std::string(each.field) + "Text").setText(tr(each.caption) + std::to_string(bar.value()) + each.unit);
    };
    const Value& given = rule.get(each.field);
    bar.setValue(given.isNumber() ? given.number() : each.otherwise);
    // Called by hand, as the bar's signal is connected afterwards.
    showCaption();
    connect(&window, bar.valueChanged, showCaption);
  }
}

void showSwitches(Widget& window, const Record& rule) {
  // A rule with none of the three set, such as an empty one for a new creature, is shown as
  // "attack".
  const bool hasStance = std::ranges::any_of(kStances, [&](const char* field) { return rule.get(field).isTrue(); });
  for (const char* field : kStances) {
    Widget& stance = window.find(field);
    stance.setOn(hasStance ? rule.get(field).isTrue() : field == kStances[0]);
    connect(&window, stance.clicked, [&window, &stance] {
      // A click on the chosen stance changes nothing, so the choice cannot be emptied.
      if (stance.isOn()) return;
      for (const char* other : kStances) window.find(other).setOn(other == stance.id());
    });
  }
  for (const auto& [field, otherwise] : kSwitches) {
    Widget& toggle = window.find(field);
    // A stored false is kept: the default applies just when the field is absent. Otherwise a
    // switched-off "loot" would come back on.
    toggle.setOn(rule.has(field) ? rule.get(field).isTrue() : otherwise);
    connect(&window, toggle.clicked, [&toggle] { toggle.setOn(!toggle.isOn()); });
  }
}

// Starts from an empty record, so a field of the old rule that has no control here is not carried
// over. A new control needs its line here as well as in the showing functions, unless it belongs
// to one of the tables.
Record ruleIn(const Widget& window) {
  Record rule;
  for (const Bar& bar : kBars) rule.set(bar.field, window.find<ScrollBar>(bar.field).value());
  for (const char* field : kStances) rule.set(field, window.find(field).isOn());
  for (const auto& toggle : kSwitches) rule.set(toggle.first, window.find(toggle.first).isOn());
  rule.set("attackItem", window.find<ItemView>("attackItem").itemId());
  rule.set("attackSpell", window.find("attackSpell").text());
  return rule;
}

}  // namespace

void openMonsterEditor(const std::string& name, const Record& rule, RuleEdited edited) {
  // The old window goes first, so that two editors with the same id do not stand side by side; its
  // callback is not called.
  if (Widget* open = root().childById("monsterEditor")) open->destroy();
  auto& window = argument<WindowWidget&>(&createPanel("MonsterEditorWindow", root()));
  showBars(window, rule);
  showSwitches(window, rule);
  auto& nameEdit = window.find<TextEdit>("name");
  nameEdit.setText(name);
  nameEdit.moveCursorToEnd();
  window.find("attackSpell").setText(rule.get("attackSpell").text());
  if (const Value& rune = rule.get("attackItem"); rune.isNumber())
    window.find<ItemView>("attackItem").setItemId(fromValue<int>(rune));

  const auto accept = [&window, edited = std::move(edited)] {
    const std::string newName = window.find("name").text();
    // Name and rule are copied out before the window is destroyed, since the controls go with it.
    const Record newRule = ruleIn(window);
    window.destroy();
    // The name is passed on as typed, empty or unchanged; the callback decides what to do with it.
    if (edited) edited(newName, newRule);
  };
  const auto cancel = [&window] { window.destroy(); };
  connect(&window, window.enterPressed, accept);
  connect(&window, window.find("okButton").clicked, accept);
  connect(&window, window.escapePressed, cancel);
  connect(&window, window.find("cancelButton").clicked, cancel);
  window.raise();
  nameEdit.focus();
}

}  // namespace qn::game_bot
