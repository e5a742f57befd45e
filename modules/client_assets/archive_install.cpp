/*
 * Downloads a client archive, checks its hash and unpacks it in a chain of steps: things, the
 * asset identifier, sounds if wanted, then the extras one by one. Each step starts the next from
 * its own end, and `done` is called where the chain stops, with a text on failure or with nothing
 * on success. A failure of the download, the check or the things ends the install; missing sounds
 * or extras do not.
 */
#include "engine/system/archives.h"
#include "modules/client_assets/install.h"

namespace qn::client_assets {

namespace {

/// Takes the parts of a downloaded archive out of it, one in each step.
class ArchiveInstall : public Object {
 public:
  ArchiveInstall(Download& download, std::string name, Done done)
      : download_(download),
        source_(download.source),
        label_(download.label),
        name_(std::move(name)),
        done_(std::move(done)) {
    // The archive of a tag holds all in one folder that bears its name.
    top_ = topFolderOfDownload(name_);
    // A prefix that already begins with the top folder must not have it counted twice. For the top
    // folder `client-1` and the prefix `client-1/things`, `/client-1/things/` is compared with
    // `/client-1/`, and `top_` is cleared. The closing slash keeps `client-10` from matching.
    if ((cleanPath(source_.archiveThingsPrefix).value_or("") + "/").starts_with("/" + top_ + "/")) top_.clear();
  }

  void extractThings() {
    logInfo("Extracting things assets for client {}. This can take a while.", label_);
    announce("assets", [this] {
      const std::string things = thingsFolder(source_.version);
      if (!download_.extract(name_, things, source_.archiveThingsPrefix, true, false, top_))
        return done_("Unable to extract assets from archive.");
      logInfo("Finished extracting things assets for client {}.", label_);
      logInfo("Things install path: {}.", download_.folder.placeOf(things));
      readIdentifier();
      source_.installSounds ? extractSounds() : extractExtras(0);
    });
  }

 private:
  void announce(const std::string& part, std::function<void()> work) {
    download_.window().setDownloadBusy("Extracting files", fmt::format("Client {} {}", label_, part));
    // The reference in the step keeps this object alive until the work has run; nothing else here
    // holds it, and the work itself captures only a bare `this`.
    download_.step([self = Ref<ArchiveInstall>(this), work = std::move(work)] { work(); });
  }

  void readIdentifier() {
    logInfo("Extracting asset hash identifier for client {}.", label_);
    const DiskFolder aside(parentOf(placeOfDownload(name_)));
    // The identifier may lie at the top or under the things prefix; the first one found is kept.
    // It is unpacked beside the download, not into the install.
    for (const std::string& entry : {std::string(kIdentifier), source_.archiveThingsPrefix + "/" + kIdentifier})
      if (!download_.identifier && extractDownload(name_, aside, "", entry, true, {top_}))
        download_.identifier = aside.read(kIdentifier);
  }

  void extractSounds() {
    logInfo("Extracting sound assets for client {}. This can take a while.", label_);
    announce("sounds", [this] {
      const std::string sounds = soundsFolder(source_.version);
      if (download_.extract(name_, sounds, source_.archiveSoundsPrefix, true, false, top_)) {
        logInfo("Finished extracting sound assets for client {}.", label_);
        logInfo("Sound assets install path: {}.", download_.folder.placeOf(sounds));
      } else {
        logWarning("No sound assets were extracted for client {}.", label_);
      }
      extractExtras(0);
    });
  }

  void extractExtras(std::size_t index) {
    // With two prefixes, indexes 0 and 1 are unpacked and index 2 ends the install.
    if (!source_.installArchiveExtras || index == source_.archiveExtraPrefixes.size()) {
      download_.window().setDownloadProgress("Finishing asset install", 100);
      logInfo("Finished archive install for client {}.", label_);
      return done_(std::nullopt);
    }
    const std::string& prefix = source_.archiveExtraPrefixes[index];
    logInfo("Extracting archive extras for client {}: {}. This can take a while.", label_, prefix);
    announce("extras: " + prefix, [this, index, prefix] {
      const std::string into = destinationFor(source_.archiveExtrasDestination, source_.version);
      download_.extract(name_, into, prefix, false, true, top_);
      logInfo("Finished archive extras for client {}: {}.", label_, prefix);
      logInfo("Archive extras install path: {}.", download_.folder.placeOf(into));
      extractExtras(index + 1);
    });
  }

  Download& download_;
  // This refers into `download_`, which has to outlive the install.
  const Descriptor& source_;
  std::string label_, name_, top_;
  Done done_;
};

}  // namespace

void installFromArchive(Download& download, Done done) {
  const std::string& address = download.source.archiveUrl;
  logInfo("Downloading asset archive for client {} from {}.", download.label, address);
  download.window().setDownloadBusy("Downloading files", fmt::format("Client {} archive", download.label));
  const auto arrived = [&download, done](const std::string& name, const std::string& sha256, const Failure& failure) {
    if (failure) return done(failure);
    logInfo("Asset archive download completed for client {}. Verifying archive.", download.label);
    download.window().setDownloadBusy("Verifying downloaded archive", "Client " + download.label);
    // The check comes before any unpacking, so an archive that fails it leaves the installed files
    // untouched.
    if (const Failure wrong = checkDownload(name, download.source.archiveSha256, sha256)) return done(wrong);
    make<ArchiveInstall>(download, name, done)->extractThings();
  };
  // The query is no part of the file name: `a.zip?x=1` is kept as `a.zip`, and an address without
  // a question mark stays whole.
  download.getFile(address, fileNameOf(address.substr(0, address.find('?'))), arrived, [&download](int, int) {
    download.heartbeat(
        "Asset archive download still in progress. The code host gave no reliable total size, so the window shows no "
        "percentage.");
  });
}

}  // namespace qn::client_assets
