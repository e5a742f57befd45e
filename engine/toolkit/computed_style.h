#pragma once

#include <cstring>

#include "engine/base/geometry.h"
#include "engine/graphics/font.h"
#include "engine/graphics/image.h"

namespace qn {

/// Text alignment: a horizontal and a vertical part.
enum Align {
  AlignNone = 0,
  AlignLeft = 1,
  AlignRight = 2,
  AlignTop = 4,
  AlignBottom = 8,
  AlignHorizontalCenter = 16,
  AlignVerticalCenter = 32,
  AlignCenter = 48
};
enum class AutoFit { None, Size, Height };

/// How a widget is painted: everything that a style, one of its states, or code can change about it.
struct ComputedStyle {
  Color background = {0, 0, 0, 0};
  Rect backgroundRect;  // relative to the widget; all 0: the whole widget
  Borders borderWidth;
  Color borderTop, borderRight, borderBottom, borderLeft;

  Ref<Image> image;
  Rect imageClip;  // the part of the picture; all 0: the whole picture
  Rect imageRect;  // relative to the widget: where the picture shows, uncovered and not stretched; all 0: everywhere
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

  Ref<Font> font;  // none: the standard one
  Ref<Font> usedFont() const { return font ? font : Font::standard(); }
  Color color;
  int textAlign = AlignCenter;
  Point textOffset;
  bool textWrap = false;
  int textOverflowLimit = 0;  // characters, 0: none
  AutoFit autoFit = AutoFit::None;

  double opacity = 1;  // children included
  Name shader;         // colours all that it paints itself (see Shaders); empty: plainly

  int lineHeight = 0;      // of its text; 0: the font's
  bool concealed = false;  // it keeps its place, but neither it nor its children are seen or react
  double shownOpacity() const { return concealed ? 0 : opacity; }
};

/// One member of ComputedStyle, type-erased, so that changes made by code can be reapplied when the state changes.
class StyleField {
 public:
  template <class T>
  explicit StyleField(T ComputedStyle::*what) {
    static_assert(sizeof what == sizeof what_);
    std::memcpy(what_, &what, sizeof what);
    copy_ = [](const StyleField& part, ComputedStyle& to, const ComputedStyle& from) {
      T ComputedStyle::*what;
      std::memcpy(&what, part.what_, sizeof what);
      to.*what = from.*what;
    };
  }
  void copy(ComputedStyle& to, const ComputedStyle& from) const { copy_(*this, to, from); }
  friend bool operator==(const StyleField& a, const StyleField& b) {
    return std::memcmp(a.what_, b.what_, sizeof a.what_) == 0;
  }

 private:
  unsigned char what_[sizeof(std::ptrdiff_t)];
  void (*copy_)(const StyleField&, ComputedStyle&, const ComputedStyle&);
};

}  // namespace qn
