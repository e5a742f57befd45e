#include "practice/client.h"

#include "engine/base/event_loop.h"

namespace qn::practice {

// A batch beyond this size is sent at once; no single part comes near the limit of a message.
constexpr std::size_t kFullMessage = 256 * 1024;

bool Client::send(const MessageKind& kind, const Value& fields) {
  if (!writeMessage(pending_, kind, fields)) return false;
  sendSoon();
  return true;
}

void Client::sendBytes(std::string_view bytes) {
  pending_.addBytes(bytes);
  sendSoon();
}

void Client::sendSoon() {
  if (pending_.size() > kFullMessage) return flush();
  if (std::exchange(isDue_, true)) return;
  addEvent(this, [this] {
    isDue_ = false;
    flush();
  });
}

void Client::flush() {
  if (pending_.size() == 0) return;
  const OutputMessage message = std::exchange(pending_, OutputMessage(dialect()));
  if (delay_ == 0)
    connection_->send(message);
  else
    scheduleEvent(
        this, [this, message] { connection_->send(message); }, delay_);
}

void Client::close() {
  delay_ = 0;
  flush();
  connection_->close();
}

}  // namespace qn::practice
