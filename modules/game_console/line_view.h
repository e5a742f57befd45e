#pragma once

#include "engine/base/last_seen.h"
#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "modules/game_console/chat_lines.h"

namespace qn::game_console {

/// Shows a tab's lines, wrapped, the newest at the bottom. It knows how high each one is, and paints only those in
/// sight. It follows new lines until the player scrolls up, and while no button is held. He selects text by dragging.
class LineView : public Widget {
  OBJECT(LineView)
 public:
  ChatLines& lines() const { return *lines_; }
  void setLines(Ref<ChatLines> lines);
  void setScrollBar(ScrollBar& bar);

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
  bool onClick(Point point) override;
  void onHoverChange(bool hovered) override;
  void paintContent(Painter& painter) override;

 private:
  struct Place {
    std::size_t line = 0, character = 0;
    friend auto operator<=>(const Place&, const Place&) = default;
  };

  // Heights are counted from the top of the first line that was measured, however many have gone since.

  /// Where lines are shown: as high as a number of whole ones.
  Rect room() const;
  void measureAll();
  void measureNew();
  void follow(std::size_t gone);
  void scrollTo(std::int64_t top);
  std::int64_t lastScroll() const { return edges_.back() - room_.height; }
  /// The nearest one; there must be any.
  std::size_t lineAtHeight(std::int64_t height) const;
  std::int64_t heightAt(Point point) const { return scroll_ + point.y - room().y; }

  TextLayout layoutOf(std::size_t line) const;
  Point originOf(std::size_t line) const;
  /// Where that now stands which the player saw at this point when he set out for the press.
  Point aimedPoint(Point point) const { return {point.x, point.y + aimOffset_}; }
  std::optional<std::size_t> lineAt(Point point) const;
  /// The nearest among the lines in sight.
  Place placeAt(Point point) const;
  std::string keywordAt(Point point) const;
  void select(Place from, Place to);
  /// The first selected character of a line, and the one behind the last.
  std::pair<std::size_t, std::size_t> selectedIn(std::size_t line) const;

  Ref<ChatLines> lines_ = make<ChatLines>();
  std::vector<Ref<Slot>> following_;
  std::deque<std::int64_t> edges_{0};  // the top of each line, then the bottom of the last
  Size room_;
  std::int64_t scroll_ = 0;  // the height that is seen at the top
  bool followsEnd_ = true, isMovingBar_ = false;
  LastSeen<std::int64_t> seenScroll_;
  int aimOffset_ = 0;  // since the latest press
  Weak<ScrollBar> bar_;

  Place selectionStart_, selectionEnd_;
  std::optional<Place> pressed_;  // while the left button is held
  Color selectionBackground_;
  bool isOutlined_ = false;  // to be read on any ground
  PointerCursor cursor_;
};

}  // namespace qn::game_console
