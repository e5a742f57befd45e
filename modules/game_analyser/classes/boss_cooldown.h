#pragma once

#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/hunting.h"
#include "modules/game_analyser/analyser.h"

namespace qn::game_analyser {

/// How long the character has to wait for each boss that he has faced.
class BossCooldown : public Analyser {
  OBJECT(BossCooldown)
 public:
  explicit BossCooldown(Object& module) : Analyser(module, {"bossCooldowns", "styles/boss", N_("Bosses")}) {}

  void clear() override { setupCooldown({}); }
  bool showMenu(std::optional<Point> at) override;

  /// In the place of the last list.
  void setupCooldown(const std::vector<event::CoolingBoss>& list);
  /// A single letter does not filter.
  void checkBossSearch(const std::string& text);
  void clearSearch();
  /// The list is at its top a moment later.
  void updateBossFocus();
  /// Gives the search field the focus, or takes it away.
  void toggleBossCDFocus(bool on);
  /// Its name and the end of its cooldown; "" and -1 for one that is not listed.
  std::pair<std::string, std::int64_t> hasCooldown(std::uint16_t raceId) const;
  /// As its row writes it; "" for one that is not listed.
  std::string getCooldown(std::uint16_t raceId) const;

 protected:
  void onBuild() override;
  void onReset() override { isByName_ = false; }
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  struct Boss {
    std::uint16_t bossId;
    std::int64_t cooldown;  // its end, in seconds since 1970
    std::string name;       // empty for an unknown race
    Outfit outfit;
    Weak<Widget> row = {};
  };

  void sortBy(bool isByName);
  Widget& addRow(Widget& list, const Boss& boss);

  std::vector<Boss> bosses_;
  std::string search_;
  bool isByName_ = false;
};

}  // namespace qn::game_analyser
