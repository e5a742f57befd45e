#pragma once

#include "modules/game_taskboard/board_part.h"
#include "modules/game_taskboard/creature_picker.h"
#include "modules/game_taskboard/soulseal_entry.h"

namespace qn::game_taskboard {

/// The window in which soulseals buy a fight. The server's list opens it, and it does not need the board's window.
class SoulsealFights : public BoardPart {
  OBJECT(SoulsealFights)
 public:
  using BoardPart::BoardPart;

  void onGameStart() override;
  void onBalance(ResourceType kind, std::uint64_t) override;
  void onGameEnd() override;
  void reset() override { resetState(true); }

 private:
  static constexpr int kAllCategories = 1;
  struct Listed {
    SoulsealEntry entry;
    Value row = {};  // made when it is first needed, and again when the balance covers its price or no longer does
    bool canFight = false;
  };

  void onServerData(const event::SoulsealsData& data);
  void show();
  void hide();
  void resetState(bool dropsEntries);

  bool passes(const SoulsealEntry& entry) const;
  List passingRows();
  void rebuild();
  void refreshAffordability();
  void filter(const std::string& text);
  void changeCategory(const Value& event);
  void syncCategorySelect();
  const char* emptyText() const;

  void select(int listIndex);
  /// The selected one, else a blank.
  const SoulsealEntry& detailed() const;
  bool canFightSelected() const;
  const char* hint() const;
  void fight();

  CreaturePicker picker_{board(), "/game_taskboard/template/html/modal_soulseal.html", "soulsealListScroll"};
  std::vector<Listed> entries_;          // in the order in which they are shown
  std::optional<std::size_t> selected_;  // among them
  std::string searchText_;
  std::int64_t categoryIndex_ = kAllCategories;
};

}  // namespace qn::game_taskboard
