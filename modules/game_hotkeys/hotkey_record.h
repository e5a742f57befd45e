#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/value.h"

namespace qn {
class Item;
}

namespace qn::game_hotkeys {

/// The numbers are stored.
enum class UseType { Use, OnSelf, OnTarget, With, AtCursor };

/// What one key does: an action, else the use of an item, else a text.
struct HotkeyRecord {
  std::string value;
  bool autoSend = false;
  std::optional<int> itemId, subType;
  UseType useType = UseType::Use;
  std::optional<int> action;  // see specialActions

  static HotkeyRecord ofValue(const Value& stored);
  /// With the use that suits it.
  static HotkeyRecord ofItem(const Item& item);
  Value asValue() const;

  bool isEmpty() const { return value.empty() && !itemId && !action; }
  /// While he edits it, the text below an action and the tick of an emptied text stay, in case he wants them again.
  void dropUnused();
  /// Does it.
  void perform() const;

  /// How the window's list shows it.
  std::string label(const std::string& combo) const;
  Color color() const;
};

/// F2 before F10, F10 before Shift+F1.
struct ShorterFirst {
  bool operator()(const std::string& a, const std::string& b) const {
    return a.size() != b.size() ? a.size() < b.size() : a < b;
  }
};
/// By key combination.
using HotkeyList = std::map<std::string, HotkeyRecord, ShorterFirst>;

HotkeyList hotkeyListOf(const Value& stored);
/// F1 to F12 and Shift+F1 to Shift+F4, all empty.
HotkeyList defaultHotkeyList();

/// Where a list is kept in the settings: the names of the nodes below the manager's own.
using ListPath = std::vector<std::string>;
HotkeyList readHotkeyList(const ListPath& path);
void writeHotkeyList(const ListPath& path, const HotkeyList& list);

}  // namespace qn::game_hotkeys
