#pragma once

#include "engine/base/event_loop.h"
#include "engine/game/thing.h"
#include "engine/toolkit/drag_source.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// Shows one item: a slot of the inventory or of a container, a price, a wish.
///
/// It holds an item of the game, or one of its own that was made from an id. What it counts may be more than one stack
/// can hold, such as the loot of a whole hunt.
class ItemView : public Widget, public DragSource {
  OBJECT(ItemView)
 public:
  Item* item() const { return item_.get(); }
  void setItem(Item* item);
  void clearItem() { setItem(nullptr); }
  /// 0 when it is empty. An id that the game data lacks is kept; a selectable view shows its number. The count stays
  /// for the next id, also one that was given to an empty view.
  int itemId() const { return item_ ? item_->id() : 0; }
  void setItemId(int id);
  std::int64_t itemCount() const;
  void setItemCount(std::int64_t count);
  int itemSubType() const { return item_ ? item_->subType() : 0; }
  void setItemSubType(int subType);
  /// Only the item has it: the badge of a slot is showTier's.
  int itemTier() const { return item_ ? item_->tier() : 0; }
  void setItemTier(int tier);
  /// All three at once, whatever it showed before. The count may be 0.
  void showItem(int id, std::int64_t count, int tier = 0);

  /// It only shows: nothing can be dragged from it, used or picked.
  bool isVirtual() const { return isVirtual_; }
  void setVirtual(bool on) { isVirtual_ = on; }

  /// The place in the game that it stands for, to which a dropped item is moved. Without one, its parent's field
  /// "slotPosition" counts.
  const std::optional<Position>& slotPosition() const { return slotPosition_; }
  void setSlotPosition(const std::optional<Position>& position) { slotPosition_ = position; }
  /// It takes a copy of a dropped item, which stays where it is.
  bool isSelectable() const { return isSelectable_; }
  void setSelectable(bool on) { isSelectable_ = on; }
  /// A click on a selectable one lets the player type id and count.
  bool isEditable() const { return isEditable_; }
  void setEditable(bool on) { isEditable_ = on; }

  bool isCountShown() const { return isCountShown_; }
  void setCountShown(bool on) { look(isCountShown_, on); }
  bool isDurationShown() const { return isDurationShown_; }
  void setDurationShown(bool on) { look(isDurationShown_, on); }
  bool areChargesShown() const { return areChargesShown_; }
  void setChargesShown(bool on) { look(areChargesShown_, on); }
  bool isMirrored() const { return isMirrored_; }
  void setMirrored(bool on) { look(isMirrored_, on); }
  /// Whether an enlarged picture is smoothed.
  bool isItemSmooth() const { return isSmooth_; }
  void setItemSmooth(bool on) { look(isSmooth_, on); }
  const std::string& itemShader() const { return shader_; }
  void setItemShader(const std::string& name) { look(shader_, name); }

  /// Its id, count, sub-type or tier is another one, or it was emptied. Handlers may change the view again, or end it.
  Signal<"onItemChange", ItemView&> itemChanged;

 protected:
  Rect clickArea(Point) const override { return rect(); }
  virtual void onItemChange() {}
  /// What stands in the corner of its item.
  virtual std::string numberText() const;
  void paintContent(Painter& painter) override;

 private:
  struct Shown {
    int id = 0, subType = 0, tier = 0;
    std::int64_t count = 0;
    friend bool operator==(const Shown&, const Shown&) = default;
  };
  Shown shown() const { return {itemId(), itemSubType(), itemTier(), itemCount()}; }
  void hold(Ref<Item> item, std::optional<std::int64_t> count = {});
  template <class T>
  void look(T& what, const T& to) {
    if (what == to) return;
    what = to;
    repaint();
  }

  Ref<Item> item_;
  std::optional<std::int64_t> count_;  // what the item itself cannot count; none: the item's own
  std::int64_t keptCount_ = 1;         // for the next id
  std::optional<Position> slotPosition_;
  bool isSelectable_ = false, isEditable_ = false;
  bool isVirtual_ = false, isCountShown_ = true, isDurationShown_ = false, areChargesShown_ = false;
  bool isMirrored_ = false, isSmooth_ = false;
  std::string shader_;
  Ref<Event> nextPhase_;
  ItemData data_;  // of the item when it was set: it may have changed since
  Shown shown_;
};

}  // namespace qn
