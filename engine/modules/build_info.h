#pragma once

namespace qn {

/// Which program this is, as of the last time that CMake ran.
struct BuildInfo {
  const char *version, *revision, *commit, *date, *compiler, *architecture;
};
const BuildInfo& buildInfo();

}  // namespace qn
