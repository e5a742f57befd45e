#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/font.h"

namespace qn {

/// A text with colours, laid out: the same for labels, edits, tooltips and what stands over the map.
class TextLayout {
 public:
  /// A piece of the text with its own colour or font. Runs follow each other; between them the text is plain.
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
    int left = 0, height = 0;
    int ascent = 0;  // from its top to the baseline
  };

  TextLayout() = default;
  /// Wraps between words at this width, inside a word where it alone is wider; 0 never wraps.
  TextLayout(std::string text, Ref<Font> font, int wrapWidth = 0, std::vector<Run> runs = {});

  const std::string& text() const { return text_; }
  const std::vector<Line>& lines() const { return lines_; }
  const std::vector<Run>& runs() const { return runs_; }
  const Ref<Font>& font() const { return font_; }
  Size size() const { return size_; }

  /// From one line's top to the next, in the place of what the fonts say.
  void setLineHeight(int height);
  /// Where shorter lines stand beside the longest: 0 at its left, 0.5 in its middle, 1 at its right.
  void alignLines(double share);

  /// The byte position whose character lies nearest to a point relative to the text's top left corner.
  std::size_t positionAt(Point point) const;
  /// Where the character at a byte position stands.
  Point pointOf(std::size_t position) const;

 private:
  friend class Painter;
  friend class TextReader;

  std::string text_;
  Ref<Font> font_;
  std::vector<Run> runs_;
  std::vector<Line> lines_;
  Size size_;
};

/// Walks over a laid out text character by character, knowing the run of each.
class TextReader {
 public:
  explicit TextReader(const TextLayout& layout, std::size_t position = 0);

  std::size_t position() const { return position_; }
  bool isAtEnd() const { return position_ >= layout_.text_.size(); }
  int character() const { return characterAt(layout_.text_, position_); }
  const Font& font() const { return *font_; }
  /// None where the text is plain.
  const TextLayout::Run* run() const { return run_; }
  /// In 1/64 of a unit.
  int advance() const { return font_->advance(character()); }
  void next();

 private:
  void enter();

  const TextLayout& layout_;
  std::size_t position_, nextRun_ = 0, change_ = 0;
  const TextLayout::Run* run_ = nullptr;
  const Font* font_ = nullptr;
};

}  // namespace qn
