#pragma once

#include "modules/dev_qnui/stage.h"

namespace qn::dev_qnui {

inline const std::string kUnknown = "unknown";

/// What the inspector tells of a widget; what is not known reads "unknown".
struct WidgetFacts {
  std::string className, id, path, parent, children, rect, position, size;
  std::string visible, enabled, on, checked, disabled, hidden;
  std::string styleName, margins, anchors, source, sourceLine, mapping, warning;
};
DESCRIBE(WidgetFacts, className, id, path, parent, children, rect, position, size, visible, enabled, on, checked,
         disabled, hidden, styleName, margins, anchors, source, sourceLine, mapping, warning)

/// None for a widget that is missing or destroyed.
std::optional<WidgetFacts> factsOf(const Widget* widget, const Stage& stage);

struct FactSection {
  std::string title;
  Properties fields;  // label and value
};
std::vector<FactSection> sectionsOf(const WidgetFacts& facts);

std::string summaryText(const std::optional<WidgetFacts>& facts);
std::string hoverText(const std::optional<WidgetFacts>& facts);
/// Without the references.
std::string detailsText(const std::optional<WidgetFacts>& facts);

/// The topmost, innermost widget at a point, also one that lets the mouse through or lies outside its parent.
Widget* findGlobalWidgetAt(const Widget& parent, Point point, std::span<const Widget* const> passedOver = {});

// Where the inspector's panel stands: in the first corner that hides neither the pointer nor the widget.

/// Edges count.
bool inspectorPointInRect(Point point, const Rect& rect);
bool liesInViewport(const Rect& panel, const Rect& viewport);
bool isInspectorPanelRectValid(const Rect& panel, Point point, const Rect& widget, const Rect& viewport);
Rect chooseInspectorPanelRect(Point point, const Rect& widget, const Rect& viewport);

}  // namespace qn::dev_qnui
