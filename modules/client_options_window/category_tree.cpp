/*
 * Shows the options pages as a two-level tree and reports which page's button was clicked. show()
 * compares the pages' keys with those of the last build, makes the widgets anew only when they
 * differ, and then updates visibility and highlighting. A click only emits chosen, so the
 * highlight moves when show() is called again with the new key.
 */
#include "modules/client_options_window/category_tree.h"

#include "engine/base/translate.h"

namespace qn::client_options_window {

void CategoryTree::show(const std::vector<OptionsPage>& pages, const std::string& chosenKey) {
  if (!std::ranges::equal(pages, keys_, {}, &OptionsPage::key)) build(pages);
  const auto chosenEntry = std::ranges::find(entries_, chosenKey, &Entry::key);
  for (const Entry& entry : entries_) {
    const bool isChosen = entry.key == chosenKey;
    const bool isOpen = chosenEntry != entries_.end() && chosenEntry->category == entry.category;
    const bool hasMore = entry.widget->children().size() > 1;
    entry.widget->setVisible(entry.isCategory || isOpen);
    Widget& button = entry.widget->find("Button");
    button.setChecked(isChosen);
    button.find("Title").setOn(isChosen);
    button.find("Arrow").setOn(isChosen);
    // A closed category with pages below it shows the arrow. Once one of them is chosen, the
    // category is open and the arrow stands at that page instead.
    button.find("Arrow").setVisible(isChosen || (hasMore && !isOpen));
  }
}

void CategoryTree::build(const std::vector<OptionsPage>& pages) {
  holder_->destroyChildren();
  entries_.clear();
  keys_.clear();
  int categories = 0;
  for (const OptionsPage& page : pages) {
    // Kept even for a page that gets no entry, since show() compares the full list.
    keys_.push_back(page.key());
    if (!page.title.empty()) continue;
    Widget& category = add(page, *holder_, ++categories);
    int position = 0;
    for (const OptionsPage& below : pages)
      if (below.category == page.category && !below.title.empty()) add(below, category, ++position);
  }
}

Widget& CategoryTree::add(const OptionsPage& page, Widget& parent, int position) {
  const bool isCategory = page.title.empty();
  const Ref<Widget> entry = Widget::createNeeded(isCategory ? "OptionsCategory" : "OptionsSubCategory", &parent);
  entry->setId(std::to_string(position));
  entry->find("Title").setText(tr(isCategory ? page.category : page.title));
  if (isCategory && !page.icon.empty()) entry->find("Icon").change(&ComputedStyle::image, Image::load(page.icon));
  connect(this, entry->find("Button").clicked, [this, key = page.key()] { chosen(key); });
  entries_.push_back({page.key(), page.category, isCategory, entry});
  return *entry;
}

}  // namespace qn::client_options_window
