/*
 * Runs the status strips around the game screen. onInit() makes one strip for each pair of
 * placement and dimension; from then on dimension_ and placement_ decide which of them is current,
 * and build() hides all and shows that one. Vitals and skills go to the current strip alone, while
 * harmony, serenity and the monk panel go to all. The player's signals drive the updates during a
 * game, and the menu on a panel changes the choice and builds again.
 */
#include "modules/game_statsbars/stats_bars.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_inventory/inventory.h"
#include "modules/game_skills/skills_window.h"
#include "modules/game_statsbars/state_icons.h"
#include "modules/game_statsbars/strip.h"
#include "modules/gamelib/players.h"
#include "modules/modulelib/game_menu.h"

namespace qn {

using namespace game_statsbars;

namespace {

constexpr const char *kDimensionKey = "statsbar_dimension", *kPlacementKey = "statsbar_placement";

// Since key is a std::string, this compares the text and not the addresses of the literals.
template <class Table>
bool isKeyOf(const Table& table, const std::string& key) {
  return std::ranges::any_of(table, [&](const auto& row) { return key == row.key; });
}

bool isMonk(const LocalPlayer& player) {
  return baseVocation(player.vocation()) == Vocation::Monk && session().hasFeature(Feature::GameVocationMonk);
}

// A monk counts as a warrior here only if the game has the monk feature; see isMonk().
bool canHaveManaShield(const LocalPlayer& player) {
  const Vocation vocation = baseVocation(player.vocation());
  const bool isWarrior = vocation == Vocation::Knight || vocation == Vocation::Paladin || isMonk(player);
  return !isWarrior && session().hasFeature(Feature::GameManaShield);
}

}  // namespace

MODULE(game_statsbars, StatsBars, 1001)

StatsBars::StatsBars() : icons_(std::make_unique<StateIcons>()) {}
// Defined here, where StateIcons and Strip are complete, as their unique_ptrs need that to delete
// them.
StatsBars::~StatsBars() = default;

void StatsBars::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  LayoutLoader::the().importStyle("statsbars");
  for (const Placement& placement : kPlacements) {
    Widget& panel = screen->rootPanel().find(placement.panel);
    for (const Dimension& dimension : kDimensions) {
      strips_.push_back(std::make_unique<Strip>(this, panel, dimension, placement));
      // The icon areas of all strips are registered once, so a strip that becomes current later
      // already has the right icons.
      icons_->addArea(strips_.back()->layout().find("icons"), StateIcons::Place::Strip);
    }
    connect(this, panel.mousePressed, [this](Point point, MouseButton button) { return onPanelPress(point, button); });
    connect(this, panel.geometryChanged, [this](const Rect& now, const Rect& before) {
      const bool sharesLine = dimension_ == "compact" || dimension_ == "large";  // the icons, with health and mana
      // Only a new width matters to the shared line. A change of height alone is passed over.
      if (now.width != before.width && sharesLine) setUpProficiency();
    });
  }
  publish(true);
}

void StatsBars::onGameStart() {
  LocalPlayer& player = needed(session().localPlayer());
  // Connects one handler to several signals, all of which end with the game phase.
  const auto onAny = [this](auto handler, auto&... signals) { (connect(phase(), signals, handler), ...); };
  onAny([this] { showVitals(); }, player.healthChanged, player.manaChanged, player.manaShieldChanged);
  onAny([this] { showSkills(); }, player.experienceChanged, player.levelChanged, player.magicLevelChanged,
        player.baseMagicLevelChanged, player.skillChanged, player.baseSkillChanged);
  connect(phase(), player.statesChanged, [this](std::uint64_t now, std::uint64_t) { icons_->setStates(now); });
  connect(phase(), player.harmonyChanged, [this](int harmony, int) { showHarmony(harmony); });
  connect(phase(), player.sereneChanged, [this](bool isSerene, bool) { showSerenity(isSerene); });
  connect(phase(), player.vocationChanged, [this] { showVocation(); });
  if (auto* skills = loaded<SkillsWindow>())
    connect(phase(), skills->hungryChanged, [this](int seconds, int alert) { onHungryChange(seconds, alert); });

  // Added before the states are set below. Doing this in each game is harmless, as addArea()
  // replaces an area that it already knows.
  if (auto* inventory = loaded<Inventory>())
    for (Widget* area : {&inventory->iconsPanelOn(), &inventory->iconsPanelOff()}) addIconArea(*area);
  // The signals tell only of later changes, so the present values are put in by hand.
  icons_->setStates(player.values().states);
  showHarmony(player.values().harmony);
  showSerenity(player.values().serene);
  // Has to come before the two calls below, since current() depends on what is loaded here.
  loadSettings();
  showVocation();
  build();
}

void StatsBars::onGameEnd() {
  hideAll();
  icons_->clear();
}

void StatsBars::onTerminate() {
  hideAll();
  icons_->clear();
  // Only the layouts are destroyed. The Strip objects remain, which is why current() asks whether
  // a layout is gone.
  for (const auto& strip : strips_) strip->layout().destroy();
  publish(false);
}

// What the player has chosen

void StatsBars::loadSettings() {
  dimension_ = settings().read<std::string>(kDimensionKey).value_or("");
  placement_ = settings().read<std::string>(kPlacementKey).value_or("");
  // The dimension may be saved as "hide", and then stays hidden in the next game. Any other
  // unknown value, or none, becomes "compact".
  if (dimension_ != "hide" && !isKeyOf(kDimensions, dimension_)) dimension_ = "compact";
  if (!isKeyOf(kPlacements, placement_)) placement_ = "top";
}

void StatsBars::saveSettings() const {
  if (placement_ == "hide") return;  // never read
  settings().set(kDimensionKey, dimension_);
  settings().set(kPlacementKey, placement_);
}

void StatsBars::choose(std::optional<std::string> dimension, std::optional<std::string> placement) {
  if (!dimension && !placement) return;
  // If the placement is "hide" and only the dimension "large" is given, the saved placement comes
  // back, and the large strip shows there.
  if (placement_ == "hide") loadSettings();  // for the half that is not given
  // Taken after the reload, so that the comparison below is with what the settings gave, and only
  // a changed half is written.
  const std::string dimensionBefore = dimension_, placementBefore = placement_;
  dimension_ = dimension.value_or(dimension_);
  placement_ = placement.value_or(placement_);
  if (placement_ == "hide") return;  // never read
  if (dimension_ != dimensionBefore) settings().set(kDimensionKey, dimension_);
  if (placement_ != placementBefore) settings().set(kPlacementKey, placement_);
}

// Builds even if neither half is given, which makes a call without arguments a plain refresh.
void StatsBars::updateStatsBarOption(std::optional<std::string> dimension, std::optional<std::string> placement) {
  choose(std::move(dimension), std::move(placement));
  build();
}

// The layouts

Strip* StatsBars::current() const {
  // The dimension "hide" matches no strip, so being hidden shows as a null result here.
  for (const auto& strip : strips_)
    if (dimension_ == strip->dimension().key && placement_ == strip->placement().key)
      return strip->layout().isDestroyed() ? nullptr : strip.get();
  return nullptr;
}

Widget* StatsBars::currentLayout() const { return current() ? &current()->layout() : nullptr; }

std::optional<std::string> StatsBars::currentLayoutName() const {
  if (const Strip* strip = current()) return std::string(strip->dimension().name) + "On" + strip->placement().name;
  return std::nullopt;
}

// Only a strip at the top counts, and the height is that of the panel around it. For other
// placements, or a hidden panel, it is 0.
int StatsBars::height() const {
  const Widget* panel = placement_ == "top" && current() ? currentLayout()->parent() : nullptr;
  return panel && panel->isVisible() ? panel->height() : 0;
}

void StatsBars::build() {
  hideAll();
  if (Strip* strip = current()) {
    strip->show(session().localPlayer());
    // Vitals reach only the current strip, so one that was hidden until now has to be given them
    // afresh.
    showVitals();
  } else if (!isHidden()) {
    // A pair that has no strip ends here, and layoutChanged is not sent. A hidden bar goes on and
    // does send it, so listeners learn of the hiding.
    return info("No stats bar found for: {} at {}", dimension_, placement_);
  }
  setUpProficiency();
  layoutChanged(dimension_, placement_);
}

void StatsBars::hideAll() {
  for (const auto& strip : strips_) strip->hide();
}

// Every strip is told, since the ones that are not current have to know that as well.
void StatsBars::setUpProficiency() {
  for (const auto& strip : strips_)
    strip->setUpProficiency(session().hasFeature(Feature::GameProficiency), strip.get() == current());
}

// What they show

void StatsBars::showVitals() {
  const LocalPlayer* player = session().localPlayer();
  if (Strip* strip = current(); strip && player) strip->showVitals(player->values(), canHaveManaShield(*player));
}

void StatsBars::showSkills() {
  const LocalPlayer* player = session().localPlayer();
  if (Strip* strip = current(); strip && player) strip->showSkills(*player);
}

void StatsBars::showVocation() {
  const LocalPlayer* player = session().localPlayer();
  // Goes to all strips, so that switching between them later needs no second call.
  for (const auto& strip : strips_) strip->showMonkPanel(player && isMonk(*player));
  // The vocation also decides whether a mana shield is possible, so the vitals are drawn again.
  showVitals();
}

void StatsBars::showHarmony(int harmony) {
  for (const auto& strip : strips_) strip->showHarmony(harmony);
}

void StatsBars::showSerenity(bool isSerene) {
  for (const auto& strip : strips_) strip->showSerenity(isSerene);
}

void StatsBars::addIconArea(Widget& area) { icons_->addArea(area, StateIcons::Place::Elsewhere); }

void StatsBars::hideIcons(std::set<std::string> ids) { icons_->hideInStrips(std::move(ids)); }

void StatsBars::processIcon(const Value& id, const std::function<void(Widget&)>& action, bool createIfMissing) {
  icons_->process(id, action, createIfMissing);
}

// Reaching the limit already counts: with an alert at 300 seconds, 300 turns the hunger icon on
// and 301 turns it off.
void StatsBars::onHungryChange(int regenerationSeconds, int alert) { icons_->setUnfed(regenerationSeconds <= alert); }

// The menu

std::vector<StatsBars::Switch> StatsBars::switches() const {
  // Each entry changes one half and keeps the other, leaving out the present choice. Without a
  // current strip there is nothing to switch from, so the list is empty.
  std::vector<Switch> all;
  if (!current()) return all;
  for (const Dimension& other : kDimensions)
    if (dimension_ != other.key) all.push_back({tr(other.menuText), other.key, placement_});
  for (const Placement& other : kPlacements)
    if (placement_ != other.key) all.push_back({tr(other.menuText), dimension_, other.key});
  return all;
}

bool StatsBars::onPanelPress(Point point, MouseButton button) {
  // Returning false leaves the press unhandled by this module. As there has to be a current strip,
  // this menu cannot bring back bars that are hidden.
  if (button != MouseButton::Right || !current()) return false;
  const auto menu = createGameMenu();
  const Weak<StatsBars> self(this);
  for (const Switch& to : switches())
    menu->addOption(to.label, [self, to] { self->updateStatsBarOption(to.dimension, to.placement); });
  menu->addSeparator();
  // The actions keep the row's address, which is valid after the menu is gone because the rows lie
  // in a constant table.
  for (const SkillRow& row : skillRows())
    menu->addOption(tr(row.isWanted() ? "Hide" : "Show") + " " + tr(row.name), [self, &row] {
      // Reads the setting again at the click, and the build that follows makes the rows anew.
      row.setWanted(!row.isWanted());
      self->build();
    });
  menu->addSeparator();
  // Gives only the dimension, so the saved placement is kept for when the bars are shown again.
  menu->addOption(tr("Hide Customisable Status Bars"), [self] { self->updateStatsBarOption("hide"); });
  menu->display(point);
  return true;
}

}  // namespace qn
