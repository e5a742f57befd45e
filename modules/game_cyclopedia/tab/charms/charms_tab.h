#pragma once

#include "modules/game_cyclopedia/tab.h"
#include "modules/game_cyclopedia/tab/charms/charm_offer.h"

namespace qn::game_cyclopedia {

/// Charms are unlocked and bound to finished races; in newer versions also upgraded, cleared and reset.
class CharmsTab : public Tab {
  OBJECT(CharmsTab)
 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;

 private:
  struct CreatureLine {
    std::uint16_t raceId;
    bool isBound = false;  // the last line, which only names the charm's creature
  };

  /// The charm that is shown stays so.
  void load(const event::CharmData& data);
  /// All of them where charms have no tiers.
  std::vector<event::Charm> charmsOfCategory() const;
  void listCharms();
  void fillCharm(Widget& item, const event::Charm& charm) const;
  void selectCharm(const event::Charm& charm);
  void showPrices();
  void showResetCost();
  void listCreatures();
  void showChoice();
  /// The one that is marked for the charm shown.
  std::optional<std::uint16_t> chosenCreature() const;
  std::uint64_t balance(ResourceType currency) const;

  void actionCharmButton();
  void bindCharm();
  void clearCharm();
  void resetAllCharms();
  /// In place of the question that is open.
  void ask(const std::string& title, const std::string& text, CharmAction action, std::uint16_t raceId = 0);

  bool hasTiers_ = false;
  std::vector<event::Charm> charms_;
  std::vector<std::uint16_t> monsters_;  // the finished ones, by name
  std::uint32_t charmPoints_ = 0;
  std::optional<std::uint64_t> resetCost_;
  std::optional<event::Charm> shown_;
  Weak<Widget> question_;
};

}  // namespace qn::game_cyclopedia
