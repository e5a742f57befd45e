/*
 * Carries one login from connecting to the answer. login() sets up the connection and its
 * callbacks, introduce() sends the credentials once it stands, and the first message that comes
 * back is read into the handlers in answers. Network errors, unreadable answers and the time limit
 * all end in fail(). A handler that has what it wants must destroy() the login before it returns,
 * because a login that is still there after the reading counts as failed.
 */
#include "modules/client_entergame/protocol_login.h"

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/graphics/window.h"
#include "engine/system/network_error.h"
#include "engine/things/thing_types.h"
#include "modules/gamelib/server_key.h"

namespace qn::client_entergame {

namespace {
// Counted from login() on, so connecting, sending and waiting share these 20 seconds.
constexpr int kPatienceMs = 20'000;  // for the whole login
}

void ProtocolLogin::login(const std::string& host, int port, const Account& account) {
  connection_ = make<Connection>();
  connection_->setDialect(session().dialect());
  // The account is copied, since login() has returned by the time the connection stands.
  connection_->onConnect = [this, account] { introduce(account); };
  connection_->onReceive = [this](InputMessage& message) {
    const Ref<ProtocolLogin> alive = this;
    connection_->close();
    // Stays the reason when the message reads without an exception but no handler has ended the
    // login.
    std::string fault = "it has no list of characters";
    try {
      readLoginAnswers(message, session().protocolVersion(), answers);
    } catch (const BrokenMessage& broken) {
      fault = broken.what();
    }
    if (isDestroyed()) return;  // whoever has got his answer has ended this login by now
    error("The login server's answer cannot be read: {}", fault);
    fail(tr("The server's answer cannot be read."));
  };
  connection_->onError = [this](const std::string&, int code) {
    fail(networkErrorText(code, connection_->isConnecting()));
  };
  connection_->connect(host, port);
  scheduleEvent(
      this, [this] { fail(networkErrorText(kTimedOut, true)); }, kPatienceMs);
}

void ProtocolLogin::introduce(const Account& account) {
  const Dialect& dialect = session().dialect();
  const ThingTypes& types = ThingTypes::the();
  const Window& window = Window::the();
  const XteaKey key = newXteaKey();
  const AccountLogin login{.systemId = session().systemId(),
                           .protocolVersion = static_cast<std::uint16_t>(session().protocolVersion()),
                           .clientVersion = static_cast<std::uint32_t>(session().clientVersion()),
                           .contentRevision = static_cast<std::uint16_t>(types.contentRevision()),
                           .definitionsSignature = types.definitionsSignature(),
                           .spritesSignature = types.spritesSignature(),
                           .xteaKey = key,
                           .account = account.name,
                           .password = account.password,
                           .authenticatorToken = account.authenticatorToken,
                           .stayLogged = account.stayLogged,
                           .rendererVendor = window.graphicsVendor(),
                           .renderer = window.rendererName(),
                           .rendererVersion = window.graphicsVersion()};
  if (!serverKey()) return fail(tr("There is no key for this server."));
  const auto message = writeAccountLogin(login, dialect, *serverKey());
  // Tested before the missing message, so that a name like "ann" gets this more exact explanation
  // where accounts are numbers.
  const bool isNumberWanted = !dialect.has(Feature::GameAccountNames) && !toNumber(account.name);
  if (isNumberWanted) return fail(tr("In this version of the game, an account is a number."));
  if (!message) return fail(tr("This account name or password cannot be sent to the server."));

  if (dialect.has(Feature::GameProtocolChecksum)) connection_->enableChecksum();
  connection_->send(*message);
  // Only after sending: the server learns the key from that very message and could not read it
  // encrypted with it. Receiving starts last, so that the answer is already decrypted.
  if (dialect.has(Feature::GameLoginPacketEncryption)) connection_->enableXtea(key);
  connection_->startReceiving();
}

void ProtocolLogin::fail(const std::string& text) {
  // Keeps the object alive should the handler drop the last reference to it.
  const Ref<ProtocolLogin> alive = this;
  if (connection_) connection_->close();
  if (!isDestroyed()) answers.onLoginError(text);
}

void ProtocolLogin::destroy() {
  // The callbacks hold a bare pointer to this login, so the connection goes first.
  if (connection_) connection_->destroy();
  Object::destroy();
}

}  // namespace qn::client_entergame
