#pragma once

#include "engine/protocol/messages/session.h"
#include "practice/hook.h"
#include "practice/place.h"

namespace qn::practice {

/// What somebody says.
struct Words {
  MessageMode mode = MessageMode::Say;
  std::string text;
  std::uint16_t channel = 0;
  std::string receiver;  // of private words, as the speaker spelt him
};

/// Health that is lost or gained.
struct Hit {
  Creature& target;
  std::uint32_t amount = 0;
  Creature* source = nullptr;  // none: the world itself
  CombatElement element = CombatElement::Physical;
};

/// The events between topics: one raises, all others may listen. `game().killed.add([this](Creature& dead, Creature*
/// by) {...})`.
struct GameHooks {
  /// Once, when all topics have started: the time to bring creatures and items into the town.
  Hook<> opened;

  // Creatures

  /// It stands on the map; a player has no client yet.
  Hook<Creature&> entered;
  /// It still stands there.
  Hook<Creature&> leaving;
  /// A player is about to step onto a free square. Whoever claims it keeps him where he is.
  Claim<Player&, const Position& /*to*/> stepping;
  /// An inhabitant is about to stroll. Whoever claims it keeps it busy otherwise.
  Claim<Creature&> strolling;
  /// By a step or a jump.
  Hook<Creature&, const Position& /*from*/> moved;

  // Health

  /// Armour and shields lower the amount here.
  Hook<Hit&> hurting;
  /// With the amount that was really lost or gained, which may be 0.
  Hook<const Hit&> hurt, healed;
  /// Its health has come to 0. It stands there until a topic takes it away or heals it.
  Hook<Creature&, Creature* /*by*/> killed;
  Hook<Player&, std::uint16_t /*before*/> levelChanged;

  // Items

  Claim<Player&, const Place&> usingItem;
  Claim<Player&, const Place&, const Target&> usingItemWith;
  /// Afterwards, unless it was refused. The item may be used up.
  Hook<Player&, const Item&> used;
  Hook<Player&, const Item&, const Target&> usedWith;
  /// A player has moved it by hand.
  Hook<Player&, const Item&, const Place& /*from*/, const Place& /*to*/> itemMoved;
  /// What he wears or carries may be different.
  Hook<Player&> carriedChanged;

  // Words

  /// Whatever a player says, in any mode, before anybody hears it: a spell, a line for a channel.
  Claim<Player&, const Words&> saying;
  /// Afterwards, unless it was claimed or refused. Citizens' words too.
  Hook<Creature&, const Words&> said;
  /// To the citizen whom he has greeted, who otherwise gives his usual answers.
  Claim<Player&, Creature& /*citizen*/, const std::string&> sayingToCitizen;

  // Visual effects: raising one shows it. The source is who caused it, or none.

  Hook<const Position&, std::uint16_t /*effect*/, Creature* /*source*/> showEffect;
  Hook<const Position& /*from*/, const Position& /*to*/, std::uint16_t /*missile*/, Creature* /*source*/> showMissile;

  // What a client is about to be told: handlers add to the last argument, and do nothing else.

  /// Call Game::marksChanged when the answer becomes another.
  Hook<Player& /*viewer*/, Creature&, CreatureData&> describingCreature;
  /// Call Belongings::changed then.
  Hook<const Item&, ItemData&> describingItem;
  /// Call Game::sendInfo then.
  Hook<Player&, event::PlayerInfo&> describingPlayer;
};

}  // namespace qn::practice
