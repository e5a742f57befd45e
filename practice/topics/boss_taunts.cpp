// A boss who is struck taunts his challenger, and has a new taunt once he has got the right reply.

#include "engine/protocol/messages/chat.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

struct Taunt {
  const char *line, *reply;
};
/// The bot's larger script set knows them all (Ulvane/parts/extras_chat.lua), and its test goes through them.
constexpr Taunt kTaunts[] = {
    {"My shadow alone has felled better than you!", "Then send it out, and go back to bed."},
    {"I have outlived a hundred kings!", "And bored each of them to death."},
    {"The mountains tremble when I speak!", "They are only trying not to laugh."},
    {"No blade has ever touched my armour!", "Nor has a polishing cloth, I see."},
    {"Bards will sing of your defeat!", "They will need a rhyme for wishful."},
    {"Kneel, and I may let you live!", "Not on a floor that you keep like this."},
    {"I have counted the days until this fight!", "So that is what the fingers are for."},
    {"Your courage is but a candle in my storm!", "That explains all the wind."},
    {"This hall will be your tomb!", "I could never afford the rent."},
};

// A player has one quarrel, whichever boss he strikes. The number of right replies picks the taunt
// and wraps round the table: with nine taunts, the ninth right reply brings back the first one.
struct Quarrel {
  std::size_t answered = 0;
  bool isWaiting = false;

  const Taunt& taunt() const { return kTaunts[answered % std::size(kTaunts)]; }
};

bool isBoss(const Creature& creature) { return creature.monster && creature.monster->lore.boss; }

class BossTaunts : public Topic {
  void start() override {
    game().hurt.add([](const Hit& hit) {
      Player* player = hit.source ? hit.source->player() : nullptr;
      if (!player || !isBoss(hit.target)) return;
      Quarrel& quarrel = player->state<Quarrel>();
      // The exchange marks the quarrel as waiting and tells whether it already was, so a row of
      // hits brings one taunt and not one for each hit. After the right reply, the next taunt
      // comes with the next hit.
      if (!std::exchange(quarrel.isWaiting, true)) speak(hit.target, *player, quarrel.taunt().line);
    });
    game().said.add([](Creature& speaker, const Words& words) {
      const Quarrel* quarrel = speaker.findState<Quarrel>();
      // The reply counts only while a taunt is open, and has to match the whole text. No boss
      // needs to be near.
      if (quarrel && quarrel->isWaiting && words.text == quarrel->taunt().reply)
        speaker.state<Quarrel>() = {quarrel->answered + 1, false};
    });
    game().killed.add([](Creature& dead, Creature* by) {
      // Killing a boss, be it the taunting one or another, closes the killer's open taunt. The
      // count stays as it was, so the next boss that he strikes speaks the same line again.
      if (isBoss(dead) && by && by->player()) by->state<Quarrel>().isWaiting = false;
    });
    offer("tauntsAnswered", [this](const std::string& name) { return game().player(name).state<Quarrel>().answered; });
  }

  static void speak(const Creature& boss, Player& to, const std::string& text) {
    to.send(event::Talk{boss.name(), 0, MessageMode::MonsterSay, text, 0, boss.position()});
  }
};

}  // namespace

TOPIC(boss_taunts, BossTaunts)

}  // namespace qn::practice
