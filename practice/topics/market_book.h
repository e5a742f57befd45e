#pragma once

#include "engine/protocol/messages/market.h"
#include "practice/topic.h"

namespace qn::practice {

struct KeptMarket;

struct MarketOffer {
  enum State : std::uint8_t { Active, Cancelled, Expired, Accepted };

  std::uint32_t timestamp = 0, counter = 0;  // when it ends or has ended, and its number in the book
  bool isSale = false;
  std::uint16_t itemId = 0, amount = 0;
  std::uint8_t tier = 0;
  std::uint64_t price = 0;
  std::uint32_t holderId = 0;  // 0: a simulated trader, with unlimited gold and goods
  std::string holder;          // as others read it
  State state = Active;
};
DESCRIBE(MarketOffer, timestamp, counter, isSale, itemId, amount, tier, price, holderId, holder, state)

/// The market's offers, history and statistics, which anybody may read from anywhere. The topic Market trades by it.
class MarketBook : public Topic {
 public:
  enum Kind : std::uint8_t { History = 1, OwnOffers, ItemOffers };

  /// It gets its number and its end here.
  void add(MarketOffer offer);
  /// Throws a Refusal.
  MarketOffer find(std::uint32_t timestamp, std::uint32_t counter);
  std::size_t countOf(const Player& player);
  /// So many pieces go from the offer into the history of both, and into the statistics. Gives what is left.
  MarketOffer accept(const MarketOffer& offer, std::uint16_t amount, const Player& by);
  MarketOffer cancel(const MarketOffer& offer);
  /// Characters' offers whose time is over. They leave the book; simulated traders offer anew.
  std::vector<MarketOffer> takeExpired();

  /// The records, and the message that ends them.
  static void send(Player& player, const event::MarketBrowse& answer, const std::vector<MarketOffer>& offers);

 private:
  void start() override { hear(&MarketBook::onBrowse); }
  void onBrowse(Player& player, const request::BrowseMarket& browse);
  /// Filled when it is first asked for.
  KeptMarket& book();
};

}  // namespace qn::practice
