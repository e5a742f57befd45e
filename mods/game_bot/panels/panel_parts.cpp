/*
 * Ties controls to records in the script storage. The binding functions share one pattern: show
 * the stored value, then connect a handler that writes each change back, so the macros that read
 * the record see it on their next run. Stored reads its table afresh at each access instead of
 * keeping a copy.
 */
#include "mods/game_bot/panels/panel_parts.h"

#include "engine/view/item_view.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {
namespace {

constexpr int kSlotsInRow = 5;

// Anything but a number reads as 0, which for item ids means an empty slot.
int wholeOf(const Value& value) { return value.isNumber() ? fromValue<int>(value) : 0; }

}  // namespace

Value Stored::get(const char* field) const {
  // While nothing has been stored the value is no table, and each field then reads as none.
  const Value table = value();
  return table.isTable() ? LiveTable(table).get(field) : Value();
}

void Stored::setDefaults(const Record& defaults) const {
  // Fills gaps only: a stored false or 0 is not none and stays.
  for (const auto& [field, value] : defaults)
    if (get(field.c_str()).isNone()) set(field.c_str(), value);
}

void Stored::keepEnabledByCharacter() const { set_->own().keep({"storage", key_, "enabled"}); }

int Stored::whole(const char* field) const { return wholeOf(get(field)); }

Widget& createPanel(std::string_view style, Widget& parent) {
  return ScriptSet::mark(*Widget::createNeeded(style, &parent));
}

void focusEntry(Widget& list, std::size_t position) {
  // The list may have become shorter since the position was noted; then the focus is left as it
  // is.
  if (position >= list.children().size()) return;
  const Ref<Widget> entry = list.children()[position];
  list.updateLayout();  // its scroll bar learns of new entries
  list.focusChild(entry.get(), FocusReason::Keyboard);
}

Stored addStoredText(ScriptSet& set, const char* id, const std::string& otherwise, Widget& parent) {
  const Stored text(set, id);
  const Value store = toCallable([text](const Value&, const std::string& now) { text.setValue(now); });
  // A stored value that is not text gives way to the default words.
  set.call("addTextEdit", id, text.value().isText() ? text.value() : otherwise, store, &parent);
  return text;
}

void bindTitle(Widget& panel, const std::string& title, const Stored& record) {
  Widget& toggle = panel.find("title");
  toggle.setText(title);
  record.keepEnabledByCharacter();
  toggle.setOn(record.isEnabled());
  connect(&toggle, toggle.clicked, [&toggle, record] {
    // Flips what is stored rather than what is shown, then shows the stored state, so the two
    // agree after a click.
    record.set("enabled", !record.isEnabled());
    toggle.setOn(record.isEnabled());
  });
}

void bindItem(Widget& panel, std::string_view slot, const Stored& record, const char* field) {
  auto& view = panel.find<ItemView>(slot);
  // Precedes the connection, so that showing the item does not store it again.
  view.setItemId(record.whole(field));
  connect(&view, view.itemChanged, [&view, record, field] { record.set(field, view.itemId()); });
}

void addItemsPanel(const std::string& id, const std::string& title, const Stored& record, const List& otherwise,
                   Widget& parent) {
  // Defaults are for a record without a list; a row that the player has emptied stays empty.
  if (!record.get("items").isTable()) record.set("items", otherwise);
  Widget& panel = createPanel("ItemsPanel", parent);
  panel.setId(id);
  bindTitle(panel, title, record);
  for (int place = 1; place <= kSlotsInRow; ++place) {
    auto& view = panel.find<ItemView>("item" + std::to_string(place));
    // Places count from 1, in the list as in the ids of the slots.
    view.setItemId(wholeOf(record.list("items").get(place)));
    connect(&view, view.itemChanged, [&view, record, place] {
      // Gaps are filled with 0: setting place 4 of a list of two first appends two zeros, so that
      // the list has no holes and its length stays meaningful.
      const LiveTable ids = record.list("items");
      while (std::cmp_less(ids.length(), place)) ids.append(0);
      ids.set(place, view.itemId());
    });
  }
}

std::vector<std::uint16_t> storedItems(const Stored& record) {
  std::vector<std::uint16_t> ids;
  // Skips empty slots, so a row of 3725 and four zeros yields a single id. The result may be
  // empty, which callers have to check.
  for (const Value& id : record.list("items").items())
    if (wholeOf(id) >= kFirstItemId) ids.push_back(fromValue<std::uint16_t>(id));
  return ids;
}

bool isPlayerLeading(ScriptSet& set, bool heedsTalk) { return set.call("isPlayerLeading", heedsTalk).isTrue(); }

}  // namespace qn::game_bot
