/*
 * Turns a player's message into calls on the parts of the practice game, and drives what goes on
 * without him. Requests are read one after another, and each goes to the first of walking,
 * belongings and talking that takes its type. `live` moves the inhabitants and sends the players a
 * new time when the minute has changed.
 */
#include "practice/rules.h"

#include "engine/base/clock.h"
#include "engine/protocol/catalog.h"

namespace qn::practice {

int worldMinute() {
  constexpr std::int64_t kDay = 3600, kMinutes = 24 * 60;
  // Multiplying before dividing keeps whole minutes: 1805 seconds into the hour give 1805 * 1440 /
  // 3600 = 722, which is 12:02.
  return static_cast<int>(unixTime() % kDay * kMinutes / kDay);
}

Rules::Rules(Game& game)
    : game_(game), inhabitants_(game), walking_(game), belongings_(game), talking_(game, inhabitants_) {}

/// Gives each request to whom it concerns. What only later windows ask for is left alone.
struct Rules::Reader {
  Rules& rules;
  Player& player;

  template <class Request>
  void on(const Request& request) {
    // Chosen while compiling, by which part has an `on` for the type, so a new overload there is
    // enough to have a request served.
    if constexpr (requires { rules.walking_.on(player, request); })
      rules.walking_.on(player, request);
    else if constexpr (requires { rules.belongings_.on(player, request); })
      rules.belongings_.on(player, request);
    else if constexpr (requires { rules.talking_.on(player, request); })
      rules.talking_.on(player, request);
  }
  void on(const request::Ping&) { player.send(event::PingBack()); }
  void on(const request::SafeLogout&) {
    if (rules.onLogout) rules.onLogout(player);
  }
};

void Rules::answer(Player& player, InputMessage& message) {
  Reader reader{*this, player};
  // A request can end the player, and the rest of his message is then dropped.
  while (message.unread() > 0 && !player.isDestroyed()) {
    const auto opcode = message.get<std::uint8_t>();
    if (onRequest) {
      // The hearer reads from a copy, so that the fields are still unread for the answer below.
      InputMessage copy = message;
      if (const MessageKind* kind = findKind(requestKinds(), opcode, message.dialect()))
        onRequest(*kind, readValue(*kind, copy));
    }
    try {
      readRequest(opcode, message, reader);
    } catch (const Refusal& refusal) {
      player.tell(MessageMode::Failure, refusal.what());
    }
  }
}

void Rules::live() {
  inhabitants_.live();
  const int minute = worldMinute();
  if (std::exchange(shownMinute_, minute) == minute) return;
  for (const Ref<Player>& player : game_.players()) player->sendTime(minute);
}

}  // namespace qn::practice
