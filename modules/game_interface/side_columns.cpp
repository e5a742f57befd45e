/*
 * Keeps four columns of mini windows in step with their options and finds a column for each
 * window. Options lead: the arrows and openNext set an option, and its follower records it, shows
 * or hides the column through setVisible and refreshes the controls. A change in a column's layout
 * queues placeHidden, which tries again to place windows that found no room. Two flags bend this
 * path: isRestoring_ keeps restored states from being recorded, and isOverMap_ stops placeHidden
 * and the showing by option while the columns lie over the map.
 */
#include "modules/game_interface/side_columns.h"

#include "engine/base/scoped_flag.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/saved_windows.h"
#include "modules/client_options/options.h"

namespace qn::game_interface {

namespace {

constexpr int kColumnWidth = 176, kWidthForBot = 190;
constexpr const char* kSelected = "selectedColumn";
constexpr const char* kOpenColumns = "sideColumns";  // beside the character's windows

struct Column {
  const char* id;
  const char* selector;
  bool InterfaceOptions::*option;  // none: always shown
};
// The order counts. The first entry is the fallback when the selected column is not shown, and the
// others are offered windows in this order after the selected one.
constexpr Column kColumns[] = {
    {"gameRightPanel", "gameSelectRightColumn", nullptr},
    {"gameRightExtraPanel", "gameSelectRightExtraColumn", &InterfaceOptions::showRightExtraPanel},
    {"gameLeftPanel", "gameSelectLeftColumn", &InterfaceOptions::showLeftPanel},
    {"gameLeftExtraPanel", "gameSelectLeftExtraColumn", &InterfaceOptions::showLeftExtraPanel},
};
/// In the order in which they open by themselves.
constexpr bool InterfaceOptions::*kOpeningColumns[] = {
    &InterfaceOptions::showLeftPanel, &InterfaceOptions::showRightExtraPanel, &InterfaceOptions::showLeftExtraPanel};

bool isWanted(const Column& column) { return !column.option || options().*column.option; }

/// The bot's window needs a wider column. The right one keeps its width, since it stands below the main column.
int widthFor(const MiniWindowContainer& column) {
  // With a child "botWindow", gameLeftPanel becomes 190 wide, while gameRightPanel stays at 176.
  const bool hasBot = column.id() != kColumns[0].id && column.childById("botWindow");
  return hasBot ? kWidthForBot : kColumnWidth;
}

}  // namespace

SideColumns::SideColumns(Object* owner, Widget& screen) : screen_(&screen), selectors_(make<RadioGroup>()) {
  const std::string selected = settings().get(kSelected, std::string(kColumns[0].id));
  for (const Column& described : kColumns) {
    auto& column = screen.find<MiniWindowContainer>(described.id);
    auto& selector = screen.find(described.selector);
    columns_.push_back(&column);
    selectors_->addWidget(selector);
    // Connected before anything is selected below, because this handler is what sets selected_.
    connect(owner, selector.checkChanged, [this, &column](bool checked) {
      if (!checked) return;
      selected_ = Weak<MiniWindowContainer>(&column);
      settings().set(kSelected, column.id());
    });
    if (selected == described.id) selectors_->selectWidget(&selector);
    connect(owner, column.layoutUpdated, [this, owner, &column] {
      placeBars();
      // A hidden column keeps the width 0 that show gave it.
      if (column.isShown()) column.setWidth(widthFor(column));
      addEvent(owner, [this] { placeHidden(); });  // later: a starting game's windows come one after the other
    });
  }
  // A saved id that matches no column leaves selected_ empty, so the main column is chosen.
  if (!selected_) selectors_->selectWidget(&screen.find(kColumns[0].selector));
  // A follower can reach setVisible, which walks all of columns_, so the followers come only after
  // the loop above has filled it.
  for (const Column& described : kColumns)
    if (described.option)
      followOption(owner, described.option, [this, &column = screen.find<MiniWindowContainer>(described.id)](bool on) {
        // Restoring turns off columns that have no entry. Were that recorded as false, openNext
        // would take them for closed by the player and leave them shut.
        if (!isRestoring_) SavedWindows::the().merge(kOpenColumns, {{column.id(), on}});
        // Over the map the option changes, but the column does not; standBesideMap applies the
        // options later.
        if (!isOverMap_) setVisible(column, on);
        updateControls();
      });

  const std::pair<const char*, void (*)()> arrows[] = {{"leftIncreaseSidePanels", addLeft},
                                                       {"leftDecreaseSidePanels", removeLeft},
                                                       {"rightIncreaseSidePanels", addRight},
                                                       {"rightDecreaseSidePanels", removeRight}};
  for (const auto& [id, action] : arrows) connect(owner, screen.find(id).clicked, action);
}

void SideColumns::restore() {
  SavedWindows& saved = SavedWindows::the();
  if (saved.entry(kOpenColumns).isEmpty()) {
    // Who has played before each character kept his own goes on with those that are open.
    const bool goesOn = saved.knowsCharacter();
    // The main column is stored although it has no option: the entry is then no longer empty, and
    // these defaults are not written over later choices.
    for (const Column& column : kColumns)
      if (!column.option || (goesOn && isWanted(column))) saved.merge(kOpenColumns, {{column.id, true}});
  }
  const Record open = saved.entry(kOpenColumns);
  // Stays set until the function returns, so it covers each setOption below.
  const ScopedFlag restoring(isRestoring_);
  for (const Column& column : kColumns)
    if (column.option) setOption(column.option, open.get(column.id).isTrue());
}

// Where windows go

MiniWindowContainer& SideColumns::selected() const {
  return selected_ && selected_->isShown() ? *selected_.get() : *columns_.front();
}

/// Those that a window is offered, from the first to the last.
std::vector<MiniWindowContainer*> SideColumns::shownColumns() const {
  // With the right, right extra and left columns shown and the left one selected, the result is
  // left, right, right extra.
  std::vector<MiniWindowContainer*> shown = columns_;
  std::erase_if(shown, [](const MiniWindowContainer* column) { return !column->isShown(); });
  // The result is never empty, so placeFor and columnFor may dereference what they pick from it.
  if (shown.empty()) return {columns_.front()};
  std::ranges::stable_partition(shown, [&](const MiniWindowContainer* column) { return column == &selected(); });
  return shown;
}

MiniWindowContainer& SideColumns::placeFor(const Widget& window, int minimumContentHeight) const {
  const auto shown = shownColumns();
  // A negative height means that the window does not fit in the column.
  const auto found = std::ranges::find_if(shown, [&](const MiniWindowContainer* column) {
    return column->heightFor(window, minimumContentHeight, 0) >= 0;
  });
  return found != shown.end() ? **found : *shown.front();
}

MiniWindowContainer& SideColumns::columnFor(const MiniWindow& window, bool mayOpenNext) {
  const auto shown = shownColumns();
  // All columns are tried for the full height before any is tried for the lowest. With 120 and 300
  // free, a window that wants 200 but can do with 100 goes to the second column, although the
  // first would have held it lowered.
  for (const int height : {window.wantedHeight(), window.lowestHeight()})
    for (MiniWindowContainer* column : shown)
      if (column->freeHeight() >= height) return *column;
  // The call starts over because the list above lacks the column just opened. Passing false lets
  // one window open no more than one column.
  if (mayOpenNext && !window.takesSpareRoom() && openNext()) return columnFor(window, false);
  // Among equals max_element takes the first, so a shown selected column wins a tie.
  return **std::ranges::max_element(shown, {}, [](const auto* column) { return column->freeHeight(true); });
}

/// One that the player has closed stays closed, and half of the screen stays free for the map.
bool SideColumns::openNext() {
  const Record kept = SavedWindows::the().entry(kOpenColumns);
  // Counts the column that is about to open as well. With two shown, the test below reckons with
  // three: 2 * 3 * 176 = 1056, so a screen narrower than 1056 opens no more.
  const int columns = static_cast<int>(std::ranges::count_if(columns_, &MiniWindowContainer::isShown)) + 1;
  if (isOverMap_ || 2 * columns * kColumnWidth > screen_->width()) return false;
  for (const auto option : kOpeningColumns) {
    const auto column = std::ranges::find(kColumns, option, &Column::option);
    // Only a stored false counts as closed by the player; a column without an entry may open.
    if (options().*option || kept.get(column->id) == Value(false)) continue;
    setOption(option, true);
    return true;
  }
  return false;
}

void SideColumns::placeHidden(bool hasOpened) {
  if (isOverMap_) return;
  // The children are copied first, since moving one changes the list that is being walked.
  for (const MiniWindowContainer* column : columns_)
    for (const Ref<Widget>& child : std::vector(column->children())) {
      auto* window = dynamic_cast<MiniWindow*>(child.get());
      if (!window && !column->isShown()) selected().addChild(child);
      if (!window || window->isShown() || !window->isWanted()) continue;
      MiniWindowContainer& found = columnFor(*window, false);
      // Room that lowering other windows would give counts only when a column has just opened or
      // the window's own is closed, and never for a window that takes spare room.
      const int free = found.freeHeight((hasOpened || !column->isShown()) && !window->takesSpareRoom());
      // An essential window moves even where room is short. Any other stays where it is until a
      // later call finds room.
      if (&found != column && (free >= window->lowestHeight() || window->isEssential()))
        window->setParent(&found, isRestoring_);
    }
}

// Which are shown

void SideColumns::show(MiniWindowContainer& column, bool on) {
  column.setOn(on);
  column.setVisible(on);
  column.setWidth(on ? widthFor(column) : 0);
}

void SideColumns::setVisible(MiniWindowContainer& column, bool on) {
  // Selecting the main column here also saves it as the choice, through the handler connected in
  // the constructor.
  if (!on && selected_.get() == &column) selectors_->selectWidget(&screen_->find(kColumns[0].selector));
  show(column, on);
  placeHidden(on && !isRestoring_);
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

// The outer column comes first and the extra one second; removeLeft takes them away in the
// opposite order.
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
    // Calls show and not setVisible, so that options, selection and the places of the windows stay
    // as they were.
    show(column, column.id() == "gameLeftPanel" || column.id() == "gameRightPanel");
    column.change(&ComputedStyle::imageColor, Color{0, 0, 0, 0});
  }
  placeBars();
}

void SideColumns::standBesideMap() {
  // Cleared first, because placeHidden returns at once while it is set and placeBars would still
  // anchor to the screen's edge.
  isOverMap_ = false;
  for (MiniWindowContainer* column : columns_) column->change(&ComputedStyle::imageColor, Color());
  for (const Column& described : kColumns) show(screen_->find<MiniWindowContainer>(described.id), isWanted(described));
  // Comes after all four columns have been shown or hidden, since windows are offered only the
  // shown ones.
  placeHidden();
  placeBars();
  updateControls();
}

/// Over the map, the bars at its sides begin at the edge, unless windows stand there.
void SideColumns::placeBars() {
  using enum AnchorEdge;
  const std::tuple<const char*, const char*, AnchorEdge, AnchorEdge> sides[] = {
      {"gameLeftExtraPanel", "gameLeftPanel", Left, Right}, {"gameRightExtraPanel", "gameRightPanel", Right, Left}};
  for (const auto& [extra, outer, outerEdge, innerEdge] : sides) {
    // With no window showing in gameLeftPanel over the map, the left side of gameLeftExtraPanel is
    // anchored to the left side of its parent; otherwise it is anchored to the right side of
    // gameLeftPanel.
    const bool isAtEdge = isOverMap_ && std::ranges::none_of(screen_->find(outer).children(), &Widget::isShown);
    screen_->find(extra).anchor(outerEdge, isAtEdge ? "parent" : outer, isAtEdge ? outerEdge : innerEdge);
  }
}

void SideColumns::setFocusable(bool on) {
  for (MiniWindowContainer* column : columns_) column->setFocusable(on);
}

}  // namespace qn::game_interface
