#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qn::art {

/// A row of a catalogue (see things.txt): columns parted by two blanks, then words and "name=value" traits.
struct Row {
  std::string section;
  int line = 0;
  std::vector<std::string> columns;  // all before the traits
  std::vector<std::pair<std::string, std::string>> traits;

  int id() const;
  const std::string& name() const { return columns.at(1); }
  /// Empty when the row has none.
  std::string tile() const { return columns.size() > 2 ? columns[2] : ""; }

  /// Whether the word stands there, and not as "word=no".
  bool has(std::string_view trait) const;
  std::string text(std::string_view trait, std::string_view otherwise = "") const;
  int number(std::string_view trait, int otherwise = 0) const;
  /// "12/5".
  std::pair<int, int> pair(std::string_view trait) const;
};

/// Every row, with the traits of its section where it has none of its own. Throws std::runtime_error that names the
/// line for what is no row.
std::vector<Row> readTable(std::string_view text, int columns);

/// The whole file; throws when it cannot be read.
std::string readText(const std::string& path);

}  // namespace qn::art
