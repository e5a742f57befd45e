// Looking at things and using them.

#include <fmt/format.h>

#include <algorithm>

#include "practice/belongings.h"

namespace qn::practice {
namespace {

/// Using one turns it into the other, and back.
constexpr std::pair<std::uint16_t, std::uint16_t> kSwitched[] = {
    {1629, 1630}, {1632, 1633}, {5116, 5117}, {5125, 5126}, {1642, 1643},  // doors and gates: closed, open
    {2920, 2921}, {2914, 2915},                                            // lights: out, lit
};
// Not among the switched pairs, so use() gets as far as its own refusal for it.
constexpr std::uint16_t kLockedDoor = 5007;

/// Each turns into the next one, the last into the first.
const std::vector<std::uint16_t> kTurned[] = {{2330, 2331, 2332, 2333}, {2334, 2335}};

std::string withArticle(const std::string& name) {
  // Only small vowels count: "apple" becomes "an apple". An empty name gets "a ".
  const bool startsWithVowel = !name.empty() && std::string_view("aeiou").find(name[0]) != std::string_view::npos;
  return (startsWithVowel ? "an " : "a ") + name;
}

std::string severalOf(int count, std::string_view name) {
  // Names that end in "s" or "sh" stay as they are: 3 and "coin" give "3 coins", but 3 and "fish"
  // give "3 fish".
  return fmt::format("{} {}{}", count, name, name.ends_with("s") || name.ends_with("sh") ? "" : "s");
}

// isClose decides on the weight alone; the description and the text are told from afar too.
std::string describe(const Item& item, bool isClose) {
  const std::string& name = item.type().name();
  std::string text = "You see " + (item.count() > 1 ? severalOf(item.count(), name) : withArticle(name)) + ".";
  // The weight is in hundredths of an ounce: 1830 is shown as 18.30.
  if (isClose && item.has(ThingAttribute::Pickupable))
    text += fmt::format("\nWeight: {:.2f} oz.", item.weight() / 100.0);
  if (!item.type().description().empty()) text += "\n" + item.type().description();
  if (!item.text.empty()) text += "\nYou read: " + item.text;
  return text;
}

}  // namespace

void Belongings::on(Player& player, const request::Look& look) {
  const Position& at = look.thing.pos;
  if (look.thing.creatureId) {
    const Creature* creature = game_.creature(look.thing.creatureId);
    // A creature that is gone or out of sight gets no answer, not even a refusal.
    if (!creature || !sees(player.position(), creature->position())) return;
    return player.tell(MessageMode::Look, "You see " + (creature == &player ? "yourself" : creature->data.name) + ".");
  }
  // What is not on the map is carried or in a container, so it counts as close.
  if (!at.isOnMap() || isNear(player.position(), at))
    return player.tell(MessageMode::Look, describe(*find(player, look.thing).item, true));
  const Land::Square* square = sees(player.position(), at) ? game_.land().square(at) : nullptr;
  if (!square) return;
  // From the top of the square down, so that of several items with this number the uppermost is
  // described. If it has gone meanwhile, nothing is told.
  for (auto item = square->rbegin(); item != square->rend(); ++item)
    if ((*item)->id() == look.thing.itemId) return player.tell(MessageMode::Look, describe(**item, false));
}

void Belongings::on(Player& player, const request::Use& use) { this->use(player, find(player, use.thing)); }

void Belongings::on(Player& player, const request::UseInventoryItem& use) {
  this->use(player, findCarried(player, use.itemId));
}

// The order decides what a use means: a passage on the square comes before the item itself, then
// opening, switching and at last reading. Each step that applies ends the use, and what is left
// over is refused.
void Belongings::use(Player& player, const Place& place) {
  const Item& item = *place.item;
  if (place.isOnMap())
    if (const auto way = game_.land().passage(place.square, true)) return game_.move(player, *way);
  if (item.isContainer()) return open(player, place.item, {});
  for (const auto& [one, other] : kSwitched) {
    // When the other type is unknown, become() gives false and the search goes on, in the end to
    // the refusals below.
    if (item.id() == one && become(player, place, other)) return;
    if (item.id() != other) continue;
    // Checked only on the way back to the first of the pair, as when a door closes on whoever
    // stands in it.
    if (place.isOnMap() && game_.creatureAt(place.square)) throw Refusal("Somebody stands in the way.");
    if (become(player, place, one)) return;
  }
  if (item.id() == kLockedDoor) throw Refusal("It is locked.");
  if (!item.text.empty()) return player.tell(MessageMode::Look, describe(item, true));
  throw Refusal("You cannot use this.");
}

void Belongings::on(Player& player, const request::Rotate& rotate) {
  const Place place = find(player, rotate.item);
  for (const auto& turned : kTurned) {
    const auto now = std::ranges::find(turned, place.item->id());
    if (now == turned.end()) continue;
    // 2330 turns into 2331, and 2333, the last, back into 2330. The end is tested first, since
    // now[1] would lie beyond it.
    become(player, place, now + 1 == turned.end() ? turned.front() : now[1]);
    return;
  }
  throw Refusal("You cannot turn this.");
}

// The type is looked up before anything is touched, so false means that the item is as it was. The
// item itself stays and only takes on another type; changed() has to follow.
bool Belongings::become(Player& player, const Place& place, std::uint16_t id) {
  const Ref<ThingType> type = game_.land().types().thingType(id);
  if (!type) return false;
  place.item->become(type);
  changed(player, place);
  return true;
}

}  // namespace qn::practice
