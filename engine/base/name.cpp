/*
 * Keeps one copy of each text in a table that is never freed, so that equal texts give equal
 * pointers.
 */
#include "engine/base/name.h"

#include <unordered_set>

namespace qn {

namespace {
struct Hash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
std::unordered_set<std::string, Hash, std::equal_to<>>& names() {
  static auto* names = new std::unordered_set<std::string, Hash, std::equal_to<>>;
  return *names;
}
}  // namespace

const std::string& Name::empty() {
  static const std::string& empty = *names().emplace().first;
  return empty;
}

Name::Name(std::string_view text) {
  auto found = names().find(text);
  if (found == names().end()) found = names().emplace(text).first;
  // An unordered_set leaves its elements where they are when it grows, so the pointer stays good
  // for later comparisons and reads.
  text_ = &*found;
}

Name Name::existing(std::string_view text) {
  auto found = names().find(text);
  Name name;
  if (found != names().end()) name.text_ = &*found;
  return name;
}

}  // namespace qn
