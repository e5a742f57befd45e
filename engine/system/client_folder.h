#pragma once

#include "engine/system/disk_folder.h"

namespace qn {

/// A folder of this client alone, for as long as it runs: the player's others never see what it works at there. Its
/// files are the first in the tree, and can be moved into the write folder in one step.
const DiskFolder& clientFolder();

}  // namespace qn
