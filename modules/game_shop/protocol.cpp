/*
 * Turns decoded JSON from the server into categories, offers and history entries, and an offer
 * back into the data of a purchase. The list readers share one loop that takes a reader for a
 * single record and skips what it rejects, so a bad record does not cost its neighbours. Numbers
 * pass through readAmount, which also accepts them as text.
 */
#include "modules/game_shop/protocol.h"

#include <cmath>

#include "engine/base/text.h"

namespace qn::game_shop {
namespace {

// Keeps the order of the list. The reader is a plain function pointer, so T follows from the
// function passed.
template <class T>
std::vector<T> readAll(const Value& list, std::optional<T> (*read)(const Record&)) {
  std::vector<T> all;
  for (const Value& entry : list.list())
    if (auto one = read(entry.record())) all.push_back(*std::move(one));
  return all;
}

int smallNumber(const Value& value, int otherwise) {
  // Only -9999 to 9999 get through, which fits any int; a missing, fractional or larger number
  // gives the fallback.
  const auto number = readAmount(value);
  return number && std::abs(*number) < 10'000 ? static_cast<int>(*number) : otherwise;
}

std::optional<Category> readCategory(const Record& record) {
  const Value &title = record.get("title"), &parent = record.get("parent");
  // A false or missing parent makes a top-level category. One that is true but no text, such as a
  // number, drops the record.
  if (title.text().empty() || (parent.isTrue() && !parent.isText())) return {};
  return Category{title.text(), parent.isText() ? std::optional(parent.text()) : std::nullopt,
                  smallNumber(record.get("iconId"), 0)};
}

std::optional<Offer> readOffer(const Record& record) {
  const Value &parent = record.get("parent"), &name = record.get("name"), &id = record.get("id");
  const auto price = readAmount(record.get("price")), count = readAmount(record.get("count"));
  // A price of 0 passes, a negative one does not. The id may be a text or a whole number, and is
  // kept as the Value it came in.
  if (!parent.isText() || !name.isText() || !(id.isText() || id.isWhole()) || !price || *price < 0 || !count) return {};
  return Offer{parent.text(),
               name.text(),
               id,
               *price,
               *count,
               record.get("isSecondPrice").flag(),
               smallNumber(record.get("categoryId"), CATEGORY_NONE)};
}

std::optional<HistoryEntry> readEntry(const Record& record) {
  const Value &date = record.get("date"), &name = record.get("name");
  const auto price = readAmount(record.get("price"));
  // Unlike an offer's price, this one may be negative.
  if (!date.isText() || !name.isText() || !price) return {};
  return HistoryEntry{date.text(), name.text(), *price, record.get("isSecondPrice").flag()};
}

}  // namespace

std::vector<Category> readCategories(const Value& list) { return readAll(list, readCategory); }
std::vector<Offer> readOffers(const Value& list) { return readAll(list, readOffer); }
std::vector<HistoryEntry> readHistory(const Value& list) { return readAll(list, readEntry); }

std::optional<std::int64_t> readAmount(const Value& value) {
  const std::optional<double> number = value.isNumber() ? value.number() : toNumber(value.text());
  constexpr double kLargestExact = 9007199254740992.0;
  // The range is tested before the cast, which would be undefined for a number too large. Written
  // as a negation, the test also rejects NaN. The floor comparison rejects fractions: 250 and
  // "250" give 250, 2.5 gives none.
  if (!number || !(std::abs(*number) <= kLargestExact) || *number != std::floor(*number)) return {};
  return static_cast<std::int64_t>(*number);
}

Record purchaseOf(const Offer& offer) {
  Record data{
      {"count", offer.count}, {"price", offer.price}, {"name", offer.name}, {"id", offer.id}, {"parent", offer.parent}};
  // Only an offer that came from a search carries this member, so others are sent without it.
  if (offer.originalCategory) data.set("originalCategory", *offer.originalCategory);
  return data;
}

}  // namespace qn::game_shop
