/*
 * Finds out whether the game data of a client version is there and, after asking the player, has
 * it downloaded. ensureClientVersion() answers at once when there is nothing to do or nothing can
 * be done; otherwise the answer comes later, through the prompt's buttons and start(). prompts_
 * and download_ are kept so that onTerminate() can close what is still open, and releases_
 * outlives a single download to spare repeated requests.
 */
#include "modules/client_assets/client_assets.h"

#include "engine/base/translate.h"
#include "engine/system/files.h"
#include "modules/client_assets/install.h"

namespace qn {

using namespace client_assets;

MODULE(client_assets, ClientAssets, 450)

namespace {

// Takes a number or a trimmed text and cuts off the fraction, so 1281.9 becomes 1281. The limit is
// checked before the cast, which is undefined for a double beyond the range of int; the negated
// comparison also turns NaN away.
std::optional<int> versionIn(const Value& version) {
  constexpr double kLargest = 1e9;
  const auto number = version.isNumber() ? version.number() : toNumber(trim(version.text()));
  if (!number || !(std::abs(*number) < kLargest)) return std::nullopt;
  return static_cast<int>(*number);
}

}  // namespace

Class& ClientAssets::type() {
  static Class c =
      Class::of<ClientAssets>("ClientAssets", Controller::type())
          .nameSpace()
          .operation("isEnabled", &ClientAssets::isEnabled)
          .operation("isClientVersionInstalled", &ClientAssets::isClientVersionInstalled)
          .operation("getInstalledClientVersions", [](ClientAssets&) { return getInstalledClientVersions(); })
          .operation("ensureClientVersion", &ClientAssets::ensureClientVersion);
  return c;
}

ClientAssets::ClientAssets() = default;
ClientAssets::~ClientAssets() = default;

// Uses Download::destroy() and not finish(), so a waiting callback is not called while the module
// goes down.
void ClientAssets::onTerminate() {
  for (const Weak<MessageBox>& prompt : prompts_)
    if (prompt) prompt->destroy();
  if (isDownloading()) download_->destroy();
}

bool ClientAssets::isEnabled() const { return cloneConfig().enabled; }
bool ClientAssets::isDownloading() const { return download_ && !download_->isDestroyed(); }

bool ClientAssets::isClientVersionInstalled(const Value& version) const {
  const auto number = versionIn(version);
  if (!number) return false;
  if (*number >= kFirstVersion) return hasModernClientFiles(*number);
  const std::string files = "/" + thingsFolder(*number) + "/Quend";
  return Files::the().exists(files + ".dat") && Files::the().exists(files + ".spr");
}

// Names that are no version are left out, not mapped to false; a folder that cannot be listed
// gives an empty map.
std::map<std::string, bool> ClientAssets::getInstalledClientVersions() {
  std::map<std::string, bool> versions;
  for (const std::string& name : Files::the().list("/data/things").value_or(std::vector<std::string>()))
    if (toNumber(name) && versionIn(name)) versions[name] = true;
  return versions;
}

void ClientAssets::ensureClientVersion(const Value& wanted, Callback callback) {
  if (!callback) callback = [](bool, const std::optional<std::string>&) {};
  const auto version = versionIn(wanted);
  if (!version) return callback(false, "Invalid client version.");
  if (!isEnabled() || isClientVersionInstalled(wanted)) return callback(true, std::nullopt);
  if (isDownloading()) return callback(false, "Another asset download is already running.");

  const CodeOwnerScope code(this);
  const BoxAction agree = [this, version = *version, callback](MessageBox& box) {
    // Deferred to an event, so that the box is told to close before the download window opens.
    addEvent(this, [this, version, callback] { start(version, callback); });
    box.ok();
  };
  const BoxAction decline = [this, callback](MessageBox& box) {
    addEvent(this, [callback] { callback(false, tr("Assets are required for this client version.")); });
    box.cancel();
  };
  const Ref<MessageBox> prompt = displayGeneralBox(
      tr("Missing Assets"), tr("Assets for client %s are not installed.\nDownload them now?", versionLabel(*version)),
      {{tr("Cancel"), decline}, {tr("Download"), agree}}, agree, decline);
  // Drops the prompts that are gone, or the list would grow with each question.
  std::erase_if(prompts_, [](const Weak<MessageBox>& open) { return !open; });
  prompts_.emplace_back(prompt);
}

void ClientAssets::start(int version, const Callback& callback) {
  if (isDownloading()) return;
  logInfo("Starting asset download for client {}.", versionLabel(version));
  download_ =
      make<Download>(version, cloneConfig(), [callback](const Failure& failure) { callback(!failure, failure); });
  installVersion(*download_, releases_);
}

}  // namespace qn
