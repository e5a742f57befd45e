/*
 * Learns from what the session hears and feeds altered messages back to it. wrongServer() ties one
 * WrongServer to the heard signal of each event type, where a true message teaches the mutator and
 * leaves its name in a set. say() has the mutator make the bytes of a kind and passes them to the
 * session as if they had arrived. The closures in the returned record share that one server.
 */
#include "tests/drive/wrong_server.h"

#include <iostream>
#include <set>

#include "engine/game/session.h"
#include "engine/protocol/catalog.h"
#include "engine/protocol/message_mutator.h"
#include "engine/system/web_outage.h"

namespace qn {

namespace {

class WrongServer : public Object {
 public:
  WrongServer(unsigned seed, bool isTelling) : mutator_(seed), isTelling_(isTelling) {}

  static std::vector<std::string> kinds() {
    std::vector<std::string> names;
    for (const MessageKind& kind : eventKinds())
      if (kind.exists(session().dialect())) names.push_back(kind.name);
    return names;
  }

  void overhear(HeardSignal& signal) {
    const auto learn = [this](const ServerMessage& message) {
      // What say() passes in is heard through the same signals; without this check, altered values
      // would be learnt and listed as said by the true server.
      if (isSpeaking_) return;
      mutator_.learn(*message.kind, message.asValue());
      overheard_.insert(message.kind->name);
    };
    const Ref<SlotFor<ServerMessage>> slot = new CodeSlot<decltype(learn), ServerMessage>(learn);
    slot->belongTo(this);
    signal.add(slot, true);
  }

  std::vector<std::string> takeOverheard() {
    // The exchange empties the set, so a name comes at most once per call, and the names are
    // sorted.
    const auto names = std::exchange(overheard_, {});
    return {names.begin(), names.end()};
  }

  void say(const std::string& name) {
    const MessageKind& kind = kindNamed(name);
    const std::string bytes = mutator_.make(kind, session().dialect());
    if (bytes.empty()) return;
    if (isTelling_) {
      // The reader wants the body alone, so the first byte is left out here; the session gets all
      // of them.
      InputMessage body(std::string_view(bytes).substr(1), session().dialect());
      // The flush puts the line out before the session reads the message, so it is there even if
      // the client crashes on it.
      std::cout << "say " << logLine(kind, readValue(kind, body)).substr(0, 2000) << std::endl;
    }
    InputMessage message(bytes, session().dialect());
    isSpeaking_ = true;
    session().receive(message);
    isSpeaking_ = false;
  }

 private:
  static const MessageKind& kindNamed(const std::string& name) {
    const MessageKind* kind = findKind(eventKinds(), name);
    if (!kind) throw std::runtime_error("the server says nothing called " + name);
    return *kind;
  }

  MessageMutator mutator_;
  std::set<std::string> overheard_;
  bool isTelling_, isSpeaking_ = false;
};

}  // namespace

Value wrongServer(unsigned seed, bool isTelling) {
  WebOutage::isOn = true;
  const auto server = make<WrongServer>(seed, isTelling);
  boost::mp11::mp_for_each<Events>([&]<class M>(M) { server->overhear(Session::heard<typename M::Body>()); });
  return Record{{"kinds", toCallable(WrongServer::kinds)},
                {"overheard", toCallable([server] { return server->takeOverheard(); })},
                {"say", toCallable([server](const std::string& name) { server->say(name); })}};
}

}  // namespace qn
