/*
 * Shows a node's property lines as rows and works out from them what a save must write. rebuild
 * makes the rows from the tree, and addRow connects each field so that Enter, or leaving it with a
 * changed text, calls apply_. setPendingProperty and removeProperty mostly just set flags on a
 * row; applicable and edits later read those flags and the fields' present text. Rows are looked
 * up by key, so the handlers hold the key and not a pointer, which would dangle as rows_ grows or
 * shrinks.
 */
#include "modules/dev_qnui/property_panel.h"

#include "engine/graphics/keys.h"

namespace qn::dev_qnui {

// Removed beats read-only, which beats pending. There is no way back to the plain colour and none
// is needed, since reviving a row also makes it pending.
void PropertyPanel::Row::showState() const {
  part("valueEdit").setEnabled(!isReadOnly && !isRemoved);
  if (const char* color = isRemoved ? "#ff6b6b" : isReadOnly ? "#808080" : isPending ? "#ffcc00" : nullptr)
    part("keyLabel").change(&ComputedStyle::color, Color::parse(color));
}

void PropertyPanel::rebuild(Widget& list, const MarkupNode* node) {
  rows_.clear();  // first, so that a field that loses the focus as it is destroyed applies nothing
  list_ = &list;
  list.destroyChildren();
  if (!node) return;
  for (const MarkupNode* property : properties(*node)) {
    const bool isComposite = !property->children.empty(), isBlock = isComposite || property->isBlock;
    addRow({.key = property->tag,
            .original = isBlock ? "(block - edit it in the file)" : property->value,
            .isInFile = true,
            .isComposite = isComposite,
            // Edits go by the key, and would reach the first line of two.
            .isReadOnly = isBlock || find(property->tag)});
  }
}

void PropertyPanel::addRow(Row row) {
  const Ref<Widget> widget = Widget::createNeeded("QnuiPropRow", &needed(list_.get()));
  row.widget = widget;
  setTextAndTooltip(row.part("keyLabel"), row.key);
  Widget& edit = row.part("valueEdit");
  edit.setText(row.original);
  edit.set("cursorPosition", 0);
  row.showState();
  connect(widget.get(), row.part("removeBtn").clicked, [this, key = row.key] { removeProperty(key); });
  connect(widget.get(), edit.keyPressed, [this](Widget&, int key, int, int) {
    if (key != KeyEnter && key != KeyReturn) return false;
    apply_();
    return true;
  });
  // The field stays its row's focused child: it is the row or the list that loses the focus.
  for (Widget* around : {widget.get(), list_.get()})
    connect(widget.get(), around->focusChanged, [this, key = row.key](Widget&, bool isFocused, FocusReason) {
      const Row* left = isFocused ? nullptr : find(key);
      if (left && !left->isRemoved && left->text() != left->original) apply_();
    });
  rows_.push_back(std::move(row));
}

PropertyPanel::Row* PropertyPanel::find(const std::string& key) {
  const auto found = std::ranges::find(rows_, key, &Row::key);
  return found == rows_.end() ? nullptr : &*found;
}

// A new row starts with the value as its original, so only isPending makes edits report it.
// Without `revive`, a removed row takes the text but is still reported as removed.
bool PropertyPanel::setPendingProperty(const std::string& key, const std::string& value, bool revive) {
  Row* row = find(key);
  if (!row) {
    addRow({.key = key, .original = value, .isPending = true});
    return true;
  }
  if (row->isReadOnly) return status_.fail("Block property: change it directly in the file.");
  row->isPending = true;
  if (revive) row->isRemoved = false;
  row->part("valueEdit").setText(value);
  row->showState();
  return true;
}

void PropertyPanel::removeProperty(const std::string& key) {
  Row* row = find(key);
  if (!row) return;
  if (row->isComposite) return status_.say("Block property: remove it directly in the file.", true);
  if (!row->isInFile) {
    // The order matters: the erase makes `row` dangle, so the widget is taken first, and it is
    // destroyed last so that its focus handler finds no row and applies nothing.
    const Ref<Widget> widget = row->widget.get();
    std::erase_if(rows_, [&](const Row& other) { return other.key == key; });
    if (widget) widget->destroy();
    return status_.say(fmt::format("\"{}\" was never saved and is dropped.", key));
  }
  row->isRemoved = true;
  row->part("valueEdit").setText({});
  row->showState();
  status_.say(fmt::format("\"{}\" will be removed on save.", key));
}

Properties PropertyPanel::applicable() const {
  Properties values;
  for (const Row& row : rows_)
    if (!row.isReadOnly && !row.isRemoved && !row.key.starts_with('@')) values.emplace_back(row.key, row.text());
  return values;
}

std::vector<PropertyPanel::Edit> PropertyPanel::edits() const {
  std::vector<Edit> edits;
  for (const Row& row : rows_) {
    // Tested first, so that a text block, which is read-only but not composite, can still be
    // removed. A height changed from 10 to 12 is reported; one typed back to 10 is not, unless it
    // is pending.
    if (row.isRemoved)
      edits.push_back({row.key, std::nullopt});
    else if (!row.isReadOnly && (row.isPending || row.text() != row.original))
      edits.push_back({row.key, row.text()});
  }
  return edits;
}

}  // namespace qn::dev_qnui
