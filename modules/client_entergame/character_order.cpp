/*
 * Decides the order of an account's characters and words the labels about them, reading loosely
 * typed records without changing the facts in them. sortCharacters() gives each record a flag for
 * being pinned and a key built from the chosen column, sorts by these and puts the records back.
 * PinnedCharacters converts between the stored settings and a set of keys made of name and world.
 * The label functions share the same tolerant reading of numbers and texts, so odd input leads to
 * a default or an empty text.
 */
#include "modules/client_entergame/character_order.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/convert.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/numbers.h"

namespace qn::client_entergame {

namespace {

std::string lower(const Record& character, const char* field) { return toLower(textOf(character, field)); }

// Treats 10 and "10" alike. Anything else, including a missing field, gives no number, so that
// callers can tell it from 0.
std::optional<double> numberIn(const Value& value) {
  if (value.isNumber()) return value.number();
  return value.isText() ? toNumber(value.text()) : std::nullopt;
}

/// "Level 120" is 120.
double levelOf(const Record& character) {
  // The text is stripped to digits, minus and point only when it is no number as a whole. "none"
  // leaves nothing to read and counts as level 0, as do infinite values.
  const Value& level = character.get("level");
  std::optional<double> number = numberIn(level);
  if (!number && level.isText()) {
    std::string digits = level.text();
    std::erase_if(digits, [](char c) { return !(c >= '0' && c <= '9') && c != '-' && c != '.'; });
    number = toNumber(digits);
  }
  return number && std::isfinite(*number) ? *number : 0;
}

/// Main characters first, then hidden ones, then those whose reward of the day is collected.
int statusOf(const Record& character) {
  // Lower sums come first, and the weights keep the three facts from mixing. A main character with
  // an open reward has 0 + 10 + 1 = 11, a hidden one 100 + 0 + 1 = 101, a plain one with the
  // reward collected 100 + 10 + 0 = 110.
  return (character.get("main").isTrue() ? 0 : 100) + (character.get("hidden").isTrue() ? 0 : 10) +
         (isDailyRewardCollected(character) ? 0 : 1);
}

using SortKey = std::tuple<double, std::string, std::string, std::string>;

// Tuples compare from left to right: the number, then the column's text, then name and world to
// break ties. Columns fill just the part they need, so one comparison serves them all. Texts are
// in lower case, so "C" follows "b".
SortKey keyOf(const Record& character, CharacterColumn column) {
  const std::string name = lower(character, "name"), world = lower(character, "worldName");
  switch (column) {
    case CharacterColumn::Status:
      return {statusOf(character), "", name, world};
    case CharacterColumn::Level:
      return {levelOf(character), "", name, world};
    case CharacterColumn::Vocation:
      // Sorts by the translated word, as the player sees it, so the order can differ between
      // languages.
      return {0, toLower(tr(textOf(character, "vocation"))), name, world};
    case CharacterColumn::World:
      return {0, world, name, world};
    case CharacterColumn::Name:
      break;
  }
  return {0, "", name, world};
}

// "Ann" in world "A" gives "Ann|A". Without a name the key is empty, which has() and set() treat
// as a character that cannot be pinned.
std::string pinKey(const Record& character) {
  const std::string& name = character.get("name").text();
  return name.empty() ? "" : name + "|" + character.get("worldName").text();
}

// A flag may come back from the settings as a number, a text or a boolean. Of the texts only "1"
// and "true", in any case, count as set.
bool isSet(const Value& value) {
  if (value.isNumber()) return value.number() != 0;
  if (value.isText()) return value.text() == "1" || equalsIgnoringCase(value.text(), "true");
  return value.isTrue();
}

}  // namespace

// Accepts two stored forms: a list of keys, or a record from key to flag. Entries that have no
// text or are not set are skipped.
PinnedCharacters::PinnedCharacters(const Value& stored) {
  for (const Value& key : stored.list())
    if (!key.text().empty()) keys_.insert(key.text());
  for (const auto& [key, value] : stored.record())
    if (isSet(value)) keys_.insert(key);
}

Record PinnedCharacters::stored() const {
  Record record;
  for (const std::string& key : keys_) record.append(key, true);
  return record;
}

bool PinnedCharacters::has(const Record& character) const {
  const std::string key = pinKey(character);
  // The bare name is the older form of a pin and matches in every world.
  return !key.empty() && (keys_.contains(key) || keys_.contains(character.get("name").text()));
}

void PinnedCharacters::set(const Record& character, bool isPinned) {
  const std::string key = pinKey(character);
  if (key.empty()) return;
  // The bare name goes whether the character is pinned or unpinned. Pinning "Ann|A" therefore ends
  // an older pin on "Ann" in world "B".
  keys_.erase(character.get("name").text());
  if (isPinned)
    keys_.insert(key);
  else
    keys_.erase(key);
}

void sortCharacters(std::vector<Record>& characters, const CharacterOrder& order, const PinnedCharacters& pinned) {
  struct Row {
    bool isPinned;
    SortKey key;
    Record character;
  };
  std::vector<Row> rows;
  // Values in braces are evaluated from left to right, so the pin and the key are read before the
  // record is moved away. The order of the members of Row matters for that.
  for (Record& character : characters)
    rows.push_back({order.column != CharacterColumn::Level && pinned.has(character), keyOf(character, order.column),
                    std::move(character)});
  std::ranges::stable_sort(rows, [&](const Row& a, const Row& b) {
    // Tested outside the direction, so pinned characters stay on top in descending order too.
    if (a.isPinned != b.isPinned) return a.isPinned;
    return order.isAscending ? a.key < b.key : b.key < a.key;
  });
  std::ranges::transform(rows, characters.begin(), [](Row& row) { return std::move(row.character); });
}

// A missing reward field gives no number, which is not equal to 0, so it does not count as
// collected.
bool isDailyRewardCollected(const Record& character) { return numberIn(character.get("dailyreward")) == 0; }

std::string textOf(const Record& character, const char* field) {
  const Value& value = character.get(field);
  return value.isNone() || value.isNull() ? "" : value.asText();
}

std::string worldLabel(const Record& character) {
  static constexpr const char* kFights[] = {N_("Open PvP"), N_("Optional PvP"), N_("Hardcore PvP"),
                                            N_("Retro Open PvP"), N_("Retro Hardcore PvP")};
  const std::string world = textOf(character, "worldName");
  const Value& type = character.get("pvptype");
  std::string fights;
  // A number must be whole and within the table: 2 gives "Hardcore PvP", while 9, -1 or 1.5 gives
  // the world's name alone. A text that is no number is shown as it stands.
  if (const auto number = numberIn(type)) {
    if (*number >= 0 && *number < std::size(kFights) && *number == std::floor(*number))
      fights = tr(kFights[static_cast<std::size_t>(*number)]);
  } else {
    fights = type.text();
  }
  return world.empty() || fights.empty() ? world : world + "\n(" + fights + ")";
}

std::string accountLabel(const Record& account) {
  std::string label;
  // A subscription that is neither free nor premium ends with an empty label at once, without a
  // note on the status. Under premium, 0 and 65535 days both mean no countdown, 1 is the last day,
  // and other values are shown as days left.
  const std::int64_t days = account.get("premDays").whole();
  const Value& subscription = account.get("subStatus");
  if (subscription == toValue(SubscriptionStatus::Free))
    label = tr("Free Account");
  else if (subscription != toValue(SubscriptionStatus::Premium))
    return "";
  else if (days == 0 || days == 65535)
    label = tr("Gratis Premium Account");
  else
    label = days == 1 ? tr("Premium Account (last day)") : tr("Premium Account (%s days left)", days);

  const Value& status = account.get("status");
  if (status == toValue(AccountStatus::Frozen)) label += tr(" (Frozen)");
  if (status == toValue(AccountStatus::Suspended)) label += tr(" (Suspended)");
  return label;
}

bool isPremium(const Record& account) {
  // Either sign is enough: days left count as premium even if the subscription field says
  // otherwise.
  return account.get("subStatus") == toValue(SubscriptionStatus::Premium) ||
         numberIn(account.get("premDays")).value_or(0) > 0;
}

bool endsSoon(const Record& account) {
  const std::int64_t days = account.get("premDays").whole();
  // Day 0 is left out, so an account without a countdown raises no warning.
  return days >= 1 && days <= 7;
}

}  // namespace qn::client_entergame
