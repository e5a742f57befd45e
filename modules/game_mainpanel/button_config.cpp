/*
 * Keeps which buttons are shown and in what order, and turns that into a settings node and back.
 * The entries hold the buttons with their visibility, a separate list of ids holds the order, and
 * a set names those that the present game lacks. Matching against the present buttons brings the
 * three into line; the lists for display are then sorted and filtered copies.
 */
#include "modules/game_mainpanel/button_config.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/system/settings.h"

namespace qn::game_mainpanel {

ButtonConfig::ButtonConfig(const Record& node) {
  for (const auto& [id, stored] : node.get("buttons").record()) {
    const Value &visible = stored.record().get("visible"), &tooltip = stored.record().get("tooltip");
    // An entry that does not say whether it is visible is dropped; one without a tooltip shows its
    // id.
    if (!visible.isNone()) entries_.push_back({id, tooltip.isNone() ? id : tooltip.asText(), Config::asFlag(visible)});
  }

  List order = node.get("order").list();  // older ones are records of numbered places
  // The map sorts by number, so "10" comes after "2", which it would not as text. Names that do
  // not start with a number are passed over, and of two equal numbers the first wins.
  std::map<std::int64_t, Value> numbered;
  for (const auto& [name, id] : node.get("order").record())
    if (std::int64_t place = 0; std::from_chars(name.data(), name.data() + name.size(), place).ec == std::errc())
      numbered.emplace(place, id);
  for (const auto& [place, id] : numbered) order.push_back(id);
  // A position equal to the size means "not there yet", so a repeated id keeps its first place.
  for (const Value& id : order)
    if (id.isText() && position(id.text()) == order_.size()) order_.push_back(id.text());
}

Record ButtonConfig::node() const {
  Record buttons;
  for (const ButtonEntry& entry : entries_)
    buttons.append(entry.id, Record{{"visible", entry.visible}, {"tooltip", entry.tooltip}});
  return {{"buttons", buttons}, {"order", toValue(order_)}};
}

const ButtonEntry* ButtonConfig::find(std::string_view id) const {
  const auto found = std::ranges::find(entries_, id, &ButtonEntry::id);
  return found == entries_.end() ? nullptr : &*found;
}

std::size_t ButtonConfig::position(std::string_view id) const {
  return static_cast<std::size_t>(std::ranges::find(order_, id) - order_.begin());
}

std::vector<ButtonEntry> ButtonConfig::displayed() const {
  std::vector<ButtonEntry> list = entries_;
  std::erase_if(list, [this](const ButtonEntry& entry) { return !entry.visible || missing_.contains(entry.id); });
  // Entries without a place share the same key, and the stable sort leaves them in their own order
  // at the end.
  std::ranges::stable_sort(list, {}, [this](const ButtonEntry& entry) { return position(entry.id); });
  return list;
}

std::vector<ButtonEntry> ButtonConfig::available() const {
  std::vector<ButtonEntry> list = entries_;
  std::erase_if(list, [this](const ButtonEntry& entry) { return entry.visible || missing_.contains(entry.id); });
  return list;
}

void ButtonConfig::match(const std::vector<ButtonEntry>& present) {
  std::vector<ButtonEntry> entries = present;
  for (ButtonEntry& entry : entries) {
    // Tooltip and order of entries come from the present game, visibility from what is known
    // already.
    if (const ButtonEntry* known = find(entry.id)) entry.visible = known->visible;
    if (entry.visible && position(entry.id) == order_.size()) order_.push_back(entry.id);
  }
  missing_.clear();
  for (const ButtonEntry& known : entries_)
    if (std::ranges::find(present, known.id, &ButtonEntry::id) == present.end()) {
      missing_.insert(known.id);
      entries.push_back(known);
    }
  entries_ = std::move(entries);
  // Must follow the change of entries_, which find() searches. Missing buttons are among them, so
  // they keep their places.
  std::erase_if(order_, [this](const std::string& id) { return !find(id) || !find(id)->visible; });
}

void ButtonConfig::setVisible(const ButtonEntry& button, bool visible) {
  if (!find(button.id)) entries_.push_back(button);
  std::ranges::find(entries_, button.id, &ButtonEntry::id)->visible = visible;
  std::erase(order_, button.id);
  if (visible) order_.push_back(button.id);
}

bool ButtonConfig::move(const std::string& id, int step) {
  const auto from = static_cast<std::ptrdiff_t>(position(id));
  if (from == std::ssize(order_)) return false;
  for (auto to = from + step; to >= 0 && to < std::ssize(order_); to += step) {
    // Missing buttons are jumped over and stay put: with b missing, moving c up in a, b, c gives
    // c, b, a.
    if (missing_.contains(order_[static_cast<std::size_t>(to)])) continue;
    std::iter_swap(order_.begin() + from, order_.begin() + to);
    return true;
  }
  return false;
}

}  // namespace qn::game_mainpanel
