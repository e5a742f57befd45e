#include "modules/client_assets/install.h"

namespace qn::client_assets {

namespace {

using Paths = std::shared_ptr<const std::vector<std::string>>;

Paths packagedIn(const Value& listing, const Descriptor& source) {
  std::vector<std::string> paths;
  for (const Value& entry : listing.record().get("tree").list()) {
    const std::string& path = entry.record().get("path").text();
    if (entry.record().get("type").text() == "blob" && isArchiveName(path) && hasPackagedPrefix(source, path) &&
        staysInside(path))
      paths.push_back(path);
  }
  std::ranges::sort(paths);
  return std::make_shared<const std::vector<std::string>>(std::move(paths));
}

/// `which` tells the log what file it is.
Failure extract(const Download& download, const std::string& name, const std::string& path, const std::string& which) {
  const Descriptor& source = download.source;
  const std::string into = joinAddress(destinationFor(source.packagedFilesDestination, source.version), parentOf(path));
  if (download.extract(name, into, "", false, true)) {
    logInfo("Finished packaged file {}.", which);
    logInfo("Packaged file install path: {}.", download.folder.placeOf(into));
    return std::nullopt;
  }
  const std::string message = "Unable to extract downloaded archive: " + into;
  if (source.packagedFilesRequired) return message;
  logWarning("Skipping optional packaged file {} ({}).", which, message);
  return std::nullopt;
}

void installFrom(std::size_t index, Download& download, const Paths& paths, const Done& done) {
  if (index == paths->size()) return done(std::nullopt);
  const std::string path = (*paths)[index], count = fmt::format("{}/{}", index + 1, paths->size());
  const std::string which = fmt::format("{} for client {}: {}", count, download.label, path);
  const std::string detail = fmt::format("Client {} packaged files", download.label);

  logInfo("Downloading packaged file {}.", which);
  download.window().setDownloadBusy("Downloading files", detail);
  const auto arrived = [=, &download](const std::string& name, const std::string&, const Failure& failure) {
    if (failure) return done(failure);
    logInfo("Extracting packaged file {}.", which);
    download.window().setDownloadBusy("Extracting files", detail);
    download.step([=, &download] {
      const Failure broken = extract(download, name, path, which);
      broken ? done(broken) : installFrom(index + 1, download, paths, done);
    });
  };
  download.getFile(joinAddress(download.source.baseUrl, path),
                   fmt::format("packaged-{:04}-{}", index + 1, fileNameOf(path)), arrived, [=, &download](int, int) {
                     download.heartbeat(fmt::format("Packaged file download still in progress ({}): {}.", count, path));
                   });
}

}  // namespace

void installPackagedFiles(Download& download, Done done) {
  const Descriptor& source = download.source;
  if (!source.installPackagedFiles || source.treeUrl.empty() || source.baseUrl.empty()) return done(std::nullopt);
  download.getJson(source.treeUrl, [&, done](const Value& listing, const Failure& failure) {
    if (failure) return done(source.packagedFilesRequired ? failure : std::nullopt);
    installFrom(0, download, packagedIn(listing, source), done);
  });
}

}  // namespace qn::client_assets
