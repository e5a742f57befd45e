/*
 * Keeps the party's members in a map by creature id and draws the window and the copied text from
 * it. The map is fed from two sides: a full server report replaces it, while looks at the shields
 * of nearby players add, rename and remove members in between. Both ways end in updateWindow(),
 * and refresh() and partyText() read the map through totals() and leaderFirst(). endedAt_ stops
 * the session's clock once the character is out of the party; the figures then stay until a look
 * finds him in a party again and resets them.
 */
#include "modules/game_analyser/classes/party_hunt.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/graphics/window.h"
#include "modules/game_lootsplitter/loot_splitter.h"
#include "modules/gamelib/players.h"

namespace qn::game_analyser {
namespace {

// The first two are spans in which an empty report counts as a reset, the third is the least time
// between two looks at the shields.
constexpr std::int64_t kResetIsAnsweredIn = 5000, kDataIsRecentFor = 10'000, kBetweenUpdates = 500;  // milliseconds
// Three members make a list of 40 + 3 * 61 = 223.
constexpr int kMemberHeight = 61, kBelowMembers = 40;

const char* nameOf(PartyPrices prices) { return prices == PartyPrices::Market ? N_("Market") : N_("Leader"); }
std::int64_t balanceOf(const event::PartyMember& figures) { return figures.loot - figures.supplies; }

// Tells a party whose session has just begun from one with figures, when a report brings members
// but no names.
bool hasDoneNothing(const event::PartyMember& member) {
  return member.loot == 0 && member.supplies == 0 && member.damage == 0 && member.healing == 0;
}

// The label's "on" state marks a loss; a balance of exactly zero leaves it off.
void showBalance(Widget& label, const event::PartyMember& figures) {
  label.setText(groupThousands(balanceOf(figures)));
  label.setOn(balanceOf(figures) < 0);
}

// Texts and colors alternate in the list, so a text added here needs its color right after it.
List balanceTooltip(const event::PartyMember& figures) {
  constexpr const char *kWords = "#ece4d6", *kCoin = "yellow";
  return {tr("Loot: %s ", groupThousands(figures.loot)),          kWords, "$\n", kCoin,
          tr("Supplies: %s ", groupThousands(figures.supplies)),  kWords, "$\n", kCoin,
          tr("Balance: %s ", groupThousands(balanceOf(figures))), kWords, "$",   kCoin};
}

// The prefix goes before each of the three lines: a line break for the totals, a line break and a
// tab for a single member.
std::string goldLines(const event::PartyMember& figures, std::string_view before) {
  return fmt::format("{0}Loot: {1}{0}Supplies: {2}{0}Balance: {3}", before, groupThousands(figures.loot),
                     groupThousands(figures.supplies), groupThousands(balanceOf(figures)));
}

}  // namespace

bool isLeaderParty() {
  const LocalPlayer* player = session().localPlayer();
  return player && isPartyLeader(*player);
}

Class& PartyHuntAnalyser::type() {
  using Self = PartyHuntAnalyser;
  // Built at the first call and kept from then on, with the base class's type as its parent.
  static Class c =
      Class::of<Self>("PartyHuntAnalyser", Analyser::type())
          .operation("onPartyAnalyzer",
                     [](Self& self, std::uint32_t seconds, std::uint32_t leaderId, std::uint8_t priceType,
                        std::vector<event::PartyMember> members, std::vector<event::PartyMemberName> names) {
                       self.onPartyAnalyzer({seconds, leaderId, priceType, std::move(members), std::move(names)});
                     })
          .operation("startEvent", [](Self& self) { self.sessionStart = unixTime(); })
          .operation("clipboardData", &Self::clipboardData)
          .operation("lootSplitter", &Self::lootSplitter)
          .property("lootType", [](Self& self) { return static_cast<int>(self.lootType_); })
          .property("membersName",
                    [](Self& self) {
                      std::map<std::uint32_t, std::string> names;
                      for (const auto& [id, member] : self.members_) names[id] = member.name;
                      return names;
                    })
          .property("membersData",
                    [](Self& self) {
                      // Scripts read these rows by position: id, highlight, loot, supplies,
                      // damage, healing. The names are in membersName under the same keys.
                      std::map<std::uint32_t, List> rows;
                      for (const auto& [id, member] : self.members_) {
                        const event::PartyMember& his = member.figures;
                        rows[id] = {id,         static_cast<int>(his.highlight), his.loot, his.supplies, his.damage,
                                    his.healing};
                      }
                      return rows;
                    })
          .property("leaderID", readField<&Self::leaderID_>)
          .property("leader", [](Self&) { return isLeaderParty(); })
          .property("loot", [](Self& self) { return self.totals().loot; })
          .property("supplies", [](Self& self) { return self.totals().supplies; })
          .property("balance", [](Self& self) { return balanceOf(self.totals()); });
  return c;
}

// The throttle's fields, nextUpdate_ and isUpdateScheduled_, are left alone, since a look that is
// already queued still runs and lowers the flag itself.
void PartyHuntAnalyser::clear() {
  members_.clear();
  leaderID_ = 0;
  lootType_ = PartyPrices::Market;
  resetExpectedUntil_ = dataIsRecentUntil_ = 0;
  endedAt_ = 0;
}

// The server's reports

void PartyHuntAnalyser::requestReset() {
  // The deadline is set before the request goes out, so that meansReset() knows the empty report
  // that answers it.
  resetExpectedUntil_ = clockMillis() + kResetIsAnsweredIn;
  session().send(request::ResetPartyAnalyzer{});
}

/// Whether an empty report means that the hunt was reset. Outside a party it tells the hunt's end.
bool PartyHuntAnalyser::meansReset() const {
  // Either a reset was asked for within the last 5 seconds or a full report came within the last
  // 10. With a full report at 20,000 ms and no request, an empty one at 29,999 is a reset and one
  // at 30,000 is not.
  const LocalPlayer* player = session().localPlayer();
  return player && isInParty(*player) && clockMillis() < std::max(resetExpectedUntil_, dataIsRecentUntil_);
}

void PartyHuntAnalyser::onPartyAnalyzer(const event::PartyAnalyzer& report) {
  // Without names or without members the report can't fill the map, so it counts as empty.
  const bool isEmpty = report.members.empty() || report.names.empty();
  // The second half lets a report without names still set the clock if its members are all at
  // zero. One without members leaves the clock as it is. With the time at 1000 and 300 seconds
  // reported, the session began at 700.
  if (!isEmpty || (!report.members.empty() && std::ranges::all_of(report.members, hasDoneNothing)))
    followClock(unixTime() - report.seconds);
  if (isEmpty) {
    if (meansReset()) reset();
    return;
  }
  // A full report proves that the hunt goes on, so the session's end moves with the clock again.
  endedAt_ = 0;
  leaderID_ = report.leaderId;
  lootType_ = static_cast<PartyPrices>(report.priceType);
  // The request is settled by a full report too; from here on only the 10 seconds of the next line
  // let an empty one reset.
  resetExpectedUntil_ = 0;
  dataIsRecentUntil_ = clockMillis() + kDataIsRecentFor;

  // The old map is kept aside for its names only. Members whom the report leaves out vanish, and
  // one whom it lists without a name keeps the name known from before, or becomes "Unknown".
  auto before = std::exchange(members_, {});
  for (const auto& [id, name] : report.names) before[id].name = name;
  // Taken by value, because the gold is clamped in place and the report is const. Damage and
  // healing need no clamp, as totals() doesn't add them up.
  for (event::PartyMember figures : report.members) {
    constexpr std::int64_t kMostGold = 1LL << 46;  // so that the sums of any number of members fit
    for (std::int64_t* gold : {&figures.loot, &figures.supplies}) *gold = std::clamp(*gold, -kMostGold, kMostGold);
    const std::string& name = before[figures.memberId].name;
    members_[figures.memberId] = {name.empty() ? "Unknown" : name, figures};
  }
  updateWindow();
}

// Shields

void PartyHuntAnalyser::onShieldChange(const Creature& creature, Shield) {
  // The second condition catches those who lose their shield: a member who leaves is no longer in
  // a party, but he is still in the map.
  if (creature.isPlayer() && (isInParty(creature) || !members_.empty())) scheduleUpdate();
}

// The first change is handled at once, and those that follow within half a second share one later
// look. After a look at 10,000 ms, a change at 10,200 queues one for 10,500, and further changes
// until then return at the first line.
void PartyHuntAnalyser::scheduleUpdate() {
  if (isUpdateScheduled_) return;
  if (clockMillis() >= nextUpdate_) return performUpdate();
  isUpdateScheduled_ = true;
  const CodeOwnerScope own(module());
  scheduleEvent(
      this, [this] { performUpdate(); }, nextUpdate_ - clockMillis());
}

void PartyHuntAnalyser::performUpdate() {
  // Lowered before the early returns below, or a look without a player or party would block every
  // later one.
  isUpdateScheduled_ = false;
  nextUpdate_ = clockMillis() + kBetweenUpdates;
  LocalPlayer* player = session().localPlayer();
  if (!player) return;
  if (!isInParty(*player)) {
    // sessionEnd() gives back endedAt_ once it is set, so further looks outside the party keep the
    // first moment.
    if (!members_.empty()) endedAt_ = sessionEnd();
    return;
  }
  // An ended hunt or an empty map means that this party is new. The character himself is added
  // below, so the next look finds a member and doesn't reset again.
  if (endedAt_ || members_.empty()) reset();
  std::vector<Creature*> around = world().spectators(player->position());
  // It does no harm if he is among the spectators already, since handling the same creature twice
  // changes nothing.
  around.push_back(player);
  for (const Creature* seen : around) {
    if (!seen->isPlayer()) continue;
    const std::uint32_t id = seen->creatureId();
    // A leader who is out of sight isn't found here, and the id known so far stays.
    if (isInParty(*seen) && isPartyLeader(*seen)) leaderID_ = id;
    // try_emplace leaves the figures of a known member untouched and only his name is renewed. A
    // new one starts at zero until a report brings his figures.
    if (isInParty(*seen))
      members_.try_emplace(id, Member{{}, {.memberId = id, .highlight = 1}}).first->second.name = seen->name();
    else if (seen->shield() != Shield::None)  // one without any waits for the server's word
      members_.erase(id);
  }
  updateWindow();
}

// The window

std::vector<const PartyHuntAnalyser::Member*> PartyHuntAnalyser::leaderFirst() const {
  std::vector<const Member*> all;
  for (const auto& [id, member] : members_) all.insert(id == leaderID_ ? all.begin() : all.end(), &member);
  return all;
}

// Only loot and supplies are summed. The limit set on them in onPartyAnalyzer() keeps the sums
// from overflowing.
event::PartyMember PartyHuntAnalyser::totals() const {
  event::PartyMember sum;
  for (const auto& [id, member] : members_) {
    sum.loot += member.figures.loot;
    sum.supplies += member.figures.supplies;
  }
  return sum;
}

void PartyHuntAnalyser::refresh() {
  showText("session", sessionLength(sessionStart, sessionEnd()));
  showText("lootType", tr(nameOf(lootType_)));
  const event::PartyMember sum = totals();
  showNumber("loot", sum.loot);
  showNumber("supplies", sum.supplies);
  showBalance(find("balance"), sum);
  find("hint").setVisible(members_.empty());

  Widget& rows = find("party");
  // Has to come before the loop, which takes one row for each member by its index.
  keepRows(rows, "PartyMemberInfo", members_.size());
  rows.setHeight(kBelowMembers + kMemberHeight * static_cast<int>(members_.size()));
  for (std::size_t i = 0; const Member* member : leaderFirst()) {
    const event::PartyMember& figures = member->figures;
    Widget& row = *rows.children().at(i++);
    row.setId(std::to_string(figures.memberId));
    row.find("name").setText(member->name);
    // Rows are reused for other members, so the mark is also emptied, not just set.
    row.find("leaderMark").setText(figures.memberId == leaderID_ ? tr("Leader") : "");
    showBalance(row.find("balance"), figures);
    row.find("balance").setColoredTooltip(balanceTooltip(figures));
    row.find("damage").setText(groupThousands(figures.damage));
    row.find("healing").setText(groupThousands(figures.healing));
  }
}

bool PartyHuntAnalyser::showMenu(std::optional<Point> at) { return session().localPlayer() && Analyser::showMenu(at); }

void PartyHuntAnalyser::fillMenu(Menu& menu) {
  if (isLeaderParty()) {
    // Resetting goes through the server: the figures here are cleared when its empty report
    // arrives.
    menu.option(N_("Reset Data of Current Party Session"), [this] { requestReset(); });
    // The option names the prices to change to. lootType_ isn't touched here but follows with the
    // server's next full report.
    menu.option(lootType_ == PartyPrices::Market ? N_("Use Leader Prices") : N_("Use Market Prices"),
                [] { session().send(request::SwitchPartyAnalyzerPrices{}); });
    menu.separator();
  }
  menu.option(N_("Copy to Clipboard"), [this] { clipboardData(); });
  // Offered only while the splitter is loaded; lootSplitter() asks again, as it may be gone by the
  // time of the click.
  if (loaded<LootSplitter>()) menu.option(N_("Copy to LootSplitter"), [this] { lootSplitter(); });
}

// The party text. The splitter and other programs read it, so it stays in English.

std::string PartyHuntAnalyser::partyText() const {
  // Must stand before the first formatting and lasts until the function returns.
  const InEnglish forOthers;
  std::string text = fmt::format("{}\nLoot Type: {}{}", sessionHeading(sessionStart, sessionEnd()), nameOf(lootType_),
                                 goldLines(totals(), "\n"));
  for (const Member* member : leaderFirst()) {
    const event::PartyMember& figures = member->figures;
    text += fmt::format("\n{}{}{}\n\tDamage: {}\n\tHealing: {}", member->name,
                        figures.memberId == leaderID_ ? " (Leader)" : "", goldLines(figures, "\n\t"),
                        groupThousands(figures.damage), groupThousands(figures.healing));
  }
  return text;
}

void PartyHuntAnalyser::clipboardData() { Window::the().setClipboardText(partyText()); }

void PartyHuntAnalyser::lootSplitter() {
  if (auto* splitter = loaded<LootSplitter>()) splitter->showSplitOf(partyText());
}

}  // namespace qn::game_analyser
