/*
 * Builds, finds, reorders and removes the entries of a tree view. A category has two widgets under
 * the tree, its own and the container of its sub-categories; categories_ and each category's subs
 * hold the order, and the child widgets and the script field "subCategories" are brought in line
 * after a change. New entries pass through setUp and setUpButton, then have their clicks tied to
 * the select methods. Removing clears the selection that points at an entry before its widget is
 * destroyed, and forget() drops all state about entries and filters at once.
 */
#include "engine/toolkit/library/tree_view.h"

#include <algorithm>

#include "engine/toolkit/in_reach.h"

// How the entries of a tree view come and go.

namespace qn {

namespace {

constexpr int kSpacing = 20;
constexpr int kRoomForArrow = 20;

// Top and bottom keep what the style gave them.
void setSides(Widget& widget, int pixels) {
  Borders margin = widget.margin();
  margin.left = margin.right = pixels;
  widget.setMargin(margin);
}

// The target counts in the list as it is after the entry has been taken out, which makes it the
// entry's final index: in a, b, c, d, moving from 0 to 2 gives b, c, a, d. Too large a target
// means the end, a negative one the front. The entry is copied first, because erase destroys the
// element.
template <class T>
void moveEntry(std::vector<T>& list, std::size_t from, int to) {
  const T moved = list[from];
  list.erase(list.begin() + static_cast<std::ptrdiff_t>(from));
  list.insert(list.begin() + std::clamp<std::ptrdiff_t>(to, 0, static_cast<std::ptrdiff_t>(list.size())), moved);
}

}  // namespace

TreeView::TreeView() {
  setFocusable(false);
  setPhantom(true);
  setCategorySpacing(kSpacing);
}

void TreeView::setup(Widget* parent, Widget* content) {
  if (parent) {
    parent->addChild(this);
    setSize(parent->size());
  }
  // Without a content widget the one named earlier stays. The reference is weak, so the tree does
  // not keep the pages alive.
  if (content) content_ = Weak<Widget>(content);
}

void TreeView::setCategorySpacing(int pixels) {
  setLayout(std::make_shared<BoxLayout>(BoxLayout{.spacing = inReach(pixels), .fitChildren = true}));
}

// Finding

Ref<TreeView::Category> TreeView::find(const Widget* category) const {
  const auto found = std::ranges::find(categories_, category, [](const Ref<Category>& c) { return c->widget.get(); });
  // Null finds nothing, so the result of a failed search by name can be passed straight in.
  return category && found != categories_.end() ? *found : nullptr;
}

// Both halves are null when no sub-category has this widget, so callers need to test only the
// second.
std::pair<Ref<TreeView::Category>, Ref<TreeView::Entry>> TreeView::findSub(const Widget* subCategory) const {
  for (const Ref<Category>& category : categories_)
    for (const Ref<Entry>& sub : category->subs)
      if (sub->widget.get() == subCategory) return {category, sub};
  return {};
}

Ref<TreeView::Entry> TreeView::findEntry(const Widget* entry) const {
  if (const Ref<Category> category = find(entry)) return category;
  return findSub(entry).second;
}

std::vector<Widget*> TreeView::categories() const {
  std::vector<Widget*> all;
  for (const Ref<Category>& category : categories_) all.push_back(category->widget.get());
  return all;
}

std::vector<Widget*> TreeView::subCategories(const Widget* category) const {
  std::vector<Widget*> all;
  if (const Ref<Category> found = find(category))
    for (const Ref<Entry>& sub : found->subs) all.push_back(sub->widget.get());
  return all;
}

// Titles need not be unique; the first match in the present order wins.
Widget* TreeView::findCategoryByName(std::string_view title) const {
  for (const Ref<Category>& category : categories_)
    if (category->title() == title) return category->widget.get();
  return nullptr;
}

Widget* TreeView::findSubCategoryByName(const Widget* category, std::string_view title) const {
  if (const Ref<Category> found = find(category))
    for (const Ref<Entry>& sub : found->subs)
      if (sub->title() == title) return sub->widget.get();
  return nullptr;
}

// Adding

void TreeView::Category::listSubs() const {
  // The field holds a list made now, not a view of subs, so this has to be called after every
  // change to subs.
  List widgets;
  for (const Ref<Entry>& sub : subs) widgets.emplace_back(sub->widget.get());
  widget->setField("subCategories", std::move(widgets));
}

// Makes the id from the title, with each whitespace character turned into "_". If that is taken,
// numbers follow from 2: a second "Daily News" becomes "Daily_News_2", a third "Daily_News_3".
void TreeView::setUpButton(Widget& entry, const std::string& text, const std::optional<std::string>& icon) {
  std::string id = text;
  for (char& c : id)
    if (c == ' ' || (c >= '\t' && c <= '\r')) c = '_';
  // An id is free again once its widget is gone, since entries_ refers to widgets weakly. Ids
  // inside the entry count as taken too: a title "Button" gives "Button_2", so that it can't be
  // mixed up with the part that find("Button") looks for.
  const auto isTaken = [&](const std::string& wanted) {
    const auto owner = entries_.find(wanted);
    return (owner != entries_.end() && owner->second) || entry.descendantById(wanted);
  };
  std::string free = id;
  for (int number = 2; isTaken(free); ++number) free = id + "_" + std::to_string(number);
  entry.setId(free);
  entries_[free] = &entry;

  Widget& button = entry.find("Button");
  button.find("Icon").set("imageSource", toValue(icon));
  Widget& title = button.find("Title");
  title.setText(text);
  title.anchor(AnchorEdge::Right, "parent", AnchorEdge::Right);
  title.setMargin(&Borders::right, kRoomForArrow);
  // Stays hidden until addSubCategory adds the first sub-category. The style may leave the arrow
  // out.
  if (Widget* arrow = button.childById("Arrow")) arrow->hide();
}

// The item itself is not kept. Later reads, such as Entry::content() and flags(), go to these
// fields, so what scripts write there takes effect.
void TreeView::setUp(Entry& entry, const TreeItem& item) {
  setUpButton(*entry.widget, item.text, item.icon);
  entry.widget->setField("callback", toValue(item.callback));
  entry.widget->setField("content", item.content);
  entry.widget->setField("flags", item.flags);
}

Widget& TreeView::addCategory(const TreeItem& item) {
  const auto category = make<Category>();
  category->widget = Widget::createNeeded("TreeCategory", this);
  setSides(*category->widget, margin_);
  setUp(*category, item);
  category->container = Widget::createNeeded("SubCategoryContainer", this);
  // Hidden from the start, to agree with isOpen, which begins as false.
  category->container->hide();
  Widget& widget = *category->widget;
  widget.setField(kAutoSelect, item.flags.get(kAutoSelect));
  widget.setField("subCategoryContainer", Value(category->container.get()));
  category->listSubs();
  connect(this, category->button().clicked, [this, &widget] { selectCategory(&widget); });
  // Must come before the sub-categories are added: addSubCategory looks the category up in this
  // list and throws when it is not there.
  categories_.push_back(category);
  for (const TreeItem& sub : item.subCategories) addSubCategory(widget, sub);
  return widget;
}

// Throws std::runtime_error if the widget is not a category of this tree, before anything has been
// created.
Widget& TreeView::addSubCategory(Widget& category, const TreeItem& item) {
  const Ref<Category> in = find(&category);
  if (!in) throw std::runtime_error("\"" + category.id() + "\" is no category of this tree");
  const auto sub = make<Entry>();
  sub->widget = Widget::createNeeded("TreeSubCategory", in->container.get());
  Widget& widget = *sub->widget;
  // Without indentation a sub-category gets the same side margins as a category and the container
  // loses its border. With it, indent() below sets the container's left side instead.
  if (!isIndented_) {
    setSides(widget, margin_);
    in->container->change(&ComputedStyle::borderWidth, {});
  }
  setUp(*sub, item);
  // Asked before the push, so it holds for the first sub-category only.
  if (in->subs.empty()) {
    in->showArrow(true);
    in->pointArrow("down");
  }
  in->subs.push_back(sub);
  in->listSubs();
  indent(*in);
  connect(this, sub->button().clicked, [this, &widget] { selectSubCategory(&widget); });
  return widget;
}

void TreeView::createFromArray(const std::vector<TreeItem>& items, bool clearExisting) {
  if (clearExisting) clearCategories();
  // Nothing is chosen until every entry exists. The strong references keep the widgets alive while
  // choosing earlier ones runs callbacks.
  std::vector<std::pair<Ref<Widget>, Value>> opened;  // in the order in which they are chosen
  for (const TreeItem& item : items) {
    Widget& category = addCategory(item);
    const std::vector<Widget*> subs = subCategories(&category);
    // addCategory added the sub-categories in the order of the item's list, so the same index fits
    // both.
    for (std::size_t i = 0; i < subs.size(); ++i)
      if (item.subCategories[i].open.isTrue()) opened.emplace_back(subs[i], item.subCategories[i].open);
    if (item.open.isTrue()) opened.emplace_back(&category, item.open);
  }
  for (const auto& [entry, content] : opened) {
    if (find(entry.get()))
      selectCategory(entry.get());
    else
      selectSubCategory(entry.get());
    // Comes after the choice, so the content named by "open" replaces the one that the entry
    // itself would show. With several, the last in the list stays.
    displayContent(content);
  }
}

Widget& TreeView::addCategoryOrSubCategory(const std::string& category, const std::string& subCategory,
                                           const TreeItem& item, std::optional<int> position) {
  TreeItem named = item;
  Widget* in = findCategoryByName(category);
  if (!in) {
    named.text = category;
    in = &addCategory(subCategory.empty() ? named : TreeItem{.text = category, .icon = item.icon});
    if (position && subCategory.empty()) repositionCategory(in, *position);
    if (subCategory.empty()) return *in;
  }
  Widget* entry = subCategory.empty() ? in : findSubCategoryByName(in, subCategory);
  if (!entry) {
    named.text = subCategory;
    Widget& added = addSubCategory(*in, named);
    // A position counts only for an entry made here; one that was found stays where it is.
    if (position) repositionSubCategory(&added, *position);
    return added;
  }
  // An empty callback or content leaves the old one in place, and the icon and flags of a found
  // entry are not touched.
  if (item.callback) entry->setField("callback", toValue(item.callback));
  if (!item.content.isNone()) entry->setField("content", item.content);
  return *entry;
}

// Moving and removing

bool TreeView::repositionCategory(Widget* category, int position) {
  // An unknown or null widget makes find() return null, which is not in the list, so the answer is
  // false.
  const auto found = std::ranges::find(categories_, find(category));
  if (found == categories_.end()) return false;
  moveEntry(categories_, static_cast<std::size_t>(found - categories_.begin()), position);
  std::vector<Widget*> order;
  // Each container has to follow its own category directly. Moving B to the front of A, B gives B,
  // B's container, A, A's container.
  for (const Ref<Category>& each : categories_) {
    order.push_back(each->widget.get());
    order.push_back(each->container.get());
  }
  reorderChildren(order);
  return true;
}

bool TreeView::repositionSubCategory(Widget* subCategory, int position) {
  const auto [category, sub] = findSub(subCategory);
  if (!sub) return false;
  moveEntry(category->subs, static_cast<std::size_t>(std::ranges::find(category->subs, sub) - category->subs.begin()),
            position);
  category->listSubs();
  category->container->reorderChildren(subCategories(category->widget.get()));
  return true;
}

bool TreeView::removeCategoryOrSubCategory(const std::string& category, const std::string& subCategory,
                                           bool destroyContent) {
  const Ref<Category> in = find(findCategoryByName(category));
  if (!in) return false;
  // The content is read before the widget is destroyed, because it stands in a field of that
  // widget. Only content given as an object is destroyed; an id leaves its page alone.
  auto remove = [&](const Ref<Entry>& entry) {
    if (entry == selectedSub_) selectedSub_ = nullptr;
    if (destroyContent && entry->content().isObject()) entry->content().object()->destroy();
    entry->widget->destroy();
  };
  if (!subCategory.empty()) {
    const Ref<Entry> sub = findSub(findSubCategoryByName(in->widget.get(), subCategory)).second;
    if (!sub) return false;
    // Our own reference, sub, keeps the entry alive after it has left the list, so remove() can
    // still use it.
    std::erase(in->subs, sub);
    in->listSubs();
    remove(sub);
    if (in->subs.empty()) in->showArrow(false);
    return true;
  }
  // The tree lets go of the category first, so that neither the selection nor the list still leads
  // to it while its widgets are destroyed.
  if (in == selected_) selected_ = nullptr;
  if (in == opened_) opened_ = nullptr;
  std::erase(categories_, in);
  for (const Ref<Entry>& sub : in->subs) remove(sub);
  remove(in);
  in->container->destroy();
  return true;
}

void TreeView::clearCategories() {
  hideContent();
  // Walks a copy, so that a change to categories_ while widgets are being destroyed can't upset
  // the loop.
  for (const Ref<Category>& category : std::vector(categories_)) {
    category->container->destroy();
    category->widget->destroy();
  }
  forget();
}

// Also runs when the tree is destroyed. Letting go of the last reference to an entry empties its
// widget's "callback", which may hold that widget. Filters go too, but margins, indentation and
// the content widget stay for the next entries.
void TreeView::forget() {
  categories_.clear();
  selected_ = opened_ = nullptr;
  selectedSub_ = nullptr;
  flagFilter_ = {};
  textFilter_.clear();
  known_.clear();
  entries_.clear();
}

void TreeView::enableOrDisableAllButtons(bool on) {
  for (const Ref<Category>& category : categories_) {
    category->button().setEnabled(on);
    for (const Ref<Entry>& sub : category->subs) sub->button().setEnabled(on);
  }
}

// Indentation

void TreeView::indent(const Category& category) const {
  // While indentation is off, a new width is only remembered; setUseSubCategoryIndentation(true)
  // then applies it to all categories.
  if (!isIndented_) return;
  Borders padding = category.container->padding(), margin = category.container->margin();
  // Padding and margin add up: with the defaults 5 and 15 the margin is 20 and the padding 15, so
  // the inside begins 35 pixels in. The other sides are read first and written back unchanged.
  padding.left = indentation_;
  margin.left = margin_ + indentation_;
  category.container->setPadding(padding);
  category.container->setMargin(margin);
}

void TreeView::indentAll() const {
  for (const Ref<Category>& category : categories_) indent(*category);
}

void TreeView::setSubCategoryIndentation(int pixels) {
  indentation_ = inReach(pixels);
  indentAll();
}

void TreeView::setUseSubCategoryIndentation(bool on) {
  isIndented_ = on;
  indentAll();
}

}  // namespace qn
