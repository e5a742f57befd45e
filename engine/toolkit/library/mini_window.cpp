/*
 * Keeps the state of a side window: open or closed, folded, locked, and how high it is. A new
 * height is stored in wantedHeight_; resize() then asks a shared column to divide its room, or
 * sets the height directly, and the column answers through takeRoom(). A column can hide a window
 * without closing it, and isCrowdedOut_ keeps that apart from a real close. Most changes are saved
 * under the window's id, if it is a saved one, before their signal is sent.
 */
#include "engine/toolkit/library/mini_window.h"

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/button.h"
#include "engine/toolkit/library/column_heights.h"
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

// One counter for all windows, so that their openedAs_ numbers can be compared in whichever column
// they stand. The first opening gets 1, which leaves 0 for a window that was never opened.
int openings = 0;  // how often a window has been opened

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
                                    // The keys alone say what to erase; the values of the record
                                    // are ignored.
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

MiniWindow::MiniWindow() {
  setClickSound(kClickSound);
  connect(this, root().geometryChanged, [this] { stayInside(); });  // also where it floats over the game's screen
}

void MiniWindow::setup() {
  auto toggle = [this] {
    isMinimized() ? maximize() : minimize();
    return true;
  };
  // Clears the part's signal before it connects, so handlers that were there before are lost, and
  // anyone who wants one beside these must add it after setup(). A part that the layout lacks is
  // passed over.
  auto wire = [this](const char* id, auto signal, auto action) {
    Widget* part = childById(id);
    if (!part) return;
    (part->*signal).clear();
    connect(this, part->*signal, action);
  };
  wire("closeButton", &Widget::clicked, [this] { close(); });
  if (Widget* button = childById("closeButton")) button->setHearsEveryPress(true);  // four quick clicks close four
  wire("minimizeButton", &Widget::clicked, toggle);
  wire("miniwindowTopBar", &Widget::doubleClicked, toggle);
  // There is no flag for the lock: being draggable is the state, and lock() and unlock() change
  // it.
  wire("lockButton", &Widget::clicked, [this] { isDraggable() ? lock() : unlock(); });
  wire("miniwindowTopBar", &Widget::hoverChanged, [this](Widget&, bool hovered) {
    const auto* title = dynamic_cast<TitleLabel*>(childById("miniwindowTitle"));
    if (!title || !title->isCut()) return;
    hovered ? Tooltips::the().display(title->text()) : Tooltips::the().hide();
  });
}

void MiniWindow::open(bool dontSave) {
  // Gives it the newest number and ends its stay in spare room before a column is chosen and
  // fitted. For a window that its column had hidden this must happen here, as onVisibilityChange()
  // does not count its return as an opening.
  if (!isVisible()) becomeLatest();
  if (!dontSave) {
    // With dontSave it is neither moved to another column nor written to the settings.
    findColumn();
    save({{"closed", false}, {"spareRoom", false}});
  }
  show();
  column() ? column()->fitAll() : raise();
  opened(*this);
}

void MiniWindow::openWhenThereIsRoom() {
  if (isWanted()) return;
  // becomeLatest() clears takesSpareRoom_, so it has to come before the flags are set.
  if (isEssential_) becomeLatest();
  // isCrowdedOut_ makes the window count as wanted while it is still hidden, so that its column
  // includes it in the sharing. It also keeps onVisibilityChange() from making it the latest when
  // it appears.
  takesSpareRoom_ = isCrowdedOut_ = true;
  findColumn();
  save({{"closed", false}, {"spareRoom", true}});
  // In a column the window is not shown here: takeRoom() does that if there is room for it.
  column() ? fitInColumn() : show();
  opened(*this);
}

void MiniWindow::close(bool dontSave) {
  if (!isWanted()) return;
  // Cleared before hide(), or the column would go on counting the window as wanted and bring it
  // back.
  isCrowdedOut_ = false;
  hide();
  if (!dontSave) save({{"closed", true}});
  closed(*this);
}

void MiniWindow::becomeLatest() {
  // shareRoom() favours the window with the greatest number in its column.
  openedAs_ = ++openings;
  takesSpareRoom_ = false;
  if (isSaved_ && InputRouter::the().isInputHeard()) SavedWindows::the().merge("latest", {{"window", id()}});
}

void MiniWindow::minimize(bool dontSave) {
  // Must come before the flag is set, since wantedHeight() answers with the folded height from
  // then on. A window that its layout makes 180 high stores 180, folds to 22 and unfolds to 180
  // again. Folding it twice leaves the stored height alone.
  if (!isMinimized()) wantedHeight_ = wantedHeight();
  isMinimized_ = true;
  setOn(true);
  showContent(false);
  resize();
  if (!dontSave) save({{"minimized", true}});
  minimized(*this);
}

void MiniWindow::maximize(bool dontSave) {
  isMinimized_ = false;
  setOn(false);
  showContent(true);
  if (!dontSave) {
    // Comes before resize(), so that the column already favours this window when it shares its
    // room anew. With dontSave the window keeps its old rank.
    becomeLatest();
    save({{"minimized", false}});
  }
  resize();
  maximized(*this);
}

void MiniWindow::showContent(bool on) {
  // Hiding the resize border also makes isResizeable() false, so a column cannot squeeze a folded
  // window below its folded height.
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
  if (!dontSave) save({{"locked", true}});
  lockChanged(*this);
}

void MiniWindow::unlock(bool dontSave) {
  if (Widget* button = childById("lockButton")) button->setOn(false);
  setDraggable(true);
  // The colours from lock() remain, but a border without width does not show them.
  change(&ComputedStyle::borderWidth, {});
  if (!dontSave) save({{"locked", false}});
  lockChanged(*this);
}

void MiniWindow::onVisibilityChange(bool visible) {
  // A window that comes back because its column has room again was not opened anew and keeps its
  // rank; otherwise it would push out what was opened after it. The flag is cleared on becoming
  // visible only, so hiding in takeRoom() leaves it set.
  if (visible && !std::exchange(isCrowdedOut_, false)) becomeLatest();
  // Runs on hiding too, so that the others get the room. While the column itself is sharing, its
  // fit() returns at once.
  fitInColumn();
}

/// The title has all that the buttons of the title bar leave.
void MiniWindow::onLayoutUpdate() {
  Widget* title = childById("miniwindowTitle");
  if (!title) return;
  int end = rect().right();
  // A button belongs to the title bar if it begins above the lower edge of the title.
  for (const Ref<Widget>& child : children())
    if (child->isShown() && child->classOf().isA(Button::type()) && child->rect().y < title->rect().bottom())
      end = std::min(end, child->rect().x);
  Borders margin = title->margin();
  // With the window's right edge at 200 and the leftmost button at 150, the margin is 50 + 3 = 53;
  // without buttons it is 3.
  margin.right = rect().right() - end + kAfterTitle;
  title->setMargin(margin);
}

void MiniWindow::onFocusChange(bool focused, FocusReason) {
  if (focused && !column()) raise();
}

bool MiniWindow::onMousePress(Point, MouseButton) {
  if (!parent() || column()) return false;
  raise();
  return true;
}

// Height

void MiniWindow::setHeight(int height) {
  wantedHeight_ = height;
  save({{"height", height}});
  // While the window is folded the new height is merely stored and saved; maximize() applies it.
  if (!isMinimized()) resize();
}

/// What floats grows into sight.
void MiniWindow::resize() {
  // This is also the height that the signal tells, even where a crowded column gives the window
  // less.
  const int height = wantedHeight();
  if (column() && column()->isShared()) {
    fitInColumn();
  } else {
    WindowWidget::setHeight(height);
    if (parent() && !column()) keepInsideParent();
  }
  heightChanged(*this, height);
}

// The first that applies wins: the folded height, the height that was set, the one the layout
// describes, and the present height where the layout has none.
int MiniWindow::wantedHeight() const {
  if (isMinimized()) return minimizedHeight_;
  if (wantedHeight_ > 0) return wantedHeight_;
  const int described = LayoutPass::wish(*this).height;
  return described < 0 ? height() : described;
}

// A window that can be resized may shrink to the minimum of its border: wanting 200 with a minimum
// of 80 gives 80, wanting 60 gives 60. One that cannot keeps its wanted height. The result is at
// least 1, because takeRoom() reads 0 as hiding.
int MiniWindow::lowestHeight() const {
  const int wanted = wantedHeight();
  return std::max({isResizeable() ? std::min(minimumHeight(), wanted) : wanted, minimumSize().height, 1});
}

ColumnWish MiniWindow::inColumn() const {
  using enum ColumnWish::Claim;
  // The claims are tried in order, so an essential window stays even if it was opened for spare
  // room. shareRoom() may still raise a lesser claim to Latest.
  return {.wanted = wantedHeight(),
          .lowest = lowestHeight(),
          .claim = isEssential_      ? Stays
                   : takesSpareRoom_ ? SpareRoom
                   : isSaved_        ? Window
                                     : Bag};
}

void MiniWindow::takeRoom(int height) {
  if (height == 0) {
    // Set before hide(), so that the window remains wanted while its change of visibility is
    // handled.
    isCrowdedOut_ = true;
    return hide();
  }
  if (height != this->height()) {
    // Pins the wanted height before the column's one replaces it. Without this, a window with no
    // set or described height would take the lowered height for its wish and never grow back: one
    // of 200 squeezed to 120 must still ask for 200.
    if (!isMinimized()) wantedHeight_ = wantedHeight();
    WindowWidget::setHeight(height);
  }
  show();
}

ResizeBorder* MiniWindow::border() const { return dynamic_cast<ResizeBorder*>(childById("bottomResizeBorder")); }

// What the content panel's margins and padding add above and below: margins of 22 and 5 with
// padding of 2 and 2 give 31, so a content height of 100 makes a window of 131.
int MiniWindow::frameHeight() const {
  const Widget* content = childById("contentsPanel");
  if (!content) return 0;
  return content->margin().top + content->margin().bottom + content->padding().top + content->padding().bottom;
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
// Without a resize border both limits are the present height.
int MiniWindow::minimumHeight() const { return border() ? border()->minimum() : height(); }
int MiniWindow::maximumHeight() const { return border() ? border()->maximum() : height(); }

void MiniWindow::modifyMaximumHeight(int by) {
  ResizeBorder* border = this->border();
  if (!border) return;
  const int before = border->maximum(), now = before + by;
  border->setMaximum(now);
  // With a maximum of 200 raised by 20, a window that wants 200 follows to 220 and one that wants
  // 150 stays. Lowered by 60, the maximum is 140 and both come down to it.
  if (now < wantedHeight() || wantedHeight() == before) setHeight(now);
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
  // A request made while input is heard counts as the player's own, and the column then need not
  // wait for the pointer to leave.
  if (column()) column()->fit(InputRouter::the().isInputHeard());
}

void MiniWindow::findColumn() {
  // One that its column has hidden may have room in another by now.
  if (!MiniWindowContainer::columnFor || (parent() && parent()->isVisible() && !isCrowdedOut_)) return;
  setParent(MiniWindowContainer::columnFor(*this));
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
