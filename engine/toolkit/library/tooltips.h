#pragma once

#include <string>
#include <vector>

#include "engine/toolkit/widget.h"

namespace qn {

/// One part of a special tooltip.
struct TooltipEntry {
  std::string header;  // may be empty
  std::string info;
};
DESCRIBE(TooltipEntry, header, info)

/// The small box of text beside the pointer while it rests on a widget that has something to tell, until a mouse button
/// is pressed. Widgets get their tooltips by Widget::setTooltip and its kin, or by "tooltip" and "specialtooltip" in a
/// layout; of several the plain one shows, then the special one. Looks: the styles "ToolTip", "SpecialToolTip",
/// "ToolTipHeader" and "ToolTipInfo".
///
/// A line that has no room for all of its text tells the whole where nothing else has a tooltip.
///
/// A widget with the id "toolTipWidget" shows its parent's tooltip, and is dimmed while there is none.
class Tooltips {
 public:
  /// From its first use on it watches all widgets.
  static Tooltips& the();

  // At the pointer, which it follows until it is hidden. An empty text changes nothing.

  void display(const Value& text);
  /// As Widget::setColoredTooltip takes it. Dark writing gets the style "LightToolTip".
  void displayColored(const Value& text);
  void displaySpecial(const std::vector<TooltipEntry>& entries);
  void hide();
  void hideSpecial();

  /// A widget has got another tooltip, or has none any more.
  static void changed(Widget& widget);

 private:
  Tooltips();

  struct Box {
    Ref<Widget> widget;
    Ref<Slot> following;
  };

  void enter(Widget& widget);
  void leave(Widget& widget);
  Box* tell(Widget& widget);
  void showCutLine();
  void endAtPress();
  static void handOver(Widget& widget);

  Widget* ready(Box& box, const char* style);
  Widget* readyLabel(const char* style);
  void showText(Widget& label);
  static void show(Box& box);
  static void place(Widget& widget);
  static void hide(Box& box);

  static inline Tooltips* watching_ = nullptr;

  Box text_, special_;
  Weak<Widget> cutLine_;  // whose whole text shows
  Weak<Widget> entered_;  // the one whose tooltip shows, if it has any
};

}  // namespace qn
