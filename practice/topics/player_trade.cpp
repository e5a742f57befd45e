// Two players offer each other one item each, with all that it holds. When both accept, all changes hands or nothing.

#include "engine/protocol/messages/trade.h"
#include "engine/protocol/step.h"
#include "practice/topics/belongings.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

constexpr int kReach = 2;  // squares between the two
constexpr std::size_t kMostItems = 100;

// One side of a trade. A trade is mutual when two offers name each other as partner; until then it
// is a question that the other may ignore.
struct Offer {
  Weak<Player> partner;
  Ref<Item> item;               // none: he offers nothing
  // A snapshot from the moment of the offer. It serves inspection, and endIfBroken compares the
  // item with it.
  std::vector<ItemData> shown;  // the item, then its contents
  bool isAccepted = false;
};

/// The one whose offer answers his, or none.
Player* answering(Player& player) {
  Player* partner = player.state<Offer>().partner.get();
  return partner && partner->state<Offer>().partner.get() == &player ? partner : nullptr;
}

class PlayerTrade : public Topic {
  void start() override {
    hear(&PlayerTrade::onOffer);
    hear(&PlayerTrade::onInspect);
    hear(&PlayerTrade::onAccept);
    hear(&PlayerTrade::onReject);
    // Catches changes to what he carries at once. Walking apart changes nothing carried, so tick
    // checks for that.
    game().carriedChanged.add([this](Player& player) { endIfBroken(player); });
  }

  void login(Player& player) override { end(player); }
  void logout(Player& player) override { end(player); }
  void tick() override {
    for (const Ref<Player>& player : game().players()) endIfBroken(*player);
  }

  // Depth first: the item, then each thing inside followed directly by its own contents. The index
  // of an inspect request counts in this order.
  std::vector<ItemData> listOf(const Item& item) const {
    std::vector<ItemData> list{game().describe(item)};
    for (const Ref<Item>& inside : item.contents()) std::ranges::move(listOf(*inside), std::back_inserter(list));
    return list;
  }

  void onOffer(Player& player, const request::OfferTrade& request) {
    Creature* asked = game().creature(request.creature);
    Player* partner = asked ? asked->player() : nullptr;
    if (!partner || partner == &player) throw Refusal("You can only trade with another player.");
    if (!isWithin(player.position(), partner->position(), kReach)) throw Refusal(partner->name() + " is too far away.");
    if (player.state<Offer>().item) throw Refusal("You are already trading.");
    const Offer& other = partner->state<Offer>();
    // A partner who has already offered to this player is no obstacle: this offer is then the
    // answer to his.
    if (other.item && other.partner.get() != &player) throw Refusal(partner->name() + " is already trading.");
    const Ref<Item> item = topic<Belongings>().find(player, request.item).item;
    if (!player.carries(*item) || item == player.purse()) throw Refusal("You can only offer what you carry.");
    const std::vector<ItemData> shown = listOf(*item);
    // The container counts too, and a stack counts as one entry: a bag with 99 things passes, with
    // 100 it does not.
    if (shown.size() > kMostItems) throw Refusal("You cannot trade more than 100 items at once.");

    player.state<Offer>() = {partner, item, shown};
    player.send(event::GameOwnTrade{player.name(), shown});
    // A first offer only informs the partner. With an answer in place, both see the other's goods
    // from here on.
    if (!other.item) return partner->tell(MessageMode::Look, player.name() + " wants to trade with you.");
    player.send(event::GameCounterTrade{partner->name(), other.shown});
    partner->send(event::GameCounterTrade{player.name(), shown});
  }

  void onInspect(Player& player, const request::InspectTradeItem& inspect) {
    Player* owner = inspect.counterOffer ? answering(player) : &player;
    // A counter offer exists only once both offers name each other; an index past the end is
    // ignored.
    if (!owner || inspect.index >= owner->state<Offer>().shown.size()) return;
    const ItemData& item = owner->state<Offer>().shown[inspect.index];
    player.tell(MessageMode::Look, "You see " + counted(item.count, game().newItem(item.id)->type().name()) + ".");
  }

  void onAccept(Player& player, const request::AcceptTrade&) {
    // His offer is tested once more, since he may have moved since the last round. If it is
    // broken, end clears it and answering then finds nobody.
    endIfBroken(player);
    Player* partner = answering(player);
    if (!partner) return;
    player.state<Offer>().isAccepted = true;
    if (!partner->state<Offer>().isAccepted)
      return partner->tell(MessageMode::Look, player.name() + " accepts the trade.");

    // Held here because end clears both offers, and with them the references to the items.
    const Ref<Item> his = player.state<Offer>().item, hers = partner->state<Offer>().item;
    // Both sides are tested before anything moves, so that a failure leaves everything where it
    // was.
    const bool isPossible = canTake(player, *hers, his) && canTake(*partner, *his, hers);
    // The offers must be gone before the items move; otherwise the change in what is carried would
    // look like a broken trade and cancel it.
    end(player, isPossible ? "The trade is done." : "One of you lacks the room or the capacity for this trade.");
    if (!isPossible) return;
    // Both items leave before either arrives, so that each can use the room and capacity the other
    // frees.
    takeFrom(player, *his);
    takeFrom(*partner, *hers);
    receive(player, hers);
    receive(*partner, his);
  }

  /// Where he would put it when he has given the other away: in a bag, else on his back or in a hand.
  static std::optional<Place> placeFor(const Player& player, const Item& item, const Item* given = nullptr) {
    for (const Ref<Item>& worn : player.worn)
      if (worn != player.purse())
        if (const auto room = Belongings::roomFor(item, worn); room && !(given && given->holds(*room->container)))
          return room;
    // The container that holds the given item will have its place free, even if it is full now.
    // The purse is no such place.
    if (given && given->holder() && !(player.purse() && player.purse()->holds(*given)))
      return Place{.container = given->holder()};
    for (const InventorySlot slot : {InventorySlot::Back, InventorySlot::Left, InventorySlot::Right})
      if (const Ref<Item>& worn = player.worn[static_cast<std::size_t>(slot)];
          (!worn || worn.get() == given) && (slot != InventorySlot::Back || item.isContainer()))
        return Place{.slot = slot};
    return {};
  }

  static bool canTake(const Player& player, const Item& item, const Ref<Item>& given) {
    // The weight given away is credited first: with 20 free, giving 50 and taking 65 is possible,
    // since 65 is at most 70.
    return item.weight() <= player.freeCapacity() + given->weight() && placeFor(player, item, given.get());
  }

  void takeFrom(Player& player, const Item& item) {
    auto& belongings = topic<Belongings>();
    // Found by address, not by kind, so that an equal item elsewhere in his bags is not taken
    // instead.
    belongings.take(player, belongings.findCarried(player, [&](const Item& each) { return &each == &item; }),
                    item.count());
  }

  void receive(Player& player, const Ref<Item>& item) {
    // By now the other item is gone, so nothing needs to be discounted. Should no place be found,
    // the item goes to the square he stands on.
    topic<Belongings>().put(player, placeFor(player, *item).value_or(Place{.square = player.position()}), item);
  }

  void onReject(Player& player, const request::RejectTrade&) { end(player); }

  /// What is traded is always what was shown.
  void endIfBroken(Player& player) {
    const Offer& offer = player.state<Offer>();
    if (!offer.item) return;
    // Only kind and count are compared, in order; adding, removing or rearranging contents breaks
    // the offer.
    const auto isSame = [](const ItemData& a, const ItemData& b) { return a.id == b.id && a.count == b.count; };
    if (!offer.partner || !isWithin(player.position(), offer.partner->position(), kReach) ||
        !player.carries(*offer.item) || !std::ranges::equal(listOf(*offer.item), offer.shown, isSame))
      end(player);
  }

  static void end(Player& player, const char* why = "The trade is cancelled.") {
    if (!player.state<Offer>().item) return;
    // The pair is formed before either offer is cleared, because answering needs both. A partner
    // who has not answered is not told.
    for (Player* each : {&player, answering(player)}) {
      if (!each) continue;
      each->state<Offer>() = {};
      each->send(event::GameCloseTrade{});
      each->tell(MessageMode::Look, why);
    }
  }
};

}  // namespace

TOPIC(player_trade, PlayerTrade)

}  // namespace qn::practice
