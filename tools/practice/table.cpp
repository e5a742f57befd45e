/*
 * Reads text tables into rows and gives access to their traits by name. readTable goes line by
 * line: a line in brackets sets the section and its shared traits, and each later row starts with
 * a copy of these before its own are added. The Row methods interpret the stored text only when
 * asked, with a default for what is missing. Each row keeps its line number so that errors can
 * point to it.
 */
#include "tools/practice/table.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/base/text.h"
#include "engine/system/disk_folder.h"

namespace qn::art {
namespace {

using Traits = std::vector<std::pair<std::string, std::string>>;

// A known name gets the new value, so a row with "speed=50" overrides "speed=100" from its
// section. A word without "=" is stored with an empty value, which Row::has counts as present.
void addTraits(Traits& traits, std::string_view text) {
  for (std::string_view word : words(text)) {
    const std::size_t equals = word.find('=');
    std::string name(word.substr(0, equals)), value(equals == word.npos ? "" : word.substr(equals + 1));
    const auto old = std::find_if(traits.begin(), traits.end(), [&](const auto& trait) { return trait.first == name; });
    if (old != traits.end())
      old->second = std::move(value);
    else
      traits.emplace_back(std::move(name), std::move(value));
  }
}

/// Takes the text up to the next two blanks; a tile's name ends at the first.
std::string_view takeColumn(std::string_view& rest, bool isTile) {
  const std::size_t end = rest.find(isTile ? " " : "  ");
  const std::string_view column = rest.substr(0, end);
  rest = end == rest.npos ? "" : trim(rest.substr(end));
  return column;
}

}  // namespace

int Row::id() const {
  const auto number = toNumber(columns.at(0));
  if (!number) throw std::runtime_error(fmt::format("line {}: \"{}\" is no id", line, columns[0]));
  return static_cast<int>(*number);
}

bool Row::has(std::string_view trait) const {
  for (const auto& [name, value] : traits)
    if (name == trait) return value != "no";
  return false;
}

std::string Row::text(std::string_view trait, std::string_view otherwise) const {
  for (const auto& [name, value] : traits)
    if (name == trait) return value;
  return std::string(otherwise);
}

// A missing trait and one that cannot be read as a number both give the default.
int Row::number(std::string_view trait, int otherwise) const {
  return static_cast<int>(toNumber(text(trait)).value_or(otherwise));
}

// "12/5" gives 12 and 5, "12" gives 12 and 0, and a missing trait gives two zeros.
std::pair<int, int> Row::pair(std::string_view trait) const {
  const std::string value = text(trait);
  const auto parts = split(value, '/');
  const auto part = [&](std::size_t i) { return i < parts.size() ? int(toNumber(parts[i]).value_or(0)) : 0; };
  return {part(0), part(1)};
}

std::vector<Row> readTable(std::string_view text, int columns) {
  std::vector<Row> rows;
  std::string section;
  Traits shared;
  int number = 0;
  for (std::string_view line : split(text, '\n')) {
    ++number;
    line = trim(line);
    if (line.empty() || line[0] == '#') continue;
    if (line[0] == '[') {
      const std::size_t end = line.find(']');
      if (end == line.npos) throw std::runtime_error(fmt::format("line {}: the section's name does not end", number));
      section = line.substr(1, end - 1);
      // Shared traits end with their section; they do not carry over into the next.
      shared.clear();
      addTraits(shared, line.substr(end + 1));
      continue;
    }
    Row row{section, number, {}, shared};
    std::string_view rest = line;
    for (int i = 0; i < columns && !rest.empty(); ++i) {
      // In "5  stone  look=3" the third part holds "=", so it is left for the traits. A plain word
      // in that place is taken as the tile, so a row without a tile must begin its traits with a
      // "name=value".
      if (i == 2 && rest.substr(0, rest.find(' ')).find('=') != rest.npos) break;  // it has no tile
      row.columns.emplace_back(takeColumn(rest, i == 2));
    }
    // Callers must ask for at least two columns, or every row would fail here.
    if (row.columns.size() < 2) throw std::runtime_error(fmt::format("line {}: a row needs a name", number));
    addTraits(row.traits, rest);
    rows.push_back(std::move(row));
  }
  return rows;
}

std::string readText(const std::string& path) {
  auto content = readWhole(path);
  if (!content) throw std::runtime_error("cannot read " + path);
  return *std::move(content);
}

}  // namespace qn::art
