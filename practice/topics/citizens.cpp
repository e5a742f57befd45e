#include "practice/topics/citizens.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"
#include "engine/system/data.h"

namespace qn::practice {
namespace {

constexpr int kShortestSilence = 30'000, kLongestSilence = 120'000;  // milliseconds between two sayings
constexpr int kEarshot = 3;                                          // squares at which a citizen talks with somebody

struct Talk {
  std::vector<Weak<Player>> partners;
  std::int64_t nextSaying = 0;
};

/// With whom a citizen talks. He forgets those who have gone away.
std::vector<Weak<Player>>& partnersOf(Creature& citizen) {
  auto& partners = citizen.state<Talk>().partners;
  std::erase_if(partners, [&](const Weak<Player>& each) {
    return !each || !isWithin(each->position(), citizen.position(), kEarshot);
  });
  return partners;
}

void forget(Creature& citizen, const Player& player) {
  std::erase_if(partnersOf(citizen), [&](const Weak<Player>& each) { return each.get() == &player; });
}

bool isGreeting(std::string_view text) { return hasWord(text, "hi") || hasWord(text, "hello"); }

}  // namespace

bool hasWord(std::string_view text, std::string_view word) {
  for (std::string_view each : words(text))
    if (equalsIgnoringCase(trim(each.substr(0, each.find_first_of("!?.,"))), word)) return true;
  return false;
}

void Citizens::start() {
  hear(&Citizens::onCloseChannel);
  game().entered.add([this](Creature& creature) {
    if (creature.citizen) all_.push_back(&creature);
  });
  game().leaving.add([this](Creature& creature) { std::erase(all_, &creature); });
  game().strolling.add([](Creature& creature) { return creature.citizen && !partnersOf(creature).empty(); });
  game().said.add([this](Creature& speaker, const Words& words) {
    Player* player = speaker.player();
    if (!player || (words.mode != MessageMode::Say && words.mode != MessageMode::NpcTo)) return;
    bool isHeard = false;
    for (const Ref<Creature>& citizen : std::vector(all_)) {
      if (!isWithin(citizen->position(), player->position(), kEarshot)) continue;
      isHeard = true;
      player->attempt([&] { listen(*citizen, *player, words.text); });
    }
    if (!isHeard && isGreeting(words.text)) tellWhoIsTooFar(*player);
  });
}

void Citizens::tick() {
  const std::int64_t now = clockMillis();
  for (const Ref<Creature>& each : all_) {
    const Position& at = each->position();
    const auto& sayings = each->citizen->sayings;
    std::int64_t& next = each->state<Talk>().nextSaying;
    if (!partnersOf(*each).empty() || sayings.empty() || now < next || !game().isSeen(at)) continue;
    if (std::exchange(next, now + randomNumber(kShortestSilence, kLongestSilence)) == 0) continue;
    const std::string& text = sayings[static_cast<std::size_t>(randomNumber(0, sayings.size() - 1))];
    game().tell(at, event::Talk{each->name(), 0, MessageMode::Say, text, 0, at});
    game().said(*each, {MessageMode::Say, text});
  }
}

void Citizens::tellWhoIsTooFar(Player& player) const {
  const auto distance = [&](const Ref<Creature>& citizen) {
    return isWithin(citizen->position(), player.position(), kSightX) && sees(player.position(), citizen->position())
               ? stepsBetween(citizen->position(), player.position())
               : INT_MAX;
  };
  const auto nearest = std::ranges::min_element(all_, {}, distance);
  if (nearest != all_.end() && distance(*nearest) < INT_MAX)
    player.tell(MessageMode::Failure, (*nearest)->name() + " is too far away to hear you.");
}

void Citizens::listen(Creature& citizen, Player& player, const std::string& text) {
  if (isGreeting(text)) {
    if (!isTalking(citizen, player)) partnersOf(citizen).push_back(&player);
    if (const auto direction = stepBetween(citizen.position(), player.position())) game().turn(citizen, *direction);
    greeted(citizen, player);
    return answer(citizen, player, citizen.citizen->greeting);
  }
  if (!isTalking(citizen, player) || game().sayingToCitizen(player, citizen, text)) return;
  for (const auto& [word, speech] : citizen.citizen->answers)
    if (hasWord(text, word)) answer(citizen, player, speech);
  if (hasWord(text, "bye")) sayFarewell(citizen, player);
}

void Citizens::answer(Creature& citizen, Player& player, const std::string& text) {
  const std::string spoken = replaceAll(text, "|PLAYERNAME|", player.name());
  player.send(event::Talk{citizen.name(), 0, MessageMode::NpcFrom, spoken, 0, citizen.position()});
  game().said(citizen, {MessageMode::NpcFrom, spoken, 0, player.name()});
}

Creature* Citizens::partnerOf(const Player& player) const {
  for (const Ref<Creature>& citizen : all_)
    if (isTalking(*citizen, player)) return citizen.get();
  return nullptr;
}

bool Citizens::isTalking(Creature& citizen, const Player& player) {
  return std::ranges::any_of(partnersOf(citizen), [&](const Weak<Player>& each) { return each.get() == &player; });
}

/// A farewell would open his tab again.
void Citizens::onCloseChannel(Player& player, const request::CloseNpcChannel&) {
  while (Creature* citizen = partnerOf(player)) forget(*citizen, player);
}

void Citizens::sayFarewell(Creature& citizen, Player& player) {
  forget(citizen, player);
  answer(citizen, player, citizen.citizen->farewell);
}

TOPIC(citizens, Citizens)

}  // namespace qn::practice
