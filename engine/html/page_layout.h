#pragma once

#include "engine/html/element.h"
#include "engine/toolkit/layout_pass.h"

namespace qn {

/// Places the elements of a page as a browser does: blocks, lines, flexible rows and columns, and tables.
///
/// A widget's children are laid out when the toolkit's layout pass asks for it. Laying out an element also lays out its
/// subtree, since its height depends on that; unchanged subtrees are skipped.
class PageLayout {
 public:
  /// The layout that makes a widget place its children like those of a page.
  static const std::shared_ptr<const BoxLayout>& the();

  // For the kinds of layout. Widths and heights include the padding, not the margins; -1: none is given.

  /// The room inside an element, in its own coordinates. The height may be unknown.
  struct Room {
    int x, y, width, height;
  };

  static const BoxRules& rules(const Widget& widget);
  /// Whether it is in normal flow: shown, and not absolutely positioned.
  static bool isPlaced(const Widget& widget);
  /// A picture alone is as large as its file says; a frame around something has no size of its own.
  static bool isPicture(const Widget& widget);
  /// The max-content width: on as few lines as possible.
  static int naturalWidth(Widget& widget);
  /// The fit-content width in this much room.
  static int fitWidth(Widget& widget, int room);
  /// The min-content width: the least in which nothing is cut.
  static int leastWidth(Widget& widget);
  /// The same without regard to a width that it asks for.
  static int contentWidth(Widget& widget);
  /// What the widget or its rules ask for; -1: nothing.
  static int givenWidth(const Widget& widget, int room);
  static int givenHeight(const Widget& widget, int room);
  static int boundWidth(const Widget& widget, int width, int room);
  static int boundHeight(const Widget& widget, int height, int room);
  /// The height that it has at this width. All inside it is in its place then.
  static int heightAt(Widget& widget, int width, int given = -1);
  /// The same in a room of this height, of which it may ask for a share.
  static int heightIn(Widget& widget, int width, int room);
  /// The same without regard to a height that it asks for.
  static int contentHeight(Widget& widget, int width);
  /// The same without regard to a least or greatest height either.
  static int flowHeight(Widget& widget, int width);
  static int flowWidth(Widget& widget);
  /// Its height is known now, so that parts of it can be shares of that.
  static void setKnownHeight(Widget& widget);
  /// Its own place, and those of what is inside it, have to be found anew.
  static void forget(Widget& widget);
  /// Into its place, from which it may be moved by shares of the room around it.
  static void put(Widget& widget, Rect box, const Room& room);

  // Of texts

  /// The width of a blank between two words in it.
  static int blankWidth(const Widget& widget);
  static int lineHeight(const Widget& widget);
  /// Whether a blank stands before it.
  static bool isSpaced(const Widget& widget);
  /// The distance from its top to the baseline of its first or last line, when it has one.
  static std::optional<int> baseline(const Widget& widget, int height, bool isOfLast = false);
  /// The distance from its top to where it stands in a line of text.
  static int lineBaseline(const Widget& widget, int height);

 private:
  static int place(Widget& widget);
  static bool counts(const Widget& widget);
  static int arrange(Widget& widget, int width, int given);
  static void placeAbsolute(Widget& widget, Size size);

  // Each gives the height of the content.
  static int blocks(Widget& widget, const Room& room);
  static int flex(Widget& widget, const Room& room);
  /// Of a flexible column that continues beside itself where its height is full.
  static int wrappedWidth(Widget& widget, int height);
  static int table(Widget& widget, const Room& room);
  /// Of all columns with their gaps, the least or the natural one. Cached, or each table around a table would triple
  /// the work.
  static int columnsWidth(Widget& table, bool least);
  static int measureColumns(Widget& table, bool least);
};

inline bool hasPageLayout(const Widget& widget) { return widget.layout() == PageLayout::the().get(); }

}  // namespace qn
