#include "engine/system/archives.h"

#include <archive.h>
#include <archive_entry.h>

#include <functional>
#include <memory>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr std::size_t kMostBytes = std::size_t{2} << 30;         // all game data of one version, unpacked
constexpr std::size_t kMostBytesAtOnce = std::size_t{64} << 20;  // a script set, or one LZMA file

using Archive = std::unique_ptr<archive, int (*)(archive*)>;

/// The entry's name from the archive's top, without a leading "/". Empty when it leads outside, for a folder, and for
/// anything else that is no plain file.
std::string nameOf(archive_entry* entry) {
  if (archive_entry_filetype(entry) != AE_IFREG) return "";
  const char* utf8 = archive_entry_pathname_utf8(entry);
  const char* name = utf8 ? utf8 : archive_entry_pathname(entry);
  const std::string text = name ? fromUtf8(name) : "";
  if (text.starts_with('/') || text.starts_with('\\')) return "";
  return cleanPath(text).value_or("/").substr(1);
}

/// The rest of the entry that was opened last; none when it is broken or longer than this.
std::optional<std::string> contentOf(archive* reader, std::size_t most) {
  std::string content;
  char buffer[64 * 1024];
  for (;;) {
    const la_ssize_t got = archive_read_data(reader, buffer, sizeof buffer);
    if (got == 0) return content;
    if (got < 0 || content.size() + static_cast<std::size_t>(got) > most) return std::nullopt;
    content.append(buffer, static_cast<std::size_t>(got));
  }
}

/// Hands over every plain file whose name is wanted; false when the archive is broken or too large.
bool readEntries(archive* reader, std::string_view bytes, std::size_t most,
                 const std::function<bool(const std::string& name)>& isWanted,
                 const std::function<bool(const std::string& name, std::string content)>& take) {
  if (archive_read_open_memory(reader, bytes.data(), bytes.size()) != ARCHIVE_OK) return false;
  archive_entry* entry = nullptr;
  int result = ARCHIVE_OK;
  while ((result = archive_read_next_header(reader, &entry)) == ARCHIVE_OK || result == ARCHIVE_WARN) {
    const std::string name = nameOf(entry);
    if (name.empty() || !isWanted(name)) continue;
    auto content = contentOf(reader, most);
    if (!content) return false;
    most -= content->size();
    if (!take(name, std::move(*content))) return false;
  }
  return result == ARCHIVE_EOF;
}

std::optional<std::string> downloaded(std::string_view name) {
  const auto clean = cleanPath(name);
  return clean ? Files::the().read("/downloads" + *clean) : std::nullopt;
}

}  // namespace

std::string packZip(const ArchiveEntries& entries) {
  std::string bytes;
  Archive writer(archive_write_new(), archive_write_free);
  archive_write_set_format_zip(writer.get());
  archive_write_set_bytes_in_last_block(writer.get(), 1);
  auto append = [](archive*, void* bytes, const void* data, std::size_t length) {
    static_cast<std::string*>(bytes)->append(static_cast<const char*>(data), length);
    return static_cast<la_ssize_t>(length);
  };
  archive_write_open(writer.get(), &bytes, nullptr, append, nullptr);
  std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(), archive_entry_free);
  for (const auto& [name, content] : entries) {
    archive_entry_clear(entry.get());
    archive_entry_set_pathname(entry.get(), toUtf8(name).c_str());
    archive_entry_set_size(entry.get(), static_cast<la_int64_t>(content.size()));
    archive_entry_set_filetype(entry.get(), AE_IFREG);
    archive_entry_set_perm(entry.get(), 0644);
    if (archive_write_header(writer.get(), entry.get()) < ARCHIVE_WARN ||
        archive_write_data(writer.get(), content.data(), content.size()) != static_cast<la_ssize_t>(content.size()))
      throw std::runtime_error("cannot pack " + name);
  }
  archive_write_close(writer.get());
  return bytes;
}

std::optional<ArchiveEntries> unpackZip(std::string_view path) {
  const auto bytes = Files::the().read(path);
  if (!bytes) return std::nullopt;
  Archive reader(archive_read_new(), archive_read_free);
  archive_read_support_format_zip_seekable(reader.get());
  ArchiveEntries entries;
  const bool isWhole = readEntries(
      reader.get(), *bytes, kMostBytesAtOnce, [](const std::string&) { return true; },
      [&](const std::string& name, std::string content) {
        entries[name] = std::move(content);
        return true;
      });
  return isWhole ? std::optional(std::move(entries)) : std::nullopt;
}

bool extractDownload(std::string_view download, const DiskFolder& into, std::string_view folder,
                     std::string_view prefix, bool stripPrefix) {
  const auto bytes = downloaded(download);
  const auto top = cleanPath(prefix);
  if (!bytes || !top || into.placeOf(folder).empty()) return false;
  const std::string below = *top == "/" ? "" : top->substr(1) + "/";
  Archive reader(archive_read_new(), archive_read_free);
  archive_read_support_format_zip_seekable(reader.get());
  archive_read_support_format_rar(reader.get());
  archive_read_support_format_rar5(reader.get());
  bool any = false;
  const bool isWhole = readEntries(
      reader.get(), *bytes, kMostBytes, [&](const std::string& name) { return (name + "/").starts_with(below); },
      [&](const std::string& name, const std::string& content) {
        any = true;
        const bool isNamed = name.size() < below.size();  // by the prefix itself; it keeps its last name
        const std::size_t stripped = !stripPrefix ? 0 : isNamed ? name.rfind('/') + 1 : below.size();
        return into.write(std::string(folder) + "/" + name.substr(stripped), content, Keep::Soon);
      });
  if (!isWhole) warning("The download {} cannot be unpacked as a whole", download);
  return isWhole && any;
}

bool writeDownload(std::string_view download, const DiskFolder& into, std::string_view target, bool decompressLzma) {
  auto bytes = downloaded(download);
  if (bytes && decompressLzma) {
    Archive reader(archive_read_new(), archive_read_free);
    archive_read_append_filter(reader.get(), ARCHIVE_FILTER_LZMA);
    archive_read_support_format_raw(reader.get());
    archive_entry* entry = nullptr;
    const bool isOpen = archive_read_open_memory(reader.get(), bytes->data(), bytes->size()) == ARCHIVE_OK &&
                        archive_read_next_header(reader.get(), &entry) == ARCHIVE_OK;
    auto content = isOpen ? contentOf(reader.get(), kMostBytesAtOnce) : std::nullopt;
    reader.reset();  // it reads from the bytes
    bytes = std::move(content);
  }
  return bytes && into.write(target, *bytes, Keep::Soon);
}

std::map<std::string, std::string> checksumsOf(const std::vector<std::string>& paths) {
  std::map<std::string, std::string> checksums;
  for (const std::string& path : paths)
    if (std::string checksum = Files::the().sha256Of(path); !checksum.empty()) checksums[path] = std::move(checksum);
  return checksums;
}

std::string checksumOfExecutable() {
  const auto program = readWhole("/proc/self/exe");
  return program ? sha256(*program) : "";
}

}  // namespace qn
