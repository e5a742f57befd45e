#pragma once

#include <deque>

#include "engine/protocol/messages/sounds.h"
#include "modules/game_sounds/sound_snapshot.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// Plays the server's sounds and those of the items around the character, as far as the player wants to hear them.
class GameSounds : public Controller {
  OBJECT(GameSounds)
 public:
  SoundSnapshot debugSnapshot() const;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;

 private:
  void play(const event::SoundEffect& effect);
  void listenSoon();
  void listenToItems();
  const std::string& fileOf(int number) const;

  struct Heard {
    SoundSnapshot::Burst burst;
    std::int64_t at;
  };
  std::deque<Heard> latest_;  // newest first
  std::vector<SoundSnapshot::Anchor> items_;
  bool isListeningDue_ = false;
  mutable std::map<int, std::string> files_;
};

}  // namespace qn
