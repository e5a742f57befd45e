#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <memory>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/system.h"
#include "engine/system/unsigned_bytes.h"

// Stored passwords: AES-256-GCM, so that a changed text is noticed. A stored text is Base64 of the nonce, the
// encrypted text and the tag.

namespace qn {

namespace {

constexpr std::size_t kSecretBytes = 32, kNonceBytes = 12, kTagBytes = 16;

/// What was stored with it is lost either way, and a new secret lets the player store passwords again.
void setAsideIfDamaged(const std::filesystem::path& place) {
  struct stat state {};
  if (::stat(place.c_str(), &state) == 0 && (!S_ISREG(state.st_mode) || state.st_size != off_t{kSecretBytes}))
    DiskFolder(place.parent_path()).setAside(fromUtf8(place.filename().string()), "it is no secret");
}

/// The secret of this user, made when it is first needed; empty when it cannot be had. Its file lies beside the write
/// folder and not in it: nothing that scripts can name leads there, and whoever copies the settings does not copy it.
std::string secret() {
  std::string bytes, place = Files::the().writeFolder();
  if (place.empty()) return bytes;
  place.pop_back();
  place += ".key";
  setAsideIfDamaged(place);
  if (::access(place.c_str(), F_OK) != 0) {
    // Written under a temporary name first: two clients that start at once must agree on one secret.
    const std::string made = place + "." + std::to_string(::getpid());
    ::unlink(made.c_str());
    const int file = ::open(made.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0600);
    bytes = randomBytes(kSecretBytes);
    const bool isWritten =
        file >= 0 && ::write(file, bytes.data(), bytes.size()) == ssize_t{kSecretBytes} && ::fsync(file) == 0;
    if (file >= 0) ::close(file);
    // The link fails when the other client was first. Some file systems have no hard links.
    if (isWritten && ::link(made.c_str(), place.c_str()) != 0 && errno != EEXIST) ::rename(made.c_str(), place.c_str());
    ::unlink(made.c_str());
  }
  struct stat state {};
  if (::stat(place.c_str(), &state) == 0 && (state.st_mode & 077)) ::chmod(place.c_str(), 0600);
  bytes = readWhole(place).value_or("");
  if (bytes.size() != kSecretBytes) {
    error("The secret that protects stored passwords cannot be read from {}", place);
    bytes.clear();
  }
  return bytes;
}

std::string keyFor(const std::string& machineId) {
  const std::string own = secret();
  if (own.empty()) return "";
  const std::string purpose = "stored credentials " + machineId;
  std::string key(32, '\0');
  HMAC(EVP_sha256(), own.data(), static_cast<int>(own.size()), bytesOf(std::string_view(purpose)), purpose.size(),
       bytesOf(key), nullptr);
  return key;
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

}  // namespace

std::string SystemServices::encryptCredential(const std::string& text) const {
  const std::string key = keyFor(machineId_);
  if (key.empty()) return "";
  std::string nonce = randomBytes(kNonceBytes), hidden(text.size(), '\0'), tag(kTagBytes, '\0');
  const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int length = 0;
  const bool isDone =
      EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(std::string_view(key)), bytesOf(nonce)) &&
      EVP_EncryptUpdate(cipher.get(), bytesOf(hidden), &length, bytesOf(std::string_view(text)),
                        static_cast<int>(text.size())) &&
      EVP_EncryptFinal_ex(cipher.get(), bytesOf(hidden) + length, &length) &&
      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagBytes, tag.data());
  return isDone ? base64Encode(nonce + hidden + tag) : "";
}

std::optional<std::string> SystemServices::decryptCredential(const std::string& text) const {
  const auto bytes = base64Decode(text);
  if (!bytes || bytes->size() < kNonceBytes + kTagBytes) return std::nullopt;
  const std::string key = keyFor(machineId_);
  if (key.empty()) return std::nullopt;
  const std::string_view hidden = std::string_view(*bytes).substr(kNonceBytes, bytes->size() - kNonceBytes - kTagBytes);
  std::string tag = bytes->substr(bytes->size() - kTagBytes), plain(hidden.size(), '\0');
  const Cipher cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  int length = 0;
  const bool isGenuine =
      EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(std::string_view(key)), bytesOf(*bytes)) &&
      EVP_DecryptUpdate(cipher.get(), bytesOf(plain), &length, bytesOf(hidden), static_cast<int>(hidden.size())) &&
      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagBytes, tag.data()) &&
      EVP_DecryptFinal_ex(cipher.get(), bytesOf(plain) + length, &length) > 0;
  return isGenuine ? std::optional(std::move(plain)) : std::nullopt;
}

}  // namespace qn
