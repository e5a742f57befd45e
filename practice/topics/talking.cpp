// What players say, and who hears it.

#include "engine/base/one_line.h"
#include "engine/protocol/step.h"
#include "practice/topic.h"
#include "practice/topics/report_queue.h"

namespace qn::practice {
namespace {

// Measured after the text has been put on one line; exactly 255 still passes. Letters that take
// several bytes use it up sooner.
constexpr std::size_t kLongestText = 255;          // bytes
constexpr int kYellRange = 30, kWhisperRange = 1;  // squares

class Talking : public Topic {
  void start() override {
    hear(&Talking::onTalk);
    hear(&Talking::onTalkInChannel);
    hear(&Talking::onTalkPrivately);
  }

  void onTalk(Player& player, const request::Talk& talk) { say(player, {MessageMode::Say, inOneLine(talk.text)}); }
  void onTalkInChannel(Player& player, const request::TalkInChannel& talk) {
    say(player, {talk.mode, inOneLine(talk.text), talk.channelId});
  }
  void onTalkPrivately(Player& player, const request::TalkPrivately& talk) {
    say(player, {talk.mode, inOneLine(talk.text), 0, talk.receiver});
  }

  // Blank words are dropped without a message. The others are first offered to game().saying; if
  // that returns true they are neither delivered nor announced by said.
  void say(Player& player, const Words& words) {
    if (trim(words.text).empty()) return;
    if (words.text.size() > kLongestText) throw Refusal("That is too long to be said at once.");
    if (game().saying(player, words)) return;
    deliver(player, words);
    // Reached only when deliver has not thrown, so refused words are not reported as said.
    game().said(player, words);
  }

  void deliver(Player& player, const Words& words) {
    const Position& at = player.position();
    event::Talk talk{player.name(), player.level(), words.mode, words.text, 0, at};
    switch (words.mode) {
      case MessageMode::Say:
        return game().tell(at, talk);
      case MessageMode::Whisper:
        // Whoever sees the speaker learns that he whispers, but only those within one square get
        // the words. The message is shared by the loop, so its text is set anew for each listener.
        for (const Ref<Player>& other : game().players()) {
          if (!sees(other->position(), at)) continue;
          talk.text = isWithin(other->position(), at, kWhisperRange) ? words.text : "(whispers)";
          other->send(talk);
        }
        return;
      case MessageMode::Yell:
        talk.text = toUpper(words.text);
        // Distance alone decides here; unlike a whisper, a yell needs no sight of the speaker.
        for (const Ref<Player>& other : game().players())
          if (isWithin(other->position(), at, kYellRange)) other->send(talk);
        return;
      case MessageMode::NpcTo:
        return;  // his client has shown it, and the citizens listen by themselves
      case MessageMode::PrivateTo:
        return tellPrivately(player, words, MessageMode::PrivateFrom);
      case MessageMode::GamemasterTo:
        requireGameMaster(player);
        return tellPrivately(player, words, MessageMode::GamemasterPrivateFrom);
      case MessageMode::GamemasterBroadcast:
        requireGameMaster(player);
        // A broadcast belongs to no place, so the speaker's position is taken out.
        talk.pos.reset();
        for (const Ref<Player>& other : game().players()) other->send(talk);
        return;
      // Channel and private requests bring their mode from the client, so any mode not handled
      // above ends here.
      default:
        throw Refusal("Nobody hears you there.");
    }
  }

  void tellPrivately(const Player& player, const Words& words, MessageMode heardAs) {
    Player* receiver = game().playerNamed(words.receiver);
    if (!receiver) throw Refusal("Nobody of that name is in the game.");
    // A player can still be in the game without a client, and then he is found by name but cannot
    // be reached.
    if (!receiver->client) throw Refusal(receiver->name() + " has lost the connection and cannot hear you.");
    // The mode is the receiver's counterpart of the one spoken in, and no position is given away.
    receiver->send(event::Talk{player.name(), player.level(), heardAs, words.text, 0, {}});
  }
};

}  // namespace

TOPIC(talking, Talking)

}  // namespace qn::practice
