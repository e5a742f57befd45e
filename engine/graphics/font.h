#pragma once

#include <string_view>
#include <vector>

#include "engine/base/class.h"
#include "engine/base/geometry.h"

namespace qn {

/// A font by the name that a ".qnfont" file gives it. Glyphs are drawn at the screen's scale, so that text is crisp at
/// any; widths and heights are in the units of layouts.
class Font : public Counted {
 public:
  /// The font of this name; the default font, reported once, when there is none.
  static Ref<Font> named(std::string_view name);
  static Ref<Font> standard();
  /// Reads a ".qnfont" definition, or takes a ".ttf" or ".otf" file under its own name.
  static bool import(std::string_view path);

  const std::string& name() const { return name_; }
  /// From one line's top to the next.
  int lineHeight() const { return lineHeight_; }
  int ascent() const { return ascent_; }
  bool isUnderlined() const { return underlined_; }
  /// How far the pen moves for a character, in 1/64 of a unit.
  int advance(char character) const { return advances_[static_cast<unsigned char>(character)]; }

 private:
  friend class Fonts;
  std::string name_;
  int lineHeight_ = 0, ascent_ = 0;
  bool underlined_ = false;
  std::array<int, 256> advances_{};
};

/// A text with colours, laid out: the same for labels, edits, tooltips and what stands over the map.
class TextLayout {
 public:
  /// A piece of the text with its own colour or font.
  struct Run {
    std::size_t first, length;
    Color color;
    Ref<Font> font;       // none: the text's font
    bool isPlain = true;  // in the text's own colour
    bool isUnderlined = false;
  };
  struct Line {
    std::size_t first, length;  // bytes of the text, without the line break
    int width, top;
  };

  TextLayout() = default;
  /// Wraps between words at this width, inside a word where it alone is wider; 0 never wraps.
  TextLayout(std::string text, Ref<Font> font, int wrapWidth = 0, std::vector<Run> runs = {});

  const std::string& text() const { return text_; }
  const std::vector<Line>& lines() const { return lines_; }
  const std::vector<Run>& runs() const { return runs_; }
  const Ref<Font>& font() const { return font_; }
  Size size() const { return size_; }
  /// The byte position whose character lies nearest to a point relative to the text's top left corner.
  std::size_t positionAt(Point point) const;
  /// Where the character at a byte position stands.
  Point pointOf(std::size_t position) const;

 private:
  std::string text_;
  Ref<Font> font_;
  std::vector<Run> runs_;
  std::vector<Line> lines_;
  Size size_;
};

}  // namespace qn
