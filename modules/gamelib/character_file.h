#pragma once

#include "engine/game/session.h"
#include "engine/protocol/messages/session.h"
#include "engine/system/json_file.h"

namespace qn {

// Characters of two servers may have the same name and number. So what is kept for a character is also kept for his
// server: the host of the login, and the world. Older clients did not tell servers apart; what they have kept for a
// character is where he begins on each.
//
// Ask at the game's start: later, the player may log in to another account while he plays.

/// The path of a file of the character who plays.
std::string characterFile(std::string_view name);
/// In a file or node of all characters, the key of this one: "Rowan, play.example.com Alderbrook". Older entries have
/// the name alone.
std::string characterKey(std::string_view character);

/// A JsonFile in the folder of the character who plays, or played last:
///
///     CharacterFile<Prices> prices_{"itemprices.json"};
///
/// Before the first game it holds the defaults.
template <class T>
class CharacterFile : public JsonFile<T> {
 public:
  explicit CharacterFile(std::string name) {
    const auto follow = [this, name] {
      if (const LocalPlayer* player = session().localPlayer())
        this->open(characterFile(name), fmt::format("/characterdata/{}/{}", player->creatureId(), name));
    };
    // What the server says at login, ahead of the game's start, is about this character too.
    connect(this->owner(), Session::heard<event::LoginSuccess>(), follow, Order::First);
    if (session().isOnline()) follow();
  }
};

}  // namespace qn
