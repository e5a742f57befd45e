// Gerold is the banker. He takes a command, asks for what is missing, and carries it out after a "yes": "deposit all",
// "withdraw 500", "transfer 500 to Mira", or the same word by word.

#include <fmt/format.h>

#include <charconv>

#include "practice/topics/citizens.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

constexpr const char* kBanker = "Gerold";
constexpr std::uint64_t kMostAtOnce = 100'000'000;  // a hundred stacks of coins

// What a player has told the banker so far, kept in the player's state between sentences. Gold of
// 0 and an empty receiver mean that this part has still to be asked for.
struct Errand {
  enum Deed { None, Deposit, Withdraw, Transfer } deed = None;
  std::uint64_t gold = 0;
  std::string receiver;
};

std::string goldText(std::uint64_t gold) { return withThousands(std::to_string(gold)) + " gold"; }

/// The first number, such as 500, 20,000 or 20 000; 0 without one.
std::uint64_t numberIn(std::string_view text) {
  std::string digits;
  // Groups of three digits are joined on to the first number: "20 000 gold" gives 20000 and stops
  // at "gold", while "500 20" gives 500, as "20" is no group of three.
  for (std::string_view word : words(text)) {
    std::string next(word);
    std::erase_if(next, [](char sign) { return sign == ',' || sign == '.' || sign == '\xA0'; });
    const bool isNumber = !next.empty() && next.find_first_not_of("0123456789") == std::string::npos;
    if (!digits.empty() && !(isNumber && next.size() == 3)) break;
    if (isNumber) digits += next;
  }
  // from_chars leaves the 0 in place when there are no digits or when they exceed 64 bits, so both
  // read as no amount.
  std::uint64_t number = 0;
  std::from_chars(digits.data(), digits.data() + digits.size(), number);
  return number;
}

class Bank : public Topic {
  void start() override {
    // A new greeting forgets an errand left open in an earlier talk.
    topic<Citizens>().greeted.add([](Creature&, Player& player) { player.state<Errand>() = {}; });
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      // False leaves the sentence to others, a farewell included. The same happens below when
      // listen() has no answer.
      if (citizen.name() != kBanker || hasWord(text, "bye")) return false;
      const std::string answer = listen(player, text);
      if (!answer.empty()) topic<Citizens>().answer(citizen, player, answer);
      return !answer.empty();
    });
  }

  /// Gives his answer, if he has one.
  std::string listen(Player& player, const std::string& text) {
    Errand& errand = player.state<Errand>();
    if (hasWord(text, "balance")) return errand = {}, "Your account balance is " + goldText(player.money()) + ".";
    // A command word replaces a pending errand at any stage, even while a "yes" is awaited.
    for (const auto& [word, deed] :
         {std::pair{"deposit", Errand::Deposit}, {"withdraw", Errand::Withdraw}, {"transfer", Errand::Transfer}})
      if (hasWord(text, word)) {
        // The position is found in the lower-case text but used on the original, so the name keeps
        // its capitals. In "transfer 500 to Mira" it is 12, and 4 further on begins "Mira".
        const std::size_t to = toLower(text).find(" to ");
        errand = {deed, amountIn(player, deed, text), to == text.npos ? "" : std::string(trim(text.substr(to + 4)))};
        return question(errand);
      }
    if (errand.deed == Errand::None) return {};

    // Without a command word the sentence answers the last question. The order is the same as in
    // question(): first the amount, then the receiver, then the confirmation.
    if (errand.gold == 0) {
      errand.gold = amountIn(player, errand.deed, text);
      if (errand.gold == 0) return errand = {}, "Then there is nothing to do.";
    } else if (errand.deed == Errand::Transfer && errand.receiver.empty()) {
      errand.receiver = trim(text);
    } else {
      // The errand is emptied before it is carried out, so a second "yes" does not repeat it. An
      // answer without "yes" drops it.
      const Errand confirmed = std::exchange(errand, {});
      return hasWord(text, "yes") ? carryOut(player, confirmed) : "As you wish.";
    }
    return question(errand);
  }

  // "all" means the carried coins for a deposit, but the account for a withdrawal or a transfer.
  // It is turned into a number now, not when he confirms.
  std::uint64_t amountIn(const Player& player, Errand::Deed deed, const std::string& text) const {
    if (!hasWord(text, "all")) return numberIn(text);
    return deed == Errand::Deposit ? topic<Money>().carried(player) : player.money();
  }

  // Asks for the first missing part, or for confirmation once nothing is missing.
  static std::string question(const Errand& errand) {
    const char* verb = errand.deed == Errand::Deposit    ? "deposit"
                       : errand.deed == Errand::Withdraw ? "withdraw"
                                                         : "transfer";
    if (errand.gold == 0)
      return fmt::format("How much gold would you like to {}? Name an amount, or say {{all}}.", verb);
    if (errand.deed == Errand::Transfer && errand.receiver.empty()) return "To whom?";
    return fmt::format("Would you like to {} {}{}? Say {{yes}} or {{no}}.", verb, goldText(errand.gold),
                       errand.deed == Errand::Transfer ? " to " + errand.receiver : "");
  }

  // The amounts are checked here and not when they are named, because coins and account may change
  // before the "yes".
  std::string carryOut(Player& player, const Errand& errand) {
    auto& money = topic<Money>();
    if (errand.deed == Errand::Deposit) {
      if (errand.gold > money.carried(player)) return "You do not carry so much gold.";
      money.takeCoins(player, errand.gold);
      money.credit(player.id(), errand.gold);
      return "I have added " + goldText(errand.gold) + " to your account.";
    }
    if (errand.gold > player.money()) return "There is not enough gold in your account.";
    if (errand.deed == Errand::Withdraw) {
      if (errand.gold > kMostAtOnce) return "Nobody can carry so much.";
      // Counting the coins before and after tells how many he really received, which can be fewer
      // than he asked for; the answer names that number.
      const std::uint64_t before = money.carried(player);
      game().pay(player, errand.gold);
      money.giveCoins(player, errand.gold);
      const std::uint64_t taken = money.carried(player) - before;
      return taken == 0 ? "You have no room for so much gold." : "Here you are: " + goldText(taken) + ".";
    }
    // An unknown receiver is turned down before any gold leaves the account.
    const Character* receiver = game().characters().named(errand.receiver);
    if (!receiver) return "Nobody of that name has an account here.";
    const std::string answer = "I have transferred " + goldText(errand.gold) + " to " + receiver->name + ".";
    game().pay(player, errand.gold);
    money.credit(receiver->id, errand.gold);
    return answer;
  }
};

}  // namespace

TOPIC(bank, Bank)

}  // namespace qn::practice
