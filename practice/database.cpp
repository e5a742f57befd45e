/*
 * Keeps one SQLite connection and runs statements on it, each prepared once and kept by its text.
 * query, scalar and execute all go through run, which binds, steps and resets; they differ in what
 * they take from the result. executeLater gathers statements for a later turn of the loop, and
 * destroy runs what is left before it closes. Transactions are savepoints, so they can lie within
 * each other. If the file cannot be opened, the same tables are made in memory.
 */
#include "practice/database.h"

#include <sqlite3.h>

#include <filesystem>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/log.h"

namespace qn::practice {
namespace {

constexpr const char* kFile = "world.db";

// With a write-ahead log a commit does not wait for the disk, and a crash still leaves the file whole.
constexpr const char* kSchema = R"(
PRAGMA journal_mode = WAL;
PRAGMA synchronous = NORMAL;
BEGIN;
CREATE TABLE IF NOT EXISTS accounts (
  id INTEGER PRIMARY KEY,
  name TEXT NOT NULL UNIQUE COLLATE NOCASE,
  premium_until INTEGER NOT NULL DEFAULT 0,
  coins INTEGER NOT NULL DEFAULT 0 CHECK (coins >= 0),
  points INTEGER NOT NULL DEFAULT 0 CHECK (points >= 0),
  points_second INTEGER NOT NULL DEFAULT 0 CHECK (points_second >= 0));
CREATE TABLE IF NOT EXISTS players (
  id INTEGER PRIMARY KEY,
  account_id INTEGER NOT NULL,
  name TEXT NOT NULL UNIQUE COLLATE NOCASE,
  sex INTEGER NOT NULL,
  group_id INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS player_deaths (
  player_id INTEGER NOT NULL, time INTEGER NOT NULL, level INTEGER NOT NULL, killed_by TEXT, mostdamage_by TEXT);
CREATE TABLE IF NOT EXISTS player_deaths_backup (
  player_id INTEGER NOT NULL, time INTEGER NOT NULL, level INTEGER NOT NULL, killed_by TEXT, mostdamage_by TEXT);
CREATE TABLE IF NOT EXISTS shop_history (
  id INTEGER PRIMARY KEY,
  account INTEGER NOT NULL,
  player INTEGER NOT NULL,
  date TEXT NOT NULL,
  title TEXT NOT NULL,
  price INTEGER NOT NULL,
  costSecond INTEGER NOT NULL,
  count INTEGER NOT NULL,
  counterpart TEXT);
CREATE INDEX IF NOT EXISTS shop_history_by_account ON shop_history (account, id);
CREATE TABLE IF NOT EXISTS store_history (
  id INTEGER PRIMARY KEY,
  account INTEGER NOT NULL,
  time INTEGER NOT NULL,
  amount INTEGER NOT NULL,
  coinType INTEGER NOT NULL,
  description TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS store_history_by_account ON store_history (account, id);
CREATE TABLE IF NOT EXISTS change_name_history (
  player_id INTEGER NOT NULL, last_name TEXT NOT NULL, current_name TEXT NOT NULL, changed_name_in INTEGER NOT NULL);
COMMIT;
)";

void now(sqlite3_context* context, int, sqlite3_value**) {
  const std::string text = formatLocalTime(unixTime(), "%Y-%m-%d %H:%M:%S").value_or("");
  sqlite3_result_text(context, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
}

// Places count from 1. Whole numbers are asked for first, so that they are bound as 64-bit
// integers and do not go through a double.
void bindValue(sqlite3_stmt* statement, int place, const Value& value) {
  if (value.isWhole())
    sqlite3_bind_int64(statement, place, value.whole());
  else if (value.isNumber())
    sqlite3_bind_double(statement, place, value.number());
  else if (value.isFlag())
    sqlite3_bind_int(statement, place, value.flag());
  else if (value.isText())
    sqlite3_bind_text(statement, place, value.text().data(), static_cast<int>(value.text().size()), SQLITE_TRANSIENT);
  else if (value.isNone() || value.isNull())
    sqlite3_bind_null(statement, place);
  else
    throw DatabaseError(fmt::format("{} cannot be a value of a statement", value.kindName()));
}

Value columnOf(sqlite3_stmt* row, int column) {
  switch (sqlite3_column_type(row, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return sqlite3_column_int64(row, column);
    case SQLITE_FLOAT:
      return sqlite3_column_double(row, column);
    default:
      // Blobs are read as text too. The text is asked for before its length, as SQLite may convert
      // the value and the length must be that of the result.
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(row, column));
      return std::string_view(text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(row, column)));
  }
}

}  // namespace

Database::Database(const DiskFolder& folder) {
  if (const std::string place = folder.placeOf(kFile); !place.empty()) {
    std::error_code ignored;
    std::filesystem::create_directories(folder.place(), ignored);
    int result = open(place);
    // Only a file that SQLite calls damaged is set aside before a second attempt. Other failures,
    // such as missing rights, leave it where it is and lead to the database in memory.
    if ((result == SQLITE_NOTADB || result == SQLITE_CORRUPT) && folder.setAside(kFile, sqlite3_errstr(result)))
      result = open(place);
    if (result == SQLITE_OK) return;
    error("The world's database cannot be opened, so nothing in it is kept: {}", sqlite3_errstr(result));
  }
  if (const int result = open(":memory:"); result != SQLITE_OK) throw DatabaseError(sqlite3_errstr(result));
}

Database::~Database() { close(); }

void Database::destroy() {
  // The waiting statements need the open connection, so they come before close.
  runWaiting();
  close();
  Object::destroy();
}

int Database::open(const std::string& place) {
  int result = sqlite3_open(place.c_str(), &connection_);
  if (result == SQLITE_OK) result = sqlite3_create_function(connection_, "NOW", 0, SQLITE_UTF8, nullptr, now, {}, {});
  // SQLite reads a file only when it is first used, so damage shows here and not in sqlite3_open.
  if (result == SQLITE_OK) result = sqlite3_exec(connection_, kSchema, nullptr, nullptr, nullptr);
  if (result != SQLITE_OK) close();
  return result;
}

void Database::close() {
  // Statements go first, since sqlite3_close refuses while some are left. Both members are
  // emptied, so a second call, as from the destructor after destroy, does nothing.
  for (const auto& [sql, statement] : std::exchange(prepared_, {})) sqlite3_finalize(statement);
  sqlite3_close(std::exchange(connection_, nullptr));
}

// onRow must not run the same text again, as it would disturb the very statement that is under
// way.
void Database::run(const std::string& sql, const List& values, const std::function<void(sqlite3_stmt*)>& onRow) {
  if (!connection_) throw DatabaseError("the database is closed");
  const auto failure = [&] { return DatabaseError(fmt::format("{} in: {}", sqlite3_errmsg(connection_), sql)); };
  // A new text gives a null entry; if preparing it fails, the entry stays null and the next call
  // tries again.
  sqlite3_stmt*& statement = prepared_[sql];
  if (!statement && sqlite3_prepare_v2(connection_, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK) throw failure();
  if (sqlite3_bind_parameter_count(statement) != static_cast<int>(values.size()))
    throw DatabaseError(fmt::format("{} values do not fit: {}", values.size(), sql));

  // Also resets when something below throws, so that the kept statement can be bound again. The
  // error's text is built before that.
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> resetAtEnd(statement, sqlite3_reset);
  for (std::size_t i = 0; i < values.size(); ++i) bindValue(statement, static_cast<int>(i) + 1, values[i]);
  ++statementsRun_;
  int result = SQLITE_OK;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) onRow(statement);
  if (result != SQLITE_DONE) throw failure();
}

std::vector<Record> Database::query(const std::string& sql, const List& values) {
  std::vector<Record> rows;
  run(sql, values, [&](sqlite3_stmt* row) {
    Record& fields = rows.emplace_back();
    for (int column = 0; column < sqlite3_column_count(row); ++column)
      if (Value value = columnOf(row, column); !value.isNone())
        fields.set(sqlite3_column_name(row, column), std::move(value));
  });
  return rows;
}

Value Database::scalar(const std::string& sql, const List& values) {
  std::optional<Value> first;
  run(sql, values, [&](sqlite3_stmt* row) {
    // A NULL in the first row counts as the first value, so later rows do not replace it.
    if (!first) first = columnOf(row, 0);
  });
  return first.value_or(Value());
}

int Database::execute(const std::string& sql, const List& values) {
  run(sql, values, [](sqlite3_stmt*) {});
  // SQLite counts only inserts, updates and deletes; after another kind of statement this is still
  // the earlier count.
  return sqlite3_changes(connection_);
}

void Database::executeLater(std::string sql, List values) {
  // One event serves the whole batch, so it is added only for the first statement.
  if (waiting_.empty()) addEvent(this, [this] { runWaiting(); });
  waiting_.emplace_back(std::move(sql), std::move(values));
}

void Database::runWaiting() {
  // The queue is emptied before the first statement runs, so one that is added meanwhile waits for
  // another turn. Each failure is caught by itself and the rest still run.
  for (const auto& [sql, values] : std::exchange(waiting_, {})) try {
      execute(sql, values);
    } catch (const DatabaseError& failure) {
      error("A statement failed: {}", failure.what());
    }
}

// Each level uses the same name and SQLite takes the innermost savepoint of that name, so an inner
// undo leaves the outer work alone. The outermost RELEASE is the commit; should it fail, the catch
// undoes the work. What was queued with executeLater meanwhile stays queued even after an undo.
bool Database::transaction(const std::function<bool()>& work) {
  const auto undo = [this] {
    // After some failures SQLite has undone all by itself.
    if (!sqlite3_get_autocommit(connection_)) sqlite3_exec(connection_, "ROLLBACK TO work; RELEASE work", {}, {}, {});
  };
  execute("SAVEPOINT work");
  try {
    if (work()) {
      execute("RELEASE work");
      return true;
    }
  } catch (...) {
    undo();
    throw;
  }
  undo();
  return false;
}

}  // namespace qn::practice
