// The dialogs for a spell, a text and a passive ability.

#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/text_edit.h"
#include "modules/game_actionbar/slot_editor.h"

namespace qn::game_actionbar {
namespace {

// A shorter search filters nothing and leaves a chosen spell chosen.
constexpr std::size_t kShortestSearch = 3;
constexpr int kGroupIconSize = 20;

// Serves as the text of a row, the text that is searched, the sort key and the preview, so a
// change of its form affects all four.
std::string entryText(const Spell& spell) { return spell.name + "\n" + spell.words; }

void showIcon(Widget& image, const std::string& file, int cell) {
  image.change(&ComputedStyle::image, Image::load(file));
  image.change(&ComputedStyle::imageClip, defaultSpellProfile().imageClip(cell));
}

void fillSpellRow(Widget& row, const Spell* spell) {
  const LocalPlayer* player = session().localPlayer();
  row.setId(std::to_string(spell->id));
  row.setText(entryText(*spell));
  showIcon(row.find("image"), defaultSpellProfile().iconFile, spell->clientId);
  // The level only shades the row: listedSpells does not filter by it, and without a player
  // nothing is shaded.
  row.find("gray").setVisible(player && player->values().level < spell->level);
  row.find("levelLabel").setText(spell->level > 0 ? tr("Level: %d", spell->level) : "");
  // The first group of the spell decides the icon. Support is cell 2 and is clipped from x = 40; a
  // spell without a group, or with one not named here, gets cell 0.
  const SpellGroup group = spell->group.empty() ? SpellGroup::Attack : spell->group.begin()->first;
  const int cell = group == SpellGroup::Healing ? 1 : group == SpellGroup::Support ? 2 : 0;
  row.find("imageGroup")
      .change(&ComputedStyle::imageClip, Rect{cell * kGroupIconSize, 0, kGroupIconSize, kGroupIconSize});
}

// The result points into the spells of the default profile and is valid only while these stay in
// place. A player whose vocation translates to None sees the spells of all vocations.
std::vector<const Spell*> listedSpells(bool all, const std::string& search) {
  const ServerVocation own = translateVocation(needed(session().localPlayer()).vocation());
  std::vector<const Spell*> listed;
  for (const Spell& spell : defaultSpellProfile().spells)
    if ((all || own == ServerVocation::None || spell.isFor(own)) &&
        (search.size() < kShortestSearch || matchesSearch(entryText(spell), search)))
      listed.push_back(&spell);
  std::ranges::sort(listed, {}, [](const Spell* spell) { return entryText(*spell); });
  return listed;
}

/// The spell whose words or name the player has written in full, else the first one.
const Spell* foundFirst(const std::vector<const Spell*>& listed, std::string_view written) {
  const auto isWritten = [written](const Spell* spell) {
    return equalsIgnoringCase(spell->words, written) || equalsIgnoringCase(spell->name, written);
  };
  const auto found = std::ranges::find_if(listed, isWritten);
  // Null when nothing is listed; showChosen then disables the buttons.
  return found != listed.end() ? *found : listed.empty() ? nullptr : listed.front();
}

/// Without a spell there is nothing to assign.
void showChosen(Widget& dialog, const Spell* spell, const std::string& parameter) {
  const bool hasParameter = spell && spell->parameter;
  dialog.find("preview").setText(spell ? entryText(*spell) : "");
  showIcon(dialog.find("image"), spell ? defaultSpellProfile().iconFile : "", spell ? spell->clientId : 0);
  dialog.find("paramLabel").setOn(hasParameter);
  auto& field = dialog.find<TextEdit>("paramText");
  field.setEnabled(hasParameter);
  field.setText(parameter);
  field.moveCursorToEnd();
  for (const char* id : {"buttonOk", "buttonApply"}) dialog.find(id).setEnabled(spell);
}

}  // namespace

// The choice lives in chosen, apart from the selection of the list. fill rebuilds the list from
// the search and the vocation switch, choose records a spell and refreshes the preview, and the
// buttons build the action from chosen and the parameter field at the moment they ask for it.
void SlotEditor::assignSpell(Place place) {
  if (!mayChange(place.slot)) return;
  const Action before = actionAt(place);
  Widget& dialog = openDialog("spells", titleOf(N_("Assign Spell to Action Button %s"), place));
  auto& list = dialog.find<ListView>("spellList");
  Widget &search = dialog.find("searchText"), &showAll = dialog.find("dev"), &parameter = dialog.find("paramText");
  // It need not be listed: the slot may hold a spell of another vocation.
  const auto chosen = std::make_shared<const Spell*>(before.spell);
  // Only a real change refreshes the dialog. Without this test, a repeated report of the same
  // selection would overwrite the parameter that the player has typed.
  const auto choose = [&dialog, chosen](const Spell* spell) {
    if (std::exchange(*chosen, spell) != spell) showChosen(dialog, spell, spell ? suggestedParameter(*spell) : "");
  };
  // chosen and choose are captured by value because this outlives the function in the connections
  // below. The other captures are references to widgets of the dialog, not to locals.
  const auto fill = [&, chosen, choose] {
    const std::string written(trim(search.text()));
    const std::vector<const Spell*> listed = listedSpells(showAll.isOn(), written);
    list.setItems(listed, &Spell::id, fillSpellRow, showAll.isOn(), written);
    // Below three characters the chosen spell stays, and the first one listed is taken only if
    // there is none. From three on, the search chooses: typing "exura" takes the spell with just
    // these words, even if others that contain them are sorted before it.
    choose(*chosen && written.size() < kShortestSearch ? *chosen : foundFirst(listed, written));
    if (*chosen) list.selectKey((*chosen)->id);
  };
  // When nothing is selected, the choice stays as it was, so a chosen spell that the filter hides
  // is not lost.
  connect(&dialog, list.selectionChanged, [&list, choose] {
    if (const Spell* const* selected = list.selected<const Spell*>()) choose(*selected);
  });
  connect(&dialog, search.textChanged, fill);
  connect(&dialog, showAll.clicked, [&showAll, fill] {
    showAll.setOn(!showAll.isOn());
    fill();
  });
  // A spell is kept as its words with the parameter, sent automatically. Without a choice the
  // action is empty.
  connectButtons(dialog, place, [chosen, &parameter] {
    return *chosen ? Action::ofText(spellText(**chosen, parameter.text()), true) : Action();
  });
  connect(&dialog, list.activated, [&ok = dialog.find("buttonOk")] { ok.click(); });

  dialog.updateLayout();  // the list scrolls to the chosen one by its height
  fill();
  // When fill kept the spell that the slot had, choose did not refresh anything, so the preview is
  // filled here, with the stored parameter and not the suggested one. When there was no spell and
  // none is listed, this disables the buttons.
  if (*chosen == before.spell) showChosen(dialog, before.spell, before.castParam.value_or(""));
  search.focus();
}

void SlotEditor::assignText(Place place) {
  if (!mayChange(place.slot)) return;
  const Action before = actionAt(place);
  Widget& dialog = openDialog("text", titleOf(N_("Assign Text to Action Button %s"), place));
  auto& text = dialog.find<TextEdit>("text");
  Widget& tick = dialog.find("tick");
  text.setText(before.text);
  text.selectAll();
  text.focus();
  // Sending starts unticked when there was no text, whatever the former action says about it.
  tick.setChecked(!before.text.empty() && before.sendAutomatically);
  const auto updateButtons = [&] {
    for (const char* id : {"buttonOk", "buttonApply"}) dialog.find(id).setEnabled(!text.text().empty());
  };
  connect(&dialog, text.textChanged, updateButtons);
  // The text was set before the signal was connected, so the first state of the buttons has to be
  // set by hand.
  updateButtons();
  connectButtons(dialog, place, [&] { return Action::ofText(formattedSpellWords(text.text()), tick.isChecked()); });
}

// Takes a slot and not a place: a passive ability is given to the slot itself, never to a
// sub-position.
void SlotEditor::assignPassive(SlotId id) {
  if (!mayChange(id)) return;
  Widget& dialog = openDialog("passive", titleOf(N_("Assign Passive to Action Button %s"), {id}));
  auto& list = dialog.find<ListView>("passiveList");
  // Connected before the list is filled, so that selecting the first row below also fills the
  // preview.
  connect(&dialog, list.selectionChanged, [&] {
    const PassiveAbility* selected = list.selected<PassiveAbility>();
    if (!selected) return;
    dialog.find("preview").setText(selected->name);
    showIcon(dialog.find("image"), selected->icon, 0);
  });
  list.setItems(std::vector(passiveAbilities().begin(), passiveAbilities().end()), &PassiveAbility::id,
                [](Widget& row, const PassiveAbility& ability) {
                  row.setId(std::to_string(ability.id));
                  row.setText(ability.name);
                  showIcon(row.find("image"), ability.icon, 0);
                });
  // The dialog starts at the first ability, whatever the slot holds.
  list.select(0);
  connectButtons(dialog, {id}, [&list] { return Action::ofPassive(static_cast<int>(list.selectedKey().whole())); });
  connect(&dialog, list.activated, [&ok = dialog.find("buttonOk")] { ok.click(); });
}

}  // namespace qn::game_actionbar
