// What scripts see of the character.

#include "engine/game/heard_by_name.h"
#include "engine/protocol/message.h"
#include "engine/protocol/messages/party.h"
#include "engine/protocol/messages/rewards.h"

namespace qn {
namespace {

// The field is a template argument, so each instantiation is a plain function whose address can be
// handed to property(). The auto return type drops references, so the caller gets a copy and
// cannot change the player's values through it.
template <auto Field>
auto value(LocalPlayer& player) {
  return player.values().*Field;
}
// For fields that hold a pair of numbers. With a health of value 150 and maximum 200, this gives
// the 150 for "health", and maximum() gives the 200 for "maxHealth".
template <auto Field>
auto present(LocalPlayer& player) {
  return (player.values().*Field).value;
}
template <auto Field>
auto maximum(LocalPlayer& player) {
  return (player.values().*Field).maximum;
}
using V = LocalPlayer::Values;

// Answers from the player's own skills, except for the mana leech chance once an ImbuementsChange
// has come. Until then imbued is null, and that skill too is read from the player.
int skillLevel(LocalPlayer& player, Skill skill) {
  // From 1410 on, the game tells apart from the skills what imbuements give.
  const auto* imbued = session().latest<event::ImbuementsChange>();
  // The comparison yields a bool, so scripts get 1 or 0 here rather than a real level: a manaLeech
  // of 300 gives 1, and 0 gives 0, whatever the player's skill says.
  return imbued && skill == Skill::ManaLeechChance ? imbued->manaLeech > 0 : player.skill(skill).level;
}

/// Values that the server sends about the player and that no object stores.
using Told =
    boost::mp11::mp_list<event::FlatDamageHealingChange, event::AttackInfoChange, event::ConvertedDamageChange,
                         event::ImbuementsChange, event::DefenseInfoChange, event::CombatAbsorbValuesChange,
                         event::ForgeBonusesChange, event::ExperienceRateChange, event::MultiOfflineTrainingDialog,
                         event::SpellsChange, event::TakeScreenshot, event::PartyMembersChange>;

}  // namespace

// Builds the table that ties script names to getters, functions and signals, on top of what
// Creature::type() offers. A name given here is what scripts use, so renaming one breaks them even
// though the C++ still compiles.
Class& LocalPlayer::type() {
  // A static local is initialised once, on the first call, so later calls return the same object.
  // Creature::type() runs within that initialisation and must therefore never call back into this
  // function.
  static Class c = [] {
    // This inner c hides the static one, which is still being initialised. It needs a name because
    // the loop below adds further signals after the chain.
    Class c =
        Class::of<LocalPlayer>("LocalPlayer", Creature::type())
            .property("experience", &value<&V::experience>)
            .property("level", &value<&V::level>)
            .property("levelPercent", &value<&V::levelPercent>)
            .property("health", &present<&V::health>)
            .property("maxHealth", &maximum<&V::health>)
            .property("mana", &present<&V::mana>)
            .property("maxMana", &maximum<&V::mana>)
            .property("manaShield", &present<&V::manaShield>)
            .property("maxManaShield", &maximum<&V::manaShield>)
            .property("soul", &value<&V::soul>)
            .property("freeCapacity", &value<&V::freeCapacity>)
            .property("totalCapacity", &value<&V::totalCapacity>)
            .property("baseCapacity", &value<&V::baseCapacity>)
            .property("stamina", &value<&V::staminaMinutes>)
            .property("offlineTrainingTime", &value<&V::offlineTrainingMinutes>)
            .property("regenerationTime", &value<&V::regenerationSeconds>)
            .property("baseSpeed", &value<&V::baseSpeed>)
            .property("magicLevel", &value<&V::magicLevel>)
            .property("baseMagicLevel", &value<&V::baseMagicLevel>)
            .property("magicLevelPercent", &value<&V::magicLevelPercent>)
            .property("states", &value<&V::states>)
            .property("harmony", &value<&V::harmony>)
            .property("serene", &value<&V::serene>)
            .property("premium", &value<&V::premium>)
            .property("gameMaster", &value<&V::gameMaster>)
            .property("blessings", &value<&V::blessings>)
            .property("storeExpBoostTime", &value<&V::storeExpBoostSeconds>)
            .property("typing", &LocalPlayer::isTyping, &LocalPlayer::setTyping)
            .property("restingArea",
                      [](LocalPlayer&) {
                        // Null as long as no such message has come, which the next line turns into
                        // false.
                        const auto* area = session().latest<event::RestingArea>();
                        // Only zone 1 counts; a message with any other zone gives false, just as
                        // no message does.
                        return area && area->zone == 1;
                      })
            .operation("getSkillLevel", &skillLevel)
            .operation("getSkillBaseLevel",
                       [](LocalPlayer& player, Skill skill) { return player.skill(skill).baseLevel; })
            .operation("getSkillLevelPercent",
                       [](LocalPlayer& player, Skill skill) { return player.skill(skill).percent; })
            .operation("hasState",
                       [](LocalPlayer& player, std::uint64_t state, std::optional<std::uint64_t> states) {
                         // A script may pass a set of states to test instead of the player's
                         // current ones. One shared bit is enough: states 6 and state 4 give 4, so
                         // true, while states 6 and state 1 give 0, so false.
                         return (states.value_or(player.values().states) & state) != 0;
                       })
            .operation("getResourceBalance", &LocalPlayer::resourceBalance)
            .operation("getTotalMoney", &LocalPlayer::totalMoney)
            .operation("getInventoryItem", &LocalPlayer::inventoryItem)
            .operation("getInventoryCount",
                       [](LocalPlayer& player, std::uint16_t itemId, std::optional<int> tier) {
                         // Leaving out the tier is the same as asking with tier 0.
                         return player.inventoryCount(itemId, tier.value_or(0));
                       })
            .operation("isEquipped", &LocalPlayer::isEquipped)
            .operation("canStartStep", [](LocalPlayer& player) { return !player.isWalking(); })
            .operation("canWalk",
                       [](LocalPlayer& player, std::optional<Direction> direction) {
                         // canWalk() is overloaded, so its bare address would be ambiguous; the
                         // lambda picks the overload by whether a direction was given.
                         return direction ? player.canWalk(*direction) : player.canWalk();
                       })
            .operation("preWalk", &LocalPlayer::preWalk)
            .operation("isPreWalking", &LocalPlayer::isPreWalking)
            .operation("isWalkedByServer", &LocalPlayer::isWalkedByServer)
            .operation("autoWalkTo", &LocalPlayer::autoWalkTo)
            .operation("stopAutoWalk", &LocalPlayer::stopAutoWalk)
            .operation("isAutoWalking", &LocalPlayer::isAutoWalking)
            .operation("lockWalk",
                       [](LocalPlayer& player, std::optional<int> ms) { player.lockWalk(ms.value_or(200)); })
            .operation("isWalkLocked", &LocalPlayer::isWalkLocked)
            .signal(&LocalPlayer::experienceChanged)
            .signal(&LocalPlayer::levelChanged)
            .signal(&LocalPlayer::healthChanged)
            .signal(&LocalPlayer::manaChanged)
            .signal(&LocalPlayer::manaShieldChanged)
            .signal(&LocalPlayer::soulChanged)
            .signal(&LocalPlayer::freeCapacityChanged)
            .signal(&LocalPlayer::totalCapacityChanged)
            .signal(&LocalPlayer::baseCapacityChanged)
            .signal(&LocalPlayer::staminaChanged)
            .signal(&LocalPlayer::offlineTrainingChanged)
            .signal(&LocalPlayer::regenerationChanged)
            .signal(&LocalPlayer::speedChanged)
            .signal(&LocalPlayer::baseSpeedChanged)
            .signal(&LocalPlayer::magicLevelChanged)
            .signal(&LocalPlayer::baseMagicLevelChanged)
            .signal(&LocalPlayer::skillChanged)
            .signal(&LocalPlayer::baseSkillChanged)
            .signal(&LocalPlayer::statesChanged)
            .signal(&LocalPlayer::vocationChanged)
            .signal(&LocalPlayer::harmonyChanged)
            .signal(&LocalPlayer::sereneChanged)
            .signal(&LocalPlayer::blessingsChanged)
            .signal(&LocalPlayer::inventoryChanged)
            .signal(&LocalPlayer::teleported)
            .signal(&LocalPlayer::walkFinished)
            .signal(&LocalPlayer::walkCancelled)
            .signal(&LocalPlayer::autoWalkFailed);
    // mp_for_each makes a value of each type it visits. Wrapping the events in type_identity makes
    // these empty tags, so no event has to be constructed. A new entry in Told needs no further
    // line here.
    boost::mp11::mp_for_each<boost::mp11::mp_transform<std::type_identity, Told>>(
        [&]<class Event>(std::type_identity<Event>) {
          // The signal takes the name of its message kind. The result of signal() is dropped and c
          // is used again for the next event, so this relies on the call changing c in place;
          // std::move only lets it be called on a named variable.
          std::move(c).signal(kindOf<Event>().name, heardByName<Event, MessageArguments::PlayerAndFields>());
        });
    return c;
  }();
  return c;
}

}  // namespace qn
