#include <cstdlib>
#include <stdexcept>

#include "engine/system/data.h"

/// Any bytes are read or refused, and what was read comes back from what is written of it.
extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  qn::Value value;
  try {
    value = qn::jsonDecode({data, size});
  } catch (const std::runtime_error&) {
    return 0;
  }
  const std::string text = qn::jsonEncode(value);
  if (qn::jsonEncode(qn::jsonDecode(text)) != text) std::abort();
  return 0;
}
