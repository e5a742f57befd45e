// Looks for requests that break the world: bytes as a client in the game might send them. New inputs are made of random
// requests of the catalog.

#include "engine/base/log.h"
#include "engine/protocol/message_samples.h"
#include "practice/test_game.h"

using namespace qn;
using namespace qn::practice;

namespace {

constexpr std::size_t kMostBytes = 64 * 1024;

const Dialect& dialect() {
  static const Dialect dialect = Dialect::of(1525);  // which knows every request
  return dialect;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Log::the().setMinimumLevel(LogLevel::Fatal);
  CallStack stack;
  TestGame game;
  const int before = game.apples();
  InputMessage message({reinterpret_cast<const char*>(data), size}, dialect());
  try {
    game.topics->answer(*game.ann, message);
  } catch (const BrokenMessage&) {
  }
  if (game.apples() != before) std::abort();  // nothing is made or lost, whatever is asked for
  return 0;
}

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned seed) {
  std::mt19937 random(seed);
  if (random() % 3 > 0) return LLVMFuzzerMutate(data, size, maxSize);
  const auto kinds = requestKinds();
  const std::string more = randomMessage(kinds[random() % kinds.size()], dialect(), random);
  if (size + more.size() > std::min(maxSize, kMostBytes)) return LLVMFuzzerMutate(data, size, maxSize);
  std::copy(more.begin(), more.end(), data + size);
  return size + more.size();
}
