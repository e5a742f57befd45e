#include "modules/gamelib/vocabulary.h"

#include "engine/base/text.h"
#include "engine/protocol/enum_names.h"
#include "engine/protocol/features.h"
#include "engine/protocol/numbers.h"
#include "engine/script/lua_values.h"
#include "engine/script/script_host.h"
#include "engine/things/thing_record.h"
#include "engine/view/creature_icons.h"
#include "modules/gamelib/conditions.h"
#include "modules/gamelib/players.h"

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

/// Path of a mark's picture, or nothing.
template <class Mark>
std::optional<std::string> picture(Mark mark) {
  const std::string_view path = pictureOf(mark);
  return path.empty() ? std::nullopt : std::optional(std::string(path));
}

/// getShieldImagePathAndBlink(shield) -> path, whether it blinks; or nothing
int shieldPicture(lua_State* L) {
  const auto shield = static_cast<Shield>(lua_tointeger(L, 1));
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
  host.publish("getNextSkullId", nextSkull);
  lua_register(host.state(), "getShieldImagePathAndBlink", shieldPicture);
}

}  // namespace

void publishVocabulary(ScriptHost& host) {
  publishPictures(host);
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
  family<ResourceType>(host, "ResourceTypes");
  family<OsType>(host, "OsTypes");
  family<AccountStatus>(host, "AccountStatus");
  family<SubscriptionStatus>(host, "SubscriptionStatus");
  family<ExtendedId>(host, "ExtendedIds");
  // The same bits under the names that other scripts use, and the key of a symbol that belongs to no bit.
  const auto bit = [](PlayerState state) { return static_cast<std::int64_t>(state); };
  family<PlayerState>(host, "PlayerStates",
                      {{"RedSwords", bit(PlayerState::PzBlock)},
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
                                                         {"PIC_SIGNATURE", kPictureSignature}};
  for (const auto& [name, value] : others) host.setGlobal(name, value);

  for (const auto& [name, value] : enumNames<Direction>())
    if (value < 8) host.setGlobal(std::string(name).c_str(), value);
}

}  // namespace qn::gamelib
