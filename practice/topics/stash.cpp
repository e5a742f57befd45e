// The supply stash, which counts pieces. A report opens the client's window, so stowing sends none.

#include "engine/protocol/messages/loot.h"
#include "practice/topics/belongings.h"
#include "practice/topics/depots.h"

namespace qn::practice {
namespace {

enum Stowing { kThisItem, kContent, kAllOfType };

class Stash : public Topic {
  void start() override {
    hear(&Stash::onStow);
    hear(&Stash::onWithdraw);
    // True is returned for the stash item only, after its report is sent; use of another item gets
    // false and sends nothing.
    game().usingItem.add([this](Player& player, const Place& place) {
      if (place.item->id() != Depots::kStash) return false;
      report(player);
      return true;
    });
  }

  void report(Player& player) const {
    event::SupplyStash stash;
    for (const auto& [id, count] : topic<Depots>().stash(player)) stash.items.push_back({id, count});
    player.send(stash);
  }

  /// How many pieces went in; 0 for what the stash does not take.
  int stow(Player& player, const Place& from, int count) const {
    // The stash keeps only an id and a number for each kind of item, so a tier above 0 would be
    // lost inside it. Such items are left where they are, as untraded ones are.
    if (!isTraded(*from.item) || *game().describe(*from.item).tier > 0) return 0;
    // Callers may ask for more than there is: Item::kFullStack stands for the whole item, and is
    // cut here to what the item holds.
    count = std::min(count, from.item->count());
    topic<Depots>().stash(player)[from.item->id()] += static_cast<std::uint32_t>(count);
    topic<Belongings>().take(player, from, count);
    return count;
  }

  /// From a container and those in it: all, or all of one type.
  int stowContent(Player& player, const Ref<Item>& container, std::optional<std::uint16_t> onlyId) const {
    int pieces = 0;
    // The loop runs over a copy, because stow takes items out of this same container and would
    // disturb a walk over its own list.
    for (const Ref<Item>& item : std::vector(container->contents())) {
      // With an id, whatever has it goes in. Without one, containers stay behind, and only what
      // lies in them is stowed by the call below.
      if (onlyId ? item->id() == onlyId : !item->isContainer())
        pieces += stow(player, {.container = container, .item = item}, item->count());
      pieces += stowContent(player, item, onlyId);
    }
    return pieces;
  }

  void onStow(Player& player, const request::StowInStash& request) {
    topic<Depots>().requireLocker(player);
    const Place place =
        topic<Belongings>().find(player, {.pos = request.pos, .stackPos = request.stackPos, .itemId = request.itemId});
    // A request for 0 pieces of one item stows 1. For all of a type, the chosen item goes in whole
    // first, wherever it lay.
    int pieces =
        request.kind == kContent
            ? stowContent(player, place.item, {})
            : stow(player, place, request.kind == kThisItem ? std::max<int>(request.count, 1) : Item::kFullStack);
    // The search covers what is inside the worn items, not these themselves, so a worn piece of
    // the wanted type stays on.
    if (request.kind == kAllOfType)
      for (const Ref<Item>& worn : player.worn)
        if (worn) pieces += stowContent(player, worn, request.itemId);
    if (pieces == 0) throw Refusal("The stash does not take this.");
    player.tell(MessageMode::Status, pieces == 1 ? "Stowed 1 item." : "Stowed " + std::to_string(pieces) + " items.");
  }

  /// As many as he asks for and can carry.
  void onWithdraw(Player& player, const request::WithdrawFromStash& request) {
    topic<Depots>().requireLocker(player);
    Depots::Stash& stash = topic<Depots>().stash(player);
    const auto held = stash.find(request.itemId);
    if (held == stash.end() || request.count == 0 || request.count > held->second)
      throw Refusal("Your stash does not hold so many of these.");
    // This piece only serves to measure weight and room; what he receives is made in the loop
    // below.
    const Ref<Item> piece = game().newItem(request.itemId);
    // At least 1, since a weightless item would otherwise divide by zero.
    const std::int64_t weight = std::max<std::int64_t>(piece->weight(), 1);
    std::int64_t pieces = std::min<std::int64_t>(request.count, player.freeCapacity() / weight);
    // The test also catches a negative quotient, should he already carry more than he can.
    if (pieces <= 0) throw Refusal("It is too heavy for you.");
    pieces = std::min<std::int64_t>(pieces, Belongings::piecesWithRoom(player, *piece));
    if (pieces == 0) throw Refusal("There is not enough room.");
    // The entry goes with its last piece, so that the report lists no zeros. After the erase, held
    // must not be used again.
    if ((held->second -= static_cast<std::uint32_t>(pieces)) == 0) stash.erase(held);

    // Stackable items come in full stacks and a remainder, others one by one. Each pass subtracts
    // what the item really counts, so the loop ends only if that is at least 1.
    for (std::int64_t left = pieces; left > 0;) {
      const Ref<Item> item = game().newItem(request.itemId);
      if (item->isStackable()) item->setCount(static_cast<int>(std::min<std::int64_t>(left, Item::kFullStack)));
      left -= item->count();
      topic<Belongings>().give(player, item);
    }
    if (pieces < request.count) player.tell(MessageMode::Status, "You cannot carry all of them.");
    report(player);
  }
};

}  // namespace

TOPIC(stash, Stash)

}  // namespace qn::practice
