/*
 * Turns the mouse over the stage into selections and drags. In pick mode a capture layer lies over
 * the root: a press selects a widget and begins a drag, a move updates it, and the release hands
 * its result to the panel as pending values. Nothing is saved here. The selection box, hover box
 * and guides are redrawn from selected_, drag_ and the two flags whenever one of these steps
 * changes what they show.
 */
#include "engine/base/scoped_flag.h"
#include "engine/toolkit/input_router.h"
#include "modules/dev_qnui/editor.h"

namespace qn::dev_qnui {

// Each raise goes above the one before, so the list runs from the lowest layer to the highest, and
// the inspector's ends on top.
void Editor::restackLayers() {
  for (Widget* layer :
       {capture_.get(), window_.get(), marks_.layer(), picker_.window(), root().childById("qnuiInspectLayer")})
    if (layer) layer->raise();
}

void Editor::refreshSelectionVisuals() {
  // While the inspector is on, the box is hidden but selected_ stays, so the selection shows again
  // afterwards. The handle needs the capture layer, which is what notices a press on it.
  marks_.showSelection(isYielding_ ? nullptr : selected_.get(), bool(capture_));
}

void Editor::drawGuides() {
  // The panel's lines and not the file's, so that an anchor has its guide before it is saved.
  MarkupNode lines;
  for (const auto& [key, value] : panel_.applicable()) lines.children.push_back({key, value, true});
  marks_.drawGuides(hasGuides_ ? selected_.get() : nullptr, &lines);
}

void Editor::setGuides(bool on) {
  hasGuides_ = on;
  drawGuides();
  if (on) status_.say("Guides on: blue is the parent area, orange is a widget this one is anchored to.");
}

void Editor::yieldToInspector(bool on) {
  isYielding_ = on;
  // Pick mode is not restored when the inspector goes.
  if (on && capture_) setPickMode(false);
  refreshSelectionVisuals();
}

void Editor::setPickMode(bool on) {
  // A call that comes back from setChecked below ends here. The flag falls at the end of the inner
  // block, before the real work.
  if (isSettingControls_) return;
  {
    const ScopedFlag own(isSettingControls_);
    window().find("pickCheck").setChecked(on);
  }
  // An earlier layer goes first, so switching on twice leaves one layer. A drag in progress is
  // dropped without reaching the panel.
  if (const Ref<Widget> capture = capture_.get()) capture->destroy();
  drag_.reset();
  marks_.showHover(nullptr);
  if (on) {
    const Ref<Widget> capture = Widget::createNeeded("QnuiCaptureLayer", &root());
    capture_ = capture;
    connect(capture.get(), capture->mousePressed, [this](Widget&, Point point, MouseButton button) {
      if (button == MouseButton::Left) pressStage(point);
      return button == MouseButton::Left;
    });
    connect(capture.get(), capture->mouseMoved, [this](Widget&, Point point, Point) {
      marks_.showHover(drag_ ? nullptr : stageWidgetAt(point));
      if (!drag_) return false;
      drag_->update(point);
      refreshSelectionVisuals();
      return true;
    });
    connect(capture.get(), capture->mouseReleased, [this](Widget&, Point, MouseButton button) {
      if (button == MouseButton::Left) finishDrag();
      return button == MouseButton::Left;
    });
    // The showcase still scrolls.
    connect(capture.get(), capture->mouseWheeled, [this](Widget&, Point point, MouseWheel direction) {
      // The layer covers the showcase, so the wheel is handed on by hand. Scrolling moves the
      // widgets, and the marks have to follow.
      if (Widget* board = stage_.widget() ? stage_.widget()->childById("qnuiShowcase") : nullptr)
        board->mouseWheeled(*board, point, direction);
      refreshSelectionVisuals();
      drawGuides();
    });
  }
  refreshSelectionVisuals();
  restackLayers();
  status_.say(on ? "Edit mode: click to select, drag to move, green corner to resize."
                 : "Edit mode off. The preview responds to clicks again.");
}

Widget* Editor::stageWidgetAt(Point point) const {
  Widget* found = stage_.widget() ? InputRouter::widgetAt(*stage_.widget(), point, true) : nullptr;
  // The stage itself counts as no widget, so a click cannot select it.
  return found == stage_.widget() ? nullptr : found;
}

void Editor::pressStage(Point point) {
  constexpr int kSize = Marks::kHandleSize;
  if (!stage_.widget()) return;
  const Rect rect = selected_ ? selected_->rect() : Rect();
  // With right 199 and bottom 99 the square begins at 189, 89 and is 11 wide and high. It is
  // tested before any widget is looked up, so a child under the handle does not take the press.
  const bool isResize =
      selected_ && Rect{rect.right() - kSize, rect.bottom() - kSize, kSize + 1, kSize + 1}.contains(point);
  if (!isResize) {
    Widget* found = stageWidgetAt(point);
    if (!found) return status_.say("No widget at that point.");
    if (found != selected_.get()) selectWidget(found);  // selected anew, it would lose its pending values
  }
  drag_ = Drag::begin(selected_.get(), current_.node, point, isResize);
}

void Editor::finishDrag() {
  // Emptied first, so no drag is active while the panel is filled. A click that moved nothing ends
  // on the next line and changes no values.
  const std::optional<Drag> drag = std::exchange(drag_, std::nullopt);
  if (!drag || !drag->hasMoved()) return;
  showInfo();
  const Properties values = drag->result();
  for (const auto& [key, value] : values) panel_.setPendingProperty(key, value);
  if (values.empty())
    return status_.say("This widget has no anchor in the file, so there is no margin to adjust.", true);
  status_.say(drag->isResize() ? "Resized. Check the panel and save."
                               : "Moved through margins. Check the panel and save.");
}

}  // namespace qn::dev_qnui
