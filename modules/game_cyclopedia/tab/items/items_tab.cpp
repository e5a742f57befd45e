/*
 * Lists the items of a category or a search and shows the chosen one in an ItemDetail. Category,
 * search box and filter controls all end in showHits, which asks the catalog, fills the list and
 * decides which item to show. showDetail then draws that item and asks the server for its
 * description. Catalog and detail live from onShow to onHide. isSetting_ marks changes that the
 * code itself makes to the controls, so that their signals do not start another round.
 */
#include "modules/game_cyclopedia/tab/items/items_tab.h"

#include "engine/base/clock.h"
#include "engine/base/scoped_flag.h"
#include "engine/base/text.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/view/item_view.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_cyclopedia {
namespace {

constexpr const char* kFilterButtons[] = {"LevelButton", "VocationButton", "H1Button", "H2Button"};
constexpr int kHighestClass = 4;
// How long after a request takesAnswer still counts an inspection as asked for by this tab.
constexpr int kAnsweredWithinMs = 3000;

int idOf(const Ref<ThingType>& type) { return type->id(); }

}  // namespace

Class& ItemsTab::type() {
  // The filter operations do not filter themselves: they set the control, and its signal runs
  // applyFilters as after a click.
  static Class c =
      Class::of<ItemsTab>("ItemsTab", Tab::type())
          .operation("ItemSearch", &ItemsTab::itemSearch)
          .operation("selectItemCategory", &ItemsTab::selectItemCategory)
          .operation("applyFilters", &ItemsTab::applyFilters)
          .operation("vocationFilter", [](ItemsTab& tab, bool on) { tab.setFilter("VocationButton", on); })
          .operation("levelFilter", [](ItemsTab& tab, bool on) { tab.setFilter("LevelButton", on); })
          .operation("handFilter",
                     [](ItemsTab& tab, bool one, bool two) {
                       tab.setFilter("H1Button", one);
                       tab.setFilter("H2Button", two);
                     })
          .operation("classificationFilter",
                     [](ItemsTab& tab, int number) {
                       if (tab.isShown()) tab.page().find<ComboBox>("ItemFilter").setCurrentOptionByData(number);
                     })
          .operation("formatSaleData",
                     [](ItemsTab&, std::optional<std::vector<NpcSale>> sales) {
                       return formatSaleData(sales.value_or(std::vector<NpcSale>()));
                     })
          .operation("compareItems",
                     [](ItemsTab&, ThingType& a, ThingType& b) {
                       return toLower(a.cyclopediaName()) < toLower(b.cyclopediaName());
                     })
          .operation("hasHandedFilter", [](ItemsTab&, int id) { return hasHandedFilter(id); })
          .operation("hasClassificationFilter", [](ItemsTab&, int id) { return hasClassificationFilter(id); });
  return c;
}

void ItemsTab::onShow(Widget& page) {
  // The catalog and the detail must exist before a control can signal, because applyFilters reads
  // detail_ without a test.
  catalog_.emplace();
  detail_ = make<ItemDetail>(page, cyclopedia().items());

  auto& categories = page.find<ListView>("CategoryList");
  categories.setItems(std::vector(itemCategories().begin(), itemCategories().end()), &ItemCategory::id,
                      [](Widget& row, const ItemCategory& category) { row.setText(tr(category.name)); });
  connect(&page, categories.selectionChanged, [this] { onCategoryChange(); });
  connect(&page, itemList().selectionChanged, [this] {
    // showHits also selects a row, but decides by itself whether the detail needs to change.
    if (const auto* type = itemList().selected<Ref<ThingType>>(); type && !isSetting_) showDetail(*type);
  });
  // fillRow marks the names of tracked items, so the rows have to follow the tracker.
  connect(&page, cyclopedia().items().trackingChanged, [this] { itemList().refresh(); });

  connect(&page, page.find("SearchEdit").textChanged, [this](Widget&, const std::string& text, const std::string&) {
    if (!isSetting_) showHits(text);
  });
  for (const char* id : kFilterButtons) connect(&page, page.find(id).checkChanged, [this] { applyFilters(); });
  connect(&page, page.find<ComboBox>("ItemFilter").optionChanged, [this] { applyFilters(); });
  resetFilters();
  categories.focus();
}

void ItemsTab::onHide() {
  // detail_ is emptied before destroy() runs. askedAt_ is left alone, so takesAnswer still knows
  // the answers that are under way.
  if (detail_) std::exchange(detail_, nullptr)->destroy();
  catalog_.reset();
  category_.reset();
  search_.clear();
}

ListView& ItemsTab::itemList() const { return page().find("ItemListBase").find<ListView>("List"); }

void ItemsTab::fillRow(Widget& row, const ThingType& type) const {
  auto& sprite = row.find<ItemView>("Sprite");
  sprite.setItemId(type.id());
  showRarity(sprite, &type);
  Widget& name = row.find("Name");
  name.setText(type.cyclopediaName());
  name.setOn(cyclopedia().items().isInDropTracker(type.record().id));
}

// Categories and filters

void ItemsTab::selectItemCategory(int id) {
  if (isShown()) page().find<ListView>("CategoryList").selectKey(id);
}

void ItemsTab::onCategoryChange() {
  const auto* chosen = page().find<ListView>("CategoryList").selected<ItemCategory>();
  // Nothing is chosen while a search is shown. showHits sets this selection itself, and without
  // the flag that would reset the filters and wipe the search.
  if (!chosen || isSetting_) return;
  category_ = chosen->id;
  search_.clear();
  // Has to come before applyFilters, which reads the filters from the controls.
  resetFilters();
  applyFilters();
}

// Clears the search box, the hands and the class, and enables what the category supports. The
// vocation and level buttons stay as the player left them. Under the flag, the changes here do not
// rebuild the list one by one.
void ItemsTab::resetFilters() {
  const ScopedFlag setting(isSetting_);
  page().find("SearchEdit").setText({});
  for (const char* id : {"H1Button", "H2Button"}) {
    page().find(id).setChecked(false);
    page().find(id).setEnabled(category_ && hasHandedFilter(*category_));
  }

  auto& classes = page().find<ComboBox>("ItemFilter");
  classes.clearOptions();
  classes.addOption(tr("All (class)"), ItemFilter::kAnyClass);
  classes.setEnabled(category_ && hasClassificationFilter(*category_));
  // A disabled box still holds "All (class)" and nothing else, so filter() finds no class left
  // over from the category before.
  if (!classes.isEnabled()) return;
  classes.addOption(tr("None (class)"), ItemFilter::kNoClass);
  for (int number = 1; number <= kHighestClass; ++number) classes.addOption(tr("Class %d", number), number);
}

void ItemsTab::setFilter(const char* boxId, bool on) {
  if (isShown()) page().find(boxId).setChecked(on);
}

// Read from the controls at each call, so there is no second copy to keep in step. Vocation and
// level are those of the player at this moment, and there must be a local player.
ItemFilter ItemsTab::filter() const {
  const auto isChecked = [this](const char* id) { return page().find(id).isChecked(); };
  const LocalPlayer& player = needed(session().localPlayer());
  ItemFilter filter{.oneHanded = isChecked("H1Button"), .twoHanded = isChecked("H2Button")};
  if (isChecked("VocationButton")) filter.vocation = player.vocation();
  if (isChecked("LevelButton")) filter.level = player.values().level;
  if (const auto* option = page().find<ComboBox>("ItemFilter").currentOption())
    filter.classification = fromValue<int>(option->data);
  return filter;
}

void ItemsTab::applyFilters() {
  // Passes a copy of the search, as showHits takes a reference and writes search_ itself. The id
  // keeps the shown item selected if it passes the new filters.
  if (isShown() && !isSetting_) showHits(std::string(search_), detail_->itemId());
}

// The list

void ItemsTab::itemSearch(const std::string& text, bool clearTextEdit) {
  if (!isShown()) return;
  // If the box held text, clearing it runs showHits with an empty one, so the wanted search has to
  // follow and not go first.
  if (clearTextEdit) page().find("SearchEdit").setText({});
  showHits(text);
}

// With a text it lists the hits in the whole catalog, without one the chosen category, and with
// neither nothing. Which item gets selected is settled before the list is filled.
void ItemsTab::showHits(const std::string& text, std::uint16_t wantedId) {
  if (!isShown() || !catalog_) return;
  // Spaces alone are no search and lead back to the category.
  search_ = trim(text);
  const bool isSearch = !search_.empty();
  const ItemFilter filter = this->filter();
  ItemCatalog::Types types;
  if (isSearch)
    types = catalog_->search(search_, filter);
  else if (category_)
    types = catalog_->inCategory(*category_, filter);

  auto wanted = std::ranges::find(types, wantedId, idOf);
  // A search selects the wanted id, else the item with exactly this name, else the first hit. A
  // category selects only the wanted id, so opening one leaves the detail as it was.
  if (isSearch && wanted == types.end())
    wanted = std::ranges::find_if(
        types, [&](const auto& type) { return equalsIgnoringCase(type->cyclopediaName(), search_); });
  if (isSearch && wanted == types.end()) wanted = types.begin();
  // A reference of its own, since `types` is moved into the list below and `wanted` is of no use
  // after that.
  const Ref<ThingType> shown = wanted == types.end() ? nullptr : *wanted;
  {
    const ScopedFlag setting(isSetting_);
    // During a search no category is highlighted, but category_ keeps it, so emptying the search
    // box brings its items back.
    page().find<ListView>("CategoryList").selectKey(category_ && !isSearch ? Value(*category_) : Value());
    // Read before `types` is moved away. The hint stays hidden as long as neither a search nor a
    // category has been chosen.
    page().find("noItems").setVisible(types.empty() && (isSearch || category_));
    itemList().setItems(
        std::move(types), idOf, [this](Widget& row, const Ref<ThingType>& type) { fillRow(row, *type); }, category_,
        search_, filter);
    itemList().selectKey(shown ? Value(shown->id()) : Value());
  }
  // Outside the block, so the flag is down again. An item that is already shown is not drawn anew,
  // and no second request is sent for it.
  if (shown && detail_ && shown->id() != detail_->itemId()) showDetail(shown);
}

void ItemsTab::showDetail(Ref<ThingType> type) {
  // Taken before `type` is moved into the detail.
  const std::uint16_t id = type->record().id;
  detail_->show(std::move(type));
  askedAt_.emplace(id, clockMillis());
  session().send(request::InspectObject{InspectionType::Cyclopedia, id});
}

// True if the tab has asked for this item less than 3000 ms ago. A request made at 1000 still
// counts at 3999 and is dropped at 4000. The request found is used up, so a further answer for the
// item is not taken unless it was asked for again.
bool ItemsTab::takesAnswer(std::uint16_t itemId) {
  std::erase_if(askedAt_, [](const auto& asked) { return clockMillis() - asked.second >= kAnsweredWithinMs; });
  const auto asked = askedAt_.find(itemId);
  if (asked == askedAt_.end()) return false;
  askedAt_.erase(asked);
  return true;
}

}  // namespace qn::game_cyclopedia
