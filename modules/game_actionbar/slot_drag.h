#pragma once

#include "modules/game_actionbar/multi_panel.h"

namespace qn::game_actionbar {

/// The player drags what a slot or sub-slot holds: a copy of it follows the pointer, and the slot below is marked.
class SlotDrag : public Object {
 public:
  SlotDrag(Widget& screen, Bars& bars, Store& store, MultiPanel& panel);
  void destroy() override;
  bool isUnderWay() const { return bool(dragItem_); }

 private:
  bool begin(SlotButton& slot);
  void follow(Point pointer);
  void drop(Place from, Point pointer);
  void end();
  void highlight(SlotButton* slot);

  Ref<Widget> screen_;
  Ref<Bars> bars_;
  Ref<Store> store_;
  Ref<MultiPanel> panel_;
  Weak<SlotButton> dragItem_, highlighted_;
};

}  // namespace qn::game_actionbar
