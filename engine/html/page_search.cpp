/*
 * Finds widgets by walking the tree below a given one, each parent before its children. select()
 * reads the text as ":node-all", a plain "#id" or a list of CSS selectors, and hands what matches
 * to a callback that ends the walk by answering true.
 */
#include <algorithm>

#include "engine/html/element.h"
#include "engine/html/html_page.h"
#include "engine/toolkit/secret_text.h"

// Finding the elements of a page by selector.

namespace qn {

Value shownItem(const Widget& widget) {
  const PageElement* element = PageElement::of(widget);
  return element && element->row && !element->row->values.empty() ? element->row->values[0] : Value();
}

namespace {

template <class F>
bool walk(const Widget& in, const F& visit) {
  for (const Ref<Widget>& child : in.children())
    if (visit(*child) || walk(*child, visit)) return true;
  return false;
}

/// Calls the function with each widget that a selector means, until it answers true.
template <class F>
void select(const Widget& in, std::string_view text, const F& found) {
  if (text == ":node-all") return void(walk(in, found));
  // This short way compares widget ids directly, so it also finds widgets that are no page
  // elements.
  if (text.starts_with('#') && text.find_first_of(" .>:[,") == text.npos) {
    walk(in, [&](Widget& widget) { return widget.id() == text.substr(1) && found(widget); });
    return;
  }
  std::vector<Selector> selectors;
  try {
    selectors = Selector::parseList(text);
  } catch (const std::exception&) {
    return;
  }
  walk(in, [&](Widget& widget) {
    // Runs from the widget outwards. Ancestors that are no page elements are left out, but the
    // widget itself has to be one.
    std::vector<const ElementFacts*> branch;
    for (const Widget* w = &widget; w; w = w->parent())
      if (const PageElement* element = PageElement::of(*w))
        branch.push_back(element->facts);
      else if (w == &widget)
        return false;
    return std::ranges::any_of(selectors, [&](const Selector& selector) { return selector.matches(branch); }) &&
           found(widget);
  });
}

}  // namespace

Widget* findFirst(const Widget& in, std::string_view selector) {
  Widget* first = nullptr;
  auto take = [&](Widget& widget) { return (first = &widget); };
  select(in, trim(selector), take);
  // When the selector finds nothing or cannot be parsed, it is taken as the text of a widget.
  if (!first) walk(in, [&](Widget& widget) { return publicText(widget) == trim(selector) && take(widget); });
  return first;
}

std::vector<Widget*> findAll(const Widget& in, std::string_view selector) {
  std::vector<Widget*> all;
  select(in, trim(selector), [&](Widget& widget) {
    all.push_back(&widget);
    return false;
  });
  return all;
}

}  // namespace qn
