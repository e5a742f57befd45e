#pragma once

#include "modules/game_cyclopedia/tab.h"
#include "modules/game_cyclopedia/tab/house/house_form.h"

namespace qn::game_cyclopedia {

/// The houses of a town, or the player's own; bids, moves and transfers begin here.
class HousesTab : public Tab {
  OBJECT(HousesTab)
 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;

 private:
  void wireFilters(Widget& page);
  void requestList() const;
  void loadHouseList(const std::vector<event::HouseEntry>& entries);
  void reloadHouseList();
  const HouseRow* selected() const;
  void showSelected();

  void openForm(HouseAction action);
  /// Shows in the form how its house stands by now. It closes when its action is no longer possible, or an offer is no
  /// longer the same.
  void updateForm();
  void houseMessage(std::uint32_t houseId, std::uint8_t action, std::uint8_t code);

  std::vector<HouseRow> data_;
  std::string town_;  // empty: his own houses
  std::string townOfForm_;
  HouseFilter filter_;
  HouseOrder order_ = HouseOrder::Name;
  std::uint32_t lastSelectedHouse_ = 0;
  Weak<HouseForm> form_;
  Weak<Widget> question_;
};

}  // namespace qn::game_cyclopedia
