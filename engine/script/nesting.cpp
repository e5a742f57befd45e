#include "engine/script/nesting.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace qn::lua {

namespace {

constexpr int kDeepest = 64;

std::array<const void*, kDeepest> functions;  // outermost first
int depth = 0;
int runaway = kDeepest;  // where the calls that went too deep began to repeat; kDeepest: none did

/// Where the function first stands among the running ones from this place on; the depth when nowhere.
int placeOf(const void* function, int from) {
  return static_cast<int>(std::find(functions.data() + from, functions.data() + depth, function) - functions.data());
}

}  // namespace

Nesting::Nesting(const void* function) : isCutOff_(runaway < depth && placeOf(function, runaway) < depth) {
  if (isCutOff_) return;
  if (depth == kDeepest) {
    runaway = std::min(runaway, placeOf(function, 0));
    throw std::runtime_error("handlers call each other without end");
  }
  functions[static_cast<std::size_t>(depth++)] = function;
}

Nesting::~Nesting() {
  if (!isCutOff_ && --depth <= runaway) runaway = kDeepest;
}

}  // namespace qn::lua
