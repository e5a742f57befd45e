/*
 * Reads the members of a party hunt from its text and works out the transfers that even out their
 * balances. Reading looks for the first label, takes the five figures after it and finds the name
 * in what stood before it, so it works with line breaks or without. Splitting takes off each
 * member's extra cost, shares the total equally and lets those above the share pay those below. It
 * keeps no state between calls.
 */
#include "modules/game_lootsplitter/split.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "engine/base/ascii.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_lootsplitter {
namespace {

constexpr std::string_view kMarker = "Session data:", kLeaderMark = "(Leader", kBlanks = " \t\r\n\f\v";
// In the order of the text. Figures has the same order, and readHunters takes the first three by
// their index.
constexpr std::array<std::string_view, 5> kLabels{"Loot:", "Supplies:", "Balance:", "Damage:", "Healing:"};
using Figures = std::array<std::string_view, kLabels.size()>;

/// Takes these characters from the front of the text.
std::string_view takeAll(std::string_view& text, std::string_view characters) {
  // When the text holds nothing else, the search gives npos and all of it is taken.
  const std::string_view taken = text.substr(0, text.find_first_not_of(characters));
  text.remove_prefix(taken.size());
  return taken;
}

/// The five figures of a member from the front of the text, which stays as it is unless all are there.
std::optional<Figures> takeFigures(std::string_view& text) {
  // Works on a copy, so that a failure halfway leaves the caller's text where it was.
  std::string_view rest = text;
  Figures figures;
  for (std::size_t i = 0; i < kLabels.size(); ++i) {
    takeAll(rest, kBlanks);
    if (!rest.starts_with(kLabels[i])) return {};
    rest.remove_prefix(kLabels[i].size());
    takeAll(rest, kBlanks);
    // Only the balance may be negative.
    figures[i] = takeAll(rest, kLabels[i] == "Balance:" ? "0123456789,-" : "0123456789,");
    if (figures[i].empty()) return {};
  }
  text = rest;
  return figures;
}

double numberOf(std::string_view figure) {
  const std::string digits = replaceAll(figure, ",", "");
  const auto number = toNumber(digits);
  // "1,234" becomes 1234. A lone "-" or a misplaced one gets this far and throws, which ends the
  // reading of the whole text.
  if (!number || !std::isfinite(*number)) throw std::invalid_argument("Error processing numeric value: " + digits);
  return *number;
}

// For nothing but blanks the search gives npos, and adding 1 wraps to 0: the result is empty.
std::string_view withoutEnd(std::string_view text) { return text.substr(0, text.find_last_not_of(kBlanks) + 1); }

bool isNameCharacter(char c) { return isAsciiLetter(c) || c == '\'' || c == '-' || kBlanks.find(c) != kBlanks.npos; }

std::string withoutGroups(std::string_view name) {
  std::string plain;
  // Each round drops one group in brackets and the blanks before it: "Anna (x) Lee" gives "Anna",
  // then " Lee" is added. A bracket that is never closed stays.
  for (std::size_t open, close; (close = name.find(')', open = name.find('('))) != name.npos;) {
    plain += withoutEnd(name.substr(0, open));
    name.remove_prefix(close + 1);
  }
  return std::string(trim(plain.append(name)));
}

/// Whom the text names at its end. A line of its own is a name whatever it holds; in running text, a name begins after
/// the last character that plain names do not have.
Hunter hunterNamedBy(std::string_view text) {
  text = withoutEnd(text);
  const bool isClosed = text.ends_with(')');
  // For "Anna (Leader)" the closing bracket is set aside and the rest ends with the mark. The name
  // is then sought in what comes before it.
  const bool isLeader = text.substr(0, text.size() - isClosed).ends_with(kLeaderMark);
  const std::size_t end = isLeader ? text.size() - isClosed - kLeaderMark.size() : text.size();
  const std::string_view name = withoutEnd(text.substr(0, end));

  std::size_t begin = name.rfind('\n');
  // A colon after the last line break shows that the line holds more than a name, so it is treated
  // as running text.
  if (begin == name.npos || name.find(':', begin) != name.npos)
    for (begin = name.size(); begin > 0 && isNameCharacter(name[begin - 1]);) --begin;
  return {.name = withoutGroups(text.substr(begin)), .isLeader = isLeader};
}

// Halves go up: 2.5 gives 3 and -2.5 gives -2.
std::string goldOf(double amount) { return groupThousands(roundToWhole(std::floor(amount + 0.5))); }

}  // namespace

std::optional<std::vector<Hunter>> readHunters(std::string_view text) {
  const std::size_t marker = text.find(kMarker);
  if (marker == text.npos) return {};
  text.remove_prefix(marker + kMarker.size());

  std::vector<Hunter> hunters;
  for (std::size_t at; (at = text.find(kLabels[0])) != text.npos;) {
    const std::string_view before = text.substr(0, at);
    text.remove_prefix(at);
    const auto figures = takeFigures(text);
    if (!figures) {
      // Dropping part of the label also makes sure that the next search does not find the same one
      // again.
      text.remove_prefix(kLabels[0].size() - 1);  // its colon ends whatever stands before the next name
      continue;
    }
    Hunter hunter = hunterNamedBy(before);
    // The first leader stands. Another one is left out, and his figures have already been taken
    // from the text.
    if (hunter.isLeader && !hunters.empty() && hunters.front().isLeader) continue;
    hunter.loot = numberOf((*figures)[0]);
    hunter.supplies = numberOf((*figures)[1]);
    hunter.balance = numberOf((*figures)[2]);
    // The leader goes to the front, where the check above looks for him; the others keep the order
    // of the text.
    const auto place = hunter.isLeader ? hunters.begin() : hunters.end();
    hunters.insert(place, std::move(hunter));
  }
  return hunters;
}

std::optional<std::string> splitText(const std::vector<Hunter>& hunters, const TermsByName& terms) {
  struct Account {
    // Points into hunters, which outlives the accounts.
    const std::string* name;
    double gold;
  };
  std::vector<Account> accounts;
  double total = 0;
  for (const Hunter& hunter : hunters) {
    const auto found = terms.find(hunter.name);
    const Terms his = found == terms.end() ? Terms() : found->second;
    if (his.isRemoved) continue;
    // An extra cost lowers what the member is counted as having, so the others bear a part of it.
    total += accounts.emplace_back(Account{&hunter.name, hunter.balance - his.extraCost}).gold;
  }
  if (accounts.empty()) return {};
  const InEnglish forOthers;
  const double share = total / static_cast<double>(accounts.size());
  // From here on, gold is the distance from the share: above 0 is to be paid out, below 0 is to be
  // received. Balances of 300, 0 and -60 have a share of 80 and become 220, -80 and -140; the
  // first pays 80 and then 140.
  for (Account& account : accounts) account.gold -= share;

  // Less than a coin is neither paid nor owed.
  std::string transfers;
  // Kept from one receiver to the next: a payer's gold only falls and a receiver's never rises
  // above 0, so those passed over need no second look.
  auto payer = accounts.begin();
  for (Account& receiver : accounts)
    while (receiver.gold <= -1) {
      payer = std::find_if(payer, accounts.end(), [](const Account& account) { return account.gold >= 1; });
      if (payer == accounts.end()) break;
      // Both sides are at least 1 here, so each round moves at least one coin and the loop ends.
      // Fractions stay behind: 33.4 owed moves 33.
      const double amount = std::floor(std::min(-receiver.gold, payer->gold));
      transfers += fmt::format("- {} should transfer {} to {}\n", *payer->name, roundToWhole(amount), *receiver.name);
      payer->gold -= amount;
      receiver.gold += amount;
    }
  return fmt::format("- Loot Splitter -\n\n- Bank transfers:\n{}\n- Total profit: {} $ ({} $ each)",
                     transfers.empty() ? "No transfers needed.\n" : transfers, goldOf(total), goldOf(share));
}

}  // namespace qn::game_lootsplitter
