/*
 * Reads, changes and reports a character's wealth in its four stores: coins carried as items, bank
 * gold in Game, account coins in the Roster, and other resources in his own kept state. balance()
 * and setBalance() choose the store by the same cases, so a new store needs a branch in both;
 * add() and spend() rely on that pair. Prices take another path: pay() uses coins before the bank,
 * takeCoins() returns change through giveCoins(), and credit() banks what he cannot carry.
 */
#include "practice/topics/money.h"

#include <fmt/format.h>

#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/store.h"
#include "practice/carried_count.h"
#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

using enum ResourceType;

struct Coin {
  std::uint16_t id;
  std::uint64_t worth;
};
// takeCoins() walks this forwards and giveCoins() backwards, so a new coin must keep the order.
// The first must be worth 1, or giveCoins() could be left with a rest that no coin pays.
constexpr Coin kCoins[] = {{Money::kGoldCoin, 1}, {3035, 100}, {3043, 10'000}};  // the smallest first

struct Balance {
  ResourceType kind{};
  std::uint64_t amount = 0;
};
DESCRIBE(Balance, kind, amount)

struct Balances {
  static constexpr const char* kKeptAs = "balances";
  std::vector<Balance> all;
};
DESCRIBE(Balances, all)

bool isOfAccount(ResourceType kind) { return kind == Coins || kind == TransferableCoins; }

// The carried gold his client was last told. A change of goods that leaves the worth as it was,
// such as 100 small coins becoming one of 100, sends nothing.
struct ToldGold {
  std::uint64_t carried = 0;
};

}  // namespace

void Money::start() {
  game().carriedChanged.add([this](Player& player) {
    const std::uint64_t now = carried(player);
    if (std::exchange(player.state<ToldGold>().carried, now) != now) send(player, GoldEquipped);
  });
  offer("balanceOf", [this](const std::string& name, ResourceType kind) { return balance(game().player(name), kind); });
  offer("setBalance", [this](const std::string& name, ResourceType kind, std::uint64_t amount) {
    setBalance(game().player(name), kind, amount);
  });
}

void Money::login(Player& player) {
  player.state<ToldGold>().carried = carried(player);
  send(player, GoldEquipped);
  for (const auto& [kind, amount] : atFirst_) send(player, kind);
}

// Gold

std::uint64_t Money::carried(const Player& player) const {
  std::uint64_t gold = 0;
  for (const Coin& coin : kCoins) gold += coin.worth * carriedCount(player, coin.id);
  return gold;
}

void Money::pay(Player& player, std::uint64_t price) {
  const std::uint64_t inCoins = std::min(price, carried(player));
  // The bank is asked first, because it may refuse; by then no coin has been taken. With 300
  // carried, a price of 1,000 asks it for 700.
  if (inCoins < price) game().pay(player, price - inCoins);
  takeCoins(player, inCoins);
}

void Money::takeCoins(Player& player, std::uint64_t gold) {
  auto& belongings = topic<Belongings>();
  std::uint64_t taken = 0;
  for (const Coin& coin : kCoins)
    while (taken < gold && carriedCount(player, coin.id) > 0) {
      const Place stack = belongings.findCarried(player, coin.id);
      // Rounded up, so the last coin may overpay. For 150 out of 20 ones and two hundreds: 20
      // ones, then (130 + 99) / 100 = 2 hundreds, which makes 220 and leaves 70 as change.
      const std::uint64_t pieces =
          std::min<std::uint64_t>(stack.item->count(), (gold - taken + coin.worth - 1) / coin.worth);
      belongings.take(player, stack, static_cast<int>(pieces));
      taken += pieces * coin.worth;
    }
  // Unsigned, hence the rule that he must carry enough: a shortfall would wrap into a huge sum.
  // pay() keeps to it by capping at carried().
  giveCoins(player, taken - gold);
}

void Money::giveCoins(Player& player, std::uint64_t gold) {
  auto& belongings = topic<Belongings>();
  std::uint64_t tooMuch = 0;
  for (auto coin = std::rbegin(kCoins); coin != std::rend(kCoins); ++coin)
    while (gold >= coin->worth) {
      const std::uint64_t pieces = std::min<std::uint64_t>(gold / coin->worth, Item::kFullStack);
      const Ref<Item> stack = game().newItem(coin->id, static_cast<int>(pieces));
      // Counted down whether or not the stack fits, so the loop ends. A stack goes to him whole or
      // to the bank whole, and smaller coins are still tried after it.
      gold -= pieces * coin->worth;
      if (stack->weight() <= player.freeCapacity() && stack->count() <= Belongings::piecesWithRoom(player, *stack))
        belongings.give(player, stack);
      else
        tooMuch += pieces * coin->worth;
    }
  if (tooMuch == 0) return;
  credit(player.id(), tooMuch);
  player.tell(MessageMode::Status, fmt::format("You cannot carry {} gold more. It is in your bank account.",
                                               withThousands(std::to_string(tooMuch))));
}

void Money::credit(std::uint32_t characterId, std::uint64_t gold) {
  if (Creature* playing = game().creature(characterId); playing && playing->player())
    return add(*playing->player(), BankBalance, gold);
  // Not playing: a copy of the kept record is changed and saved. An id that is unknown here too
  // changes nothing.
  if (const Character* kept = game().characters().withId(characterId)) {
    Character richer = *kept;
    richer.money += gold;
    game().characters().save(richer);
  }
}

// Balances

std::uint64_t Money::balance(const Player& player, ResourceType kind) const {
  if (kind == BankBalance) return player.money();
  if (kind == GoldEquipped) return carried(player);
  if (isOfAccount(kind)) return game().roster().coinsOf(game().roster().accountOf(player.id()), kind);
  if (const auto* balances = player.findState<Balances>())
    for (const Balance& each : balances->all)
      if (each.kind == kind) return each.amount;
  // Never set for him: what keep() named as the beginning, or 0 for a kind that nobody keeps.
  const auto first = atFirst_.find(kind);
  return first == atFirst_.end() ? 0 : first->second;
}

void Money::setBalance(Player& player, ResourceType kind, std::uint64_t amount) {
  if (kind == BankBalance) return game().setMoney(player, amount);
  if (kind == GoldEquipped) throw std::invalid_argument("carried gold follows the coins");
  if (isOfAccount(kind)) {
    Roster& roster = game().roster();
    const std::int64_t account = roster.accountOf(player.id());
    // addCoins() takes a change, not a total. Going from 50 to 30 wraps as unsigned, and the cast
    // makes it -20.
    roster.addCoins(account, kind, static_cast<std::int64_t>(amount - balance(player, kind)));
    // All characters of the account share these coins, so each one in play is told.
    for (const Ref<Player>& each : game().players())
      if (roster.accountOf(each->id()) == account) send(*each, kind);
    return;
  }
  std::vector<Balance>& all = player.state<Balances>().all;
  // Keeps one entry for a kind, as balance() stops at the first it finds.
  std::erase_if(all, [kind](const Balance& each) { return each.kind == kind; });
  all.push_back({kind, amount});
  send(player, kind);
}

void Money::add(Player& player, ResourceType kind, std::uint64_t amount) {
  setBalance(player, kind, balance(player, kind) + amount);
}

void Money::spend(Player& player, ResourceType kind, std::uint64_t amount, const std::string& refusal) {
  const std::uint64_t before = balance(player, kind);
  if (before < amount) throw Refusal(refusal);
  setBalance(player, kind, before - amount);
}

void Money::send(Player& player, ResourceType kind) const {
  player.send(event::ResourcesBalanceChange{balance(player, kind), kind});
  if (isOfAccount(kind))
    player.send(event::ParseStoreGetCoin{static_cast<std::uint32_t>(balance(player, Coins)),
                                         static_cast<std::uint32_t>(balance(player, TransferableCoins))});
}

TOPIC(money, Money)

}  // namespace qn::practice
