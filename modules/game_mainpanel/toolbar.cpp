/*
 * Runs the panel of buttons in the main column: window buttons, store buttons and special ones.
 * Modules add buttons by id, and the toolbar orders them, hides what the configuration hides and
 * fits the panel's height to what is shown. In the full view the window and store buttons move to
 * the top bar and carry a field that tells where they belong. At the start of a game it sorts and
 * applies the configuration at once and again a moment later, for the buttons that modules add
 * meanwhile.
 */
#include "modules/game_mainpanel/toolbar.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/settings.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/button_order.h"
#include "modules/game_mainpanel/toolbar_size.h"

namespace qn {

using namespace game_mainpanel;

namespace {

constexpr const char* kShrunk = "mainpanel_shrink_options";
// By the number of the Area, like kHomes below.
constexpr const char* kPanels[] = {"options", "store", "specials"};
/// The field that says where a button in the top bar belongs, and its values for window and store buttons.
constexpr const char *kHome = "originalPanel", *kHomes[] = {"options", "specials"};
constexpr std::size_t kPlaceInColumn = 3;  // below the minimap, health and inventory
// How long after the start of a game a new window button still leads to a sort by index.
constexpr int kStartingMs = 50;
constexpr int kFirstConfigurableVersion = 1400;

// Makes one plain function for each way of adding a button. A script names no owner, so the
// running code counts as one.
template <Widget& (Toolbar::*add)(Object*, const BarButton&)>
Widget* addForScript(Toolbar& toolbar, Arguments arguments) {
  return &(toolbar.*add)(CodeOwnerScope::code(), BarButton::fromScript(arguments));
}

/// A picture without an "on" frame is only an icon, and gets the default button face behind it.
void showPicture(Widget& button, const std::string& path) {
  const Ref<Image> picture = path.empty() ? nullptr : Image::load(path);
  // A button 20 high takes a picture of 40 or more as its face, with both states in it; a lower
  // one becomes the icon on the default face.
  const bool isFace = picture && picture->size().height >= 2 * button.height();
  button.change(&ComputedStyle::image, isFace ? picture : Image::load("/images/ui/toggle"));
  button.change(&ComputedStyle::icon, isFace ? nullptr : picture);
}

}  // namespace

Class& Toolbar::type() {
  static Class c = Class::of<Toolbar>("Toolbar", Controller::type())
                       .property("optionsController", [](Toolbar& self) { return &self; })
                       .operation("addToggleButton", &addForScript<&Toolbar::addToggleButton>)
                       .operation("addSpecialToggleButton", &addForScript<&Toolbar::addSpecialToggleButton>)
                       .operation("addStoreButton", &addForScript<&Toolbar::addStoreButton>)
                       .operation("getButton", &Toolbar::getButton)
                       .operation("toggleStore", &Toolbar::toggleStore)
                       .operation("changeOptionsSize", &Toolbar::changeOptionsSize)
                       .operation("reloadMainPanelSizes", &Toolbar::reloadMainPanelSizes)
                       .operation("toggleExtendedViewButtons", &Toolbar::toggleExtendedViewButtons)
                       .operation("initControlButtons", &Toolbar::initControlButtons)
                       .operation("getDisplayedButtons", &Toolbar::displayedButtons)
                       .operation("getAvailableButtons", &Toolbar::availableButtons)
                       .operation("moveToAvailable", &Toolbar::moveToAvailable)
                       .operation("moveToDisplayed", &Toolbar::moveToDisplayed)
                       .operation("moveButtonUp", &Toolbar::moveButtonUp)
                       .operation("moveButtonDown", &Toolbar::moveButtonDown)
                       .operation("reset", &Toolbar::reset)
                       .operation("loadButtonConfig", &Toolbar::loadButtonConfig)
                       .operation("saveButtonConfig", &Toolbar::saveButtonConfig)
                       .operation("reorderButtons", &Toolbar::reorderButtons)
                       .signal(&Toolbar::storeToggled)
                       .signal(&Toolbar::shopToggled)
                       .signal(&Toolbar::configurationRequested)
                       .signal(&Toolbar::configurationChanged);
  return c;
}

MODULE(game_mainpanel, Toolbar, 1000)

void Toolbar::onInit() {
  auto* screen = loaded<GameInterface>();
  if (!screen) throw std::runtime_error("there is no game screen to stand in");
  loadUi("mainoptionspanel", &screen->mainRightPanel());
  for (const char* id : {"resizer", "offPanel"}) connect(this, ui().find(id).clicked, [this] { changeOptionsSize(); });
  connect(this, screen->fullViewChanged, [this](bool isFull) { toggleExtendedViewButtons(isFull); });
  // Settings changed elsewhere are taken over during a game, but not while one is starting, when
  // the scheduled step will load them anyway.
  connect(this, settings().othersChanged, [this] {
    if (session().isOnline() && !isStarting_) initControlButtons();
  });
  // Before the first button, as add() looks up in the configuration whether to show it.
  loadButtonConfig();
  addStoreButton(this, {.id = "Store shop",
                        .description = tr("Store shop"),
                        .icon = "/images/options/store_large",
                        .action = [this] { toggleStore(); },
                        .front = true})
      .applyAttributes({{"text", tr("Store")}, {"icon-source", "/images/options/store_symbol"}});
  if (screen->isFullView()) toggleExtendedViewButtons(true);
}

void Toolbar::onGameStart() {
  // Set before buttons are added, so that add() sorts them by index from here on.
  isStarting_ = true;
  addSpecialToggleButton(this, {"logoutButton", tr("Exit"), "/images/options/button_logout", [] {
                                  if (auto* screen = loaded<GameInterface>()) screen->logOut();
                                }});
  if (session().clientVersion() >= kFirstConfigurableVersion)
    addToggleButton(this, {"controButtons", tr("Manage control buttons"), "/images/options/button_control",
                           [this] { configurationRequested(); }, 1});
  else if (Widget* button = getButton("controButtons"))
    button->destroy();
  loadButtonConfig();
  sortByIndex();
  applyConfig();
  takePlaceInColumn();
  showSize();
  // The second round finds the buttons that have come since onGameStart. From then on new ones are
  // no longer sorted by index.
  scheduleNamed(
      "started",
      [this] {
        isStarting_ = false;
        loadButtonConfig();
        applyConfig();
        takePlaceInColumn();
      },
      kStartingMs);
}

void Toolbar::onTerminate() {
  // In the top bar the buttons are no children of this panel and would outlive it there. In the
  // panel they need no such care.
  if (!topBar_) return;
  for (Area area : {Area::Options, Area::Store})
    for (Widget* button : buttons(area)) button->destroy();
}

void Toolbar::toggleStore() { session().hasFeature(Feature::GameIngameStore) ? storeToggled() : shopToggled(); }

// Buttons

Widget& Toolbar::addToggleButton(Object* owner, const BarButton& button) { return add(Area::Options, owner, button); }
Widget& Toolbar::addSpecialToggleButton(Object* owner, const BarButton& button) {
  return add(Area::Specials, owner, button);
}
Widget& Toolbar::addStoreButton(Object* owner, const BarButton& button) { return add(Area::Store, owner, button); }

// Adds a button, or brings the one with this id up to date: text, picture and action are applied
// in both cases, while creation, order and connections are for a new one. The caller gets the same
// widget again for the same id.
Widget& Toolbar::add(Area area, Object* owner, const BarButton& added) {
  Ref<Widget> button = find(area, added.id);
  const bool isNew = !button;
  if (isNew) {
    // Taken before the button exists, as it would be in the list twice otherwise.
    std::vector<Widget*> order = buttons(area);
    button = Widget::createNeeded(area == Area::Store ? "largeToggleButton" : "MainToggleButton", &holder(area));
    // In the top bar buttons() goes by this field, so it has to be set before the order is made.
    if (&holder(area) != &panel(area)) button->setField(kHome, kHomes[static_cast<int>(area)]);
    order.insert(added.front ? order.begin() : order.end(), button.get());
    putInOrder(area, order);
    if (area != Area::Store) button->setMargin(&Borders::right, 1);  // a cell is wider than high

    const CodeOwnerScope own(this);  // the toolbar hears this also when the owner has gone
    connect(this, button->visibilityChanged, [this] { reloadMainPanelSizes(); });
    // A turn later, when the button has gone and is no longer counted.
    connect(this, button->destroyed, [this] { addEvent(this, [this] { reloadMainPanelSizes(); }); });
  }
  added.applyTo(*button, owner);
  if (area != Area::Store)
    showPicture(*button, added.icon);
  else if (!added.icon.empty())
    button->change(&ComputedStyle::image, Image::load(added.icon));
  // The first index stays; adding the button again does not move it.
  if (area != Area::Store && added.index && button->field("index").isNone()) button->setField("index", *added.index);

  // At once, so that no frame shows it where it will not stay.
  if (isNew && area == Area::Options) {
    if (const ButtonEntry* entry = config_.find(added.id)) button->setVisible(entry->visible);
    if (isStarting_) sortByIndex();
    reorderButtons();
  }
  reloadMainPanelSizes();
  return *button;
}

Widget& Toolbar::panel(Area area) const { return ui().find("onPanel").find(kPanels[static_cast<int>(area)]); }

// Where buttons of this area stand at present. Special ones never leave the panel.
Widget& Toolbar::holder(Area area) const {
  return topBar_ && area != Area::Specials ? needed(topBar_.get()) : panel(area);
}

// Window and store buttons share the top bar with its own, so there the field tells them apart. In
// the panel each area has its own widget and its children are taken as they are. The list is a
// copy, and callers may move or destroy the buttons while they walk it.
std::vector<Widget*> Toolbar::buttons(Area area) const {
  const Widget& holder = this->holder(area);
  std::vector<Widget*> found;
  for (const Ref<Widget>& child : holder.children())
    if (&holder != topBar_.get() || child->field(kHome).text() == kHomes[static_cast<int>(area)])
      found.push_back(child.get());
  return found;
}

Widget* Toolbar::find(Area area, std::string_view id) const {
  const std::vector<Widget*> all = buttons(area);
  const auto found = std::ranges::find(all, id, &Widget::id);
  return found == all.end() ? nullptr : *found;
}

// Searches the window buttons alone; store and special buttons are not found by it.
Widget* Toolbar::getButton(std::string_view id) const { return find(Area::Options, id); }

void Toolbar::putInOrder(Area area, const std::vector<Widget*>& order) {
  holder(area).reorderChildren(order);
  // In the top bar the window buttons come first, and its own stay at its end.
  if (topBar_ && area == Area::Store) topBar_->reorderChildren(buttons(Area::Options));
}

void Toolbar::sortByIndex() { putInOrder(Area::Options, sortedByIndex(buttons(Area::Options))); }

// Size and place

void Toolbar::changeOptionsSize() {
  // The panel is "on" while it is unfolded, so storing that as "shrunk" turns it over: unfolded
  // now means shrunk next.
  settings().set(kShrunk, ui().isOn());
  showSize();
}

void Toolbar::showSize() {
  const bool isShrunk = settings().get(kShrunk, false);
  ui().setOn(!isShrunk);
  ui().find("onPanel").setVisible(!isShrunk);
  ui().find("offPanel").setVisible(isShrunk);
  reloadMainPanelSizes();
}

// Counts the buttons shown in each area and works out the height from them. It has to run after
// whatever changes their number or visibility, which is why add(), showSize() and the signals of
// each button lead here.
void Toolbar::reloadMainPanelSizes() {
  auto* screen = loaded<GameInterface>();
  // Deferred calls can arrive when the screen or the panel has already gone.
  if (!screen || !hasUi()) return;
  const auto shown = [this](Area area) {
    return static_cast<int>(std::ranges::count_if(buttons(area), &Widget::isShown));
  };
  int height = static_cast<int>(ui().field("panelHeight").whole());
  // A folded panel keeps its basic height, without rows for buttons.
  if (ui().isOn()) height += buttonsHeight(shown(Area::Options), shown(Area::Specials), shown(Area::Store));
  panel(Area::Store).setHeight(storeHeight(shown(Area::Store)));
  ui().setHeight(ui().isShown() ? height : 0);
  // The column is ordered in the toolbar's name, whichever module's button has led here.
  const CodeOwnerScope own(this);
  screen->rootPanel().find<MiniWindowContainer>("gameRightPanel").orderSoon();
}

void Toolbar::takePlaceInColumn() {
  if (Widget* column = ui().parent()) column->moveChild(&ui(), kPlaceInColumn);
}

// Moves the buttons between panel and top bar. Without a top menu they stay in the panel, which
// then remains visible in the full view too.
void Toolbar::toggleExtendedViewButtons(bool extended) {
  auto* menu = loaded<TopMenu>();
  // Collected before topBar_ changes, since buttons() looks where topBar_ says they are.
  const std::vector<Widget*> moved[] = {buttons(Area::Options), buttons(Area::Store)};
  topBar_ = extended && menu ? &menu->gameButtonsPanel() : nullptr;
  for (Area area : {Area::Options, Area::Store}) {
    for (Widget* button : moved[static_cast<int>(area)]) {
      // Set for the top bar and cleared for the way back; holder() already names the new place.
      button->setField(kHome, topBar_ ? Value(kHomes[static_cast<int>(area)]) : Value());
      holder(area).addChild(button);
    }
    // Moving keeps no promise about order, so the old one is set again.
    putInOrder(area, moved[static_cast<int>(area)]);
  }
  ui().setVisible(!topBar_);
  // After the other panels, which come back in this turn too.
  if (!topBar_) addEvent(this, [this] { takePlaceInColumn(); });
  // Last, so that the height is worked out from the new places and the new visibility.
  showSize();
}

}  // namespace qn
