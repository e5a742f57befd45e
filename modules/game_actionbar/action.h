#pragma once

#include <array>

#include "modules/game_actionbar/vocabulary.h"
#include "rules/spells.h"

namespace qn::game_actionbar {

/// One thing that a slot can do, or nothing. A spell is a text that consists of its words.
struct Action {
  UseType type = UseType::None;

  std::uint16_t itemId = 0;
  int tier = 0;
  int subType = -1;        // the fluid in a container for fluids
  bool smartMode = false;  // only carried along
  const RuneSpell* rune = nullptr;

  std::string text;
  bool sendAutomatically = false;
  const Spell* spell = nullptr;
  std::optional<std::string> castParam;  // without quotes

  int passive = 0;
  std::string special;

  static Action ofItem(UseType use, std::uint16_t itemId, int tier = 0, bool smartMode = false, int subType = -1);
  static Action ofText(std::string text, bool sendAutomatically);
  /// Nothing for an id that the table lacks.
  static Action ofPassive(int id);
  static Action ofSpecial(std::string id);
  /// From and to the store's form.
  static Action ofRecord(const Record& stored);
  Record record() const;
  /// The same at a position of a multi-action, where an item has one field more.
  Record subRecord() const;

  bool isEmpty() const { return type == UseType::None; }
  bool isItem() const { return itemId != 0; }
  bool isText() const { return type == UseType::ChatText; }
  bool canBeSubAction() const { return isItem() || isText(); }
  /// Its spell, or that of its rune; else none.
  const Castable* castable() const { return spell ? static_cast<const Castable*>(spell) : rune; }
  friend bool operator==(const Action&, const Action&) = default;
};

using SubActions = std::array<Action, kSubSlots>;

/// All that a slot holds. Its own action does not count while it has sub-actions.
struct SlotContent {
  Action own;
  SubActions subs;

  static SlotContent ofRecord(const Record& stored);
  int subCount() const;
  bool isMulti() const { return subCount() > 0; }
  /// Its own for 0, and for what is no position.
  const Action& at(int sub) const { return sub >= 1 && sub <= kSubSlots ? subs[sub - 1] : own; }
};

/// What a slot says to cast a spell: its words, and the parameter in one pair of quotes.
std::string spellText(const Spell& spell, std::string parameter);
/// What the spell dialog offers as its parameter at first.
std::string suggestedParameter(const Spell& spell);

}  // namespace qn::game_actionbar
