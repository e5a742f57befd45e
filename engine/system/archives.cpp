/*
 * Packs and unpacks archives with libarchive, and computes checksums of files. For unpacking,
 * `readEntries` walks the plain files and hands each cleaned name to a callback; a callback that
 * wants the content must read it before it returns, since the reader then moves on. A `room`
 * counter shrinks across all entries of an archive, so the limits hold for the sum and not just
 * for one file. Files for the disk are written beside their place and renamed once whole, while
 * `unpackZip` and the packers keep everything in memory.
 */
#include "engine/system/archives.h"

#include <archive.h>
#include <archive_entry.h>
#include <locale.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/download_file.h"
#include "engine/system/files.h"

namespace qn {

namespace {

// Counted in unpacked bytes, so a small archive that swells past 2 GiB is stopped while it is
// being written.
constexpr std::size_t kMostBytes = std::size_t{2} << 30;         // all game data of one version, unpacked
// 64 MiB; much lower, since these contents are all held in memory together.
constexpr std::size_t kMostBytesAtOnce = std::size_t{64} << 20;  // a script set
constexpr std::size_t kBlock = 64 * 1024;

using Archive = std::unique_ptr<archive, int (*)(archive*)>;

/// While one lives, libarchive reads and writes names in UTF-8: it asks the locale.
class NamesInUtf8 {
 public:
  // `uselocale` changes the calling thread only. The new locale must exist before it is set, which
  // the order of the members ensures. If it cannot be created, `uselocale` gets null, which merely
  // asks for the current one and changes nothing.
  NamesInUtf8() : locale_(::newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr)), before_(::uselocale(locale_)) {}
  ~NamesInUtf8() {
    ::uselocale(before_);
    // Freed only after the old locale is back, because a locale must not be freed while a thread
    // uses it.
    if (locale_) ::freelocale(locale_);
  }
  NamesInUtf8(const NamesInUtf8&) = delete;

 private:
  locale_t locale_, before_;
};

/// The entry's name from the archive's top, without a leading "/". Empty when it leads outside, for a folder, and for
/// anything else that is no plain file.
std::string nameOf(archive_entry* entry) {
  if (archive_entry_filetype(entry) != AE_IFREG) return "";
  const char* utf8 = archive_entry_pathname_utf8(entry);
  // The UTF-8 form is null when the stored name cannot be converted; the name's bytes as they
  // stand are used then.
  const char* name = utf8 ? utf8 : archive_entry_pathname(entry);
  const std::string text = name ? fromUtf8(name) : "";
  if (text.starts_with('/') || text.starts_with('\\')) return "";
  // A cleaned path begins with "/", which is cut off here. The fallback "/" makes a path that
  // could not be cleaned end up as the empty name, just like the top folder itself.
  return cleanPath(text).value_or("/").substr(1);
}

/// The rest of the entry that was opened last; none when it is broken or longer than this.
std::optional<std::string> contentOf(archive* reader, std::size_t most) {
  std::string content;
  char buffer[kBlock];
  for (;;) {
    const la_ssize_t got = archive_read_data(reader, buffer, sizeof buffer);
    if (got == 0) return content;
    // A negative count is an error and has to be tested before the cast, which would make it huge.
    // The limit is checked before appending: with 8 bytes held and `most` at 10, a block of 3
    // gives none, while a block of 2 still fits.
    if (got < 0 || content.size() + static_cast<std::size_t>(got) > most) return std::nullopt;
    content.append(buffer, static_cast<std::size_t>(got));
  }
}

/// Streams the entry into a file, completely or not at all. Its size is subtracted from `room`.
bool writeContent(archive* reader, const std::string& place, std::size_t& room) {
  if (place.empty() || place.ends_with('/')) return false;
  std::error_code failure;
  std::filesystem::create_directories(std::filesystem::path(place).parent_path(), failure);
  const std::string beside = ownNameBeside(place);
  std::ofstream file(beside, std::ios::binary | std::ios::trunc);
  char buffer[kBlock];
  la_ssize_t got = 0;
  // Leaves `got` telling why the loop ended: 0 at the entry's end, negative on an error, positive
  // when the block was larger than the room. With room 100 and a block of 200, nothing of that
  // block is written and `got` stays 200.
  while (file && (got = archive_read_data(reader, buffer, sizeof buffer)) > 0 &&
         static_cast<std::size_t>(got) <= room) {
    file.write(buffer, got);
    room -= static_cast<std::size_t>(got);
  }
  file.close();
  // The stream is tested after closing, because the last buffered bytes are written only then. The
  // rename replaces an older file in one step, so no one sees a half-written one under the final
  // name.
  const bool isWhole = file && got == 0 && std::rename(beside.c_str(), place.c_str()) == 0;
  if (!isWhole) std::filesystem::remove(beside, failure);
  return isWhole;
}

/// Opens every plain file in turn; false when the archive is broken, or `take` says so.
bool readEntries(archive* reader, const std::function<bool(const std::string& name)>& take) {
  const NamesInUtf8 names;
  archive_entry* entry = nullptr;
  int result = ARCHIVE_OK;
  // After a warning the entry can still be used, so it counts as read. Entries without a usable
  // name are skipped and do not make the archive fail.
  while ((result = archive_read_next_header(reader, &entry)) == ARCHIVE_OK || result == ARCHIVE_WARN)
    if (const std::string name = nameOf(entry); !name.empty() && !take(name)) return false;
  // Only the regular end counts as success; an error in a header ends the loop as well.
  return result == ARCHIVE_EOF;
}

bool openDownload(archive* reader, std::string_view download) {
  const std::string place = placeOfDownload(download);  // an empty name would mean the standard input
  return !place.empty() && archive_read_open_filename(reader, place.c_str(), kBlock) == ARCHIVE_OK;
}

/// None when it is no archive.
Archive openArchive(std::string_view download) {
  Archive reader(archive_read_new(), archive_read_free);
  archive_read_support_format_zip_seekable(reader.get());
  archive_read_support_format_rar(reader.get());
  archive_read_support_format_rar5(reader.get());
  // A null reader is the sign of failure, which the callers test before they read entries.
  if (!openDownload(reader.get(), download)) reader.reset();
  return reader;
}

/// With a writer that has its format.
std::string pack(Archive writer, const ArchiveEntries& entries) {
  const NamesInUtf8 names;
  std::string bytes;
  // Otherwise libarchive would fill the last block up to its full size with padding.
  archive_write_set_bytes_in_last_block(writer.get(), 1);
  auto append = [](archive*, void* bytes, const void* data, std::size_t length) {
    // Returning the full length tells libarchive that everything was taken. It holds the address
    // of `bytes`, so the string has to stay in place as long as the writer writes.
    static_cast<std::string*>(bytes)->append(static_cast<const char*>(data), length);
    return static_cast<la_ssize_t>(length);
  };
  archive_write_open(writer.get(), &bytes, nullptr, append, nullptr);
  std::unique_ptr<archive_entry, void (*)(archive_entry*)> entry(archive_entry_new(), archive_entry_free);
  for (const auto& [name, content] : entries) {
    // One entry object serves all files; clearing it keeps fields of the previous file from
    // carrying over.
    archive_entry_clear(entry.get());
    archive_entry_set_pathname(entry.get(), toUtf8(name).c_str());
    archive_entry_set_size(entry.get(), static_cast<la_int64_t>(content.size()));
    archive_entry_set_filetype(entry.get(), AE_IFREG);
    archive_entry_set_perm(entry.get(), 0644);
    // Worse results have lower codes, so this lets a warning pass and stops at real failures. A
    // short write counts as a failure too.
    if (archive_write_header(writer.get(), entry.get()) < ARCHIVE_WARN ||
        archive_write_data(writer.get(), content.data(), content.size()) != static_cast<la_ssize_t>(content.size())) {
      writer.reset();  // it writes into the bytes until it has gone
      throw std::runtime_error("cannot pack " + name);
    }
  }
  // Closing flushes the compressor and writes the zip's closing directory; before this the bytes
  // are incomplete.
  archive_write_close(writer.get());
  return bytes;
}

}  // namespace

std::string packZip(const ArchiveEntries& entries) {
  Archive writer(archive_write_new(), archive_write_free);
  archive_write_set_format_zip(writer.get());
  return pack(std::move(writer), entries);
}

std::string packLzma(std::string_view bytes) {
  Archive writer(archive_write_new(), archive_write_free);
  archive_write_set_format_raw(writer.get());
  archive_write_add_filter_lzma(writer.get());
  archive_write_set_filter_option(writer.get(), nullptr, "compression-level", "0");  // the quickest
  // The raw format stores the content alone, so the name "content" does not appear in the result.
  return pack(std::move(writer), {{"content", std::string(bytes)}});
}

std::optional<ArchiveEntries> unpackZip(std::string_view path) {
  const auto bytes = Files::the().read(path);
  if (!bytes) return std::nullopt;
  Archive reader(archive_read_new(), archive_read_free);
  archive_read_support_format_zip_seekable(reader.get());
  // The reader works on these bytes without copying them. They are declared before it and
  // therefore outlive it.
  if (archive_read_open_memory(reader.get(), bytes->data(), bytes->size()) != ARCHIVE_OK) return std::nullopt;
  ArchiveEntries entries;
  std::size_t room = kMostBytesAtOnce;
  const bool isWhole = readEntries(reader.get(), [&](const std::string& name) {
    // Each entry may take only what the earlier ones left: after one of 40 MiB, the next can have
    // at most 24 MiB.
    auto content = contentOf(reader.get(), room);
    if (!content) return false;
    room -= content->size();
    // If a name comes twice, the later content replaces the earlier one, though both have used up
    // room.
    entries[name] = std::move(*content);
    return true;
  });
  return isWhole ? std::optional(std::move(entries)) : std::nullopt;
}

std::string placeOfDownload(std::string_view download) {
  const std::string own = downloadFolder().placeOf(download);
  std::error_code failed;
  // Scripts may have put it into the player's folder.
  return own.empty() || std::filesystem::exists(own, failed)
             ? own
             : Files::the().written().placeOf("/downloads/" + std::string(download));
}

bool extractDownload(std::string_view download, const DiskFolder& into, std::string_view folder,
                     std::string_view prefix, bool stripPrefix, const Extraction& how) {
  const auto wanted = cleanPath(prefix);
  if (!wanted || into.placeOf(folder).empty()) return false;
  // The closing slash makes the prefix match whole names: "data/" takes "data/a.txt" but not
  // "database/a.txt". For the top folder it is empty and matches everything.
  const std::string below = *wanted == "/" ? "" : wanted->substr(1) + "/";
  const std::string top = how.top.empty() ? "" : how.top + "/";
  const Archive reader = openArchive(download);
  std::size_t room = kMostBytes;
  bool any = false;
  const bool isWhole = reader && readEntries(reader.get(), [&](const std::string& whole) {
                         if (!whole.starts_with(top)) return true;
                         const std::string name = whole.substr(top.size());
                         // The added slash lets a prefix name a single file too: "a/b.txt" as a
                         // prefix gives "a/b.txt/", which the file's own name matches only with a
                         // slash at its end.
                         if (!(name + "/").starts_with(below)) return true;
                         const bool isNamed =
                             name.size() < below.size();  // by the prefix itself; it keeps its last name
                         // Prefix "a" turns "a/c/d.txt" into "c/d.txt". Prefix "a/b.txt" names the
                         // file itself and leaves "b.txt", as cutting the whole prefix would leave
                         // nothing. Without a slash in the name, `rfind` gives npos, and adding 1
                         // wraps to 0, so the full name stays.
                         const std::size_t stripped = !stripPrefix ? 0 : isNamed ? name.rfind('/') + 1 : below.size();
                         const std::string path = *cleanPath(std::string(folder) + "/" + name.substr(stripped));
                         // The filter sees the target path, after stripping and with the folder in
                         // front. A file it turns down does not count towards `any`.
                         if (how.isWelcome && !how.isWelcome(path)) return true;
                         any = true;
                         return writeContent(reader.get(), into.placeOf(path), room);
                       });
  // Files written before the failure stay where they are.
  if (!isWhole) warning("The download {} cannot be unpacked as a whole", download);
  // An intact archive in which nothing matched also gives false, but without the warning.
  return isWhole && any;
}

std::string topFolderOfDownload(std::string_view download) {
  const Archive reader = openArchive(download);
  std::string top;
  const auto isInTop = [&](const std::string& name) {
    // The first file decides the folder, and one file outside it ends the walk. For a file at the
    // very top, such as "readme.txt", `top` becomes its whole name, the test for "readme.txt/"
    // fails, and the answer is empty.
    if (top.empty()) top = name.substr(0, name.find('/'));
    return name.starts_with(top + "/");
  };
  return reader && readEntries(reader.get(), isInTop) ? top : "";
}

// Treats the download as a single stream, not as an archive: the raw format presents the whole
// file as one entry, after LZMA decompression if asked for.
bool writeDownload(std::string_view download, const DiskFolder& into, std::string_view target, bool decompressLzma) {
  Archive reader(archive_read_new(), archive_read_free);
  if (decompressLzma)
    archive_read_append_filter(reader.get(), ARCHIVE_FILTER_LZMA);
  else
    archive_read_support_format_empty(reader.get());
  archive_read_support_format_raw(reader.get());
  if (!openDownload(reader.get(), download)) return false;
  archive_entry* entry = nullptr;
  const int opened = archive_read_next_header(reader.get(), &entry);
  // The raw format has no entry for an empty file, so that case arrives as the end of the archive
  // and is written as an empty target. With decompression asked for, an empty download fails
  // instead.
  if (opened == ARCHIVE_EOF && !decompressLzma) return into.write(target, "", Durability::Unsynced);
  std::size_t room = kMostBytes;
  return opened == ARCHIVE_OK && writeContent(reader.get(), into.placeOf(target), room);
}

std::string checksumOfFile(const std::string& place) {
  std::ifstream file(place, std::ios::binary);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  EVP_DigestInit_ex(context.get(), EVP_sha256(), nullptr);
  char buffer[kBlock];
  // The last block is usually short and sets the stream's failure flag, so the count decides, not
  // the stream: 100000 bytes come as 65536, 34464 and 0.
  while (file.read(buffer, sizeof buffer).gcount() > 0)
    EVP_DigestUpdate(context.get(), buffer, static_cast<std::size_t>(file.gcount()));
  // A file that could not be opened never reaches its end and gives an empty text, as does a read
  // error. An empty file does reach it and gets the checksum of no bytes.
  if (!file.eof() || file.bad()) return "";
  std::string digest(SHA256_DIGEST_LENGTH, '\0');
  EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
  return hexText(digest);
}

}  // namespace qn
