#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/analyser.h"
#include "modules/game_analyser/curve.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

/// What a gain would have been at the plain rate.
std::int64_t withoutBonuses(std::int64_t gain);

/// A flag that a file lacks is off; one of a wrong kind is on, as it is without a file.
struct XpConfig {
  Value desiredExperienceGaugeVisible, desiredXPGraphVisible;
  double experienceGaugeTargetValue = 0;
  bool showBaseXp = false;
};
DESCRIBE(XpConfig, desiredExperienceGaugeVisible, desiredXPGraphVisible, experienceGaugeTargetValue, showBaseXp)

/// Experience in an hour, and the time to the next level.
class XPAnalyser : public Analyser {
  OBJECT(XPAnalyser)
 public:
  explicit XPAnalyser(Object& module) : Analyser(module, {"xpAnalyser", "styles/xp", N_("Experience")}) {}

  void clear() override;
  void carry(CarriedFigures& figures) override { figures(launchTime_, startExp_, xpGain_, rawXPGain_, curve_); }
  void step() override;
  void loadConfigJson() override;
  void saveConfigJson() override { file_.save(); }

  void setupStartExp(std::int64_t total);
  void addXpGain(std::int64_t gain);
  void addRawXPGain(std::int64_t gain) { rawXPGain_ += withoutBonuses(gain); }

  void setRawXPVisible(bool on);
  void setGaugeVisible(bool on) { gaugeVisible_ = on, keep(); }
  void setGraphVisible(bool on) { graphVisible_ = on, keep(); }
  void setTarget(double target) { target_ = target, keep(); }
  void openTargetConfig();

 protected:
  void onBuild() override { fitHeight(); }
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  std::int64_t xpHour() const;
  std::int64_t rawXpHour() const;
  void keep();
  void fitHeight();
  void showLevel(const LocalPlayer& player);

  CharacterFile<XpConfig> file_{"xpanalyser.json"};
  std::int64_t launchTime_ = 0, startExp_ = 0, xpGain_ = 0, rawXPGain_ = 0;
  double target_ = 0;
  bool rawXpVisible_ = false, gaugeVisible_ = true, graphVisible_ = true;
  Curve curve_{3600};
};

}  // namespace qn::game_analyser
