#pragma once

#include "modules/game_actionbar/multi_panel.h"
#include "modules/game_interface/item_picker.h"
#include "modules/modulelib/controller.h"

namespace qn::game_actionbar {

/// The menus and dialogs by which the player fills slots and gives them keys, during one game. One dialog is open at a
/// time; a locked bar gets none.
class SlotEditor : public Object {
 public:
  /// Makes a template the module's one view.
  using LoadHtml = std::function<Widget&(const std::string& path)>;
  SlotEditor(Controller& module, LoadHtml loadHtml, Bars& bars, Store& store, MultiPanel& panel);
  void destroy() override;

  void showMenu(const SlotButton& slot, Point at);

  void assignSpell(Place place);
  void assignText(Place place);
  void assignItem(Place place, const Item& item);
  /// Without a tier, the stored one stays.
  void assignItem(Place place, std::uint16_t itemId, std::optional<int> tier, int subType = -1);
  /// The player first shows the item with the crosshair.
  void assignItemEvent(Place place);
  void assignPassive(SlotId id);
  void assignSpecialAction(SlotId id, Point at);
  void assignHotkey(SlotId id);
  /// Opens its panel. What the slot did so far becomes the first sub-action.
  void assignMultiAction(SlotId id, bool skipConversion = false);
  void clear(Place place);

 private:
  /// Tells the player when it is locked.
  bool mayChange(SlotId id);
  bool assign(Place place, const Action& action);
  /// What is there; of a multi-action slot, what it shows.
  Action actionAt(Place place) const;
  Widget& openDialog(const std::string& name, const std::string& title);
  /// Ok, Apply and Enter assign what `chosen` gives, if that is something.
  void connectButtons(Widget& dialog, Place place, std::function<Action()> chosen);
  /// From "Assign Text to Action Button %s".
  static std::string titleOf(const char* pattern, Place place);

  Controller& module_;
  LoadHtml loadHtml_;
  Ref<Bars> bars_;
  Ref<Store> store_;
  Ref<MultiPanel> panel_;
  ItemPicker picker_;
};

}  // namespace qn::game_actionbar
