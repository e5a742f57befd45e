// The window buttons as the player has arranged them.

#include "engine/game/session.h"
#include "engine/system/settings.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace game_mainpanel;

namespace {

// The node's presence counts as much as its content: loadButtonConfig() takes a missing node to
// mean that nobody has arranged the buttons.
constexpr const char* kNode = "control_buttons";

ButtonEntry entryOf(const Widget& button) {
  const std::string& tooltip = button.field("tooltip").text();
  return {button.id(), tooltip.empty() ? button.id() : tooltip, button.isShown()};
}

}  // namespace

// std::exchange() stores the new state and yields the old one, so showAll() runs just when an
// arrangement was known and is now gone. It has to come before presentButtons() reads which
// buttons are shown.
void Toolbar::loadButtonConfig() {
  if (std::exchange(isArranged_, settings().has(kNode)) && !isArranged_) showAll();  // another client has reset it
  config_ = ButtonConfig(settings().node(kNode));
}

void Toolbar::saveButtonConfig() {
  settings().set(kNode, config_.node());
  isArranged_ = true;
}

void Toolbar::showAll() {
  for (Widget* button : buttons(Area::Options)) button->show();
}

std::vector<ButtonEntry> Toolbar::presentButtons() const {
  std::vector<ButtonEntry> present;
  for (const Widget* button : buttons(Area::Options)) present.push_back(entryOf(*button));
  return present;
}

// Buttons of equal position keep their present order, as the sort is stable.
void Toolbar::reorderButtons() {
  if (!session().isOnline()) return;
  std::vector<Widget*> order = buttons(Area::Options);
  std::ranges::stable_sort(order, {}, [this](const Widget* button) { return config_.position(button->id()); });
  putInOrder(Area::Options, order);
}

// A button that config_ does not know keeps its visibility. The signal comes last, so that
// listeners find the buttons settled.
void Toolbar::applyConfig() {
  for (Widget* button : buttons(Area::Options))
    if (const ButtonEntry* entry = config_.find(button->id())) button->setVisible(entry->visible);
  reorderButtons();
  configurationChanged();
}

void Toolbar::followButtonConfig() {
  loadButtonConfig();
  config_.match(presentButtons());
}

// Merging comes first: a change made on an older arrangement would overwrite what another client
// has stored since.
void Toolbar::beginChange() {
  settings().mergeFromDisk();
  followButtonConfig();
  settings().setDefault(kNode, config_.node());  // the first change is told from what nobody has arranged
}

void Toolbar::initControlButtons() {
  followButtonConfig();
  applyConfig();
}

void Toolbar::moveToAvailable(const std::string& id) { setDisplayed(id, false); }
void Toolbar::moveToDisplayed(const std::string& id) { setDisplayed(id, true); }

// An unknown id returns before the settings are touched.
void Toolbar::setDisplayed(const std::string& id, bool on) {
  const Widget* button = getButton(id);
  if (!button) return;
  beginChange();
  config_.setVisible(entryOf(*button), on);
  saveButtonConfig();
  applyConfig();
}

// A move that config_ refuses is not stored, though config_ has been read anew by then.
void Toolbar::moveButton(const std::string& id, int step) {
  if (!session().isOnline()) return;
  beginChange();
  if (!config_.move(id, step)) return;
  saveButtonConfig();
  applyConfig();
}

// The node must go before initControlButtons(), which would otherwise load the old arrangement
// again.
void Toolbar::reset() {
  settings().remove(kNode);
  showAll();
  initControlButtons();
}

}  // namespace qn
