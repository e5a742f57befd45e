/*
 * Leads a download from the search for a source to the final check, each step calling the next
 * when its answer arrives. The index at the configured manifestUrl is asked first, then the list
 * of releases. The source found decides between manifest and archive, and its packaged files
 * follow. What the steps share lies in the Download, whose finish() receives the outcome.
 */
#include "modules/client_assets/install.h"

#include "engine/system/files.h"

namespace qn::client_assets {

namespace {

using Releases = std::map<std::string, Value>;
using Found = std::function<void(const std::optional<Descriptor>&, const Failure&)>;

void searchReleases(Download& download, Releases& known, const Found& found) {
  const std::string& address = download.config.releasesUrl;
  if (address.empty()) return found(std::nullopt, std::nullopt);
  if (known.contains(address))
    return found(descriptorInReleases(download.config, download.version, known[address]), std::nullopt);
  // found is copied, since the caller's object may be gone when the answer comes; download and
  // known refer to objects that live longer than this call.
  download.getJson(address, [&, found](const Value& releases, const Failure& failure) {
    if (failure) return found(std::nullopt, failure);
    known[download.config.releasesUrl] = releases;
    // The list is stored by now, so this second call takes the branch above and sends no request.
    // A failed request stores nothing, so the next download asks again.
    searchReleases(download, known, found);
  });
}

void resolveDescriptor(Download& download, Releases& known, const Found& found) {
  if (download.config.manifestUrl.empty()) return searchReleases(download, known, found);
  download.getJson(download.config.manifestUrl, [&, found](const Value& index, const Failure& failure) {
    // An index that fails or lacks the version is no error yet: the releases are tried next.
    const auto source = failure ? std::nullopt : descriptorInIndex(download.config, download.version, index);
    source ? found(source, std::nullopt) : searchReleases(download, known, found);
  });
}

void installDescriptor(Download& download, const Done& done) {
  const Descriptor& source = download.source;
  const bool hasArchive = !source.archiveUrl.empty(), hasManifest = !source.manifestUrl.empty();
  const Done packaged = [&download, done](const Failure& failure) {
    failure ? done(failure) : installPackagedFiles(download, done);
  };
  // Wraps a second way around a first. The second one gets packaged itself, so there is no third
  // attempt. Example: with both addresses, no preference for the archive and the fallback allowed,
  // a failed manifest is logged, the archive is tried, and only its success leads on to the
  // packaged files.
  const auto orElse = [&](void (*otherWay)(Download&, Done), const char* notice) -> Done {
    return [&download, packaged, otherWay, notice](const Failure& failure) {
      if (!failure) return packaged(failure);
      logWarning("{} {}", *failure, notice);
      otherWay(download, packaged);
    };
  };

  if (hasArchive && (source.preferArchive || !hasManifest))
    installFromArchive(download,
                       hasManifest ? orElse(installFromManifest, "Falling back to asset manifest.") : packaged);
  else if (hasManifest && hasArchive && source.fallbackToArchiveOnManifestFailure)
    installFromManifest(download, orElse(installFromArchive, "Trying archive fallback."));
  else if (hasManifest)
    installFromManifest(download, packaged);
  else
    done("No assets source found.");
}

/// When all files have arrived.
Failure complete(const Download& download) {
  const DiskFolder& folder = download.folder;
  const int version = download.version;
  // Comes before the check below, whose message names a digest file among what may be missing.
  if (download.identifier) {
    const std::string path = identifierPath(version);
    if (!folder.write(path, *download.identifier)) return "Unable to write asset hash identifier: " + path;
    logInfo("Asset hash identifier install path: {}.", folder.placeOf(path));
  }
  if (!hasModernClientFiles(version))
    return "Assets were downloaded but the client files are still incomplete. Missing catalog-content.json, "
           "assets.json.sha256, or required catalog files.";

  const std::string marker = thingsFolder(version) + "/.client-assets-complete";
  // The marker is no condition: if it cannot be written, the install still counts.
  if (!isPresent(marker) && !folder.write(marker, fmt::format("client={}\n", version)))
    logWarning("Assets were downloaded but the install marker could not be written.");
  logInfo("Client {} installed at: {}.", download.label, folder.placeOf(thingsFolder(version)));
  if (download.config.installSounds)
    logInfo("Client {} sounds installed at: {}.", download.label, folder.placeOf(soundsFolder(version)));
  if (download.config.installArchiveExtras)
    logInfo("Client {} extra files installed at: {}.", download.label, folder.placeOf("bin"));
  return std::nullopt;
}

}  // namespace

void installVersion(Download& download, Releases& releases) {
  resolveDescriptor(download, releases, [&download](const std::optional<Descriptor>& source, const Failure& failure) {
    // Both may be empty, as when no address is configured; then the general message is used.
    if (!source)
      return download.finish(failure.value_or(fmt::format("No assets source found for client {}.", download.label)));
    download.source = *source;
    // Remove the marker of an earlier, now incomplete install in either folder, so that it does not pass for this
    // one's.
    for (const DiskFolder& folder : {Files::the().work(), Files::the().written()})
      folder.removeFile(identifierPath(download.version));
    installDescriptor(download,
                      [&download](const Failure& failure) { download.finish(failure ? failure : complete(download)); });
  });
}

}  // namespace qn::client_assets
