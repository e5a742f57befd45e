/*
 * Keeps the accounts in a list in memory; add() writes the whole of it to a JSON file. The
 * constructor fills the list from that file or starts it with the account for practice, then adds
 * what a kept list lacks. find() is the way to log in, by name or number. The pointers given out
 * lead into the list, so they hold only until another account is added.
 */
#include "practice/accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>

#include "engine/system/data.h"
#include "practice/character.h"
#include "practice/practice_account.h"

namespace qn::practice {
namespace {

constexpr const char* kFile = "accounts.json";

/// Deliberately slow, about 20 ms, against guessing passwords from a stolen file.
std::string hashOf(std::string_view password, std::string_view salt) {
  // scrypt needs about 128 * 8192 * 8 bytes here, or 8 MiB, and fails if that is above kMemory, 32
  // MiB. Another cost, block or lane count gives other hashes, so the passwords in a kept file
  // would no longer fit.
  constexpr std::uint64_t kCost = 1 << 13, kBlocks = 8, kLanes = 1, kMemory = 32 << 20;
  unsigned char hash[32];
  if (!EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                      salt.size(), kCost, kBlocks, kLanes, kMemory, hash, sizeof hash))
    throw std::runtime_error("a password could not be hashed");
  return base64Encode({reinterpret_cast<const char*>(hash), sizeof hash});
}

Account newAccount(const std::string& name, const std::string& number, std::string_view password,
                   const std::vector<std::string>& characters) {
  const std::string salt = base64Encode(randomBytes(16));
  return {name, number, salt, hashOf(password, salt), characters};
}

bool isCalled(const Account& account, std::string_view name) {
  // Some accounts have an empty number, which an empty name would otherwise match.
  return !name.empty() && (equalsIgnoringCase(account.name, name) || account.number == name);
}

}  // namespace

Accounts::Accounts(const DiskFolder& folder) : file_(folder, kFile) {
  const bool isKept = file_.read([this](const Value& content) {
    if (!content.isList()) throw WrongKind("a list", content);
    accounts_ = fromValue<std::vector<Account>>(content);
  });
  if (!isKept) {
    // One can practise also where nothing can be written.
    accounts_ = {newAccount(kAccount, kAccountNumber, kPassword, Characters::forPractice())};
    file_.write(toValue(accounts_));
  }

  // A file of earlier days lacks the newer characters for practice.
  const auto practice = std::ranges::find(accounts_, kAccount, &Account::name);
  // What is added below is not written at once; it goes into the file with the next add(), and
  // until then each start adds it again.
  if (practice == accounts_.end()) return;
  for (const std::string& name : Characters::forPractice())
    if (!hasCharacter(name)) practice->characters.push_back(name);
  // It has the same password, whose hash need not be worked out twice.
  if (!hasAccount(kFreeAccount) && !hasCharacter(kFreeCharacter))
    accounts_.push_back({kFreeAccount, "", practice->salt, practice->hash, {kFreeCharacter}});
}

std::vector<std::string> Accounts::characters() const {
  std::vector<std::string> names;
  for (const Account& account : accounts_)
    names.insert(names.end(), account.characters.begin(), account.characters.end());
  return names;
}

bool Accounts::add(const std::string& name, const std::string& number, std::string_view password,
                   const std::vector<std::string>& characters, const std::string& tokenSecret) {
  // Name and number are each held against all names and numbers; an empty number never counts as
  // taken.
  if (hasAccount(name) || hasAccount(number)) return false;
  if (std::ranges::any_of(characters, [this](const std::string& each) { return hasCharacter(each); })) return false;
  // Added before writing, since the file is made from the list, and taken off again if that fails.
  accounts_.push_back(newAccount(name, number, password, characters));
  accounts_.back().tokenSecret = tokenSecret;
  if (file_.write(toValue(accounts_))) return true;
  accounts_.pop_back();
  return false;
}

const Account* Accounts::guarded() {
  // Refused when the account is there already, which keeps its secret. named() then finds it, or
  // nothing if it could not be made.
  add(kGuardedAccount, "", kPassword, {kGuardedCharacter}, hexText(randomBytes(20)));
  return named(kGuardedAccount);
}

bool Accounts::hasAccount(std::string_view nameOrNumber) const {
  return std::ranges::any_of(accounts_, [&](const Account& account) { return isCalled(account, nameOrNumber); });
}

bool Accounts::hasCharacter(std::string_view name) const {
  return std::ranges::any_of(characters(), [&](const std::string& each) { return equalsIgnoringCase(each, name); });
}

const Account* Accounts::named(std::string_view name) const {
  const auto found = std::ranges::find(accounts_, name, &Account::name);
  return found == accounts_.end() ? nullptr : &*found;
}

const Account* Accounts::find(std::string_view name, std::string_view password) const {
  for (const Account& account : accounts_) {
    if (!isCalled(account, name)) continue;
    const std::string hash = hashOf(password, account.salt);
    // CRYPTO_memcmp reads the same length from both, so the sizes are compared first.
    return hash.size() == account.hash.size() && CRYPTO_memcmp(hash.data(), account.hash.data(), hash.size()) == 0
               ? &account
               : nullptr;
  }
  return nullptr;
}

}  // namespace qn::practice
