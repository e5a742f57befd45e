/*
 * Installs a version file by file. The manifest is fetched and its digest compared, then
 * ManifestInstall walks the entries: goOn() finds the next one that is wanted, fetch() requests
 * it, and receive() checks and installs it before it returns to goOn(). plans_ holds the forms
 * still left for the present entry; the front one is tried, and fallBack() drops it for the next.
 * When the last form fails, the whole install ends with that failure.
 */
#include "engine/base/held_clock.h"
#include "engine/system/archives.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "modules/client_assets/install.h"
#include "modules/client_assets/manifest_plans.h"

namespace qn::client_assets {

namespace {

bool isPacked(const Plan& plan) { return isLzmaName(plan.source) || isArchiveName(plan.source); }

/// Goes through the entries of a manifest, one after the other.
class ManifestInstall : public Object {
 public:
  ManifestInstall(Download& download, Value files, Done done)
      : download_(download), files_(std::move(files)), done_(std::move(done)) {}

  /// Advances to the next entry that is not installed yet. Yields now and then, so that frames are still drawn.
  void goOn() {
    constexpr std::int64_t kLongestTurn = 10'000;  // microseconds
    const std::int64_t began = realMicros();
    while (index_ < files_.list().size()) {
      plans_ = plansFor(download_.config, download_.source, files_.list()[index_++].record());
      // Only the first plan decides whether the entry is wanted; an entry without plans is passed
      // over.
      if (!plans_.empty() && isWanted(plans_.front())) return fetch(download_.config.retries);
      // A wanted file ends the turn by itself, as the reply continues the walk. Entries that need
      // no download stay in this loop, which hands over to an event after 10 ms.
      if (realMicros() - began < kLongestTurn) continue;
      showProgress(100);
      return download_.step([self = Ref<ManifestInstall>(this)] { self->goOn(); }, 0);
    }
    done_(std::nullopt);
  }

 private:
  // Without a digest a file cannot be recognised as already in place, so it is fetched each time.
  bool isWanted(const Plan& plan) const {
    return download_.mayWrite(plan.target, plan.isPackaged) &&
           (plan.fileSha256.empty() || Files::the().sha256Of("/" + plan.target) != plan.fileSha256);
  }

  void showProgress(int filePercent) {
    download_.window().setDownloadProgress("Downloading assets for client " + download_.label,
                                           overallProgress(index_, files_.list().size(), filePercent));
  }

  void fetch(int retries) {
    const Plan& plan = plans_.front();
    showProgress(0);
    // This Ref keeps the object alive during the request, since nobody else needs to hold it; the
    // progress callback below has only a plain pointer and relies on that.
    const auto arrived = [self = Ref<ManifestInstall>(this), retries](
                             const std::string& name, const std::string& sha256, const Failure& failure) {
      if (!failure) return self->receive(name, sha256);
      // With retries at 2, one form is requested up to three times.
      retries > 0 ? self->fetch(retries - 1) : self->giveUp(*failure);
    };
    // The number keeps entries with equal file names apart: the seventh entry's download starts
    // with 0007-.
    download_.getFile(plan.address, fmt::format("{:04}-{}", index_, fileNameOf(plan.source)), arrived,
                      [this](int percent, int) { showProgress(percent); });
  }

  void giveUp(const std::string& failure) {
    if (plans_.size() == 1) return done_(failure);
    // A failure is only a text, so whether the file is missing has to be read from its words.
    fallBack(fmt::format("Download failed for {}: {}.", plans_.front().source, failure),
             containsIgnoringCase(failure, "404") || containsIgnoringCase(failure, "not found"));
  }

  /// To the entry's other form, when it has one.
  void fallBack(const std::string& failure, bool isMissing) {
    if (plans_.size() == 1) return done_(failure);
    // Must come before the erase, which moves plans_[1] to the front. With the reason set,
    // excuses() can let a wrong digest pass for the raw form.
    if (isMissing && download_.config.allowMissingPackedRawFallback && isPacked(plans_[0]) && !isPacked(plans_[1]))
      plans_[1].mismatchReason = "the packed asset is missing and allowMissingPackedRawFallback is enabled";
    plans_.erase(plans_.begin());
    logWarning("{} Trying {}.", failure, plans_.front().source);
    fetch(download_.config.retries);
  }

  void receive(const std::string& name, const std::string& sha256) {
    const Failure wrong = checkDownload(name, plans_.front().downloadSha256, sha256);
    // While another form is left, a wrong digest leads straight to it; only the last form may be
    // excused. The same form is not requested again, since retries are for failed requests.
    if (wrong && (plans_.size() > 1 || !excuses(*wrong, sha256))) return fallBack(*wrong, isNotFound(sha256));
    const Failure failure = install(name, plans_.front());
    failure ? fallBack(*failure, false) : goOn();
  }

  Failure install(const std::string& name, const Plan& plan) const {
    const bool isExtracted = plan.action == Plan::Action::Extract;
    if (isExtracted && !download_.extract(name, plan.folder, plan.entryPrefix, plan.stripsPrefix, plan.isPackaged))
      return "Unable to extract downloaded archive: " + plan.folder;
    if (!isExtracted && !writeDownload(name, download_.folder, plan.target, plan.action == Plan::Action::Decompress))
      return "Unable to write downloaded asset: " + plan.target;

    // This digest is compared with the file as installed, because the one of the download says
    // nothing about the result of unpacking.
    if (plan.fileSha256.empty()) return std::nullopt;
    const std::string actual = checksumOfFile(download_.folder.placeOf(plan.target));
    if (actual == plan.fileSha256) return std::nullopt;
    const std::string wrong =
        fmt::format("Invalid installed SHA-256 for {}. Expected {}, got {}.", plan.target, plan.fileSha256, actual);
    if (excuses(wrong, actual)) return std::nullopt;
    download_.folder.removeFile(plan.target);
    return wrong;
  }

  bool isNotFound(const std::string& sha256) const { return sha256 == download_.config.host.notFoundSha256; }

  /// Whether the present plan lets a wrong digest pass; then that is logged.
  bool excuses(const std::string& wrong, const std::string& sha256) const {
    const std::string& reason = plans_.front().mismatchReason;
    // A reply with the digest notFoundSha256 stands for a missing file, so no reason excuses it.
    if (reason.empty() || isNotFound(sha256)) return false;
    logWarning("{} Continuing because {}.", wrong, reason);
    return true;
  }

  Download& download_;
  Value files_;
  Done done_;
  std::size_t index_ = 0;    // of the present entry, from 1
  std::vector<Plan> plans_;  // that are left for it
};

/// None when the text is no manifest.
Value filesOf(const std::string& manifest) {
  // Whatever decoding throws becomes an empty Value, which accept() then turns down as no list.
  try {
    return jsonDecode(manifest).record().get("files");
  } catch (const std::exception&) {
    return {};
  }
}

void accept(Download& download, const std::string& manifest, const std::string& expected, const Done& done) {
  const std::string actual = sha256(manifest);
  if (!expected.empty() && expected != actual) {
    const std::string wrong = fmt::format("Invalid assets manifest SHA-256 for {}. Expected {}, got {}.",
                                          download.source.manifestUrl, expected, actual);
    if (download.source.strictManifestSha256) return done(wrong);
    logWarning("{} Continuing because strictManifestSha256 is disabled.", wrong);
  }
  Value files = filesOf(manifest);
  if (!files.isList()) return done("Invalid assets manifest.");
  // The digest of the text that was received, even where another was expected. It waits in the
  // download until complete() writes it.
  download.identifier = actual + "\n";
  make<ManifestInstall>(download, std::move(files), done)->goOn();
}

}  // namespace

void installFromManifest(Download& download, Done done) {
  download.window().setDownloadProgress("Fetching assets manifest for client " + download.label, 0);
  download.getText(download.source.manifestUrl, [&download, done](const std::string& manifest, const Failure& failure) {
    const Descriptor& source = download.source;
    if (failure) return done(failure);
    // A digest in the source itself goes before one that would have to be fetched.
    if (!source.manifestSha256.empty() || source.manifestSha256Url.empty())
      return accept(download, manifest, source.manifestSha256, done);
    download.getText(source.manifestSha256Url,
                     [&download, manifest, done](const std::string& digest, const Failure& missing) {
                       accept(download, manifest, missing ? "" : std::string(trim(digest)), done);
                     });
  });
}

}  // namespace qn::client_assets
