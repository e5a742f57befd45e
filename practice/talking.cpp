/*
 * Decides who hears a player's words. say() makes one event and sends it by mode: to those around,
 * with a range for whispers and yells, or back to the speaker alone when he talks to an
 * inhabitant. Private messages go to one named player instead.
 */
#include "practice/talking.h"

#include "engine/protocol/step.h"

namespace qn::practice {

constexpr std::size_t kLongestText = 255;
constexpr int kYellRange = 30, kWhisperRange = 1;  // squares

void Talking::say(Player& player, MessageMode mode, const std::string& text) {
  // Blank or overlong text is dropped without an answer; the length counts bytes, and 255 still
  // pass.
  if (trim(text).empty() || text.size() > kLongestText) return;
  const Position& at = player.position();
  event::Talk talk{player.data.name, player.level(), mode, text, 0, at};
  switch (mode) {
    case MessageMode::Say:
      game_.tell(at, talk);
      inhabitants_.hear(player, text);
      break;
    case MessageMode::Whisper:
      for (const Ref<Player>& other : game_.players()) {
        if (!sees(other->position(), at)) continue;
        const bool isClose = other->position().z == at.z && stepsBetween(other->position(), at) <= kWhisperRange;
        // Set anew for each listener, since all share one event: one square away the words arrive,
        // two squares away only "(whispers)".
        talk.text = isClose ? text : "(whispers)";
        other->send(talk);
      }
      break;
    case MessageMode::Yell:
      talk.text = toUpper(text);
      // Sight does not matter here: 30 squares away on the same floor hears it, 31 does not.
      for (const Ref<Player>& other : game_.players())
        if (other->position().z == at.z && stepsBetween(other->position(), at) <= kYellRange) other->send(talk);
      break;
    case MessageMode::NpcTo:
      player.send(talk);
      inhabitants_.hear(player, text);
      break;
    default:
      throw Refusal("Nobody hears you there.");
  }
}

void Talking::on(Player& player, const request::TalkPrivately& talk) {
  if (talk.mode == MessageMode::NpcTo) return say(player, talk.mode, talk.text);
  if (talk.mode != MessageMode::PrivateTo || trim(talk.text).empty() || talk.text.size() > kLongestText) return;
  Player* receiver = game_.playerNamed(talk.receiver);
  if (!receiver) throw Refusal("Nobody of that name is in the game.");
  receiver->send(event::Talk{player.data.name, player.level(), MessageMode::PrivateFrom, talk.text, 0, {}});
}

}  // namespace qn::practice
