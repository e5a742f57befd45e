#pragma once

#include "engine/view/item_view.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The dialog in which the player types the id and the count of an editable slot's item.
class ItemSelector : public Controller {
  OBJECT(ItemSelector)
 public:
  /// It takes the place of one that is open. The slot changes only with "Ok" or "Clear".
  void show(ItemView& slot);
  void hide();

 protected:
  void onInit() override;
  void onGameEnd() override { hide(); }

 private:
  Weak<Widget> window_;
};

}  // namespace qn
