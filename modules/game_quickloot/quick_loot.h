#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

/// Quick loot: which items the server takes from corpses for this character, and into which of his bags they go.
class QuickLoot : public Controller {
  OBJECT(QuickLoot)
 public:
  /// The two lists, by their numbers for scripts and in the file.
  enum List { Skipped = 1, Accepted = 2 };
  /// The one that the server obeys. Operations that are given no list mean this one.
  List activeList() const;

  bool lootExists(std::uint16_t itemId, std::optional<List> list = {}) const;
  void addLootList(std::uint16_t itemId, std::optional<List> list = {});
  void removeLootList(std::uint16_t itemId, std::optional<List> list = {});

  void show();
  void hide();
  void toggle();

 private:
  std::array<std::vector<std::uint16_t>, 2> lists_;
};

}  // namespace qn
