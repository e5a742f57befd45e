#include "modules/client_assets/places.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/text.h"
#include "engine/modules/application.h"
#include "engine/system/data.h"
#include "engine/system/files.h"

namespace qn::client_assets {

namespace {

// Downloads may not write into what ./play builds and runs, nor replace another version's identifier.
constexpr const char* kTrustedFolders[] = {"/modules/",   "/mods/",  "/made/",  "/styles/", "/bot/",
                                           "/downloads/", "/build/", "/tools/", "/."};
constexpr const char* kTrustedKinds[] = {
    ".lua", ".qnui", ".qnml", ".qnmod", ".qnpkg", ".qnps",  ".qnfont",         ".html",         ".css",     ".frag",
    ".so",  ".sh",   ".py",   ".cpp",   ".h",     ".cmake", "/cmakelists.txt", "/pictures.txt", kIdentifier};

Value readCatalog(const std::string& path) {
  auto text = Files::the().work().read(path);
  if (!text) text = Files::the().read("/" + path);
  try {
    return jsonDecode(text.value_or("null"));
  } catch (const std::exception&) {
    return {};
  }
}

}  // namespace

std::string thingsFolder(int version) { return fmt::format("data/things/{}", version); }
std::string soundsFolder(int version) { return fmt::format("data/sounds/{}", version); }
std::string identifierPath(int version) { return thingsFolder(version) + "/" + kIdentifier; }

std::string destinationFor(const std::string& destination, int version) {
  return replaceAll(destination, "%d", std::to_string(version));
}

std::string parentOf(const std::string& path) {
  const std::size_t last = path.find_last_of("/\\");
  return last == path.npos || last + 1 == path.size() ? "" : replaceAll(path.substr(0, last), "\\", "/");
}

std::string fileNameOf(const std::string& path) { return path.substr(path.find_last_of("/\\") + 1); }

bool staysInside(const std::string& path) {
  const std::string plain = replaceAll(path, "\\", "/");
  return cleanPath(plain) && !plain.starts_with('/') && std::ranges::count(split(plain, '/'), "..") == 0;
}

bool hasPackagedPrefix(const Descriptor& source, const std::string& path) {
  const auto begins = [&](const std::string& prefix) { return path.starts_with(prefix); };
  return source.packagedFilePrefixes.empty() || std::ranges::any_of(source.packagedFilePrefixes, begins);
}

bool isTrusted(const DiskFolder& folder, const std::string& path) {
  namespace fs = std::filesystem;
  std::string name = toLower(cleanPath(path).value_or(""));
  if (name.starts_with("/data/")) name.erase(0, name.find('/', 1));  // its content is also seen at the top
  if (name.empty() || std::ranges::any_of(kTrustedFolders, [&](const char* top) { return name.starts_with(top); }) ||
      std::ranges::any_of(kTrustedKinds, [&](const char* kind) { return name.ends_with(kind); }))
    return true;
  std::error_code missing;
  const fs::file_status there = fs::status(folder.placeOf(path), missing);
  const bool isProgram = fs::is_regular_file(there) && (there.permissions() & fs::perms::owner_exec) != fs::perms::none;
  return isProgram || folder.placeOf(path) == Application::the().program();
}

bool isPresent(const std::string& path) { return Files::the().work().exists(path) || Files::the().exists("/" + path); }

bool hasModernClientFiles(int version) {
  if (!isPresent(identifierPath(version))) return false;
  const std::string folder = thingsFolder(version) + "/";
  const Value catalog = readCatalog(folder + "catalog-content.json");
  std::vector<std::string> lacking{"appearances", "staticdata", "sprites"};
  for (const Value& entry : catalog.list()) {
    const std::string &type = entry.record().get("type").text(), &file = entry.record().get("file").text();
    if (type != "appearances" && type != "staticdata" && type != "sprites" && type != "proficiencies") continue;
    if (file.empty() || !isPresent(folder + file)) return false;
    std::erase(lacking, type);
  }
  return lacking.empty();
}

}  // namespace qn::client_assets
