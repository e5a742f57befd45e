// Looks for bytes that break what reads messages. New inputs are made of random messages of the catalog.

#include "engine/protocol/catalog.h"
#include "engine/protocol/login.h"
#include "engine/protocol/message_samples.h"
#include "engine/protocol/typed_values.h"

using namespace qn;

namespace {

// Built once, on the first call, and returned by reference, so the dialects outlive any message or
// Echo that refers to them. Inputs choose one by its place: reordering the list changes what saved
// inputs mean.
const std::array<Dialect, 6>& dialects() {
  static const std::array<Dialect, 6> all = [] {
    std::array<Dialect, 6> made{Dialect::of(740),  Dialect::of(860),  Dialect::of(1100),
                                Dialect::of(1310), Dialect::of(1525), Dialect::of(1525)};
    // The last two share version 1525; this one has all features switched on, which reaches fields
    // that the version alone may leave out.
    made.back().features.set();
    return made;
  }();
  return all;
}

/// What was read must be written and read again to the same bytes.
struct Echo {
  const Dialect& dialect;
  void on(const auto& message) {
    OutputMessage first(dialect), second(dialect);
    writeMessage(first, message);
    InputMessage in(first.bytes(), dialect);
    auto again = message;
    // Skips the leading byte with the message's number, which readBody does not expect.
    in.get<std::uint8_t>();
    readBody(kindOf<std::remove_cvref_t<decltype(message)>>(), in, &again);
    writeMessage(second, again);
    // Compares the two written forms rather than the original input, which may encode the same
    // content differently. Unread bytes mean that the reader took less than the writer made. The
    // abort is what the fuzzer records as a crash.
    if (first.bytes() != second.bytes() || in.unread() > 0) std::abort();
    logLine(message);
  }
};

}  // namespace

// The first byte says who reads, the second in which version.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size < 2) return 0;
  // The remainder makes any byte valid: 9 % 6 is 3, which selects version 1310.
  const Dialect& dialect = dialects()[data[1] % dialects().size()];
  InputMessage in({reinterpret_cast<const char*>(data) + 2, size - 2}, dialect);
  Echo echo{dialect};
  // BrokenMessage is the expected answer to malformed bytes and ends the input quietly; any other
  // exception escapes and counts as a finding.
  try {
    switch (data[0] % 4) {
      case 0:
        while (in.unread() > 0) readEvent(in.get<std::uint8_t>(), in, echo);
        break;
      case 1:
        while (in.unread() > 0) readRequest(in.get<std::uint8_t>(), in, echo);
        break;
      case 2:
        readLoginAnswers(in, protocolVersionOf(dialect.version), {});
        break;
      case 3:
        readTyped(in);
        break;
    }
  } catch (const BrokenMessage&) {
  }
  return 0;
}

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t longest);

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t longest,
                                               unsigned int seed) {
  // Seeded by the fuzzer alone, so the same seed and input give the same mutation.
  std::mt19937 random(seed);
  // About one call in eight makes a fresh message; the others change the existing bytes.
  if (random() % 8 != 0) return LLVMFuzzerMutate(data, size, longest);
  const bool events = random() % 2 == 0;
  const auto kinds = events ? eventKinds() : requestKinds();
  const std::size_t version = random() % dialects().size();
  // The same two leading bytes that LLVMFuzzerTestOneInput takes apart: the reader, 0 or 1, and
  // the dialect in which the message is then made. The other two readers are reached only through
  // ordinary mutation.
  std::string bytes{static_cast<char>(events ? 0 : 1), static_cast<char>(version)};
  bytes += randomMessage(kinds[random() % kinds.size()], dialects()[version], random);
  // Must come before the copy, as the buffer holds no more than longest bytes; a message may be
  // cut short by it.
  bytes.resize(std::min(bytes.size(), longest));
  std::copy(bytes.begin(), bytes.end(), data);
  return bytes.size();
}
