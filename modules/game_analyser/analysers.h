#pragma once

#include <memory>

#include "engine/game/thing.h"
#include "engine/protocol/messages/hunting.h"
#include "modules/modulelib/controller.h"

namespace qn {

namespace game_analyser {
class Analyser;
struct Members;
}  // namespace game_analyser

/// A hunt in figures: nine windows, and the selector that opens them. It hands them what the server tells, starts their
/// sessions and lets them step once a second. Scripts find each analyser by the name of its class.
///
/// The selector's buttons are "huntingButton", "lootButton", "supplyButton", "impactButton", "damageButton",
/// "xpButton", "dropButton", "partyButton" and "bossButton".
class Analysers : public Controller {
  OBJECT(Analysers)
 public:
  Analysers();
  ~Analysers() override;

  // The selector
  void show();
  void hide();
  void toggle();

  void toggleAnalysers(const std::string& buttonId);
  /// At a login the character's settings are read too.
  void startNewSession(bool isLogin);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  Value part(Name name) const override;

 private:
  game_analyser::Members& members() const { return needed(members_.get()); }
  void saveAll();
  void setUpSelector(Widget& selector);
  void showButtons();
  void hearHunt();
  void hearCyclopedia();
  void onLootStats(const Item& item, const std::string& name);
  void onSupplyTracker(std::uint16_t itemId);
  void onImpactTracker(Impact kind, std::uint32_t amount, CombatElement element, const std::string& target);
  void onKillTracker(const std::string& name, const Outfit& outfit, const std::vector<Ref<Item>>& dropped);
  void onExperienceChange(std::uint64_t total);
  Widget* moveChildAnalyser(const std::string& type, Widget& column, int height, bool isMinimized);

  std::unique_ptr<game_analyser::Members> members_;
  Weak<Widget> button_;
  std::optional<std::int64_t> lastExp_;  // none until this game has told it
};

}  // namespace qn
