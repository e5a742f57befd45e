#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/value.h"

namespace qn::client_assets {

/// What the distribution sets for all versions, and a source may set otherwise for its own.
struct Choices {
  bool preferArchive = true, fallbackToArchiveOnManifestFailure = false;
  bool preferPackedManifestUrls = true, strictManifestSha256 = true;
  bool installSounds = true, installArchiveExtras = true, installPackagedFiles = true, packagedFilesRequired = false;
  std::vector<std::string> archiveExtraPrefixes{"bin"}, packagedFilePrefixes;
  std::string archiveExtrasDestination, packagedFilesDestination;  // "%d" stands for the version
};

/// The addresses of a site that keeps repositories, and the digest of what it sends for a file that it lacks.
struct CodeHost {
  std::string api, archives, raw, repository, notFoundSha256;
};

struct Config : Choices {
  bool enabled = true;
  CodeHost host;
  std::string manifestUrl;  // of an index of versions
  std::string releasesUrl, repository;
  std::string rawBaseUrl;  // its two "%s" stand for the repository and the tag
  int timeout = 30;        // seconds
  int retries = 2;
  bool allowRawFallbackHashMismatch = false, allowMissingPackedRawFallback = true;
  bool installInWorkDir = true;
};

/// Where the data of one version lies. An empty text is one that is not given.
struct Descriptor : Choices {
  int version = 0;
  std::string tag, baseUrl, treeUrl;
  std::string manifestUrl, manifestSha256, manifestSha256Url;
  std::string archiveUrl, archiveSha256, archiveThingsPrefix, archiveSoundsPrefix;
};

/// From what the distribution says now.
Config cloneConfig();
Config configOf(const Value& clientAssets, const CodeHost& host);

/// None for what is no record.
std::optional<Descriptor> normalizeDescriptor(const Config& config, int version, const Value& entry);
std::optional<Descriptor> descriptorInIndex(const Config& config, int version, const Value& index);
std::optional<Descriptor> descriptorInReleases(const Config& config, int version, const Value& releases);

/// The first of these fields that holds a text.
std::string firstText(const Record& record, std::initializer_list<const char*> names);
/// 1281 is "12.81".
std::string versionLabel(int version);
/// A path that is a whole address stays as it is.
std::string joinAddress(const std::string& base, const std::string& path);
bool isArchiveName(std::string_view name);
bool isLzmaName(std::string_view name);

}  // namespace qn::client_assets
