/*
 * Builds the tree of categories from nested rows and marks the selected one. A row's first child
 * is its button, and a second one, if there is one, is the panel for its subcategories. Titles
 * serve as ids, so a parent's row must be added before those of its children.
 */
#include "modules/game_shop/category_tree.h"

#include "engine/base/translate.h"
#include "modules/game_shop/catalogue.h"

namespace qn::game_shop {
namespace {

constexpr int kIconSize = 13;

// By index, not by id, since the rows' ids are titles from the server.
Widget& buttonOf(const Widget& row) { return *row.children().at(0); }
Widget* panelOf(const Widget& row) { return row.children().size() > 1 ? row.children()[1].get() : nullptr; }

}  // namespace

void addCategoryRow(Widget& list, const Category& category) {
  Widget* parent = category.parent ? &needed(list.childById(*category.parent)) : nullptr;
  const Ref<Widget> row =
      Widget::create(parent ? "ShopSubCategory" : "ShopCategory", parent ? panelOf(*parent) : &list);
  row->setId(category.title);
  Widget& button = buttonOf(*row);
  // Only the search category's title is translated, and only on the button; the id stays as it is,
  // so lookups by title still work.
  button.setText(category.title == kSearchResults ? tr(kSearchResults) : category.title);
  // The icons lie side by side in one picture: iconId 2 starts at x = 26.
  button.find("icon").change(&ComputedStyle::imageClip, Rect{category.iconId * kIconSize, 0, kIconSize, kIconSize});
  if (parent) buttonOf(*parent).find("arrow").show();
}

// A category with subcategories passes the selection on to the first of them.
std::string titleSelectedBy(const Widget& row) {
  const Widget* panel = panelOf(row);
  return panel && !panel->children().empty() ? panel->children().front()->id() : row.id();
}

void markCategory(Widget& list, const std::optional<std::string>& selected) {
  for (const Ref<Widget>& row : std::vector(list.children())) {
    Widget &button = buttonOf(*row), &panel = needed(panelOf(*row));
    const bool isUnfolded = selected && panel.childById(*selected);
    int height = 0;
    for (const Ref<Widget>& subRow : std::vector(panel.children())) {
      buttonOf(*subRow).setChecked(subRow->id() == selected);
      buttonOf(*subRow).find("arrow").setVisible(subRow->id() == selected);
      height += subRow->height();
    }
    button.setChecked(row->id() == selected);
    // The arrow hints at hidden subcategories, so it goes once they are unfolded.
    button.find("arrow").setVisible(!isUnfolded && !panel.children().empty());
    panel.setVisible(isUnfolded);
    // With a button of 20 and three subcategories of 20, the row is 80 high unfolded and 20
    // folded.
    row->setHeight(button.height() + (isUnfolded ? height : 0));
  }
}

}  // namespace qn::game_shop
