#pragma once

#include "engine/base/convert.h"
#include "practice/kept_file.h"

namespace qn::practice {

struct Account {
  std::string name;
  std::string number;  // its name in versions without account names
  std::string salt, hash;
  std::vector<std::string> characters;  // by their original names (see Characters)
  std::string tokenSecret = {};  // of its second factor; empty: it has none
};
DESCRIBE(Account, name, number, salt, hash, characters, tokenSecret)

/// Who may log in. Of passwords only salted hashes are kept.
class Accounts {
 public:
  /// Reads the folder's file, or makes one with the account for practice.
  explicit Accounts(const DiskFolder& folder);

  /// False, and nothing added, when the name, the number or a character is taken, or the file cannot be written.
  bool add(const std::string& name, const std::string& number, std::string_view password,
           const std::vector<std::string>& characters, const std::string& tokenSecret = {});
  /// The account for practice with a second factor, which is made when it is first asked for. None when that fails.
  const Account* guarded();
  /// None when name and password do not fit each other.
  const Account* find(std::string_view name, std::string_view password) const;
  /// The names of all characters of all accounts.
  std::vector<std::string> characters() const;

  const std::vector<Account>& all() const { return accounts_; }
  const Account* named(std::string_view name) const;
  // Whatever the case.
  bool hasAccount(std::string_view nameOrNumber) const;
  bool hasCharacter(std::string_view name) const;

 private:
  KeptFile file_;
  std::vector<Account> accounts_;
};

}  // namespace qn::practice
