/*
 * Runs one window whose pages belong to tab objects, which are made when a game starts and
 * destroyed when it ends. The buttons, show, openTab and toggleBack all lead to selectWindow,
 * which leaves the old tab, records the new key, loads the layout and hands the page to its tab.
 * shownTab_ and tabStack_ hold the present key and the way back, and showNavigation brings buttons
 * and footer in line with them. Scripts reach the tabs through part, which looks a name up among
 * them.
 */
#include "modules/game_cyclopedia/cyclopedia.h"

#include "engine/base/text.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_cyclopedia/tab/character/achievement_table.h"
#include "modules/game_cyclopedia/tab/items/items_tab.h"
#include "modules/game_cyclopedia/tabs.h"
#include "modules/game_cyclopedia/trackers/trackers.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/item_worth.h"

namespace qn {

using namespace game_cyclopedia;

namespace {

constexpr int kFirstWithEchoes = 1410;

constexpr std::pair<const char*, Extra> kExtras[] = {{"GoldBase", kGold},
                                                     {"CharmsBase", kCharmPoints},
                                                     {"CharmsBase1410", kEchoes},
                                                     {"BestiaryTrackerButton", kTrackerButton}};

std::map<int, Record> achievementsById() {
  std::map<int, Record> rows;
  for (const Achievement& one : achievements()) {
    rows[one.id] = {{"name", one.name}, {"grade", one.grade}, {"points", one.points}, {"description", one.description}};
    // Set for secret ones alone; the other records have no such field.
    if (one.secret) rows[one.id].set("secret", true);
  }
  return rows;
}

std::map<int, Record> elementsByNumber() {
  std::map<int, Record> rows;
  for (const ElementLook& look : elementLooks())
    rows[static_cast<int>(look.element)] = {{"id", look.name}, {"path", look.picture}};
  return rows;
}

/// An operation of a tab, as a script calls it on the module.
class TabOperation final : public Callable {
 public:
  TabOperation(Tab& tab, Name name) : tab_(&tab), name_(name) {}
  Value call(Arguments arguments) override { return tab_->call(name_, arguments); }

 private:
  Weak<Tab> tab_;
  Name name_;
};

}  // namespace

MODULE(game_cyclopedia, Cyclopedia, 1060)

Class& Cyclopedia::type() {
  static Class c = Class::of<Cyclopedia>("Cyclopedia", Controller::type())
                       .property("ACHIEVEMENTS", [](Cyclopedia&) { return achievementsById(); })
                       .property("clientCombat", [](Cyclopedia&) { return elementsByNumber(); })
                       .operation("show", &Cyclopedia::show)
                       .operation("hide", &Cyclopedia::hide)
                       .operation("toggle", &Cyclopedia::toggle)
                       .operation("isVisible", &Cyclopedia::isVisible)
                       .operation("openTab", &Cyclopedia::openTab)
                       .operation("openItem", &Cyclopedia::openItem)
                       .operation("SelectWindow", &Cyclopedia::selectWindow)
                       .operation("toggleBack", &Cyclopedia::toggleBack)
                       .operation("resetCyclopediaTabs", &Cyclopedia::resetTabs)
                       .operation("onResourcesBalanceChange", &Cyclopedia::showBalances)
                       .operation("formatGold", [](Cyclopedia&, std::optional<double> gold) {
                         return withCommas(numberText(gold.value_or(0)));
                       });
  return c;
}

// The order decides who answers: the module's own names, then the tabs in their order, then the
// properties of the trackers. In each tab the class name goes before its operations. An unknown
// name gives an empty value.
Value Cyclopedia::part(Name name) const {
  if (name == "Cyclopedia" || name == "controllerCyclopedia") return Ref<Object>(const_cast<Cyclopedia*>(this));
  if (name == ItemValues::type().name()) return Ref<Object>(items_.get());
  // A member of the module itself is left alone here, so that a tab's operation of the same name
  // cannot take its place.
  if (type().find(name)) return {};
  for (const Entry& entry : tabs_) {
    if (entry.tab->classOf().name() == name) return Ref<Object>(entry.tab.get());
    if (const Member* member = entry.tab->classOf().find(name); member && member->isOperation())
      return Ref<Callable>(new TabOperation(*entry.tab, name));
  }
  // What the trackers hold stands in the module itself, as they have no tab of their own.
  auto* trackers = tab<Trackers>();
  const Member* held = trackers ? Trackers::type().find(name) : nullptr;
  return held && held->isProperty() ? held->read(*trackers) : Value();
}

Tab* Cyclopedia::tabOfType(const Class& type) const {
  // A tab of a derived class counts too, and the first match wins. Outside a game the list is
  // empty, so the answer is null.
  for (const Entry& entry : tabs_)
    if (entry.tab->classOf().isA(type)) return entry.tab.get();
  return nullptr;
}

void Cyclopedia::onGameStart() {
  if (auto* toolbar = loaded<Toolbar>())
    for (const BarButton& button : std::initializer_list<BarButton>{
             {"CyclopediaButton", tr("Cyclopedia"), "/images/options/cooldowns", [this] { toggle("items"); }, 7},
             {"bossSlot", tr("Open Boss Slots dialog"), "/images/options/ButtonBossSlot",
              [this] { toggle("bossSlot"); }, 20},
             {"bosstiary", tr("Open Bosstiary dialog"), "/images/options/ButtonBosstiary",
              [this] { toggle("bosstiary"); }, 17}})
      toolbarButtons_.emplace_back(&toolbar->addToggleButton(phase(), button));
  if (auto* screen = loaded<GameInterface>())
    screen->thingMenu().supply(phase(), MenuEntry::Cyclopedia,
                               {.chosen = [this](const MenuThings& things) { openItem(things.look->id()); }});
  connect(phase(), Session::heard<event::ResourcesBalanceChange>(), [this] { showBalances(); });

  for (const TabKind& kind : tabKinds())
    if (kind.make) tabs_.push_back({&kind, kind.make()});
  tabs_.push_back({&trackersKind(), trackersKind().make()});
  // Every tab must know the module before the first one starts, because a tab may look for the
  // others in its onGameStart. Joining the two loops would break that.
  for (const Entry& entry : tabs_) entry.tab->cyclopedia_ = this;
  for (const Entry& entry : tabs_) entry.tab->onGameStart();
}

void Cyclopedia::onGameEnd() {
  // Comes first, since leaving the shown tab needs the list of tabs, which is emptied below.
  hide();
  for (const Entry& entry : tabs_) entry.tab->onGameEnd();
  // The list is empty before the first tab is destroyed, so nobody can find a tab that is about to
  // go.
  for (const Entry& entry : std::exchange(tabs_, {})) entry.tab->destroy();
  toolbarButtons_.clear();
}

// The window

void Cyclopedia::buildWindow() {
  LayoutLoader::the().importStyle("cyclopedia_widgets");
  Widget& window = loadUi("game_cyclopedia");
  for (const TabKind& kind : tabKinds())
    connect(&window, window.find(kind.key).clicked, [this, &kind] { openTab(kind.key); });
  if (session().clientVersion() >= kFirstWithEchoes)
    window.find("CharmsBase")
        .find("Icon")
        .change(&ComputedStyle::image, Image::load("/game_cyclopedia/images/monster-icon-bonuspoints"));
}

void Cyclopedia::show(const std::string& tab) {
  if (tabs_.empty()) return;
  const CodeOwnerScope own(this);
  // The window is built once and afterwards only hidden and shown again.
  if (!hasUi()) buildWindow();
  // Must come before selectWindow, which does nothing while the window is hidden.
  showOnTop(ui());
  selectWindow(tab, false);
}

void Cyclopedia::hide() {
  if (hasUi()) ui().hide();
  // Runs without a window too. It forgets the way back, so the next opening starts with an empty
  // stack, and it switches the toolbar buttons off.
  resetTabs();
}

bool Cyclopedia::openTab(const std::string& tab) {
  // A tab that is already shown is not loaded again, so what its page holds is kept.
  if (!isVisible() || shownTab_ != tab) show(tab);
  return isVisible();
}

void Cyclopedia::openItem(const Value& item) {
  const ThingType* type = itemTypeOf(item);
  // Text that names no known item type is still searched for as it stands, with 0 as the id.
  // Anything else without a name opens nothing.
  const std::string name = type ? type->cyclopediaName() : item.isText() ? item.text() : "";
  if (name.empty()) return;
  const CodeOwnerScope own(this);
  show("items");
  if (auto* items = tab<ItemsTab>()) items->showHits(name, type ? type->record().id : 0);
}

bool Cyclopedia::takesDetailOf(std::uint16_t itemId) {
  auto* items = tab<ItemsTab>();
  return items && items->takesAnswer(itemId);
}

void Cyclopedia::selectWindow(const std::string& key, bool isBackButtonPress) {
  if (!isVisible()) return;
  const CodeOwnerScope own(this);
  // Going back must not push, or two tabs would swap forever. From items to charms the stack holds
  // items; going back takes it off and leaves the stack empty.
  if (!shownTab_.empty() && !isBackButtonPress) tabStack_.push_back(shownTab_);
  // Has to run before the new key is set, because it takes shownTab_ to learn which tab to leave
  // and empties it.
  leaveTab();
  // An unknown key leaves shownTab_ empty: the window stays open without a page and no tab button
  // is lit.
  if (std::ranges::count(tabKinds(), key, &TabKind::key)) shownTab_ = key;
  showNavigation();
  const auto entry = std::ranges::find(tabs_, shownTab_, [](const Entry& e) { return e.kind->key; });
  if (entry == tabs_.end()) return;
  // This reference keeps the tab alive should tabs_ be emptied while the layout loads or onShow
  // runs.
  const Ref<Tab> tab = entry->tab;
  const Ref<Widget> page = loadLayout(entry->kind->layout, &ui().find("contentContainer"));
  page->fill();
  page->focus();
  // Set before onShow, so that the tab can already use its page there. leaveTab destroys the page
  // through the same field.
  tab->page_ = page;
  tab->onShow(*page);
}

void Cyclopedia::toggleBack() {
  if (tabStack_.empty()) return;
  // A copy, as the text in the stack ends with pop_back.
  const std::string key = tabStack_.back();
  tabStack_.pop_back();
  selectWindow(key, true);
}

void Cyclopedia::resetTabs() {
  tabStack_.clear();
  leaveTab();
  showNavigation();
}

void Cyclopedia::leaveTab() {
  // Emptied before onHide runs, so that a call that comes back here from there finds no tab to
  // leave a second time.
  const std::string left = std::exchange(shownTab_, {});
  // Goes over a copy, because onHide may lead to a change of tabs_, which would break the loop.
  for (const Entry& entry : std::vector(tabs_)) {
    if (entry.kind->key != left) continue;
    entry.tab->onHide();
    if (entry.tab->page_) entry.tab->page_->destroy();  // wherever a script has put it
  }
  if (Widget* content = hasUi() ? ui().descendantById("contentContainer") : nullptr) content->destroyChildren();
}

void Cyclopedia::showNavigation() {
  const auto found = std::ranges::find(tabKinds(), shownTab_, &TabKind::key);
  const TabKind* shown = found == tabKinds().end() ? nullptr : &*found;
  // Done before the check for the window, so that the buttons also go off when it closes. A button
  // may have ended before this module lets go of it, hence the test.
  for (const Weak<Widget>& button : toolbarButtons_)
    if (button) button->setOn(shown && button->id() == shown->toolbarButton);
  if (!isVisible()) return;

  for (const TabKind& kind : tabKinds()) {
    Widget& button = ui().find("buttonSelection").find(kind.key);
    button.setOn(&kind == shown);
    // The button of the shown tab is disabled, so a click on it cannot load the page afresh.
    button.setEnabled(&kind != shown);
  }
  ui().find("BackButton").setEnabled(!tabStack_.empty());
  int extras = shown ? shown->extras : 0;
  // Clears the one bit and leaves the tab's other extras as they are.
  if (session().clientVersion() < kFirstWithEchoes) extras &= ~kEchoes;
  for (const auto& [id, extra] : kExtras) ui().find("footer").find(id).setVisible(extras & extra);
  showBalances();
}

void Cyclopedia::showBalances() {
  const LocalPlayer* player = session().localPlayer();
  if (!player || !isVisible()) return;
  const auto outOf = [player](ResourceType balance, ResourceType maximum) {
    // A balance that is not known counts as 0. With 150 of 900 the text is "150/900".
    return fmt::format("{}/{}", groupThousands(player->resourceBalance(balance).value_or(0)),
                       groupThousands(player->resourceBalance(maximum).value_or(0)));
  };
  const auto set = [this](const char* id, std::string text) {
    ui().find("footer").find(id).find("Value").setText(std::move(text));
  };
  set("GoldBase", groupThousands(player->totalMoney()));
  set("CharmsBase", outOf(ResourceType::CharmPoints, ResourceType::CharmPointsMaximum));
  set("CharmsBase1410", outOf(ResourceType::MinorCharmEchoes, ResourceType::MinorCharmEchoesMaximum));
}

}  // namespace qn
