#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace qn {

/// The key that a client makes for one connection; both sides encrypt with it from then on.
using XteaKey = std::array<std::uint32_t, 4>;

XteaKey newXteaKey();
/// In place; the size is a multiple of 8.
void xteaEncrypt(std::string& bytes, const XteaKey& key);
void xteaDecrypt(std::string& bytes, const XteaKey& key);

/// A server's RSA key: the public half for clients, both for the server itself.
class RsaKey {
 public:
  /// From texts of decimal digits; none when they are no key.
  static std::optional<RsaKey> ofPublic(const std::string& modulus, const std::string& exponent = "65537");
  /// From a file's text with a private key.
  static std::optional<RsaKey> ofPrivate(std::string_view pem);
  /// A new key, for a server that has none yet.
  static RsaKey generate(int bits = 1024);

  /// Bytes of a block.
  std::size_t size() const;
  /// The modulus as decimal digits: what clients must know.
  std::string modulus() const;
  /// The private key as text, for a file.
  std::string pem() const;

  /// One block of size() bytes, the first 0. False when it is none; it is then left alone.
  bool encrypt(std::string& block) const;
  bool decrypt(std::string& block) const;

 private:
  explicit RsaKey(void* key);
  std::shared_ptr<void> key_;
};

}  // namespace qn
