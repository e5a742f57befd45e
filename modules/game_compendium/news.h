#pragma once

#include <optional>

#include "engine/base/value.h"

namespace qn::game_compendium {

inline constexpr const char* kHelpCategory = "QNC";

struct Entry {
  Value id;
  std::string type, headline, message;
  std::string category;             // empty: none
  std::vector<Entry> entries = {};  // under a group header
};

/// A document of news and guides.
struct News {
  std::int64_t timestamp = 0;
  std::vector<Entry> entries;  // the group headers, then the entries that have none

  /// None without a list "gamenews".
  static std::optional<News> of(const Value& document);
};

/// The newer one of the module's own file and the cache.
std::optional<News> localNews();
/// Logs why it could not.
void saveCache(const Value& document);
/// The document in the status service's answer; none, and a line in the log, when it holds none.
Value documentIn(std::string_view reply);

struct Category {
  std::string id, text, icon;
};
/// Those that occur, in the order of their buttons, without that of the help page.
std::vector<Category> categoriesOf(const News& news);

}  // namespace qn::game_compendium
