#pragma once

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/element_list.h"
#include "modules/game_analyser/hit_meter.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

struct InputConfig {
  bool showDamageGraph = true, showDamageSources = true, showDamageTypes = true, showSessionValues = false;
};
DESCRIBE(InputConfig, showDamageGraph, showDamageSources, showDamageTypes, showSessionValues)

/// The damage that the character receives: of which elements, and from whom.
class InputAnalyser : public Analyser {
  OBJECT(InputAnalyser)
 public:
  explicit InputAnalyser(Object& module)
      : Analyser(module, {"damageInputAnalyser", "styles/input", N_("Damage Input")}) {}

  void clear() override;
  void carry(CarriedFigures& figures) override {
    figures(received_, damageEffect_, inputValues_, picked_, isBreakdownShown_);
  }
  void step() override { received_.step(); }
  void loadConfigJson() override;
  void saveConfigJson() override { config_.save(); }

  void addInputDamage(std::uint32_t amount, CombatElement element, const std::string& source);
  void toggleSessionMode();
  void setDamageGraph(bool on);
  void setDamageTypes(bool on);
  void setDamageSource(bool on);
  /// Shows or hides the elements of the picked source.
  void toggleDamageSource(bool on);
  void clipboardData();

 protected:
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  /// Those of the picked source, while they are to be seen.
  const ElementSums* breakdown() const;
  void showSources();
  void pick(std::size_t row);

  CharacterFile<InputConfig> config_{"damageinputanalyser.json"};
  HitMeter received_{3000};
  ElementSums damageEffect_;
  struct Source {
    std::int64_t sum = 0;
    ElementSums elements;
  };
  std::map<std::string, Source> inputValues_;
  std::vector<std::string> listed_;  // the sources of the rows, the heaviest first
  std::optional<std::string> picked_;
  bool isBreakdownShown_ = false;
};

}  // namespace qn::game_analyser
