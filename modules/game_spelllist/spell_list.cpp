/*
 * Runs the spell list window: its filters, its rows and the details of the selected spell. The
 * window is built at the first open and kept until resetWindow. The radio buttons and the two
 * toggle buttons hold the filter's state; filter() reads it from them, and updateSpelllist lists
 * what passes. Selecting a row leads to updateSpellInformation. Changes of the character's level
 * or vocation refresh the list, and a new profile discards the window.
 */
#include "modules/game_spelllist/spell_list.h"

#include "engine/base/log.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/game_spelllist/spell_details.h"

namespace qn {

using namespace game_spelllist;

namespace {

/// A radio button of the layout, and what it filters by. The first of each group lets all pass.
template <class T>
struct Choice {
  const char* id;
  std::optional<T> value;
};

// Base vocations only, as the filter compares by the base; a promoted character is led to his
// base's button.
constexpr Choice<ServerVocation> kVocations[] = {
    {"vocationBoxAny", {}},
    {"vocationBoxSorcerer", ServerVocation::Sorcerer},
    {"vocationBoxDruid", ServerVocation::Druid},
    {"vocationBoxPaladin", ServerVocation::Paladin},
    {"vocationBoxKnight", ServerVocation::Knight},
    {"vocationBoxMonk", ServerVocation::Monk},
};
// A spell that is in none of these three groups, but say in Special, shows up under the first
// choice alone.
constexpr Choice<SpellGroup> kGroups[] = {
    {"groupBoxAny", {}},
    {"groupBoxAttack", SpellGroup::Attack},
    {"groupBoxHealing", SpellGroup::Healing},
    {"groupBoxSupport", SpellGroup::Support},
};
constexpr Choice<bool> kPremium[] = {{"premiumBoxAny", {}}, {"premiumBoxYes", true}, {"premiumBoxNo", false}};

constexpr std::pair<const char*, std::string SpellDetails::*> kDetailLabels[] = {
    {"labelNameValue", &SpellDetails::name},         {"labelFormulaValue", &SpellDetails::formula},
    {"labelVocationValue", &SpellDetails::vocation}, {"labelGroupValue", &SpellDetails::group},
    {"labelTypeValue", &SpellDetails::type},         {"labelCooldownValue", &SpellDetails::cooldown},
    {"labelLevelValue", &SpellDetails::level},       {"labelManaValue", &SpellDetails::mana},
    {"labelPremiumValue", &SpellDetails::premium},   {"labelDescriptionValue", &SpellDetails::description},
};

// The row's text offset and the window's extra width are measured against this size.
constexpr int kUsualIconSize = 32;

// The first choice is selected before the caller connects to the group, so this sets off no
// update.
Ref<RadioGroup> groupOf(Widget& window, const auto& choices) {
  const auto group = make<RadioGroup>();
  for (const auto& choice : choices) group->addWidget(window.find(choice.id));
  group->selectWidget(group->firstWidget());
  return group;
}

// Reads the buttons themselves, so no group has to be kept for it. With none checked the first
// choice holds, which filters nothing.
auto chosen(const Widget& window, const auto& choices) {
  for (const auto& choice : choices)
    if (window.find(choice.id).isChecked()) return choice.value;
  return choices[0].value;
}

void fillRow(Widget& row, const Spell* spell) {
  // The profile comes from the spell, since this free function cannot see the window's.
  const SpellProfile& profile = profileOf(*spell);
  const Size icon = profile.iconSize;
  row.setId(spell->name);
  row.setText(fmt::format("{}\n'{}'", spell->name, spell->words));
  // Moves the text clear of the icon and down with its height: an icon of 32 by 32 gives (42, 3),
  // one of 48 by 48 gives (58, 11).
  row.change(&ComputedStyle::textOffset, {icon.width + 10, (icon.height - kUsualIconSize) / 2 + 3});
  row.change(&ComputedStyle::image, Image::load(profile.iconFile));
  row.change(&ComputedStyle::imageClip, profile.imageClip(spell->clientId));
  row.change(&ComputedStyle::imageSize, icon);
}

}  // namespace

MODULE(game_spelllist, SpellList, 1050)

Class& SpellList::type() {
  static Class c = Class::of<SpellList>("SpellList", Controller::type())
                       .operation("open", &SpellList::open)
                       .operation("close", &SpellList::close)
                       .operation("toggle", &SpellList::toggle)
                       .operation("isOpen", &SpellList::isOpen)
                       .operation("resetWindow", &SpellList::resetWindow)
                       .operation("selectDefaultVocation", &SpellList::selectDefaultVocation)
                       .operation("updateSpelllist", &SpellList::updateSpelllist)
                       .operation("getSpelllistProfile", &SpellList::getSpelllistProfile)
                       .operation("setSpelllistProfile", &SpellList::setSpelllistProfile);
  return c;
}

void SpellList::onInit() {
  keybind().add(this, {N_("Windows"), N_("Show/hide spell list"), "Alt+L"}, [this] { toggle(); });
}

void SpellList::onGameStart() {
  if (!session().hasFeature(Feature::GameSpellList)) return;
  // Without a toolbar button_ is not set here, hence the tests for null in open and close.
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        phase(), {"spelllistButton", tr("Spell List"), "/images/options/button_spells", [this] { toggle(); }, 4});
  connect(phase(), session().localPlayer()->vocationChanged, [this] { updateSpelllist(); });
  connect(phase(), session().localPlayer()->levelChanged, [this](LocalPlayer&, int level, int, int before) {
    // The list depends on the level alone, so a signal that leaves it unchanged is passed over.
    if (level != before) updateSpelllist();
  });
}

// The window

void SpellList::open() {
  if (!session().isOnline() || !session().hasFeature(Feature::GameSpellList)) return;
  if (!hasUi()) buildWindow();
  // Needs the window's buttons, so it follows the building. Each opening thus returns to the
  // character's own vocation, whatever was chosen before.
  selectDefaultVocation();
  showOnTop(ui(), &ui().find("spellList"));
  if (button_) button_->setOn(true);
}

// Works without a window or button too; resetWindow calls it without asking.
void SpellList::close() {
  if (hasUi()) ui().hide();
  if (button_) button_->setOn(false);
}

// Closing first also turns the toolbar button off. The next open builds the window anew, in the
// sizes of the profile then set.
void SpellList::resetWindow() {
  close();
  destroyUi();
}

void SpellList::setSpelllistProfile(const std::string& name) {
  // An unknown name is logged and leaves the current profile and window alone.
  const SpellProfile* profile = spellProfileNamed(name);
  if (!profile) return error("Spelllist profile '{}' could not be set.", name);
  // exchange gives back the former profile, so setting the same one again does not close the
  // window.
  if (std::exchange(profile_, profile) != profile) resetWindow();
}

// The order matters: the layout must be loaded before its widgets are sized or found, and the
// signals connected before the list is first filled.
void SpellList::buildWindow() {
  Widget& window = loadUi("spelllist");
  resizeWindow();
  for (const auto& group : {groupOf(window, kVocations), groupOf(window, kGroups), groupOf(window, kPremium)})
    connect(&window, group->selectionChanged, [this] { updateSpelllist(); });
  for (const char* id : {"buttonFilterLevel", "buttonFilterVocation"})
    connect(&window, window.find(id).clicked, [this](Widget& button, Point) {
      // The button must change first, because updateSpelllist reads the filter from it.
      button.setOn(!button.isOn());
      updateSpelllist();
    });
  window.find("buttonFilterVocation").setVisible(session().clientVersion() >= 950);

  // The lambda below keeps a reference to the list, which belongs to the same window as the
  // connection.
  auto& list = window.find<ListView>("spellList");
  connect(&window, list.selectionChanged,
          [this, &list] { updateSpellInformation(spellByName(list.selectedKey().text())); });
  // Fills the list for the first time; the row selected by it already reaches the details.
  updateSpelllist();
}

// Widens window and list alike by what the icons exceed the usual size: 48 pixels add 16, 32 add
// nothing. The base widths are the default profile's, whichever is set.
void SpellList::resizeWindow() {
  const int wider = profile_->iconSize.width - kUsualIconSize;
  ui().setWidth(defaultSpellProfile().spellWindowWidth + wider);
  ui().find("spellList").setWidth(defaultSpellProfile().spellListWidth + wider);
}

// Filters and details

void SpellList::selectDefaultVocation() {
  if (!hasUi()) return;
  // The character's vocation is translated to the server's numbering and then reduced to its base,
  // the form kVocations holds.
  const ServerVocation own = baseVocation(translateVocation(needed(session().localPlayer()).vocation()));
  const auto found = std::ranges::find(kVocations, std::optional(own), &Choice<ServerVocation>::value);
  // A vocation without a button falls back to the first choice. It is clicked rather than just
  // marked, so that it acts like the player's own choice.
  ui().find(found == std::end(kVocations) ? kVocations[0].id : found->id).click();
}

// Needs a window and a character. Level and own vocation are read at this moment and not followed,
// which is why onGameStart refreshes the list when they change.
SpellFilter SpellList::filter() const {
  SpellFilter filter{
      .vocation = chosen(ui(), kVocations), .group = chosen(ui(), kGroups), .premium = chosen(ui(), kPremium)};
  const LocalPlayer& player = needed(session().localPlayer());
  if (ui().find("buttonFilterLevel").isOn()) filter.level = player.values().level;
  if (ui().find("buttonFilterVocation").isOn()) filter.ownVocation = translateVocation(player.vocation());
  return filter;
}

void SpellList::updateSpelllist() {
  // The character's signals come whether or not the window was ever built.
  if (!hasUi()) return;
  auto& list = ui().find<ListView>("spellList");
  const SpellFilter wanted = filter();
  list.setItems(listedSpells(*profile_, wanted), &Spell::name, fillRow, wanted.level.has_value(), wanted.ownVocation,
                wanted.vocation, wanted.group, wanted.premium);
  // A selection that is still there is kept; otherwise the first row is taken, so that the details
  // have a spell to show.
  if (!list.selectedIndex() && list.count() > 0) list.select(0);
  ui().find("noSpells").setVisible(list.count() == 0);
}

void SpellList::updateSpellInformation(const Spell* spell) {
  // Null stands for no spell: the empty details then blank every label, and no text of the former
  // spell remains.
  const SpellDetails details = spell ? detailsOf(*spell) : SpellDetails();
  for (const auto& [id, text] : kDetailLabels) ui().find(id).setText(details.*text);
}

}  // namespace qn
