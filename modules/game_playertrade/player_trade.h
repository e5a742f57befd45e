#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// A trade with another player: a window of the right column with both offers, from the first of them until the server
/// ends the trade. Closing it rejects the trade.
class PlayerTrade : public Controller {
  OBJECT(PlayerTrade)
 protected:
  void onGameStart() override;
  void onGameEnd() override;

 private:
  struct Offered {
    bool own = false, counter = false;
  };

  void onGameCloseTrade();
  void createTrade();
  void fillTrade(const std::string& name, const std::vector<ItemData>& items, bool isCounter);

  Offered offered_;
};

}  // namespace qn
