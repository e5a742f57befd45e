/*
 * Takes the talk requests of players and brings them to one say(), apart from messages between two
 * players.
 */
#pragma once

#include "practice/inhabitants.h"

namespace qn::practice {

/// What players say, and who hears it.
class Talking {
 public:
  Talking(Game& game, Inhabitants& inhabitants) : game_(game), inhabitants_(inhabitants) {}

  void on(Player& player, const request::Talk& talk) { say(player, MessageMode::Say, talk.text); }
  // The mode is the client's choice; say() refuses those that it has no case for.
  void on(Player& player, const request::TalkInChannel& talk) { say(player, talk.mode, talk.text); }
  void on(Player& player, const request::TalkPrivately& talk);

 private:
  void say(Player& player, MessageMode mode, const std::string& text);

  Game& game_;
  Inhabitants& inhabitants_;
};

}  // namespace qn::practice
