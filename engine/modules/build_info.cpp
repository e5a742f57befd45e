#include "engine/modules/build_info.h"

namespace qn {

const BuildInfo& buildInfo() {
  // These come from CMakeLists.txt.
  static constexpr BuildInfo info{BUILD_VERSION, BUILD_REVISION, BUILD_COMMIT,
                                  BUILD_DATE,    BUILD_COMPILER, BUILD_ARCHITECTURE};
  return info;
}

}  // namespace qn
