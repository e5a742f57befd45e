/*
 * Stores the server's categories and offers by title, and groups the offers into rows for the
 * list. Search results are stored as one more category, so rowsOf serves them like the others.
 */
#include "modules/game_shop/catalogue.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/text.h"
#include "engine/toolkit/library/search_field.h"

namespace qn::game_shop {

void Catalogue::setCategories(const std::vector<Category>& categories) {
  categories_.clear();
  const auto titled = [this](const std::string& title) {
    return std::ranges::find(categories_, title, &Category::title);
  };
  for (const Category& category : categories) {
    if (category.title == kSearchResults || titled(category.title) != categories_.end()) continue;
    // A parent must itself have no parent, so the tree is at most two levels deep.
    if (category.parent)
      if (const auto parent = titled(*category.parent); parent == categories_.end() || parent->parent) continue;
    categories_.push_back(category);
  }
}

std::vector<OfferRow> Catalogue::rowsOf(const std::string& title) const {
  std::vector<OfferRow> rows;
  const auto found = offers_.find(title);
  if (found == offers_.end()) return rows;
  std::unordered_map<std::string, std::size_t> rowOfKey;
  for (const Offer& offer : found->second) {
    // rows.size() is the index that a new row is about to get. Of three offers with one key, the
    // row keeps the first and the last.
    const auto [entry, isNew] = rowOfKey.try_emplace(offer.key(), rows.size());
    if (isNew)
      rows.push_back({offer});
    else
      rows[entry->second].second = offer;
  }
  return rows;
}

void Catalogue::search(std::string_view text) {
  // The old results must go first, or the loop would find their offers a second time.
  offers_.erase(kSearchResults);
  std::vector<Offer> results;
  for (const auto& [title, offers] : offers_)
    for (const Offer& offer : offers)
      if (matchesSearch(offer.name, text)) results.emplace_back(offer).originalCategory = title;
  offers_[kSearchResults] = std::move(results);
}

}  // namespace qn::game_shop
