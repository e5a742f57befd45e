/*
 * Finds layouts and style definitions in the virtual file tree, and writes an edited layout back
 * to the work folder. persistText first has workDirWritePath turn the virtual path into one
 * relative to that folder, then uses this for the backup and the text. A refusal comes back as a
 * message in the result.
 */
#include "modules/dev_qnui/layout_files.h"

#include "engine/modules/application.h"
#include "engine/system/files.h"
#include "modules/dev_qnui/names.h"

namespace qn::dev_qnui {

namespace {
constexpr std::string_view kExtension = ".qnui";
}

std::string normalizePath(std::string_view text) {
  const std::string path = cleanPath(trim(text)).value_or("/");
  if (path == "/") return {};
  // "/x.qnui" stays as it is, while "/x.txt" becomes "/x.txt.qnui".
  return path.ends_with(kExtension) ? path : path + std::string(kExtension);
}

std::string screenIdFromPath(std::string_view path) {
  std::string id;
  // A path without the extension gives "newScreen", whatever its name. Without a slash rfind gives
  // npos, and adding 1 makes that 0, so the whole name is used.
  if (path.ends_with(kExtension)) {
    path.remove_suffix(kExtension.size());
    for (char c : path.substr(path.rfind('/') + 1))
      if (isAsciiLetter(c) || isAsciiDigit(c)) id += c;
  }
  return id.empty() ? "newScreen" : id;
}

std::vector<std::string> collectQnuiFiles() {
  // The root also holds the build's folders, and each module once more: only the layouts directly in it count.
  std::vector<std::string> paths;
  for (const std::string& name : Files::the().list("/").value_or(std::vector<std::string>()))
    paths.push_back("/" + name);
  for (const char* folder : {"/modules", "/mods", "/styles"})
    std::ranges::move(Files::the().listFiles(folder), std::back_inserter(paths));
  std::erase_if(paths, [](const std::string& path) { return !path.ends_with(kExtension); });
  std::ranges::sort(paths);
  return paths;
}

std::vector<StyleFile> readStyleFiles(const std::string& folder) {
  std::vector<StyleFile> files;
  for (const std::string& path : Files::the().listFiles(folder)) {
    if (!path.ends_with(kExtension)) continue;
    // A file that cannot be read is parsed as an empty text.
    Qnml document = Qnml::parse(Files::the().read(path).value_or(""));
    if (!document.styleDefs().empty()) files.push_back({path, std::move(document)});
  }
  return files;
}

WriteResult workDirWritePath(const std::string& virtualPath) {
  const Files& files = Files::the();
  // A new file cannot be located itself, so its folder is asked for: "/mods/a/new.qnui" asks for
  // "/mods/a", and "/new.qnui" for an empty path, the root.
  const std::string asked = files.exists(virtualPath) ? virtualPath : virtualPath.substr(0, virtualPath.rfind('/'));
  // The player's write folder comes first in the tree, and has a "/" too.
  const bool isNewInWorkFolder = asked != virtualPath && (asked.empty() || files.work().exists(asked));
  const std::string provider = isNewInWorkFolder ? files.workFolder() : files.diskFolderOf(asked);
  if (provider.empty() || files.workFolder().empty()) return {{}, "could not locate the file on disk"};
  const std::string folder = DiskFolder(provider).place();
  if (!folder.starts_with(files.workFolder()))
    return {{}, fmt::format("file is outside the project directory ({})", fromUtf8(provider))};
  // The virtual path loses its leading slash, so the folder must end in one: "data/" and
  // "/styles/a.qnui" give "data/styles/a.qnui".
  return {fromUtf8(folder.substr(files.workFolder().size())) + virtualPath.substr(1)};
}

WriteResult persistText(const std::string& virtualPath, const std::string& text,
                        const std::optional<std::string>& backup) {
  const auto [path, failure] = workDirWritePath(virtualPath);
  const DiskFolder& work = Files::the().work();
  if (failure) return {{}, "cannot write: " + *failure};
  if (Application::the().isHeldOpen()) return {{}, "cannot write: the program is under test"};
  // The backup comes before the text, so a failure here leaves the file untouched.
  if (backup && !work.write(path + ".bak", *backup))
    return {{}, "could not write the .bak backup; nothing was changed"};
  const std::string original = backup ? " - the original is at " + path + ".bak" : "";
  if (!work.write(path, text)) return {{}, "the write failed" + original};
  // Read through the virtual path and not the written one, this also notices when another folder's
  // file is found in its place.
  if (Files::the().read(virtualPath) != text)
    return {{}, fmt::format("wrote to {}, but the file read back does not match{}", path, original)};
  return {path};
}

}  // namespace qn::dev_qnui
