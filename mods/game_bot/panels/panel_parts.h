#pragma once

#include "engine/system/data.h"
#include "engine/toolkit/widget.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/panels/config_texts.h"

// What the ready-made panels are built from.

namespace qn::game_bot {

/// One key of a set's storage. Nothing is copied: scripts read and write the same table.
class Stored {
 public:
  Stored(ScriptSet& set, const std::string& key) : set_(&set), key_(key) {}

  Value value() const { return set_->storage().get(key_); }
  void setValue(const Value& value) const { set_->storage().set(key_, value); }

  // The value as a record; writing makes it one.

  Value get(const char* field) const;
  void set(const char* field, const Value& value) const { set_->storage().child(key_).set(field, value); }
  /// An empty one takes the place of anything else in that field.
  LiveTable list(const char* field) const { return set_->storage().child(key_).child(field); }
  /// Fills the fields in that are absent.
  void setDefaults(const Record& defaults) const;
  /// 0 when it is no number.
  int whole(const char* field) const;
  bool isEnabled() const { return get("enabled").isTrue(); }
  /// Each character finds it as he left it.
  void keepEnabledByCharacter() const;

 private:
  Weak<ScriptSet> set_;
  std::string key_;
};

/// An entry of the table Panels. Its widgets go into the parent.
struct PanelBuilder {
  const char* name;
  void (*build)(ScriptSet& set, Widget& parent);
};
std::span<const PanelBuilder> toolPanels();
std::span<const PanelBuilder> healingPanels();
std::span<const PanelBuilder> warPanels();
void buildAttacking(ScriptSet& set, Widget& parent);
void buildLooting(ScriptSet& set, Widget& parent);
/// Gives the table by which scripts steer the walker.
Value buildWaypoints(ScriptSet& set, Widget& parent);

/// A widget that goes when the set stops.
Widget& createPanel(std::string_view style, Widget& parent);

/// Focuses the child at this place, counted from 0, and scrolls to it. Nothing when there is none.
void focusEntry(Widget& list, std::size_t position);

/// A field whose text is stored under its id, the first text too.
Stored addStoredText(ScriptSet& set, const char* id, const std::string& otherwise, Widget& parent);
/// The panel's child "title" shows and flips the record's `enabled`.
void bindTitle(Widget& panel, const std::string& title, const Stored& record);
/// The slot shows and stores the id in a field of the record.
void bindItem(Widget& panel, std::string_view slot, const Stored& record, const char* field);
/// A title and a row of five slots for the record's `items`.
void addItemsPanel(const std::string& id, const std::string& title, const Stored& record, const List& otherwise,
                   Widget& parent);
/// Those of the record's `items` that stand for an item.
std::vector<std::uint16_t> storedItems(const Stored& record);

/// As scripts are told: automatic walking pauses meanwhile.
bool isPlayerLeading(ScriptSet& set, bool heedsTalk = false);

template <class T>
const T& randomOf(const std::vector<T>& choices) {
  return choices.at(static_cast<std::size_t>(randomNumber(0, std::ssize(choices) - 1)));
}

}  // namespace qn::game_bot
