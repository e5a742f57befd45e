/*
 * Keeps accounts and players as rows of a database, beside the character records in characters_.
 * enroll() links the two: it adds the rows that are missing and takes changed names from the
 * database into the records. charactersOf() enrolls before it looks anything up, while the other
 * methods ask or change single rows by name or id and expect them to be there already, except
 * characterNamed(), which may find none.
 */
#include "practice/roster.h"

#include "engine/base/clock.h"
#include "practice/practice_account.h"

namespace qn::practice {
namespace {

constexpr std::int64_t kDay = 86'400;

// What the accounts for practice begin with. All others are free and have nothing.
constexpr std::int64_t kFirstPremiumDays = 365, kFirstCoins = 50'000, kFirstPoints = 25'000, kFirstSecondPoints = 500;

// The name is put into the SQL text itself, since a column cannot be bound as a parameter. Every
// kind but TransferableCoins counts as "coins".
const char* columnOf(ResourceType coins) { return coins == ResourceType::TransferableCoins ? "points" : "coins"; }

// Serves only for the first row of a character; afterwards the database decides. Types 136 and 146
// give Female, 143 gives Male.
Sex sexByLook(const Outfit& outfit) {
  return (outfit.type >= 136 && outfit.type <= 142) || outfit.type == 146 ? Sex::Female : Sex::Male;
}

}  // namespace

void Roster::enroll(const std::string& account, const std::vector<std::string>& firstNames) {
  // The records must be read before firstNamed() can find them below.
  characters_.read(firstNames);
  database_.transaction([&] {
    const bool isRich = account == kAccount || account == kGuardedAccount;
    // An account that exists already is left as it is, so that enrolling again neither refills
    // spent coins nor prolongs premium time.
    database_.execute(
        "INSERT OR IGNORE INTO accounts (name, premium_until, coins, points, points_second) VALUES (?, ?, ?, ?, ?)",
        isRich ? List{account, unixTime() + kFirstPremiumDays * kDay, kFirstCoins, kFirstPoints, kFirstSecondPoints}
               : List{account, 0, 0, 0, 0});
    const std::int64_t accountId = accountNamed(account);
    for (const std::string& firstName : firstNames) {
      const Character& character = characters_.firstNamed(firstName);
      database_.execute("INSERT OR IGNORE INTO players VALUES (?, ?, ?, ?, ?)",
                        {character.id, accountId, firstName, static_cast<int>(sexByLook(character.outfit)),
                         character.isGameMaster ? 2 : 1});
      // The row wins over the record: after a rename it holds the new name, while firstName
      // remains the key by which the character is found.
      if (const Value name = database_.scalar("SELECT name FROM players WHERE id = ?", {character.id}); name.isText())
        characters_.rename(firstName, name.text());
    }
    return true;
  });
}

std::vector<const Character*> Roster::charactersOf(const std::string& account,
                                                   const std::vector<std::string>& firstNames) {
  enroll(account, firstNames);
  std::vector<const Character*> characters;
  for (const std::string& firstName : firstNames) characters.push_back(&characters_.firstNamed(firstName));
  return characters;
}

std::optional<std::uint32_t> Roster::characterNamed(const std::string& name) const {
  const Value id = database_.scalar("SELECT id FROM players WHERE name = ?", {name});
  return id.isNone() ? std::nullopt : std::optional(static_cast<std::uint32_t>(id.whole()));
}

std::int64_t Roster::accountNamed(const std::string& name) const {
  return database_.scalar("SELECT id FROM accounts WHERE name = ?", {name}).whole();
}

std::int64_t Roster::accountOf(std::uint32_t character) const {
  return database_.scalar("SELECT account_id FROM players WHERE id = ?", {character}).whole();
}

std::int64_t Roster::premiumUntil(std::int64_t account) const {
  return database_.scalar("SELECT premium_until FROM accounts WHERE id = ?", {account}).whole();
}

void Roster::addPremiumDays(std::int64_t account, int days) {
  // Days are added to the time that is left, or to the present if it has run out: 30 days on top
  // of 10 left give 40, but a week after the end they give 30 from now.
  database_.execute("UPDATE accounts SET premium_until = max(premium_until, ?) + ? WHERE id = ?",
                    {unixTime(), days * kDay, account});
}

std::uint64_t Roster::coinsOf(std::int64_t account, ResourceType kind) const {
  return database_.scalar(fmt::format("SELECT {} FROM accounts WHERE id = ?", columnOf(kind)), {account}).whole();
}

bool Roster::addCoins(std::int64_t account, ResourceType kind, std::int64_t amount) {
  // Test and change are one statement, so the balance cannot fall below zero: with 100 coins an
  // amount of -150 matches no row, and the result is false.
  const std::string sql =
      fmt::format("UPDATE accounts SET {0} = {0} + ?1 WHERE id = ?2 AND {0} + ?1 >= 0", columnOf(kind));
  return database_.execute(sql, {amount, account}) > 0;
}

void Roster::rename(std::uint32_t character, const std::string& name) {
  database_.transaction([&] {
    // Read before the update, because the lists of deaths and the history need the old name.
    const Value before = database_.scalar("SELECT name FROM players WHERE id = ?", {character});
    database_.execute("UPDATE players SET name = ? WHERE id = ?", {name, character});
    // These tables hold names and not ids, so each of the two columns in both is changed wherever
    // the old name stands.
    for (const char* table : {"player_deaths", "player_deaths_backup"})
      for (const char* column : {"killed_by", "mostdamage_by"})
        database_.execute(fmt::format("UPDATE {0} SET {1} = ? WHERE {1} = ?", table, column), {name, before});
    database_.execute("INSERT INTO change_name_history VALUES (?, ?, ?, ?)", {character, before, name, unixTime()});
    return true;
  });
}

Sex Roster::sexOf(std::uint32_t character) const {
  // Reads 0 as Female, so the numbers that enroll() and setSex() write depend on Sex::Female being
  // 0.
  return database_.scalar("SELECT sex FROM players WHERE id = ?", {character}) == Value(0) ? Sex::Female : Sex::Male;
}

void Roster::setSex(std::uint32_t character, Sex sex) {
  database_.execute("UPDATE players SET sex = ? WHERE id = ?", {static_cast<int>(sex), character});
}

std::optional<int> Roster::groupOf(std::uint32_t character) const {
  const auto group = database_.scalar("SELECT group_id FROM players WHERE id = ?", {character}).whole();
  // enroll() writes 2 for a game master and 1 for others; 0 or less counts as no group.
  return group > 0 ? std::optional(static_cast<int>(group)) : std::nullopt;
}

}  // namespace qn::practice
