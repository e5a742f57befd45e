#include "engine/toolkit/library/tree_view.h"

// Choosing and filtering the entries of a tree view.

namespace qn {

void TreeView::Entry::showArrow(bool on) const {
  if (Widget* arrow = button().childById("Arrow")) arrow->setVisible(on);
}

void TreeView::Entry::pointArrow(const char* direction) const {
  if (Widget* arrow = button().childById("Arrow"))
    arrow->set("imageSource", std::string("/images/ui/icon-arrow7x7-") + direction);
}

void TreeView::Entry::callBack() const {
  try {
    if (const Ref<Callable> callback = widget->field("callback").callable()) callback->call({});
  } catch (const std::exception& failure) {
    reportFailure("callback", failure);
  }
}

// Opening

void TreeView::setOpen(Category& category, bool on) {
  category.isOpen = on;
  category.widget->setField("opened", on);
  category.container->setVisible(on);
  if (!on) category.pointArrow("down");
}

/// Only one is open at a time.
void TreeView::foldOther(const Category& category) {
  if (!opened_ || opened_.get() == &category) return;
  opened_->button().setChecked(false);
  setOpen(*opened_, false);
}

void TreeView::open(const Ref<Category>& category) {
  if (!category || category->subs.empty()) return;
  foldOther(*category);
  setOpen(*category, true);
  opened_ = category;
}

void TreeView::openCategory(Widget* category) { open(find(category)); }

void TreeView::closeCategory(Widget* category) {
  if (const Ref<Category> found = find(category); found && !found->subs.empty()) setOpen(*found, false);
}

void TreeView::collapseAll() {
  for (const Ref<Category>& category : categories_) setOpen(*category, false);
}

void TreeView::expandAll() {
  for (const Ref<Category>& category : categories_) open(category);
}

// Choosing

void TreeView::uncheckSubs() {
  for (const Ref<Category>& category : categories_)
    for (const Ref<Entry>& sub : category->subs) {
      sub->button().setChecked(false);
      sub->showArrow(false);
      if (Widget* own = sub->widget->childById("Arrow")) own->hide();
    }
}

void TreeView::selectCategory(Widget* widget) {
  const Ref<Category> category = find(widget);
  if (!category) return;
  foldOther(*category);
  uncheckSubs();
  if (selected_ && selected_ != category) selected_->button().setChecked(false);
  selected_ = category;
  category->button().setChecked(true);
  hideContent();
  category->callBack();
  if (category->widget->isDestroyed()) return;

  if (category->isOpen) {
    setOpen(*category, false);
  } else if (!category->subs.empty()) {
    open(category);
    const Value& own = category->widget->field(kAutoSelect);
    if ((own.isFlag() ? own.flag() : autoSelectFirst_) && !category->content().isTrue())
      return selectSubCategory(category->subs[0]->widget.get());
  }
  showContentOf(*category);
}

void TreeView::selectSubCategory(Widget* widget) {
  const auto [category, sub] = findSub(widget);
  if (!sub) return;
  uncheckSubs();
  if (!category->isOpen) open(category);
  category->button().setChecked(false);
  category->showArrow(true);
  sub->button().setChecked(true);
  sub->pointArrow("right");
  // Indented, the arrow stands beside the button.
  Widget* own = isIndented_ ? sub->widget->childById("Arrow") : nullptr;
  sub->showArrow(!isIndented_);
  if (own) own->show();
  selectedSub_ = sub;
  hideContent();
  sub->callBack();
  if (!sub->widget->isDestroyed()) showContentOf(*sub);
}

bool TreeView::selectById(std::string_view categoryId, std::string_view subId) {
  for (const Ref<Category>& category : categories_) {
    if (category->widget->id() != categoryId) continue;
    if (subId.empty()) {
      selectCategory(category->widget.get());
      return true;
    }
    for (const Ref<Entry>& sub : category->subs) {
      if (sub->widget->id() != subId) continue;
      selectSubCategory(sub->widget.get());
      return true;
    }
  }
  return false;
}

// Contents

Ref<Widget> TreeView::contentWidget(const Value& content) {
  if (content.isObject()) {
    const auto widget = fromValue<Ref<Widget>>(content);
    return widget->isDestroyed() ? nullptr : widget;
  }
  if (!content.isText()) return nullptr;
  Weak<Widget>& known = known_[content.text()];
  if (!known && content_) known = Weak<Widget>(content_->descendantById(content.text()));
  return known.get();
}

void TreeView::hideContent() {
  if (shown_) shown_->hide();
}

void TreeView::showContentOf(const Entry& entry) {
  if (content_ && entry.content().isTrue()) displayContent(Value(entry.content()));
}

bool TreeView::displayContent(const Value& content) {
  hideContent();
  const Ref<Widget> widget = contentWidget(content);
  shown_ = Weak<Widget>(widget);
  if (!widget) return false;
  widget->show();
  widget->raise();
  return true;
}

// Flags

Value TreeView::flag(const Widget* widget, std::string_view name) const {
  const Ref<Entry> entry = findEntry(widget);
  return entry ? entry->flags().get(name) : Value();
}

void TreeView::addFlag(Widget* widget, const std::string& name, const Value& value) {
  const Ref<Entry> entry = findEntry(widget);
  if (!entry) return;
  Record flags = entry->flags();
  flags.set(name, value.isTrue() ? value : Value(true));
  widget->setField("flags", std::move(flags));
}

void TreeView::removeFlag(Widget* widget, std::string_view name) {
  const Ref<Entry> entry = findEntry(widget);
  if (!entry) return;
  Record flags = entry->flags();
  flags.remove(name);
  widget->setField("flags", std::move(flags));
}

void TreeView::clearFlags(Widget* widget) {
  if (findEntry(widget)) widget->setField("flags", Record());
}

// Filters

void TreeView::filterByFlag(const std::string& name, const Value& value, bool selectFirst) {
  flagFilter_ = {name, value};
  applyFilters();
  if (!selectFirst) return;
  for (const Ref<Category>& category : categories_)
    if (category->widget->isShown()) return selectCategory(category->widget.get());
}

void TreeView::filterByText(const std::string& text) {
  textFilter_ = text;
  applyFilters();
}

bool TreeView::passesFlag(const Entry& entry) const {
  if (!flagFilter_) return true;
  const Value own = entry.flags().get(flagFilter_->first);
  return flagFilter_->second.isNone() ? !own.isNone() : own == flagFilter_->second;
}

void TreeView::applyFilters() {
  auto passesText = [this](const Entry& entry) { return containsIgnoringCase(entry.title(), textFilter_); };
  for (const Ref<Category>& category : categories_) {
    const bool passes = passesFlag(*category) && passesText(*category);
    bool isNeeded = passes;
    for (const Ref<Entry>& sub : category->subs) {
      // The sub-categories of one that was found are all of interest.
      const bool isShown = passesFlag(*sub) && (passes || passesText(*sub));
      sub->widget->setVisible(isShown);
      isNeeded |= isShown;
    }
    category->widget->setVisible(isNeeded);
    if (isNeeded) continue;
    setOpen(*category, false);
    if (opened_ == category) opened_ = nullptr;
  }
}

void TreeView::clearFilters() {
  flagFilter_ = {};
  textFilter_.clear();
  applyFilters();
  collapseAll();
}

}  // namespace qn
