#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/value.h"

// In which order the characters of an account are listed, and what is said about them. A character is a record, as the
// server sent it: any field may be missing, or a text in place of a number.

namespace qn::client_entergame {

/// The numbers stand in the players' settings.
enum class CharacterColumn { Name = 1, Status, Level, Vocation, World };

struct CharacterOrder {
  CharacterColumn column = CharacterColumn::Name;
  bool isAscending = true;
};

/// Characters that stand above the others, except where levels count: each by name and world. An older form names a
/// character alone, and means it in every world until it is pinned or unpinned again.
class PinnedCharacters {
 public:
  PinnedCharacters() = default;
  /// As the settings keep them; what makes no sense there is left out.
  explicit PinnedCharacters(const Value& stored);
  Record stored() const;

  bool has(const Record& character) const;
  void set(const Record& character, bool isPinned);

 private:
  std::set<std::string> keys_;
};

void sortCharacters(std::vector<Record>& characters, const CharacterOrder& order, const PinnedCharacters& pinned);

/// A field as text; a missing one is empty.
std::string textOf(const Record& character, const char* field);
/// The world's name, and below it how its players may fight each other, where the server tells.
std::string worldLabel(const Record& character);
bool isDailyRewardCollected(const Record& character);

/// "Premium Account (12 days left)"; empty when the server says nothing that is known. The record is one like
/// AccountRecord.
std::string accountLabel(const Record& account);
bool isPremium(const Record& account);
/// Premium time ends within a week.
bool endsSoon(const Record& account);

}  // namespace qn::client_entergame
