#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/graphics/quads.h"

namespace qn {

/// A font by the name that a ".qnfont" file gives it:
///
///     font title
///       file: /fonts/ttf/text-bold.ttf   or beside the definition
///       size: 13                         the height of its em, in units of layouts; fractions too
///       bold: true                       thickened, where the file has no bold letters
///       underline: true
///       spacing: 1                       units more between two characters
///
/// Glyphs are made when first drawn, at the screen's scale, so that text is crisp at any; widths and heights are in the
/// units of layouts. Its letters' widths follow the scale a little: texts are laid out anew when it changes.
class Font : public RefCounted {
 public:
  /// The font of this name; the default font, reported once, when there is none.
  static Ref<Font> named(std::string_view name);
  static Ref<Font> standard();
  /// Reads a ".qnfont" definition, or takes a ".ttf" or ".otf" file under its own name.
  static bool import(std::string_view path);
  /// The screen's scale is another one: glyphs and widths are made anew.
  static void rescaleAll();

  const std::string& name() const { return name_; }
  /// The height of its em.
  double size() const { return size_; }
  /// From one line's top to the next.
  int lineHeight() const { return lineHeight_; }
  int ascent() const { return ascent_; }
  bool isUnderlined() const { return underlined_; }

  /// How far the pen moves for a character, in 1/64 of a unit.
  int advance(int character) const {
    const int known = advances_[static_cast<std::size_t>(character)];
    return known >= 0 ? known : measure(character);
  }

  /// A letter's picture, from the pen's place at the line's top, in units. Empty for blanks.
  struct Glyph {
    float x = 0, y = 0, width = 0, height = 0;
    Region region;
  };
  const Glyph& glyph(int character) const;

  ~Font() override;

 private:
  friend class Fonts;
  struct Face;
  Font();
  int measure(int character) const;
  void rescale();

  std::string name_;
  int lineHeight_ = 0, ascent_ = 0;
  bool underlined_ = false;
  double size_ = 12, spacing_ = 0;
  bool bold_ = false;
  std::shared_ptr<Face> face_;
  mutable std::array<int, 257> advances_;
  mutable std::array<std::unique_ptr<Glyph>, 257> glyphs_;
};

// Each byte of a text is one character, except for the stage marker, which is the three bytes EF BF BD.

constexpr int kStageMarker = 256;
/// The character at a byte position, 0 to 255 or kStageMarker.
inline int characterAt(std::string_view text, std::size_t position) {
  const auto byte = static_cast<unsigned char>(text[position]);
  return byte == 0xEF && text.substr(position, 3) == "\xEF\xBF\xBD" ? kStageMarker : byte;
}
inline std::size_t lengthOf(int character) { return character == kStageMarker ? 3 : 1; }

}  // namespace qn
