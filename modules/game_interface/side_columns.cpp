#include "modules/game_interface/side_columns.h"

#include "engine/base/clock.h"
#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/mini_window.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {

namespace {

constexpr int kColumnWidth = 176, kWidthForBot = 190;
constexpr int kAwaitedMs = 1000;
constexpr const char *kWasLeftOffered = "leftColumnOffered", *kSelected = "selectedColumn";

struct Column {
  const char* id;
  const char* selector;
  bool InterfaceOptions::*option;  // none: always shown
};
constexpr Column kColumns[] = {
    {"gameRightPanel", "gameSelectRightColumn", nullptr},
    {"gameRightExtraPanel", "gameSelectRightExtraColumn", &InterfaceOptions::showRightExtraPanel},
    {"gameLeftPanel", "gameSelectLeftColumn", &InterfaceOptions::showLeftPanel},
    {"gameLeftExtraPanel", "gameSelectLeftExtraColumn", &InterfaceOptions::showLeftExtraPanel},
};

bool isWanted(const Column& column) { return !column.option || options().*column.option; }

int widthFor(const MiniWindowContainer& column) {
  const bool hasBot = column.id() != kColumns[0].id && column.childById("botWindow");
  return hasBot ? kWidthForBot : kColumnWidth;
}

bool hasRoom(const MiniWindowContainer& column, const MiniWindow& window, bool othersLowered) {
  return column.freeHeight(othersLowered) >= window.lowestHeight();
}

/// Also when what is folded there, or the window itself, is unfolded again.
bool hasLastingRoom(const MiniWindowContainer& column, const MiniWindow& window) {
  int folded = window.foldedHeight();
  for (const Ref<Widget>& child : column.children())
    if (const auto* other = dynamic_cast<const MiniWindow*>(child.get())) folded += other->foldedHeight();
  return column.freeHeight(!window.isUnasked()) >= window.lowestHeight() + folded;
}

/// Its column has no room for it, or just enough for its title.
bool isCrowdedOut(const MiniWindow& window) {
  return window.isWanted() && (!window.isShown() || window.height() < window.lowestHeight() / 2);
}

}  // namespace

SideColumns::SideColumns(Object* owner, Widget& screen)
    : owner_(owner), screen_(&screen), selectors_(make<RadioGroup>()) {
  const std::string selected = settings().get(kSelected, std::string(kColumns[0].id));
  for (const Column& described : kColumns) {
    auto& column = screen.find<MiniWindowContainer>(described.id);
    auto& selector = screen.find(described.selector);
    columns_.push_back(&column);
    selectors_->addWidget(selector);
    connect(owner, selector.checkChanged, [this, &column](bool checked) {
      if (!checked) return;
      selected_ = Weak<MiniWindowContainer>(&column);
      settings().set(kSelected, column.id());
    });
    if (selected == described.id) selectors_->selectWidget(&selector);
    connect(owner, column.layoutUpdated, [this] {
      placeBars();
      settleSoon();
    });
  }
  if (!selected_) selectors_->selectWidget(&screen.find(kColumns[0].selector));
  for (const Column& described : kColumns)
    if (described.option)
      followOption(owner, described.option, [this, &column = screen.find<MiniWindowContainer>(described.id)](bool on) {
        if (!isOverMap_) setVisible(column, on);
        updateControls();
      });

  const std::pair<const char*, void (*)()> arrows[] = {{"leftIncreaseSidePanels", addLeft},
                                                       {"leftDecreaseSidePanels", removeLeft},
                                                       {"rightIncreaseSidePanels", addRight},
                                                       {"rightDecreaseSidePanels", removeRight}};
  for (const auto& [id, action] : arrows) connect(owner, screen.find(id).clicked, action);

  connect(owner, containerAsked(), [this] { isContainerAsked_ = true; });
  // He may have to walk there first.
  connectEvery(owner, &Container::opened, [this](Container& container, Container*) {
    if (std::exchange(isContainerAsked_, false)) awaitedUntil_ = clockMillis() + kAwaitedMs;
    openedContainer_ = &container;
  });
}

// Where windows go

MiniWindowContainer& SideColumns::selected() const {
  return selected_ && selected_->isShown() ? *selected_.get() : *columns_.front();
}

/// Those that a window is offered, from the first to the last.
std::vector<MiniWindowContainer*> SideColumns::shownColumns() const {
  std::vector<MiniWindowContainer*> shown = columns_;
  std::erase_if(shown, [](const MiniWindowContainer* column) { return !column->isShown(); });
  if (shown.empty()) return {columns_.front()};
  std::ranges::stable_partition(shown, [&](const MiniWindowContainer* column) { return column == &selected(); });
  return shown;
}

MiniWindowContainer& SideColumns::placeFor(const Widget& window, int minimumContentHeight) const {
  const auto shown = shownColumns();
  const auto found = std::ranges::find_if(
      shown, [&](const MiniWindowContainer* column) { return column->fits(window, minimumContentHeight, 0) >= 0; });
  return found != shown.end() ? **found : *shown.front();
}

MiniWindowContainer& SideColumns::columnFor(const MiniWindow& window, bool isAsked) {
  const bool lowersOthers = !window.isUnasked();
  MiniWindowContainer* own = window.column() && window.column()->isShown() ? window.column() : nullptr;
  const bool isChosen = !isAsked || !(window.id().empty() || window.isNew());  // it stands where the player has left it
  if (own && isChosen && hasRoom(*own, window, lowersOthers)) return *own;
  MiniWindowContainer* found = isAsked ? columnWithRoom(window.wantedHeight()) : nullptr;
  if (!found) found = columnWithRoom(window.lowestHeight());
  if (!found && isAsked && offerLeftColumn()) found = columnWithRoom(window.lowestHeight());
  if (found) return *found;
  const auto shown = shownColumns();
  MiniWindowContainer* most =
      *std::ranges::max_element(shown, {}, [](const auto* column) { return column->freeHeight(true); });
  if (lowersOthers && hasRoom(*most, window, true)) return *most;
  return own ? *own : selected();
}

bool SideColumns::isAwaited(const MiniWindow& window) const {
  return clockMillis() < awaitedUntil_ && openedContainer_ && openedContainer_->field("window").object() == &window;
}

MiniWindowContainer* SideColumns::columnWithRoom(int height) const {
  for (MiniWindowContainer* column : shownColumns())
    if (column->freeHeight() >= height) return column;
  return nullptr;
}

/// Only once: if the player closes it again, it stays closed. In another client he may have it open.
bool SideColumns::offerLeftColumn() {
  if (screen_->find("gameLeftPanel").isShown()) return false;
  const bool isOpenElsewhere = settings().get(optionName(&Options::showLeftPanel), false);
  if (settings().get(kWasLeftOffered, false) && !isOpenElsewhere) return false;
  settings().set(kWasLeftOffered, true);
  setOption(&Options::showLeftPanel, true);
  return true;
}

void SideColumns::moveWindowsOut(MiniWindowContainer& column) {
  column.moveWindowsOut();
  for (const Ref<Widget>& child : std::vector(column.children()))
    if (!dynamic_cast<WindowPlace*>(child.get())) selected().addChild(child);
}

void SideColumns::settleSoon() {
  const CodeOwnerScope nobody(nullptr);  // a script whose window has changed the column may end before
  if (settling_) settling_->cancel();
  settling_ = addEvent(owner_, [this] { settle(); });
}

/// What has no room in its own column stands in another one that has, until its own has room again.
void SideColumns::settle() {
  if (!screen_->isVisible()) return;
  for (MiniWindowContainer* column : shownColumns()) column->setWidth(widthFor(*column));
  if (dynamic_cast<MiniWindow*>(InputRouter::the().draggedWidget())) return;
  for (MiniWindowContainer* column : shownColumns())
    for (const Ref<Widget>& child : std::vector(column->children())) {
      auto* window = dynamic_cast<MiniWindow*>(child.get());
      if (!window) continue;
      const MiniWindowContainer* home = window->home();
      if (home && home->isShown() && (!window->isWanted() || hasLastingRoom(*home, *window))) {
        window->moveHome();
      } else if (isCrowdedOut(*window)) {
        MiniWindowContainer& host = columnFor(*window, false);
        if (&host != column) window->moveAsGuest(host);
      }
    }
}

// Which are shown

void SideColumns::show(MiniWindowContainer& column, bool on) {
  column.setOn(on);
  column.setVisible(on);
  column.setWidth(on ? widthFor(column) : 0);
  if (!on) moveWindowsOut(column);
  settleSoon();
}

void SideColumns::setVisible(MiniWindowContainer& column, bool on) {
  if (!on && selected_.get() == &column) selectors_->selectWidget(&screen_->find(kColumns[0].selector));
  show(column, on);
  updateControls();
}

void SideColumns::updateControls() {
  const Options& o = options();
  screen_->find("leftIncreaseSidePanels").setEnabled(!o.showLeftExtraPanel);
  screen_->find("leftDecreaseSidePanels").setEnabled(!isOnPhone() && (o.showLeftPanel || o.showLeftExtraPanel));
  screen_->find("rightIncreaseSidePanels").setEnabled(!o.showRightExtraPanel);
  screen_->find("rightDecreaseSidePanels").setEnabled(o.showRightExtraPanel);

  // Where there is but one column, nothing is to be chosen.
  const auto shown = std::ranges::count_if(columns_, &MiniWindowContainer::isShown);
  for (const Column& column : kColumns) screen_->find(column.selector).setVisible(shown > 1);
}

void SideColumns::addLeft() {
  setOption(options().showLeftPanel ? &Options::showLeftExtraPanel : &Options::showLeftPanel, true);
}
void SideColumns::removeLeft() {
  if (options().showLeftExtraPanel)
    setOption(&Options::showLeftExtraPanel, false);
  else if (!isOnPhone())
    setOption(&Options::showLeftPanel, false);
}
void SideColumns::addRight() { setOption(&Options::showRightExtraPanel, true); }
void SideColumns::removeRight() { setOption(&Options::showRightExtraPanel, false); }

void SideColumns::layOverMap() {
  isOverMap_ = true;
  for (const char* id : {"gameRightPanel", "gameLeftPanel", "gameRightExtraPanel", "gameLeftExtraPanel"}) {
    auto& column = screen_->find<MiniWindowContainer>(id);
    show(column, column.id() == "gameLeftPanel" || column.id() == "gameRightPanel");
    column.change(&ComputedStyle::imageColor, Color{0, 0, 0, 0});
  }
  placeBars();
}

void SideColumns::standBesideMap() {
  isOverMap_ = false;
  for (MiniWindowContainer* column : columns_) column->change(&ComputedStyle::imageColor, Color());
  const auto showThose = [this](bool on) {
    for (const Column& described : kColumns)
      if (isWanted(described) == on) show(screen_->find<MiniWindowContainer>(described.id), on);
  };
  showThose(true);
  settle();
  showThose(false);
  placeBars();
  updateControls();
}

/// Over the map, the bars at its sides begin at the edge, unless windows stand there.
void SideColumns::placeBars() {
  using enum AnchorEdge;
  const std::tuple<const char*, const char*, AnchorEdge, AnchorEdge> sides[] = {
      {"gameLeftExtraPanel", "gameLeftPanel", Left, Right}, {"gameRightExtraPanel", "gameRightPanel", Right, Left}};
  for (const auto& [extra, outer, outerEdge, innerEdge] : sides) {
    const bool isAtEdge = isOverMap_ && std::ranges::none_of(screen_->find(outer).children(), &Widget::isShown);
    screen_->find(extra).anchor(outerEdge, isAtEdge ? "parent" : outer, isAtEdge ? outerEdge : innerEdge);
  }
}

void SideColumns::setFocusable(bool on) {
  for (MiniWindowContainer* column : columns_) column->setFocusable(on);
}

}  // namespace qn::game_interface
