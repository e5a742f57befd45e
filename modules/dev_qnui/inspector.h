#pragma once

#include "modules/corelib/keybind/keybind.h"
#include "modules/dev_qnui/editor.h"
#include "modules/dev_qnui/references.h"

namespace qn::dev_qnui {

/// While it is on, a layer over everything takes mouse and keys: the pointer hovers any widget, a click pins one, and a
/// panel tells about both. It only reads.
class Inspector {
 public:
  Inspector(Editor& editor, StatusLine& status) : editor_(editor), status_(status) {}

  /// Its keys get through the layer.
  void setToggleAction(Ref<KeyAction> action) { toggle_ = std::move(action); }
  bool isOn() const { return bool(layer_); }
  void setOn(bool on);
  /// Gives the hovered widget; none while it is off.
  Widget* inspectWidgetAt(Point point);
  std::optional<Rect> positionPanel(Point point, const Rect& avoided);

  std::optional<WidgetFacts> facts(const Widget* widget) const { return factsOf(widget, editor_.stage()); }
  std::string details(Widget* widget);
  // Without a widget they take the pinned one, else the hovered one.
  void copySummary(Widget* widget = nullptr);
  void copyDetails(Widget* widget = nullptr);

  /// The last widget's are kept, however the files change.
  const References& references(Widget* widget);
  std::string referencesSection(Widget* widget);
  void openReferences();
  void closeReferences();
  void copyReferences();
  bool isReferencesPoint(Point point) const { return referencesWindow_ && referencesWindow_->containsPoint(point); }

 private:
  void enter();
  void leave();
  void listen(Widget& layer);
  bool isToggleKey(int key, int modifiers) const;
  bool isOverPanel(Point point) const;
  void press(Point point, MouseButton button);
  void refresh(Point point);
  void rebuildDetails();
  void say(const std::string& message);
  Widget* chosen(Widget* given) const { return given ? given : pinned_ ? pinned_.get() : hovered_.get(); }
  void copy(Widget* widget, const std::string& text, const char* what);

  Editor& editor_;
  StatusLine& status_;
  Ref<KeyAction> toggle_;
  Weak<Widget> layer_, panel_;
  Weak<Widget> hovered_, pinned_, shownHovered_;
  std::optional<Rect> panelRect_;  // none: it has to be placed anew

  Weak<Widget> referencesWindow_, referencesShown_, searched_;
  References found_;
};

}  // namespace qn::dev_qnui
