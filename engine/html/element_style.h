#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/html/box_rules.h"
#include "engine/html/style_sheet.h"

namespace qn {

/// What becomes of a text's own blanks and line breaks, and whether its lines are broken where they are too long.
struct WhiteSpace {
  bool wraps = true, keepsBlanks = false, keepsLines = false;
  friend bool operator==(const WhiteSpace&, const WhiteSpace&) = default;
};

/// The properties that an element's children inherit.
struct InheritedStyle {
  std::string color, font;
  double textAlign = 0;
  std::optional<Length> lineHeight;  // its share is that of the font's size; none: as the font says
  WhiteSpace whiteSpace;
  ListMarker marker = ListMarker::None;
  std::shared_ptr<const std::map<std::string, std::string>> variables;  // "--name"; none: no variables
  friend bool operator==(const InheritedStyle&, const InheritedStyle&) = default;
};

/// What the rules for one element amount to: attributes for its style in the toolkit, and its place in the page.
///
///     color, font, text-align, line-height, white-space, list-style      are handed down
///     background, border, opacity, visibility, width, margin, padding, position, inset, overflow, display, flex,
///     gap, justify-content, align-items and their kin work as in a browser, sizes with padding and border included
///     appearance: GoldButton           the style of the toolkit that the element begins as
///     overflow: auto                   what is too much can be scrolled to, unless the element has an appearance
///     anything else                    a property of the widget: "image-clip: 0 0 16 16"
///
/// "var(--name)" is a variable of the page, else the one of that name in the toolkit's own styles.
class ElementStyle {
 public:
  using Attributes = std::vector<std::pair<std::string, std::string>>;

  explicit ElementStyle(const InheritedStyle& parent) : inherited(parent) { rules.textAlign = parent.textAlign; }

  /// Whether it only affects appearance, and is safe to take from untrusted markup.
  static bool isHarmless(const Declaration& declaration);
  /// Throws for one that makes no sense.
  void apply(const Declaration& declaration);
  /// The value with its variables substituted.
  std::string filledIn(std::string value) const;
  /// The toolkit's attributes for all that was applied.
  Attributes attributes() const;

  std::string appearance;
  InheritedStyle inherited;
  BoxRules rules;
  bool scrolls = false;

 private:
  friend struct PropertyReaders;
  struct Side {
    std::optional<int> margin, padding, border;
    std::string borderColor;
    bool hasHadBorder = false;  // before a later rule may have taken it away
  };
  void set(std::string name, std::string value);
  void setSides(std::string_view value, void (*set)(ElementStyle&, int side, std::string_view value));
  void setMargin(int side, std::string_view value);
  void setBorder(int side, std::string_view value);

  Attributes attributes_;
  Side sides_[4];  // top, right, bottom, left
};

}  // namespace qn
