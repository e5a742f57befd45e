#pragma once

#include "engine/protocol/messages/inspection.h"
#include "engine/toolkit/widget.h"
#include "modules/game_cyclopedia/item_values.h"

namespace qn::game_cyclopedia {

/// The right side of the items tab: one item with its description, its traders, its value and the lists that it is on.
class ItemDetail : public Object {
 public:
  ItemDetail(Widget& page, ItemValues& values);

  /// Also asks the server for its description.
  void show(Ref<ThingType> type);
  /// 0 until one is shown.
  std::uint16_t itemId() const { return type_ ? type_->record().id : 0; }

 private:
  Widget& find(std::string_view id) const { return page_->find(id); }
  void loadItemDetail(const ItemData& item, const std::vector<event::Description>& descriptions);
  void showTraders();
  void showItemPrice();
  void showLists();
  void onChangeCustomPrice();
  /// The handler runs for what the player does to a shown item, and not while the controls are set.
  void onCheck(const char* id, std::function<void(bool checked)> handler);

  Weak<Widget> page_;
  Ref<ItemValues> values_;
  Ref<ThingType> type_;
  bool isSetting_ = false;
};

}  // namespace qn::game_cyclopedia
