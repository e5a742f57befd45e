/*
 * Receives a download piece by piece into a temporary file beside its final place, and hashes the
 * same bytes on the way. A caller constructs the object, writes the pieces in order and calls
 * finish once, which renames the file and gives the hash. Every failure is thrown, and the
 * destructor removes what was not finished.
 */
#include "engine/system/download_file.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include <filesystem>

#include "engine/base/text.h"
#include "engine/system/client_folder.h"

namespace qn {

namespace fs = std::filesystem;

struct DownloadFile::Checksum {
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context{EVP_MD_CTX_new(), EVP_MD_CTX_free};

  Checksum() { EVP_DigestInit_ex(context.get(), EVP_sha256(), nullptr); }
  void add(std::string_view bytes) { EVP_DigestUpdate(context.get(), bytes.data(), bytes.size()); }
  // Ends the hash, so it can be called once and nothing can be added afterwards.
  std::string text() {
    std::string digest(SHA256_DIGEST_LENGTH, '\0');
    EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(digest.data()), nullptr);
    return hexText(digest);
  }
};

DiskFolder downloadFolder() { return DiskFolder(clientFolder().placeOf("/downloads")); }

DownloadFile::DownloadFile(std::string_view name) : checksum_(new Checksum) {
  const auto path = cleanPath(name);
  // An empty name cleans to "/", which is the folder itself and no file.
  if (!path || path == "/") throw std::runtime_error("not a file name for a download: " + std::string(name));
  name_ = path->substr(1);
  place_ = downloadFolder().placeOf(name_);
  static int count = 0;  // two downloads of one name do not share a file
  part_ = fmt::format("{}.{}.part", place_, ++count);
  std::error_code ignored;  // what is wrong with the folder shows at the file
  fs::create_directories(fs::path(place_).parent_path(), ignored);
  // With an empty place the stream stays closed, and the next check throws.
  if (!place_.empty()) file_.open(part_, std::ios::binary | std::ios::trunc);
  if (!file_.is_open()) throw std::runtime_error("cannot write the download " + name_);
}

DownloadFile::~DownloadFile() {
  file_.close();
  std::error_code ignored;  // it is gone already when the download is in place
  fs::remove(part_, ignored);
}

void DownloadFile::write(std::string_view bytes) {
  checksum_->add(bytes);
  if (!file_.write(bytes.data(), static_cast<std::streamsize>(bytes.size())))
    throw std::runtime_error("cannot write the download " + name_);
}

std::string DownloadFile::finish() {
  file_.close();
  std::error_code error;
  // Closing writes out what is still buffered and marks the stream when that fails, so an
  // incomplete file never gets the final name.
  if (file_) fs::rename(part_, place_, error);
  if (!file_ || error) throw std::runtime_error("cannot write the download " + name_);
  return checksum_->text();
}

}  // namespace qn
