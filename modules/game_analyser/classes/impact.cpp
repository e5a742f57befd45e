/*
 * Measures the damage and healing a character deals, with totals, present and highest rates, a
 * split of damage by element, and the largest single hit and heal. Each amount goes to its meter
 * and, when it beats the record, into the settings, which outlast clear(). Targets, visible
 * sections and the display mode are settings too. The meters keep their own copy of the mode, so
 * followMode() has to run after the setting changes or is loaded.
 */
#include "modules/game_analyser/classes/impact.h"

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/target_dialog.h"

namespace qn::game_analyser {

using Kept = ImpactConfig;

// The plain switches need no methods of their own: each names a field of the settings as the
// template argument of get or set. Writing through set also updates the window, which holds for
// the all-time highs as well.
Class& ImpactAnalyser::type() {
  using Self = ImpactAnalyser;
  static Class c =
      Class::of<Self>("ImpactAnalyser", Analyser::type())
          .operation("addDealDamage", &Self::addDealDamage)
          .operation("addHealing", &Self::addHealing)
          .operation("updateMinuteData", &Self::updateMinuteData)
          .operation("toggleSessionMode", &Self::toggleSessionMode)
          .operation("openTargetConfig", &Self::openTargetConfig)
          .operation("setDPSGauge", &Self::set<&Kept::desiredDpsGaugeVisible>)
          .operation("setDPSGraph", &Self::set<&Kept::desiredDpsGraphVisible>)
          .operation("setDamageType", &Self::set<&Kept::desiredDamageTypesVisible>)
          .operation("setHPSGauge", &Self::set<&Kept::desiredHpsGaugeVisible>)
          .operation("setHPSGraph", &Self::set<&Kept::desiredHpsGraphVisible>)
          .operation("gaugeDPSIsVisible", &Self::get<&Kept::desiredDpsGaugeVisible>)
          .operation("graphDPSIsVisible", &Self::get<&Kept::desiredDpsGraphVisible>)
          .operation("damageTypeIsVisible", &Self::get<&Kept::desiredDamageTypesVisible>)
          .operation("gaugeHPSIsVisible", &Self::get<&Kept::desiredHpsGaugeVisible>)
          .operation("graphHPSIsVisible", &Self::get<&Kept::desiredHpsGraphVisible>)
          .property("allTimeHightDps", &Self::get<&Kept::maxDamageImpact>, &Self::set<&Kept::maxDamageImpact>)
          .property("allTimeHightHps", &Self::get<&Kept::maxHealingImpact>, &Self::set<&Kept::maxHealingImpact>)
          .property("targetDPS", &Self::get<&Kept::dpsGaugeTargetValue>)
          .property("targetHPS", &Self::get<&Kept::hpsGaugeTargetValue>)
          .property("sessionMode", &Self::get<&Kept::showSessionValues>)
          .property("damageEffect", [](Self& self) { return byNumber(self.damageEffect_); })
          .property("damageTotal", [](Self& self) { return self.damage_.total(); })
          .property("healingTotal", [](Self& self) { return self.healing_.total(); })
          .property("maxDPS", [](Self& self) { return self.damage_.highest(); })
          .property("maxHPS", [](Self& self) { return self.healing_.highest(); });
  return c;
}

// Empties what belongs to the session. The all-time highs and the targets are settings and stay.
void ImpactAnalyser::clear() {
  damage_.clear();
  healing_.clear();
  damageEffect_ = {};
}

void ImpactAnalyser::step() {
  damage_.step();
  healing_.step();
}

void ImpactAnalyser::updateMinuteData() {
  damage_.updateMinuteData();
  healing_.updateMinuteData();
}

void ImpactAnalyser::loadConfigJson() {
  config_.reload();
  // The loaded settings may hold another mode than the meters, which would otherwise go on in the
  // old one.
  followMode();
}

void ImpactAnalyser::addDealDamage(std::uint32_t amount, CombatElement element) {
  // Strictly greater, so the settings are changed only by a new record: with a record of 900, a
  // hit of 900 leaves them alone and one of 901 is stored.
  if (amount > config_->maxDamageImpact) config_.change().maxDamageImpact = amount;
  damage_.add(amount);
  // Damage is also summed by element; addHealing() has no such split.
  damageEffect_.add(element, amount);
}

void ImpactAnalyser::addHealing(std::uint32_t amount) {
  if (amount > config_->maxHealingImpact) config_.change().maxHealingImpact = amount;
  healing_.add(amount);
}

void ImpactAnalyser::toggleSessionMode() {
  config_.change().showSessionValues = !config_->showSessionValues;
  // Before the window is updated, so that it reads meters already in the new mode.
  followMode();
  updateWindow();
}

void ImpactAnalyser::followMode() {
  damage_.setSessionMode(config_->showSessionValues);
  healing_.setSessionMode(config_->showSessionValues);
}

// Opens the dialog with the present target filled in. The answer arrives through the callback,
// which stores it with set and thereby updates the window; until then the old target holds.
void ImpactAnalyser::openTargetConfig(bool isDps) {
  if (isDps)
    askForTarget(*this, {tr("Set DPS Target"), tr("Damage per second:"), "dps", "target", config_->dpsGaugeTargetValue},
                 [this](double target) { set<&Kept::dpsGaugeTargetValue>(target); });
  else
    askForTarget(*this,
                 {tr("Set HPS Target"), tr("Healing per second:"), "hps", "target", config_->hpsGaugeTargetValue},
                 [this](double target) { set<&Kept::hpsGaugeTargetValue>(target); });
}

void ImpactAnalyser::refresh() {
  // A copy, so that the whole refresh works from one state of the settings.
  const Kept kept = *config_;
  showNumber("dmg", damage_.total());
  showNumber("allTimeHigh", kept.maxDamageImpact);
  showNumber("maxDps", damage_.highest());
  find("dpsGaugeSection").setVisible(kept.desiredDpsGaugeVisible);
  showNumber("dps", damage_.current());
  // Text and gauge take the same target, so the two can't disagree.
  showText("targetDps", targetText(kept.dpsGaugeTargetValue));
  showGauge("dpsBG", "dpsArrow", damage_.current(), kept.dpsGaugeTargetValue, 1);
  find("dpsGraphBG").setVisible(kept.desiredDpsGraphVisible);
  damage_.showGraph(find<LineGraph>("graphDpsPanel"), find("graphHorizontal"));
  find("typesSection").setVisible(kept.desiredDamageTypesVisible);
  showElements(find("dmgTypes"), damageEffect_.entries(), damage_.total(), "DamageEffect_");

  showNumber("hpsTotal", healing_.total());
  showNumber("allTimeHighHealing", kept.maxHealingImpact);
  showNumber("maxHps", healing_.highest());
  find("hpsGaugeSection").setVisible(kept.desiredHpsGaugeVisible);
  showNumber("hps", healing_.current());
  showText("targetHps", targetText(kept.hpsGaugeTargetValue));
  showGauge("hpsBG", "hpsArrow", healing_.current(), kept.hpsGaugeTargetValue, 1);
  find("hpsGraphBG").setVisible(kept.desiredHpsGraphVisible);
  healing_.showGraph(find<LineGraph>("graphHealPanel"), find("graphHPSHorizontal"));
}

void ImpactAnalyser::fillMenu(Menu& menu) {
  // Adds a check box for one flag of the settings. The box takes its state when the menu is
  // filled. The inner callback copies the pointer to the field, because it can run after this
  // function has returned and its locals are gone.
  const auto section = [&](const char* text, bool Kept::*flag) {
    menu.checkBox(text, (*config_).*flag, [this, flag](bool on) {
      config_.change().*flag = on;
      updateWindow();
    });
  };
  menu.option(N_("Reset Data"), [this] { reset(); });
  menu.option(N_("Reset All-Time High"), [this] {
    // At 0, the next hit or heal above 0 becomes the new record. The session's own figures are
    // left as they are.
    set<&Kept::maxDamageImpact>(0);
    set<&Kept::maxHealingImpact>(0);
  });
  // The text names the mode that a click leads to, not the present one.
  menu.option(config_->showSessionValues ? N_("Show Current Values") : N_("Show Session Values"),
              [this] { toggleSessionMode(); });
  menu.separator();
  menu.option(N_("Set DPS target"), [this] { openTargetConfig(true); });
  section(N_("DPS gauge"), &Kept::desiredDpsGaugeVisible);
  section(N_("DPS graph"), &Kept::desiredDpsGraphVisible);
  menu.separator();
  section(N_("Damage Types"), &Kept::desiredDamageTypesVisible);
  menu.separator();
  menu.option(N_("Set HPS target"), [this] { openTargetConfig(false); });
  section(N_("HPS gauge"), &Kept::desiredHpsGaugeVisible);
  section(N_("HPS graph"), &Kept::desiredHpsGraphVisible);
}

}  // namespace qn::game_analyser
