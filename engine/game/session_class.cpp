// Every message by its name: one loop over the catalogue describes them all for scripts.

#include "engine/base/clock.h"
#include "engine/game/heard_by_name.h"
#include "engine/game/world.h"
#include "engine/protocol/catalog.h"
#include "engine/protocol/connection.h"

namespace qn {
namespace {

using boost::mp11::mp_contains;
using boost::mp11::mp_for_each;

/// Those whose many fields belong together.
using OneRecordEvents =
    boost::mp11::mp_list<event::BestiaryCreature, event::BlessingsDialog, event::BossSlots, event::CharacterInspection,
                         event::CharacterItems, event::CharmData, event::DailyReward, event::ForgeData,
                         event::ForgeResult, event::InspectionObject, event::ItemDetail, event::NpcChatWindow,
                         event::OpenForge, event::ParseStoreCreateHome, event::ParseStoreCreateProducts>;

/// Converts an object that a script passes: to its id for a number field, to its item kind for a trader's goods, and to
/// its position for anything else.
Value argumentFor(const Value& given, const Value& present) {
  // Numbers, text and a missing value hold no object, so they go on unchanged.
  Object* object = given.object();
  if (!object) return given;
  const Class& c = object->classOf();
  if (c.isA(Container::type())) return static_cast<Container*>(object)->number();
  if (c.isA(Tile::type())) return toValue(static_cast<Tile*>(object)->position());
  if (!c.isA(Thing::type())) return given;
  // A goods field is known by its value: it must still hold default goods when this is asked. That
  // is why fillFields reads a field before it sets it. This case has to stand before the general
  // one for things below, which would otherwise give a position.
  if (c.isA(Item::type()) && present == toValue(Goods())) {
    // The count of a stack is no part of its kind.
    const Item& item = *static_cast<Item*>(object);
    // Only for liquids does the sub type belong to the kind. A stack of 50 coins and a single coin
    // therefore give equal goods with a sub type of 0, while a filled flask keeps its liquid.
    const bool isLiquid = item.has(ThingAttribute::FluidContainer) || item.has(ThingAttribute::Splash);
    return toValue(Goods{item.id(), static_cast<std::uint8_t>(isLiquid ? item.subType() : 0)});
  }
  // A number field gets the creature's id if there is one, otherwise the item's id. So creature 7
  // becomes 7 in an attack request, but a full reference with position and stack place in a look
  // request.
  const ThingRef reference = static_cast<Thing*>(object)->reference();
  if (!present.isNumber()) return toValue(reference);
  return reference.creatureId ? reference.creatureId : reference.itemId;
}

// Pairs arguments with fields by their order and stops at the shorter of the two. Arguments beyond
// the last field are ignored, and fields without an argument keep the default of the request: a
// script's useInventoryItem(266) still sends a subType of -1.
void fillFields(std::span<const detail::Field> fields, void* request, Arguments arguments) {
  for (std::size_t i = 0; i < std::min(fields.size(), arguments.size()); ++i) {
    void* field = fields[i].in(request);
    // What the field holds now serves twice: it tells argumentFor which form the field wants, and
    // it gives the lower limit for the check below.
    const Value present = fields[i].get(field), argument = argumentFor(arguments[i], present);
    // A price of -1 would become the largest there is. Only fields that begin below 0 may be there.
    const bool isTooLow = present.isNumber() && (argument.isNumber() || argument.isText()) &&
                          toNumber(argument.asText()).value_or(0) < std::min(present.number(), 0.0);
    // A field that begins at 0 turns -1 into 0. One that begins at -1 accepts -1, since -1 is not
    // below min(-1, 0), but turns -2 into 0. Text is measured by the number in it, and text
    // without a number counts as 0 and so passes. None skips the field, which lets a script leave
    // out an argument in the middle.
    if (!argument.isNone()) fields[i].set(field, isTooLow ? Value(0) : argument);
  }
}

// The body of the generated operations, one instance for each type of request. It starts from a
// default request, since fillFields takes both the form and the limits of the arguments from those
// defaults. The script gets back what send() returned, which is false when the session is not
// online or its version lacks the request.
template <class Request>
Value ask(Session& session, Arguments arguments) {
  Request request;
  fillFields(kindOf<Request>().fields(), &request, arguments);
  const bool isSent = session.send(request);
  // Use returns nothing, so that a click handler that returns its result does not consume the click.
  return std::is_same_v<Request, request::Use> ? Value() : Value(isSent);
}

/// Whether a world object raises this signal itself, in which case the session does not.
bool isToldByObjects(Name name) {
  // Only a signal counts: a property or an operation of that name does not keep the session from
  // having the signal. Without this check, a script that listens on both the session and the
  // object would be told twice of one message.
  for (const Class* c : {&Creature::type(), &LocalPlayer::type(), &Tile::type(), &Container::type(), &World::type()})
    if (const Member* member = c->find(name); member && member->isSignal()) return true;
  return false;
}

// The order of the parameters is the order in which scripts pass them. The last two may be left
// out and then reach the session as empty strings.
void logIn(Session& session, std::string account, std::string password, std::string worldName, std::string worldHost,
           int worldPort, std::string characterName, std::optional<std::string> authenticatorToken,
           std::optional<std::string> sessionKey) {
  session.loginWorld({std::move(account), std::move(password), std::move(worldName), std::move(worldHost), worldPort,
                      std::move(characterName), authenticatorToken.value_or(""), sessionKey.value_or("")});
}

/// Friends by their numbers: name, state, description, icon, whether to tell of their coming, groups.
std::map<std::uint32_t, List> friendsOf(Session& session) {
  // The place in the list is all that tells the values apart for a script, so a new value belongs
  // at the end. Lists count from 1 there: getVips()[4][1] is the name of friend 4.
  std::map<std::uint32_t, List> all;
  for (const auto& [id, vip] : session.vips())
    all[id] = {vip.name,          toValue(vip.state),  toValue(vip.description),
               toValue(vip.icon), toValue(vip.notify), toValue(vip.groups)};
  return all;
}

// The key is the container's own number, not its place in the session's list. The map is sorted,
// so containers opened as 2, 0, 1 are listed as 0, 1, 2. The pointers own nothing.
std::map<int, Container*> containersOf(Session& session) {
  std::map<int, Container*> all;
  for (Container* container : session.containers()) all[container->number()] = container;
  return all;
}

// Gives the last event of this kind, or one with default fields if the session holds none, so
// callers need no check for null. The result is a copy and does not change with later messages.
template <class Event>
Event latestOrEmpty(Session& session) {
  const Event* latest = session.latest<Event>();
  return latest ? *latest : Event();
}

/// What a game master may do, by reason: bit n allows action n.
std::map<int, int> gmActionsOf(Session& session) {
  // Flags of 5, bits 0 and 2, allow actions 0 and 2. If a reason occurs twice, the later entry
  // replaces the earlier one.
  std::map<int, int> actions;
  for (const event::GmAction& action : latestOrEmpty<event::GmActions>(session).actions)
    actions[action.reason] = action.flags;
  return actions;
}

}  // namespace

Class& Session::type() {
  // The class is built at the first call and kept for all later ones, which get a reference to the
  // same object.
  static Class c = [] {
    Class c = Class::of<Session>("Session", Object::type());
    // The catalogue's entry M comes as an empty value just to carry its type: M::Body is the
    // event, M::name the name of the signal. An event added to the list gets its signal here
    // without further work.
    mp_for_each<Events>([&]<class M>(M) {
      using Event = typename M::Body;
      // Decided while compiling, as the form is a template argument of heardByName. With Fields, a
      // handler gets one argument per field, as onTalk(name, level, mode, ...) does. With
      // OneRecord, it gets a single table, as onOpenForge(forge) does.
      constexpr MessageArguments form = std::is_same_v<Event, event::OutfitWindow>   ? MessageArguments::PlayerAndFields
                                        : mp_contains<OneRecordEvents, Event>::value ? MessageArguments::OneRecord
                                                                                     : MessageArguments::Fields;
      // The result is dropped, so the signal is kept through c itself, which the next turn uses
      // again.
      if (!isToldByObjects(M::name)) std::move(c).signal(M::name, heardByName<Event, form>());
    });
    // Each request becomes an operation of the same name, so g_session.joinChannel(9) runs ask()
    // for that request with 9 in its first field.
    mp_for_each<Requests>([&]<class M>(M) { std::move(c).operation(M::name, &ask<typename M::Body>); });
    // Members added from here on override the generated ones of the same name.
    return std::move(c)
        .property("clientVersion", &Session::clientVersion, &Session::setClientVersion)
        .property("protocolVersion", &Session::protocolVersion, &Session::setProtocolVersion)
        .operation("hasFeature", &Session::hasFeature)
        .operation("enableFeature", [](Session& session, Feature feature) { session.setFeature(feature, true); })
        .operation("disableFeature", [](Session& session, Feature feature) { session.setFeature(feature, false); })
        .property("systemId", &Session::systemId)
        .operation("setCustomSystemId", &Session::setCustomSystemId)
        .operation("loginWorld", logIn)
        .operation("cancelLogin", &Session::cancelLogin)
        .operation("forceLogout", &Session::forceLogout)
        .operation("isLoggingOut", &Session::isLoggingOut)
        .operation("isOnline", &Session::isOnline)
        .operation("isConnecting", &Session::isConnecting)
        .operation("isConnectionSound", &Session::isConnectionSound)
        .operation("isDead", &Session::isDead)
        .property("characterName", &Session::characterName)
        .property("worldName", &Session::worldName)
        .property("localPlayer", &Session::localPlayer)
        .property("connection", &Session::connection)
        .property("receivedPackets", &Session::receivedPackets)
        .property("receivedBytes", &Session::receivedBytes)
        // While an answer is late, nobody is to believe in a quick line.
        .property("ping",
                  [](Session& session) {
                    // With a last ping of 50 ms and an answer that has been due for 7000 ms,
                    // scripts read 7000. Before the first measurement there is no value at all,
                    // rather than 0.
                    return session.ping() ? std::optional(std::max(*session.ping(), session.pings_.waited()))
                                          : std::nullopt;
                  })
        .operation("setPingInterval", &Session::setPingInterval)
        .property("attackedCreature", &Session::attackedCreature)
        .property("followedCreature", &Session::followedCreature)
        .operation("attack", &Session::attack)
        .operation("follow", &Session::follow)
        .operation("isAttacking", [](Session& session) { return session.attackedCreature() != nullptr; })
        .property("fightMode", &Session::fightMode)
        .property("chaseMode", &Session::chaseMode)
        .property("safeFight", &Session::isSafeFight)
        .property("PVPMode", &Session::pvpMode)
        .operation("getContainer", &Session::container)
        .property("openContainers", containersOf)
        .operation("findInContainers",
                   [](Session& session, std::uint16_t itemId, std::optional<int> subType, std::optional<int> tier) {
                     // A script may pass the item id alone: the sub type is then -1 and the tier
                     // 0.
                     return session.findInContainers(itemId, subType.value_or(-1), tier.value_or(0));
                   })
        .operation("findPlayerItem",
                   [](Session& session, std::uint16_t itemId, std::optional<int> subType, std::optional<int> tier) {
                     // The defaults are those of findInContainers. What is worn counts here too: a
                     // sword in the hand is found before one in an open bag.
                     return session.findPlayerItem(itemId, subType.value_or(-1), tier.value_or(0));
                   })
        .property("vips", friendsOf)
        .property("gmActions", gmActionsOf)
        .property("unjustifiedPoints", &latestOrEmpty<event::UnjustifiedPointsChange>)
        .property("openPvpSituations",
                  [](Session& session) { return latestOrEmpty<event::OpenPvpSituationsChange>(session).count + 0; })
        .operation("isStashAvailable", &Session::isStashAvailable)
        .operation("offersLocateOptions", &Session::offersLocateOptions)
        .signal(&Session::clientVersionChanged)
        .signal(&Session::gameStarted)
        .signal(&Session::gameEnded)
        .signal(&Session::loggedOut)
        .signal(&Session::connectionFailed)
        .signal(&Session::pinged)
        .signal(&Session::attackChanged)
        .signal(&Session::followChanged)
        .signal(&Session::fightModeChanged)
        .signal(&Session::chaseModeChanged)
        .signal(&Session::safeFightChanged)
        .signal(&Session::pvpModeChanged)
        .signal(&Session::privateChatAsked)
        .signal(&Session::walkAsked)
        .signal(&Session::autoWalkAsked)
        .signal(&Session::used)
        .signal(&Session::usedWith)
        .signal(&Session::balanceChanged)
        .signal(&Session::imbuementsShown)
        .nameSpace();
  }();
  return c;
}

}  // namespace qn
