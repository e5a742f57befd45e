#pragma once

#include "modules/game_cyclopedia/tab.h"
#include "modules/game_cyclopedia/tab/items/item_catalog.h"
#include "modules/game_cyclopedia/tab/items/item_detail.h"

namespace qn {
class ListView;
}

namespace qn::game_cyclopedia {

/// Every item that the market knows: by category or by a search, with the detail of one.
class ItemsTab : public Tab {
  OBJECT(ItemsTab)
 public:
  /// Lists the hits, and shows the item of that id among them; else the one of that very name; else the first.
  void showHits(const std::string& text, std::uint16_t wantedId = 0);
  /// Whether a description of this item that comes now answers the tab's own question.
  bool takesAnswer(std::uint16_t itemId);

 protected:
  void onShow(Widget& page) override;
  void onHide() override;

 private:
  void itemSearch(const std::string& text, bool clearTextEdit);
  void selectItemCategory(int id);
  void onCategoryChange();
  void resetFilters();
  void setFilter(const char* boxId, bool on);
  ItemFilter filter() const;
  void applyFilters();
  ListView& itemList() const;
  void fillRow(Widget& row, const ThingType& type) const;
  void showDetail(Ref<ThingType> type);

  std::multimap<std::uint16_t, std::int64_t> askedAt_;  // by item id

  // Of the page
  std::optional<ItemCatalog> catalog_;
  Ref<ItemDetail> detail_;
  std::optional<int> category_;
  std::string search_;      // while it is not empty, its hits are listed and not the category
  bool isSetting_ = false;  // the tab itself changes the controls
};

}  // namespace qn::game_cyclopedia
