#pragma once

namespace qn {

class Item;

/// The item under the pointer while the player drags it, in the style "UIDragIcon".
class DragIcon {
 public:
  /// Follows the pointer until it is hidden.
  static void display(Item& item);
  static void hide();
  /// The next one is made anew.
  static void destroy();

  /// Whether the player wants it: the options module sets this.
  static inline bool isWanted = true;
};

}  // namespace qn
