#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/protocol/numbers.h"

namespace qn::game_console {

/// Names in the order in which they were added, each once, whatever its case.
class NameList {
 public:
  NameList() = default;
  explicit NameList(const std::vector<std::string>& names);

  const std::vector<std::string>& names() const { return names_; }
  bool has(std::string_view name) const { return placeOf(name).has_value(); }
  /// Counts from 1.
  std::optional<std::size_t> placeOf(std::string_view name) const;
  /// False when nothing has changed.
  bool add(const std::string& name);
  bool remove(std::string_view name);

 private:
  std::vector<std::string> names_;
  std::unordered_map<std::string, std::size_t> places_;  // by the names in small letters
};

/// Whom the player does not want to hear. It is the same for all his characters.
struct TalkFilter {
  NameList ignored, whitelisted;
  bool useIgnoreList = false, useWhiteList = false;
  bool privateMessages = false, yelling = false;  // are dropped, from all who are not exempt
  bool allowVIPs = false;                         // friends are exempt like those on the white list

  bool drops(const std::string& speaker, MessageMode mode) const;

  // Each change is saved at once.

  /// The list is in use from then on.
  void ignore(const std::string& name);
  void unignore(const std::string& name);
  void whitelist(const std::string& name);
  void unwhitelist(const std::string& name);

  void load();
  void save() const;
};

}  // namespace qn::game_console
