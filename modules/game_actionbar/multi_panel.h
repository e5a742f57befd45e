#pragma once

#include "modules/game_actionbar/bars.h"

namespace qn::game_actionbar {

/// The popup beside a slot that shows its three sub-actions. At most one is open; it follows the store.
class MultiPanel : public Object {
 public:
  MultiPanel(Widget& screen, Bars& bars, Store& store);
  void destroy() override;

  /// In the place of another slot's. Nothing happens for a slot that is out of sight.
  void open(SlotId id);
  void close();
  bool isOpenFor(SlotId id) const { return panel_ && slot_ == id; }

 private:
  void fill();
  void place();

  Ref<Widget> screen_;
  Ref<Bars> bars_;
  Ref<Store> store_;
  Weak<Widget> panel_;
  SlotId slot_;
};

/// The style of the panel for a slot of this bar.
std::string getMultiActionLayout(int bar);
Point getMultiActionPosition(const SlotButton& slot);

}  // namespace qn::game_actionbar
