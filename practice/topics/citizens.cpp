#include "practice/topics/citizens.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"
#include "engine/system/data.h"

namespace qn::practice {
namespace {

constexpr int kShortestSilence = 30'000, kLongestSilence = 120'000;  // milliseconds between two sayings
constexpr int kEarshot = 3;                                          // squares at which a citizen talks with somebody

struct Talk {
  Weak<Player> partner;
  std::int64_t nextSaying = 0;
};

/// With whom a citizen talks. He forgets one who has gone away.
Player* listenerOf(Creature& citizen) {
  Weak<Player>& partner = citizen.state<Talk>().partner;
  if (partner && !isWithin(partner->position(), citizen.position(), kEarshot)) partner = {};
  return partner.get();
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
  game().strolling.add([](Creature& creature) { return creature.citizen && listenerOf(creature); });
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
    if (listenerOf(*each) || sayings.empty() || now < next || !game().isSeen(at)) continue;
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
    citizen.state<Talk>().partner = &player;
    if (const auto direction = stepBetween(citizen.position(), player.position())) game().turn(citizen, *direction);
    greeted(citizen, player);
    return answer(citizen, player, citizen.citizen->greeting);
  }
  if (listenerOf(citizen) != &player || game().sayingToCitizen(player, citizen, text)) return;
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
    if (listenerOf(*citizen) == &player) return citizen.get();
  return nullptr;
}

bool Citizens::isTalking(Creature& citizen, const Player& player) { return listenerOf(citizen) == &player; }

/// A farewell would open his tab again.
void Citizens::onCloseChannel(Player& player, const request::CloseNpcChannel&) {
  while (Creature* citizen = partnerOf(player)) citizen->state<Talk>().partner = {};
}

void Citizens::sayFarewell(Creature& citizen, Player& player) {
  citizen.state<Talk>().partner = {};
  answer(citizen, player, citizen.citizen->farewell);
}

TOPIC(citizens, Citizens)

}  // namespace qn::practice
