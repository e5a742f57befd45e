#pragma once

#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/containers.h"
#include "practice/topic.h"

namespace qn::practice {

/// What lies on a square beside a player, shown to him as if it were a container.
class Browsing : public Topic {
 public:
  /// The square that a slot of that window stands for, with the item in the slot; none for any other position.
  std::optional<Place> placeOf(Player& player, const Position& slot) const;

 private:
  void start() override;
  void login(Player& player) override;
  void tick() override { refreshAll(); }

  void onBrowse(Player& player, const request::BrowseField& browse);
  void onClose(Player& player, const request::CloseContainer& close);
  void refreshAll() const;
  void refresh(Player& player) const;
  /// Those that can be moved, the topmost first.
  std::vector<Ref<Item>> itemsOn(const Position& square) const;
};

}  // namespace qn::practice
