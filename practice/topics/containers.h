#pragma once

#include "engine/protocol/messages/containers.h"
#include "practice/topic.h"

namespace qn::practice {

/// The containers that players have open, and what they are told of them. One that is out of reach closes.
class Containers : public Topic {
 public:
  /// Without a number: the one that it has already, or a free one. Throws a Refusal.
  void open(Player& player, Ref<Item> container, std::optional<std::uint8_t> number = {});
  /// What a place in one of his windows means, on the page that it shows. Throws a Refusal.
  Place placeAt(Player& player, const Position& at) const;

  /// How many things it takes from him: a client without pages would not show more than the first one.
  static std::size_t capacityFor(const Player& player, const Item& container);
  /// Whether he carries it, or it lies in his locker.
  bool isHisOwn(const Player& player, const Item& item) const;
  /// The same, or it lies beside him.
  bool isInReach(const Player& player, const Item& item) const;

  // These tell everybody who has the container open.
  void add(Item& container, const Ref<Item>& item, bool inFront = false);
  void remove(Item& container, const Item& item);
  void changed(const Item& container, const Item& item);

  /// Whoever claims it says that he may not open this one, since it is another's.
  Claim<const Player&, const Item&> withholding;
  /// A handler may put another container in place of the one that he opens.
  Hook<Player&, Ref<Item>&> opening;
  /// Whoever claims it says that he reaches this container, which lies neither on the map nor in another.
  Claim<const Player&, const Item&> reaching;
  /// What his window is about to show.
  Hook<const Item&, event::ContainerOpen&> describing;

 private:
  void start() override;
  void login(Player& player) override { player.open.clear(); }

  void onOpen(Player& player, const request::OpenContainer& open);
  void onClose(Player& player, const request::CloseContainer& close);
  void onOpenParent(Player& player, const request::OpenParentContainer& open);
  void onSeek(Player& player, const request::SeekInContainer& seek);

  /// The page with this item, or the last one.
  void showPage(Player& player, std::uint8_t number, std::size_t index) const;
  /// Calls `tell(player, number)` for every window that shows the container.
  template <class Tell>
  void forWindowsOf(const Item& container, Tell&& tell) const;
  /// An item has come or gone. Pages move up, so they are sent anew in place of `message(number)`.
  template <class Message>
  void resized(const Item& container, Message&& message);
  void closeWhatIsFar(Player& player) const;
};

}  // namespace qn::practice
