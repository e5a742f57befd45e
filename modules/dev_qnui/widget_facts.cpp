/*
 * Describes a live widget as text, finds the widget under a point and picks a place for the panel
 * that shows the result. factsOf() copies everything into strings, with the source taken from the
 * stage's mapping where there is one, so the facts can outlive the widget. The text functions only
 * arrange these strings. The rectangle functions work on plain numbers and share the margin and
 * the greatest panel size.
 */
#include "modules/dev_qnui/widget_facts.h"

#include "engine/html/html_page.h"

namespace qn::dev_qnui {

namespace {

// The greatest size; chooseInspectorPanelRect() makes the panel smaller where the viewport has
// less room.
constexpr Size kPanelSize{400, 380};
constexpr int kPanelMargin = 12;
constexpr const char* kNothingHere = "No widget found at this position.";

constexpr std::pair<AnchorEdge, const char*> kEdges[] = {{AnchorEdge::Top, "top"},
                                                         {AnchorEdge::Bottom, "bottom"},
                                                         {AnchorEdge::Left, "left"},
                                                         {AnchorEdge::Right, "right"},
                                                         {AnchorEdge::VerticalCenter, "verticalCenter"},
                                                         {AnchorEdge::HorizontalCenter, "horizontalCenter"}};

// Returns a reference to its argument, so a temporary passed in must be used or copied within the
// same expression.
const std::string& known(const std::string& text) { return text.empty() ? kUnknown : text; }
std::string flagText(bool flag) { return flag ? "true" : "false"; }

// Gives for example "root > shop > Button", where the last widget has no id and is named by its
// style. The root itself is just "root".
std::string runtimePath(const Widget& widget) {
  std::string path;
  for (const Widget* w = &widget; w && w != &root(); w = w->parent())
    path.insert(0, " > " + known(w->id().empty() ? w->styleName() : w->id()));
  return "root" + path;
}

/// As they are written, when there is a node.
std::string anchorsText(const Widget& widget, const MarkupNode* node) {
  // A node gives entries such as "anchors.top: parent.top", but only those written in the file
  // itself. Without one, the edges anchored at runtime are listed by name, as in "top, left".
  std::vector<std::string> anchors;
  if (node) {
    for (const MarkupNode* property : properties(*node))
      if (property->tag.starts_with("anchors.")) anchors.push_back(property->tag + ": " + property->value);
  } else {
    for (const auto& [edge, name] : kEdges)
      if (widget.hasAnchor(edge)) anchors.emplace_back(name);
  }
  return anchors.empty() ? "none" : join(anchors, ", ");
}

}  // namespace

std::optional<WidgetFacts> factsOf(const Widget* widget, const Stage& stage) {
  if (!widget || widget->isDestroyed()) return std::nullopt;
  const Rect rect = widget->rect();
  const Borders margin = widget->margin();
  // The mapping holds the document, so its node stays valid until the end of this function.
  const Mapping mapping = stage.nodeForWidget(*widget);
  // Source line and warning start with the values for a widget that has no node; they are replaced
  // below when one is found. "Hidden" is the opposite of isShown(), not of isVisible(), so it need
  // not be the opposite of "Visible".
  WidgetFacts facts{
      .className = widget->classOf().name().text(),
      .id = known(widget->id()),
      .path = runtimePath(*widget),
      .parent = widget->parent() ? runtimePath(*widget->parent()) : kUnknown,
      .children = std::to_string(widget->children().size()),
      .rect = fmt::format("x={} y={} w={} h={}", rect.x, rect.y, rect.width, rect.height),
      .position = fmt::format("x={} y={}", rect.x, rect.y),
      .size = fmt::format("w={} h={}", rect.width, rect.height),
      .visible = flagText(widget->isVisible()),
      .enabled = flagText(widget->isEnabled()),
      .on = flagText(widget->isOn()),
      .checked = flagText(widget->isChecked()),
      .disabled = flagText(!widget->isEnabled()),
      .hidden = flagText(!widget->isShown()),
      .styleName = known(widget->styleName()),
      .margins = fmt::format("top={} right={} bottom={} left={}", margin.top, margin.right, margin.bottom, margin.left),
      .anchors = anchorsText(*widget, mapping.node),
      .source = known(HtmlPage::sourceOf(*widget)),
      .sourceLine = kUnknown,
      .warning = "runtime-only or dynamic; not editable in Inspect mode"};
  // There are three outcomes: no source at all, a source known only from the running widget, and a
  // node in the open file, which replaces both.
  facts.mapping = facts.source == kUnknown ? "runtime-only or dynamic" : "runtime source";
  if (mapping.node) {
    facts.sourceLine = std::to_string(mapping.node->line);
    facts.source = stage.path() + ":" + facts.sourceLine;
    facts.mapping = "known";
    facts.warning = "none";
  }
  return facts;
}

// The order here is the order of the result. The style name is left out; detailsText() has it.
std::vector<FactSection> sectionsOf(const WidgetFacts& f) {
  return {
      {"IDENTITY",
       {{"Class", f.className},
        {"Id", f.id},
        {"Runtime path", f.path},
        {"Parent", f.parent},
        {"Children", f.children}}},
      {"LAYOUT",
       {{"Rect", f.rect}, {"Position", f.position}, {"Size", f.size}, {"Anchors", f.anchors}, {"Margins", f.margins}}},
      {"STATE",
       {{"Visible", f.visible},
        {"Enabled", f.enabled},
        {"On", f.on},
        {"Checked", f.checked},
        {"Disabled", f.disabled},
        {"Hidden", f.hidden}}},
      {"SOURCE",
       {{"Source", f.source}, {"Source line", f.sourceLine}, {"Mapping", f.mapping}, {"Warning", f.warning}}}};
}

std::string hoverText(const std::optional<WidgetFacts>& facts) {
  if (!facts) return "No widget under cursor.";
  return fmt::format("Class: {}\nId: {}\nPath: {}\nRect: {}", facts->className, facts->id, facts->path, facts->rect);
}

std::string summaryText(const std::optional<WidgetFacts>& facts) {
  return facts ? fmt::format("QNUI Runtime Widget\n{}\nSource: {}", hoverText(facts), facts->source) : kNothingHere;
}

std::string detailsText(const std::optional<WidgetFacts>& facts) {
  std::string text = "QNUI Runtime Widget Details\n";
  // The heading already ends its line, so one more line break leaves an empty line before the
  // message, as the loop below does before the first fact.
  if (!facts) return text.append("\n").append(kNothingHere);
  const WidgetFacts& f = *facts;
  const Properties lines{
      {"Class", f.className},
      {"Id", f.id},
      {"Runtime path", f.path},
      {"Parent", f.parent},
      {"Children", f.children},
      {"Rect", f.rect},
      {"Position", f.position},
      {"Size", f.size},
      {"Visible", f.visible},
      {"Enabled", f.enabled},
      {"On", f.on},
      {"Checked", f.checked},
      {"Disabled", f.disabled},
      {"Hidden", f.hidden},
      {"State", fmt::format("on={} checked={} disabled={} hidden={}", f.on, f.checked, f.disabled, f.hidden)},
      {"Style name", f.styleName},
      {"Margins", f.margins},
      {"Anchors", f.anchors},
      {"Source", f.source},
      {"Source line", f.sourceLine},
      {"Mapping status", f.mapping},
      {"Dynamic warning", f.warning}};
  for (const auto& [label, value] : lines) text += fmt::format("\n{}: {}", label, value);
  return text;
}

Widget* findGlobalWidgetAt(const Widget& parent, Point point, std::span<const Widget* const> passedOver) {
  // A clipping parent cuts its children off at its padding, so nothing inside it can be hit beyond
  // that.
  if (parent.isClipping() && !parent.paddingRect().contains(point)) return nullptr;
  // Later children lie on top, so the search runs backwards and the first hit is the uppermost.
  for (std::size_t i = parent.children().size(); i-- > 0;) {
    if (i >= parent.children().size()) continue;  // asking for a rectangle may run handlers
    Widget& child = *parent.children()[i];
    // Leaving a widget out leaves out everything inside it as well.
    if (!child.isShown() || std::ranges::count(passedOver, &child)) continue;
    // Children are asked before the widget's own rectangle is tested, so one that sticks out of a
    // parent without clipping is still found.
    if (Widget* inside = child.children().empty() ? nullptr : findGlobalWidgetAt(child, point)) return inside;
    // A phantom with children is passed through once none of them was hit. A phantom without
    // children, as a plain label may be, can still be picked.
    const bool isFrame = child.isPhantom() && !child.children().empty();  // which may lie over everything
    if (!isFrame && child.containsPoint(point)) return &child;
  }
  return nullptr;
}

// The extra pixel makes the far edges count as inside: for x = 0 and width 100, a point at x = 100
// is still in.
bool inspectorPointInRect(Point point, const Rect& rect) {
  return Rect{rect.x, rect.y, rect.width + 1, rect.height + 1}.contains(point);
}

bool liesInViewport(const Rect& panel, const Rect& viewport) {
  return panel.x >= viewport.x + kPanelMargin && panel.y >= viewport.y + kPanelMargin &&
         panel.right() <= viewport.right() - kPanelMargin && panel.bottom() <= viewport.bottom() - kPanelMargin;
}

// Stricter than chooseInspectorPanelRect(), which may return a corner that covers the widget when
// there is no better one. Such a panel fails this test although it was just chosen.
bool isInspectorPanelRectValid(const Rect& panel, Point point, const Rect& widget, const Rect& viewport) {
  return liesInViewport(panel, viewport) && !inspectorPointInRect(point, panel) && !panel.intersects(widget);
}

Rect chooseInspectorPanelRect(Point point, const Rect& widget, const Rect& viewport) {
  // A viewport 300 wide leaves 276 for the panel. One of 20 would leave -4, and the lower limit
  // makes that 1, so the size stays positive.
  const int width = std::clamp(viewport.width - 2 * kPanelMargin, 1, kPanelSize.width),
            height = std::clamp(viewport.height - 2 * kPanelMargin, 1, kPanelSize.height);
  const int left = viewport.x + kPanelMargin, right = viewport.right() - width - kPanelMargin,
            top = viewport.y + kPanelMargin, bottom = viewport.bottom() - height - kPanelMargin;
  // In order of preference, since the first corner that fits is taken.
  const Rect corners[] = {{right, bottom, width, height},
                          {left, bottom, width, height},
                          {right, top, width, height},
                          {left, top, width, height}};
  // The first round wants a corner clear of both pointer and widget. The second gives up on the
  // widget, as when it fills the whole viewport, but still keeps away from the pointer.
  for (const bool mayOverlap : {false, true})
    for (const Rect& corner : corners)
      if (!inspectorPointInRect(point, corner) && (mayOverlap || !corner.intersects(widget))) return corner;
  // Reached when the pointer is inside all four corners, which takes a viewport so small that they
  // overlap.
  return corners[0];
}

}  // namespace qn::dev_qnui
