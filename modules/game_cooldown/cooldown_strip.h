#pragma once

#include "modules/modulelib/controller.h"
#include "rules/spells.h"

namespace qn {

/// Which spells and spell groups cool down, and the strip above the chat that shows them. It knows them also while the
/// strip is hidden.
class CooldownStrip : public Controller {
  OBJECT(CooldownStrip)
 public:
  bool isCooldownIconActive(int spellId) const;
  bool isGroupCooldownIconActive(SpellGroup group) const;

  /// A game without spell lists has no strip, whatever is asked here.
  void setSpellGroupCooldownsVisible(bool on);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onTerminate() override;

 private:
  struct Cooldown {
    std::int64_t start = 0, duration = 0;  // by the clock
    double percent() const;
    bool isRunning() const { return percent() < 100; }
  };

  void onSpellCooldown(int spellId, std::uint32_t ms);
  void onSpellGroupCooldown(SpellGroup group, std::uint32_t ms);
  void loadIcon(const Spell& spell);
  /// Advances the overlays, and ends the cooldowns that are over.
  void updateCooldowns();
  void forgetCooldowns();
  void showGroupsOfThisGame();
  void showStrip();
  Widget& spellRow() const { return ui().find("cooldownPanel"); }
  Widget* groupPart(std::string_view kind, SpellGroup group) const;

  std::map<int, Cooldown> spells_;
  std::map<SpellGroup, Cooldown> groups_;
  Ref<Event> nextStep_;
  std::string lastPlayer_;
  bool isWanted_ = true;
  std::vector<Ref<Image>> iconSheets_;  // so that the first spell waits for no file
};

}  // namespace qn
