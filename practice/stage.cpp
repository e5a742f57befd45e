#include "practice/stage.h"

namespace qn::practice {

Class& Stage::type() {
  static Class c = Class::of<Stage>("Stage", Object::type())
                       .property("port", &Stage::port)
                       .operation("setConditions", &Stage::setConditions)
                       .operation("send", &Stage::send)
                       .operation("requests", &Stage::requests)
                       .operation("addCreature", &Stage::addCreature)
                       .operation("moveTo", &Stage::moveTo)
                       .operation("kick", &Stage::kick)
                       .operation("drop", &Stage::drop);
  return c;
}

Stage::Stage(const Server::Options& options) : server_(make<Server>(options)) {
  server_->rules().onRequest = [this](const MessageKind& kind, const Value& fields) {
    requests_.emplace_back(kind.name, fields);
  };
}

void Stage::destroy() {
  server_->destroy();
  Object::destroy();
}

bool Stage::send(const std::string& name, const Value& fields, const std::optional<std::string>& character) {
  const MessageKind* kind = findKind(eventKinds(), name);
  if (!kind) throw std::runtime_error("the server says nothing called " + name);
  if (character) {
    const Ref<Client> client = player(*character).client;
    return client && client->send(*kind, fields);
  }
  bool isHeard = false;
  for (const Ref<Player>& player : server_->game().players())
    if (player->client) isHeard |= player->client->send(*kind, fields);
  return isHeard;
}

std::vector<Value> Stage::requests(const std::string& name) const {
  if (!findKind(requestKinds(), name)) throw std::runtime_error("clients ask for nothing called " + name);
  std::vector<Value> found;
  for (const auto& [asked, fields] : requests_)
    if (asked == name) found.push_back(fields);
  return found;
}

std::uint32_t Stage::addCreature(CreatureData data, const Position& at) {
  if (data.id == 0) data.id = server_->game().newId();
  if (server_->game().creature(data.id)) throw std::runtime_error("this creature is there already");
  const std::uint32_t id = data.id;
  server_->game().enter(make<Creature>(std::move(data)), at);
  return id;
}

void Stage::moveTo(const std::string& character, const Position& at) {
  if (!server_->game().land().square(at)) throw std::runtime_error("there is nothing at " + at.text());
  server_->game().move(player(character), at);
}

Player& Stage::player(const std::string& character) const {
  Player* player = server_->game().playerNamed(character);
  if (!player) throw std::runtime_error(character + " is not in the game");
  return *player;
}

}  // namespace qn::practice
