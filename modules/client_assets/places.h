#pragma once

#include <string>

#include "engine/system/disk_folder.h"
#include "modules/client_assets/sources.h"

// Where installed files lie. Paths are relative to the folder of the install: "data/things/1281/appearances.dat".
namespace qn::client_assets {

/// A version counts as installed only with this file in its folder, so it is written when all else has arrived.
constexpr const char* kIdentifier = "assets.json.sha256";

std::string thingsFolder(int version);
std::string soundsFolder(int version);
std::string identifierPath(int version);
/// With the version in place of "%d".
std::string destinationFor(const std::string& destination, int version);

/// Empty for a path without a folder, and for one that ends in "/".
std::string parentOf(const std::string& path);
std::string fileNameOf(const std::string& path);
/// Neither absolute nor with a ".." in it.
bool staysInside(const std::string& path);
/// Whether a source's prefixes take this path for a packaged file.
bool hasPackagedPrefix(const Descriptor& source, const std::string& path);
/// Whether the client runs or trusts what lies there: no download may add or replace it.
bool isTrusted(const DiskFolder& folder, const std::string& path);

/// Beside the program, or anywhere in the tree.
bool isPresent(const std::string& path);
/// Whether the version has its identifier, its catalogue, and what that names and the client reads.
bool hasModernClientFiles(int version);

}  // namespace qn::client_assets
