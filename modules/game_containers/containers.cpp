/*
 * Keeps one window for each open container, in a map by container number, and brings it up to date
 * as containers open, change and close. Opening either moves the window of the previous container
 * to the new one or makes a new window. Since numbers are used again, a window counts as a
 * container's own only if it holds that very object. Sorting rearranges only the views, while
 * putting away sends moves to the server from a queue, one at a time. When the module is unloaded
 * the places of the windows are handed over, and the next load takes them up.
 */
#include "modules/game_containers/containers.h"

#include "engine/toolkit/layout_loader.h"
#include "modules/client_options/options.h"
#include "modules/game_containers/container_window.h"
#include "modules/game_containers/sort_menu.h"
#include "modules/game_interface/game_interface.h"
#include "modules/modulelib/handover.h"

namespace qn {

using namespace game_containers;
using game_interface::ContainerRequest;

namespace {
constexpr int kRegroupMs = 50;
constexpr int kBetweenMovesMs = 200;  // servers limit the rate of requests

// The reference keeps the container alive between two loads, so that openMissing can tell it from
// a newer one with the same number.
struct LeftWindow {
  Ref<Container> container;
  WindowPlace place;
};
using LeftWindows = std::vector<LeftWindow>;
}  // namespace

Class& ContainerWindows::type() {
  using Self = ContainerWindows;
  // Built at the first call and shared from then on. The operations make the same methods
  // available to scripts that the signals in onInit call.
  static Class c = Class::of<Self>("ContainerWindows", Controller::type())
                       .operation("reloadContainers", &Self::reloadContainers)
                       .operation("clean", &Self::clean)
                       .operation("destroy", &Self::close)
                       .operation("onContainerOpen", &Self::open)
                       .operation("onContainerClose", &Self::close)
                       .operation("onContainerChangeSize", &Self::refresh)
                       .operation("onContainerUpdateItem", &Self::onUpdateItem)
                       .operation("refreshContainerItems", &Self::refresh)
                       .operation("refreshContainerPages",
                                  [](Self& self, Container& container) {
                                    if (Window* window = self.windowOf(container)) window->showPage();
                                  })
                       .operation("toggleContainerPages",
                                  [](Self& self, Widget& widget, bool hasPages) {
                                    // The script names the widget and not the container, so every
                                    // window is compared.
                                    for (const auto& [number, window] : self.windows_)
                                      if (&window->window() == &widget && window->isUsable())
                                        window->setPaged(hasPages);
                                  })
                       .operation("showContainersContextMenu", &Self::showMenu)
                       .operation("onContainersMenuAction", &Self::onContainersMenuAction)
                       .operation("getContainerOptionState",
                                  [](Self& self, const std::string& id) { return self.sorting_.isOn(id); })
                       .operation("sortContainerItems", &Self::sortContainerItems);
  return c;
}

MODULE(game_containers, ContainerWindows, 1070)

ContainerWindows::ContainerWindows() = default;
ContainerWindows::~ContainerWindows() = default;

void ContainerWindows::onInit() {
  if (!LayoutLoader::the().importStyle("container")) throw std::runtime_error("its styles cannot be read");
  sorting_.load();
  // First, so that everybody else who hears of a container finds its window.
  connectEvery(
      this, &Container::opened, [this](Container& container, Container* previous) { open(container, previous); },
      Order::First);
  connectEvery(this, &Container::closed, [this](Container& container) { close(container); });
  connectEvery(this, &Container::sizeChanged, [this](Container& container, int) { refresh(container); });
  connectEvery(this, &Container::itemUpdated,
               [this](Container& container, int slot, Item*, Item*) { onUpdateItem(container, slot); });
  connect(this, session().gameEnded, [this] { clean(); });
  // These two options change what the slot views show, so all windows are filled again; other
  // options do not matter here.
  connect(this, optionChanged(), [this](const std::string& name) {
    if (name != "showExpiryInContainers" && name != "framesRarity") return;
    for (Container* container : session().containers()) refresh(*container);
  });
  // Loaded during a game, as after a change of the language: the windows that have a place of their own take it first.
  scheduleEvent(
      this, [this] { openMissing(); }, 1);
}

void ContainerWindows::onTerminate() {
  LeftWindows left;
  // The places must be read before clean() destroys the windows.
  for (const auto& [number, window] : windows_)
    if (window->isUsable()) left.push_back({&window->container(), window->place()});
  handOver(std::move(left));
  clean();
}

void ContainerWindows::openMissing() {
  // There is nothing to take over at a first load, which gives an empty list.
  LeftWindows left = takeOver<LeftWindows>().value_or(LeftWindows());
  // From the top down, so that each finds above it what was there before.
  std::ranges::sort(left, {}, [](const LeftWindow& window) { return window.place.position.y; });
  for (const auto& [container, place] : left) {
    // The container may have been closed since, its number may belong to another one, or a window
    // may have opened for it already.
    if (session().container(container->number()) != container.get() || windows_.contains(container->number())) continue;
    const Ref<Window> window = windows_[container->number()] = newWindow();
    window->show(*container, sorting_.order(), nullptr, &place);
  }
  // Last come the containers that still have no window, as when the module is loaded for the first
  // time during a game.
  for (Container* container : session().containers())
    if (!windowOf(*container)) open(*container, nullptr);
}

Ref<ContainerWindows::Window> ContainerWindows::newWindow() {
  const auto window = make<Window>();
  Widget& button = window->window().find("contextMenuButton");
  connect(this, button.clicked, [this, &button] { showMenu(button); });
  return window;
}

ContainerWindows::Window* ContainerWindows::windowOf(const Container& container) const {
  const auto found = windows_.find(container.number());
  if (found == windows_.end()) return nullptr;
  // The number alone is not enough: its window may already show another container, or a script may
  // have destroyed the widget.
  return &found->second->container() == &container && found->second->isUsable() ? found->second.get() : nullptr;
}

void ContainerWindows::open(Container& container, Container* previous) {
  // The reference keeps the window alive while it is in neither place of the map.
  Ref<Window> window = previous ? windowOf(*previous) : nullptr;
  if (window)
    windows_.erase(previous->number());
  else
    window = newWindow();
  // The old entry was erased above, and that matters when both containers have the same number:
  // otherwise the window being reused would be found here as the one left over and destroyed. What
  // is found now is a window that nobody has taken over.
  if (const Ref<Window> left = std::exchange(windows_[container.number()], window)) left->destroy();
  auto* screen = loaded<GameInterface>();
  // The request tells show() whether the player asked for the container. It stays null when the
  // game interface is not loaded.
  const ContainerRequest* request =
      screen ? screen->containerRequests.answer(container.containerItem()->id()) : nullptr;
  carried_.onOpen(container, previous, request);
  window->show(container, sorting_.order(), request);
}

void ContainerWindows::close(Container& container) {
  const auto found = windows_.find(container.number());
  // If another container has taken the number meanwhile, its window stays. The entry leaves the
  // map before the window is destroyed, so that nobody finds a half-destroyed window there.
  if (found != windows_.end() && &found->second->container() == &container) windows_.extract(found).mapped()->destroy();
}

void ContainerWindows::clean() {
  // The map is emptied first, so that anything called during the destruction finds no windows in
  // it.
  for (const auto& [number, window] : std::exchange(windows_, {})) window->destroy();
}

void ContainerWindows::reloadContainers() {
  clean();
  for (Container* container : session().containers()) open(*container, nullptr);
}

void ContainerWindows::refresh(Container& container) {
  Window* window = windowOf(container);
  if (!window) return;
  window->showItems(sorting_.order());
  // A change of size can also change the number of pages.
  if (container.hasPages()) window->showPage();
}

/// The order stays: a stack that is being used up does not wander from under the pointer.
void ContainerWindows::onUpdateItem(Container& container, int slot) {
  if (Window* window = windowOf(container)) window->showSlot(slot);
}

// Orders

void ContainerWindows::sortContainerItems(Container& container, const std::string& name) {
  Window* window = windowOf(container);
  // An unknown name gives no order and leaves the window as it is.
  if (const auto order = sorting_.order(name); order && window) window->showItems(order);
}

void ContainerWindows::sortAll() {
  for (Container* container : session().containers()) sortContainerItems(*container, sorting_.orderName());
}

// The menu

bool ContainerWindows::showMenu(Widget& button) {
  // Emptied first: if the button belongs to none of the windows, nothing is left from an earlier
  // menu and there is nothing to put away.
  withMenu_ = {};
  for (const auto& [number, window] : windows_)
    if (&window->window() == button.parent()) withMenu_ = window.get();
  return showSortMenu(this, button, sorting_, !itemsToPutAway().empty(),
                      [this](const std::string& id) { onContainersMenuAction(id); });
}

void ContainerWindows::onContainersMenuAction(const std::string& id) {
  // An id is an order's name, the command to put away, or a switch. A new order applies to all
  // open containers, not just to the one with the menu.
  if (itemOrderNamed(id)) {
    sorting_.setOrderName(id);
    sortAll();
  } else if (id == kPutAway) {
    // Added to what still waits, so choosing the command again during a run extends the queue.
    std::ranges::copy(itemsToPutAway(), std::back_inserter(leaving_));
    putAway();
  } else if (sorting_.toggle(id) && (id == kContainersFirst || id == kFilledFirst)) {
    // Of the switches, only these two change the order of the items, so only they sort again.
    scheduleNamed(
        "regroup", [this] { sortAll(); }, kRegroupMs);
  }
}

std::vector<Ref<Item>> ContainerWindows::itemsToPutAway() const {
  if (!withMenu_) return {};
  return game_containers::itemsToPutAway(withMenu_->container(), carried_, sorting_.isOn(kMoveNested));
}

/// One by one, for as long as they lie where they lay: each move may change the places of the others.
void ContainerWindows::putAway() {
  if (leaving_.empty()) return;
  // While a move is still under way nothing is taken from the queue, and this turn only plans the
  // next one.
  if (!session().isMovingThings()) {
    // From the last to the first, so that the others keep their places: a server without pings tells nobody that a move
    // is over.
    const Ref<Item> item = leaving_.back();
    leaving_.pop_back();
    // An item that has been moved meanwhile, or for which there is no move, is dropped from the
    // queue but still uses up its turn.
    if (const auto move = session().isInPlace(*item) ? moveToPutAway(*item, carried_) : std::nullopt)
      session().send(*move);
  }
  // Goes on until the queue is found empty. With 200 ms between turns, the tenth item leaves 1800
  // ms after the first at the earliest.
  scheduleNamed(
      "putAway", [this] { putAway(); }, kBetweenMovesMs);
}

}  // namespace qn
