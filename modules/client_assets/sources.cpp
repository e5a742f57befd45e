#include "modules/client_assets/sources.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/modules/application.h"

namespace qn::client_assets {

namespace {

// Each takes a field that is of its kind, and leaves the default for any other.
void take(const Value& field, bool& flag) {
  if (field.isFlag()) flag = field.flag();
}
void take(const Value& field, int& number) {
  if (field.isNumber()) number = static_cast<int>(std::clamp(field.number(), 0.0, 1e6));
}
void take(const Value& field, std::string& text) {
  if (field.isText()) text = field.text();
}
void take(const Value& field, std::vector<std::string>& texts) {
  if (field.isText()) texts = {field.text()};
  if (!field.isList()) return;
  texts.clear();
  for (const Value& text : field.list())
    if (text.isText()) texts.push_back(text.text());
}

void takeChoices(const Record& record, Choices& choices) {
  take(record.get("preferArchive"), choices.preferArchive);
  take(record.get("fallbackToArchiveOnManifestFailure"), choices.fallbackToArchiveOnManifestFailure);
  take(record.get("preferPackedManifestUrls"), choices.preferPackedManifestUrls);
  take(record.get("strictManifestSha256"), choices.strictManifestSha256);
  take(record.get("installSounds"), choices.installSounds);
  take(record.get("installArchiveExtras"), choices.installArchiveExtras);
  take(record.get("installPackagedFiles"), choices.installPackagedFiles);
  take(record.get("packagedFilesRequired"), choices.packagedFilesRequired);
  take(record.get("archiveExtraPrefixes"), choices.archiveExtraPrefixes);
  take(record.get("packagedFilePrefixes"), choices.packagedFilePrefixes);
  take(record.get("archiveExtrasDestination"), choices.archiveExtrasDestination);
  take(record.get("packagedFilesDestination"), choices.packagedFilesDestination);
}

std::string baseUrlOf(const Config& config, const std::string& tag) {
  std::string address = config.rawBaseUrl;
  std::size_t slot = 0;
  for (const std::string& filling : {config.repository, tag}) {
    slot = address.find("%s", slot);
    if (slot == address.npos) break;
    address.replace(slot, 2, filling);
    slot += filling.size();
  }
  return address;
}

bool holds(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

bool isForMac(const std::string& name) {
  if (name.ends_with(".app.zip") || holds(name, "macos")) return true;
  const auto isLetterAt = [&](std::size_t at) { return at < name.size() && name[at] >= 'a' && name[at] <= 'z'; };
  for (std::size_t at = name.find("mac"); at != name.npos; at = name.find("mac", at + 1))
    if ((at == 0 || !isLetterAt(at - 1)) && !isLetterAt(at + 3)) return true;
  return false;
}

/// The address of the release's file that is most likely the data of this version; empty when none can be.
std::string bestArchive(const List& assets, const std::string& tag, const std::string& label) {
  std::string best;
  int bestScore = 0;
  for (const Value& asset : assets) {
    const std::string name = toLower(asset.record().get("name").text());
    const std::string& address = asset.record().get("browser_download_url").text();
    const int named = 4 * holds(name, toLower(tag)) + 2 * holds(name, label);
    if (address.empty() || !isArchiveName(name) || isForMac(name) || named == 0) continue;
    const int score = named + holds(name, "client") - (holds(name, "original") || holds(name, "linux"));
    if (score <= bestScore) continue;
    bestScore = score;
    best = address;
  }
  return best;
}

}  // namespace

Config cloneConfig() {
  const auto setting = [](const char* name) { return Application::the().setting("codeHost", name); };
  return configOf(
      Application::the().services().get("clientAssets").plain(),
      {setting("api"), setting("archives"), setting("raw"), setting("repository"), setting("notFoundSha256")});
}

Config configOf(const Value& clientAssets, const CodeHost& host) {
  Config config;
  config.host = host;
  config.repository = host.repository;
  config.rawBaseUrl = host.raw + "/%s/%s/";
  take(clientAssets, config.enabled);
  if (!config.enabled) return config;
  take(clientAssets, config.manifestUrl);

  const Record& record = clientAssets.record();
  takeChoices(record, config);
  take(record.get("enabled"), config.enabled);
  take(record.get("manifestUrl"), config.manifestUrl);
  take(record.get("releasesUrl"), config.releasesUrl);
  take(record.get("repository"), config.repository);
  take(record.get("rawBaseUrl"), config.rawBaseUrl);
  take(record.get("timeout"), config.timeout);
  take(record.get("retries"), config.retries);
  take(record.get("allowRawFallbackHashMismatch"), config.allowRawFallbackHashMismatch);
  take(record.get("allowMissingPackedRawFallback"), config.allowMissingPackedRawFallback);
  take(record.get("installInWorkDir"), config.installInWorkDir);
  if (config.releasesUrl.empty() && !config.repository.empty())
    config.releasesUrl = fmt::format("{}/repos/{}/releases?per_page=100", host.api, config.repository);
  return config;
}

std::optional<Descriptor> normalizeDescriptor(const Config& config, int version, const Value& entry) {
  if (!entry.isRecord()) return std::nullopt;
  const Record &record = entry.record(), &archive = record.get("archive").record();
  Descriptor source{config, version};
  takeChoices(record, source);
  source.strictManifestSha256 |= config.strictManifestSha256;
  source.tag = firstText(record, {"tag"});
  source.baseUrl = firstText(record, {"baseUrl", "rawBaseUrl"});
  source.treeUrl = firstText(record, {"treeUrl", "packagedFilesUrl"});
  source.manifestUrl = firstText(record, {"manifestUrl", "manifest", "assetsManifest"});
  source.manifestSha256 = firstText(record, {"manifestSha256", "assetsManifestSha256"});
  source.manifestSha256Url = firstText(record, {"manifestSha256Url", "assetsManifestSha256Url"});

  source.archiveUrl = firstText(record, {"archiveUrl", "zipUrl", "packageUrl"});
  source.archiveSha256 = firstText(record, {"archiveSha256"});
  source.archiveThingsPrefix = "assets";
  source.archiveSoundsPrefix = "sounds";
  take(record.get("archiveThingsPrefix"), source.archiveThingsPrefix);
  take(record.get("archiveSoundsPrefix"), source.archiveSoundsPrefix);
  take(archive.get("url"), source.archiveUrl);
  take(archive.get("sha256"), source.archiveSha256);
  take(archive.get("thingsPrefix"), source.archiveThingsPrefix);
  take(archive.get("soundsPrefix"), source.archiveSoundsPrefix);

  if (source.tag.empty() || config.repository.empty()) return source;
  if (source.baseUrl.empty()) source.baseUrl = baseUrlOf(config, source.tag);
  if (source.treeUrl.empty())
    source.treeUrl =
        fmt::format("{}/repos/{}/git/trees/{}?recursive=1", config.host.api, config.repository, source.tag);
  return source;
}

std::optional<Descriptor> descriptorInIndex(const Config& config, int version, const Value& index) {
  const Value& versions = index.record().get("versions");
  return normalizeDescriptor(config, version,
                             (versions.isRecord() ? versions : index).record().get(std::to_string(version)));
}

std::optional<Descriptor> descriptorInReleases(const Config& config, int version, const Value& releases) {
  const std::string label = versionLabel(version);
  const auto found = std::ranges::find_if(releases.list(), [&](const Value& release) {
    return holds(release.record().get("tag_name").text(), label) || holds(release.record().get("name").text(), label);
  });
  if (found == releases.list().end()) return std::nullopt;
  const std::string& tag = found->record().get("tag_name").text();
  if (tag.empty()) return std::nullopt;

  std::string archive = bestArchive(found->record().get("assets").list(), tag, label);
  if (archive.empty()) archive = fmt::format("{}/{}/zip/refs/tags/{}", config.host.archives, config.repository, tag);
  const std::string base = baseUrlOf(config, tag);
  return normalizeDescriptor(config, version,
                             Record{{"tag", tag},
                                    {"baseUrl", base},
                                    {"manifestUrl", base + "assets.json"},
                                    {"manifestSha256Url", base + "assets.json.sha256"},
                                    {"archiveUrl", archive}});
}

std::string firstText(const Record& record, std::initializer_list<const char*> names) {
  for (const char* name : names)
    if (record.get(name).isText()) return record.get(name).text();
  return "";
}

std::string versionLabel(int version) { return fmt::format("{}.{:02}", version / 100, version % 100); }

std::string joinAddress(const std::string& base, const std::string& path) {
  if (base.empty() || path.starts_with("http://") || path.starts_with("https://")) return path;
  return base + (base.ends_with('/') ? "" : "/") + path.substr(std::min(path.find_first_not_of('/'), path.size()));
}

bool isArchiveName(std::string_view name) { return toLower(name).ends_with(".zip") || toLower(name).ends_with(".rar"); }
bool isLzmaName(std::string_view name) { return toLower(name).ends_with(".lzma"); }

}  // namespace qn::client_assets
