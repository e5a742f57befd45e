#pragma once

#include <map>

#include "modules/client_assets/download.h"

namespace qn::client_assets {

/// Finds a source, installs what it names, and finishes the download. Lists of releases are asked for only once.
void installVersion(Download& download, std::map<std::string, Value>& releases);

// The ways to install from the download's source.

/// File by file, each with its digests.
void installFromManifest(Download& download, Done done);
/// From one archive of the whole version.
void installFromArchive(Download& download, Done done);
/// The further archives that the source's tree lists.
void installPackagedFiles(Download& download, Done done);

}  // namespace qn::client_assets
