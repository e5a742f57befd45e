#pragma once

#include <functional>
#include <map>
#include <optional>

#include "engine/toolkit/widget.h"

namespace qn {

/// An entry of a tree view, with all that is to be known when it is added.
struct TreeItem {
  std::string text;
  std::optional<std::string> icon;
  std::function<void()> callback;  // when it is chosen
  Value content;                   // the widget that it shows, or its id inside the content widget
  /// What filters ask for. "autoSelectFirstSubCategory" decides for one category what the tree decides for all.
  Record flags;
  std::vector<TreeItem> subCategories;
  Value open;  // chosen once the tree is built, and this content shown

  /// From a script's record of the same names.
  static TreeItem ofValue(const Value& record);
};

/// A list of categories, each of which may hold sub-categories; one of them is open at a time. Choosing an entry shows
/// its content, which lives elsewhere, in place of the one before.
///
///     tree.setup(&list, &pages);
///     tree.createFromArray({{.text = tr("News"), .content = "news"}, {.text = tr("Guides"), .subCategories = ...}});
///
/// Entries are known by their widgets. Their styles "TreeCategory" and "TreeSubCategory" give them a "Button" with an
/// "Icon", a "Title" and an "Arrow"; "SubCategoryContainer" holds a category's sub-categories. What an entry was given
/// stands in its widget's fields "callback", "content" and "flags", where scripts read and replace it.
class TreeView : public Widget {
  OBJECT(TreeView)
 public:
  TreeView();
  /// Puts it into a parent, at its size, and names what holds the contents; either may be none.
  void setup(Widget* parent, Widget* content);

  // Entries. Positions count from 0, in scripts from 1; what lies outside is the nearest end.

  Widget& addCategory(const TreeItem& item);
  Widget& addSubCategory(Widget& category, const TreeItem& item);
  void createFromArray(const std::vector<TreeItem>& items, bool clearExisting = true);
  /// The entry of these titles, made where it is missing; a callback and a content take the place of its own.
  Widget& addCategoryOrSubCategory(const std::string& category, const std::string& subCategory, const TreeItem& item,
                                   std::optional<int> position = {});
  bool repositionCategory(Widget* category, int position);
  bool repositionSubCategory(Widget* subCategory, int position);
  /// Without the second title, the whole category. Contents given as widgets may go with it.
  bool removeCategoryOrSubCategory(const std::string& category, const std::string& subCategory = {},
                                   bool destroyContent = false);
  void clearCategories();
  void enableOrDisableAllButtons(bool on);

  std::vector<Widget*> categories() const;
  std::vector<Widget*> subCategories(const Widget* category) const;
  Widget* findCategoryByName(std::string_view title) const;
  Widget* findSubCategoryByName(const Widget* category, std::string_view title) const;

  // Choosing

  /// As a click: an open category closes.
  void selectCategory(Widget* category);
  void selectSubCategory(Widget* subCategory);
  bool selectById(std::string_view category, std::string_view subCategory = {});
  Widget* selectedCategory() const { return selected_ ? selected_->widget.get() : nullptr; }
  Widget* selectedSubCategory() const { return selectedSub_ ? selectedSub_->widget.get() : nullptr; }
  void openCategory(Widget* category);
  void closeCategory(Widget* category);
  void collapseAll();
  /// The last one stays open.
  void expandAll();
  /// A widget, or the id of one inside the content widget. False when there is none: nothing is shown then.
  bool displayContent(const Value& content);

  // Flags and filters. A changed flag counts from the next filter on.

  Value flag(const Widget* entry, std::string_view name) const;
  void addFlag(Widget* entry, const std::string& name, const Value& value);
  void removeFlag(Widget* entry, std::string_view name);
  void clearFlags(Widget* entry);
  /// Shows the entries with this flag; without a value, with any.
  void filterByFlag(const std::string& name, const Value& value = {}, bool selectFirst = false);
  /// Shows the entries whose titles contain it, whole categories too.
  void filterByText(const std::string& text);
  void applyFilters();
  void clearFilters();

  // Looks

  void setCategorySpacing(int pixels);
  /// From its left and right edge to the entries that are added from now on.
  void setEntryMargin(int pixels) { margin_ = pixels; }
  void setSubCategoryIndentation(int pixels);
  void setUseSubCategoryIndentation(bool on);
  void setAutoSelectFirstSubCategory(bool on) { autoSelectFirst_ = on; }

 protected:
  void onDestroy() override { forget(); }

 private:
  struct Entry : RefCounted {
    Ref<Widget> widget;

    ~Entry() override {
      if (widget) widget->setField("callback", {});
    }  // which may well hold the widget
    const Value& content() const { return widget->field("content"); }
    Record flags() const { return widget->field("flags").plain().record(); }
    void callBack() const;
    Widget& button() const { return widget->find("Button"); }
    const std::string& title() const { return button().find("Title").text(); }
    void showArrow(bool on) const;
    void pointArrow(const char* direction) const;
  };
  struct Category : Entry {
    Ref<Widget> container;
    std::vector<Ref<Entry>> subs;
    bool isOpen = false;

    /// Tells scripts, as the field "subCategories".
    void listSubs() const;
  };

  static constexpr const char* kAutoSelect = "autoSelectFirstSubCategory";  // a category's flag and field

  Ref<Category> find(const Widget* category) const;
  /// A sub-category and the category that it is in.
  std::pair<Ref<Category>, Ref<Entry>> findSub(const Widget* subCategory) const;
  Ref<Entry> findEntry(const Widget* entry) const;

  void setUpButton(Widget& entry, const std::string& text, const std::optional<std::string>& icon);
  void setUp(Entry& entry, const TreeItem& item);
  void indent(const Category& category) const;
  void indentAll() const;
  void setOpen(Category& category, bool on);
  void open(const Ref<Category>& category);
  void foldOther(const Category& category);
  void uncheckSubs();
  void showContentOf(const Entry& entry);
  void hideContent();
  Ref<Widget> contentWidget(const Value& content);
  bool passesFlag(const Entry& entry) const;
  void forget();

  std::vector<Ref<Category>> categories_;
  Ref<Category> selected_, opened_;
  Ref<Entry> selectedSub_;
  Weak<Widget> content_, shown_;
  std::map<std::string, Weak<Widget>, std::less<>> known_;  // contents by id
  std::map<std::string, Weak<Widget>> entries_;             // by the ids that they were given
  std::optional<std::pair<std::string, Value>> flagFilter_;
  std::string textFilter_;
  int margin_ = 5, indentation_ = 15;
  bool isIndented_ = false, autoSelectFirst_ = false;
};

}  // namespace qn
