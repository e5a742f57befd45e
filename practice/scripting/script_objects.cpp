/*
 * Defines the objects that scripts hold for events, creatures and players, and the operations they
 * can call on them. Each operation is a small function that finds its player or creature through
 * the object and passes the work to the game, the roster or one of the topics. A player's object
 * has the operations of a creature as well, and falls back on what scripts have added to their own
 * `Player` table. Events get their handler's name from their kind when made, and count only after
 * `register` has handed them to the scripts' owner.
 */
#include "practice/scripting/script_objects.h"

#include "engine/base/class.h"
#include "engine/protocol/raw_message.h"
#include "practice/shop_looks.h"
#include "practice/topics/blessings.h"
#include "practice/topics/deliveries.h"
#include "practice/topics/parties.h"
#include "practice/topics/progress.h"
#include "practice/topics/wardrobe.h"

namespace qn::practice {
namespace {

// The kinds that a script can name, and the field in which it then puts its function. A kind added
// here also has to be raised somewhere, or its handler is not called.
constexpr std::pair<std::string_view, const char*> kHandlers[] = {
    {"startup", "onStartup"},
    {"login", "onLogin"},
    {"logout", "onLogout"},
    {"kill", "onKill"},
    {"extendedopcode", "onExtendedOpcode"},
};

// An event of the kind "login" gets "onLogin". An unknown kind throws while the event is being
// constructed, so a misspelt one shows up where the script makes it.
const char* handlerNameOf(const std::string& kind) {
  for (const auto& [each, handler] : kHandlers)
    if (each == kind) return handler;
  throw std::runtime_error("there is no event of the type " + kind);
}

using Self = ScriptPlayer;

template <class T>
T& topic(Self& self) {
  return self.scripts().topic<T>();
}

// Nil without a party. The leader is given apart and left out of the members: ids 5, 7 and 9 led
// by 5 give the leader 5 and the members 7 and 9.
Value partyOf(Self& self) {
  const Party* party = topic<Parties>(self).partyOf(self.player());
  if (!party) return {};
  List members;
  for (std::uint32_t id : party->members)
    if (id != party->leader()) members.push_back(self.scripts().objectFor(self.game().creature(id)));
  return Record{{"leader", self.scripts().objectFor(self.game().creature(party->leader()))}, {"members", members}};
}

void setStored(Self& self, std::uint32_t key, std::int64_t value) {
  self.player().state<StoredValues>().values[key] = value;
  // The end of the boost is a plain stored value to the scripts, but the progress topic has to
  // hear when it changes. Writing the value elsewhere without this call would leave that topic
  // uninformed.
  if (key == StoredValues::kBoostEnd) topic<Progress>(self).boostChanged(self.player());
}

bool send(Self& self, const Ref<RawMessage>& raw) {
  const Ref<Client>& client = self.player().client;
  // The bytes go out as the script composed them, without being made from an event. The result is
  // false when the player has no client at the moment, as in the time after his line was lost.
  if (client) client->sendBytes(raw->message.bytes());
  return bool(client);
}

std::optional<int> freeBackpackSlots(Self& self) {
  const Ref<Item>& backpack = self.player().worn[static_cast<std::size_t>(InventorySlot::Back)];
  // Without a backpack the script gets nil, which it can tell from a backpack with 0 free slots.
  return backpack ? std::optional(Deliveries::freeSlots(*backpack)) : std::nullopt;
}

void goToTemple(Self& self) { topic<Deliveries>(self).takeToTemple(self.player()); }

bool addMount(Self& self, std::uint16_t mountId) {
  // Scripts count mounts by id while the wardrobe goes by look, so the offset is added here and in
  // `hasMount`. Both have to use the same one.
  return topic<Wardrobe>(self).giveMount(self.player(), mountId + kMountIdToLook);
}

/// What a character is, and where.
Class&& describeCharacter(Class&& c) {
  // The class description is moved in, extended and moved out again, which lets
  // `ScriptPlayer::type` nest the three groups of operations.
  return std::move(c)
      .operation("getAccountId", &Self::accountId)
      .operation("getVocationId", [](Self& self) { return self.player().vocation(); })
      .operation("getGroupId", [](Self& self) { return self.game().roster().groupOf(self.player().id()); })
      .operation("getSex", [](Self& self) { return self.game().roster().sexOf(self.player().id()); })
      .operation("setSex", [](Self& self, Sex sex) { self.game().roster().setSex(self.player().id(), sex); })
      .operation("getOutfit", [](Self& self) { return self.player().data.outfit; })
      .operation("setOutfit", [](Self& self, const Outfit& outfit) { self.game().setOutfit(self.player(), outfit); })
      .operation("getStamina", [](Self& self) { return topic<Progress>(self).stamina(self.player()); })
      .operation("getParty", partyOf)
      .operation("getStored",
                 [](Self& self, std::uint32_t key) { return self.player().state<StoredValues>().get(key); })
      .operation("setStored", setStored)
      .operation("isInProtectionZone",
                 [](Self& self) { return self.game().land().isProtected(self.player().position()); })
      .operation("isZoneBlocked", [](Self& self) { return self.player().has(PlayerState::PzBlock); })
      .operation("isInFight", [](Self& self) { return self.player().has(PlayerState::Swords); })
      .operation("goToTemple", goToTemple)
      .operation("save", [](Self& self) { self.game().characters().save(self.player().character()); })
      .operation("remove", [](Self& self) { self.scripts().kick(self.player()); });
}

/// What he can be given.
Class&& describeGifts(Class&& c) {
  return std::move(c)
      .operation("getFreeCapacity", [](Self& self) { return self.player().freeCapacity(); })
      .operation("getFreeBackpackSlots", freeBackpackSlots)
      .operation("addItems", [](Self& self, std::uint16_t id,
                                int count) { return topic<Deliveries>(self).addItems(self.player(), id, count); })
      .operation("addChargedItem",
                 [](Self& self, std::uint16_t id, std::uint32_t charges) {
                   // Charges are a number of their own here, where `addItems` takes a count of
                   // items.
                   return topic<Deliveries>(self).addChargedItem(self.player(), id, charges);
                 })
      .operation("addExperience",
                 [](Self& self, std::int64_t points) { topic<Progress>(self).addExperience(self.player(), points); })
      .operation("addPremiumDays",
                 [](Self& self, std::uint16_t days) { topic<Deliveries>(self).addPremiumDays(self.player(), days); })
      .operation("hasBlessing",
                 [](Self& self, int number) { return topic<Blessings>(self).has(self.player(), number); })
      .operation("addBlessing", [](Self& self, int number) { topic<Blessings>(self).give(self.player(), number); })
      .operation("hasOutfit",
                 [](Self& self, std::uint16_t look, std::uint8_t addons) {
                   return topic<Wardrobe>(self).ownsOutfit(self.player(), look, addons);
                 })
      .operation("addOutfit",
                 [](Self& self, std::uint16_t look, std::uint8_t addons) {
                   topic<Wardrobe>(self).giveOutfit(self.player(), look, addons);
                 })
      .operation("hasMount",
                 [](Self& self, std::uint16_t mountId) {
                   // The same shift from id to look as in `addMount`, so that a mount just given
                   // is found again.
                   return topic<Wardrobe>(self).ownsMount(self.player(), mountId + kMountIdToLook);
                 })
      .operation("addMount", addMount);
}

/// His client.
Class&& describeLine(Class&& c) {
  return std::move(c)
      .operation("isConnected", [](Self& self) { return bool(self.player().client); })
      .operation("usesCustomClient", [](Self&) { return true; })  // no other speaks this world's messages
      .operation("subscribe",
                 [](Self& self, const std::string& event) { self.scripts().subscribe(self.player(), event); })
      .operation("tell",
                 [](Self& self, MessageMode mode, std::string text) { self.player().tell(mode, std::move(text)); })
      .operation("sendExtendedOpcode",
                 [](Self& self, std::uint8_t opcode, std::string text) {
                   // Sent through the player, not the client, so the script need not check for a
                   // line first. Use `send` to learn whether there was one.
                   self.player().send(event::ExtendedOpcode{opcode, std::move(text)});
                 })
      .operation("send", send);
}

}  // namespace

Class& ScriptEvent::type() {
  // Built once, on the first call, and shared by all events afterwards. An event that is never
  // registered stays unheard, even with a handler in place.
  static Class c = Class::of<ScriptEvent>("ServerEvent", Object::type()).operation("register", [](ScriptEvent& self) {
    self.scripts_->add(self);
  });
  return c;
}

// The handler's name is derived from the member `kind_`, since the parameter has been moved from
// by then. This relies on `kind_` being declared before `handlerName_`.
ScriptEvent::ScriptEvent(ServerScripts& scripts, std::string name, std::string kind)
    : scripts_(&scripts), name_(std::move(name)), kind_(std::move(kind)), handlerName_(handlerNameOf(kind_)) {}

Class& ScriptCreature::type() {
  // These operations serve players and monsters alike. Scripts tell them apart by `isPlayer` and
  // `isMonster`, and both can be false for another creature.
  static Class c = Class::of<ScriptCreature>("ServerCreature", Object::type())
                       .operation("getId", [](ScriptCreature& self) { return self.creature().id(); })
                       .operation("getName", [](ScriptCreature& self) { return self.creature().name(); })
                       .operation("getPosition", [](ScriptCreature& self) { return self.creature().position(); })
                       .operation("isPlayer", [](ScriptCreature& self) { return self.creature().player() != nullptr; })
                       .operation("isMonster", [](ScriptCreature& self) { return self.creature().monster != nullptr; });
  return c;
}

Class& ScriptPlayer::type() {
  static Class c =
      describeLine(describeGifts(describeCharacter(Class::of<ScriptPlayer>("ServerPlayer", ScriptCreature::type()))));
  return c;
}

std::int64_t ScriptPlayer::accountId() {
  // The roster is asked on the first call and the answer stays for the life of this object. As
  // `objectFor` gives the same object each time, later calls for the same player cost no question.
  if (!accountId_) accountId_ = game().roster().accountOf(player().id());
  return *accountId_;
}

}  // namespace qn::practice
