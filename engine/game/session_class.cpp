// Every message by its name: one loop over the catalogue describes them all for scripts.

#include "engine/game/session.h"
#include "engine/game/tile.h"
#include "engine/protocol/catalog.h"

namespace qn {
namespace {

using boost::mp11::mp_for_each;

template <class Message>
using FieldsOf = boost::describe::describe_members<Message, boost::describe::mod_public>;

/// Calls a script with the message's fields as arguments, in their order.
template <class Event>
class FieldsSlot final : public SlotFor<const Event&> {
 public:
  explicit FieldsSlot(Ref<Callable> handler) : handler_(std::move(handler)) {}
  bool run(const Event& event) override {
    const Record fields = kindOf<Event>().toValue(&event).record();
    List arguments;
    mp_for_each<FieldsOf<Event>>([&](auto field) { arguments.push_back(fields.get(field.name)); });
    return handler_->call(arguments).isTrue();
  }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
};

template <class Event>
constexpr SignalAccess heardByName() {
  return {[](const Member&, Object&) -> SignalBase& { return Session::heard<Event>(); },
          &std::remove_reference_t<decltype(Session::heard<Event>())>::every,
          [](Ref<Callable> handler) -> Ref<Slot> { return new FieldsSlot<Event>(std::move(handler)); }};
}

/// What a script gives for a field: for things, creatures and containers their names on the wire.
Value argumentFor(const Value& given, bool isReference) {
  Object* object = given.object();
  if (!object) return given;
  if (object->classOf().isA(Creature::type()) && !isReference) return static_cast<Creature*>(object)->creatureId();
  if (object->classOf().isA(Thing::type()))
    return isReference ? toValue(static_cast<Thing*>(object)->reference()) : Value(static_cast<Thing*>(object)->id());
  if (object->classOf().isA(Container::type())) return static_cast<Container*>(object)->number();
  if (object->classOf().isA(Tile::type())) return toValue(static_cast<Tile*>(object)->position());
  return given;
}

template <class Field>
constexpr bool isReference = std::is_same_v<Field, ThingRef> || std::is_same_v<Field, std::optional<ThingRef>>;

template <class Request>
bool ask(Session& session, Arguments arguments) {
  Request request;
  std::size_t next = 0;
  mp_for_each<FieldsOf<Request>>([&](auto field) {
    using Field = std::remove_reference_t<decltype(request.*field.pointer)>;
    const Value given = next < arguments.size() ? argumentFor(arguments[next], isReference<Field>) : Value();
    if (!given.isNone()) request.*field.pointer = fromValue<Field>(given);
    ++next;
  });
  return session.send(request);
}

}  // namespace

Class& Session::type() {
  static Class c = [] {
    Class c = Class::of<Session>("Session", Object::type());
    mp_for_each<Events>([&]<class M>(M) { std::move(c).signal(M::name, heardByName<typename M::Body>()); });
    mp_for_each<Requests>([&]<class M>(M) { std::move(c).operation(M::name, &ask<typename M::Body>); });
    // What the session adds to a message, or does besides, comes after it and takes its name.
    return std::move(c)
        .property("clientVersion", &Session::clientVersion, &Session::setClientVersion)
        .property("protocolVersion", &Session::protocolVersion, &Session::setProtocolVersion)
        .operation("hasFeature", &Session::hasFeature)
        .operation("enableFeature", [](Session& session, Feature feature) { session.setFeature(feature, true); })
        .operation("disableFeature", [](Session& session, Feature feature) { session.setFeature(feature, false); })
        .operation("cancelLogin", &Session::cancelLogin)
        .operation("forceLogout", &Session::forceLogout)
        .operation("isOnline", &Session::isOnline)
        .operation("isConnecting", &Session::isConnecting)
        .operation("isConnectionSound", &Session::isConnectionSound)
        .operation("isDead", &Session::isDead)
        .property("characterName", &Session::characterName)
        .property("worldName", &Session::worldName)
        .property("localPlayer", &Session::localPlayer)
        .operation("getPing", &Session::ping)
        .operation("setPingInterval", &Session::setPingInterval)
        .property("attackingCreature", &Session::attackedCreature)
        .property("followingCreature", &Session::followedCreature)
        .operation("attack", &Session::attack)
        .operation("follow", &Session::follow)
        .operation("isAttacking", [](Session& session) { return session.attackedCreature() != nullptr; })
        .property("fightMode", &Session::fightMode)
        .property("chaseMode", &Session::chaseMode)
        .property("safeFight", &Session::isSafeFight)
        .property("PVPMode", &Session::pvpMode)
        .operation("getContainer", &Session::container)
        .property("containers", &Session::containers)
        .operation("findItemInContainers", &Session::findInContainers)
        .operation("findPlayerItem", &Session::findPlayerItem)
        .property("vips", &Session::vips)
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
        .signal(&Session::walkAsked)
        .signal(&Session::autoWalkAsked)
        .signal(&Session::used)
        .signal(&Session::usedWith)
        .signal(&Session::balanceChanged)
        .nameSpace();
  }();
  return c;
}

}  // namespace qn
