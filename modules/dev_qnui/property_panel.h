#pragma once

#include <functional>

#include "modules/dev_qnui/qnml.h"
#include "modules/dev_qnui/status_line.h"

namespace qn::dev_qnui {

/// The property lines of one node as rows that can be edited, and what differs from the file.
class PropertyPanel {
 public:
  /// `apply` is called when a value wants to be previewed.
  PropertyPanel(StatusLine& status, std::function<void()> apply) : status_(status), apply_(std::move(apply)) {}

  /// Empty without a node.
  void rebuild(Widget& list, const MarkupNode* node);
  /// A value that the next save writes. With `revive`, a row that was to be removed stays. False for a block.
  bool setPendingProperty(const std::string& key, const std::string& value, bool revive = false);
  void removeProperty(const std::string& key);

  /// What a living widget can take: no blocks, no events.
  Properties applicable() const;
  struct Edit {
    std::string key;
    std::optional<std::string> value;  // none: it is removed
  };
  std::vector<Edit> edits() const;

 private:
  struct Row {
    std::string key, original;
    Weak<Widget> widget;
    bool isInFile = false, isComposite = false, isReadOnly = false, isPending = false, isRemoved = false;

    Widget& part(std::string_view id) const { return widget->find(id); }
    const std::string& text() const { return part("valueEdit").text(); }
    void showState() const;
  };
  void addRow(Row row);
  Row* find(const std::string& key);

  StatusLine& status_;
  std::function<void()> apply_;
  Weak<Widget> list_;
  std::vector<Row> rows_;
};

}  // namespace qn::dev_qnui
