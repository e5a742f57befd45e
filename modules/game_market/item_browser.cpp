/*
 * Lets the player find an item to trade, by category, by name or by a redirect from elsewhere, and
 * keeps the filters beside the list. Category and search exclude each other: each handler drops
 * the other's choice, then listAgain() collects the rows that pass filters_ and showItems() hands
 * them to the list. Selecting a row writes its ware to state_.visit, which the window's callback
 * and state_.browse() follow. The widgets are set from filters_ by showFilters(), so a change goes
 * into filters_ first.
 */
#include "modules/game_market/item_browser.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/view/item_view.h"
#include "modules/game_market/offer_list.h"
#include "modules/game_market/wording.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_market {
namespace {

// Pairs each button's id with its flag. Clicks and showFilters() both go through this table, so a
// further on-off filter needs an entry here.
constexpr std::pair<const char*, bool Filters::*> kButtons[] = {{"levelButton", &Filters::levelButton},
                                                                {"vocButton", &Filters::vocButton},
                                                                {"oneButton", &Filters::oneButton},
                                                                {"twoButton", &Filters::twoButton}};
constexpr int kHighestClass = 4, kHighestTier = 10;

void showWare(ItemView& view, Ware ware, std::int64_t count) {
  view.showItem(ware.itemId, count, ware.tier);
  showTier(view, ware.tier);
}

}  // namespace

ItemBrowser::ItemBrowser(Object* owner, Widget& contentPanel, MarketState& state,
                         std::function<void()> selectionChanged)
    : owner_(owner),
      panel_(contentPanel),
      state_(state),
      filters_(state.sortButtons),
      selectionChanged_(std::move(selectionChanged)),
      categories_(panel_.find<ListView>("category")),
      items_(panel_.find<ListView>("itemList")),
      search_(panel_.find("searchText")),
      potionsButton_(panel_.find("getPotionsButton")),
      classes_(panel_.find<ComboBox>("classFilter")),
      tiers_(panel_.find<ComboBox>("tierFilter")) {
  categories_.setItems(categoryList(), &Category::id, [](Widget& row, const Category& category) {
    row.setId(category.label);
    row.setText(tr(category.label));
  });
  // Runs before the signals are connected, so this first clearing calls none of the handlers
  // below.
  reset();

  connect(owner, categories_.selectionChanged, [this] { onSelectChildCategory(); });
  connect(owner, items_.selectionChanged, [this] { onSelectChildItem(); });
  connect(owner, search_.textChanged, [this] { onSearchItem(); });
  connect(owner, panel_.find("lockerOnly").checkChanged, [this](bool checked) { toggleShowLockerOnly(checked); });
  // The flag is read at the click, and onSortMarketFields() sets the opposite of what it is given.
  for (const auto& button : kButtons)
    connect(owner, panel_.find(button.first).clicked,
            [this, button] { onSortMarketFields(button.first, filters_.*button.second); });
  for (ComboBox* box : {&classes_, &tiers_})
    connect(owner, box->optionChanged, [this, box] {
      // Boxes report their position counted from 1. Changes made while offerClassesAndTiers()
      // fills them are no choice of the player and are passed over.
      if (!isFillingOptions_) onSortMarketFields(box->id(), box->currentIndex() + 1);
    });
}

void ItemBrowser::reset() {
  leaveCategory();
  categories_.scrollTo(0);
  onClearSearch(true);
  resetClassAndTier();
  offerClassesAndTiers(false, false);
}

// What choose() needs to bring this view back; category 0 stands for none.
ItemBrowser::Choice ItemBrowser::choice() const {
  const Category* category = categories_.selected<Category>();
  return {filters_, category ? category->id : 0, search_.text(), state_.visit.selected};
}

// The steps have an order. Choosing a category resets class and tier, so the saved filters go in
// afterwards; the row can be selected only once the list is made again. After a redirect there is
// neither category nor search, so listAgain() leaves the rows of that item standing. An item no
// longer in the catalogue is not selected.
void ItemBrowser::choose(const Choice& choice) {
  ThingType* type = choice.item ? state_.catalogue.typeOf(choice.item->itemId) : nullptr;
  if (choice.category)
    categories_.selectKey(choice.category);
  else if (!choice.search.empty())
    search_.setText(choice.search);
  else if (type)
    onShowRedirect(*type);
  filters_ = choice.filters;
  showFilters();
  listAgain();
  if (type) items_.selectKey(Row{type, choice.item->tier}.key());
}

// What is listed

void ItemBrowser::onSelectChildCategory() {
  const Category* category = categories_.selected<Category>();
  const int id = category ? category->id : 0;
  potionsButton_.setVisible(id == static_cast<int>(MarketCategory::Potions));
  // No category means that leaveCategory() was called, by a search for instance. Going on would
  // erase the text the player is typing.
  if (id == 0) return;
  // The one-hand and two-hand choice survives a change between categories that both have it, and
  // is dropped otherwise.
  onClearSearch(!hasHandFilter(id));
  for (const char* button : {"oneButton", "twoButton"}) panel_.find(button).setEnabled(hasHandFilter(id));
  resetClassAndTier();
  offerClassesAndTiers(hasClassFilter(id), hasClassFilter(id));
  listAgain();
}

void ItemBrowser::leaveCategory() { categories_.select({}); }

// A blank text just empties the list. Otherwise the category must go before listAgain(), which
// prefers it to the search.
void ItemBrowser::onSearchItem() {
  clearItems();
  if (trim(search_.text()).empty()) return;
  leaveCategory();
  offerClassesAndTiers(true, true);
  listAgain();
}

// Lists one item in each of its tiers, without asking the filters: class 2 gives rows for tiers 0,
// 1 and 2, class 4 gives eleven. The first row, tier 0, is then selected. An item that is not
// traded leaves the list empty.
void ItemBrowser::onShowRedirect(const ThingType& item) {
  leaveCategory();
  clearItems();  // so that the offers are asked for anew, also when it is selected already
  offerClassesAndTiers(true, filters_.tierFilter > 0);
  std::vector<Row> rows;
  if (ThingType* type = state_.catalogue.typeOf(item.id()))
    for (int tier = 0; tier <= highestTier(*type); ++tier) rows.push_back({type, static_cast<std::uint8_t>(tier)});
  showItems(std::move(rows));
  items_.select(0);
}

void ItemBrowser::onClearSearch(bool clearHands) {
  search_.setText({}, true);
  clearItems();
  if (clearHands) onClearHandFilter();
}

// A category comes before the search text. With neither, the list stays as it is, so pressing a
// filter after onShowRedirect() does not wipe its rows.
void ItemBrowser::listAgain() {
  std::vector<Row> rows;
  if (const Category* category = categories_.selected<Category>()) {
    addPassing(category->id, "", rows);
  } else if (const std::string search = toLower(trim(search_.text())); !search.empty()) {
    // Just the server's categories are searched: the window's weapon groups hold the same entries
    // and would list them twice. Results stand category by category, by name within each.
    for (int each = 1; each <= Catalogue::kLastServerCategory; ++each) addPassing(each, search, rows);
  } else {
    return;
  }
  showItems(std::move(rows));
  if (const auto index = items_.selectedIndex()) items_.scrollTo(*index);
}

// Adds nothing while there is no local player, as level and vocation are needed. An empty search
// is found in every name, which is how a whole category is listed.
void ItemBrowser::addPassing(int category, std::string_view search, std::vector<Row>& rows) const {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  for (const Catalogue::Entry* entry : state_.catalogue.itemsOf(category)) {
    if (entry->lowerName.find(search) == std::string::npos) continue;
    if (!checkSortMarketOptions(*entry->type, filters_, player->values().level, player->vocation())) continue;
    // Of his own things he sees each tier, unless he asks for a certain one.
    const int first = filters_.tierFilter, last = first || !filters_.showLockerOnly ? first : highestTier(*entry->type);
    // For a class 4 item with tier filter 0, the locker view tries tiers 0 to 10 and keeps those
    // he has; without it, tier 0 alone is listed. A tier filter of 3 tries just tier 3 in both
    // cases.
    for (int tier = first; tier <= last; ++tier) {
      Row row{entry->type, static_cast<std::uint8_t>(tier)};
      if (!filters_.showLockerOnly || state_.getDepotItemCount(row.ware()) > 0) rows.push_back(std::move(row));
    }
  }
}

void ItemBrowser::showItems(std::vector<Row> rows) {
  // The list keeps this function and may call it later, so it carries its own copy of owner_ and
  // tests it before touching the browser.
  const auto fill = [this, owner = owner_](Widget& row, const Row& item) {
    if (owner) fillRow(row, item);
  };
  items_.setItems(std::move(rows), &Row::key, fill, filters_);
}

void ItemBrowser::fillRow(Widget& row, const Row& item) const {
  const std::string& name = marketNameOf(*item.type);
  const std::int64_t count = state_.getDepotItemCount(item.ware());
  auto& view = row.find<ItemView>("item");
  showWare(view, item.ware(), count);
  view.setTooltip(countedName(count, name));
  showRarity(row.find("itemBackground"), item.type.get());
  // The grey cover is half opaque over what he has none of, and invisible otherwise.
  row.find("grayHover").change(&ComputedStyle::opacity, count > 0 ? 0.0 : 0.5);
  const std::string tier = item.tier > 0 ? "\n" + tr("Tier %d", item.tier) : "";
  row.find("name").setText(name + tier);
}

// Updates what the rows show. Which rows are listed is settled in listAgain(), not here.
void ItemBrowser::refresh() {
  items_.refresh();
  showSelectedItem();
}

// The selected item

void ItemBrowser::onSelectChildItem() {
  const Row* row = items_.selected<Row>();
  // Stored before the calls below, because showSelectedItem() reads the ware from there. With no
  // row selected it becomes empty.
  state_.visit.selected = row ? std::optional(row->ware()) : std::nullopt;
  showSelectedItem();
  selectionChanged_();
  state_.browse();
}

// When the catalogue does not know the ware, the texts turn into a hint on how to choose one.
void ItemBrowser::showSelectedItem() {
  const Ware ware = state_.visit.selected.value_or(Ware());
  const ThingType* type = state_.catalogue.typeOf(ware.itemId);
  const std::int64_t count = state_.available(ware);
  showWare(panel_.find<ItemView>("selectedItem"), ware, count);
  panel_.find("selectedName").setText(type ? marketNameOf(*type) : tr("No item selected."));
  panel_.find("selectedCount")
      .setText(type ? tr("You have %s", groupThousands(count)) : tr("Choose a category, or search by name."));
}

// Filters

void ItemBrowser::onSortMarketFields(const std::string& id, const Value& state) {
  // Turns a position counted from 1 into the option's value. For classes, 1 becomes -1 (any), 2
  // becomes 0 (none) and 6 becomes class 4; for tiers, 1 becomes 0 and 11 becomes 10. Clamping
  // keeps a box without a choice within range.
  if (id == "classFilter") filters_.classFilter = std::clamp(fromValue<int>(state), 1, kHighestClass + 2) - 2;
  if (id == "tierFilter") filters_.tierFilter = std::clamp(fromValue<int>(state), 1, kHighestTier + 1) - 1;
  // Both hand flags go off first, so that at most one is on. Since state still tells how the
  // pressed button stood, pressing a lit one leaves both off.
  if (id == "oneButton" || id == "twoButton") filters_.oneButton = filters_.twoButton = false;
  for (const auto& [button, flag] : kButtons)
    if (id == button) filters_.*flag = !state.isTrue();
  showFilters();
  listAgain();
}

void ItemBrowser::toggleShowLockerOnly(bool checked) {
  // Ends here when nothing changes, so showFilters() setting the same check box cannot start
  // another listing.
  if (std::exchange(filters_.showLockerOnly, checked) == checked) return;
  showFilters();
  listAgain();
}

// Disables the buttons as well; onSelectChildCategory() enables them again for a category whose
// items are held in the hands.
void ItemBrowser::onClearHandFilter() {
  filters_.oneButton = filters_.twoButton = false;
  for (const char* button : {"oneButton", "twoButton"}) panel_.find(button).setEnabled(false);
  showFilters();
}

void ItemBrowser::resetClassAndTier() {
  filters_.classFilter = -1;
  filters_.tierFilter = 0;
  showFilters();
}

void ItemBrowser::showFilters() {
  for (const auto& [button, flag] : kButtons) panel_.find(button).setChecked(filters_.*flag);
  panel_.find("lockerOnly").setChecked(filters_.showLockerOnly);
  classes_.setCurrentOptionByData(filters_.classFilter, true);
  tiers_.setCurrentOptionByData(filters_.tierFilter, true);
}

// A box is filled just when it is empty, so going from one category with classes to another does
// not rebuild it. Without the game feature both boxes are emptied and disabled, whatever the
// caller asks.
void ItemBrowser::offerClassesAndTiers(bool classes, bool tiers) {
  const bool hasTiers = session().hasFeature(Feature::GameThingUpgradeClassification);
  classes = classes && hasTiers;
  tiers = tiers && hasTiers;
  // Set around every change of the options: otherwise filling a box could count as a choice, alter
  // filters_ and list the items again.
  isFillingOptions_ = true;
  if (!classes) classes_.clearOptions();
  if (classes && classes_.options().empty()) {
    classes_.addOption(tr("All (class)"), -1);
    classes_.addOption(tr("None (class)"), 0);
    for (int each = 1; each <= kHighestClass; ++each) classes_.addOption(tr("Class %d", each), each);
  }
  if (!tiers) tiers_.clearOptions();
  if (tiers && tiers_.options().empty())
    for (int each = 0; each <= kHighestTier; ++each) tiers_.addOption(tr("Tier %d", each), each);
  isFillingOptions_ = false;
  classes_.setEnabled(classes);
  tiers_.setEnabled(tiers);
}

}  // namespace qn::game_market
