/*
 * Shows facts about the widget under the pointer or about a pinned one, and copies them as text. A
 * move reaches inspectWidgetAt, which sets hovered_ and calls refresh to place the panel, the
 * boxes and the hover line. A press sets pinned_ and rebuilds the detail rows. Widgets are held
 * weakly, as they may vanish between two events, and the layer's existence is what tells whether
 * the mode is on.
 */
#include "modules/dev_qnui/inspector.h"

#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"

namespace qn::dev_qnui {

namespace {

const std::string kNothingHere = "No widget found at this position.";

// A widget that has gone gives an empty rectangle.
Rect rectOf(const Weak<Widget>& widget) { return widget ? widget->rect() : Rect(); }

}  // namespace

void Inspector::setOn(bool on) {
  // Only a change acts, so leave can count on a layer and enter does not add a second one.
  if (on != isOn()) on ? enter() : leave();
}

void Inspector::enter() {
  // This also ends the editor's pick mode, whose capture layer would want the same clicks.
  editor_.yieldToInspector(true);
  hovered_ = pinned_ = shownHovered_ = {};
  panelRect_.reset();
  const Ref<Widget> layer = Widget::createNeeded("QnuiInspectLayer", &root());
  layer_ = layer;
  panel_ = Widget::createNeeded("QnuiGlobalInspectorPanel", layer.get());
  listen(*layer);
  InputRouter::the().grabMouse(*layer);
  InputRouter::the().grabKeyboard(*layer);
  layer->focus();
  rebuildDetails();
  say("QNUI Inspect mode: ON");
  // The pointer's present place is used, so the panel is positioned without waiting for a move.
  inspectWidgetAt(Window::the().mousePosition());
}

void Inspector::leave() {
  // The panel, the boxes and the window of references are children of the layer and go with it.
  Ref<Widget>(layer_.get())->destroy();
  hovered_ = pinned_ = {};
  editor_.yieldToInspector(false);
  say("QNUI Inspect mode: OFF");
}

void Inspector::listen(Widget& layer) {
  // Over the panel a move stays free, for its scroll bar and for dragging the window of references.
  connect(&layer, layer.mouseMoved, [this](Widget&, Point point, Point) {
    // While another widget holds the mouse, as in a drag of a scroll bar, the hovered widget
    // stays.
    if (!InputRouter::the().heldWidget() || InputRouter::the().heldWidget() == layer_.get()) inspectWidgetAt(point);
    return !isOverPanel(point);
  });
  connect(&layer, layer.mousePressed, [this](Widget&, Point point, MouseButton button) {
    // False lets the press through to the panel's own buttons.
    if (isOverPanel(point)) return false;
    press(point, button);
    return true;
  });
  connect(&layer, layer.mouseReleased, [] { return true; });
  connect(&layer, layer.mouseWheeled, [this](Widget&, Point point, MouseWheel) { return !isOverPanel(point); });
  connect(&layer, layer.keyDown, [this](Widget& self, int key, int modifiers) {
    // Not at once: the rest of this key's events would reach the game.
    if (key == KeyEscape)
      scheduleEvent(
          &self, [this] { setOn(false); }, 1);
    return !isToggleKey(key, modifiers);
  });
  connect(&layer, layer.keyPressed,
          [this](Widget&, int key, int modifiers, int) { return !isToggleKey(key, modifiers); });
  connect(&layer, layer.keyText, [] { return true; });
}

// The keys are looked up at each event for the current chat mode and preset, so a new binding
// counts at once. Without an action no key matches, and the layer keeps them all.
bool Inspector::isToggleKey(int key, int modifiers) const {
  return toggle_ &&
         keybind().keys(*toggle_, keybind().chatMode(), keybind().presets().current()).has(keyComboOf(key, modifiers));
}

bool Inspector::isOverPanel(Point point) const {
  return (panelRect_ && inspectorPointInRect(point, *panelRect_)) || isReferencesPoint(point);
}

Widget* Inspector::inspectWidgetAt(Point point) {
  if (!isOn()) return nullptr;
  // Over the panel the last hovered widget is kept, so one can go there and still read about it or
  // copy it.
  if (!isOverPanel(point)) {
    const auto [capture, marks] = editor_.overlays();
    // Without this list the search would find the overlays, which lie above what is to be
    // inspected.
    const Widget* const own[] = {layer_.get(), capture, marks};
    hovered_ = findGlobalWidgetAt(root(), point, own);
  }
  refresh(point);
  return hovered_.get();
}

void Inspector::press(Point point, MouseButton button) {
  Widget* found = inspectWidgetAt(point);
  // The right button copies and leaves the pin as it is.
  if (button == MouseButton::Right) return keyboard().isShiftPressed() ? copyDetails() : copySummary();
  if (button != MouseButton::Left) return;
  // A click on nothing removes the pin. The fresh value was never set, so refresh does not take it
  // for a pinned widget that has died.
  pinned_ = found ? Weak<Widget>(found) : Weak<Widget>();
  // The old place was chosen around another widget; refresh has to find a new one.
  panelRect_.reset();
  rebuildDetails();
  say(found ? "Widget selection fixed." : kNothingHere);
  refresh(point);
}

std::optional<Rect> Inspector::positionPanel(Point point, const Rect& avoided) {
  if (!panel_) return std::nullopt;
  panelRect_ = chooseInspectorPanelRect(point, avoided, root().rect());
  panel_->setRect(*panelRect_);
  return panelRect_;
}

void Inspector::refresh(Point point) {
  if (!panel_) return;
  // The pinned widget has been destroyed. Clearing pinned_ brings back hover mode and keeps this
  // from running again at the next move.
  if (pinned_.wasSet() && !pinned_) {
    closeReferences();
    pinned_ = {};
    panelRect_.reset();
    rebuildDetails();
  }
  // This keeps the panel from jumping at every move. With a pin it stays as long as it lies in the
  // viewport. Without one it stays while the pointer is on it, or while its place still suits the
  // pointer and the hovered widget.
  const bool mayStay =
      panelRect_ && (pinned_ ? liesInViewport(*panelRect_, root().rect())
                             : inspectorPointInRect(point, *panelRect_) ||
                                   isInspectorPanelRectValid(*panelRect_, point, rectOf(hovered_), root().rect()));
  if (!mayStay) positionPanel(point, rectOf(pinned_ ? pinned_ : hovered_));
  moveBoxTo(layer_->find("hoverBox"), hovered_.get());
  moveBoxTo(layer_->find("pinnedBox"), pinned_.get());
  // The text is composed only when the hovered widget is another one than last time.
  if (hovered_.get() != std::exchange(shownHovered_, hovered_).get())
    setTextAndTooltip(panel_->find("inspectorHoverSummaryText"), hoverText(facts(hovered_.get())));

  // A window that has opened since would get the mouse; a tooltip may stay on top.
  const auto& windows = root().children();
  // With the layer as child 4 of 7, children 5 and 6 are looked at. The parent is checked first
  // because the position counts among the root's children.
  if (layer_->parent() == &root() &&
      std::any_of(windows.begin() + root().childPosition(layer_.get()) + 1, windows.end(),
                  [](const Ref<Widget>& above) { return above->isShown() && !above->isPhantom(); }))
    layer_->raise();
}

// Called when the mode starts and when the pin changes or dies, so the rows show the widget as it
// was when pinned.
void Inspector::rebuildDetails() {
  const auto pinned = facts(pinned_.get());
  panel_->find("inspectorMode")
      .setText(pinned ? "SELECTED FIXED \xB7 left click changes it" : "HOVER MODE \xB7 left click pins it");
  Widget &button = panel_->find("scriptReferencesBtn"), &list = panel_->find("inspectorDetails");
  button.setVisible(bool(pinned));
  button.setEnabled(bool(pinned));
  button.setTooltip(pinned ? Value("Find the code that creates or changes this widget") : Value());
  list.destroyChildren();
  if (!pinned)
    return setTextAndTooltip(*Widget::createNeeded("QnuiInspectorEmpty", &list),
                             "Left click a widget to pin its details here.");
  for (const FactSection& section : sectionsOf(*pinned)) {
    Widget::createNeeded("QnuiInspectorSection", &list)->setText(section.title);
    for (const auto& [label, value] : section.fields) {
      const Ref<Widget> row = Widget::createNeeded("QnuiInspectorField", &list);
      row->find("fieldKey").setText(label);
      setTextAndTooltip(row->find("fieldValue"), value);
    }
  }
}

void Inspector::say(const std::string& message) {
  status_.say(message);
  // After leave the panel is gone, and only the status line gets the message.
  if (panel_) setTextAndTooltip(panel_->find("inspectorStatus"), message);
}

// Copies

std::string Inspector::details(Widget* widget) {
  const auto known = facts(widget);
  return known ? detailsText(known) + "\n\n" + referencesSection(widget) : detailsText(known);
}

void Inspector::copy(Widget* widget, const std::string& text, const char* what) {
  // The callers compose the text before this check, so facts and the text functions have to cope
  // with a null widget.
  if (!widget || widget->isDestroyed()) return say(kNothingHere);
  Window::the().setClipboardText(text);
  say(fmt::format("{} copied to clipboard.", what));
}

void Inspector::copySummary(Widget* widget) {
  copy(chosen(widget), summaryText(facts(chosen(widget))), "Inspector summary");
}

void Inspector::copyDetails(Widget* widget) { copy(chosen(widget), details(chosen(widget)), "Inspector details"); }

// References

const References& Inspector::references(Widget* widget) {
  // Repeated calls for one widget cost one search. A null widget empties the kept result. The
  // reference returned is to found_, so a call for another widget changes what an earlier caller
  // holds.
  if (!widget || searched_.get() != widget) {
    const auto known = facts(widget);
    found_ = known ? discoverScriptReferences(*known) : References();
    searched_ = widget;
  }
  return found_;
}

std::string Inspector::referencesSection(Widget* widget) {
  const auto known = facts(widget);
  return referencesText(known ? &*known : nullptr, references(widget));
}

void Inspector::openReferences() {
  const auto pinned = facts(pinned_.get());
  if (!pinned || !isOn()) return say("Fix a widget selection before opening the script references.");
  closeReferences();
  const Ref<Widget> window = Widget::createNeeded("QnuiScriptReferencesWindow", layer_.get());
  referencesWindow_ = window;
  // Remembered apart from pinned_, which may change while the window is open.
  referencesShown_ = pinned_;
  showReferences(*window, *pinned, references(pinned_.get()));
  window->focus();
}

void Inspector::closeReferences() {
  if (const Ref<Widget> window = referencesWindow_.get()) window->destroy();
  // The keys go back to the layer, if it is still there.
  if (layer_) layer_->focus();
}

void Inspector::copyReferences() {
  // An open window decides: if it shows widget A and B has been pinned since, A's references are
  // copied.
  Widget* widget = referencesWindow_ ? referencesShown_.get() : pinned_.get();
  if (!widget) return say("No fixed widget selection to copy.");
  copy(widget, referencesSection(widget), "Script references");
}

}  // namespace qn::dev_qnui
