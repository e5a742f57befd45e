#include "engine/script/recursion_guard.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace qn::lua {

namespace {

constexpr int kDeepest = 64;

std::array<const void*, kDeepest> functions;  // outermost first
int depth = 0;
int runaway = kDeepest;  // the depth at which a runaway recursion began; kDeepest: there is none

/// The function's first index in the call stack from `from` on; the stack's depth when it is not there.
int placeOf(const void* function, int from) {
  return static_cast<int>(std::find(functions.data() + from, functions.data() + depth, function) - functions.data());
}

}  // namespace

RecursionGuard::RecursionGuard(const void* function)
    : isCutOff_(runaway < depth && placeOf(function, runaway) < depth) {
  if (isCutOff_) return;
  if (depth == kDeepest) {
    runaway = std::min(runaway, placeOf(function, 0));
    throw std::runtime_error("handlers call each other without end");
  }
  functions[static_cast<std::size_t>(depth++)] = function;
}

RecursionGuard::~RecursionGuard() {
  if (!isCutOff_ && --depth <= runaway) runaway = kDeepest;
}

}  // namespace qn::lua
