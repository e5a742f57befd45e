// Opening the window, and its list of weapons.

#include "engine/base/translate.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/item_view.h"
#include "modules/game_proficiency/perks.h"
#include "modules/game_proficiency/weapon_proficiency.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_proficiency {
namespace {

constexpr int kLookAgainMs = 300;
// Each row ties a button's id to the member it switches, so createWindow and toggleFilterOption
// can walk the same table.
constexpr std::pair<std::string_view, bool WeaponFilters::*> kFilterButtons[] = {
    {"levelButton", &WeaponFilters::levelButton},
    {"vocButton", &WeaponFilters::vocButton},
    {"oneButton", &WeaponFilters::oneButton},
    {"twoButton", &WeaponFilters::twoButton}};

// Null without a local player, so callers test the result before using it.
Item* itemInHand() {
  const LocalPlayer* player = session().localPlayer();
  return player ? player->inventoryItem(InventorySlot::Left) : nullptr;
}

/// Fist weapons have the weapon type 0, like items that are no weapons.
bool isWeapon(const Item* item) {
  // The second test lets fist weapons in: type 0 with a proficiency id above 0 passes, while 0 for
  // both does not.
  return item && (item->thingType().equipment().weaponType > 0 || item->thingType().equipment().proficiencyId > 0);
}

}  // namespace

void WeaponProficiency::createWindow() {
  if (hasUi()) return;
  Widget& window = loadUi("proficiency");
  window.hide();
  auto& categories = window.find<ComboBox>("classFilter");
  // The options are added before optionChanged is connected, so filling the box does not start
  // narrowItemList.
  for (const WeaponCategory& each : weaponCategories()) categories.addOption(tr(each.label), each.category);
  connect(&window, categories.optionChanged, [this] { narrowItemList(); });
  connect(&window, window.find("searchText").textChanged, [this] { narrowItemList(); });
  // reset() leaves filters_ alone, so a window made for a later game shows the buttons as they
  // were last set.
  for (const auto& [id, filter] : kFilterButtons) window.find(id).setOn(filters_.*filter);

  auto& list = window.find<ListView>("itemList");
  connect(&window, list.selectionChanged, [this](const Value& itemId) {
    // A selection of none is ignored and keeps selected_. When refreshItemList itself marks the
    // selected weapon, changeTo sees the same id and returns at once.
    const MarketItem* weapon = itemId.isNone() ? nullptr : findMarketItem(static_cast<int>(itemId.whole()));
    if (weapon) changeTo(*weapon);
  });
}

void WeaponProficiency::requestOpenWindow(Item* weapon) {
  ensureItemCache();
  // The given weapon comes first, then the one in the left hand, then firstItemRequested_. The
  // cache has to exist by now because createItemCache may fill that last fallback.
  const Ref<Item> target = isWeapon(weapon)         ? weapon
                           : isWeapon(itemInHand()) ? itemInHand()
                                                    : firstItemRequested_.get();
  // The flag lets the question about all weapons go out once; reset() clears it for the next game.
  if (!std::exchange(allProficiencyRequested_, true)) {
    Training::askAboutAll();
    firstItemRequested_ = weapon;
  }
  createWindow();
  isSettingUp_ = true;
  ui().find<ComboBox>("classFilter")
      .setCurrentOption(tr(getWeaponCategoryString(target ? target->thingType().equipment().weaponType : kWeaponsAll)),
                        true);
  isSettingUp_ = false;
  const MarketItem* listed = target ? findMarketItem(target->id()) : nullptr;
  // In a closed window the weapon is selected before show(), so autoSelectItem finds selected_ set
  // and the changeTo below returns at once. In an open one only changeTo acts, as it may have to
  // ask about pending choices.
  if (listed && !isOpen()) selectItem(*listed);
  show();
  if (listed) changeTo(*listed);
}

void WeaponProficiency::show() {
  ensureItemCache();
  createWindow();
  // Emptying the search would otherwise run narrowItemList through textChanged; the list is
  // narrowed once, further down.
  isSettingUp_ = true;
  ui().find("searchText").setText("");
  isSettingUp_ = false;
  showOnTop(ui());
  if (button_) button_->setOn(true);
  for (const char* id : {"highlight", "brightButton"})
    if (Widget* glow = button_ ? button_->childById(id) : nullptr) glow->hide();
  // This has to follow showOnTop, because autoSelectItem does nothing until the window is open,
  // and precede narrowItemList, which marks the selected weapon.
  autoSelectItem();
  narrowItemList();
  auto& list = ui().find<ListView>("itemList");
  if (const auto index = list.selectedIndex()) list.scrollTo(*index);
}

void WeaponProficiency::autoSelectItem() {
  if (!isOpen() || selected_) return;
  // A held item that is not in the weapon list counts as none, and the weapon with the most
  // experience is taken instead.
  const MarketItem* inHand = itemInHand() ? findMarketItem(itemInHand()->id()) : nullptr;
  if (inHand) return selectItem(*inHand);
  if (const std::vector<const MarketItem*> all = sorted(kWeaponsAll); !all.empty()) selectItem(*all.front());
}

void WeaponProficiency::selectListed(int itemId) {
  // This goes straight to selectItem, which clears pending choices without the question that
  // changeTo asks.
  if (const MarketItem* weapon = findMarketItem(itemId)) selectItem(*weapon);
  refreshItemList();
}

// All weapons

void WeaponProficiency::createItemCache() {
  // A new list invalidates the pointers that findMarketItem and sorted() gave out. selected_ is a
  // copy and stays valid.
  itemList_ = findWeapons();
  if (!firstItemRequested_ && !itemList_->empty()) firstItemRequested_ = itemList_->front().displayItem;
}

void WeaponProficiency::ensureItemCache() {
  if (!itemList_) createItemCache();
}

const MarketItem* WeaponProficiency::findMarketItem(int itemId) const {
  if (!itemList_) return nullptr;
  // All original ids are tried before any display id: if one weapon is displayed as 7 and another
  // has the original id 7, then 7 finds the latter.
  for (int MarketItem::*id : {&MarketItem::originalId, &MarketItem::displayId})
    if (const auto found = std::ranges::find(*itemList_, itemId, id); found != itemList_->end()) return &*found;
  return nullptr;
}

std::vector<const MarketItem*> WeaponProficiency::sorted(int category) const {
  if (!itemList_) return {};
  std::vector<std::pair<std::int64_t, const MarketItem*>> ranked;  // among equals the earlier one has the earlier name
  for (const MarketItem& weapon : *itemList_)
    if (category == kWeaponsAll || weapon.marketData.category == category)
      ranked.emplace_back(-training_.of(weapon.originalId).exp, &weapon);
  std::ranges::sort(ranked);
  std::vector<const MarketItem*> weapons;
  for (const auto& [rank, weapon] : ranked) weapons.push_back(weapon);
  return weapons;
}

// Those that are listed

void WeaponProficiency::toggleFilterOption(Widget* button) {
  for (const auto& [id, filter] : kFilterButtons) {
    if (!button || button->id() != id) continue;
    filters_.*filter = !(filters_.*filter);
    // Both can be on only just after one of them was switched on, so the other is cleared: with
    // oneButton on, pressing twoButton leaves only twoButton.
    if (filters_.oneButton && filters_.twoButton) (id == "oneButton" ? filters_.twoButton : filters_.oneButton) = false;
  }
  if (!button || !hasUi()) return;
  for (const auto& [id, filter] : kFilterButtons) ui().find(id).setOn(filters_.*filter);
  narrowItemList();
}

void WeaponProficiency::narrowItemList() {
  if (isSettingUp_ || !hasUi()) return;
  // With the old order forgotten, refreshItemList cannot hold it under the pointer, so a changed
  // filter shows its result at once.
  listed_.clear();
  refreshItemList();
}

void WeaponProficiency::refreshItemList() {
  isListStale_ = false;
  if (!hasUi()) return;
  const ComboBox::Option* category = ui().find<ComboBox>("classFilter").currentOption();
  const std::string search = ui().find("searchText").text();
  const int wanted = category ? static_cast<int>(category->data.whole()) : kWeaponsAll;
  std::vector<int> listed;
  for (const MarketItem* weapon : sorted(wanted))
    if (filters_.pass(*weapon) && matchesSearch(weapon->marketData.name, search)) listed.push_back(weapon->originalId);

  auto& list = ui().find<ListView>("itemList");
  // What the player is about to click on stays under his pointer.
  if (listed != listed_ && list.isHovered() && std::ranges::is_permutation(listed, listed_)) {
    // With 3, 5, 8 shown and 5, 3, 8 due, the old order stays while the pointer is on the list,
    // and another look follows. If a weapon has come or gone, the new list is taken immediately.
    listed = listed_;
    scheduleNamed(
        "sort", [this] { refreshItemList(); }, kLookAgainMs);
  }
  listed_ = listed;
  // The mark is sought in the order really shown: weapon 5 in 3, 5, 8 gives index 1. A selected
  // weapon that is filtered out gives an empty index.
  const auto marked = std::ranges::find(listed, selected_ ? selected_->originalId : 0);
  const ListView::Index index = marked == listed.end() ? ListView::Index() : marked - listed.begin();
  // The box gets its weapon by id when it is filled, so no pointer into itemList_ is kept.
  const auto fill = [self = Weak<WeaponProficiency>(this)](Widget& box, int itemId) {
    if (const MarketItem* weapon = self->findMarketItem(itemId)) self->fillBox(box, *weapon);
  };
  list.setItems(listed, std::identity(), fill, wanted, search, filters_);
  if (list.selectedIndex() != index) list.select(index);
  ui().find("noWeapons").setVisible(listed.empty());
}

void WeaponProficiency::fillBox(Widget& box, const MarketItem& weapon) const {
  auto& view = box.find<ItemView>("item");
  view.setItem(weapon.displayItem.get());
  showRarity(view, weapon.displayItem.get());
  box.setTooltip(weapon.marketData.name);

  const ProficiencyLadder ladder = ladderOf(data_, weapon.facts());
  const std::int64_t experience = training_.of(weapon.originalId).exp;
  const int level = ladder.levelAt(experience);
  const Ref<Image> picture =
      Image::load(proficiencyImage(ladder.isMastered(experience) ? "icon-star-tiny-gold" : "icon-star-tiny-silver"));
  Widget& stars = box.find("starsBackground");
  // Stars are added but not removed: a box with five stars that now shows level 3 keeps all five
  // and hides the last two.
  for (auto made = std::ssize(stars.children()); made < level; ++made) Widget::createNeeded("MiniStar", &stars);
  for (int place = 0; const Ref<Widget>& star : std::vector(stars.children())) {
    star->change(&ComputedStyle::image, picture);
    star->setVisible(place++ < level);
  }
}

}  // namespace qn::game_proficiency
