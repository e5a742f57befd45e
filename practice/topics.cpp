/*
 * Owns a game's topics and passes requests, logins, logouts and ticks on to them. Each topic is
 * linked here and indexed by its dynamic type before the first start() runs, so a start() can
 * already look up the others. A request is decoded once, shown to onRequest, offered to the
 * claims, and reaches the hearing handlers only if unclaimed.
 */
#include "practice/topics.h"

#include "practice/topic.h"

namespace qn::practice {
namespace {

/// One topic's failure does not keep the others from their part.
template <class Part>
void forEach(const std::vector<Ref<Topic>>& topics, const char* name, Part part) {
  CallStack stack;
  for (const Ref<Topic>& topic : topics) try {
      part(*topic);
    } catch (const std::exception& failure) {
      reportFailure(name, failure);
    }
}

}  // namespace

Topics::Topics(Game& game, const std::vector<Ref<Topic>>& more) : game_(game), all_(makeAllTopics()) {
  all_.insert(all_.end(), more.begin(), more.end());
  for (const Ref<Topic>& each : all_) {
    Topic& topic = *each;
    topic.topics_ = this;
    byType_[typeid(topic)] = &topic;
  }
  for (const Ref<Topic>& topic : all_) topic->start();
  // Only now does every topic hear who enters.
  game_.opened();
}

Topics::~Topics() { end(); }

void Topics::end() {
  for (const Ref<Topic>& topic : all_)
    if (!topic->isDestroyed()) topic->destroy();
}

Topic& Topics::get(std::type_index type) const {
  const auto found = byType_.find(type);
  if (found == byType_.end()) throw std::logic_error(std::string("there is no topic ") + type.name());
  return *found->second;
}

void Topics::answer(Player& player, InputMessage& message) {
  CallStack stack;
  // One message may hold several requests, and answering one may destroy the player; the rest then
  // stays unread.
  while (message.unread() > 0 && !player.isDestroyed()) {
    const auto opcode = message.get<std::uint8_t>();
    const MessageKind* kind = findKind(requestKinds(), opcode, message.dialect());
    if (!kind) throw unknownOpcode(opcode);
    // The type is known only to the kind, so the kind supplies both the creation and the deleter,
    // which also runs when readBody throws.
    const std::unique_ptr<void, void (*)(void*)> body(kind->create(), kind->destroy);
    readBody(*kind, message, body.get());
    if (onRequest) onRequest(*kind, detail::recordOf(kind->fields(), body.get()));
    if (const auto found = listeners_.find(kind); found != listeners_.end()) answer(player, found->second, body.get());
  }
}

void Topics::answer(Player& player, const Listeners& listeners, const void* body) {
  bool isClaimed = false;
  // The hearing handlers are skipped both when a claim takes the request and when attempt()
  // returns false.
  if (!player.attempt([&] { isClaimed = listeners.claim(player, body); }) || isClaimed) return;
  // Each handler gets its own attempt(), whose result is ignored here, so the next one still has
  // its turn.
  for (const auto& handler : listeners.hearing)
    if (!player.isDestroyed()) player.attempt([&] { handler(player, body); });
}

void Topics::login(Player& player) {
  forEach(all_, "a topic's login", [&](Topic& topic) { topic.login(player); });
}

void Topics::logout(Player& player) {
  forEach(all_, "a topic's logout", [&](Topic& topic) { topic.logout(player); });
}

void Topics::tick() {
  forEach(all_, "a topic's tick", [](Topic& topic) { topic.tick(); });
}

void Topics::offer(const std::string& name, Value operation) {
  if (offered_.has(name)) throw std::logic_error("two topics offer " + name);
  offered_.set(name, std::move(operation));
}

}  // namespace qn::practice
