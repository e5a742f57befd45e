#pragma once

#include <optional>
#include <string>

#include "engine/base/value.h"

namespace qn::game_shop {

/// Each message is one JSON text, `{"action": ..., "data": ...}`, on this extended opcode.
inline constexpr int GAME_SHOP_CODE = 201;

enum OfferKind {
  CATEGORY_NONE = -1,
  CATEGORY_PREMIUM,
  CATEGORY_ITEM,
  CATEGORY_BLESSING,
  CATEGORY_OUTFIT,
  CATEGORY_MOUNT,
  CATEGORY_EXTRAS,
};

struct Category {
  std::string title;
  std::optional<std::string> parent;
  int iconId = 0;
};

struct Offer {
  std::string parent, name;
  Value id;  // a text names a picture; what a number is depends on the kind
  std::int64_t price = 0, count = 0;
  bool isSecondPrice = false;
  int categoryId = CATEGORY_NONE;
  std::optional<std::string> originalCategory = {};  // where a search has found it

  /// Equal for the packs of one thing.
  std::string key() const { return originalCategory ? *originalCategory + '\n' + name : name; }
};

struct HistoryEntry {
  std::string date, name;
  std::int64_t price = 0;
  bool isSecondPrice = false;
};

// Records of the server. One that lacks a member, or has one of a wrong kind, is left out.

std::vector<Category> readCategories(const Value& list);
std::vector<Offer> readOffers(const Value& list);
std::vector<HistoryEntry> readHistory(const Value& list);
/// A whole number, also from a text; none for all else.
std::optional<std::int64_t> readAmount(const Value& value);

/// The data of a "purchase".
Record purchaseOf(const Offer& offer);

}  // namespace qn::game_shop
