#include "engine/toolkit/library/tree_view.h"

// What a tree view offers by name.

namespace qn {

namespace {

using Text = const std::optional<std::string>&;

/// An operation without a result that gives the tree instead, so that a script can go on:
/// `tree:setMargin(0):setup(..)`.
template <auto Operation>
constexpr auto chained = nullptr;
template <class... A, void (TreeView::*Operation)(A...)>
constexpr auto chained<Operation> = +[](TreeView& tree, A... arguments) {
  (tree.*Operation)(std::forward<A>(arguments)...);
  return &tree;
};

TreeItem itemOf(const std::string& text, Text icon, std::function<void()> callback, Value content,
                const std::optional<Record>& flags) {
  return {text, icon, std::move(callback), std::move(content), flags.value_or(Record())};
}

}  // namespace

TreeItem TreeItem::ofValue(const Value& record) {
  const auto given = fromValue<Record>(record);
  TreeItem item =
      itemOf(fromValue<std::string>(given.get("text")), fromValue<std::optional<std::string>>(given.get("icon")),
             fromValue<std::function<void()>>(given.get("callback")), given.get("content"),
             fromValue<std::optional<Record>>(given.get(given.has("flags") ? "flags" : "flag")));
  if (given.has("subCategories")) item.subCategories = fromValue<std::vector<TreeItem>>(given.get("subCategories"));
  item.open = given.get("open");
  return item;
}

Class& TreeView::type() {
  constexpr auto contentOf = [](TreeView& tree, const Value& content) { return tree.contentWidget(content); };
  static Class c =
      Class::of<TreeView>("UITreeView", Widget::type())
          // Place and looks
          .operation("setup", chained<&TreeView::setup>)
          .operation("getMargin", [](TreeView& tree) { return tree.margin_; })
          .operation("setMargin", chained<&TreeView::setEntryMargin>)
          .property(
              "categorySpacing", [](TreeView& tree) { return tree.layout() ? tree.layout()->spacing : 0; },
              chained<&TreeView::setCategorySpacing>)
          .property(
              "subCategoryIndentation", [](TreeView& tree) { return tree.indentation_; },
              chained<&TreeView::setSubCategoryIndentation>)
          .property(
              "useSubCategoryIndentation", [](TreeView& tree) { return tree.isIndented_; },
              chained<&TreeView::setUseSubCategoryIndentation>)
          .operation("updateSubCategoryWidth",
                     [](TreeView& tree, Widget* category) {
                       if (const Ref<Category> found = tree.find(category)) tree.indent(*found);
                     })
          .operation("updateSubCategoryWidths", &TreeView::indentAll)

          // Contents
          .property(
              "contentWidget", [](TreeView& tree) { return tree.content_.get(); },
              [](TreeView& tree, Widget* content) {
                tree.content_ = content;
                return &tree;
              })
          .operation("setContentById",
                     [](TreeView& tree, const Value& id) {
                       if (const Ref<Widget> found = tree.contentWidget(id)) tree.content_ = Weak<Widget>(found);
                       return &tree;
                     })
          .operation("cacheWidget",
                     [](TreeView& tree, Text id, Widget* widget) {
                       if (id && widget) tree.known_[*id] = widget;
                       return &tree;
                     })
          .operation("clearWidgetCache",
                     [](TreeView& tree) {
                       tree.known_.clear();
                       return &tree;
                     })
          .operation("getWidgetById", contentOf)
          .operation("resolveContent", contentOf)
          .operation("findContentWidget", contentOf)
          .operation("displayContent", &TreeView::displayContent)
          .property("currentContent", [](TreeView& tree) { return tree.shown_.get(); })

          // Entries
          .operation("addCategory",
                     [](TreeView& tree, const std::string& text, Text icon, std::function<void()> callback,
                        Value content, std::optional<Record> flags) {
                       return &tree.addCategory(itemOf(text, icon, callback, content, flags));
                     })
          .operation("addSubCategory",
                     [](TreeView& tree, Widget& category, const std::string& text, Text icon,
                        std::function<void()> callback, Value content, std::optional<Record> flags) {
                       return &tree.addSubCategory(category, itemOf(text, icon, callback, content, flags));
                     })
          .operation("setupButton", &TreeView::setUpButton)
          .operation("createFromArray",
                     [](TreeView& tree, const std::vector<TreeItem>& items, std::optional<bool> clear) {
                       tree.createFromArray(items, clear.value_or(true));
                       return &tree;
                     })
          .operation("addCategoryOrSubCategory",
                     [](TreeView& tree, const std::string& category, Text sub, Value content,
                        std::function<void()> callback, Text icon, std::optional<int> position) {
                       if (position) position = std::max(*position, 1) - 1;
                       return &tree.addCategoryOrSubCategory(category, sub.value_or(""),
                                                             itemOf({}, icon, callback, content, {}), position);
                     })
          .property("categories", &TreeView::categories)
          .operation("getAllCategories", &TreeView::categories)
          .operation("clearCategories", chained<&TreeView::clearCategories>)
          .operation("enableOrDisableAllButtons", &TreeView::enableOrDisableAllButtons)
          .operation("removeCategoryOrSubCategory",
                     [](TreeView& tree, Text category, Text sub, bool destroy) {
                       return category && tree.removeCategoryOrSubCategory(*category, sub.value_or(""), destroy);
                     })
          .operation("repositionCategory",
                     [](TreeView& tree, Widget* category, int position) {
                       return tree.repositionCategory(category, std::max(position, 1) - 1);
                     })
          .operation("repositionSubCategory",
                     [](TreeView& tree, Widget* category, Widget* sub, int position) {
                       return tree.findSub(sub).first == tree.find(category) &&
                              tree.repositionSubCategory(sub, std::max(position, 1) - 1);
                     })
          .operation("findCategoryByName",
                     [](TreeView& tree, Text title) { return title ? tree.findCategoryByName(*title) : nullptr; })
          .operation("findSubCategoryByName",
                     [](TreeView& tree, Widget* category, Text title) {
                       return title ? tree.findSubCategoryByName(category, *title) : nullptr;
                     })

          // Opening and choosing
          .operation("openCategory", &TreeView::openCategory)
          .operation("closeCategory", &TreeView::closeCategory)
          .operation("toggleSubCategories",
                     [](TreeView& tree, Widget* category, bool on) {
                       if (const Ref<Category> found = tree.find(category)) tree.setOpen(*found, on);
                     })
          .operation("collapseAll", &TreeView::collapseAll)
          .operation("expandAll", &TreeView::expandAll)
          .property("openedCategory",
                    [](TreeView& tree) { return tree.opened_ ? tree.opened_->widget.get() : nullptr; })
          .property(
              "autoSelectFirstSubCategory", [](TreeView& tree) { return tree.autoSelectFirst_; },
              chained<&TreeView::setAutoSelectFirstSubCategory>)
          .operation("getCategoryAutoSelectFirstSubCategory",
                     [](TreeView&, Widget* category) { return category ? category->field(kAutoSelect) : Value(); })
          .operation("setCategoryAutoSelectFirstSubCategory",
                     [](TreeView& tree, Widget* category, std::optional<bool> on) {
                       if (category) category->setField(kAutoSelect, toValue(on));
                       return &tree;
                     })
          .operation("selectCategory", &TreeView::selectCategory)
          .operation("selectSubCategory", [](TreeView& tree, Widget*, Widget* sub) { tree.selectSubCategory(sub); })
          .operation("selectCategoryById", [](TreeView& tree, Text id) { return id && tree.selectById(*id); })
          .operation("selectSubCategoryById",
                     [](TreeView& tree, Text id, Text subId) { return id && subId && tree.selectById(*id, *subId); })
          .operation("findAndSelectSubCategoryByName",
                     [](TreeView& tree, Text category, Text sub) {
                       if (!category || !sub) return false;
                       // Several categories may have one title.
                       for (const Ref<Category>& each : tree.categories_)
                         if (Widget* found = each->title() == *category
                                                 ? tree.findSubCategoryByName(each->widget.get(), *sub)
                                                 : nullptr) {
                           tree.selectSubCategory(found);
                           return true;
                         }
                       return false;
                     })
          .operation("closeAllSubCategoryButtons", &TreeView::uncheckSubs)
          .property("selectedCategory", &TreeView::selectedCategory)
          .property("selectedSubCategory", &TreeView::selectedSubCategory)

          // Flags and filters
          .operation("getFlag", &TreeView::flag)
          .operation("hasFlag", [](TreeView& tree, Widget* entry,
                                   std::string_view name) { return !tree.flag(entry, name).isNone(); })
          .operation("addFlag", chained<&TreeView::addFlag>)
          .operation("removeFlag", chained<&TreeView::removeFlag>)
          .operation("clearFlags", chained<&TreeView::clearFlags>)
          .operation("filterByFlag", chained<&TreeView::filterByFlag>)
          .operation("filterByText", chained<&TreeView::filterByText>)
          .operation("filter",
                     [](TreeView& tree, const Record& by) {
                       const Value& flag = by.get("flag");
                       tree.flagFilter_ = {};
                       if (flag.isRecord())
                         tree.flagFilter_ = {flag.record().get("name").text(), flag.record().get("value")};
                       tree.filterByText(by.get("text").text());
                       return &tree;
                     })
          .operation("applyFilters", chained<&TreeView::applyFilters>)
          .operation("clearFilters", chained<&TreeView::clearFilters>);
  return c;
}

}  // namespace qn
