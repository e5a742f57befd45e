#pragma once

#include "modules/game_taskboard/board_part.h"

namespace qn::game_taskboard {

/// What hunting task points buy.
class ShopTab : public BoardPart {
  OBJECT(ShopTab)
 public:
  using BoardPart::BoardPart;

  void onGameStart() override;
  void onBoardHide() override { offers_ = List(); }
  void onBalance(ResourceType kind, std::uint64_t balance) override;
  void reset() override;
  void onSelected();

 private:
  void onData(const Value& offers);
  /// What a card shows. Each type of offer has further fields of its own.
  Record parseOffer(const Record& told) const;
  void updateBalance(const Value& balance);
  void buy(const Value& offerId);
  void onResult(int code);

  Value offers_ = List();
  std::int64_t balance_ = 0;
};

}  // namespace qn::game_taskboard
