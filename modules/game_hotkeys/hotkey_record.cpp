/*
 * Turns hotkey records into stored values and back, carries them out and describes them for the
 * window. ofValue() accepts loosely typed data and falls back to defaults, while asValue() leaves
 * out what ofValue() would restore by itself. Whole lists are read and written under one settings
 * node, below which a path leads to the list of a server and a character.
 */
#include "modules/game_hotkeys/hotkey_record.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/game_interface/item_uses.h"

namespace qn::game_hotkeys {
namespace {

constexpr const char* kNode = "game_hotkeys";

constexpr Color kText{0x88, 0x88, 0x88}, kTextAutoSend{0xFF, 0xFF, 0xFF}, kAction{0xF9, 0x7A, 0xCD};

/// By UseType.
constexpr struct {
  const char* label;
  Color color;
} kUses[] = {
    {N_("%s: (use object)"), {0x88, 0x88, 0xFF}},
    {N_("%s: (use object on yourself)"), {0x00, 0xFF, 0x00}},
    {N_("%s: (use object on target)"), {0xFF, 0x00, 0x00}},
    {N_("%s: (use object with crosshair)"), {0xF5, 0xB3, 0x25}},
    {N_("%s: (use object at cursor position)"), {0xF5, 0xB3, 0x25}},
};

// Numbers may be stored as text, so both 12 and "12" give 12. Anything else counts as absent, not
// as 0.
std::optional<int> wholeOf(const Value& stored) {
  const bool isNumber = stored.isNumber() || (stored.isText() && toNumber(stored.text()));
  return isNumber ? std::optional(fromValue<int>(stored)) : std::nullopt;
}

void useItem(const WantedItem& item, UseType how) {
  switch (how) {
    case UseType::Use:
      return item.use();
    case UseType::OnSelf:
      return item.useOnSelf();
    case UseType::OnTarget:
      return item.useOnTarget();
    case UseType::With:
      return item.aim();
    case UseType::AtCursor:
      item.useAtPointer();
  }
}

/// The node with this leaf at the end of the path.
Value withLeaf(const Value& node, std::span<const std::string> path, const Value& leaf) {
  // Rebuilds only the records along the path. For the path {"host", "Mira"} the host's record is
  // copied with Mira's list replaced, then the outer record with that host replaced, and their
  // other entries stay. An empty path makes the leaf the whole node.
  if (path.empty()) return leaf;
  Record changed = node.record();
  changed.set(path.front(), withLeaf(changed.get(path.front()), path.subspan(1), leaf));
  return changed;
}

}  // namespace

HotkeyRecord HotkeyRecord::ofValue(const Value& stored) {
  // fields and text refer into this value, so it has to live until the record is built.
  const Value plain = stored.plain();
  const Record& fields = plain.record();
  const Value& text = fields.get("value");
  // Only 1 to 4 are taken over as they are; a missing, negative or larger number such as 7 becomes
  // Use, which keeps later indexing of kUses in range.
  const int use = wholeOf(fields.get("useType")).value_or(0);
  return {.value = text.isText() || text.isNumber() ? text.asText() : "",
          .autoSend = Config::asFlag(fields.get("autoSend")),
          .itemId = wholeOf(fields.get("itemId")),
          .subType = wholeOf(fields.get("subType")),
          .useType = use > 0 && use < std::ssize(kUses) ? static_cast<UseType>(use) : UseType::Use,
          .action = wholeOf(fields.get("action"))};
}

// The subtype is kept for fluid containers only, where it matters to which item is meant. An item
// that needs a target starts with the crosshair.
HotkeyRecord HotkeyRecord::ofItem(const Item& item) {
  return {.itemId = item.id(),
          .subType = item.has(ThingAttribute::FluidContainer) ? std::optional(item.subType()) : std::nullopt,
          .useType = item.has(ThingAttribute::MultiUse) ? UseType::With : UseType::Use};
}

Value HotkeyRecord::asValue() const {
  // autoSend is written every time, so even an empty hotkey leaves a record behind and its
  // combination stays in the list.
  Record fields{{"autoSend", autoSend}};
  if (itemId) fields.append("itemId", *itemId);
  if (subType) fields.append("subType", *subType);
  if (useType != UseType::Use) fields.append("useType", static_cast<int>(useType));
  if (!value.empty()) fields.append("value", value);
  if (action) fields.append("action", *action);
  return fields;
}

void HotkeyRecord::dropUnused() {
  // The order matters: an action clears the text first, and the emptied text then clears the tick.
  // The other way round, an action with a ticked text would keep the tick.
  if (action) value.clear();
  if (value.empty()) autoSend = false;
}

void HotkeyRecord::perform() const {
  // An action number that is not known does nothing; it does not fall through to the item or the
  // text.
  if (action) {
    if (const SpecialAction* special = specialActionNumbered(*action)) special->run();
  } else if (itemId) {
    // Without a subtype, -1 is passed together with false, so that a stored subtype of 0 still
    // differs from none.
    useItem({static_cast<std::uint16_t>(*itemId), static_cast<std::int16_t>(subType.value_or(-1)), subType.has_value()},
            useType);
  } else if (!value.empty()) {
    autoSend ? sayByKey(value) : offerInChat(value);
  }
}

std::string HotkeyRecord::label(const std::string& combo) const {
  if (itemId) return tr(kUses[static_cast<int>(useType)].label, combo);
  const SpecialAction* special = specialActionNumbered(action.value_or(0));
  return combo + ": " + (special ? tr(special->text) : value);
}

Color HotkeyRecord::color() const {
  return itemId ? kUses[static_cast<int>(useType)].color : action ? kAction : autoSend ? kTextAutoSend : kText;
}

HotkeyList hotkeyListOf(const Value& stored) {
  const Value plain = stored.plain();
  HotkeyList list;
  for (const auto& [combo, record] : plain.record())
    if (!combo.empty()) list[combo] = HotkeyRecord::ofValue(record);
  return list;
}

HotkeyList defaultHotkeyList() {
  HotkeyList list;
  // Indexing a map creates the missing entry, so each line leaves an empty record under its key.
  for (int number = 1; number <= 12; ++number) list["F" + std::to_string(number)];
  for (int number = 1; number <= 4; ++number) list["Shift+F" + std::to_string(number)];
  return list;
}

HotkeyList readHotkeyList(const ListPath& path) {
  // Walks by pointer through the stored values without copying them, so the settings must not
  // change before the list is built.
  const Value* node = &settings().value(kNode);
  for (const std::string& name : path) node = &node->record().get(name);
  return hotkeyListOf(*node);
}

void writeHotkeyList(const ListPath& path, const HotkeyList& list) {
  Record records;
  for (const auto& [combo, record] : list) records.append(combo, record.asValue());
  // The whole node is set again, but with one list replaced, so the lists of other servers and
  // characters survive.
  settings().set(kNode, withLeaf(settings().value(kNode), path, records));
}

}  // namespace qn::game_hotkeys
