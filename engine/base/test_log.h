#pragma once

#include <string>

// A warning or error in the log fails a test, unless the test expects a part of its text, at any time before it ends.
namespace qn {

/// At least one such line must come.
void expectLog(std::string part);
/// Such lines may come. The empty text allows all, for tests that feed nonsense.
void allowLog(std::string part);

/// For what runs the tests: begins to watch the log.
void watchLog();
/// What was wrong since the last call, a line for each; empty when all is well. Forgets what was expected.
std::string takeLogFaults();

}  // namespace qn
