#pragma once

#include "engine/system/disk_folder.h"

namespace qn::practice {

/// A state of the game: what set-up has made for the practice world. It is there from the first login on.
struct MadeFiles {
  DiskFolder folder;
};

}  // namespace qn::practice
