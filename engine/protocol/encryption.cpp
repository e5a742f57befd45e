/*
 * Encrypts and decrypts with two ciphers: XTEA, worked out here on blocks of 8 bytes in place, and
 * RSA without padding, left to OpenSSL. A key from newXteaKey serves both XTEA directions. An
 * RsaKey comes from ofPublic, ofPrivate or generate, and its copies share one OpenSSL key, which
 * is freed with the last of them. Temporary OpenSSL objects sit in owning pointers, so that early
 * returns free them too.
 */
#include "engine/protocol/encryption.h"

#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/pem.h>
#include <openssl/rsa.h>

#include <cstring>
#include <stdexcept>

#include "engine/system/data.h"

namespace qn {

namespace {

template <class T, void (*Free)(T*)>
struct Freer {
  void operator()(T* object) const { Free(object); }
};
// BIO_free returns an int and so does not fit the void function that Freer asks for.
void freeBio(BIO* bio) { BIO_free(bio); }
using Context = std::unique_ptr<EVP_PKEY_CTX, Freer<EVP_PKEY_CTX, EVP_PKEY_CTX_free>>;
using Number = std::unique_ptr<BIGNUM, Freer<BIGNUM, BN_free>>;
using Parameters = std::unique_ptr<OSSL_PARAM, Freer<OSSL_PARAM, OSSL_PARAM_free>>;
using Builder = std::unique_ptr<OSSL_PARAM_BLD, Freer<OSSL_PARAM_BLD, OSSL_PARAM_BLD_free>>;
using Bio = std::unique_ptr<BIO, Freer<BIO, freeBio>>;

EVP_PKEY* key(const std::shared_ptr<void>& held) { return static_cast<EVP_PKEY*>(held.get()); }

// BN_dec2bn stops at the first character that is no digit and returns how many it took. "123x"
// gives 3 against a size of 4, and therefore no number; an empty text gives 0.
Number parseDigits(const std::string& digits) {
  BIGNUM* number = nullptr;
  const int length = BN_dec2bn(&number, digits.c_str());
  Number held(number);
  return length > 0 && static_cast<std::size_t>(length) == digits.size() ? std::move(held) : nullptr;
}

using Transform = int (*)(EVP_PKEY_CTX*, unsigned char*, std::size_t*, const unsigned char*, std::size_t);

// RSA without padding needs input of exactly the key's size, with a value below the modulus. The
// result goes to out first, so a failure leaves block as it was.
bool transform(EVP_PKEY* key, std::string& block, int (*start)(EVP_PKEY_CTX*), Transform run) {
  const Context context(EVP_PKEY_CTX_new(key, nullptr));
  std::string out(block.size(), '\0');
  std::size_t size = out.size();
  if (!context || start(context.get()) <= 0 || EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_NO_PADDING) <= 0 ||
      run(context.get(), reinterpret_cast<unsigned char*>(out.data()), &size,
          reinterpret_cast<const unsigned char*>(block.data()), block.size()) <= 0)
    return false;
  block = std::move(out);
  return true;
}

constexpr std::uint32_t kDelta = 0x9E3779B9;
constexpr int kRounds = 32;

// The length is checked before a byte changes. The halves are copied out and back, as a string's
// bytes need not be aligned for 32-bit access, and are taken in the machine's own byte order.
template <class Round>
void eachBlock(std::string& bytes, Round round) {
  if (bytes.size() % 8 != 0) throw std::logic_error("encrypted bytes come in blocks of 8");
  for (std::size_t i = 0; i < bytes.size(); i += 8) {
    std::uint32_t halves[2];
    std::memcpy(halves, bytes.data() + i, 8);
    round(halves[0], halves[1]);
    std::memcpy(bytes.data() + i, halves, 8);
  }
}

}  // namespace

XteaKey newXteaKey() {
  XteaKey key;
  std::memcpy(key.data(), randomBytes(sizeof key).data(), sizeof key);
  return key;
}

void xteaEncrypt(std::string& bytes, const XteaKey& key) {
  eachBlock(bytes, [&](std::uint32_t& a, std::uint32_t& b) {
    std::uint32_t sum = 0;
    for (int i = 0; i < kRounds; ++i) {
      // In the first round sum is 0 and picks key[0]. With kDelta added, bits 11 and 12 of sum are
      // both 1 and pick key[3] for the other half.
      a += ((b << 4 ^ b >> 5) + b) ^ (sum + key[sum & 3]);
      sum += kDelta;
      b += ((a << 4 ^ a >> 5) + a) ^ (sum + key[sum >> 11 & 3]);
    }
  });
}

void xteaDecrypt(std::string& bytes, const XteaKey& key) {
  eachBlock(bytes, [&](std::uint32_t& a, std::uint32_t& b) {
    // The sum that encryption ends with, modulo 2^32: 0xC6EF3720. The rounds run backwards from
    // it, b before a, because b was changed last and with the new a.
    std::uint32_t sum = kDelta * kRounds;
    for (int i = 0; i < kRounds; ++i) {
      b -= ((a << 4 ^ a >> 5) + a) ^ (sum + key[sum >> 11 & 3]);
      sum -= kDelta;
      a -= ((b << 4 ^ b >> 5) + b) ^ (sum + key[sum & 3]);
    }
  });
}

RsaKey::RsaKey(void* key) : key_(key, [](void* held) { EVP_PKEY_free(static_cast<EVP_PKEY*>(held)); }) {}

std::optional<RsaKey> RsaKey::ofPublic(const std::string& modulus, const std::string& exponent) {
  const Number n = parseDigits(modulus), e = parseDigits(exponent);
  const Builder builder(OSSL_PARAM_BLD_new());
  // The builder refers to n and e without copying them until OSSL_PARAM_BLD_to_param, so both must
  // live that long.
  if (!n || !e || !builder || !OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, n.get()) ||
      !OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, e.get()))
    return std::nullopt;
  const Parameters parameters(OSSL_PARAM_BLD_to_param(builder.get()));
  const Context context(EVP_PKEY_CTX_new_id(EVP_PKEY_RSA, nullptr));
  EVP_PKEY* made = nullptr;
  if (!parameters || !context || EVP_PKEY_fromdata_init(context.get()) <= 0 ||
      EVP_PKEY_fromdata(context.get(), &made, EVP_PKEY_PUBLIC_KEY, parameters.get()) <= 0)
    return std::nullopt;
  return RsaKey(made);
}

std::optional<RsaKey> RsaKey::ofPrivate(std::string_view pem) {
  const Bio bio(BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())));
  EVP_PKEY* read = bio ? PEM_read_bio_PrivateKey(bio.get(), nullptr, nullptr, nullptr) : nullptr;
  if (!read) return std::nullopt;
  // Takes ownership before the type is checked, so a key of another kind is freed on return.
  RsaKey key(read);
  if (!EVP_PKEY_is_a(read, "RSA")) return std::nullopt;
  return key;
}

RsaKey RsaKey::generate(int bits) {
  EVP_PKEY* made = EVP_RSA_gen(static_cast<unsigned>(bits));
  if (!made) throw std::runtime_error("no RSA key could be made");
  return RsaKey(made);
}

std::size_t RsaKey::size() const { return static_cast<std::size_t>(EVP_PKEY_get_size(key(key_))); }

std::string RsaKey::modulus() const {
  BIGNUM* number = nullptr;
  // OpenSSL allocates the number, as the pointer starts null. On failure it stays null and the
  // text comes out empty.
  EVP_PKEY_get_bn_param(key(key_), OSSL_PKEY_PARAM_RSA_N, &number);
  const Number held(number);
  char* digits = number ? BN_bn2dec(number) : nullptr;
  std::string text = digits ? digits : "";
  OPENSSL_free(digits);
  return text;
}

std::string RsaKey::pem() const {
  const Bio bio(BIO_new(BIO_s_mem()));
  if (!bio || !PEM_write_bio_PrivateKey(bio.get(), key(key_), nullptr, nullptr, 0, nullptr, nullptr)) return {};
  char* bytes = nullptr;
  // bytes points into memory of the BIO, so the string has to be copied before bio is freed.
  const long size = BIO_get_mem_data(bio.get(), &bytes);
  return {bytes, static_cast<std::size_t>(size)};
}

bool RsaKey::encrypt(std::string& block) const {
  return block.size() == size() && transform(key(key_), block, &EVP_PKEY_encrypt_init, &EVP_PKEY_encrypt);
}
bool RsaKey::decrypt(std::string& block) const {
  return block.size() == size() && transform(key(key_), block, &EVP_PKEY_decrypt_init, &EVP_PKEY_decrypt);
}

}  // namespace qn
