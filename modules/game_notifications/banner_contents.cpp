/*
 * Turns numbered client events into the title, text, icon path and extra picture of a banner.
 * Values that scripts pass by position get their names in clientEventOf, from a table with one row
 * per category, and become an event. From such an event bannerOf chooses the words by category,
 * with two more tables for hints and skills, and gives an empty optional where there is nothing to
 * show. The code keeps no state between calls; its tables are constant and depend on the numbering
 * of the categories.
 */
#include "modules/game_notifications/banner_contents.h"

#include <fmt/format.h>

#include <array>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"

namespace qn::game_notifications {
namespace {

// The values are also the row numbers of kDetails, and kSimple is where the CLIENT_EVENT_TYPE_
// numbers start. Changing the order here without changing both lists gives events the wrong fields
// or scripts the wrong numbers.
enum Category {
  kSimple = 1,
  kAchievement,
  kTitle,
  kLevel,
  kSkill,
  kBestiary,
  kBosstiary,
  kQuest,
  kCosmetic,
  kProficiency
};

// Found by type, not by position, so the order of the rows is free. The texts stay untranslated
// until bannerOf passes them through tr.
constexpr struct {
  int type;
  const char *title, *description, *icon;
} kHints[] = {
    {10, N_("Capacity Limit"), N_("Remove items before adding new ones."), "quests"},
    {11, N_("Out of Ammunition"), N_("You have no arrow or bolt equipped."), "hint"},
    {12, N_("Target Too Close"), N_("You are using a ranged auto-attack at melee distance."), "hint"},
    {13, N_("Out of Soul Points"), N_("You don't have enough soul points to cast this spell."), "hint"},
    {14, N_("Off to New Shores"), N_("Leave the village and set sail to start your real adventure."), "offtonewshores"},
};

/// By their numbers; the first stands for all unknown ones.
constexpr struct {
  const char *title, *icon;
} kSkills[] = {
    {N_("Skill"), "skill-fist"},
    {N_("Magic Level"), "skill-magic"},
    {N_("Sword Fighting"), "skill-sword"},
    {N_("Club Fighting"), "skill-club"},
    {N_("Axe Fighting"), "skill-axe"},
    {N_("Fist Fighting"), "skill-fist"},
    {N_("Distance Fighting"), "skill-distance"},
    {N_("Shielding"), "skill-shielding"},
    {N_("Fishing"), "skill-fishing"},
};

/// What each category tells, in the order of the arguments.
constexpr std::array<const char*, 3> kDetails[] = {
    {},
    {"type"},
    {"name"},
    {"name"},
    {"level"},
    {"skill", "level"},
    {"raceId", "progressLevel"},
    {"raceId", "progressLevel"},
    {"name", "completed"},
    {"lookType", "skinName", "skinType"},
    {"itemId", "message"},
};

// The icon is only the end of a file name: "quests" becomes ".../icon-infobanner-quests". The hold
// time is not set here, so it stays at kUsualHold.
BannerContents banner(std::string title, std::string description, const char* icon, const BannerExtra& extra = {}) {
  return {std::move(title), std::move(description),
          std::string("/game_notifications/assets/images/nodo/icon-infobanner-") + icon, extra};
}

}  // namespace

Record clientEventNumbers() {
  Record numbers;
  // Numbers follow from the position in the list, so a name put in the middle shifts all after it.
  // Counting from 0, CAPACITYLIMIT gets 10, the type of the first row in kHints.
  const auto add = [&](const char* prefix, int number, std::initializer_list<const char*> names) {
    for (const char* name : names) numbers.append(std::string(prefix) + name, number++);
  };
  add("CLIENT_EVENT_TYPE_", kSimple,
      {"SIMPLE", "ACHIEVEMENT", "TITLE", "LEVEL", "SKILL", "BESTIARY", "BOSSTIARY", "QUEST", "COSMETIC", "PROFICIENCY",
       "BOUNTY_TASK", "WEEKLY_TASK", "SPELL_UNLOCKED", "LAST"});
  add("CLIENT_EVENT_", 0,
      {"NONE", "BOSSDEFEATED", "DEATHPVE", "DEATHPVP", "PLAYERKILLASSIST", "PLAYERKILL", "PLAYERATTACKING",
       "TREASUREFOUND", "GIFTOFLIFE", "ATTACKSTOPPED", "CAPACITYLIMIT", "OUTOFAMMO", "TARGETTOOCLOSE",
       "OUTOFSOULPOINTS", "TUTORIALCOMPLETE", "LAST"});
  return numbers;
}

event::ClientEvent clientEventOf(int category, const List& details) {
  Record event{{"category", category}};
  // Row 0 of kDetails is there only so that categories can be used as indexes. Numbers from 11 on
  // have no row and give a default event.
  if (category < 0 || category >= std::ssize(kDetails)) return {};
  // The position of a value decides its field: category 8 with "Rats" and a flag sets name and
  // completed. Values that are none leave their field unset, which bannerOf covers with value_or.
  // A row has three places, so the list must not be longer than that.
  for (std::size_t i = 0; i < details.size(); ++i)
    if (const char* name = kDetails[category][i]; name && !details[i].isNone())
      event.set(name, name == std::string_view("completed") ? Value(Config::asFlag(details[i])) : details[i]);
  return fromValue<event::ClientEvent>(event);
}

std::optional<BannerContents> bannerOf(const event::ClientEvent& event) {
  const std::string name = event.name.value_or("");
  const int level = event.level.value_or(0);
  switch (event.category) {
    case kSimple:
      for (const auto& hint : kHints)
        if (hint.type == event.type.value_or(0)) return banner(tr(hint.title), tr(hint.description), hint.icon);
      return std::nullopt;
    case kAchievement:
      return banner(tr("New Achievement"), tr("You have earned '%s'", name), "achievements");
    case kTitle:
      return banner(tr("Title Gained"), tr("You have earned '%s'", name), "title");
    case kLevel:
      return banner(tr("Level %d!", level), tr("You gained hit points, mana, and capacity."), "levelup");
    case kSkill: {
      // As an unsigned number a negative skill becomes huge, so the one comparison below catches
      // both ends. Skill 8 is the last row, Fishing; 9 falls back to row 0.
      const std::size_t number = event.skill.value_or(0);
      const auto& skill = kSkills[number < std::size(kSkills) ? number : 0];
      return banner(tr(skill.title), tr("your skill has advanced to level %s", level), skill.icon);
    }
    case kBestiary:
    case kBosstiary:
      // The race is set even when the event has none, as 0, so the banner queue then looks up race
      // 0.
      return banner(tr(event.category == kBestiary ? "Bestiary Progress" : "Bosstiary Progress"),
                    tr("You have reached stage %d.", event.progressLevel.value_or(0)), "unlock",
                    {.raceId = event.raceId.value_or(0)});
    case kQuest:
      return event.completed.value_or(false)
                 ? banner(tr("Quest completed"), tr("you have finished '%s'", name), "quests")
                 : banner(tr("Quest started"), tr("you have begun '%s'", name), "quests");
    case kCosmetic: {
      const int skin = event.skinType.value_or(0);
      // Only 1 and 2 are addons. With skin type 2 the name "Pony" would read 'Pony (Addon 2)',
      // with 0 or 3 just 'Pony'.
      const std::string addon = skin == 1 || skin == 2 ? tr(" (Addon %d)", skin) : "";
      return banner(tr("Outfit Unlocked"), tr("You have unlocked '%s%s'", event.skinName.value_or(""), addon), "unlock",
                    {.lookType = event.lookType.value_or(0), .skinType = skin});
    }
    case kProficiency:
      return banner(tr("Weapon Proficiency"), tr("you have improved '%s'", event.message.value_or("")), "unlock",
                    {.itemId = event.itemId.value_or(0)});
    default:
      return std::nullopt;
  }
}

}  // namespace qn::game_notifications
