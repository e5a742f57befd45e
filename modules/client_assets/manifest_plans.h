#pragma once

#include "modules/client_assets/sources.h"

namespace qn::client_assets {

/// One way to get a file of a manifest. A digest that is empty is not tested.
struct Plan {
  enum class Action { Write, Decompress, Extract };

  std::string source, address;
  Action action = Action::Write;
  std::string downloadSha256, fileSha256;
  std::string target;  // the file that it gives
  bool isPackaged = false;
  std::string folder, entryPrefix;  // of an extraction
  bool stripsPrefix = false;
  std::string mismatchReason;  // why another digest will do; empty: none will
};

/// The form to try first, and the other one when there are two. None for an entry that is not to be installed.
std::vector<Plan> plansFor(const Config& config, const Descriptor& source, const Record& entry);

/// The percentage of all, while file number `index` (from 1) has come this far.
int overallProgress(std::size_t index, std::size_t count, int filePercent);

}  // namespace qn::client_assets
