#include "engine/toolkit/library/mini_window.h"

#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/column_room.h"
#include "engine/toolkit/library/mini_window_container.h"
#include "engine/toolkit/library/resize_border.h"
#include "engine/toolkit/library/saved_windows.h"
#include "engine/toolkit/library/title_label.h"
#include "engine/toolkit/library/tooltips.h"

// State and height. How it is dragged, and how it finds its place again, stand in files of their own.

namespace qn {

namespace {

constexpr int kClickSound = 2785;
constexpr int kAfterTitle = 3;
constexpr Color kLockedBorder{211, 60, 60, 255};

int lastChange = 1;  // counts what players open and resize, in all games

}  // namespace

Class& MiniWindow::type() {
  static Class c = Class::of<MiniWindow>("UIMiniWindow", WindowWidget::type())
                       .property("save", &MiniWindow::isSaved, &MiniWindow::setSaved)
                       .property("minimizedHeight", &MiniWindow::minimizedHeight, &MiniWindow::setMinimizedHeight)
                       .property("moveOnlyToMain", &MiniWindow::movesOnlyToMain, &MiniWindow::setMovesOnlyToMain)
                       .property("essential", &MiniWindow::isEssential, &MiniWindow::setEssential)
                       .operation("setup", &MiniWindow::setup)
                       .operation("setupOnStart", &MiniWindow::setupOnStart)
                       .operation("open", &MiniWindow::open)
                       .operation("close", &MiniWindow::close)
                       .operation("minimize", &MiniWindow::minimize)
                       .operation("maximize", &MiniWindow::maximize)
                       .operation("lock", &MiniWindow::lock)
                       .operation("unlock", &MiniWindow::unlock)
                       .operation("setParent", static_cast<void (MiniWindow::*)(Widget*, bool)>(&MiniWindow::setParent))
                       .operation("setHeight", &MiniWindow::setHeight)
                       .operation("setContentHeight", &MiniWindow::setContentHeight)
                       .operation("setContentMinimumHeight", &MiniWindow::setContentMinimumHeight)
                       .operation("setContentMaximumHeight", &MiniWindow::setContentMaximumHeight)
                       .operation("getMinimumHeight", &MiniWindow::minimumHeight)
                       .operation("getMaximumHeight", &MiniWindow::maximumHeight)
                       .operation("modifyMaximumHeight", &MiniWindow::modifyMaximumHeight)
                       .operation("isResizeable", &MiniWindow::isResizeable)
                       .operation("disableResize", &MiniWindow::disableResize)
                       .operation("enableResize", &MiniWindow::enableResize)
                       .operation("fitOnParent", &MiniWindow::fitInColumn)
                       .operation("saveParent", &MiniWindow::savePlace)
                       .operation("saveParentPosition", &MiniWindow::savePosition)
                       .operation("saveParentIndex", &MiniWindow::saveIndex)
                       .operation("getSettings", &MiniWindow::saved)
                       .operation("setSettings", &MiniWindow::save)
                       .operation("eraseSettings",
                                  [](MiniWindow& window, const Record& named) {
                                    std::vector<std::string> keys;
                                    for (const auto& [key, value] : named) keys.push_back(key);
                                    window.eraseSaved(keys);
                                  })
                       .signal(&MiniWindow::opened)
                       .signal(&MiniWindow::closed)
                       .signal(&MiniWindow::minimized)
                       .signal(&MiniWindow::maximized)
                       .signal(&MiniWindow::lockChanged)
                       .signal(&MiniWindow::heightChanged);
  return c;
}

MiniWindow::MiniWindow() { setClickSound(kClickSound); }

void MiniWindow::setup() {
  auto toggle = [this] {
    isMinimized() ? maximize() : minimize();
    return true;
  };
  auto wire = [this](const char* id, auto signal, auto action) {
    Widget* part = childById(id);
    if (!part) return;
    (part->*signal).clear();
    connect(this, part->*signal, action);
  };
  wire("closeButton", &Widget::clicked, [this] { close(); });
  if (Widget* close = childById("closeButton")) close->setHearsEveryPress(true);
  wire("minimizeButton", &Widget::clicked, toggle);
  wire("miniwindowTopBar", &Widget::doubleClicked, toggle);
  wire("lockButton", &Widget::clicked, [this] { isDraggable() ? lock() : unlock(); });
  wire("miniwindowTopBar", &Widget::hoverChanged, [this](Widget&, bool hovered) {
    const auto* title = dynamic_cast<TitleLabel*>(childById("miniwindowTitle"));
    if (!title || !title->isCut()) return;
    hovered ? Tooltips::the().display(title->text()) : Tooltips::the().hide();
  });
}

void MiniWindow::open(bool dontSave) {
  if (!dontSave) {
    becomeOwn();
    findColumn(true);
    save({{"closed", false}});
  }
  isUnasked_ = false;
  comeBack();
  show();
  if (!column()) raise();
  opened(*this);
}

void MiniWindow::openWhenThereIsRoom() {
  if (isWanted()) return;
  isUnasked_ = true;
  findColumn(false);
  if (!column()) return open(true);
  isWaiting_ = true;
  fitInColumn();
}

void MiniWindow::close(bool dontSave) {
  isUnasked_ = false;
  if (!isWanted()) return;
  isWaiting_ = false;
  hide();
  if (!dontSave) {
    closedAt_ = ++lastChange;
    save({{"closed", true}, {"closedAt", closedAt_}});
  }
  closed(*this);
}

/// Where its column has room for it, it is as high as it was when the player closed it. What he has opened there since
/// then is not made lower for that.
void MiniWindow::comeBack() {
  const auto isLater = [this](const Ref<Widget>& child) {
    const auto* other = dynamic_cast<const MiniWindow*>(child.get());
    return other && other != this && other->isWanted() && other->opened_ > closedAt_;
  };
  if (closedAt_ == 0 || !hasRoom() || std::ranges::any_of(column()->children(), isLater)) becomeLatest();
}

void MiniWindow::becomeLatest() {
  if (isStarting_) return;
  opened_ = ++lastChange;
  resized_ = 0;
  if (!isNew()) save({{"opened", opened_}, {"resized", resized_}});
}

/// The next game shares the room as this one did.
void MiniWindow::restoreOrder(const Record& saved) {
  opened_ = SavedWindows::number(saved.get("opened"));
  resized_ = SavedWindows::number(saved.get("resized"));
  closedAt_ = SavedWindows::number(saved.get("closedAt"));
  lastChange = std::max({lastChange, opened_, resized_, closedAt_});
}

/// The player has done something to it: from now on it is kept as he leaves it.
void MiniWindow::becomeOwn() {
  if (!std::exchange(isUnasked_, false)) return;
  savePlace();
  save({{"closed", false}});
}

void MiniWindow::minimize(bool dontSave) {
  if (!isMinimized()) maximizedHeight_ = wantedHeight();
  setOn(true);
  showContent(false);
  changeHeight(minimizedHeight_);
  if (!dontSave) save({{"minimized", true}});
  minimized(*this);
}

void MiniWindow::maximize(bool dontSave) {
  const bool hasRoom = this->hasRoom();
  setOn(false);
  showContent(true);
  const int resized = resized_;  // what he has pulled stays so
  if (!hasRoom) becomeLatest();
  resized_ = resized;
  if (maximizedHeight_ > 0) changeHeight(std::max(maximizedHeight_, border() ? border()->minimum() : 0));
  if (!dontSave) save({{"minimized", false}});
  fitInColumn();
  maximized(*this);
}

void MiniWindow::showContent(bool on) {
  for (const char* id : {"contentsPanel", "miniwindowScrollBar", "bottomResizeBorder"})
    if (Widget* part = childById(id)) part->setVisible(on);
  if (Widget* border = descendantById("miniborder")) border->setVisible(on);
  if (Widget* button = childById("minimizeButton")) button->setOn(!on);
}

void MiniWindow::lock(bool dontSave) {
  if (Widget* button = childById("lockButton")) button->setOn(true);
  setDraggable(false);
  for (Color ComputedStyle::*side : {&ComputedStyle::borderTop, &ComputedStyle::borderRight,
                                     &ComputedStyle::borderBottom, &ComputedStyle::borderLeft})
    change(side, kLockedBorder);
  change(&ComputedStyle::borderWidth, {1, 1, 1, 1});
  if (!dontSave) {
    becomeOwn();
    save({{"locked", true}});
  }
  lockChanged(*this);
}

void MiniWindow::unlock(bool dontSave) {
  if (Widget* button = childById("lockButton")) button->setOn(false);
  setDraggable(true);
  change(&ComputedStyle::borderWidth, {});
  if (!dontSave) save({{"locked", false}});
  lockChanged(*this);
}

void MiniWindow::onVisibilityChange(bool visible) {
  if (visible) {
    if (!isWaiting_) comeBack();
    isWaiting_ = false;
  }
  fitInColumn();
}

/// The title has all that the icon and the buttons of the title bar leave.
void MiniWindow::onLayoutUpdate() {
  Widget* title = childById("miniwindowTitle");
  if (!title) return;
  int end = rect().right();
  for (const Ref<Widget>& child : children())
    if (child->isShown() && child->classOf().isA(Button::type()) && child->rect().y < title->rect().bottom())
      end = std::min(end, child->rect().x);
  Borders margin = title->margin();
  margin.right = rect().right() - end + kAfterTitle;
  if (const Widget* icon = childById("miniwindowIcon"))
    margin.left = icon->looks().image ? kAfterTitle : -icon->width();
  title->setMargin(margin);
}

void MiniWindow::onFocusChange(bool focused, FocusReason) {
  if (focused && !column()) raise();
}

bool MiniWindow::onMousePress(Point, MouseButton) {
  if (!parent() || column()) return false;
  comeToFront();
  return true;
}

/// Of those that float, now and in the next game.
void MiniWindow::comeToFront() {
  if (column()) return;
  raise();
  becomeLatest();
}

// Height

void MiniWindow::setHeight(int height) {
  if (!isStarting_ && resized_ != lastChange) resized_ = ++lastChange;
  changeHeight(height);
}

void MiniWindow::changeHeight(int height) {
  heightInColumn_ = 0;
  WindowWidget::setHeight(height);
  if (isShown()) becomeOwn();
  if (!isMinimized()) save({{"height", height}, {"resized", resized_}});
  fitInColumn();
  if (!isStarting_ && parent() && !column()) {
    if (border() && border()->isPressed()) savePlace();  // by hand
    const Surroundings around = surroundings(*parent());
    followRoom(around, around);
  }
  heightChanged(*this, height);
}

int MiniWindow::wantedHeight() const {
  const int set = LayoutPass::wish(*this).height;  // the place of a hidden one is out of date
  const int height = isShown() || set < 0 ? this->height() : set;
  return height == heightInColumn_ ? ownHeight_ : height;
}

int MiniWindow::lowestHeight() const {
  const int wanted = wantedHeight();
  return std::max({isResizeable() ? std::min(minimumHeight(), wanted) : wanted, minimumSize().height, 1});
}

ColumnWindow MiniWindow::inColumn() const {
  using enum ColumnWindow::Claim;
  return {.wanted = wantedHeight(),
          .lowest = lowestHeight(),
          .claim = isEssential_ ? Essential
                   : isUnasked_ ? Unasked
                   : isSaved_   ? Saved
                                : NotSaved,
          .opened = opened_,
          .isGuest = home() != nullptr,
          .resized = resized_};
}

void MiniWindow::takeRoom(int height) {
  if (height == 0) {
    if (!isShown()) return;
    isWaiting_ = true;  // first: whoever hears of it asks
    hide();
    closed(*this);
    return;
  }
  if (height != this->height()) {
    ownHeight_ = wantedHeight();
    heightInColumn_ = height;
    WindowWidget::setHeight(height);
    heightChanged(*this, height);
  }
  if (!isWaiting_) return;
  show();
  opened(*this);
}

ResizeBorder* MiniWindow::border() const { return dynamic_cast<ResizeBorder*>(childById("bottomResizeBorder")); }

int MiniWindow::frameHeight() const {
  const Widget* content = childById("contentsPanel");
  if (!content) return 0;
  return content->margin().top + content->margin().bottom + content->padding().top + content->padding().bottom;
}

/// Enough for all windows that its column shows, when they are made lower.
bool MiniWindow::hasRoom() const {
  return column() && column()->freeHeight(true) >= (isShown() ? foldedHeight() : lowestHeight());
}

int MiniWindow::foldedHeight() const {
  if (!isMinimized() || !isWanted()) return 0;
  return std::max(std::min(minimumHeight(), maximizedHeight_) - height(), 0);
}

void MiniWindow::setContentHeight(int height) {
  if (ResizeBorder* border = this->border()) border->setParentSize(frameHeight() + height);
}
void MiniWindow::setContentMinimumHeight(int height) {
  if (ResizeBorder* border = this->border()) border->setMinimum(frameHeight() + height);
}
void MiniWindow::setContentMaximumHeight(int height) {
  if (ResizeBorder* border = this->border()) border->setMaximum(frameHeight() + height);
}
int MiniWindow::minimumHeight() const { return border() ? border()->minimum() : height(); }
int MiniWindow::maximumHeight() const { return border() ? border()->maximum() : height(); }

void MiniWindow::modifyMaximumHeight(int by) {
  ResizeBorder* border = this->border();
  if (!border) return;
  const int before = border->maximum(), now = before + by;
  border->setMaximum(now);
  if (now < height() || height() == before) setHeight(now);
}

bool MiniWindow::isResizeable() const { return border() && border()->isShown() && border()->isEnabled(); }
void MiniWindow::disableResize() {
  if (border()) border()->setEnabled(false);
}
void MiniWindow::enableResize() {
  if (border()) border()->setEnabled(true);
}

// Column and settings

MiniWindowContainer* MiniWindow::column() const { return dynamic_cast<MiniWindowContainer*>(parent()); }

void MiniWindow::fitInColumn() {
  // While a game starts, windows still have the sizes and places of the last one.
  if (!isStarting_ && column()) column()->fitAll();
}

/// One that floats, or is on the screen already, stays where it is.
void MiniWindow::findColumn(bool isAsked) {
  const bool isInSight = parent() && parent()->isVisible();
  if (isInSight && (isShown() || !column() || column()->isOverflowing())) return;
  if (!MiniWindowContainer::columnFor) return;
  MiniWindowContainer* found = MiniWindowContainer::columnFor(*this, isAsked);
  if (found && found != parent()) setParent(found);
}

Value MiniWindow::saved(const std::string& key) const {
  return isSaved_ ? SavedWindows::the().entry(id()).get(key) : Value();
}
void MiniWindow::save(const Record& values) {
  if (isSaved_) SavedWindows::the().merge(id(), values);
}
void MiniWindow::eraseSaved(const std::vector<std::string>& keys) {
  if (isSaved_) SavedWindows::the().erase(id(), keys);
}

}  // namespace qn
