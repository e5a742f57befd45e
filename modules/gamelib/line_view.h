#pragma once

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/gamelib/chat_lines.h"

namespace qn {

/// Shows a conversation, its newest line at the bottom. It knows how high each line is, and paints only those in sight.
/// It follows new ones until the player scrolls up. He selects text by dragging, and clicks on keywords. While he holds
/// a mouse button there, new lines move nothing.
class LineView : public Widget {
  OBJECT(LineView)
 public:
  LineView();
  ChatLines& lines() const { return *lines_; }
  void setLines(Ref<ChatLines> lines);
  void setScrollBar(ScrollBar& bar);
  /// Scrolls to the latest line, and follows new ones again.
  void showEnd() { scrollTo(lastScroll()); }

  void selectAll();
  void clearSelection() { select({}, {}); }
  /// One line of text for each line that is touched.
  std::string selectedText() const;

  /// Where a character of a line stands on the screen: the middle of its left edge.
  Point pointOf(std::size_t line, std::size_t character) const;

  Signal<"onKeywordClick", const std::string&> keywordClicked;
  /// A right click on a line, or beside all of them.
  Signal<"onMenu", ChatLine*, Point> menuRequested;

 protected:
  void onGeometryChange(const Rect& now, const Rect& before) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onMouseMove(Point point, Point moved) override;
  bool onMouseRelease(Point point, MouseButton button) override;
  bool onMouseWheel(Point point, MouseWheel direction) override;
  void onHoverChange(bool hovered) override;
  void paintContent(Painter& painter) override;

 private:
  struct Place {
    std::size_t line = 0, character = 0;
    friend auto operator<=>(const Place&, const Place&) = default;
  };
  struct Keyword {
    std::string word;
    Rect place;  // on the screen; of a wrapped one, the part in one row
  };
  struct Press {
    Place place;
    std::optional<Keyword> keyword;
  };

  // Heights are counted from the top of the first line that was measured, however many have gone since.

  /// Where lines are shown: as high as a number of whole ones.
  Rect room() const;
  void measureAll();
  void measureNew();
  void measureAgain(std::size_t line);
  void follow(std::size_t gone);

  /// The player scrolls.
  void scrollTo(std::int64_t top);
  /// The lines or the room have changed, or he has let go.
  void settle();
  void show(std::int64_t top);
  std::int64_t lastScroll() const { return edges_.back() - room_.height; }
  /// Lines that do not fill the room stand at its bottom.
  std::int64_t withinLines(std::int64_t top) const { return std::min(std::max(top, edges_.front()), lastScroll()); }
  /// The nearest one; there must be any.
  std::size_t lineAtHeight(std::int64_t height) const;
  std::int64_t heightAt(Point point) const { return scroll_ + point.y - room().y; }

  TextLayout layoutOf(std::size_t line) const;
  Point originOf(std::size_t line) const;
  std::optional<std::size_t> lineAt(Point point) const;
  /// The nearest among the lines in sight.
  Place placeAt(Point point) const;
  std::optional<Keyword> keywordAt(Point point) const;
  /// He has pressed one, and would click on it by letting go here.
  bool isOnKeyword(const Press& press, Point point) const;
  void select(Place from, Place to);
  /// The first selected character of a line, and the one behind the last.
  std::pair<std::size_t, std::size_t> selectedIn(std::size_t line) const;

  Ref<ChatLines> lines_ = make<ChatLines>();
  std::vector<Ref<Slot>> following_;
  std::deque<std::int64_t> edges_{0};  // the top of each line, then the bottom of the last
  Size room_;
  std::int64_t scroll_ = 0;  // the height that is seen at the top
  bool followsEnd_ = true, isMovingBar_ = false;
  Weak<ScrollBar> bar_;

  Place selectionStart_, selectionEnd_;
  std::optional<Press> pressed_;  // while the left button is held
  Color selectionBackground_;
  bool isOutlined_ = false;  // to be read on any ground
  PointerCursor cursor_;
};

}  // namespace qn
