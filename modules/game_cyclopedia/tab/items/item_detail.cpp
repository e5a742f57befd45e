/*
 * Shows one item of the cyclopedia and lets the player change its value and the lists it is on.
 * show() fills in what is known locally; the description follows when the server's answer reaches
 * loadItemDetail. Edits go to ItemValues or QuickLoot, whose signals lead back to showItemPrice
 * and showLists, so the controls also follow changes made elsewhere. While these two write to the
 * controls, isSetting_ keeps the edit handlers quiet.
 */
#include "modules/game_cyclopedia/tab/items/item_detail.h"

#include "engine/base/scoped_flag.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/tab/items/item_catalog.h"
#include "modules/game_quickloot/quick_loot.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_cyclopedia {
namespace {

// Replaces the former lines and returns to the top, since the scroll position belonged to another
// text.
void showLines(Widget& box, const char* style, const std::vector<std::string>& lines) {
  Widget& list = box.find("List");
  list.destroyChildren();
  box.find<ScrollBar>("scrollBar").setValue(0);
  for (const std::string& line : lines) Widget::createNeeded(style, &list)->setText(line);
}

}  // namespace

ItemDetail::ItemDetail(Widget& page, ItemValues& values) : page_(&page), values_(&values) {
  // The object reads its widgets through page_, so it must not outlive the page.
  connect(this, page.destroyed, [this] { destroy(); });
  connect(this, Session::heard<event::ItemDetail>(),
          [this](const event::ItemDetail& detail) { loadItemDetail(detail.item, detail.descriptions); });
  // Inspections are also made for other purposes; the type sorts those out. Both kinds of message
  // end in the same method.
  connect(this, Session::heard<event::InspectionObject>(), [this](const event::InspectionObject& inspection) {
    if (inspection.inspectionType == InspectionType::Cyclopedia)
      loadItemDetail(inspection.item, inspection.descriptions);
  });
  connect(this, values.valueChanged, [this] { showItemPrice(); });
  connect(this, values.trackingChanged, [this] { showLists(); });
  // QuickLoot may not be loaded, so it is looked up at each use and tested for null.
  if (auto* loot = loaded<QuickLoot>()) connect(this, loot->listsChanged, [this] { showLists(); });

  connect(this, find("OwnValueEdit").textChanged, [this] { onChangeCustomPrice(); });
  // One of the two sources is always checked: a click on that one changes nothing.
  for (const bool isMarket : {false, true})
    onCheck(isMarket ? "MarketCheck" : "NpcBuyCheck", [this, isMarket](bool checked) {
      // Unchecking stores nothing. showItemPrice then sets both boxes from the stored choice,
      // which checks the box again that the click had just cleared.
      if (checked) values_->setPrefersMarket(itemId(), isMarket);
      showItemPrice();
    });
  onCheck("TrackCheck", [this](bool checked) {
    checked ? values_->addToDropTracker(itemId()) : values_->removeFromDropTracker(itemId());
  });
  onCheck("quickLootCheck", [this](bool checked) {
    if (auto* loot = loaded<QuickLoot>()) checked ? loot->addLootList(itemId()) : loot->removeLootList(itemId());
  });
}

void ItemDetail::onCheck(const char* id, std::function<void(bool)> handler) {
  connect(this, find(id).checkChanged, [this, handler](Widget&, bool checked) {
    if (type_ && !isSetting_) handler(checked);
  });
}

// type_ is set first because itemId() and the parts below read it. The description is emptied at
// once, so that of the former item does not stand under the new name; ItemsTab::showDetail sends
// the request for the new one.
void ItemDetail::show(Ref<ThingType> type) {
  type_ = std::move(type);
  find("EmptyLabel").hide();
  find("InfoBase").show();
  auto& sprite = find("SelectedItem").find<ItemView>("Sprite");
  sprite.setItemId(itemId());
  showRarity(sprite, type_.get());
  find("selectedName").setText(type_->cyclopediaName());
  showLines(find("DetailsBase"), "ItemDescriptionLine", {});
  showTraders();
  showItemPrice();
  showLists();
}

void ItemDetail::loadItemDetail(const ItemData& item, const std::vector<event::Description>& descriptions) {
  if (!type_ || item.id != itemId()) return;  // the player has gone on meanwhile
  std::vector<std::string> lines;
  // A key "Weight" with the value "5 oz" gives "Weight: 5 oz"; without a key the value stands
  // alone.
  for (const auto& [key, value] : descriptions) lines.push_back(key.empty() ? value : key + ": " + value);
  // The class comes from the item type and not from the answer; 0 means none and adds no line.
  if (const int number = type_->equipment().classification) lines.push_back(tr("Classification: %d", number));
  showLines(find("DetailsBase"), "ItemDescriptionLine", lines);
}

// The sides are crossed: what traders sell is what the player can buy, and the other way round.
void ItemDetail::showTraders() {
  const SaleLines lines = formatSaleData(type_->npcSales());
  showLines(find("BuyBase"), "ItemTraderLine", lines.selling);
  showLines(find("SellBase"), "ItemTraderLine", lines.buying);
}

void ItemDetail::showItemPrice() {
  if (!type_) return;
  // Writing to the controls sends the same signals as the player's own edits. Without the flag,
  // showing a price would store it as if it had been typed.
  const ScopedFlag setting(isSetting_);
  const std::uint16_t id = itemId();
  const auto own = values_->ownPrice(id);
  const std::uint32_t value = values_->getCurrentItemValue(id);
  find("MarketGoldPriceBase").find("Value").setText(groupThousands(ItemValues::getMarketOfferAverages(id)));
  // No own price leaves the field empty, which typedPrice reads as none again. An own price of 0
  // is shown as "0" and so stays a different thing.
  find("OwnValueEdit").setText(own ? std::to_string(*own) : "");
  find("NpcBuyCheck").setChecked(!values_->prefersMarket(id));
  find("MarketCheck").setChecked(values_->prefersMarket(id));
  find("ResultGoldBase").find("Value").setText(groupThousands(value));
  Widget& frame = find("ResultGoldBase").find("Rarity");
  // White is the rarity that gets no frame.
  frame.setVisible(rarityOf(value) != Rarity::White);
  showPriceFrame(frame, value);
}

void ItemDetail::showLists() {
  if (!type_) return;
  const ScopedFlag setting(isSetting_);
  find("TrackCheck").setChecked(values_->isInDropTracker(itemId()));
  const auto* loot = loaded<QuickLoot>();
  Widget& box = find("quickLootCheck");
  box.setVisible(loot != nullptr);
  if (!loot) return;
  // One box serves both loot lists; its caption tells which of them is active.
  box.setText(loot->activeList() == QuickLoot::Accepted ? tr("Loot when Quick Looting")
                                                        : tr("Skip when Quick Looting"));
  box.setChecked(loot->lootExists(itemId()));
}

void ItemDetail::onChangeCustomPrice() {
  // An emptied field passes on no price at all, a text without digits a price of 0.
  if (type_ && !isSetting_) values_->setOwnPrice(itemId(), typedPrice(find("OwnValueEdit").text()));
}

}  // namespace qn::game_cyclopedia
