#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// Citizens answer who has greeted them, and now and then say something to nobody. What else they do for a player
/// claims the game's sayingToCitizen.
class Citizens : public Topic {
 public:
  /// To this player alone. "|PLAYERNAME|" stands for his name.
  void answer(Creature& citizen, Player& player, const std::string& text);
  /// The citizen in earshot whom he has greeted, or none.
  Creature* partnerOf(const Player& player) const;
  /// Whether the player has greeted him, and has neither taken leave nor gone away.
  static bool isTalking(Creature& citizen, const Player& player);

  /// Before the citizen answers the greeting.
  Hook<Creature& /*citizen*/, Player&> greeted;

 private:
  void start() override;
  void tick() override;
  void onCloseChannel(Player& player, const request::CloseNpcChannel&);
  void listen(Creature& citizen, Player& player, const std::string& text);
  /// Whoever greets somebody from afar would otherwise wait for an answer.
  void tellWhoIsTooFar(Player& player) const;
  void sayFarewell(Creature& citizen, Player& player);

  std::vector<Ref<Creature>> all_;
};

/// Whether it is one of the text's words, whatever its case and the marks after it.
bool hasWord(std::string_view text, std::string_view word);

}  // namespace qn::practice
