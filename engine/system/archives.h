#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/system/disk_folder.h"

namespace qn {

// Archives come from players, servers and the web: an entry whose name leads outside its folder is skipped, and one
// that unpacks to more than a client can need ends the reading.

/// Entry names, with "/" between folders, and their bytes.
using ArchiveEntries = std::map<std::string, std::string>;

std::string packZip(const ArchiveEntries& entries);
std::string packLzma(std::string_view bytes);
/// The entries of a zip file of the tree; none when it is not a whole archive.
std::optional<ArchiveEntries> unpackZip(std::string_view path);

// What was downloaded is named as the download reported it ("a/b.zip" is "/downloads/a/b.zip") and is put either into
// Files::written() or, beside the program, into Files::work().

struct Extraction {
  std::string top;  // a folder of the archive that stands for the whole: it is part of no prefix and no name
  /// Gets the path that an entry would have, such as "/data/a.png"; false skips the entry.
  std::function<bool(const std::string& path)> isWelcome;
};

/// From a zip or rar file: the entry that the prefix names, or all below it (an empty one: all), with `stripPrefix`
/// without it in their names. False when there is none, or when something could not be read or written.
bool extractDownload(std::string_view download, const DiskFolder& into, std::string_view folder,
                     std::string_view prefix = {}, bool stripPrefix = false, const Extraction& how = {});
/// The one folder that holds all of an archive; empty when there is none.
std::string topFolderOfDownload(std::string_view download);
/// Where it is on disk.
std::string placeOfDownload(std::string_view download);
/// The file itself, or what it holds as an LZMA file.
bool writeDownload(std::string_view download, const DiskFolder& into, std::string_view target,
                   bool decompressLzma = false);

/// The SHA-256 of a file on disk, however large; empty when it cannot be read.
std::string checksumOfFile(const std::string& place);

}  // namespace qn
