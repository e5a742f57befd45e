#include "modules/client_assets/manifest_plans.h"

#include <algorithm>

#include "modules/client_assets/places.h"

namespace qn::client_assets {

namespace {

using Action = Plan::Action;

/// What both forms have in common: where the entry goes.
std::optional<Plan> place(const Descriptor& source, const Record& entry, const std::string& path) {
  constexpr std::string_view kThings = "assets/", kSounds = "sounds/";
  Plan plan;
  std::string top, rest = path;
  if (path.starts_with(kThings)) {
    top = thingsFolder(source.version);
    rest = path.substr(kThings.size());
  } else if (path.starts_with(kSounds) && source.installSounds) {
    top = soundsFolder(source.version);
    rest = path.substr(kSounds.size());
  } else if (source.installPackagedFiles && (isArchiveName(path) || isArchiveName(entry.get("url").text())) &&
             hasPackagedPrefix(source, path)) {
    top = destinationFor(source.packagedFilesDestination, source.version);
    plan.isPackaged = true;
  } else {
    return std::nullopt;
  }
  if (rest.empty() || !staysInside(rest)) return std::nullopt;
  plan.target = joinAddress(top, rest);
  plan.folder = joinAddress(top, parentOf(rest));
  plan.entryPrefix = firstText(entry, {"archiveEntryPrefix", "archivePrefix"});
  plan.stripsPrefix = entry.get("stripArchivePrefix") == Value(true);
  return plan;
}

bool mayUnpack(const Record& entry) { return entry.get("unpack") != Value(false); }

Plan packedForm(Plan plan, const Record& entry, const std::string& path) {
  plan.source = entry.get("url").text();
  plan.downloadSha256 = plan.fileSha256 = entry.get("packedhash").text();
  if (isArchiveName(plan.source)) {
    plan.action = Action::Extract;
    plan.fileSha256 = isArchiveName(path) ? "" : entry.get("unpackedhash").text();
  } else if (plan.source.ends_with(".lzma") && mayUnpack(entry)) {
    plan.action = Action::Decompress;
    plan.fileSha256 = entry.get("unpackedhash").text();
  }
  return plan;
}

Plan plainForm(Plan plan, const Record& entry, const std::string& path) {
  plan.source = path;
  if (isArchiveName(path)) {
    plan.action = Action::Extract;
    plan.downloadSha256 = firstText(entry, {"packedhash", "unpackedhash"});
  } else {
    plan.downloadSha256 = plan.fileSha256 =
        mayUnpack(entry) ? firstText(entry, {"unpackedhash", "packedhash"}) : firstText(entry, {"packedhash"});
  }
  return plan;
}

}  // namespace

std::vector<Plan> plansFor(const Config& config, const Descriptor& source, const Record& entry) {
  const std::string path = firstText(entry, {"localfile", "file", "path"}), &packed = entry.get("url").text();
  const std::optional<Plan> placed = place(source, entry, path);
  if (!placed) return {};

  std::vector<Plan> plans{plainForm(*placed, entry, path)};
  if (!packed.empty())
    plans.insert(source.preferPackedManifestUrls ? plans.begin() : plans.end(), packedForm(*placed, entry, path));
  if (packed == path) plans.resize(1);
  for (Plan& plan : plans) {
    plan.address = joinAddress(source.baseUrl, plan.source);
    if (config.allowRawFallbackHashMismatch && plan.action != Action::Extract && !isLzmaName(plan.source))
      plan.mismatchReason = "allowRawFallbackHashMismatch is enabled";
  }
  return plans;
}

int overallProgress(std::size_t index, std::size_t count, int filePercent) {
  const std::size_t done = (std::max<std::size_t>(index, 1) - 1) * 100 + std::clamp(filePercent, 0, 100);
  return static_cast<int>(std::min<std::size_t>(done / std::max<std::size_t>(count, 1), 100));
}

}  // namespace qn::client_assets
