/*
 * Signs a JSON object with Ed25519 and checks such a signature. signJson() puts the signature in
 * front as the first member, and isJsonSignedBy() cuts it out again and restores the text that was
 * signed. The signature covers the exact bytes, so a changed space or order of members makes the
 * check fail. The secret key is taken raw, the public one as Base64.
 */
#include "engine/system/signed_json.h"

#include <openssl/evp.h>

#include <memory>
#include <stdexcept>

#include "engine/system/data.h"
#include "engine/system/unsigned_bytes.h"

namespace qn {

namespace {

// {"a":1} becomes {"signature":"...","a":1}, with the signature in Base64.
constexpr std::string_view kBefore = R"({"signature":")", kAfter = R"(",)";
constexpr std::size_t kKeyBytes = 32, kSignatureBytes = 64;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

Key privateKey(std::string_view secret) {
  Key key(EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytesOf(secret), secret.size()), EVP_PKEY_free);
  if (!key) throw std::runtime_error("this is no signing key");
  return key;
}

}  // namespace

std::string publicKeyOf(std::string_view secret) {
  std::string key(kKeyBytes, '\0');
  std::size_t length = key.size();
  EVP_PKEY_get_raw_public_key(privateKey(secret).get(), bytesOf(key), &length);
  return base64Encode(key);
}

std::string signJson(std::string_view object, std::string_view secret) {
  const Key key = privateKey(secret);
  const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  std::string signature(kSignatureBytes, '\0');
  std::size_t length = signature.size();
  // The object must open with a brace because kBefore takes the place of its first character.
  // Ed25519 hashes by itself, so no digest is named.
  if (!object.starts_with('{') || EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
      EVP_DigestSign(context.get(), bytesOf(signature), &length, bytesOf(object), object.size()) != 1)
    throw std::runtime_error("this cannot be signed");
  return std::string(kBefore).append(base64Encode(signature)).append(kAfter).append(object.substr(1));
}

bool isJsonSignedBy(std::string_view text, std::string_view publicKey) {
  const std::size_t end = text.find(kAfter, kBefore.size());
  if (!text.starts_with(kBefore) || end == text.npos) return false;
  // A signature that is no Base64 becomes empty and fails in the verification below.
  const std::string signature = base64Decode(text.substr(kBefore.size(), end - kBefore.size())).value_or("");
  const std::string object = std::string("{").append(text.substr(end + kAfter.size()));
  const std::string raw = base64Decode(publicKey).value_or("");
  if (raw.size() != kKeyBytes) return false;

  const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytesOf(raw), raw.size()), EVP_PKEY_free);
  const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // Failures give 0 or a negative number, so only exactly 1 counts.
  return key && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(context.get(), bytesOf(signature), signature.size(), bytesOf(object), object.size()) == 1;
}

}  // namespace qn
