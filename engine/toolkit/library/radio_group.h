#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// At most one of its members is checked: the one that was clicked last. This replaces a member's own reaction to
/// clicks. Its members keep it alive.
class RadioGroup : public Object {
  OBJECT(RadioGroup)
 public:
  void addWidget(Widget& widget);
  void removeWidget(Widget& widget);
  /// None clears the choice. The widget need not be a member.
  void selectWidget(Widget* widget, bool silent = false);
  void clearSelected() { selectWidget(nullptr); }
  Widget* selectedWidget() const { return selected_.get(); }
  Widget* firstWidget() const;
  std::vector<Widget*> widgets() const;

  /// Lets go of its members, which stay as they are.
  void destroy() override;

  Signal<"onSelectionChange", RadioGroup&, Widget*, Widget*> selectionChanged;  // the chosen one, the one before

 private:
  void releaseWidgets();

  std::vector<Weak<Widget>> widgets_;
  Weak<Widget> selected_;
};

}  // namespace qn
