#pragma once

#include "engine/base/geometry.h"
#include "engine/graphics/painter.h"

namespace qn {

/// Text alignment: a horizontal and a vertical part.
enum Align {
  AlignNone = 0, AlignLeft = 1, AlignRight = 2, AlignTop = 4, AlignBottom = 8, AlignHorizontalCenter = 16,
  AlignVerticalCenter = 32, AlignCenter = 48
};
enum class AutoFit { None, Size, Height };

/// How a widget is painted: everything that a style, one of its states, or code can change about it.
struct Looks {
  Color background = {0, 0, 0, 0};
  Rect backgroundRect;  // relative to the widget; empty: all of it
  Borders borderWidth;
  Color borderTop, borderRight, borderBottom, borderLeft;

  Ref<Image> image;
  Rect imageClip, imageRect;
  Borders imageBorder;
  Size imageSize;
  Point imageOffset;
  Color imageColor;
  double imageRotation = 0;
  bool imageFixedRatio = false, imageRepeated = false, imageSmooth = true;

  Ref<Image> icon;
  Rect iconClip;
  Size iconSize;
  Point iconOffset;
  Color iconColor;
  int iconAlign = AlignCenter;

  Ref<Font> font;
  Color color;
  int textAlign = AlignCenter;
  Point textOffset;
  bool textWrap = false;
  int textOverflowLimit = 0;  // characters, 0: none
  AutoFit autoFit = AutoFit::None;

  double opacity = 1;
};

}  // namespace qn
