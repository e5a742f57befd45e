#pragma once

#include "engine/system/json_file.h"

namespace qn::game_quickloot {

/// What a character has chosen.
struct LootLists {
  int filter = 1;                                         // the number of the active list, 1 or 2
  std::vector<std::vector<std::uint16_t>> loots{{}, {}};  // what is skipped, what is accepted
};
DESCRIBE(LootLists, filter, loots)

/// "/settings/sir_rowan_containers.json", where older clients kept a character's lists for all servers.
std::string lootFileOf(std::string_view character);

/// A JsonFile that rejects partly readable lists: a file of another form is set aside like a damaged one.
class LootFile : public JsonFileBase {
 public:
  LootFile() : JsonFileBase({}, &fits) {}
  ~LootFile() { save(); }

  const LootLists& lists() const { return readOnce(), lists_; }
  LootLists& change() { return readOnce(), saveSoon(), lists_; }

 private:
  static bool fits(const Value& stored);
  void take(const Value& stored) const override;
  Value content() const override { return toValue(lists_); }

  mutable LootLists lists_;
};

}  // namespace qn::game_quickloot
