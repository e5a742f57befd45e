#include "practice/accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "practice/character.h"
#include "practice/practice_account.h"

namespace qn::practice {
namespace {

constexpr const char* kFile = "accounts.json";

/// Slow on purpose, some 20 ms, for whoever finds the file and tries passwords.
std::string hashOf(std::string_view password, std::string_view salt) {
  constexpr std::uint64_t kCost = 1 << 13, kBlocks = 8, kLanes = 1, kMemory = 32 << 20;
  unsigned char hash[32];
  if (!EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                      salt.size(), kCost, kBlocks, kLanes, kMemory, hash, sizeof hash))
    throw std::runtime_error("a password could not be hashed");
  return base64Encode({reinterpret_cast<const char*>(hash), sizeof hash});
}

}  // namespace

bool Account::owns(std::string_view character) const {
  return std::ranges::find(characters, character) != characters.end();
}

Accounts::Accounts(const DiskFolder& folder) : folder_(folder) {
  if (const auto text = folder.read(kFile)) try {
      accounts_ = fromValue<std::vector<Account>>(jsonDecode(*text));
      return;
    } catch (const std::exception& failure) {
      error("{} cannot be read and is kept beside the new one: {}", kFile, failure.what());
      folder.move(kFile, std::string(kFile) + ".broken");
    }
  add(kAccount, kAccountNumber, kPassword, Characters::forPractice());
}

void Accounts::add(const std::string& name, const std::string& number, std::string_view password,
                   const std::vector<std::string>& characters) {
  const std::string salt = base64Encode(randomBytes(16));
  accounts_.push_back({name, number, salt, hashOf(password, salt), characters});
  folder_.write(kFile, jsonEncode(toValue(accounts_), 2));
}

const Account* Accounts::find(std::string_view name, std::string_view password) const {
  for (const Account& account : accounts_) {
    if (!equalsIgnoringCase(account.name, name) && account.number != name) continue;
    const std::string hash = hashOf(password, account.salt);
    return hash.size() == account.hash.size() && CRYPTO_memcmp(hash.data(), account.hash.data(), hash.size()) == 0
               ? &account
               : nullptr;
  }
  return nullptr;
}

}  // namespace qn::practice
