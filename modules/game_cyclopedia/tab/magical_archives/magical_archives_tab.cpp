/*
 * Shows a filtered list of spells beside the details of the chosen one. Opening the page fills the
 * vocation box and wires three signals: a new vocation or search text leads to rebuildList, a new
 * selection to selectSpell. The class keeps no state of its own, so each rebuild reads both
 * filters from the page's controls again.
 */
#include "modules/game_cyclopedia/tab/magical_archives/magical_archives_tab.h"

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/game_spelllist/spell_details.h"
#include "modules/game_spelllist/spell_filter.h"

namespace qn::game_cyclopedia {
namespace {

using game_spelllist::SpellDetails;

// The number becomes the option's data, and rebuildList casts it to ServerVocation, so it has to
// agree with that enum. 0 stands for no filter and is not cast.
constexpr std::pair<const char*, int> kVocations[] = {{N_("All Vocations"), 0}, {N_("Sorcerer"), 1}, {N_("Druid"), 2},
                                                      {N_("Paladin"), 3},       {N_("Knight"), 4},   {N_("Monk"), 9}};

// One table drives both halves of a row: onShow writes the caption, and selectSpell reads the
// value through the member pointer. A row added here also needs a widget of that id, with a
// "caption" and a "value" inside, within DetailPanel.
constexpr struct {
  const char *id, *caption;
  std::string SpellDetails::*value;
} kRows[] = {{"RowVocation", N_("Vocation"), &SpellDetails::vocation},
             {"RowGroup", N_("Group"), &SpellDetails::group},
             {"RowType", N_("Type"), &SpellDetails::type},
             {"RowCooldown", N_("Cooldown"), &SpellDetails::cooldown},
             {"RowLevel", N_("Level"), &SpellDetails::level},
             {"RowMana", N_("Mana / Soul"), &SpellDetails::mana},
             {"RowPremium", N_("Premium"), &SpellDetails::premium}};

void showIcon(Widget& icon, const Spell& spell) {
  icon.change(&ComputedStyle::image, Image::load(defaultSpellProfile().iconFile));
  icon.change(&ComputedStyle::imageClip, defaultSpellProfile().imageClip(spell.clientId));
}

void fillRow(Widget& row, const Spell* spell) {
  row.setId(spell->name);
  row.setText(spell->name);
  showIcon(row, *spell);
}

}  // namespace

Class& MagicalArchivesTab::type() {
  static Class c = Class::of<MagicalArchivesTab>("MagicalArchive", Tab::type());
  return c;
}

void MagicalArchivesTab::onShow(Widget& page) {
  auto& vocations = page.find<ComboBox>("VocationFilter");
  for (const auto& [name, id] : kVocations) vocations.addOption(tr(name), id);
  for (const auto& row : kRows) page.find(row.id).find("caption").setText(tr(row.caption) + ':');
  // Connected after the options are added, so that filling the box does not rebuild the list for
  // each of them.
  connect(&page, vocations.optionChanged, [this] { rebuildList(); });
  connect(&page, page.find("SearchEdit").textChanged, [this] { rebuildList(); });
  connect(&page, page.find<ListView>("questList").selectionChanged, [this](ListView& list, const Value&) {
    // The key is the spell's name, as setItems is given Spell::name for it. A key that names no
    // spell leaves the details as they are.
    if (const Spell* spell = spellByName(list.selectedKey().text())) selectSpell(*spell);
  });
  rebuildList();
  page.find("questList").focus();
}

void MagicalArchivesTab::rebuildList() {
  game_spelllist::SpellFilter filter;
  if (const auto id = needed(page().find<ComboBox>("VocationFilter").currentOption()).data.whole(); id != 0)
    filter.vocation = static_cast<ServerVocation>(id);
  const std::string& text = page().find("SearchEdit").text();
  std::vector<const Spell*> spells = listedSpells(defaultSpellProfile(), filter);
  // A spell stays if either its name or its words match. Only pointers are dropped here, not the
  // spells.
  std::erase_if(spells, [&](const Spell* spell) {
    return !matchesSearch(spell->name, text) && !matchesSearch(spell->words, text);
  });
  page().find<ListView>("questList").setItems(std::move(spells), &Spell::name, fillRow, text, filter.vocation);
}

void MagicalArchivesTab::selectSpell(const Spell& spell) {
  const SpellDetails details = game_spelllist::detailsOf(spell);
  page().find("PlaceholderLabel").hide();
  Widget& panel = page().find("DetailPanel");
  panel.show();
  showIcon(panel.find("SpellIcon"), spell);
  panel.find("NameLabel").setText(spell.name);
  panel.find("FormulaLabel").setText(fmt::format("'{}'", spell.words));
  for (const auto& row : kRows) panel.find(row.id).find("value").setText(details.*row.value);
}

}  // namespace qn::game_cyclopedia
