// Auctions of houses, moving out, and transfers. An auction ends a few minutes after its first bid; a move and an
// accepted transfer happen at once. Who cannot pay a month's rent when it is due loses his house.

#include "practice/topics/houses.h"

#include "engine/base/clock.h"
#include "engine/protocol/messages/cyclopedia.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

using Result = event::HouseActionResult;

// The auction's time runs from the first bid, and a month is always 30 days, whatever the calendar
// says.
constexpr std::uint32_t kAuctionLasts = 180, kDay = 86400, kMonth = 30 * kDay;  // seconds
// The name of a house and of the character who rents it at the start. Looked up only when the
// record of that house is first made.
constexpr std::pair<const char*, const char*> kFirstTenants[] = {
    {"Birch House", "Wren"}, {"Library", "Warden"}, {"Farmhouse", "Sorrel"}, {"Hermit's Hut", "Joss"}};

/// Characters are named by their ids; 0: nobody.
struct House {
  // Records are reset by listing their first members in order, as in {id, owner, paidUntil}, so a
  // new member must not come between these three.
  std::uint32_t id = 0;
  // Unix time in seconds, as are bidEnd and transferTime.
  std::uint32_t owner = 0, paidUntil = 0;
  std::uint32_t bidder = 0, bidEnd = 0;
  // What the leading bidder would pay now, and the most he is willing to pay. The bid does not
  // exceed the limit.
  std::uint64_t bid = 0, limit = 0;
  // Set while a transfer waits for an answer; the owner keeps the house until then.
  std::uint32_t heir = 0, transferTime = 0;
  std::uint64_t price = 0;
};
DESCRIBE(House, id, owner, paidUntil, bidder, bidEnd, bid, limit, heir, transferTime, price)

/// For somebody who was away when it happened.
struct Letter {
  std::uint32_t receiver = 0;
  std::string text;
};
DESCRIBE(Letter, receiver, text)

struct Estate {
  static constexpr const char* kKeptAs = "houses";
  // Filled by houses() in the order of the land's facts, one record for each.
  std::vector<House> houses;
  std::vector<Letter> letters;
};
DESCRIBE(Estate, houses, letters)

/// The list that a player has asked for last: he gets it anew whenever a house changes.
struct Viewing {
  std::string town;
};

std::uint32_t now() { return static_cast<std::uint32_t>(unixTime()); }

class Houses : public Topic {
  void start() override {
    hear(&Houses::onList);
    hear(&Houses::onBid);
    hear(&Houses::onMoveOut);
    hear(&Houses::onTransfer);
    hear(&Houses::onCancel);
    hear(&Houses::onAccept);
    hear(&Houses::onReject);
  }

  // Hands over the waiting letters and removes them in the same pass, so each is read once. Asking
  // with findState first avoids creating an estate just to find it empty.
  void login(Player& player) override {
    if (!game().findState<Estate>()) return;
    std::erase_if(game().state<Estate>().letters, [&](const Letter& letter) {
      if (letter.receiver != player.id()) return false;
      player.tell(MessageMode::Game, letter.text);
      return true;
    });
  }

  // A player without a client counts as away, and his text waits for the next login.
  void tellOrWrite(std::uint32_t id, const std::string& text) {
    Creature* playing = game().creature(id);
    if (playing && playing->player() && playing->player()->client)
      playing->player()->tell(MessageMode::Game, text);
    else
      game().state<Estate>().letters.push_back({id, text});
  }

  // Rent comes first, then auctions that have run out. An owned house takes no bids, so one record
  // is not in both cases.
  void tick() override {
    if (!game().findState<Estate>()) return;
    for (House& house : game().state<Estate>().houses) {
      if (house.owner != 0 && now() >= house.paidUntil) {
        if (debit(house.owner, rentOf(house))) {
          // Counted from now and not from the old date: however late the payment is noticed, one
          // month's rent is taken and no arrears follow.
          house.paidUntil = now() + kMonth;
        } else {
          // Must come before the reset below, which wipes the owner who is to be told.
          tellOrWrite(house.owner,
                      fmt::format("You have lost the house \"{}\": your bank account did not cover the rent.",
                                  factsOf(house).name));
          // Keeping only the id makes the house free for bids again and also drops a transfer that
          // was still open.
          house = {house.id};
        }
        tellViewers();
      }
      if (house.bidder == 0 || now() < house.bidEnd) continue;
      // Bid and first rent are taken in one payment, so the winner pays both or nothing. A bid of
      // 501 with a rent of 200 costs 701.
      const bool isPaid = debit(house.bidder, house.bid + rentOf(house));
      tellOrWrite(house.bidder,
                  fmt::format("You have won the auction of the house \"{}\"{}", factsOf(house).name,
                              isPaid ? "." : ", but your bank account did not cover the bid and the rent."));
      // The winner's first month begins now. If he could not pay, the house is free again and the
      // next bid starts a new auction; the second-best bidder does not move up.
      house = isPaid ? House{house.id, house.bidder, now() + kMonth} : House{house.id};
      tellViewers();
    }
  }

  // Go through this for the records, since it adds those that are not there yet. Starting at the
  // present size leaves existing records alone, so a first tenant who has lost his house does not
  // get it back.
  std::vector<House>& houses() {
    std::vector<House>& all = game().state<Estate>().houses;
    const std::vector<HouseFacts>& facts = game().land().types().houses();
    for (std::size_t i = all.size(); i < facts.size(); ++i) {
      all.push_back({facts[i].id});
      for (const auto& [name, tenant] : kFirstTenants)
        if (const Character* owner = game().characters().named(tenant); owner && facts[i].name == name)
          all.back() = {facts[i].id, owner->id, now() + kMonth};
    }
    return all;
  }

  // A record whose house the land no longer knows gets default facts instead of an error.
  HouseFacts factsOf(const House& house) const {
    const std::vector<HouseFacts>& facts = game().land().types().houses();
    const auto found = std::ranges::find(facts, house.id, &HouseFacts::id);
    return found == facts.end() ? HouseFacts() : *found;
  }
  std::uint64_t rentOf(const House& house) const { return factsOf(house).rent; }

  std::string nameOf(std::uint32_t id) const {
    const Character* character = id != 0 ? game().characters().withId(id) : nullptr;
    return character ? character->name : "";
  }

  /// From the bank, also of one who does not play now. False when he has less.
  bool debit(std::uint32_t id, std::uint64_t gold) {
    // One who plays now pays through his live Player, and a refused payment makes attempt return
    // false. The kept record is changed only for somebody who is away.
    if (Creature* playing = game().creature(id); playing && playing->player())
      return playing->player()->attempt([&] { game().pay(*playing->player(), gold); });
    const Character* kept = game().characters().withId(id);
    if (!kept || kept->money < gold) return false;
    // The kept character is read-only, so a copy is changed and saved in its place.
    Character character = *kept;
    character.money -= gold;
    game().characters().save(character);
    return true;
  }

  bool canPay(const Player& player, const House& house, std::uint64_t price) const {
    // Price and rent are not added up, because a huge price from a client could overflow the sum.
    // The first test keeps the subtraction from going below zero. With 1000 gold, a price of 900
    // and a rent of 200 fail, as only 100 are left.
    return price <= player.money() && rentOf(house) <= player.money() - price;
  }

  // A player may lead one auction at a time. This house is left out so that he can change his own
  // limit, and once he is outbid he is free to bid elsewhere.
  bool bidsElsewhere(const Player& player, const House& house) {
    return std::ranges::any_of(houses(),
                               [&](const House& other) { return other.bidder == player.id() && other.id != house.id; });
  }

  event::HouseEntry entryOf(const Player& player, const House& house) {
    using Entry = event::HouseEntry;
    const bool isOffered = house.heir == player.id();
    // The heir is looked at first, since a house in transfer still has its owner. The limit is
    // filled in for the leading bidder alone; others see 0.
    return {.houseId = house.id,
            .state = house.heir    ? Entry::kInTransfer
                     : house.owner ? Entry::kRented
                                   : Entry::kAuctioned,
            .owner = nameOf(house.owner),
            .bidName = nameOf(house.bidder),
            .transferPlayer = nameOf(house.heir),
            .bidEnd = house.bidEnd,
            .hightestBid = house.bid,
            .bidHolderLimit = house.bidder == player.id() ? house.limit : 0,
            .selfCanBid = bidsElsewhere(player, house) ? Entry::kBidsElsewhere : std::uint8_t{},
            .paidUntil = house.paidUntil,
            .time = house.transferTime,
            .transferValue = house.price,
            .hasTransferOwner = isOffered,
            .canAcceptTransfer = isOffered && !canPay(player, house, house.price)};
  }

  void onList(Player& player, const request::RequestHouses& asked) {
    // Remembered so that tellViewers can repeat the same request later.
    player.state<Viewing>().town = asked.town;
    event::HouseList list;
    for (const House& house : houses()) {
      const bool isHis = house.owner == player.id() || house.bidder == player.id() || house.heir == player.id();
      // Without a town the list holds the houses that concern the player: rented, led in an
      // auction, or offered to him.
      if (asked.town.empty() ? isHis : factsOf(house).town == asked.town) list.houses.push_back(entryOf(player, house));
    }
    player.send(list);
  }

  void tellViewers() {
    for (const Ref<Player>& player : game().players())
      if (const auto* viewing = player->findState<Viewing>()) onList(*player, {viewing->town});
  }

  /// Runs an action that returns the result's code or throws a Refusal.
  void act(Player& player, std::uint32_t houseId, std::uint8_t action,
           const std::function<std::uint8_t(House&)>& deed) {
    // Starts as refused, so a deed that throws leaves this code standing and the client still gets
    // an answer.
    Result result{houseId, action, Result::kRefused};
    player.attempt([&] {
      const auto house = std::ranges::find(houses(), houseId, &House::id);
      if (house == houses().end()) throw Refusal("There is no such house.");
      // The deed works on the stored record itself. What it has changed before throwing stays
      // changed.
      result.code = deed(*house);
    });
    player.send(result);
    // Sent after refusals too, because a refused bid may have raised the price that others see.
    tellViewers();
  }

  // With nobody as owner or heir, who is 0 and matches no player, so everybody is refused.
  static void mustBe(const Player& player, std::uint32_t who) {
    if (player.id() != who) throw Refusal("You have no say in this house.");
  }
  // Keeps the owner and his paid time, and clears heir, time and price.
  static std::uint8_t endTransfer(House& house) {
    house = {house.id, house.owner, house.paidUntil};
    return Result::kDone;
  }

  /// Whoever has the highest limit pays one gold more than the next best would have.
  void onBid(Player& player, const request::BidHouse& asked) {
    // On a free house, A's limit of 500 gives a bid of 1. B's limit of 300 is refused but lifts
    // A's bid to 300. C's limit of 800 then takes the lead with a bid of 501.
    act(player, asked.houseId, Result::kBid, [&](House& house) {
      if (house.owner || asked.limit == 0 || bidsElsewhere(player, house))
        throw Refusal("You cannot bid on this house.");
      // Only a check: no gold is set aside, so the payment at the end can still fail.
      if (!canPay(player, house, asked.limit)) return Result::kTooPoor;
      // A limit equal to the leader's loses as well: who came first stays ahead. The leader
      // himself skips this and may set a new limit.
      if (house.bidder != player.id() && asked.limit <= house.limit) {
        house.bid = std::max(house.bid, asked.limit);
        throw Refusal("Somebody else has set a higher limit.");
      }
      // Later bids do not prolong the auction. This line and the next compare with the previous
      // bidder, so they must run before he is replaced.
      if (house.bidder == 0) house.bidEnd = now() + kAuctionLasts;
      if (house.bidder != player.id()) house.bid = house.limit + 1;
      house.bidder = player.id();
      // A leader may lower his limit, but not below the bid that he already holds.
      house.limit = std::max(asked.limit, house.bid);
      return Result::kDone;
    });
  }

  void onMoveOut(Player& player, const request::MoveOutHouse& asked) {
    act(player, asked.houseId, Result::kMoveOut, [&](House& house) {
      mustBe(player, house.owner);
      // The rest of the paid month is not refunded, and an open transfer ends too.
      house = {house.id};
      return Result::kDone;
    });
  }

  void onTransfer(Player& player, const request::TransferHouse& asked) {
    act(player, asked.houseId, Result::kTransfer, [&](House& house) {
      mustBe(player, house.owner);
      // Found among the kept characters, so the heir need not be playing.
      const Character* heir = game().characters().named(asked.newOwner);
      if (!heir) return Result::kNoSuchCharacter;
      if (heir->id == player.id()) throw Refusal("The house is yours already.");
      // A second offer simply replaces the first. No gold moves before the heir accepts.
      house.heir = heir->id;
      house.transferTime = now() + kDay;
      house.price = asked.price;
      return Result::kDone;
    });
  }

  void onCancel(Player& player, const request::CancelHouseTransfer& asked) {
    act(player, asked.houseId, Result::kCancel, [&](House& house) {
      mustBe(player, house.owner);
      return endTransfer(house);
    });
  }

  void onReject(Player& player, const request::RejectHouseTransfer& asked) {
    act(player, asked.houseId, Result::kReject, [&](House& house) {
      mustBe(player, house.heir);
      return endTransfer(house);
    });
  }

  void onAccept(Player& player, const request::AcceptHouseTransfer& asked) {
    act(player, asked.houseId, Result::kAccept, [&](House& house) {
      mustBe(player, house.heir);
      if (!canPay(player, house, house.price)) throw Refusal("You do not have enough gold in the bank.");
      // The heir pays the price and a month's rent, while the old owner gets the price alone: with
      // 1000 and 200, one pays 1200 and the other receives 1000. The credit must come before the
      // record is replaced, which forgets the old owner.
      game().pay(player, house.price + rentOf(house));
      topic<Money>().credit(house.owner, house.price);
      house = {house.id, player.id(), now() + kMonth};
      return Result::kDone;
    });
  }
};

}  // namespace

TOPIC(houses, Houses)

std::uint32_t tenantOf(const Game& game, std::string_view name) {
  // Only reads, and creates no records on the way. An unknown name, a missing estate, a missing
  // record and a free house all give 0.
  const std::vector<HouseFacts>& facts = game.land().types().houses();
  const auto known = std::ranges::find(facts, name, &HouseFacts::name);
  const Estate* estate = game.findState<Estate>();
  if (known == facts.end() || !estate) return 0;
  const auto house = std::ranges::find(estate->houses, known->id, &House::id);
  return house == estate->houses.end() ? 0 : house->owner;
}

}  // namespace qn::practice
