#include "modules/gamelib/shown_place.h"

#include <filesystem>

#include "engine/base/text.h"
#include "engine/system/files.h"

namespace qn {

std::string shownPlace(std::string_view path) {
  return fromUtf8(std::filesystem::path(Files::the().written().placeOf(path)).make_preferred().string());
}

}  // namespace qn
