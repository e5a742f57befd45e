// Every message by its name: one loop over the catalogue describes them all for scripts.

#include "engine/game/session.h"
#include "engine/game/tile.h"
#include "engine/protocol/catalog.h"

namespace qn {
namespace {

using boost::mp11::mp_for_each;

/// Calls a script with the message's fields as arguments, in their order.
class FieldsSlot final : public SlotFor<ServerMessage> {
 public:
  explicit FieldsSlot(Ref<Callable> handler) : handler_(std::move(handler)) {}
  bool run(ServerMessage message) override {
    List arguments;
    for (const detail::Field& field : message.kind->fields())
      arguments.push_back(field.get(field.in(const_cast<void*>(message.body))));
    return handler_->call(arguments).isTrue();
  }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
};

template <class Event>
constexpr SignalAccess heardByName() {
  return {[](const Member&, Object&) -> SignalBase& { return Session::heard<Event>(); },
          []() -> SlotList& { return Session::heard<Event>().every(); },
          [](Ref<Callable> handler) -> Ref<Slot> { return new FieldsSlot(std::move(handler)); }};
}

/// Scripts give creatures, things, containers and squares as they are: a field that holds a number wants the object's
/// own, any other one its place.
Value argumentFor(const Value& given, const Value& present) {
  Object* object = given.object();
  if (!object) return given;
  const Class& c = object->classOf();
  if (c.isA(Container::type())) return static_cast<Container*>(object)->number();
  if (c.isA(Tile::type())) return toValue(static_cast<Tile*>(object)->position());
  if (!c.isA(Thing::type())) return given;
  const ThingRef reference = static_cast<Thing*>(object)->reference();
  if (!present.isNumber()) return toValue(reference);
  return reference.creatureId ? reference.creatureId : reference.itemId;
}

void fillFields(std::span<const detail::Field> fields, void* request, Arguments arguments) {
  for (std::size_t i = 0; i < std::min(fields.size(), arguments.size()); ++i) {
    void* field = fields[i].in(request);
    const Value argument = argumentFor(arguments[i], fields[i].get(field));
    if (!argument.isNone()) fields[i].set(field, argument);
  }
}

template <class Request>
bool ask(Session& session, Arguments arguments) {
  Request request;
  fillFields(kindOf<Request>().fields(), &request, arguments);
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
