#pragma once

#include "engine/base/convert.h"
#include "practice/kept_file.h"

namespace qn::practice {

struct Account {
  std::string name;
  std::string number;  // its name in versions without account names
  std::string salt, hash;
  std::vector<std::string> characters;

  bool owns(std::string_view character) const;
};
DESCRIBE(Account, name, number, salt, hash, characters)

/// Who may log in. Of passwords only salted hashes are kept.
class Accounts {
 public:
  /// Reads the folder's file, or makes one with the account for practice.
  explicit Accounts(const DiskFolder& folder);

  void add(const std::string& name, const std::string& number, std::string_view password,
           const std::vector<std::string>& characters);
  /// None when name and password do not fit each other.
  const Account* find(std::string_view name, std::string_view password) const;
  /// The names of all characters of all accounts.
  std::vector<std::string> characters() const;

  const Account* named(std::string_view name) const;

 private:
  KeptFile file_;
  std::vector<Account> accounts_;
};

}  // namespace qn::practice
