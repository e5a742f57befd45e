#pragma once

#include <compare>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/convert.h"

namespace qn::game_actionbar {

inline constexpr int kBars = 9, kBarsOfSide = 3, kSlots = 50, kSubSlots = 3;

/// One of the fifty places of one of the nine bars. Both count from 1.
struct SlotId {
  int bar = 0, slot = 0;

  /// From "3.17"; none for anything else.
  static std::optional<SlotId> ofText(std::string_view text);
  std::string text() const { return std::to_string(bar) + "." + std::to_string(slot); }
  bool exists() const { return bar >= 1 && bar <= kBars && slot >= 1 && slot <= kSlots; }
  friend auto operator<=>(const SlotId&, const SlotId&) = default;
};
DESCRIBE(SlotId, bar, slot)

/// Where an action is kept: in a slot itself, or at a position of its multi-action.
struct Place {
  SlotId slot;
  int sub = 0;  // 1 to 3; 0: the slot itself
};

/// Each has three bars, in this order.
enum class Side { Bottom, Left, Right };
inline Side sideOf(int bar) {
  return bar >= 7 && bar <= 9 ? Side::Right : bar >= 4 && bar <= 6 ? Side::Left : Side::Bottom;
}
/// "Bottom", as in the names of options.
const char* sideName(Side side);
/// "actionBarShowLeft2" for bar 5.
std::string visibilityOption(int bar);
bool isBarShown(int bar);
bool isBarLocked(int bar);
void setSideLocked(Side side, bool locked);
/// Switches its side on too, without which it would not show.
void setBarShown(int bar, bool shown);

/// What a slot does.
enum class UseType {
  None,
  UseOnYourself,
  UseOnTarget,
  SelectUseTarget,
  Equip,
  Use,
  ChatText,
  PassiveAbility,
  SpecialAction,
  UseAtCursorPosition
};
/// As the store writes it; empty for none.
std::string_view useTypeName(UseType type);
/// The use of an item by its name or number; what is none of them counts as Use.
UseType itemUseOf(const Value& stored);

/// What a slot's tooltip says of such a use of an item, in English; none for what is no use of one.
const char* useTypeTip(UseType type);

struct PassiveAbility {
  int id;
  const char *name, *icon;
};
std::span<const PassiveAbility> passiveAbilities();
const PassiveAbility* passiveAbility(int id);

/// No slot may have these.
std::span<const std::string_view> blockedKeys();
/// Their short forms, by combination: "CF1" for "Ctrl+F1".
const std::map<std::string, std::string>& hotkeyShortcuts();
/// Short enough for a slot's corner.
std::string translateDisplayHotkey(const std::string& combo);

}  // namespace qn::game_actionbar
