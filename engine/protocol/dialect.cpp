#include "engine/protocol/dialect.h"

namespace qn {

const Dialect& Dialect::plain() {
  static const Dialect plain;
  return plain;
}

}  // namespace qn
