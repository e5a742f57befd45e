#pragma once

#include <cmath>
#include <optional>

namespace qn {

/// A CSS length: pixels, a percentage of the container, or both ("calc(100% - 20px)").
struct Length {
  double share = 0;
  int pixels = 0;
  /// Rounded down, so that percentages that add up to 100 fit; but 33.33 % of 300 is meant to be 100.
  int of(int whole) const { return static_cast<int>(std::floor(share * whole + 0.05)) + pixels; }
  friend bool operator==(const Length&, const Length&) = default;
};

enum class DisplayKind { Block, Inline, Flex, Table, RowGroup, Row, Cell, None };
/// The start and the end are those of the page's direction, the flex ones those of the row or column, which may run in
/// reverse.
enum class FlexJustify { FlexStart, FlexEnd, Start, End, Center, Between, Around, Evenly };
enum class CrossAlign { Stretch, FlexStart, FlexEnd, Start, End, Center, Baseline };
/// What stands before each item of a list.
enum class ListMarker { None, Disc, Decimal };

/// An element's CSS layout properties beyond those of every widget. Sizes, margins and padding in pixels are stored in
/// the widget, so that code can change them.
struct BoxRules {
  DisplayKind display = DisplayKind::Block;
  bool isInline = false;  // it stands in a line with its neighbours, whatever is inside it
  bool isAbsolute = false, isRelative = false;
  std::optional<Length> top, right, bottom, left;  // the insets of an absolute or relative element
  std::optional<Length> width, height, minimumWidth, maximumWidth, minimumHeight, maximumHeight;
  bool isMarginAutoTop = false, isMarginAutoRight = false, isMarginAutoBottom = false, isMarginAutoLeft = false;
  bool fitsContent = false;                        // no wider than what is inside it
  bool isFirm = false;                             // a widget such as a button, which flex layout does not shrink
  bool isSoftWidth = false, isSoftHeight = false;  // may shrink below its content, since it sets a minimum size

  // What is inside it
  double textAlign = 0;  // 0 left, 0.5 in the middle, 1 right
  bool isColumn = false, wraps = false, isReversed = false, isWrapReversed = false;
  FlexJustify along = FlexJustify::FlexStart;
  CrossAlign across = CrossAlign::Stretch;
  std::optional<FlexJustify> lines;  // align-content of a wrapping row; none: its lines stretch
  bool hasEqualColumns = false, collapsesBorders = false;
  bool keepsBar = false;                   // the scroll bar is there even when there is nothing to scroll
  CrossAlign content = CrossAlign::Start;  // of a cell or a button, whose content is lower than itself
  int rowGap = 0, columnGap = 0;

  // Among its neighbours
  double grow = 0, shrink = 1;
  std::optional<Length> basis;
  std::optional<CrossAlign> self;
  CrossAlign vertical = CrossAlign::Baseline;  // in a line, or in a table's cell
  int columns = 1, rows = 1;                   // that a cell takes
  bool isBreak = false;                        // the line ends here
  bool isPicture = false;                      // as large as its picture, where it has no size of its own

  bool ownsColor = false, ownsFont = false;  // and does not take its parent's

  friend bool operator==(const BoxRules&, const BoxRules&) = default;
};

}  // namespace qn
