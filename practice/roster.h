#pragma once

#include "practice/character.h"
#include "practice/database.h"

namespace qn::practice {

enum class Sex : std::uint8_t { Female, Male };

/// The database's rows of accounts and characters. They decide what a character is called: scripts rename him there.
/// Characters and accounts are named by their ids.
class Roster {
 public:
  Roster(Database& database, Characters& characters) : database_(database), characters_(characters) {}

  /// Reads the characters of an account, and gives it and them rows where they have none.
  void enroll(const std::string& account, const std::vector<std::string>& firstNames);
  /// The characters as they are called now, in the same order.
  std::vector<const Character*> charactersOf(const std::string& account, const std::vector<std::string>& firstNames);
  /// None when nobody is called so, whatever the case.
  std::optional<std::uint32_t> characterNamed(const std::string& name) const;

  /// 0 for one that has no row.
  std::int64_t accountNamed(const std::string& name) const;
  std::int64_t accountOf(std::uint32_t character) const;
  /// In seconds since 1970.
  std::int64_t premiumUntil(std::int64_t account) const;
  void addPremiumDays(std::int64_t account, int days);
  /// Of the store's two kinds. The transferable ones are also the shop's points.
  std::uint64_t coinsOf(std::int64_t account, ResourceType kind) const;
  /// False, and nothing changed, when they would fall below 0 or the account has no row.
  bool addCoins(std::int64_t account, ResourceType kind, std::int64_t amount);

  /// In all tables. The running game knows the old name until his next login.
  void rename(std::uint32_t character, const std::string& name);
  Sex sexOf(std::uint32_t character) const;
  void setSex(std::uint32_t character, Sex sex);
  /// 1 for players, 2 for game masters; none for one who was taken out of all groups.
  std::optional<int> groupOf(std::uint32_t character) const;

 private:
  Database& database_;
  Characters& characters_;
};

}  // namespace qn::practice
