/*
 * Keeps the rows of a skills panel in step with one LocalPlayer. follow() connects the player's
 * signals to small methods that read the player's current values, format them and write a row; it
 * ends with a full refresh(), because signals tell only of later changes. Which rows are visible
 * is settled apart from their text, in update(), by the session's features, its client version and
 * the skill levels. The experience and rate rows also read the Experience object kept with the
 * player, so boost data must be noted there before the rate is written.
 */
#include "modules/game_skills/character_rows.h"

#include "modules/game_skills/experience.h"
#include "modules/game_skills/readings.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/durations.h"

namespace qn::game_skills {
namespace {

constexpr int kLowGauge = 30;  // percent
constexpr int kLowFood = 300;  // seconds

bool has(Feature feature) { return session().hasFeature(feature); }
bool hasNewLook() { return has(Feature::GameEnterGameShowAppearance); }
std::string hoursText(int minutes) { return durationText(minutes * 60, DurationForm::ShortClock); }

// Finds the skill from the row's id by trying the ids from CriticalChance to ManaLeechAmount in
// turn. A row of any other kind gives nullopt, which writeSkill() takes as a plain number.
std::optional<Skill> additionalSkillOf(const SkillRow& row) {
  for (int id = static_cast<int>(Skill::CriticalChance); id <= static_cast<int>(Skill::ManaLeechAmount); ++id)
    if (row.id() == rowIdOf(static_cast<Skill>(id))) return static_cast<Skill>(id);
  return std::nullopt;
}

void writeSkill(SkillRow& row, std::optional<Skill> skill, int value) {
  // The test for an empty optional must come first, since the comparisons after it dereference the
  // skill.
  if (!skill || *skill < Skill::CriticalChance || *skill > Skill::ManaLeechAmount)
    return row.setValue(std::to_string(value), kPlain);
  if (!hasNewLook()) return row.setValue(fmt::format("{}{}%", skill == Skill::CriticalDamage ? "+" : "", value));
  // With the new look, leech amounts arrive in hundredths of a percent: 1250 is written as 12.50%,
  // while a critical chance of 12 is written as 12%.
  const bool isInHundredths = skill == Skill::LifeLeechAmount || skill == Skill::ManaLeechAmount;
  row.setValue(isInHundredths ? groupThousands(fmt::format("{:.2f}%", value / 100.0)) : fmt::format("{}%", value),
               value == 0 ? kPlain : Color::parse(value > 0 ? "green" : "red"));
}

}  // namespace

void CharacterRows::follow() {
  LocalPlayer& player = *player_;
  // Connects one method to several signals. The signals' arguments are ignored because the method
  // reads the current values itself; the inner lambda copies the method pointer, as it outlives
  // this call.
  const auto on = [this](void (CharacterRows::*show)(), auto&... signals) {
    (connect(this, signals, [this, show] { (this->*show)(); }), ...);
  };
  // The state matters here because the tooltip depends on whether the player is in battle.
  on(&CharacterRows::showExperience, player.experienceChanged, player.levelChanged, player.statesChanged);
  on(&CharacterRows::showLevel, player.levelChanged);
  on(&CharacterRows::showSoul, player.soulChanged);
  on(&CharacterRows::showCapacity, player.freeCapacityChanged, player.totalCapacityChanged, player.baseCapacityChanged);
  on(&CharacterRows::showSpeed, player.speedChanged, player.baseSpeedChanged);
  on(&CharacterRows::showRegeneration, player.regenerationChanged);
  on(&CharacterRows::showStamina, player.staminaChanged, Session::heard<event::PlayerInfo>());
  on(&CharacterRows::showRate, player.staminaChanged);
  // The boost's end must be noted before the rate is shown, or the tooltip would count down from
  // the old end.
  connect(this, Session::heard<event::PlayerInfo>(), [this] {
    Experience::of(*player_).noteBoost(*player_);
    showRate();
  });
  // The time left of a boost shrinks by the clock without any signal, so the tooltip is rewritten
  // once a minute.
  cycleEvent(
      this, [this] { showRate(); }, 60'000);
  on(&CharacterRows::showOfflineTraining, player.offlineTrainingChanged);
  on(&CharacterRows::showMagicLevel, player.magicLevelChanged, player.baseMagicLevelChanged);
  connect(this, player.healthChanged, [this] { showGauge("health", values().health); });
  connect(this, player.manaChanged, [this] { showGauge("mana", values().mana); });
  connect(this, player.baseSkillChanged, [this](LocalPlayer&, Skill skill, int) { showSkill(skill); });
  // Skills beyond ManaLeechAmount appear when their level rises above zero and vanish when it
  // returns to zero, without waiting for update().
  connect(this, player.skillChanged, [this](LocalPlayer&, Skill skill, int level, int) {
    showSkill(skill);
    if (skill > Skill::ManaLeechAmount) row(rowIdOf(skill)).setVisible(level > 0);
  });
  refresh();
}

void CharacterRows::refresh() {
  showExperience();
  showLevel();
  showRate();
  showGauge("health", values().health);
  showGauge("mana", values().mana);
  showSoul();
  showCapacity();
  showSpeed();
  showRegeneration();
  showStamina();
  showOfflineTraining();
  showMagicLevel();
  // Counts through the numeric values of Skill, so a skill placed after Transcendence would not be
  // written here.
  for (int id = 0; id <= static_cast<int>(Skill::Transcendence); ++id) showSkill(static_cast<Skill>(id));
  update();
}

void CharacterRows::update() {
  row("offlineTraining").setVisible(has(Feature::GameOfflineTrainingTime));
  row("regenerationTime").setVisible(has(Feature::GamePlayerRegenerationTime));
  for (const char* id : {"xpBoostButton", "xpGainRate"}) panel_->find(id).setVisible(has(Feature::GameExperienceBonus));
  row("regenerationTime").setCaption(tr(hasNewLook() ? "Food" : "Regeneration"));

  for (int id = static_cast<int>(Skill::CriticalChance); id <= static_cast<int>(Skill::Transcendence); ++id) {
    const auto skill = static_cast<Skill>(id);
    // Skills up to ManaLeechAmount hang on one feature, the later ones on another, and
    // Transcendence also needs client version 1332.
    const bool isKnown =
        skill <= Skill::ManaLeechAmount
            ? has(Feature::GameAdditionalSkills)
            : has(Feature::GameForgeSkillStats) && (skill != Skill::Transcendence || session().clientVersion() >= 1332);
    // Before version 1410 the additional skills stay visible at zero. From then on, and for the
    // later skills in any version, a row needs a level above zero.
    const bool showsZero = skill <= Skill::ManaLeechAmount && session().clientVersion() < 1410;
    row(rowIdOf(skill)).setVisible(isKnown && (showsZero || player_->skill(skill).level > 0));
  }
}

// The caller has just a row and a number, so the skill is looked up from the row's id.
void CharacterRows::setSkillValue(SkillRow& row, int value) { writeSkill(row, additionalSkillOf(row), value); }

void CharacterRows::showExperience() {
  // Experience is unsigned; capping it at INT64_MAX keeps a huge value from turning negative in
  // the signed subtraction.
  const std::int64_t needed = expToAdvance(values().level, std::min<std::uint64_t>(values().experience, INT64_MAX));
  const bool isInBattle = player_->hasState(PlayerState::Swords) || player_->hasState(PlayerState::PzBlock);
  SkillRow& experience = row("experience");
  experience.setValue(groupThousands(values().experience), kPlain);
  experience.explain(experienceTooltip(needed, Experience::of(*player_).speed.perSecond(), isInBattle));
}

void CharacterRows::showLevel() {
  const int percent = static_cast<int>(values().levelPercent);
  row("level").setValue(groupThousands(values().level), kPlain);
  row("level").setPercent(percent, percentToGo(percent));
}

void CharacterRows::showRate() {
  const Experience& experience = Experience::of(*player_);
  const ExperienceRates& rates = experience.rates;
  SkillRow& rate = row("xpGainRate");
  // The text drops the fraction but the colour is chosen from the exact rate: 100.5 reads 100% in
  // the colour for rates above 100.
  rate.setValue(fmt::format("{}%", static_cast<std::int64_t>(rates.total())), rateColor(rates.total()));
  rate.explain(rates.explanation(experience.boostSeconds(), values().staminaMinutes));
}

void CharacterRows::showGauge(const char* id, const Gauge& gauge) {
  // The percentage is rounded down before the comparison: 299 of 1000 counts as 29 and alerts, 300
  // of 1000 does not. A maximum of zero never alerts.
  row(id).setValue(groupThousands(gauge.value), isBelow(gauge.value, gauge.maximum, kLowGauge) ? kAlert : kNeutral);
}

void CharacterRows::showSoul() { row("soul").setValue(std::to_string(values().soul), kPlain); }

void CharacterRows::showCapacity() {
  const std::string free = groupThousands(values().freeCapacity);
  const std::uint32_t total = values().totalCapacity;
  row("capacity").setValue(free, capacityColor(values()));
  row("capacity").explain(total > 0 ? tr("You have %s of %s capacity left", free, groupThousands(total)) : "");
}

void CharacterRows::showSpeed() {
  row("speed").setValue(groupThousands(player_->speed()), kPlain);
  row("speed").compare(player_->speed(), values().baseSpeed);
}

void CharacterRows::showRegeneration() {
  const int seconds = values().regenerationSeconds;
  // The new look shows a clock and never alerts; the old one alerts below 300 seconds.
  row("regenerationTime")
      .setValue(durationText(seconds, hasNewLook() ? DurationForm::ClockToSeconds : DurationForm::Minutes),
                !hasNewLook() && seconds < kLowFood ? kAlert : kNeutral);
}

void CharacterRows::showStamina() {
  const int minutes = values().staminaMinutes;
  const SkillRemark remark = staminaRemark(minutes, session().clientVersion(), values().premium);
  row("stamina").setValue(hoursText(minutes), kPlain);
  row("stamina").setPercent(100.0 * minutes / kFullStamina, remark.tooltip, remark.color);
}

void CharacterRows::showOfflineTraining() {
  const int minutes = values().offlineTrainingMinutes;
  // Whole-number division drops the fraction, so the bar and its tooltip show the same figure.
  const int percent = 100 * minutes / kFullTraining;
  row("offlineTraining").setValue(hoursText(minutes), kPlain);
  row("offlineTraining").setPercent(percent, tr("You have %s percent", percent));
}

void CharacterRows::showMagicLevel() {
  SkillRow& magic = row("magiclevel");
  magic.setValue(std::to_string(values().magicLevel), kPlain);
  magic.setPercent(values().magicLevelPercent, percentToGo(values().magicLevelPercent));
  magic.compare(values().magicLevel, values().baseMagicLevel);
}

void CharacterRows::showSkill(Skill skill) {
  const auto& [level, base, percent] = player_->skill(skill);
  SkillRow& line = row(rowIdOf(skill));
  writeSkill(line, skill, level);
  // Not every skill row has a bar, so the percentage is written only where there is one.
  if (line.bar()) line.setPercent(percent, percentToGo(percent));
  line.compare(level, base);
}

}  // namespace qn::game_skills
