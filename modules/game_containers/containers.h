#pragma once

#include <map>

#include "modules/game_containers/putting_away.h"
#include "modules/game_containers/sort_settings.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_containers {
class ContainerWindow;
}

/// Gives every open container a window in the side columns, and shows its items in the order that the player chose.
class ContainerWindows : public Controller {
  OBJECT(ContainerWindows)
 public:
  ContainerWindows();
  ~ContainerWindows() override;

  /// New windows for all open containers.
  void reloadContainers();
  /// Shows one container in the order of this name. Nothing happens in manual mode, or for a name of no order.
  void sortContainerItems(Container& container, const std::string& order);
  /// What an entry of the containers' menu does, by its id.
  void onContainersMenuAction(const std::string& id);

 protected:
  void onInit() override;
  void onTerminate() override;

 private:
  using Window = game_containers::ContainerWindow;

  Window* windowOf(const Container& container) const;
  void open(Container& container, Container* previous);
  Ref<Window> newWindow();
  void openMissing();
  void close(Container& container);
  void clean();
  void refresh(Container& container);
  void onUpdateItem(Container& container, int slot);
  bool showMenu(Widget& button);
  void sortAll();
  std::vector<Ref<Item>> itemsToPutAway() const;
  void putAway();

  game_containers::SortSettings sorting_;
  game_containers::CarriedContainers carried_;
  std::map<int, Ref<Window>> windows_;  // by the containers' numbers
  Weak<Window> withMenu_;               // whose menu was opened last
  std::vector<Ref<Item>> leaving_;      // for the player's bags
};

}  // namespace qn
