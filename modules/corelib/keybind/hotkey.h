#pragma once

#include <optional>
#include <string>

#include "engine/base/convert.h"

namespace qn {

/// What keys do: On while the chat takes what is typed, Off while letters are keys of the game.
enum class ChatMode { On = 1, Off = 2 };

/// Two key combinations for one thing, in their canonical form; an empty one is none.
struct KeyPair {
  std::string primary, secondary;
  bool has(const std::string& combo) const { return !combo.empty() && (combo == primary || combo == secondary); }
  friend bool operator==(const KeyPair&, const KeyPair&) = default;
};
DESCRIBE(KeyPair, primary, secondary)

/// The numbers stand in the players' files.
enum class HotkeyAction {
  UseOnYourself = 1,
  UseWithCrosshair,
  UseOnTarget,
  Equip,
  Use,
  WriteText,
  SendText,
  CastSpell
};

struct HotkeyData {
  std::optional<std::uint16_t> itemId;
  std::optional<std::int16_t> subType;          // none: any
  std::optional<std::string> text;              // to write or to send
  std::optional<std::string> words, parameter;  // of a spell
};
DESCRIBE(HotkeyData, itemId, subType, text, words, parameter)

/// A key of the player's own that uses an item, writes a text or casts a spell.
struct Hotkey {
  HotkeyAction action{};
  HotkeyData data;
  KeyPair keys;
};

}  // namespace qn
