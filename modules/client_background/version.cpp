#include "modules/client_background/version.h"

#include <fmt/format.h>

// BUILD_VERSION, BUILD_REVISION, BUILD_COMMIT, BUILD_DATE, BUILD_COMPILER and BUILD_ARCHITECTURE come from
// CMakeLists.txt.

namespace qn::client_background {

std::string versionText(const std::string& name) {
  return fmt::format("{} {}\nRev  {} ({})\nBuilt on {}\n{} - {}", name, BUILD_VERSION, BUILD_REVISION, BUILD_COMMIT,
                     BUILD_DATE, BUILD_COMPILER, BUILD_ARCHITECTURE);
}

}  // namespace qn::client_background
