/*
 * Declares the analyser for dealt damage and healing together with its stored settings. Two meters
 * of the same kind take the amounts, and the element sums take the damage once more. The get and
 * set templates give access to single settings by pointer to member.
 */
#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/element_list.h"
#include "modules/game_analyser/hit_meter.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

struct ImpactConfig {
  bool desiredDamageTypesVisible = true, desiredDpsGaugeVisible = true, desiredDpsGraphVisible = true;
  bool desiredHpsGaugeVisible = true, desiredHpsGraphVisible = true;
  double dpsGaugeTargetValue = 1, hpsGaugeTargetValue = 1;
  // They sit with the settings, not the figures, so that they survive a new session.
  std::int64_t maxDamageImpact = 0, maxHealingImpact = 0;  // the largest single hit and heal ever
  bool showSessionValues = false;
};
DESCRIBE(ImpactConfig, desiredDamageTypesVisible, desiredDpsGaugeVisible, desiredDpsGraphVisible,
         desiredHpsGaugeVisible, desiredHpsGraphVisible, dpsGaugeTargetValue, hpsGaugeTargetValue, maxDamageImpact,
         maxHealingImpact, showSessionValues)

/// The damage and the healing that the character deals.
class ImpactAnalyser : public Analyser {
  OBJECT(ImpactAnalyser)
 public:
  explicit ImpactAnalyser(Object& module) : Analyser(module, {"impactAnalyser", "styles/impact", N_("Impact")}) {}

  void clear() override;
  // Settings are not handed over; they come from loadConfigJson().
  void carry(CarriedFigures& figures) override { figures(damage_, healing_, damageEffect_); }
  void step() override;
  void loadConfigJson() override;
  void saveConfigJson() override { config_.save(); }

  void addDealDamage(std::uint32_t amount, CombatElement element);
  void addHealing(std::uint32_t amount);
  void updateMinuteData();
  void toggleSessionMode();
  void openTargetConfig(bool isDps);

 protected:
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  // Shared by both meters, so damage and healing are measured over the same span.
  static constexpr std::int64_t kWindowMs = 10'000;

  template <auto Key>
  auto get() const {
    return (*config_).*Key;
  }
  template <auto Key>
  void set(std::remove_cvref_t<decltype(ImpactConfig().*Key)> value) {
    // The parameter has the plain type of the field, so a caller's value is converted: a literal 0
    // becomes a 64-bit number for maxDamageImpact.
    config_.change().*Key = value;
    updateWindow();
  }
  // Hands showSessionValues to both meters; needed after each change of it.
  void followMode();

  CharacterFile<ImpactConfig> config_{"impactanalyser.json"};
  HitMeter damage_{kWindowMs}, healing_{kWindowMs};
  ElementSums damageEffect_;
};

}  // namespace qn::game_analyser
