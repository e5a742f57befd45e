// What happens is heard: by those who see the place, or by the one whom it concerns.

#include "engine/protocol/messages/sounds.h"

#include "engine/protocol/messages/vips.h"
#include "engine/system/data.h"
#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

// Turns game events and certain messages into sound effects by two routes. Most events go through
// play(), which sends to the players who see the place; moving an item and gaining a level sound
// for the player concerned alone. For talk, party and friend messages, a listener on each entering
// player's outgoing messages calls accompany(), so the topics that send them need not know about
// sounds.
constexpr int kFoodCategory = 6;     // of the market
constexpr int kStepsForANoise = 12;  // of a monster, on average

// Empty for modes that stay silent, which accompany() takes as no sound at all.
std::optional<GameSound> soundOf(MessageMode mode) {
  switch (mode) {
    case MessageMode::Say:
    case MessageMode::Whisper:
    case MessageMode::Yell:
      return GameSound::LocalChat;
    case MessageMode::PrivateFrom:
    case MessageMode::GamemasterPrivateFrom:
      return GameSound::PrivateMessage;
    case MessageMode::NpcFrom:
    case MessageMode::NpcFromStartBlock:
      return GameSound::NpcChat;
    case MessageMode::Channel:
    case MessageMode::GamemasterChannel:
      return GameSound::GlobalChat;
    case MessageMode::GamemasterBroadcast:
      return GameSound::SystemAnnouncement;
    default:
      return std::nullopt;
  }
}

// The body comes without a type, so it may be cast only when the kind is the very object that
// stands for Message. Any other kind gives null.
template <class Message>
const Message* as(const MessageKind& kind, const void* body) {
  return &kind == &kindOf<Message>() ? static_cast<const Message*>(body) : nullptr;
}

class Sounds : public Topic {
  void start() override {
    game().hurt.add([this](const Hit& hit) {
      // Harm without an attacker, which has no source to name, makes no sound.
      if (!hit.source) return;
      play(hit.element == CombatElement::Physical ? GameSound::Weapon : GameSound::AttackSpell, *hit.source);
      // A second sound at the victim's place, so those who see only one of the two still hear
      // their part.
      play(GameSound::Impact, *hit.source, &hit.target);
    });
    topic<Casting>().cast.add([this](const Cast& cast) {
      const auto& groups = cast.spell.group;
      // The first match decides: a spell in both the attack and the healing group sounds like an
      // attack.
      play(groups.contains(SpellGroup::Attack)    ? GameSound::AttackSpell
           : groups.contains(SpellGroup::Healing) ? GameSound::HealingSpell
                                                  : GameSound::SupportSpell,
           cast.caster);
    });
    game().killed.add([this](Creature& dead, Creature*) { play(GameSound::Death, dead); });
    game().moved.add([this](Creature& creature, const Position&) {
      // A draw for each step, which spreads the noises instead of sounding every twelfth one.
      if (creature.monster && randomNumber(1, kStepsForANoise) == 1) play(GameSound::Noise, creature);
    });
    game().used.add([this](Player& player, const Item& item) {
      if (item.type().marketData().category == kFoodCategory) play(GameSound::Eating, player);
    });
    game().itemMoved.add([](Player& player, const Item&, const Place&, const Place&) {
      player.send(event::SoundEffect{GameSound::ItemMoved, EffectSource::Own});
    });
    game().levelChanged.add([](Player& player, std::uint16_t before) {
      // The event also comes when a level is lost, which stays silent.
      if (player.level() > before) player.send(event::SoundEffect{GameSound::Event});
    });
    game().entered.add([](Creature& creature) {
      // The sound sent from here passes the listener too, but it is none of the kinds accompany()
      // looks for, so it sets off no further one.
      if (Player* player = creature.player())
        player->told.add([player](const MessageKind& kind, const void* body) { accompany(*player, kind, body); });
    });
  }

  /// What is heard at a victim's place is secondary.
  void play(GameSound sound, Creature& source, const Creature* victim = nullptr) {
    // With a victim, the place heard and seen is his, while the source remains the attacker.
    const Position place = victim ? victim->position() : source.position();
    for (const Ref<Player>& player : game().players())
      if (sees(player->position(), place))
        player->send(event::SoundEffect{sound, effectSource(*player, &source), place, victim != nullptr});
  }

  /// Adds a sound to certain messages, whichever topic sends them.
  static void accompany(Player& player, const MessageKind& kind, const void* body) {
    std::optional<GameSound> sound;
    // A player's own words come back to him as well and are left out by comparing names.
    if (const auto* talk = as<event::Talk>(kind, body); talk && talk->name != player.name())
      sound = soundOf(talk->mode);
    if (const auto* text = as<event::TextMessage>(kind, body); text && text->mode == MessageMode::PartyManagement)
      sound = GameSound::PartyChange;
    if (as<event::VipStateChange>(kind, body)) sound = GameSound::FriendChange;
    if (sound) player.send(event::SoundEffect{*sound});
  }
};

}  // namespace

TOPIC(sounds, Sounds)

}  // namespace qn::practice
