/*
 * Joins disk folders and packages into one tree, from which programs read, and sends writes to a
 * single folder on disk. Paths are cleaned and turned into UTF-8 first; then FileTree is asked,
 * and PhysicsFS only for what no disk folder has, so a file on disk hides a packed one. The work
 * folder must be set before packages are mounted, since the program's own folders are derived from
 * it.
 */
#include "engine/system/files.h"

#include <physfs.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <set>

#include "engine/base/log.h"
#include "engine/base/signal.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/file_head.h"
#include "engine/system/file_tree.h"
#include "engine/system/large_file.h"
#include "engine/system/write_failure.h"

namespace qn {

namespace fs = std::filesystem;

namespace {

const char* lastError() { return PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()); }

// Folders on disk are searched by FileTree, packages by PhysicsFS.

/// The path in the form of both. One that leads outside the tree becomes a path that never exists.
std::string treePath(std::string_view path) {
  const auto clean = cleanPath(path);
  // The substitute does not begin with "/", so FileTree finds nothing for it, and PhysicsFS
  // refuses it as a name.
  return clean ? toUtf8(*clean) : "..";
}

/// Where programs keep what belongs to the user.
fs::path userDataFolder() {
  // A relative value is ignored, as it would depend on the current folder. HOME is treated alike,
  // with the user database and then "/tmp" to fall back on.
  if (const char* folder = std::getenv("XDG_DATA_HOME"); folder && folder[0] == '/') return folder;
  const char* home = std::getenv("HOME");
  if (!home || home[0] != '/') {
    const passwd* user = ::getpwuid(::getuid());
    home = user ? user->pw_dir : "/tmp";
  }
  return fs::path(home) / ".local/share";
}

}  // namespace

Class& Files::type() {
  static Class c = Class::of<Files>("Files", Object::type())
                       .nameSpace()
                       .operation("workFolder", &Files::workFolder)
                       .operation("writeFolder", &Files::writeFolder)
                       .operation("exists", &Files::exists)
                       .operation("isFolder", &Files::isFolder)
                       .operation("read", &Files::read)
                       .operation("write", &Files::write)
                       .operation("makeFolder", &Files::makeFolder)
                       .operation("removeFile", &Files::removeFile)
                       .operation("removeFolder", &Files::removeFolder)
                       .operation("list", &Files::list)
                       .operation("listFiles", &Files::listFiles)
                       .operation("modificationTime", &Files::modificationTime)
                       .operation("sha256Of", &Files::sha256Of)
                       .operation("resolve", &Files::resolve);
  return c;
}

Files& Files::the() {
  // Never freed: settings are still written while the program ends.
  static auto* files = new Ref<Files>([] {
    // PhysicsFS is set up before the first Files exists, so whoever comes through the() can use
    // it.
    if (!PHYSFS_init(nullptr)) fatal("No files can be read: {}", lastError());
    return make<Files>();
  }());
  return **files;
}

std::vector<std::string> Files::ownFolders() const {
  std::vector<std::string> folders;
  // The order is the order of search: the work folder, its "data", "modules" and "mods", then the
  // same four below "made".
  for (const char* root : {"", "made/"})
    for (const char* folder : {"", "data/", "modules/", "mods/"}) folders.push_back(workFolder() + root + folder);
  return folders;
}

void Files::setWorkFolder(std::string place) {
  // This must come first, since ownFolders builds on it. Folders that do not exist at this moment
  // are not added, and stay out of the tree if they appear later.
  work_ = DiskFolder(std::move(place));
  for (const std::string& folder : ownFolders()) FileTree::the().add(folder);
}

bool Files::setWriteFolder(const std::string& name) {
  const auto clean = cleanPath(name);
  // A name that cleans to "/" is refused, or the user's whole data folder would become the write
  // folder.
  return clean && *clean != "/" && setWriteFolderAt(userDataFolder().string() + toUtf8(*clean));
}

bool Files::setWriteFolderAt(std::string place) {
  const DiskFolder folder(std::move(place));
  std::error_code failed;
  // Only a folder that was newly created is closed to other users; one that existed keeps its
  // rights.
  if (fs::create_directories(folder.place(), failed)) fs::permissions(folder.place(), fs::perms::owner_all, failed);
  if (!writeFolder().empty()) FileTree::the().remove(writeFolder());
  // The new folder goes to the front, so that what the program writes is found before anything
  // else of the same path. If it cannot be added, the old one is put back there, and written_
  // still names it.
  if (!FileTree::the().add(folder.place(), true)) {
    // No error may have been given although the folder is missing from the tree, and the report
    // needs one.
    reportWriteFailure(folder.place(), failed ? failed : std::make_error_code(std::errc::not_a_directory));
    if (!writeFolder().empty()) FileTree::the().add(writeFolder(), true);
    return false;
  }
  written_ = folder;
  return true;
}

bool Files::mount(const std::string& diskFolder) { return FileTree::the().add(diskFolder); }

void Files::mountPackages(std::string_view extension) {
  std::vector<std::string> packages;
  for (const std::string& folder : ownFolders()) {
    std::error_code failed;
    const std::size_t first = packages.size();
    for (const auto& entry : fs::directory_iterator(folder, failed))
      if (entry.path().extension() == extension && entry.is_regular_file(failed)) packages.push_back(entry.path());
    // A directory is read in no certain order. Sorting only this folder's part makes the order
    // repeatable and keeps the folders in their own order.
    std::sort(packages.begin() + static_cast<std::ptrdiff_t>(first), packages.end());
  }
  // Each package is mounted behind the earlier ones, so of two that hold the same path the first
  // in the list wins.
  for (const std::string& package : packages)
    if (!PHYSFS_mount(package.c_str(), "/", 1)) error("Cannot open the package {}: {}", package, lastError());
}

bool Files::exists(std::string_view path) const {
  const std::string name = treePath(path);
  return FileTree::the().find(name) || PHYSFS_exists(name.c_str());
}

bool Files::isFolder(std::string_view path) const {
  const std::string name = treePath(path);
  // What is on disk decides alone: a plain file there hides a packed folder of the same path.
  if (const auto found = FileTree::the().find(name)) return found->isFolder;
  PHYSFS_Stat packed;
  return PHYSFS_stat(name.c_str(), &packed) && packed.filetype == PHYSFS_FILETYPE_DIRECTORY;
}

std::optional<std::string> Files::read(std::string_view path) const { return readHead(path, std::string::npos); }

std::optional<std::string> readHead(std::string_view path, std::size_t count) {
  const auto file = LargeFile::open(path);
  if (!file) return std::nullopt;
  // The count is cut to the file's size, so 16 asked of a file of 10 bytes means 10. Fewer bytes
  // than that are a failed read, and give none instead of a part.
  std::string content = file->read(0, count = std::min(count, file->size()));
  return content.size() == count ? std::optional(std::move(content)) : std::nullopt;
}

std::optional<LargeFile> LargeFile::open(std::string_view path) {
  const std::string name = treePath(path);
  // A file on disk is opened where it lies, while a packed one is read into memory as a whole
  // below.
  if (const auto found = FileTree::the().find(name)) return found->isFolder ? std::nullopt : openAt(found->place);
  PHYSFS_Stat packed;
  if (!PHYSFS_stat(name.c_str(), &packed) || packed.filetype != PHYSFS_FILETYPE_REGULAR) return std::nullopt;
  const std::unique_ptr<PHYSFS_File, int (*)(PHYSFS_File*)> file(PHYSFS_openRead(name.c_str()), PHYSFS_close);
  // PhysicsFS gives a negative size when it does not know it, which would become a huge length
  // without the lower bound.
  std::string content(static_cast<std::size_t>(std::max<PHYSFS_sint64>(packed.filesize, 0)), '\0');
  if (!file || PHYSFS_readBytes(file.get(), content.data(), content.size()) != std::ssize(content)) return std::nullopt;
  return content;
}

// These four act on the write folder alone, whichever folder or package provides the path for
// reading.
bool Files::write(std::string_view path, std::string_view content) { return written_.write(path, content); }
bool Files::makeFolder(std::string_view path) { return written_.makeFolder(path); }
bool Files::removeFile(std::string_view path) { return written_.removeFile(path); }
bool Files::removeFolder(std::string_view path) { return written_.removeFolder(path); }

std::optional<std::vector<std::string>> Files::list(std::string_view path) const {
  if (!isFolder(path)) return std::nullopt;
  // A folder may exist only in packages, and then the disk adds no names. The set drops those that
  // both have.
  std::set<std::string> found = FileTree::the().list(treePath(path)).value_or(std::set<std::string>());
  const std::unique_ptr<char*, void (*)(void*)> packed(PHYSFS_enumerateFiles(treePath(path).c_str()), PHYSFS_freeList);
  for (char** name = packed.get(); name && *name; ++name) found.insert(*name);
  std::vector<std::string> names;
  for (const std::string& utf8 : found) {
    const std::string name = fromUtf8(utf8);
    // A name that does not survive the way to the client's letters and back could not be opened by
    // the name listed here.
    if (toUtf8(name) == utf8)
      names.push_back(name);
    else
      warning("A file in {} is left out, since its name has letters that the client does not know: {}", path, name);
  }
  // The set was ordered by the UTF-8 bytes, which can differ from the order of the converted
  // names.
  std::ranges::sort(names);
  return names;
}

std::vector<std::string> Files::listFiles(std::string_view path) const {
  // A start outside the tree becomes "..", which cannot be listed, so the result is empty.
  std::vector<std::string> files, folders{cleanPath(path).value_or("..")};
  std::set<std::string> linked;  // links may lead back to a folder that holds them
  while (!folders.empty()) {
    const std::string folder = std::move(folders.back());
    folders.pop_back();
    for (const std::string& name : list(folder).value_or(std::vector<std::string>())) {
      // Below the root the folder's own "/" is left out, or names would begin with two.
      std::string full = (folder == "/" ? "" : folder) + "/" + name;
      const std::string place = placeOf(toUtf8(full));
      std::error_code failed;
      if (!isFolder(full))
        files.push_back(std::move(full));
      else if (!fs::is_symlink(place, failed) || linked.insert(fs::canonical(place, failed)).second)
        folders.push_back(std::move(full));
    }
  }
  std::ranges::sort(files);
  return files;
}

std::string Files::placeOf(const std::string& name) const {
  const auto found = FileTree::the().find(name);
  return found ? found->place : "";
}

std::int64_t Files::modificationTime(std::string_view path) const {
  const std::string name = treePath(path);
  struct stat state {};
  // For a packed or missing file the place is empty and stat fails, which leads on to the
  // packages. On disk, 5 seconds and 250,000,000 nanoseconds give 5250.
  if (::stat(placeOf(name).c_str(), &state) == 0)
    return std::int64_t{state.st_mtim.tv_sec} * 1000 + state.st_mtim.tv_nsec / 1'000'000;
  PHYSFS_Stat packed;
  // PhysicsFS counts in whole seconds and gives a negative time when it knows none, which becomes
  // 0.
  return PHYSFS_stat(name.c_str(), &packed) ? std::max<std::int64_t>(packed.modtime, 0) * 1000 : 0;
}

std::string Files::diskFolderOf(std::string_view path) const {
  const std::string name = treePath(path);
  if (const auto found = FileTree::the().find(name)) return found->folder;
  // For a packed file this is the package's own path on disk, not a folder.
  const char* package = PHYSFS_getRealDir(name.c_str());
  return package ? package : "";
}

std::string Files::sha256Of(std::string_view path) const {
  const auto content = read(path);
  // A file that cannot be read gives an empty text, while an empty file gives the hash of no
  // bytes.
  return content ? sha256(*content) : "";
}

std::string Files::resolve(std::string_view name, std::string_view extension) const {
  const auto isFile = [](const std::string& path) {
    const std::string name = treePath(path);
    if (const auto found = FileTree::the().find(name)) return !found->isFolder;
    PHYSFS_Stat packed;
    return PHYSFS_stat(name.c_str(), &packed) && packed.filetype == PHYSFS_FILETYPE_REGULAR;
  };
  std::vector<std::string> roots{""};
  if (Object* code = CodeOwnerScope::code(); code && !name.starts_with('/'))
    roots.insert(roots.begin(), code->get("folder").text());
  // Both forms of the name are tried in one root before the next. With the code's folder
  // "/modules/x", the name "images/a" and ".png", the order is "/modules/x/images/a",
  // "/modules/x/images/a.png", "/images/a", "/images/a.png".
  for (const std::string& root : roots) {
    const auto path = cleanPath(root + "/" + std::string(name));
    // A name such as "../b" may be valid below the code's folder and still lead outside from the
    // root, so only this root is passed over.
    if (!path) continue;
    if (isFile(*path)) return *path;
    if (std::string full = *path + std::string(extension); !extension.empty() && isFile(full)) return full;
  }
  return "";
}

}  // namespace qn
