#include "modules/game_interface/side_columns.h"

#include "engine/base/log.h"
#include "engine/toolkit/library/mini_window.h"
#include "modules/client_options/options.h"

namespace qn::game_interface {

namespace {

constexpr int kColumnWidth = 176;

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

}  // namespace

SideColumns::SideColumns(Object* owner, Widget& screen) : screen_(&screen), selectors_(make<RadioGroup>()) {
  for (const Column& described : kColumns) {
    auto& column = screen.find<MiniWindowContainer>(described.id);
    auto& selector = screen.find(described.selector);
    columns_.push_back(&column);
    selectors_->addWidget(selector);
    connect(owner, selector.checkChanged, [this, &column](bool checked) {
      if (checked) selected_ = Weak<MiniWindowContainer>(&column);
    });
  }
  selectors_->selectWidget(&screen.find(kColumns[0].selector));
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
}

// Where windows go

MiniWindowContainer* SideColumns::placeFor(const Widget& window, int minimumContentHeight) const {
  MiniWindowContainer* place = otherPlaceFor(window, minimumContentHeight, nullptr);
  return place ? place : selected();
}

MiniWindowContainer* SideColumns::otherPlaceFor(const Widget& window, int minimumContentHeight,
                                                const MiniWindowContainer* left) const {
  const auto hasRoom = [&](const MiniWindowContainer* column) {
    return column != left && column->isShown() && column->fits(window, minimumContentHeight, 0) >= 0;
  };
  if (selected() && hasRoom(selected())) return selected();
  const auto found = std::ranges::find_if(columns_, hasRoom);
  if (found != columns_.end()) return *found;
  return selected() != left ? selected() : nullptr;
}

void SideColumns::moveWindowsOut(MiniWindowContainer& column) {
  for (const Ref<Widget>& child : std::vector(column.children())) {
    auto* window = dynamic_cast<MiniWindow*>(child.get());
    MiniWindowContainer* place = otherPlaceFor(*child, window ? window->minimumHeight() : child->height(), &column);
    if (!place) {
      warning("Warning: No suitable panel found for widget, unable to move");
      continue;
    }
    if (window) window->close();
    place->addChild(child);
  }
}

// Which are shown

void SideColumns::show(MiniWindowContainer& column, bool on) {
  column.setOn(on);
  column.setVisible(on);
  column.setWidth(on ? kColumnWidth : 0);
}

void SideColumns::setVisible(MiniWindowContainer& column, bool on) {
  if (!on) moveWindowsOut(column);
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
  for (MiniWindowContainer* column : columns_) {
    show(*column, column->id() == "gameLeftPanel" || column->id() == "gameRightPanel");
    column->change(&ComputedStyle::imageColor, Color{0, 0, 0, 0});
  }
}

void SideColumns::standBesideMap() {
  isOverMap_ = false;
  for (const Column& described : kColumns) {
    auto& column = screen_->find<MiniWindowContainer>(described.id);
    column.change(&ComputedStyle::imageColor, Color());
    show(column, isWanted(described));
  }
  updateControls();
}

void SideColumns::setFocusable(bool on) {
  for (MiniWindowContainer* column : columns_) column->setFocusable(on);
}

}  // namespace qn::game_interface
