#pragma once

#include "engine/game/session.h"
#include "engine/protocol/messages/session.h"
#include "engine/system/json_file.h"

namespace qn {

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
        this->open(fmt::format("/characterdata/{}/{}", player->creatureId(), name));
    };
    // What the server says at login, ahead of the game's start, is about this character too.
    connect(this->owner(), Session::heard<event::LoginSuccess>(), follow, Order::First);
    connect(this->owner(), session().gameEnded, [this] { this->save(); });
    if (session().isOnline()) follow();
  }
};

}  // namespace qn
