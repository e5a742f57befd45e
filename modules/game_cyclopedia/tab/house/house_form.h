#pragma once

#include "engine/toolkit/widget.h"
#include "modules/game_cyclopedia/tab/house/house_rows.h"

namespace qn::game_cyclopedia {

/// The area in which the player sets up one action on one house. It ends with its widget.
class HouseForm : public Object {
 public:
  static Ref<HouseForm> open(Widget& parent, HouseAction action, const HouseRow& house);
  void close();
  HouseAction action() const { return action_; }
  const HouseRow& house() const { return house_; }
  /// How the house stands by now. What the player has entered stays.
  void show(const HouseRow& house);

  /// What to ask him before it is done, and what does it.
  struct Question {
    std::string text;
    std::function<void()> send;
  };
  /// While all that he has entered is valid, as when he has confirmed it.
  Question question() const;

  Signal<"onConfirm"> confirmed;
  Signal<"onClose"> closed;

 private:
  Widget& area() const { return needed(area_.get()); }
  void showFacts();
  void showBids();
  void prepareBid();
  void guardAmount(Widget& field);
  std::string newOwner() const;
  std::optional<std::uint64_t> amount() const;
  /// Shows what is wrong; true when nothing is.
  bool check();

  HouseAction action_{};
  HouseRow house_;
  Weak<Widget> area_;
};

}  // namespace qn::game_cyclopedia
