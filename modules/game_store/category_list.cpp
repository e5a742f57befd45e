/*
 * Builds the store's category elements and keeps what is checked and unfolded in step with what is
 * open. An element's first child is its button and any further children are its sub-elements; the
 * helpers rely on that order. New categories start folded and unchecked. After that, one pass over
 * the whole list derives each state from the opened element alone, so nobody has to remember the
 * previous one.
 */
#include "modules/game_store/category_list.h"

#include "engine/base/translate.h"

namespace qn::game_store {
namespace {

Widget& addElement(Widget& parent, const char* style, const Category& category, ImageSource& images) {
  Widget& element = *Widget::createNeeded(style, &parent);
  element.setField("open", category.name);
  // Only the home category's title is translated; the field "open" keeps the plain name, by which
  // code can compare.
  buttonOf(element).find("Title").setText(category.name == kHome ? tr(kHome) : category.name);
  Widget& icon = buttonOf(element).find("Icon");
  if (category.icon == kHomeIcon)
    icon.change(&ComputedStyle::icon, Image::load("/game_store/images/icon-store-home"));
  else if (!category.icon.empty())
    images.setImagenHttp(icon, "/13/" + category.icon, true);
  return element;
}

/// The arrow points down where more can be unfolded, and at the page of what is checked.
void setChecked(Widget& element, bool isChecked, bool canUnfold) {
  buttonOf(element).setChecked(isChecked);
  Widget& arrow = buttonOf(element).find("Arrow");
  arrow.setOn(isChecked);
  arrow.setVisible(isChecked || canUnfold);
}

void setUnfolded(Widget& element, bool isUnfolded) {
  // The height is summed by hand: a button of 20 with three sub-elements of 20 gives 80 unfolded
  // and 20 folded.
  int height = buttonOf(element).height();
  for (const Ref<Widget>& sub : subElementsOf(element)) {
    sub->setVisible(isUnfolded);
    if (isUnfolded) height += sub->height();
  }
  element.setHeight(height);
  element.setField("opened", isUnfolded);
}

}  // namespace

Widget& buttonOf(const Widget& element) { return *element.children().at(0); }
std::string nameOf(const Widget& element) { return element.field("open").text(); }

std::vector<Ref<Widget>> subElementsOf(const Widget& element) {
  const auto& children = element.children();
  // Skips the button. Without children the range starts at the end, since a step beyond it would
  // be undefined.
  return {children.begin() + (children.empty() ? 0 : 1), children.end()};
}

Widget& addCategoryElement(Widget& list, const Category& category, ImageSource& images) {
  Widget& element = addElement(list, "storeCategory", category, images);
  element.setId(category.name);
  List records;
  for (const Category& sub : category.subCategories) {
    records.push_back(Record{{"name", sub.name}});
    addElement(element, "storeSubCategory", sub, images).setId(std::to_string(records.size()));
  }
  // The count must be read before the next line moves the records away.
  element.setField("subCategoriesSize", records.size());
  element.setField("subCategories", std::move(records));
  setUnfolded(element, false);
  setChecked(element, false, !category.subCategories.empty());
  return element;
}

void markOpened(Widget& list, const Widget* opened) {
  // Walks a copy, so changes to the list's children cannot disturb the loop.
  for (const Ref<Widget>& element : std::vector(list.children())) {
    const std::vector<Ref<Widget>> subs = subElementsOf(*element);
    const bool isOpened = element.get() == opened,
               isUnfolded = isOpened || (opened && opened->parent() == element.get());
    // Opening a category that has sub-categories checks the first of them, and the category's own
    // button stays unchecked.
    for (const Ref<Widget>& sub : subs)
      setChecked(*sub, sub.get() == opened || (isOpened && sub == subs.front()), false);
    setChecked(*element, isOpened && subs.empty(), !isUnfolded && !subs.empty());
    setUnfolded(*element, isUnfolded);
  }
}

}  // namespace qn::game_store
