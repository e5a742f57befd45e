#pragma once

#include "modules/game_proficiency/proficiency.h"
#include "modules/game_proficiency/training.h"
#include "modules/game_proficiency/weapons.h"

namespace qn::game_proficiency {

/// The window in which the player looks through the weapons and chooses their perks, with its buttons in the toolbar
/// and the stats bar. The list of weapons is made when it is first opened.
class WeaponProficiency : public Proficiency {
  OBJECT(WeaponProficiency)
 public:
  void updateTopBarProficiency() override;
  /// Without a weapon: on the one in the left hand.
  void requestOpenWindow(Item* weapon) override;

  const ProficiencyData& data() const { return data_; }
  /// The file of the present version. False, with no entries left, when there is none or it cannot be read.
  bool loadProficiencyJson(bool skipItemCache);

 protected:
  ServedGames servedGames() const override { return {.features = {Feature::GameProficiency}}; }
  void onGameStart() override;
  void onGameEnd() override;
  Value part(Name name) const override;

 private:
  void reset();
  void onTrainingChange(int itemId);
  void initTopBarProficiency();
  void updateProficiencyHighlight();

  // The window
  bool isOpen() const { return hasUi() && ui().isShown(); }
  void createWindow();
  void show();
  void hide();
  void toggle();
  /// False when it asks first.
  bool onCloseWindow();
  /// The same for whatever else would drop the pending choices.
  bool settleSelections(const std::function<void()>& then);

  // The list
  void createItemCache();
  void ensureItemCache();
  const MarketItem* findMarketItem(int itemId) const;
  /// The most experience first.
  std::vector<const MarketItem*> sorted(int category) const;
  void toggleFilterOption(Widget* button);
  void refreshItemList();
  void narrowItemList();
  void fillBox(Widget& box, const MarketItem& weapon) const;
  void autoSelectItem();
  /// Also marks its box. Nothing for what is no weapon.
  void selectListed(int itemId);

  // The selected weapon
  void selectItem(MarketItem weapon);
  /// Asks first about the pending choices for the selected one.
  void changeTo(const MarketItem& weapon);
  const ProficiencyEntry* selectedEntry() const;
  /// The saved ones, with the pending choices in their place.
  Perks chosenPerks() const;
  void displayPerks();
  void updateApplyButtonState();
  void onPerkClick(Widget& icon);
  void applyPendingSelections();
  void onOkClick();
  void onResetClick();

  ProficiencyData data_;
  Training training_;
  std::optional<std::vector<MarketItem>> itemList_;  // by name
  WeaponFilters filters_;
  std::vector<int> listed_;  // as the list shows them
  std::optional<MarketItem> selected_;
  Perks pendingSelections_;  // only what differs from the saved perks
  Ref<Item> firstItemRequested_;
  bool allProficiencyRequested_ = false, isListStale_ = false;
  bool isSettingUp_ = false;  // the controls' changes meanwhile are not the player's input
  Weak<Widget> button_, warningWindow_;
  Ref<Object> topBar_;  // owns the handler of the present layout's button
};

}  // namespace qn::game_proficiency
