/*
 * Gathers the board's numbers, texts and picture paths in one table under the names that scripts
 * use, and chooses the backdrops of tasks and offers. The first call of constantNamed() builds the
 * table, which stays unchanged afterwards. Part of it comes straight from the C++ constants, but
 * the numbered families are written out by hand, so their order must agree with the enums.
 */
#include "modules/game_taskboard/constants.h"

#include <unordered_map>

#include "modules/game_taskboard/preferred_slots.h"

namespace qn::game_taskboard {
namespace {

using Constants = std::unordered_map<Name, Value>;

// Numbers the names upwards from first: "TAB_" with 1 gives TAB_BOUNTY 1, TAB_WEEKLY 2 and
// TAB_SHOP 3. A name put in the middle would shift all that follow it.
void addFamily(Constants& all, const std::string& prefix, int first, std::initializer_list<const char*> names) {
  for (const char* name : names) all[Name(prefix + name)] = first++;
}

void addTables(Constants& all) {
  std::map<int, std::string> rarities, offers;
  for (int rarity = 0; rarity <= 2; ++rarity) rarities[rarity] = rarityBackdrop(rarity);
  // WeeklyExpansion is the bound and gets no entry, so the keys run from 0 to 4.
  for (int type = 0; type < static_cast<int>(OfferType::WeeklyExpansion); ++type)
    offers[type] = offerBackdrop(static_cast<OfferType>(type));
  all["RARITY_BACKDROPS"] = toValue(rarities);
  all["SHOP_BACKDROP_IMAGES"] = toValue(offers);
  // Both lists keep the order of kTalismans, so a talisman's statType is its index in each.
  for (const TalismanKind& talisman : kTalismans) {
    all["TALISMAN_TITLES"].changeList().push_back(talisman.title);
    all["TALISMAN_ICONS"].changeList().push_back(picturePath(talisman.icon));
  }
  // The points form a list of their own, tied to the difficulty by position alone: index 2 holds
  // 100, which belongs to Expert with the id 3.
  for (const auto& [id, name, minLevel, points] : kDifficulties) {
    all["WEEKLY_DIFFICULTIES"].changeList().push_back(Record{{"id", id}, {"name", name}, {"minLevel", minLevel}});
    all["WEEKLY_KILL_TASK_POINTS"].changeList().push_back(points);
  }
}

Constants allConstants() {
  Constants all = {
      {"PREFERRED_UNLOCK_COST", toValue(kUnlockCosts)},
      {"PREFERRED_SLOT_ASSIGN_COST", kAssignCost},
      {"REROLL_TOKEN_CAP", kRerollTokenCap},
      {"SHOP_BONUS_DEFAULTS",
       Record{{"title", kBonusTitle}, {"description", kBonusDescription}, {"image", picturePath(kBonusPicture)}}},
      {"MAX_WEEKLY_TRACKER_SLOTS", kWeeklyTrackerSlots},
      {"WEEKLY_THRESHOLDS", toValue(kWeeklyThresholds)},
      {"WEEKLY_SECTIONS", kWeeklySections},
      {"WEEKLY_DELIVERY_TASK_POINTS", kDeliveryTaskPoints},
      {"WEEKLY_DEFAULT_TASK_SLOTS", kDefaultTaskSlots},
      {"WEEKLY_SOULSEAL_POINTS_PER_TASK", kSoulsealsPerTask}};
  addFamily(all, "TAB_", 1, {"BOUNTY", "WEEKLY", "SHOP"});
  // The same order as in BountyAction, where Request is also 4.
  addFamily(all, "BOUNTY_ACTION_", 0,
            {"REROLL", "SELECT", "CLAIM_REWARD", "CHANGE_DIFFICULTY", "REQUEST", "CLAIM_DAILY"});
  addFamily(all, "BOUNTY_PREF_ACTION_", 0,
            {"REQUEST", "BUY_SLOT", "SET_PREFERRED", "SET_UNWANTED", "REMOVE_PREFERRED", "REMOVE_UNWANTED"});
  addFamily(all, "WEEKLY_ACTION_", 0, {"SELECT_DIFFICULTY", "DELIVER_ITEM", "REFRESH_DATA"});
  addFamily(all, "SHOP_OFFER_TYPE_", 0,
            {"ITEM", "MOUNT", "OUTFIT", "ITEM_DOUBLE", "BONUS_PROMOTION", "WEEKLY_EXPANSION"});
  addFamily(all, "SHOP_ERR_", 1, {"NOT_FOUND", "ALREADY_BOUGHT", "NO_POINTS", "NEED_BASE", "STORE_INBOX"});
  addTables(all);
  return all;
}

}  // namespace

std::string picturePath(std::string_view name) { return "/game_taskboard/assets/images/" + std::string(name); }

std::string rarityBackdrop(std::int64_t rarity) {
  // A value other than 1 or 2, even a negative one, gets the normal backdrop.
  return picturePath(rarity == 2   ? "backdrop_tasksystem_gold_task"
                     : rarity == 1 ? "backdrop_tasksystem_silver_task"
                                   : "backdrop_tasksystem_normal_task");
}

std::string offerBackdrop(OfferType type) {
  // Item, ItemDouble and WeeklyExpansion share the last picture.
  return picturePath(type == OfferType::Mount            ? "backdrop_huntingtaskpoint_shop_Mount"
                     : type == OfferType::Outfit         ? "backdrop_huntingtaskpoint_shop_outfit"
                     : type == OfferType::BonusPromotion ? "backdrop_huntingtaskpoint_shop_boost"
                                                         : "backdrop_huntingtaskpoint_shop_decoration");
}

Value constantNamed(Name name) {
  static const Constants all = allConstants();
  // find() leaves the table as it is, whereas operator[] would add an entry for an unknown name.
  const auto found = all.find(name);
  return found == all.end() ? Value() : found->second;
}

}  // namespace qn::game_taskboard
