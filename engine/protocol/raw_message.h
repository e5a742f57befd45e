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

}  // namespace qn
