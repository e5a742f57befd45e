/*
 * Opens a modal dialog that edits the item of one slot. The dialog works on a preview of its own:
 * the spin boxes write to the preview, and the slot is changed only when the player accepts or
 * clears. Both of these end in one closure, which closes the dialog before it touches the slot.
 * The open window is held weakly, so hiding is harmless when none is open.
 */
#include "modules/game_itemselector/item_selector.h"

#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/spin_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

Class& ItemSelector::type() {
  static Class c = Class::of<ItemSelector>("ItemSelector", Controller::type())
                       .operation("show",
                                  [](ItemSelector& selector, ItemView* slot) {
                                    // Scripts may call this without a slot, which opens nothing.
                                    if (slot) selector.show(*slot);
                                  })
                       .operation("hide", &ItemSelector::hide)
                       .operation("destroyWindow", &ItemSelector::hide)
                       .property("activeWindow", [](ItemSelector& selector) { return selector.window_.get(); });
  return c;
}

MODULE(game_itemselector, ItemSelector, 1015)

void ItemSelector::onInit() {
  LayoutLoader::the().importStyle("itemselector");
  if (auto* screen = loaded<GameInterface>())
    connect(this, screen->itemEditAsked, [this](ItemView& slot) { show(slot); });
}

void ItemSelector::show(ItemView& slot) {
  // Closes a dialog that is still open, so that window_ never has to stand for two.
  hide();
  const Ref<WindowWidget> window = openModal<WindowWidget>("ItemSelectorWindow");
  if (!window) return;
  window_ = window.get();
  hotkeyBlocks().holdWhile(*window, "item_selector");

  const Weak<ItemView> preview = &window->find<ItemView>("item");
  SpinBox &id = window->find<SpinBox>("itemId"), &count = window->find<SpinBox>("itemCount");
  preview->setItemCount(slot.itemCount());
  preview->setItemId(slot.itemId());
  id.setValue(slot.itemId());
  // For a count of 1 or less the box keeps the value its layout gives it.
  if (slot.itemCount() > 1) count.setValue(slot.itemCount());
  // Connected after the boxes are filled, so that the starting values do not write back into the
  // preview.
  connect(window.get(), id.valueChanged, [preview](SpinBox::Number now) { preview->setItemId(static_cast<int>(now)); });
  connect(window.get(), count.valueChanged, [preview](SpinBox::Number now) { preview->setItemCount(now); });

  // The slot's owner hears of the change when the dialog has gone, so that he may open the next one.
  const auto finish = [this, edited = Weak<ItemView>(&slot)](Ref<Item> item) {
    hide();
    // The slot may have been destroyed while the dialog was open; then the choice is dropped.
    if (edited) edited->setItem(item.get());
  };
  // The id is copied now, to tell on accepting whether the player changed it. With the id
  // unchanged, the preview's own item is handed over, with the count typed for it; a new id makes
  // a new item.
  const auto accept = [finish, preview, before = slot.itemId()] {
    if (preview->itemId() == before) return finish(preview->item());  // also one that the game data lacks
    finish(Item::create(static_cast<std::uint16_t>(preview->itemId()), static_cast<int>(preview->itemCount())));
  };
  connect(window.get(), window->enterPressed, accept);
  connect(window.get(), window->find("okButton").clicked, accept);
  connect(window.get(), window->find("clearButton").clicked, [finish] { finish(nullptr); });
  connect(window.get(), window->escapePressed, [this] { hide(); });
  connect(window.get(), window->find("cancelButton").clicked, [this] { hide(); });

  showOnTop(*window, &id);
}

void ItemSelector::hide() {
  if (window_) window_->destroy();
}

}  // namespace qn
