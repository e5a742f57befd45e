/*
 * Shows one open container in a mini window: its title, a view for each slot, the page buttons and
 * a height that fits its rows. The owner calls show() for the first container and again whenever
 * another one takes over the window, which reuses the slot views. Buttons only send requests to
 * the server, and the window changes when the owner passes on the answer. Meanwhile the window
 * notes its parent, position and height, so that place() can describe it and a later window can
 * take the same place.
 */
#include "modules/game_containers/container_window.h"

#include <algorithm>
#include <cmath>

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/resize_border.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_containers {
namespace {

// The rows do not count here: with the page panel a window is 24 higher than without it.
constexpr int kFrame = 31, kFrameWithPages = 55;  // the window's height beyond its rows
constexpr int kSideEdge = 5, kLevelEdge = 2;      // borders from which the window cannot be dragged
constexpr Color kLockedSlot{255, 0, 0, 255};

std::uint8_t numberOf(const Container& container) { return static_cast<std::uint8_t>(container.number()); }

/// The next page of the same container comes as a new one.
bool isOtherPage(const Container& now, const Container& before) {
  return now.hasPages() && before.hasPages() && now.containerItem()->id() == before.containerItem()->id();
}

}  // namespace

std::string containerTitle(std::string name) {
  // Only the letters a to z are changed: "bag" becomes "Bag", while a name that begins with any
  // other byte stays as it is.
  if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') name[0] += 'A' - 'a';
  return name;
}

ContainerWindow::ContainerWindow()
    : window_(&dynamic_cast<MiniWindow&>(*Widget::createNeeded("ContainerWindow"))),
      items_(&window_->find("contentsPanel")) {
  MiniWindow& window = *window_;
  window.setup();
  window.find("contextMenuButton").show();
  window.find("miniwindowIcon").setWidth(0);
  window.find("miniwindowTitle").anchor(AnchorEdge::Left, "containerItemWidget", AnchorEdge::Right);

  // The window goes when the server has closed the container.
  connect(this, window.closed, [this] { session().send(request::CloseContainer{numberOf(*container_)}); });
  // The handlers read container_ when they run, not now, so they follow the window to whichever
  // container show() has given it last.
  connect(this, window.find("upButton").clicked,
          [this] { session().send(request::OpenParentContainer{numberOf(*container_)}); });
  connect(this, window.find("prevPageButton").clicked, [this] { turnPage(-1); });
  connect(this, window.find("nextPageButton").clicked, [this] { turnPage(1); });
  // Minimizing and maximizing keep isPaged_ as it is, but the page panel has to be hidden or shown
  // again.
  connect(this, window.minimized, [this] { setPaged(isPaged_); });
  connect(this, window.maximized, [this] {
    setPaged(isPaged_);
    // A smaller container may have opened meanwhile.
    if (window_->height() > window_->maximumHeight()) window_->setHeight(window_->maximumHeight());
  });

  // The height of a minimized window is not noted, so place_.height stays the one to which it
  // returns.
  connect(this, window.heightChanged, [this] {
    if (!window_->isMinimized()) place_.height = window_->wantedHeight();
  });
  // In the next turn: when all modules are unloaded, its neighbours go first, and that is no move of the player's.
  connect(this, window.geometryChanged, [this] { addEvent(this, [this] { notePlace(); }); });

  // Presses switch dragging on and off here, so only the button knows whether the window is locked.
  Widget& lock = window.find("lockButton");
  // Removes what was connected to the button before, so that the handler below alone decides what
  // a click does.
  lock.clicked.clear();
  connect(this, lock.clicked, [this] { isLocked() ? window_->unlock() : window_->lock(); });
  window.mousePressed.replace();
  connect(this, window.mousePressed, [this](Point point, MouseButton button) { return onPress(point, button); });
  // onPress may have switched dragging off for one press, as over the slots, so the release sets
  // it back to what the lock allows.
  connect(this, window.mouseReleased, [this] { window_->setDraggable(!isLocked()); });
  connect(this, window.dropped, [this](Widget&, Widget& dragged, Point point) { return onDrop(dragged, point); });
}

// The container can outlive its window, so its fields are emptied before the widget goes.
void ContainerWindow::destroy() {
  letGoOfContainer();
  window_->destroy();
  Object::destroy();
}

void ContainerWindow::letGoOfContainer() {
  if (!container_) return;
  container_->setField("window", {});
  container_->setField("itemsPanel", {});
}

void ContainerWindow::show(Container& container, const std::optional<ItemOrder>& order,
                           const game_interface::ContainerRequest* request, const WindowPlace* place) {
  // This must come before container_ changes, since it empties the fields of the old container.
  // When the same container is shown again, its fields are filled anew further down.
  letGoOfContainer();
  // The reference keeps the old container alive for the comparisons below.
  const Ref<Container> previous = std::exchange(container_, Ref<Container>(&container));
  InputRouter::the().reuse(*items_);
  const bool isTurned = previous && isOtherPage(container, *previous);
  MiniWindow& window = *window_;
  window.setId("container" + std::to_string(container.number()));
  window.find("miniwindowTitle").setText(containerTitle(container.name()));
  window.find<ItemView>("containerItemWidget").setItem(container.containerItem());
  arrangeTitleBar(container.hasParent());
  // The views must exist before showItems, which fills only those that are there.
  makeSlots();
  showItems(order);
  container.setField("window", Value(&window));
  container.setField("itemsPanel", Value(items_.get()));
  // Before any height is worked out: heightFor depends on isPaged_.
  setPaged(container.hasPages());
  showPage();
  // The scroll position survives only when the same page of the same container comes again.
  if (!isTurned || previous->firstIndex() != container.firstIndex())
    window.find<ScrollBar>("miniwindowScrollBar").setValue(0);

  auto& border = window.find<ResizeBorder>("bottomResizeBorder");
  border.setMinimum(heightFor(1));
  border.setMaximum(heightFor(rowsFor(container.capacity())));
  const int shown = options().openMaximized ? container.capacity() : static_cast<int>(container.items().size());
  // After a turned page one row is enough, so the window keeps its height unless it is lower than
  // that.
  const int height = heightFor(isTurned ? 1 : rowsFor(shown));
  // With a previous container, one of the same or a smaller capacity sets the height anew, while a
  // larger one or another page can only raise it. A minimized window is left alone.
  const bool isLarger = previous && previous->capacity() < container.capacity();
  // A larger one may keep the height that the player has given it.
  if (!previous || (!window.isMinimized() && ((!isTurned && !isLarger) || window.wantedHeight() < height)))
    window.setHeight(height);
  // After the usual height has been set, so that the noted height wins.
  if (place) takePlace(*place);
  // What the player has not asked for himself opens only where there is room.
  if (request && !request->isByPlayer)
    window.openWhenThereIsRoom();
  else if (!previous || request || window.isVisible())  // another page leaves one hidden that has no room
    window.open();
}

void ContainerWindow::arrangeTitleBar(bool hasParent) {
  window_->find("upButton").setVisible(hasParent);
  window_->find("contextMenuButton")
      .anchor(AnchorEdge::Right, hasParent ? "upButton" : "minimizeButton", AnchorEdge::Left);
  window_->find("lockButton").anchor(AnchorEdge::Right, "contextMenuButton", AnchorEdge::Left);
}

// Its place

void ContainerWindow::notePlace() {
  // This runs one turn after the change, when the window may already be destroyed or without a
  // parent.
  if (!isUsable() || !window_->parent()) return;
  place_.parentId = window_->parent()->id();
  place_.position = window_->position();
}

WindowPlace ContainerWindow::place() const {
  // Parent, position and height come from the notes, the other two from the window as it is now.
  return {place_.parentId, place_.position, place_.height, window_->isMinimized(), isLocked()};
}

void ContainerWindow::takePlace(const WindowPlace& place) {
  if (place.height > 0) window_->setHeight(place.height);
  if (place.isMinimized) window_->minimize();
  if (place.isLocked) window_->lock();
  // After the steps above, whose signals may write to place_, and before the search for the
  // parent, so that the place is kept even when the parent is gone or hidden.
  place_ = place;
  Widget* parent = place.parentId.empty() ? nullptr : root().descendantById(place.parentId);
  if (!parent || !parent->isVisible()) return;
  if (auto* column = dynamic_cast<MiniWindowContainer*>(parent)) {
    // The window goes before the first shown neighbour whose top is at or below the noted one.
    // With neighbours at 0, 100 and 200, a noted 100 gives index 1; if none is found it goes to
    // the end.
    const auto isBelow = [&](const Ref<Widget>& other) {
      return other->isShown() && other->rect().y >= place.position.y;
    };
    const std::vector<Ref<Widget>> others = column->children();
    column->insertChild(static_cast<std::size_t>(std::ranges::find_if(others, isBelow) - others.begin()), window_);
  } else {
    window_->setParent(parent);
    window_->setPosition(place.position);
  }
  window_->show();
}

// Slots

void ContainerWindow::makeSlots() {
  const auto capacity = static_cast<std::size_t>(container_->capacity());
  // If a script has destroyed even one view, all are made anew, because the ids and the order of
  // slots_ must agree.
  const bool isDamaged = std::ranges::any_of(slots_, &ItemView::isDestroyed);
  // Surplus views go from the end: from 20 slots to 8, the last 12 are destroyed and "item0" to
  // "item7" stay.
  for (; slots_.size() > (isDamaged ? 0 : capacity); slots_.pop_back()) slots_.back()->destroy();
  while (slots_.size() < capacity) {
    slots_.emplace_back(&dynamic_cast<ItemView&>(*Widget::createNeeded("Item", items_.get())));
    slots_.back()->setId("item" + std::to_string(slots_.size() - 1));
  }
  // The width is also set to 0 for an unlocked container, since a reused view may still have the
  // red border of a locked one.
  const int line = container_->isUnlocked() ? 0 : 1;
  for (const Ref<ItemView>& view : slots_) {
    view->change(&ComputedStyle::borderWidth, {line, line, line, line});
    if (line == 0) continue;
    for (Color ComputedStyle::*side : {&ComputedStyle::borderTop, &ComputedStyle::borderRight,
                                       &ComputedStyle::borderBottom, &ComputedStyle::borderLeft})
      view->change(side, kLockedSlot);
  }
}

void ContainerWindow::showItems(const std::optional<ItemOrder>& order) {
  // Items for which there is no view are left out, so sorting never deals with more items than can
  // be shown.
  const std::span items(container_->items().data(), std::min(container_->items().size(), slots_.size()));
  const std::vector<int> sorted = order ? sortedSlots(items, *order) : std::vector<int>();
  // Views beyond the sorted items show the slot of their own number: with 5 sorted items in 8
  // slots, views 5 to 7 show slots 5 to 7.
  for (std::size_t view = 0; view < slots_.size(); ++view)
    showItem(*slots_[view], view < sorted.size() ? sorted[view] : static_cast<int>(view));
}

// In a sorted window view and slot numbers differ, so the view is found by the position it
// carries. If no view has it, nothing changes.
void ContainerWindow::showSlot(int slot) {
  for (const Ref<ItemView>& view : slots_)
    if (view->slotPosition() == container_->slotPosition(slot)) return showItem(*view, slot);
}

void ContainerWindow::showItem(ItemView& view, int slot) const {
  Item* item = container_->item(slot);
  // Set even when the slot is empty, because a drop on the view needs the position.
  view.setSlotPosition(container_->slotPosition(slot));
  view.setItem(item);
  showRarity(view, item);
  showTier(view, item ? item->tier() : 0);
  const bool showsExpiry = options().showExpiryInContainers;
  view.setDurationShown(showsExpiry && session().hasFeature(Feature::GameThingClock));
  view.setChargesShown(showsExpiry && session().hasFeature(Feature::GameThingCounter));
}

// Pages

void ContainerWindow::setPaged(bool on) {
  // Remembered even while the window is minimized and the panel stays hidden, so that maximizing
  // can bring it back.
  isPaged_ = on;
  for (const char* id : {"pagePanel", "separator"}) window_->find(id).setVisible(on && !window_->isMinimized());
  for (Widget* part : {items_.get(), &window_->find("miniwindowScrollBar")})
    part->anchor(AnchorEdge::Bottom, on ? "separator" : "parent", on ? AnchorEdge::Top : AnchorEdge::Bottom);
}

void ContainerWindow::showPage() {
  const int capacity = std::max(container_->capacity(), 1);
  // With capacity 20, first index 20 and size 45 this is page 2 of 3. A size of 40 gives 2 pages,
  // not 3, and an empty container still has 1.
  const int page = 1 + container_->firstIndex() / capacity, pages = 1 + std::max(container_->size() - 1, 0) / capacity;
  Widget& panel = *window_->childById("pagePanel");
  panel.find("pageLabel").setText(tr("Page %d of %d", page, pages));
  panel.find("prevPageButton").setVisible(page > 1);
  panel.find("nextPageButton").setVisible(page < pages);
}

void ContainerWindow::turnPage(int by) {
  // Stepping back from the first page stays at 0, and the upper bound is the largest index that
  // fits the request's 16 bits.
  const int first = std::clamp(container_->firstIndex() + by * container_->capacity(), 0, UINT16_MAX);
  session().send(request::SeekInContainer{numberOf(*container_), static_cast<std::uint16_t>(first)});
}

// Heights

int ContainerWindow::heightFor(int rows) const {
  const BoxLayout& grid = *items_->layout();
  return rows * (grid.cellSize.height + grid.spacing) + (isPaged_ ? kFrameWithPages : kFrame);
}

// Rounds up to whole rows: in 4 columns, 20 items need 5 rows and 21 need 6. No items still give
// one row, and a panel too narrow for a column counts as having one.
int ContainerWindow::rowsFor(int items) const {
  const int columns = std::max(items_->layout()->columnsIn(items_->paddingRect().width), 1);
  return std::max((items + columns - 1) / columns, 1);
}

// Mouse

bool ContainerWindow::isLocked() const {
  const Widget* button = window_->descendantById("lockButton");  // a script may have destroyed it
  return button && button->isOn();
}

bool ContainerWindow::onPress(Point point, MouseButton button) {
  if (button != MouseButton::Left) return false;
  // A window in a column has its place among the others and is not raised.
  if (!window_->column()) window_->raise();
  const Rect frame = window_->rect();
  const bool isInside = point.x >= frame.x + kSideEdge && point.x <= frame.right() - kSideEdge &&
                        point.y >= frame.y + kLevelEdge && point.y <= frame.bottom() - kLevelEdge;
  // A press on the slots must not drag the window, since items are dragged from there.
  window_->setDraggable(isInside && !isLocked() && !(items_->isShown() && items_->containsPoint(point)));
  return isInside;
}

/// A drop between the slots goes to the nearest one.
bool ContainerWindow::onDrop(Widget& dragged, Point point) {
  const auto distance = [point](const Ref<ItemView>& view) {
    const Point middle = view->rect().center();
    return std::hypot(middle.x - point.x, middle.y - point.y);
  };
  const auto nearest = std::ranges::min_element(slots_, {}, distance);
  // A container without slots has no nearest one.
  if (nearest == slots_.end()) return false;
  // Only drops beside the slots are redirected: one that lies right on its nearest slot returns
  // false here.
  if (items_->isShown() && items_->containsPoint(point) && (*nearest)->containsPoint(point)) return false;
  auto* screen = loaded<GameInterface>();
  return screen && screen->dropOn(**nearest, dragged);
}

}  // namespace qn::game_containers
