/*
 * Makes the texts, icon paths and percentages for showing a prey. A bonus type goes through one
 * bounds-checked lookup into a table, from which the name, effect and icon functions read, and the
 * longer descriptions are put together from these functions. A second table, searched by widget
 * id, explains what the mouse is over. Texts marked for translation in the tables stay in their
 * source form there; the bonus functions translate them when called, while hoverDescription hands
 * its text out untranslated.
 */
#include "modules/game_prey/prey_texts.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_prey {
namespace {

struct Bonus {
  const char *name, *shortName, *effect, *icon;
};
// Indexed by BonusType, so the rows must keep the order of that enum: index 2 is the XP bonus in
// both. In the effects %d takes the value and %% prints one percent sign.
constexpr Bonus kBonuses[] = {
    {N_("Damage Boost"), "Damage bonus", N_("You deal +%d%% extra damage against your prey creature."), "damage"},
    {N_("Damage Reduction"), "Damage reduction bonus", N_("You take %d%% less damage from your prey creature."),
     "defense"},
    {N_("XP Bonus"), "XP bonus", N_("Killing your prey creature rewards +%d%% extra XP."), "xp"},
    {N_("Improved Loot"), "Loot bonus", N_("Your creature has a +%d%% chance to drop additional loot."), "loot"},
};

// PREY_BONUS_NONE is 4, the size of the table, so it gives null just as a negative or larger type
// does.
const Bonus* bonusOf(int type) { return type >= 0 && type < std::ssize(kBonuses) ? &kBonuses[type] : nullptr; }

constexpr std::pair<std::string_view, const char*> descriptionTable[] = {
    {"shopPermButton",
     N_("Go to the Store to purchase the Permanent Prey Slot. Once you have completed the purchase, you can activate a "
        "prey here, no matter if your character is on a free or a Premium account.")},
    {"shopTempButton", N_("You can activate this prey whenever your account has Premium Status.")},
    {"preyWindow", ""},
    {"noBonusIcon", N_("This prey is not available for your character yet.\nCheck the large blue button(s) to learn "
                       "how to unlock this "
                       "prey slot")},
    {"selectPrey", N_("Click here to get a bonus with a higher value. The bonus for your prey will be selected "
                      "randomly from one of the "
                      "following: damage boost, damage reduction, bonus XP, improved loot. Your prey will be active "
                      "for 2 hours hunting "
                      "time again. Your prey creature will stay the same.")},
    {"rerollButton", N_("If you like to select another prey crature, click here to get a new list with 9 creatures to "
                        "choose from.\nThe "
                        "newly selected prey will be active for 2 hours hunting time again.")},
    {"preyCandidate", N_("Select a new prey creature for the next 2 hours hunting time.")},
    {"choosePreyButton",
     N_("Click on this button to confirm selected monsters as your prey creature for the next 2 hours hunting time.")},
    {"automaticBonusReroll", N_("Do you want to enable the Automatic Bonus Reroll?\nEach time the Automatic Bonus "
                                "Reroll is triggered, 1 of your "
                                "Prey Wildcards will be consumed.")},
    {"preyLock",
     N_("Do you want to enable the Lock Prey?\nEach time the Lock Prey is triggered, 5 of your Prey Wildcards will be "
        "consumed.")},
};

}  // namespace

std::string getBonusDescription(int type) { return bonusOf(type) ? tr(bonusOf(type)->name) : ""; }

// A damage boost of 25 reads "You deal +25% extra damage against your prey creature."
std::string getTooltipBonusDescription(int type, int value) {
  return bonusOf(type) ? tr(bonusOf(type)->effect, value) : "";
}

std::string bonusDescription(int type, int, int grade) {
  return bonusOf(type) ? fmt::format("{} ({}/10)", bonusOf(type)->shortName, grade) : "Unknown bonus";
}

std::string getBigIconPath(int type) {
  return bonusOf(type) ? fmt::format("/images/game/prey/prey_big{}", bonusOf(type)->icon) : "";
}

std::string getSmallIconPath(int type) {
  return bonusOf(type) ? fmt::format("/images/game/prey/prey_{}", bonusOf(type)->icon) : "";
}

// Hours and minutes, with the seconds cut off: 3725 seconds give "01:02". Zero is caught before,
// but 30 seconds still give "00:00" and not the word for zero.
std::string timeleftTranslation(std::int64_t seconds, bool forPreyTimeLeft) {
  if (seconds == 0) return forPreyTimeLeft ? tr("infinite bonus") : tr("Free");
  return fmt::format("{:02}:{:02}", seconds / 3600, seconds / 60 % 60);
}

// 5400 seconds give 75. The 2.0 keeps the division from being one of integers, and more than two
// hours would give more than 100.
double percentLeft(int seconds) { return seconds / (2.0 * 60 * 60) * 100; }

std::string preyDescription(const event::PreyActive& prey) {
  return tr("Creature: %s\nDuration: %s\nValue: %s/10\nType: %s\n%s", capitalizeWords(prey.creatureName),
            timeleftTranslation(prey.secondsLeft, true), prey.bonus.grade, getBonusDescription(prey.bonus.type),
            getTooltipBonusDescription(prey.bonus.type, prey.bonus.value));
}

std::string pickSpecificDescription(const PreySlot& slot) {
  // The order matters: the prey must be known to be there before its bonus type is read.
  const bool hasBonus = slot.state == PreySlot::State::Active && slot.active && bonusOf(slot.active->bonus.type);
  // A damage boost of 25 puts "+25% Damage Boost " before "will"; its trailing space parts the two
  // words. Without a bonus the sentence closes up to "Your current bonus will not be affected."
  return tr(
      "If you like to select another prey creature, click here to choose from all available creatures.\nThe newly "
      "selected prey will be active for 2 hours hunting time again.\nYour current bonus %swill not be affected.",
      hasBonus ? fmt::format("+{}% {} ", slot.active->bonus.value, getBonusDescription(slot.active->bonus.type)) : "");
}

// Null means that the id is not in the table, which differs from the empty text that "preyWindow"
// has.
const char* hoverDescription(std::string_view id) {
  for (const auto& [each, text] : descriptionTable)
    if (each == id) return text;
  return nullptr;
}

}  // namespace qn::game_prey
