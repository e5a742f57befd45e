#include "engine/view/map_options.h"

#include "engine/view/passing.h"

namespace qn {

MapOptions& MapOptions::options() {
  static MapOptions options;
  return options;
}

void MapOptions::tellViews() { Passing::the().shown(); }

}  // namespace qn
