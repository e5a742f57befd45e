#pragma once

#include "engine/base/object.h"
#include "engine/protocol/wire.h"

namespace qn {

/// A message that a script puts together field by field, for servers that know more than the catalog. Scripts call it
/// OutputMessage, and send it by the session's connection.
class RawMessage : public Object {
  OBJECT(RawMessage)
 public:
  OutputMessage message;
};

/// A message of the server that a script reads field by field, as long as its handler runs. Scripts call it InputMessage.
class ReceivedMessage : public Object {
  OBJECT(ReceivedMessage)
 public:
  explicit ReceivedMessage(InputMessage& message) : message_(&message) {}
  InputMessage& message() const {
    if (!message_) throw std::runtime_error("the message is no longer there");
    return *message_;
  }
  void end() { message_ = nullptr; }

 private:
  InputMessage* message_;
};

}  // namespace qn
