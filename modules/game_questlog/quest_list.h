#pragma once

#include "engine/protocol/messages/quests.h"

namespace qn::game_questlog {

struct QuestRow {
  std::uint16_t id = 0;
  std::string name;
  bool isComplete = false, isHidden = false;
  int pin = 0;  // 0: not pinned; a later pin has a higher number
};

/// What the player has marked, by the quests' ids.
struct QuestMarks {
  std::vector<std::uint16_t> pinned, hidden;  // the latest pin last
};
DESCRIBE(QuestMarks, pinned, hidden)

/// The character's quests, as the player has arranged them.
class QuestList {
 public:
  void set(const std::vector<event::Quest>& quests, const QuestMarks& marks = {});
  QuestMarks marks() const;
  void togglePin(std::uint16_t id);
  void toggleHidden(std::uint16_t id);
  /// By one of the four texts of the selector; any other changes nothing.
  void sortBy(std::string_view order);

  struct Filter {
    bool showsComplete = true;
    bool showsHidden = false;  // those alone
    std::string search = {};   // a part of the name, in whatever case
  };
  /// The pinned ones first.
  std::vector<QuestRow> shown(const Filter& filter) const;
  std::size_t completed() const;
  std::size_t hidden() const;

 private:
  enum Order { Ascending, Descending, CompletedOnTop, CompletedOnBottom };
  void sort();

  std::vector<QuestRow> rows_;
  Order order_ = Ascending;
  int lastPin_ = 0;
};

}  // namespace qn::game_questlog
