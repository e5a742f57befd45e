/*
 * Converts bytes to Base64 and back, hashes them and draws random values. Randomness has two
 * separate sources: randomNumber uses one shared generator that seedRandom can make repeatable,
 * while randomBytes asks OpenSSL and no seed affects it.
 */
#include "engine/system/data.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <algorithm>
#include <random>
#include <stdexcept>

#include "engine/base/text.h"
#include "engine/system/unsigned_bytes.h"

namespace qn {

namespace {

constexpr std::string_view kBase64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::mt19937_64& generator() {
  static std::mt19937_64 generator{std::random_device()()};
  return generator;
}

}  // namespace

std::string base64Encode(std::string_view bytes) {
  // Each three bytes begun take four letters: 4 bytes need 8, and one more for the zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
  EVP_EncodeBlock(bytesOf(text), bytesOf(bytes), static_cast<int>(bytes.size()));
  text.pop_back();
  return text;
}

std::optional<std::string> base64Decode(std::string_view text) {
  // Without "=" the search gives npos, so `end` becomes the length and the padding 0.
  const std::size_t end = std::min(text.find('='), text.size()), padding = text.size() - end;
  // Checked here because the library itself would skip blanks around the text.
  if (text.size() % 4 || padding > 2 || text.find_first_not_of('=', end) != text.npos ||
      text.substr(0, end).find_first_not_of(kBase64) != text.npos)
    return std::nullopt;
  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(bytesOf(bytes), bytesOf(text), static_cast<int>(text.size())) < 0) return std::nullopt;
  // The library decodes padding as zero bytes: "AAA=" gives three, of which one is cut off.
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string sha256(std::string_view bytes) {
  std::string digest(SHA256_DIGEST_LENGTH, '\0');
  SHA256(bytesOf(bytes), bytes.size(), bytesOf(digest));
  return hexText(digest);
}

std::int64_t randomNumber(std::int64_t low, std::int64_t high) {
  // The ends may come in either order; the distribution itself requires low <= high.
  return std::uniform_int_distribution(std::min(low, high), std::max(low, high))(generator());
}

void seedRandom(std::uint64_t seed) { generator().seed(seed); }

std::string randomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(bytesOf(bytes), static_cast<int>(count)) != 1)
    throw std::runtime_error("the system gives no random bytes");
  return bytes;
}

}  // namespace qn
