#pragma once

#include <map>

#include "engine/base/translation_marker.h"
#include "modules/game_shop/protocol.h"

namespace qn::game_shop {

inline constexpr const char* kSearchResults = N_("Search Results");

/// What the list shows as one: an offer, and a later one of the same name and category as its second pack.
struct OfferRow {
  Offer first;
  std::optional<Offer> second = {};

  const std::string& name() const { return first.name; }
  /// A search may find one name in several categories.
  std::string key() const { return first.key(); }
};

/// What the server sells in this game.
class Catalogue {
 public:
  /// Leaves out a title that is taken, and a category whose parent is no top-level one before it.
  void setCategories(const std::vector<Category>& categories);
  const std::vector<Category>& categories() const { return categories_; }

  void setOffers(const std::string& title, std::vector<Offer> offers) { offers_[title] = std::move(offers); }
  std::vector<OfferRow> rowsOf(const std::string& title) const;

  /// Keeps the offers whose name contains the text, in whatever case, under kSearchResults.
  void search(std::string_view text);

 private:
  std::vector<Category> categories_;
  std::map<std::string, std::vector<Offer>> offers_;
};

}  // namespace qn::game_shop
