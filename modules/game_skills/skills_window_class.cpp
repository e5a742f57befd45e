// What scripts and the training dialog reach by name.

#include "modules/game_skills/character_rows.h"
#include "modules/game_skills/combat_rows.h"
#include "modules/game_skills/readings.h"
#include "modules/game_skills/skills_window.h"

namespace qn {

using namespace game_skills;

namespace {

/// In a request for training; among the skills this number is shielding.
constexpr int kOfflineTrainingMagicSkill = 5;

/// The maximum may be a flag: true leaves the row alone, false compares the value itself with the threshold.
void checkAlert(SkillRow& row, double value, const Value& maximum, double threshold, bool greaterThan) {
  // A negative maximum leaves the row alone too, with whatever colour it has.
  if (maximum.flag() || maximum.number() < 0) return;
  // A maximum of 0 that is a number and not a flag is not judged: the row turns neutral and
  // nothing is divided by 0.
  const bool isJudged = maximum.isFlag() || maximum.number() > 0;
  // With a maximum the measure is a whole percentage, rounded down: 299 of 1000 gives 29, which is
  // below a threshold of 30. Without one the value is compared as it is.
  const double measure = maximum.number() > 0 ? std::floor(value * 100 / maximum.number()) : value;
  // A measure equal to the threshold raises no alert: 30 of 100 is not below 30. The colour is
  // written in either case, so an earlier alert ends here, but so does any other colour the row
  // had.
  row.setValueColor(isJudged && (greaterThan ? measure > threshold : measure < threshold) ? kAlert : kNeutral);
}

}  // namespace

// Lists the names by which scripts reach the window; renaming one breaks its callers even where
// the C++ still compiles. Private members can be bound because this is a member function. Note
// that toggleSkill and showPercentBar change only what is on the screen, while
// toggleSkillProgressBar also stores the choice for the character.
Class& SkillsWindow::type() {
  using Self = SkillsWindow;
  using Id = const std::string&;
  using Text = const std::optional<std::string>&;
  // Built at the first call and shared by all later ones.
  static Class c =
      Class::of<Self>("SkillsWindow", SideWindow::type())
          .property("skillController", [](Self& self) { return &self; })
          // Experience
          .operation("expForLevel", [](Self&, int level) { return expForLevel(level); })
          .operation("expToAdvance",
                     [](Self&, int level, std::int64_t points) {
                       // A script may pass any number, so both are brought into range first: level
                       // -3 becomes 0, level 70000 becomes 65535, and negative points become 0.
                       return expToAdvance(std::clamp(level, 0, UINT16_MAX), std::max<std::int64_t>(points, 0));
                     })
          .operation("checkExpSpeed", &Self::checkExpSpeed)
          .operation("resetExperienceCounter", &Self::resetExperienceCounter)
          .operation("getExpRating",
                     [](Self& self, std::optional<ExperienceRate> kind) {
                       // With a kind the answer is one number, 0 if it was not reported; without
                       // one it is the table of all reported rates.
                       return kind ? Value(self.getExpRating(*kind)) : toValue(self.rates().reported);
                     })
          .operation("getBaseExpRate", &Self::getBaseExpRate)
          .operation("getTotalExpRateMultiplier", &Self::getTotalExpRateMultiplier)
          .signal(&Self::expRateChanged)
          .signal(&Self::hungryChanged)

          // What is shown
          .operation("showSkillsContextMenu",
                     [](Self& self) {
                       self.showSkillsContextMenu();
                       return true;
                     })
          .operation("onSkillsMenuAction", &Self::onSkillsMenuAction)
          .operation("getSkillVisibilityState", &Self::getSkillVisibilityState)
          .operation("isSkillVisible",
                     [](Self& self, Id id) {
                       // Looks among the direct children and may find nothing, so an unknown id is
                       // answered with false.
                       const Widget* line = self.contents().childById(id);
                       return line && line->isShown();
                     })
          .operation("toggleSkill", [](Self& self, Id id, bool on) { self.contents().find(id).setVisible(on); })
          .operation("isSkillPercentBarVisible", &Self::isSkillPercentBarVisible)
          .operation("toggleSkillProgressBar", &Self::toggleSkillProgressBar)
          .operation("toggleSkillVisibility", &Self::toggleSkillProgressBar)
          .operation("onSkillButtonClick", [](Self& self, Widget& line) { self.toggleSkillProgressBar(line.id()); })
          .operation("showPercentBar", [](Self&, SkillRow& line, bool on) { line.showBar(on); })
          .operation("areAllSkillBarsVisible", &Self::areAllSkillBarsVisible)
          .operation("toggleAllSkillBars", &Self::toggleAllSkillBars)
          .operation("areOffenceStatsVisible", [](Self& self) { return self.areStatsVisible(StatGroup::Offence); })
          .operation("areDefenceStatsVisible", [](Self& self) { return self.areStatsVisible(StatGroup::Defence); })
          .operation("areMiscStatsVisible", [](Self& self) { return self.areStatsVisible(StatGroup::Misc); })
          .operation("toggleOffenceStatsVisibility", [](Self& self) { self.toggleGroupVisibility(StatGroup::Offence); })
          .operation("toggleDefenceStatsVisibility", [](Self& self) { self.toggleGroupVisibility(StatGroup::Defence); })
          .operation("toggleMiscStatsVisibility", [](Self& self) { self.toggleGroupVisibility(StatGroup::Misc); })
          .operation("loadSkillsVisibilitySettings", &Self::loadSkillsVisibilitySettings)
          .operation("updateHeight", &Self::updateHeight)

          // Writing rows
          .operation("refresh",
                     [](Self& self) {
                       // Outside a game there is no character, and the call does nothing, as with
                       // update below.
                       if (self.character_) self.character_->refresh();
                     })
          .operation("update",
                     [](Self& self) {
                       if (self.character_) self.character_->update();
                     })
          .operation("setSkillValue",
                     [](Self& self, Id id, const Value& value) {
                       // A whole number takes the same way as the character's own skill values.
                       // Everything else, fractions included, is written as its text in the plain
                       // colour. Here and in the operations below, an id without a row is ignored.
                       if (SkillRow* line = self.row(id))
                         value.isWhole() ? CharacterRows::setSkillValue(*line, fromValue<int>(value))
                                         : line->setValue(value.asText(), kPlain);
                     })
          .operation("setSkillBase",
                     [](Self& self, Id id, int value, int base) {
                       // Compares only: the value on the screen is not written, so a script sets
                       // it separately with setSkillValue. When there is nothing to remark, the
                       // row loses its tooltip.
                       if (SkillRow* line = self.row(id)) line->compare(value, base);
                     })
          .operation("setSkillPercent",
                     [](Self& self, Id id, double percent, Text tooltip, std::optional<Color> color) {
                       // The tooltip goes to the bar and not to the row. Leaving out the tooltip
                       // or the colour keeps the present one.
                       if (SkillRow* line = self.row(id)) line->setPercent(percent, tooltip, color);
                     })
          .operation("setSkillColor",
                     [](Self& self, Id id, Color color) {
                       // Holds only until something else colours the value, such as checkAlert or
                       // a comparison with the base.
                       if (SkillRow* line = self.row(id)) line->setValueColor(color);
                     })
          .operation("resetSkillColor",
                     [](Self& self, Id id) {
                       // The same colour that checkAlert gives to a value without an alert.
                       if (SkillRow* line = self.row(id)) line->setValueColor(kNeutral);
                     })
          .operation("setSkillTooltip",
                     [](Self& self, Id id, Text tooltip) {
                       // No tooltip and an empty one both take the row's tooltip away, unlike in
                       // setSkillPercent, where none means no change.
                       if (SkillRow* line = self.row(id)) line->explain(tooltip.value_or(""));
                     })
          .operation("checkAlert",
                     [](Self& self, Id id, double value, const Value& maximum, double threshold, bool greaterThan) {
                       // Calls the function at the top, which does the judging; it is not a method
                       // of the window.
                       if (SkillRow* line = self.row(id)) checkAlert(*line, value, maximum, threshold, greaterThan);
                     })

          // Offline training
          .property("OFFLINE_TRAINING_MAGIC_SKILL", [](Self&) { return kOfflineTrainingMagicSkill; })
          .operation("onMultiOfflineTrainingDialog", &Self::showOfflineTrainingDialog)
          .operation("showOfflineTrainingDialog", &Self::showOfflineTrainingDialog)
          .operation("refreshOfflineTrainingDialog", &Self::refreshOfflineTrainingDialog)
          .operation("hideOfflineTrainingDialog", &Self::hideOfflineTrainingDialog)
          .operation("sendStartOfflineTraining", &Self::sendStartOfflineTraining);
  return c;
}

}  // namespace qn
