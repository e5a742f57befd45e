// Logging in to a world, up to the game server's first message.

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/connection.h"
#include "engine/protocol/login.h"

namespace qn {

// Keeps a copy, so the caller's key may go away after the call.
void Session::setServerKey(const RsaKey& key) { serverKey_ = std::make_unique<RsaKey>(key); }

// A custom id of 0 or more wins; a negative one means the system the client was built for.
std::uint16_t Session::systemId() const {
#ifdef _WIN32
  constexpr OsType kSystem = OsType::Windows;
#else
  constexpr OsType kSystem = OsType::Linux;
#endif
  return static_cast<std::uint16_t>(customSystemId_ >= 0 ? customSystemId_ : static_cast<int>(kSystem));
}

Connection* Session::connection() const { return connection_.get(); }

// Every handler is set before connect(), so that no outcome can be missed. The login is captured
// by value because enterWorld() needs it after this call has returned.
void Session::loginWorld(const Login& login) {
  begin(State::Connecting);
  characterName_ = login.characterName;
  worldName_ = login.worldName;
  connection_ = make<Connection>();
  connection_->setDialect(dialect_);
  connection_->onConnect = [this, login] { enterWorld(login); };
  connection_->onReceive = [this](InputMessage& message) { receive(message); };
  connection_->onError = [this](const std::string& description, int code) { fail(description, code); };
  connection_->connect(login.worldHost, login.worldPort);
}

void Session::enterWorld(const Login& login) {
  const XteaKey key = newXteaKey();
  const auto protocol = static_cast<std::uint16_t>(protocolVersion_ ? protocolVersion_ : clientVersion());
  // Without a key, or when writing with it fails, the login ends here before anything is sent.
  const auto first = serverKey_ ? writeWorldLogin({systemId(), protocol, key}, *serverKey_) : std::nullopt;
  if (!first) return fail(tr("There is no key for this server."), 0);

  // The checksum goes on first because the first message already carries it. XTEA follows that
  // message, which is what brings the server the key.
  if (hasFeature(Feature::GameProtocolChecksum)) connection_->enableChecksum();
  connection_->send(*first);
  connection_->enableXtea(key);
  if (hasFeature(Feature::GameSequencedPackets)) connection_->enableSequencedPackets();

  state_ = State::LoggingIn;
  // Has to be set before send() below, which hands the request to it.
  send_ = [connection = connection_.get()](const OutputMessage& message) { connection->send(message); };
  request::LoginWorld request{login.account, {login.password}, login.characterName};
  if (!login.authenticatorToken.empty()) request.authenticatorToken = Secret{login.authenticatorToken};
  if (!login.sessionKey.empty()) request.sessionKey = Secret{login.sessionKey};
  send(request);
  // Reading starts once the keys are set and the request is out.
  connection_->startReceiving();
}

}  // namespace qn
