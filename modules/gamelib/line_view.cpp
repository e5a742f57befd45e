/*
 * Shows chat lines that live outside the view, wrapped to its width, with scrolling, a selection
 * and clickable keywords. The heights are kept as running edges: line n reaches from edges_[n] to
 * edges_[n + 1], and scroll_ is a height on the same scale, whose start need not be 0. Signals
 * from the lines lead to follow or measureAgain, which correct the edges and end in settle; that
 * picks the scroll position and show hands it to the bar. Layouts are made anew when needed, so
 * only heights are stored.
 */
#include "modules/gamelib/line_view.h"

#include <algorithm>

#include "engine/graphics/painter.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/text_view.h"
#include "engine/view/outlined_text.h"

namespace qn {

Class& LineView::type() {
  static Class c =
      Class::of<LineView>("UIConsoleBuffer", Widget::type())
          .property(
              "selectionBackgroundColor", [](LineView& view) { return view.selectionBackground_; },
              [](LineView& view, Color color) { view.selectionBackground_ = color; })
          .property(
              "outlined", [](LineView& view) { return view.isOutlined_; },
              [](LineView& view, bool on) { view.isOutlined_ = on; })
          .operation("selectAll", &LineView::selectAll)
          .operation("clearSelection", &LineView::clearSelection)
          .property("selectionText",
                    [](LineView& view) {
                      // A script gets nil for an empty selection, not an empty string.
                      return view.selectionStart_ < view.selectionEnd_ ? Value(view.selectedText()) : Value();
                    })
          .property("selection",
                    [](LineView& view) -> Value {
                      // Scripts count lines from 1, hence the added ones here and the subtracted
                      // ones in pointOf.
                      if (view.selectionStart_ == view.selectionEnd_) return {};
                      return Record{{"first", view.selectionStart_.line + 1}, {"last", view.selectionEnd_.line + 1}};
                    })
          .operation("pointOf",
                     [](LineView& view, std::size_t line, std::size_t character) {
                       if (line < 1 || line > view.lines().size()) throw std::runtime_error("there is no such line");
                       return view.pointOf(line - 1, character - 1);
                     })
          .property("lines",
                    [](LineView& view) { return std::vector(view.lines().all().begin(), view.lines().all().end()); })
          // Script sets ask for the newest line as if it were a child.
          .operation("lastChild",
                     [](LineView& view) { return view.lines().size() ? view.lines().all().back().get() : nullptr; })
          .operation("destroyChildren", [](LineView& view) { view.lines().clear(); });
  return c;
}

LineView::LineView() {
  // Made without an owner, so the connection does not hang on the code that happens to create the
  // view.
  const CodeOwnerScope nobody(nullptr);
  connect(this, fontChanged, [this] { measureAll(); });
}

void LineView::setLines(Ref<ChatLines> lines) {
  // The former lines may live on in another place and must no longer move this view's edges.
  for (const Ref<Slot>& slot : following_) slot->disconnect();
  lines_ = std::move(lines);
  const auto startAnew = [this] {
    pressed_.reset();
    clearSelection();
    measureAll();
  };
  const CodeOwnerScope nobody(nullptr);  // whoever opened the tab may end before it
  following_ = {connect(this, lines_->shifted, [this](std::size_t gone) { follow(gone); }),
                connect(this, lines_->rewritten, [this](std::size_t line) { measureAgain(line); }),
                connect(this, lines_->recolored, [this] { repaint(); }), connect(this, lines_->thinned, startAnew)};
  startAnew();
  // New lines are shown from their end, and scrollTo notes that the view is there and should
  // follow.
  scrollTo(lastScroll());
}

void LineView::setScrollBar(ScrollBar& bar) {
  bar_ = &bar;
  const CodeOwnerScope nobody(nullptr);
  connect(this, bar.valueChanged, [this](std::int64_t value, double) {
    // The bar counts from 0 and the edges from their own front. Values that show itself sets are
    // ignored, or they would come back as scrolling by the player.
    if (!isMovingBar_) scrollTo(edges_.front() + value);
  });
  settle();
}

// Heights

Rect LineView::room() const {
  // Cuts the height to whole text lines and leaves the rest free at the top: 100 pixels with lines
  // of 14 leave 2 above and 98 for text. The max keeps a line height of 0 from dividing.
  Rect room = paddingRect();
  const int rest = room.height % std::max(looks().usedFont()->lineHeight(), 1);
  room.y += rest;
  room.height -= rest;
  return room;
}

void LineView::onGeometryChange(const Rect&, const Rect&) {
  // A new width wraps the lines differently and calls for measuring them all; a new height alone
  // only moves the scroll position.
  const Size before = std::exchange(room_, room().size());
  if (room_ == before) return;
  if (room_.width != before.width) return measureAll();
  settle();
}

void LineView::measureAll() {
  // The line at the top is remembered before the edges are thrown away, so that the same line is
  // on top after wrapping anew.
  const std::size_t topLine = edges_.size() > 1 ? lineAtHeight(scroll_) : 0;
  room_ = room().size();
  edges_ = {0};
  measureNew();
  scroll_ = withinLines(edges_[std::min(topLine, edges_.size() - 1)]);
  settle();
}

void LineView::measureNew() {
  // There is one edge more than measured lines, so this goes on with the first unmeasured one. It
  // relies on edges_ holding at least its starting edge.
  for (std::size_t line = edges_.size() - 1; line < lines_->size(); ++line)
    edges_.push_back(edges_.back() + layoutOf(line).size().height);
}

void LineView::measureAgain(std::size_t line) {
  const std::int64_t growth = layoutOf(line).size().height - (edges_[line + 1] - edges_[line]);
  // What is in sight below the line stays where it is.
  const auto behind = edges_.begin() + static_cast<std::ptrdiff_t>(line) + 1;
  // For a line wholly above the view the edges before it move up instead. With edges 0, 14, 28 and
  // scroll_ at 14, a first line that grows by 14 gives -14, 14, 28, and nothing in sight moves.
  if (*behind <= scroll_)
    std::for_each(edges_.begin(), behind, [growth](std::int64_t& edge) { edge -= growth; });
  else
    std::for_each(behind, edges_.end(), [growth](std::int64_t& edge) { edge += growth; });
  // The rewritten text may be shorter, so places inside it can no longer be relied on.
  if (selectionStart_.line <= line && line <= selectionEnd_.line) clearSelection();
  if (pressed_ && pressed_->place.line == line) pressed_.reset();
  settle();
}

void LineView::follow(std::size_t gone) {
  if (gone > 0) {
    // The remaining edges keep their values, so scroll_ stays right without correction. At least
    // one edge must stay for measureNew to build on.
    edges_.erase(edges_.begin(), edges_.begin() + static_cast<std::ptrdiff_t>(std::min(gone, edges_.size() - 1)));
    const auto moved = [gone](Place place) {
      return place.line < gone ? Place() : Place{place.line - gone, place.character};
    };
    select(moved(selectionStart_), moved(selectionEnd_));
    if (pressed_) pressed_->place = moved(pressed_->place);
  }
  measureNew();
  settle();
}

void LineView::scrollTo(std::int64_t top) {
  show(withinLines(top));
  // The player's own scrolling decides this both ways: leaving the end stops the following,
  // reaching it starts it again.
  followsEnd_ = scroll_ == lastScroll();
}

void LineView::settle() {
  // While the mouse is held the text stands still, or new lines would slide away under a
  // selection; onMouseRelease catches up.
  if (isPressed()) return show(scroll_);
  show(followsEnd_ ? lastScroll() : withinLines(scroll_));
  // Can only switch following on: lines that have just been added must not end it.
  followsEnd_ |= scroll_ == lastScroll();
}

void LineView::show(std::int64_t top) {
  scroll_ = top;
  repaint();
  if (!bar_) return;
  // Setting range and value makes the bar report changes, which the flag keeps from scrolling the
  // view in turn.
  isMovingBar_ = true;
  bar_->setRange(0, static_cast<double>(std::max<std::int64_t>(lastScroll() - edges_.front(), 0)));
  bar_->setValue(static_cast<double>(scroll_ - edges_.front()));
  isMovingBar_ = false;
}

std::size_t LineView::lineAtHeight(std::int64_t height) const {
  return static_cast<std::size_t>(std::upper_bound(edges_.begin() + 1, edges_.end() - 1, height) - edges_.begin() - 1);
}

// Places

TextLayout LineView::layoutOf(std::size_t line) const {
  const ColoredText& shown = lines()[line].shown;
  return {shown.text, looks().usedFont(), std::max(room_.width, 0), shown.runs};
}

Point LineView::originOf(std::size_t line) const {
  return room().position() + Point{0, static_cast<int>(edges_[line] - scroll_)};
}

Point LineView::pointOf(std::size_t line, std::size_t character) const {
  // Half a line lower than the layout's point, so that the result lies within the text row and not
  // on its border.
  return originOf(line) + layoutOf(line).pointOf(character) + Point{0, looks().usedFont()->lineHeight() / 2};
}

std::optional<std::size_t> LineView::lineAt(Point point) const {
  const std::int64_t height = heightAt(point);
  if (height < edges_.front() || height >= edges_.back()) return std::nullopt;
  return lineAtHeight(height);
}

LineView::Place LineView::placeAt(Point point) const {
  const std::int64_t height = heightAt(point);
  // A point outside the view is held to the lines in sight. Beyond the chosen line itself, the
  // place is its start or its end.
  const std::size_t line = lineAtHeight(std::max(std::min(height, scroll_ + room_.height - 1), scroll_));
  if (height < edges_[line]) return {line, 0};
  if (height >= edges_[line + 1]) return {line, lines()[line].shown.text.size()};
  return {line, layoutOf(line).positionAt(point - originOf(line))};
}

std::optional<LineView::Keyword> LineView::keywordAt(Point point) const {
  const auto line = lineAt(point);
  if (!line || lines()[*line].shown.events.empty()) return {};
  const TextLayout layout = layoutOf(*line);
  // A keyword that wraps has several rectangles; just the one under the point is kept, so a click
  // has to end on the same piece.
  for (const auto& [first, length] : lines()[*line].shown.events)
    for (const Rect& piece : placesOf(layout, first, first + length, originOf(*line)))
      if (piece.contains(point)) return Keyword{layout.text().substr(first, length), piece};
  return {};
}

// The selection

void LineView::select(Place from, Place to) {
  // The mouse may be dragged upwards, so the places are put in order here, and other code can rely
  // on start not being behind end.
  selectionStart_ = std::min(from, to);
  selectionEnd_ = std::max(from, to);
  repaint();
}

void LineView::selectAll() {
  // Without lines, count - 1 would wrap round.
  if (const std::size_t count = lines_->size()) select({}, {count - 1, lines()[count - 1].shown.text.size()});
}

std::pair<std::size_t, std::size_t> LineView::selectedIn(std::size_t line) const {
  if (line < selectionStart_.line || line > selectionEnd_.line) return {};
  return {line == selectionStart_.line ? selectionStart_.character : 0,
          line == selectionEnd_.line ? selectionEnd_.character : lines()[line].shown.text.size()};
}

std::string LineView::selectedText() const {
  if (selectionStart_ == selectionEnd_) return {};
  std::vector<std::string> pieces;
  for (std::size_t line = selectionStart_.line; line <= selectionEnd_.line; ++line) {
    const auto [first, end] = selectedIn(line);
    pieces.push_back(lines()[line].shown.text.substr(first, end - first));
  }
  return join(pieces, "\n");
}

// The mouse

bool LineView::onMousePress(Point point, MouseButton button) {
  if (button != MouseButton::Left) return false;
  clearSelection();
  pressed_.reset();
  // placeAt needs a line to exist, hence the check.
  if (lines_->size()) pressed_ = {placeAt(point), keywordAt(point)};
  return false;
}

bool LineView::isOnKeyword(const Press& press, Point point) const {
  return press.keyword && press.keyword->place.contains(point);
}

bool LineView::onMouseMove(Point point, Point) {
  if (pressed_ && isPressed()) {
    // While the mouse is still on the pressed keyword the selection stays empty, so a slightly
    // unsteady click selects nothing.
    if (lines_->size()) select(pressed_->place, isOnKeyword(*pressed_, point) ? pressed_->place : placeAt(point));
    return true;
  }
  if (!isHovered() || !keywordAt(point))
    cursor_.restore();
  else if (cursorChoice().native || cursorChoice().animated)
    cursor_.show("hand", "pointerbutton");
  return false;
}

bool LineView::onMouseRelease(Point point, MouseButton button) {
  addEvent(this, [this] { settle(); });  // once the release has been answered
  if (button == MouseButton::Left) {
    // The press is taken out before the signal, so whoever answers it finds the view without one.
    const auto press = std::exchange(pressed_, std::nullopt);
    const bool isSecond = InputRouter::the().isSecondPress();  // that would answer the next question, unread
    if (press && !isSecond && isOnKeyword(*press, point)) keywordClicked(press->keyword->word);
  }
  if (button != MouseButton::Right || !containsPoint(point)) return false;
  const auto line = lineAt(point);
  // Below or above the lines there is still a menu, with a null line.
  menuRequested(line ? &lines()[*line] : nullptr, point);
  return true;
}

bool LineView::onMouseWheel(Point, MouseWheel direction) {
  const int step = 3 * looks().usedFont()->lineHeight();
  scrollTo(scroll_ + (direction == MouseWheel::Up ? -step : step));
  return true;
}

void LineView::onHoverChange(bool hovered) {
  if (!hovered) cursor_.restore();
}

void LineView::paintContent(Painter& painter) {
  const Rect clip = painter.clip();
  painter.setClip(clip.intersection(room()));
  const std::int64_t bottom = scroll_ + room_.height;
  // Begins at the line that crosses the upper edge and stops below the view, so long histories
  // cost no more to paint than what is in sight.
  for (std::size_t line = lines_->size() ? lineAtHeight(scroll_) : 0; line < lines_->size() && edges_[line] < bottom;
       ++line) {
    const TextLayout layout = layoutOf(line);
    const Point at = originOf(line);
    const auto [first, end] = selectedIn(line);
    // The selection is filled first, since the text has to lie on top of it.
    for (const Rect& piece : placesOf(layout, first, end, at)) painter.fill(piece, selectionBackground_);
    const Color color = lines()[line].color.value_or(looks().color);
    isOutlined_ ? outlinedText(painter, layout, at, color) : painter.text(layout, at, color);
  }
  painter.setClip(clip);
}

}  // namespace qn
