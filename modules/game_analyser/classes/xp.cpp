/*
 * Adds up experience gains, with and without bonuses, and turns them into hourly rates, a gauge, a
 * graph and the time to the next level. Gains only raise the totals; the rates are worked out anew
 * whenever they are read, from the time since launchTime_, which clear() sets. step() puts the
 * current rate on the curve, whether or not the window is built. The setters for what is shown and
 * for the target all pass through keep(), which hands the settings to the character's file and
 * redraws.
 */
#include "modules/game_analyser/classes/xp.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_analyser/target_dialog.h"
#include "modules/game_skills/experience.h"
#include "modules/game_skills/skills_window.h"

namespace qn::game_analyser {

std::int64_t withoutBonuses(std::int64_t gain) {
  const auto* skills = loaded<SkillsWindow>();
  // Without the skills window, or with a multiplier of zero, the gain is returned unchanged.
  // Fractions are dropped: 100 at a multiplier of 1.5 gives 66.
  const double multiplier = skills ? skills->getTotalExpRateMultiplier() : 0;
  // 110 at 110 percent is 100, though the quotient of the two doubles falls just short of it.
  return multiplier > 0 ? roundToWhole(std::floor(gain / multiplier + 1e-6)) : gain;
}

Class& XPAnalyser::type() {
  using Self = XPAnalyser;
  // setupLevel, forceUpdateUI and checkExpHour all just redraw, because refresh() reads the level
  // and the rates afresh.
  static Class c = Class::of<Self>("XPAnalyser", Analyser::type())
                       .operation("setupStartExp", &Self::setupStartExp)
                       .operation("addXpGain", &Self::addXpGain)
                       .operation("addRawXPGain", &Self::addRawXPGain)
                       .operation("setupLevel", &Self::updateWindow)
                       .operation("forceUpdateUI", &Self::updateWindow)
                       .operation("checkExpHour", &Self::updateWindow)
                       .operation("setRawXPVisible", &Self::setRawXPVisible)
                       .operation("setGaugeVisible", &Self::setGaugeVisible)
                       .operation("setGraphVisible", &Self::setGraphVisible)
                       .operation("rawXPIsVisible", readField<&Self::rawXpVisible_>)
                       .operation("gaugeIsVisible", readField<&Self::gaugeVisible_>)
                       .operation("graphIsVisible", readField<&Self::graphVisible_>)
                       .operation("openTargetConfig", &Self::openTargetConfig)
                       .property("target", readField<&Self::target_>)
                       .property("launchTime", readField<&Self::launchTime_>)
                       .property("startExp", readField<&Self::startExp_>)
                       .property("xpGain", readField<&Self::xpGain_>)
                       .property("rawXPGain", readField<&Self::rawXPGain_>)
                       .property("xpHour", &Self::xpHour)
                       .property("rawXpHour", &Self::rawXpHour);
  return c;
}

void XPAnalyser::clear() {
  // The start time and the totals must be set before step() at the end, so that the new curve
  // begins with a rate of zero and not with one of the old session.
  launchTime_ = clockMillis();
  startExp_ = xpGain_ = rawXPGain_ = 0;
  curve_.clear();
  step();
}

void XPAnalyser::step() { curve_.add(static_cast<double>(xpHour()), clockMillis()); }

// The mean over the whole session, not over the last hour: 5,000 points in 600,000 ms make 30,000.
// It is zero during the first second.
std::int64_t XPAnalyser::xpHour() const { return perHour(xpGain_, clockMillis() - launchTime_); }
std::int64_t XPAnalyser::rawXpHour() const { return perHour(rawXPGain_, clockMillis() - launchTime_); }

void XPAnalyser::setupStartExp(std::int64_t total) {
  // The first total other than zero is kept until clear(); later ones are ignored.
  if (startExp_ == 0) startExp_ = total;
}

// Unlike this, addRawXPGain() doesn't redraw, so a raw gain added after this call shows only at
// the next redraw.
void XPAnalyser::addXpGain(std::int64_t gain) {
  xpGain_ += gain;
  updateWindow();
}

void XPAnalyser::loadConfigJson() {
  file_.reload();
  const XpConfig& kept = *file_;
  const bool isNew = file_.isNew();
  // For a character without a file both the gauge and the graph start switched on; otherwise the
  // stored flag decides.
  const auto isOn = [isNew](const Value& flag) { return isNew || flag.isTrue(); };
  gaugeVisible_ = isOn(kept.desiredExperienceGaugeVisible);
  graphVisible_ = isOn(kept.desiredXPGraphVisible);
  // A target that isn't a finite number becomes zero, which arrowOffset() can cope with.
  target_ = numberOrZero(kept.experienceGaugeTargetValue);
  rawXpVisible_ = kept.showBaseXp;
}

void XPAnalyser::keep() {
  // The values are matched to XpConfig by position. Swapping two of the flags would still compile
  // and store them under each other's names.
  file_.change() = {gaugeVisible_, graphVisible_, target_, rawXpVisible_};
  updateWindow();
}

void XPAnalyser::setRawXPVisible(bool on) {
  rawXpVisible_ = on;
  keep();
  // A window that isn't built yet is fitted in onBuild(), and a minimized one is left at its small
  // height.
  if (const MiniWindow* shown = builtWindow(); shown && !shown->isMinimized()) fitHeight();
}

void XPAnalyser::fitHeight() {
  // The raw lines take 30 more.
  const int height = rawXpVisible_ ? 255 : 225;
  // A new window is about to get the height that the player left it at, which must not be overwritten.
  isOpen() ? window().setHeight(height) : window().Widget::setHeight(height);
}

void XPAnalyser::openTargetConfig() {
  // The answer goes through setTarget(), so it is kept and drawn like a change from the menu.
  askForTarget(*this, {tr("Set XP Per Hour Target"), tr("Experience per hour:"), "xp", "xpTarget", target_},
               [this](double target) { setTarget(target); });
}

void XPAnalyser::refresh() {
  showNumber("xpGain", xpGain_);
  showNumber("rawXpGain", rawXPGain_);
  showNumber("xpHour", xpHour());
  showNumber("rawXpHour", rawXpHour());
  // Only the labels are switched; the raw numbers above are written in either case.
  for (const char* id : {"rawXpLabel", "rawXpHourLabel"}) find(id).setVisible(rawXpVisible_);
  find("gaugeSection").setVisible(gaugeVisible_);
  showText("xpTargetValue", targetText(target_));
  showGauge("xpBG", "xpArrow", xpHour(), target_);
  find("xpGraphBG").setVisible(graphVisible_);
  // Fed even while the graph is hidden, so that it is complete when the player switches it on.
  curve_.show(find<LineGraph>("graphPanel"), find("graphHorizontal"));
  // Without a character the level, its bar and the tooltip stay as they were last drawn.
  if (const LocalPlayer* player = session().localPlayer()) showLevel(*player);
}

void XPAnalyser::showLevel(const LocalPlayer& player) {
  const auto& values = player.values();
  // The cap keeps a very large unsigned total from turning negative as a signed number.
  const std::int64_t missing =
      game_skills::expToAdvance(values.level, std::min<std::uint64_t>(values.experience, INT64_MAX));
  // Uses the rate with bonuses, since that is how the level really fills: 30,000 missing at 20,000
  // an hour is "1h 30min".
  showText("nextLevel", timeToLevel(missing, xpHour()));
  // Rounded down, so 99.9 percent doesn't look like a full bar.
  find<ProgressBar>("percent").setPercent(std::floor(values.levelPercent));
  // The seven values must stay in the order of the placeholders, also in translations.
  window().setTooltip(
      tr("Raw XP Gain: %s\nXP Gain: %s\nCurrent Raw XP Per Hour: %s\nCurrent XP Per Hour: %s\n"
         "Target XP Per Hour: %s\n%s XP until next level.\nYou have %s percent to go.",
         groupThousands(rawXPGain_), groupThousands(xpGain_), groupThousands(rawXpHour()), groupThousands(xpHour()),
         targetText(target_), groupThousands(missing), groupThousands(100 - values.levelPercent)));
}

// The check marks show the flags as they are when the menu is filled, and each callback goes
// through its setter, so a click is kept and drawn at once.
void XPAnalyser::fillMenu(Menu& menu) {
  menu.option(N_("Reset Data"), [this] { reset(); });
  menu.separator();
  menu.checkBox(N_("Show Raw XP"), rawXpVisible_, [this](bool on) { setRawXPVisible(on); });
  menu.separator();
  menu.option(N_("Set XP Per Hour Target"), [this] { openTargetConfig(); });
  menu.checkBox(N_("XP Per Hour Gauge"), gaugeVisible_, [this](bool on) { setGaugeVisible(on); });
  menu.checkBox(N_("XP Per Hour Graph"), graphVisible_, [this](bool on) { setGraphVisible(on); });
}

}  // namespace qn::game_analyser
