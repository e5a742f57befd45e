#pragma once

#include "modules/game_store/image_source.h"
#include "modules/game_store/offers.h"

namespace qn::game_store {

// The elements of the category list. A category's id is its name, a sub-category's its place from 1; both have their
// name in the field "open".

Widget& addCategoryElement(Widget& list, const Category& category, ImageSource& images);
/// Checks this element, unfolds it or the category around it, and folds all others; all of them without one.
void markOpened(Widget& list, const Widget* opened);

Widget& buttonOf(const Widget& element);
std::string nameOf(const Widget& element);
/// None for a sub-category.
std::vector<Ref<Widget>> subElementsOf(const Widget& element);

}  // namespace qn::game_store
