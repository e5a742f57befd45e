/*
 * Lets tests steer a practice server that runs in their own process, and look at what its clients
 * have asked for. Scripts call the operations listed in type(), while part() passes on those that
 * topics offer. Values from scripts go through strict readers that refuse misspelt names, and most
 * changes are then handed to the server's Game. Requests take the other way: the server's hook
 * appends them to requests_, where they stay until forgetRequests empties it.
 */
#include "practice/stage.h"

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

[[noreturn]] void refuseField(const std::string& name) { throw std::runtime_error("there is no field called " + name); }

/// Throws for a name that is in what was given, but not in what was read from it.
void requireAllRead(const Value& given, const Value& read) {
  // Follows both values side by side: with `{id = 2854, cuont = 5}` the item read from it has no
  // `cuont`, so that name is refused. Only a record against a record or a list against a list is
  // followed; other pairs pass without a comparison of their values.
  if (given.isRecord() && read.isRecord())
    for (const auto& [name, value] : given.record()) {
      if (!read.record().has(name)) refuseField(name);
      requireAllRead(value, read.record().get(name));
    }
  // The shorter list sets the end, so that neither index runs past its list.
  if (given.isList() && read.isList())
    for (std::size_t i = 0; i < std::min(given.list().size(), read.list().size()); ++i)
      requireAllRead(given.list()[i], read.list()[i]);
}

/// A struct whose field names are right, so that a misspelt one does not make a test that tests nothing.
template <class T>
T readStrictly(const Value& given) {
  // A round trip finds the wrong names: a field that T lacks cannot be in what toValue makes of
  // the struct.
  const Value content = given.plain();
  T read = fromValue<T>(content);
  requireAllRead(content, toValue(read));
  return read;
}

// Goes down through bags in bags, so a stack that is too large is found at any depth. A count of
// exactly kFullStack passes.
void requireStacks(const KeptItem& item) {
  if (item.count > Item::kFullStack) throw std::runtime_error("a stack has at most 100 pieces");
  for (const KeptItem& inside : item.contents) requireStacks(inside);
}

}  // namespace

void requireFields(const MessageKind& kind, const Value& fields) {
  // Only the outermost names are compared with the kind's fields. Anything but a record has no
  // names to check and passes.
  const Value content = fields.plain();
  if (!content.isRecord()) return;
  for (const auto& [name, value] : content.record())
    if (std::ranges::none_of(kind.fields(), [&](const auto& field) { return name == field.name; })) refuseField(name);
}

// Built at the first call and shared by all stages. part() searches it too, to find names that a
// topic has taken twice.
Class& Stage::type() {
  static Class c = Class::of<Stage>("Stage", Object::type())
                       .property("port", &Stage::port)
                       .property("webPort", &Stage::webPort)
                       .operation("setConditions", &Stage::setConditions)
                       .operation("send", &Stage::send)
                       .operation("requests", &Stage::requests)
                       .operation("requestNames",  // of all so far, oldest first
                                  [](Stage& stage) {
                                    // A name stands here once for each request, so two equal
                                    // requests give two entries.
                                    List names;
                                    for (const auto& [name, fields] : stage.requests_) names.emplace_back(name);
                                    return names;
                                  })
                       .operation("forgetRequests", [](Stage& stage) { stage.requests_ = {}; })
                       .operation("addCreature", &Stage::addCreature)
                       .operation("moveTo", &Stage::moveTo)
                       .operation("setHealth", &Stage::setHealth)
                       .operation("setMana", &Stage::setMana)
                       .operation("setMoney", &Stage::setMoney)
                       .operation("setStates", &Stage::setStates)
                       .operation("setLevel", &Stage::setLevel)
                       .operation("give", &Stage::give)
                       .operation("place", &Stage::place)
                       .operation("kick", &Stage::kick)
                       .operation("drop", &Stage::drop);
  return c;
}

Stage::Stage(const Server::Options& options) : server_(make<Server>(options)) {
  // The hook holds a bare `this`, so the stage has to be there for as long as the server may call
  // it.
  server_->topics().onRequest = [this](const MessageKind& kind, const Value& fields) {
    requests_.emplace_back(kind.name, fields);
  };
}

// Replaces the whole struct, so a condition from an earlier call does not last unless it is given
// again.
void Stage::setConditions(const Value& conditions) { server_->conditions = readStrictly<Conditions>(conditions); }

void Stage::destroy() {
  // The server ends first, while the stage that its hook points to is still whole.
  server_->destroy();
  Object::destroy();
}

bool Stage::send(const std::string& name, const Value& fields, const std::optional<std::string>& character) {
  const MessageKind* kind = findKind(eventKinds(), name);
  if (!kind) throw std::runtime_error("the server says nothing called " + name);
  // Checked before anyone is chosen, so a wrong field throws even when nobody would hear the
  // message.
  requireFields(*kind, fields);
  if (character) {
    // A character without a client gives false here, while one who is not in the game makes
    // player() throw.
    const Ref<Client> client = player(*character).client;
    return client && client->send(*kind, fields);
  }
  bool isHeard = false;
  // `|=` does not stop at the first success, so each player with a client is sent the message.
  for (const Ref<Player>& player : server_->game().players())
    if (player->client) isHeard |= player->client->send(*kind, fields);
  return isHeard;
}

std::vector<Value> Stage::requests(const std::string& name) const {
  // A misspelt name would otherwise look like a request that nobody has made.
  if (!findKind(requestKinds(), name)) throw std::runtime_error("clients ask for nothing called " + name);
  std::vector<Value> found;
  for (const auto& [asked, fields] : requests_)
    if (asked == name) found.push_back(fields);
  return found;
}

std::uint32_t Stage::addCreature(CreatureData data, const Position& at) {
  // Zero asks for a fresh number; any other is kept, if no creature in the game has it.
  if (data.id == 0) data.id = server_->game().newId();
  if (server_->game().creature(data.id)) throw std::runtime_error("this creature is there already");
  // Copied now, because the next line moves the data away.
  const std::uint32_t id = data.id;
  server_->game().enter(make<Creature>(std::move(data)), at);
  return id;
}

void Stage::moveTo(const std::string& character, const Position& at) {
  // Without this check a character could be sent to where the map has no square.
  if (!server_->game().land().square(at)) throw std::runtime_error("there is nothing at " + at.text());
  server_->game().move(player(character), at);
}

void Stage::setHealth(const Value& who, std::int64_t health) {
  // Text is looked up among the players and throws by itself when it fits none; a number can mean
  // any creature, and gives null when there is none.
  Creature* creature = who.isText() ? &player(who.text()) : game().creature(fromValue<std::uint32_t>(who));
  if (!creature) throw std::runtime_error("there is no creature " + who.asText());
  game().setHealth(*creature, health);
}

void Stage::setStates(const std::string& character, std::uint64_t states) {
  // Two steps make the states exactly these: for 5, all bits but 1 and 4 are switched off, then 1
  // and 4 are switched on.
  game().setCondition(player(character), static_cast<PlayerState>(~states), false);
  game().setCondition(player(character), static_cast<PlayerState>(states), true);
}

Ref<Item> Stage::newItem(const Value& item) const {
  // A bare id has neither count nor contents to check, so the game makes the item directly.
  if (item.isNumber()) return game().newItem(fromValue<std::uint16_t>(item));
  const KeptItem kept = readStrictly<KeptItem>(item);
  requireStacks(kept);
  const Ref<Item> made = Item::restore(game().land().types(), kept);
  if (!made) throw std::runtime_error("there is no such item");
  return made;
}

void Stage::give(const std::string& character, const Value& item, std::optional<InventorySlot> slot) {
  Belongings& belongings = server_->topics().get<Belongings>();
  Player& owner = player(character);
  // Made before the slot is looked at, so a wrong item throws before anything of the owner's
  // changes.
  const Ref<Item> given = newItem(item);
  if (!slot) return belongings.give(owner, given);
  // Refuses `Other` and whatever lies past the player's slots, before put() is reached.
  if (*slot == InventorySlot::Other || static_cast<std::size_t>(*slot) >= Player::kSlots)
    throw std::runtime_error("there is no such slot");
  belongings.put(owner, {.slot = *slot}, given);
}

void Stage::place(const Position& at, const Value& item) {
  if (!game().land().square(at)) throw std::runtime_error("there is nothing at " + at.text());
  game().addItem(at, newItem(item));
}

Value Stage::part(Name name) const {
  const Value& operation = server_->topics().offered(name.text());
  if (operation.isNone()) return {};
  // Two operations of one name would leave it unclear which one a script gets, so this stops with
  // an error.
  if (type().find(name)) throw std::logic_error("a topic offers what the stage has itself");
  // Scripts call it like the stage's own, with the stage before its arguments.
  return toCallable(
      [operation](Arguments all) { return operation.callable()->call(all.subspan(all.empty() ? 0 : 1)); });
}

}  // namespace qn::practice
