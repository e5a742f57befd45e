#pragma once

#include <deque>
#include <functional>
#include <map>
#include <stdexcept>

#include "engine/base/object.h"
#include "engine/system/disk_folder.h"

struct sqlite3;
struct sqlite3_stmt;

namespace qn::practice {

class DatabaseError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// The world's SQLite database: balances, names and histories. Its tables are listed in database.cpp.
///
/// A statement names its values as "?". `NOW()` is the world's local time as a text. A failure throws DatabaseError.
class Database : public Object {
 public:
  /// In the folder's file, which is made when it is missing and set aside when it is damaged. Without a folder, or in
  /// one that cannot be written, it lives in memory.
  explicit Database(const DiskFolder& folder);
  ~Database() override;
  /// Runs the statements that still wait.
  void destroy() override;

  /// The rows, each by the names of its columns. NULL is left out.
  std::vector<Record> query(const std::string& sql, const List& values = {});
  /// The first column of the first row; none without one.
  Value scalar(const std::string& sql, const List& values = {});
  /// Gives the number of rows that it changed.
  int execute(const std::string& sql, const List& values = {});
  /// On a later turn of the loop, in the order of the calls. A failure is logged.
  void executeLater(std::string sql, List values);
  /// What the work changes is kept when it answers true, and undone when it answers false or throws. They may nest.
  bool transaction(const std::function<bool()>& work);

  /// Of all kinds, since the start.
  std::uint64_t statementsRun() const { return statementsRun_; }

 private:
  /// Gives SQLite's result code.
  int open(const std::string& place);
  void close();
  void run(const std::string& sql, const List& values, const std::function<void(sqlite3_stmt*)>& onRow);
  void runWaiting();

  sqlite3* connection_ = nullptr;
  std::map<std::string, sqlite3_stmt*> prepared_;
  std::deque<std::pair<std::string, List>> waiting_;
  std::uint64_t statementsRun_ = 0;
};

}  // namespace qn::practice
