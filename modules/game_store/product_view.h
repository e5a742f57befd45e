#pragma once

#include <functional>

#include "modules/game_store/image_source.h"
#include "modules/game_store/offers.h"

namespace qn::game_store {

/// Without coins, as on the home page, it shows one plain price.
void fillProductRow(Widget& row, const Product& product, const std::optional<Coins>& coins, ImageSource& images);
void fillHistoryRow(Widget& row, const event::StorePurchase& entry);

struct ProductDetails {
  Product product;
  std::string description;
  Coins coins;
  std::function<std::string(const Offer&)> reasonOf;  // why it is disabled
  std::function<void(const Offer&)> buy;
};
void showDetails(Widget& page, const ProductDetails& details, ImageSource& images);
void clearDetails(Widget& page);

}  // namespace qn::game_store
