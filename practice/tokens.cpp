/*
 * Derives six-digit codes from a secret and the time with HMAC-SHA1, and accepts those of
 * neighbouring steps.
 */
#include "practice/tokens.h"

#include <fmt/format.h>
#include <openssl/hmac.h>

#include <boost/endian/conversion.hpp>

namespace qn::practice {

constexpr int kTokenSeconds = 30;

std::string tokenAt(std::string_view secret, std::int64_t time) {
  unsigned char step[8], hash[20] = {};
  boost::endian::store_big_s64(step, time / kTokenSeconds);
  HMAC(EVP_sha1(), secret.data(), static_cast<int>(secret.size()), step, sizeof step, hash, nullptr);
  // The last byte's low four bits give an offset of at most 15, so the four bytes read end within
  // the 20. The padding keeps leading zeros.
  return fmt::format("{:06}", (boost::endian::load_big_u32(hash + (hash[19] & 15)) & 0x7FFFFFFF) % 1'000'000);
}

bool isValidToken(std::string_view token, std::string_view secret, std::int64_t time) {
  for (int shift : {0, -kTokenSeconds, kTokenSeconds})
    if (token == tokenAt(secret, time + shift)) return true;
  return false;
}

}  // namespace qn::practice
