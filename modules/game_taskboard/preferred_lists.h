#pragma once

#include "modules/game_taskboard/board_part.h"
#include "modules/game_taskboard/creature_picker.h"
#include "modules/game_taskboard/preferred_slots.h"

namespace qn::game_taskboard {

/// The window in which creatures are wished for or ruled out as bounties. A change shows before the server answers.
class PreferredLists : public BoardPart {
  OBJECT(PreferredLists)
 public:
  using BoardPart::BoardPart;

  void onGameStart() override;
  void onBoardHide() override { hide(); }
  void onBalance(ResourceType kind, std::uint64_t) override;
  void reset() override;

 private:
  struct Offered {
    std::uint16_t raceId;
    std::string name;
    Value row;
  };

  void show();
  void hide();
  void onServerData(event::PreferredServerData data);
  void rebuildSlots();
  void rebuildMonsters();
  void filter(const std::string& text);
  void select(std::uint16_t raceId);

  /// Whether it stands in any cell but that one.
  bool isRaceAssigned(std::uint16_t raceId, int slot, std::string_view field) const;
  std::uint32_t clearCost() const { return removeCost_ > 0 ? removeCost_ : kAssignCost; }
  void act(std::uint8_t slot, const std::string& action, std::optional<std::int64_t> cost);
  void assign(const CellKind& cell, std::uint8_t slot);
  void clear(const CellKind& cell, std::uint8_t slot, std::optional<std::int64_t> cost);
  void putInto(const CellKind& cell, std::uint8_t slot, std::uint16_t raceId);
  void buySlot(std::uint8_t slot, std::optional<std::int64_t> price);

  CreaturePicker picker_{board(), "/game_taskboard/template/html/modal_preferred.html", "monsterListScroll"};
  std::vector<event::PreferredSlot> slots_;
  std::uint32_t removeCost_ = 0;
  std::vector<Offered> offered_;  // by name
  Value slotRecords_ = List();
  std::string searchText_;
  std::uint16_t selectedRaceId_ = 0;
};

}  // namespace qn::game_taskboard
