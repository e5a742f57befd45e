/*
 * Plays a character over a real connection, so that tests can act as a client. The constructor
 * sets the callbacks and connects; the login follows once the line is up. Each message is then
 * decoded into `heard`, which the waiting methods search while they turn the loop.
 */
#pragma once

#include "engine/protocol/connection.h"
#include "engine/protocol/login.h"
#include "engine/protocol/messages/session.h"
#include "engine/system/test_loop.h"
#include "practice/practice_account.h"
#include "practice/server_key.h"
#include "practice/switched_features.h"

namespace qn::practice {

/// A client without a window, for tests: it plays one character and remembers what the world tells it.
class TestClient {
 public:
  TestClient(int port, const std::string& character, int version = 860, const std::string& password = kPassword,
             const std::string& account = kAccount) {
    line->setDialect(Dialect::of(version));
    line->onConnect = [=, this] {
      const RsaKey key = *RsaKey::ofPrivate(kServerKey);
      const WorldLogin login{1, static_cast<std::uint16_t>(protocolVersionOf(version)), newXteaKey()};
      // Goes out before XTEA is on, because it brings the server the key; what follows is
      // encrypted with that key.
      line->send(*writeWorldLogin(login, key));
      line->enableXtea(login.xteaKey);
      line->startReceiving();
      send(request::LoginWorld{.account = account, .password = {password}, .characterName = character});
    };
    line->onReceive = [this](InputMessage& in) {
      // One packet can hold several messages, so it is read until nothing is left.
      while (in.unread() > 0) {
        const MessageKind* kind = findKind(eventKinds(), in.get<std::uint8_t>(), in.dialect());
        if (!kind) throw BrokenMessage("an unknown message from the world");
        heard.emplace_back(kind->name, readValue(*kind, in));
        // Done at once, as the messages after LoginSuccess already follow the switched features.
        if (kind->opcode == kindOf<event::LoginSuccess>().opcode)
          switchFeatures(*line, fromValue<event::LoginSuccess>(heard.back().second));
      }
    };
    line->onError = [this](const std::string&, int) { isOver = true; };
    line->connect(kHost, port);
  }
  // The callbacks hold a bare `this`, so the line is closed before the client goes.
  ~TestClient() { line->close(); }

  template <class Request>
  void send(const Request& request) {
    line->send(request);
  }
  /// Forgets what was heard before, asks, and waits for an answer of this kind: its fields, or none when none comes.
  template <class Request>
  Value ask(const Request& request, std::string_view answer) {
    // Without this an older answer of the same name would end the wait at once.
    heard.clear();
    send(request);
    return waitFor(answer);
  }
  Value waitFor(std::string_view name) {
    return turnUntil([&] { return last(name) != nullptr; }) ? *last(name) : Value();
  }
  // Searches from the newest back. The pointer holds only until `heard` changes.
  const Value* last(std::string_view name) const {
    for (auto message = heard.rbegin(); message != heard.rend(); ++message)
      if (message->first == name) return &message->second;
    return nullptr;
  }
  bool hasEntered() { return !waitFor("onGameStart").isNone(); }

  std::vector<std::pair<std::string, Value>> heard;
  bool isOver = false;
  const Ref<Connection> line = make<Connection>();
};

}  // namespace qn::practice
