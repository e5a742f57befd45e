#pragma once

#include "engine/game/container.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/view/item_view.h"
#include "modules/game_containers/item_order.h"
#include "modules/game_interface/container_requests.h"

namespace qn::game_containers {

/// The name in a title bar: it begins with a capital.
std::string containerTitle(std::string name);

/// Where and how the player has left a window.
struct WindowPlace {
  std::string parentId;
  Point position;
  int height = 0;  // when it is not minimized
  bool isMinimized = false, isLocked = false;
};

/// The mini window of one open container. It stays where it is when another container opens in the place of its own.
///
/// Each slot view knows the place of the item that it shows, whatever the order: what is dropped on it goes there.
/// Scripts find window and slots in the container's fields `window` and `itemsPanel`.
class ContainerWindow : public Object {
 public:
  ContainerWindow();
  void destroy() override;

  MiniWindow& window() const { return *window_; }
  Container& container() const { return *container_; }
  /// A script may have destroyed the widget.
  bool isUsable() const { return !window_->isDestroyed(); }

  /// From now on it is this container's. The first time it takes this place, or finds one in a column. The request says
  /// who has asked for it.
  void show(Container& container, const std::optional<ItemOrder>& order,
            const game_interface::ContainerRequest* request, const WindowPlace* place = nullptr);
  WindowPlace place() const;
  /// All slots anew; without an order as they lie.
  void showItems(const std::optional<ItemOrder>& order);
  /// One slot anew, in the view that shows it now.
  void showSlot(int slot);
  /// The page's number and the buttons to its neighbours.
  void showPage();
  void setPaged(bool on);

 private:
  void arrangeTitleBar(bool hasParent);
  void makeSlots();
  void showItem(ItemView& view, int slot) const;
  void turnPage(int by);
  void letGoOfContainer();
  void notePlace();
  void takePlace(const WindowPlace& place);

  int heightFor(int rows) const;
  int rowsFor(int items) const;

  bool isLocked() const;
  bool onPress(Point point, MouseButton button);
  bool onDrop(Widget& dragged, Point point);

  Ref<MiniWindow> window_;
  Ref<Widget> items_;
  std::vector<Ref<ItemView>> slots_;
  Ref<Container> container_;
  WindowPlace place_;
  bool isPaged_ = false;
};

}  // namespace qn::game_containers
