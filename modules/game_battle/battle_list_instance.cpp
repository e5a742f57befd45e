/*
 * Ties one battle list to its window and its stored settings. setUp connects the window's buttons
 * and shows the stored title, lock and filter panel. A choice of order or filter goes to the
 * settings, and then the list is rebuilt. For the filters checkCreatures reads the hide buttons
 * themselves, which loadHideButtonStates fills from the settings.
 */
#include "modules/game_battle/battle_list_instance.h"

#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/graphics/image.h"
#include "engine/toolkit/library/resize_border.h"

namespace qn::game_battle {
namespace {

constexpr int kLeastHeight = 80, kLeastHeightWithFilters = 140;
constexpr int kAfterOpeningMs = 100;

}  // namespace

BattleListInstance::BattleListInstance(int id, MiniWindow& window, BattleButtons& buttons)
    : id_(id), window_(&window), stored_(ListSettings::ofList(id)), list_(window.find("battlePanel"), buttons) {}

void BattleListInstance::setUp() {
  window_->find("miniwindowIcon")
      .change(&ComputedStyle::image, Image::load(isMain() ? "/images/game/battle/icon-battlelist-widget"
                                                          : "/images/game/battle/icon-battlelist-secondary-widget"));
  // hideButtons_ gets the order of kHideFilters, and checkCreatures relies on it when it uses the
  // index as the kind to hide.
  for (const HideFilter& filter : kHideFilters) {
    Widget& button = *hideButtons_.emplace_back(&window_->find(filter.id));
    connect(this, button.checkChanged, [&button](bool on) { button.find("stroke").setVisible(on); });
    connect(this, button.clicked, [this, &button] { onFilterButtonClick(button); });
  }

  const auto addTitleButton = [this](const char* id, const std::string& tooltip, auto action) {
    Widget& button = window_->find(id);
    button.show();
    button.setTooltip(tooltip);
    connect(this, button.clicked, action);
  };
  addTitleButton("contextMenuButton", tr("Sort"), [this] { showContextMenu(window_->find("contextMenuButton")); });
  addTitleButton("newWindowButton", tr("Create New Battle List"), [this] { newListWanted(); });
  addTitleButton("toggleFilterButton", tr("Show or hide the filters"), [this] { toggleFilterPanel(); });
  connect(this, window_->find("closeButton").clicked, [this] { dismissed(); });
  connect(this, window_->mousePressed, [this](Point at, MouseButton button) {
    if (button == MouseButton::Right) showWindowMenu(at);
    return button == MouseButton::Right;
  });
  connect(this, window_->opened, [this] { onOpen(); });
  connect(this, window_->heightChanged, [this] { keepLeastHeight(); });
  connect(this, window_->minimized, [this] { layOutFilterPanel(); });
  connect(this, window_->maximized, [this] { layOutFilterPanel(); });

  updateTitle();
  loadLockState();
  layOutFilterPanel();
}

void BattleListInstance::destroy() {
  if (isDestroyed()) return;
  Object::destroy();
  list_.clear();
  if (nameDialog_) nameDialog_->destroy();
  window_->destroy();
}

void BattleListInstance::onOpen() {
  // Only a list without a chosen order is given the first sort flag here.
  if (stored_.chosenSort()) return;
  stored_.setFilter(kSortFlags[0].name);
  scheduleEvent(
      this, [this] { checkCreatures(); }, kAfterOpeningMs);
}

// Order and filters

bool BattleListInstance::checkCreatures() {
  HiddenKinds hidden;
  for (std::size_t i = 0; i < hideButtons_.size(); ++i) hidden[i] = hideButtons_[i]->isChecked();
  return list_.rebuild(stored_.chosenSort().value_or(Sort()), hidden);
}

bool BattleListInstance::setFilter(const std::string& flag) {
  if (!stored_.setFilter(flag)) return false;
  checkCreatures();
  return true;
}

void BattleListInstance::onFilterButtonClick(Widget& button) {
  button.setChecked(!button.isChecked());
  // The whole record is read, changed in one entry and written back, so the other buttons keep
  // their stored states.
  Record states = stored_.choice("hideButtons");
  states.set(button.id(), button.isChecked());
  stored_.choose("hideButtons", std::move(states));
  checkCreatures();
}

void BattleListInstance::loadHideButtonStates() {
  const Record states = stored_.choice("hideButtons");
  // The list itself is not rebuilt here; the states take effect at the next checkCreatures.
  for (const Ref<Widget>& button : hideButtons_) button->setChecked(Config::asFlag(states.get(button->id())));
}

// The window

void BattleListInstance::setName(const std::string& name) {
  stored_.setName(name);
  updateTitle();
}

void BattleListInstance::setFilterPanelShown(bool on) {
  stored_.setHidingFilters(!on);
  layOutFilterPanel();
}

void BattleListInstance::layOutFilterPanel() {
  const bool isWanted = !stored_.isHidingFilters();
  window_->find("toggleFilterButton").setOn(isWanted);
  int height = 0;
  for (const char* id : {"filterPanel", "HorizontalSeparator"}) {
    Widget& part = window_->find(id);
    part.setVisible(isWanted && !window_->isMinimized());
    // The height counts even while the window is minimized and the parts are hidden. With a panel
    // of 40, a separator of 2 and a top bar of 20, the contents get a top margin of 62 and the
    // scroll bar one of 43; with the filters off these are 20 and 1.
    if (isWanted) height += part.height();
  }
  window_->find("contentsPanel").setMargin(&Borders::top, window_->find("miniwindowTopBar").height() + height);
  window_->find("miniwindowScrollBar").setMargin(&Borders::top, height + 1);
  // Showing the filters raises the minimum from 80 to 140, so a window 100 high then has to grow.
  window_->find<ResizeBorder>("bottomResizeBorder").setMinimum(isWanted ? kLeastHeightWithFilters : kLeastHeight);
  keepLeastHeight();
}

void BattleListInstance::keepLeastHeight() {
  // Setting the height can raise heightChanged, which leads back here; isGrowing_ makes that inner
  // call return. A minimized window is passed over, and its maximized signal brings it here again
  // through layOutFilterPanel.
  if (isGrowing_ || window_->isMinimized() || window_->wantedHeight() >= window_->minimumHeight()) return;
  isGrowing_ = true;  // once: something else may hold the window at its height
  window_->setHeight(window_->minimumHeight());
  isGrowing_ = false;
}

void BattleListInstance::loadLockState() {
  window_->saved("locked").isTrue() ? window_->lock(true) : window_->unlock(true);
}

void BattleListInstance::clearAllConfigurations() {
  // The settings go first, because the title and the filter panel are read from them. The hide
  // buttons hold their own state, so they are unchecked before checkCreatures reads them.
  stored_.clear();
  for (const Ref<Widget>& button : hideButtons_) button->setChecked(false);
  updateTitle();
  layOutFilterPanel();
  window_->unlock();
  checkCreatures();
}

}  // namespace qn::game_battle
