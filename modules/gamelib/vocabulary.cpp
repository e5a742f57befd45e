#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/protocol/enum_names.h"
#include "engine/protocol/features.h"
#include "engine/protocol/numbers.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"
#include "engine/things/thing_record.h"
#include "engine/view/creature_icons.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/conditions.h"
#include "modules/gamelib/market_terms.h"
#include "modules/gamelib/players.h"
#include "modules/gamelib/published.h"
#include "modules/gamelib/text_colors.h"

namespace qn::gamelib {
namespace {

/// The members as global names that begin alike.
template <class E>
void names(ScriptHost& host, const std::string& start) {
  for (const auto& [name, value] : enumNames<E>())
    if (name != "None" || !start.empty()) host.setGlobal((start + std::string(name)).c_str(), value);
}

/// The members in a global table, and other names for some of them.
template <class E>
void family(ScriptHost& host, const char* table, const Record& more = {}) {
  Record members = more;
  for (const auto& [name, value] : enumNames<E>()) members.set(name, value);
  host.setGlobal(table, members);
}

/// Adds the members, BankBalance as BANK_BALANCE.
template <class E>
Record inCapitals(Record members) {
  for (const auto& [name, value] : enumNames<E>()) {
    std::string words;
    for (const char letter : name) {
      if (letter >= 'A' && letter <= 'Z' && !words.empty()) words += '_';
      words += letter;
    }
    members.set(toUpper(words), value);
  }
  return members;
}

/// Whatever is no number of one byte is taken for 0, which has no picture.
template <class Mark>
Mark markOf(const Value& given) {
  return static_cast<Mark>(given.number() > 0 && given.number() <= UINT8_MAX ? given.whole() : 0);
}

/// Path of a mark's picture, or nothing.
template <class Mark>
std::optional<std::string> picture(const Value& mark) {
  const std::string_view path = pictureOf(markOf<Mark>(mark));
  return path.empty() ? std::nullopt : std::optional(std::string(path));
}

/// getShieldImagePathAndBlink(shield) -> path, whether it blinks; or nothing
int shieldPicture(lua_State* L) {
  const auto shield = markOf<Shield>(lua::read(L, 1));
  const std::string_view path = pictureOf(shield);
  if (path.empty()) return 0;
  lua_pushlstring(L, path.data(), path.size());
  lua_pushboolean(L, isBlinking(shield));
  return 2;
}

void publishPictures(ScriptHost& host) {
  host.publish("getSkullImagePath", picture<Skull>);
  host.publish("getEmblemImagePath", picture<Emblem>);
  host.publish("getTypeImagePath", picture<CreatureType>);
  host.publish("getIconImagePath", picture<NpcIcon>);
  host.publish("getIconsImagePath", [](int category) { return std::string(iconStrip(category)); });
  host.publish("getNextSkullId", [](const Value& skull) { return nextSkull(markOf<Skull>(skull)); });
  lua_register(host.state(), "getShieldImagePathAndBlink", shieldPicture);
}

void publishColors(ScriptHost& host) {
  using namespace text_colors;
  const std::pair<const char*, Color> colors[] = {
      {"white", kWhite}, {"yellow", kYellow},       {"orange", kOrange}, {"red", kRed},  {"green", kGreen},
      {"blue", kBlue},   {"lightblue", kLightBlue}, {"purple", kPurple}, {"grey", kGrey}};
  Record named;
  for (const auto& [name, color] : colors) named.set(name, color.text());
  host.setGlobal("TextColors", named);
}

void publishElements(ScriptHost& host) {
  Record numbers;
  std::map<int, Record> looks;
  for (const auto& [element, name, picture] : elementLooks()) {
    numbers.set("CLIENT_COMBAT_" + toUpper(name), toValue(element));
    looks[static_cast<int>(element)] = {{"path", picture}, {"id", name}};
  }
  host.setGlobal("combatStates", numbers);
  host.setGlobal("clientCombat", toValue(looks));
}

void publishConditions(ScriptHost& host) {
  List all;
  for (const Condition& condition : conditions()) {
    Record entry{{"id", condition.id}, {"tooltip", tr(condition.tooltip)}};
    if (condition.state) entry.set("state", condition.state);
    if (condition.skull != Skull::None) entry.set("skull", toValue(condition.skull));
    if (condition.cell) entry.set("clip", condition.cell);
    if (condition.picture) entry.set("path", std::string("images/") + condition.picture);
    if (condition.name) entry.set("name", condition.name);
    if (condition.barTooltip) entry.set("tooltipBar", tr(condition.barTooltip));
    if (condition.isHidden) entry.set("hidden", true);
    entry.set("visibleHud", condition.isInHud);
    entry.set("visibleBar", condition.isInBar);
    all.emplace_back(std::move(entry));
  }
  host.setGlobal("ConditionIcons", all);
}

/// What the market calls each member, by its number.
template <class E>
Value marketNames() {
  std::map<std::int64_t, std::string> names;
  for (const EnumName& member : enumNames<E>()) names[member.value] = marketName(static_cast<E>(member.value));
  return toValue(names);
}

void publishMarket(ScriptHost& host) {
  host.setGlobal("MarketMaxAmount", kMarketMaxAmount);
  host.setGlobal("MarketMaxAmountStackable", kMarketMaxAmountStackable);
  host.setGlobal("MarketMaxPrice", kMarketMaxPrice);
  host.setGlobal("MarketMaxOffers", kMarketMaxOffers);

  family<MarketAction>(host, "MarketAction");
  family<MarketOfferState>(host, "MarketOfferState");
  family<MarketCategory>(
      host, "MarketCategory",
      {{"First", toValue(kFirstMarketCategory)}, {"Last", toValue(kLastMarketCategory)}, {"WeaponsAll", 32}});
  family<MarketFilter>(host, "MarketFilters",
                       {{"First", toValue(MarketFilter::Vocation)}, {"Last", toValue(MarketFilter::Depot)}});
  using enum MarketRequest;  // too wide for enumNames
  host.setGlobal("MarketRequest", Record{{"MyHistory", toValue(MyHistory)},
                                         {"MyOffers", toValue(MyOffers)},
                                         {"BrowseItem", toValue(BrowseItem)},
                                         {"OldMyOffers", toValue(OldMyOffers)},
                                         {"OldMyHistory", toValue(OldMyHistory)}});

  host.setGlobal("MarketOfferStateString", marketNames<MarketOfferState>());
  host.setGlobal("MarketCategoryStrings", marketNames<MarketCategory>());
  host.setGlobal("MarketSlotFilters", marketNames<MarketSlotFilter>());
  List lines;
  for (int line = 1; !marketDescriptionName(line).empty(); ++line) lines.emplace_back(marketDescriptionName(line));
  host.setGlobal("MarketItemDescriptionStrings", lines);

  std::map<std::int64_t, Record> weapons;
  for (const EnumName& category : enumNames<MarketCategory>()) {
    List slots;
    for (MarketSlotFilter filter : marketSlotFilters(static_cast<MarketCategory>(category.value)))
      slots.push_back(toValue(filter));
    if (!slots.empty()) weapons[category.value] = {{"slots", slots}};
  }
  host.setGlobal("MarketCategoryWeapons", toValue(weapons));
}

}  // namespace

void publishVocabulary(ScriptHost& host) {
  publishPictures(host);
  publishColors(host);
  publishElements(host);
  publishConditions(host);
  publishMarket(host);
  names<Skull>(host, "Skull");
  names<Shield>(host, "Shield");
  names<Emblem>(host, "Emblem");
  names<NpcIcon>(host, "NpcIcon");
  names<CreatureType>(host, "CreatureType");
  names<FightMode>(host, "Fight");
  names<ChaseMode>(host, "");
  names<PvpMode>(host, "PVP");
  names<InventorySlot>(host, "InventorySlot");
  names<Feature>(host, "");
  names<ThingCategory>(host, "ThingCategory");
  names<ThingAttribute>(host, "ThingAttr");

  family<Direction>(host, "Directions");
  family<Skill>(host, "Skill");
  family<Vocation>(host, "VocationsClient");
  family<ServerVocation>(host, "VocationsServer");
  family<MessageMode>(host, "MessageModes");
  family<ResourceType>(host, "ResourceTypes",
                       inCapitals<ResourceType>({{"DAILYREWARD_STREAK", toValue(ResourceType::DailyRewardStreak)}}));
  family<ChannelChange>(host, "ChannelEvent");
  family<Blessing>(host, "Blessings", {{"None", 0}});
  host.setGlobal("StoreConst",
                 inCapitals<UsefulOffer>({{"TASKHUNTING_THIRDSLOT", toValue(UsefulOffer::TaskHuntingThirdSlot)}}));
  family<OsType>(host, "OsTypes");
  family<AccountStatus>(host, "AccountStatus");
  family<SubscriptionStatus>(host, "SubscriptionStatus");
  family<ExtendedId>(host, "ExtendedIds");
  // The same bits under the names that other scripts use, and the key of a symbol that belongs to no bit.
  const auto bit = [](PlayerState state) { return static_cast<std::int64_t>(state); };
  family<PlayerState>(host, "PlayerStates",
                      {{"None", 0},
                       {"RedSwords", bit(PlayerState::PzBlock)},
                       {"Pigeon", bit(PlayerState::Pz)},
                       {"Hungry", bit(PlayerState::Hungry)},
                       {"LesserHex", bit(PlayerState::LesserHex)},
                       {"Rewards", kRewardsIcon}});

  const std::pair<const char*, std::int64_t> others[] = {{"FloorHigher", kHighestFloor},
                                                         {"FloorLower", kLowestFloor},
                                                         {"VipIconFirst", 0},
                                                         {"VipIconLast", 10},
                                                         {"InventorySlotFirst", 1},
                                                         {"InventorySlotLast", 10},
                                                         {"WEAPON_THROW", 8},
                                                         {"ThingInvalidCategory", 4},
                                                         {"ThingLastCategory", 4},
                                                         {"ThingExternalTexture", 5},
                                                         {"ThingLastAttr", 255},
                                                         {"SpriteMaskRed", 1},
                                                         {"SpriteMaskGreen", 2},
                                                         {"SpriteMaskBlue", 3},
                                                         {"SpriteMaskYellow", 4},
                                                         {"PIC_SIGNATURE", kPictureSignature}};
  for (const auto& [name, value] : others) host.setGlobal(name, value);

  for (const auto& [name, value] : enumNames<Direction>())
    if (value < 8) host.setGlobal(std::string(name).c_str(), value);
}

}  // namespace qn::gamelib
