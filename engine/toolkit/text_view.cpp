/*
 * Lets the player select parts of a text with the mouse, and hover and click the events marked in
 * it. A press turns its point into a text position and sets the anchor, and moves drag the
 * selection on from there. Painting goes the other way, from positions to rectangles, and the same
 * rectangles tell which event is under the pointer. The selection is kept as an ordered pair
 * within the text, and is fitted again when the text changes.
 */
#include "engine/toolkit/text_view.h"

#include <algorithm>

#include "engine/graphics/keys.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/secret_text.h"

namespace qn {

// Cuts the range to each line and skips lines that it misses. With lines at 0+3 and 4+5, the range
// 1 to 6 gives a rectangle for 1 to 3 and one for 4 to 6.
std::vector<Rect> placesOf(const TextLayout& layout, std::size_t first, std::size_t end, Point origin) {
  std::vector<Rect> places;
  for (const TextLayout::Line& line : layout.lines()) {
    const std::size_t from = std::max(first, line.first), to = std::min(end, line.first + line.length);
    if (from >= to) continue;
    const int left = layout.pointOf(from).x;
    // At the end of a line the edge comes from the line itself, since the position there may also
    // be the start of the next line, with its x on the left.
    const int right = to == line.first + line.length ? line.left + line.width : layout.pointOf(to).x;
    places.push_back({origin.x + left, origin.y + line.top, right - left, line.height});
  }
  return places;
}

// Built once, at the first call. The selectedText operation asks hasSecretText first and gives an
// empty string for a secret text.
Class& TextView::type() {
  static Class c =
      Class::of<TextView>("UITextView", Widget::type())
          .operation("setSelection", &TextView::setSelection)
          .operation("selectAll", &TextView::selectAll)
          .operation("clearSelection", &TextView::clearSelection)
          .operation("hasSelection", &TextView::hasSelection)
          .operation("selectedText", [](TextView& view) { return hasSecretText(view) ? "" : view.selectedText(); })
          .operation("characterAt", &TextView::characterAt)
          .property("selectable", &TextView::isSelectable, &TextView::setSelectable)
          .property("selectionColor", &TextView::selectionColor, &TextView::setSelectionColor)
          .property("selectionBackgroundColor", &TextView::selectionBackground, &TextView::setSelectionBackground)
          .property("textEvents", &TextView::hasTextEvents, &TextView::setTextEvents)
          .operation("hasTextEvents", &TextView::hasTextEvents)
          .signal(&TextView::textEventClicked)
          .signal(&TextView::textEventHovered);
  return c;
}

// Limits both ends to the text and never lets the end lie before the start: 50 to 60 in a text of
// two characters becomes the empty selection at 2. Callers with a reversed range must order it
// first, as select does.
void TextView::setSelection(std::size_t first, std::size_t end) {
  first = std::min(first, text().size());
  end = std::clamp(end, first, text().size());
  if (first == selectionStart_ && end == selectionEnd_) return;
  selectionStart_ = first;
  selectionEnd_ = end;
  repaint();
}

void TextView::setSelectionColor(Color color) {
  if (std::exchange(selectionColor_, color) != color) repaint();
}

void TextView::setSelectionBackground(Color color) {
  if (std::exchange(selectionBackground_, color) != color) repaint();
}

// The layout is that of the shown text, so the position is limited to the length of the real one.
// The result may be the length itself, behind the last character.
std::size_t TextView::characterAt(Point point) const {
  return std::min(textLayout().positionAt(point - textPosition()), text().size());
}

std::string TextView::eventAt(Point point) const {
  if (!textEvents_ || hasSecretText(*this)) return {};
  for (auto [first, length] : textEvents())
    for (const Rect& place : placesOf(textLayout(), first, first + length, textPosition()))
      if (place.contains(point)) return text().substr(first, length);
  return {};
}

void TextView::hoverEvent(std::string event) {
  if (event == hoveredEvent_) return;
  // The member changes before any handler runs, and the handlers get local copies, which stay
  // valid if one of them causes another hover change.
  const std::string before = std::exchange(hoveredEvent_, std::move(event));
  if (!before.empty()) textEventHovered(*this, before, false);
  const std::string now = hoveredEvent_;
  if (!now.empty()) textEventHovered(*this, now, true);
}

bool TextView::onMousePress(Point point, MouseButton button) {
  // A press on an event starts no selection, so that it can become a click on the event.
  isSelecting_ = selectable_ && button == MouseButton::Left && eventAt(point).empty();
  if (!isSelecting_) return Widget::onMousePress(point, button);
  const std::size_t at = characterAt(point);
  // A second press takes the word; with Shift the old anchor stays and only the other end moves;
  // otherwise an empty selection at the point sets a new anchor.
  if (InputRouter::the().isSecondPress())
    selectWord(at);
  else
    select(Window::the().modifiers() & ShiftModifier ? anchor_ : at, at);
  return true;
}

bool TextView::onMouseMove(Point point, Point moved) {
  hoverEvent(isHovered() ? eventAt(point) : std::string());
  if (!isSelecting()) return Widget::onMouseMove(point, moved);
  dragSelection(point);
  return true;
}

// The anchor may be the later end: from 8 to 4 selects 4 to 8 and keeps 8 fixed.
void TextView::select(std::size_t from, std::size_t to) {
  anchor_ = from;
  setSelection(std::min(from, to), std::max(from, to));
}

bool TextView::isWordCharacter(char c) {
  const auto byte = static_cast<unsigned char>(c);
  // The cast matters where char is signed: bytes from 0xC0 up would be negative and fail the last
  // test.
  return (byte >= '0' && byte <= '9') || (byte >= 'A' && byte <= 'Z') || (byte >= 'a' && byte <= 'z') || byte >= 0xC0;
}

// Grows both ways from the position, so 5 in "one two three" gives 4 to 7, and a position just
// behind a word still takes that word. It reads the shown text, so the dots of a password, which
// are no word characters, give an empty selection.
void TextView::selectWord(std::size_t at) {
  const std::string shown = shownText();
  std::size_t first = at, end = at;
  while (first > 0 && isWordCharacter(shown[first - 1])) --first;
  while (end < shown.size() && isWordCharacter(shown[end])) ++end;
  select(first, end);
}

bool TextView::onClick(Point point) {
  const std::string event = eventAt(point);
  return !event.empty() && textEventClicked(*this, event);
}

void TextView::onHoverChange(bool hovered) {
  if (!hovered) hoverEvent({});
}

// Setting the same ends again fits them to the new length.
void TextView::onTextChange(const std::string&, const std::string&) { setSelection(selectionStart_, selectionEnd_); }

/// Unlike a label's, its text is never shortened: each letter can be selected where it stands.
void TextView::paintText(Painter& painter) {
  const TextLayout& layout = textLayout();
  const Point at = textPosition();
  const Rect clip = painter.clip();
  const auto selected = hasSelection() ? placesOf(layout, selectionStart(), selectionEnd(), at) : std::vector<Rect>();
  painter.setClip(clip.intersection(textArea()));
  for (const Rect& rect : selected) painter.fill(rect, selectionBackground_);
  // A text that fits in width may paint beyond the area, for instance when it is too tall, unless
  // the widget clips. The backgrounds above stay within the area.
  if (!isClipping() && layout.size().width <= textArea().width) painter.setClip(clip);
  painter.text(layout, at, looks().color);
  // The whole layout is painted again at the same place, cut to each rectangle, so that selected
  // letters change colour without moving.
  for (const Rect& rect : selected) {
    painter.setClip(clip.intersection(textArea()).intersection(rect));
    painter.text(layout, at, selectionColor_);
  }
  painter.setClip(clip);
}

}  // namespace qn
