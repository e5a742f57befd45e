#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/convert.h"

namespace qn::game_mainpanel {

struct ButtonEntry {
  std::string id, tooltip;
  bool visible = true;
  friend bool operator==(const ButtonEntry&, const ButtonEntry&) = default;
};
DESCRIBE(ButtonEntry, id, tooltip, visible)

/// Which window buttons the player wants to see, and in which order.
class ButtonConfig {
 public:
  ButtonConfig() = default;
  /// From a node of the settings; what makes no sense in it is skipped.
  explicit ButtonConfig(const Record& node);
  Record node() const;

  const ButtonEntry* find(std::string_view id) const;
  /// Its place among the displayed ones; those without a place come last.
  std::size_t position(std::string_view id) const;
  std::vector<ButtonEntry> displayed() const;
  std::vector<ButtonEntry> available() const;

  /// Learns the buttons that are new to it. Those that this game lacks keep their arrangement for others, unseen.
  void match(const std::vector<ButtonEntry>& present);
  /// One that is shown again comes last.
  void setVisible(const ButtonEntry& button, bool visible);
  /// Swaps it with the one before (-1) or after (1); false when there is none.
  bool move(const std::string& id, int step);

 private:
  std::vector<ButtonEntry> entries_;
  std::vector<std::string> order_;
  std::set<std::string, std::less<>> missing_;  // in the present game
};

}  // namespace qn::game_mainpanel
