// The short names by which scripts ask about their character and make him act.

#include <map>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/toolkit/input_router.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/scheduler.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"
#include "modules/game_outfit/outfit_window.h"
#include "modules/game_walk/key_walking.h"
#include "rules/spells.h"

namespace qn::game_bot {
namespace {

constexpr double kDefaultPace = 1000;  // milliseconds between two spells, or two runes
constexpr std::int64_t kBetweenSameWords = 1000, kAfterRefusal = 250;
constexpr int kOutfitAfter = 100;  // servers take a new outfit only after its window has been asked for

/// A function's name, and the player's property that it gives.
constexpr std::pair<const char*, const char*> kReadings[] = {{"name", "name"},
                                                             {"hp", "health"},
                                                             {"mana", "mana"},
                                                             {"hppercent", "healthPercent"},
                                                             {"maxhp", "maxHealth"},
                                                             {"maxmana", "maxMana"},
                                                             {"cap", "freeCapacity"},
                                                             {"freecap", "freeCapacity"},
                                                             {"maxcap", "totalCapacity"},
                                                             {"exp", "experience"},
                                                             {"lvl", "level"},
                                                             {"mlev", "magicLevel"},
                                                             {"soul", "soul"},
                                                             {"stamina", "stamina"},
                                                             {"voc", "vocation"},
                                                             {"bless", "blessings"},
                                                             {"pos", "position"},
                                                             {"direction", "direction"},
                                                             {"speed", "speed"},
                                                             {"skull", "skull"},
                                                             {"outfit", "outfit"}};

// The texts are the very names that scripts call, so a changed letter breaks every script that
// uses that name.
constexpr std::pair<const char*, PlayerState> kConditions[] = {{"isPoisioned", PlayerState::Poison},
                                                               {"isBurning", PlayerState::Burn},
                                                               {"isEnergized", PlayerState::Energy},
                                                               {"isDrunk", PlayerState::Drunk},
                                                               {"hasManaShield", PlayerState::ManaShield},
                                                               {"isParalyzed", PlayerState::Paralyze},
                                                               {"hasHaste", PlayerState::Haste},
                                                               {"hasSwords", PlayerState::Swords},
                                                               {"isDrowning", PlayerState::Drowning},
                                                               {"isFreezing", PlayerState::Freezing},
                                                               {"isDazzled", PlayerState::Dazzled},
                                                               {"isCursed", PlayerState::Cursed},
                                                               {"hasPartyBuff", PlayerState::PartyBuff},
                                                               {"hasPzLock", PlayerState::PzBlock},
                                                               {"isInProtectionZone", PlayerState::Pz},
                                                               {"isBleeding", PlayerState::Bleeding},
                                                               {"hasNewManaShield", PlayerState::NewManaShield}};

// In the order of their numbers.
constexpr const char* kDirections[] = {"North",     "East",      "South",     "West",
                                       "NorthEast", "SouthEast", "SouthWest", "NorthWest"};
// The index is the slot's number: Head is 1, Back is 3, Purse is 11. A name put in between would
// shift all that follow, both in the constants and in the getters that addInventory makes.
constexpr const char* kSlots[] = {"Other", "Head", "Neck", "Back",   "Body", "Right",
                                  "Left",  "Leg",  "Feet", "Finger", "Ammo", "Purse"};

using SubType = std::optional<std::int16_t>;

/// While the icon "You are hungry" shows. Newer games tell how long his food lasts.
bool isHungry() {
  // Both features must be on before the remaining seconds are believed. Without them the icon
  // alone decides, or a value of 0 that nobody has sent would pass for hunger.
  const bool isTold = session().hasFeature(Feature::GamePlayerRegenerationTime) &&
                      session().hasFeature(Feature::GameEnterGameShowAppearance);
  return character().hasState(PlayerState::Hungry) || (isTold && character().values().regenerationSeconds <= 0);
}

// These functions ask for the character anew at each call, so scripts see present values.
// `character()` throws when there is no game.
void addReadings(ScriptSet& set) {
  for (const auto& [name, property] : kReadings)
    set.define(name, [property = Name(property)] { return character().get(property); });
  set.define("manapercent", [] { return manaPercent(character()); });
  set.define("posx", [] { return character().position().x; });
  set.define("posy", [] { return character().position().y; });
  set.define("posz", [] { return character().position().z; });
  set.define("ping", [] { return session().ping().value_or(0); });

  for (const auto& [name, state] : kConditions)
    set.define(name, [state = state] { return character().hasState(state); });
  set.define("isHungry", isHungry);
  set.define("canLogout", [] { return !character().hasState(PlayerState::Swords); });
  set.define("hasCondition", [](PlayerState bits) { return character().hasState(bits); });
  set.names().set("GameColorizedLootValue", toValue(Feature::GameColorizedLootValue));
}

/// Many macros call for a spell in each run until it has worked. Those around need not hear that more than once a
/// second, and one that came too early is tried again a little sooner.
class MacroTalk {
 public:
  // An example: the words go out at 0, and the macro asks again at 200, 400 and so on. Those calls
  // are swallowed until the first one at 1000 or later, which finds its entry erased and speaks
  // again. If a refusal was heard meanwhile, the first call at 250 or later already speaks.
  void say(const Macro& macro, const std::string& text, std::int64_t now) {
    // Expired entries must go before the lookup, as their absence is what lets the same words out
    // again. This also keeps the map small, since words that are no longer asked for are dropped
    // at the next call of any macro.
    std::erase_if(calls_, [&](const auto& call) {
      return now - call.second.said >= (call.second.isRefused ? kAfterRefusal : kBetweenSameWords);
    });
    // The key holds both macro and words, so two macros that say the same do not silence each
    // other. The macro's address serves only to tell it from others and is not followed later.
    const auto [call, isNew] = calls_.try_emplace({&macro, text}, Call{now, now});
    // A known call is a repetition only if it was last asked for no earlier than the macro's
    // `lastExecution`. Otherwise the macro has executed since without wanting these words, and
    // they are said at once, even within the second.
    const bool isRepeated = !isNew && call->second.asked >= macro.lastExecution;
    // Noted for swallowed calls too, or a macro that asks in each run would soon seem to have
    // paused. `said` stays as it is for them, so the wait counts from the words that really went
    // out.
    call->second.asked = now;
    if (isRepeated) return;
    call->second.said = now;
    game_bot::say(text);
  }
  void hear(const std::string& text) {
    if (text.find("exhausted") == text.npos) return;
    // The message is not matched to a single spell: each remembered call that casts one is marked,
    // while plain speech keeps its full second.
    for (auto& [call, state] : calls_) state.isRefused |= spellSaid(call.second).spell != nullptr;
  }

 private:
  // `said` is when the words last went out, `asked` when the macro last wanted them, whether or
  // not they were sent.
  struct Call {
    std::int64_t said, asked;
    bool isRefused = false;
  };
  std::map<std::pair<const Macro*, std::string>, Call> calls_;
};

void addTalk(ScriptSet& set) {
  // Shared by the message handler and by `say`, which must work on the same calls for a refusal to
  // shorten the wait. It lives as long as either of them.
  const auto talk = std::make_shared<MacroTalk>();
  set.on("onTextMessage", [talk](int, const std::string& text) { talk->hear(text); });
  set.define("say", [&set, talk](const std::string& text) {
    // None when the script speaks outside a macro, as from a hotkey or a scheduled callback. Only
    // macros repeat themselves in each run, so only they go through MacroTalk.
    const Macro* macro = set.scheduler().currentMacro();
    if (macro) return talk->say(*macro, text, set.now());
    // Such a spell goes out by sayAloud and so passes by `say` and its saidByBot signal. Other
    // words of a hotkey, and whatever a script says without a key press, count as the bot's.
    const bool isOwnSpell = InputRouter::the().isInputHeard() && spellSaid(text).spell;  // by a hotkey of his script
    isOwnSpell ? game_interface::sayAloud(text) : say(text);
  });
  set.define("yell", [](const std::string& text) {
    session().send(request::TalkInChannel{MessageMode::Yell, 0, text});
  });
  set.define("talkChannel", sayInChannel);
  set.define("talkPrivate", [](const std::string& receiver, const std::string& text) {
    session().send(request::TalkPrivately{MessageMode::PrivateTo, receiver, text});
  });
  set.define("talkNpc", sayToNpcs);
  // Both names exist from the start, so that scripts can calculate with them before anything has
  // been cast.
  for (const char* stamp : {"lastSpell", "lastRuneUse"}) set.names().set(stamp, 0);
  // Three answers are possible: none without words, false when it is too early, and true when the
  // spell has been sent.
  set.define("saySpell", [&set](const std::optional<std::string>& words, std::optional<double> timeout) {
    return words && !words->empty() ? Value(saySpell(set, *words, timeout.value_or(kDefaultPace))) : Value();
  });
  // Sends nothing, but starts the wait as if a spell had just been cast: a saySpell with the
  // default pace is then refused for the next 1000 milliseconds.
  set.define("setSpellTimeout", [&set] { set.names().set("lastSpell", set.now()); });
  // Without the console this is an empty record rather than none, so that a script can loop over
  // it either way.
  set.define("getChannels", [] {
    auto* console = loaded<Console>();
    return console ? console->get("channels") : Record();
  });
  set.define("getChannelId", [](const Value& name) { return channelId(name.text()); });
}

void use(const Value& thing, SubType subType) {
  // A number is an item's id and leaves the choice of the item to WantedItem; a thing is used just
  // where it is. With neither, nothing is sent.
  if (thing.isNumber())
    WantedItem{fromValue<std::uint16_t>(thing), subType.value_or(-1)}.use();
  else if (const Thing* used = fromValue<Thing*>(thing))
    session().send(request::Use{used->reference()});
}

void useWith(const Value& thing, Thing* target, SubType subType) {
  const Thing* used = thing.isNumber() ? nullptr : fromValue<Thing*>(thing);
  // Checked before anything is sent, as both branches below follow `target`, and the last one
  // takes for granted that the value is a number.
  if (!target || (!used && !thing.isNumber())) return;
  if (used)
    session().send(request::UseWith{used->reference(), target->reference(), subType.value_or(-1)});
  else
    WantedItem{fromValue<std::uint16_t>(thing), subType.value_or(-1)}.useOn(*target);
}

void addUseAndCombat(ScriptSet& set) {
  set.define("use", use);
  set.define("useWith", useWith);
  set.define("useRune", [&set](std::optional<std::uint16_t> itemId, Thing* target, std::optional<double> timeout) {
    return useRune(set, itemId.value_or(0), itemId ? target : nullptr, timeout.value_or(kDefaultPace));
  });
  // Given no creature, this makes the same call as cancelAttack; `follow` and cancelFollow are
  // paired in the same way.
  set.define("attack", [](Creature* creature) { session().attack(creature); });
  set.define("cancelAttack", [] { session().attack(nullptr); });
  set.define("follow", [](Creature* creature) { session().follow(creature); });
  set.define("cancelFollow", [] { session().follow(nullptr); });
  set.define("cancelAttackAndFollow", [] { session().cancelAttackAndFollow(); });
  set.define("logout", [] { session().forceLogout(); });
  set.define("safeLogout", [] { session().safeLogout(); });
}

void addMovement(ScriptSet& set) {
  // Scripts get each direction as a number, which `walk` and `turn` take back as a Direction:
  // North is 0, SouthEast is 5.
  for (std::size_t number = 0; number < std::size(kDirections); ++number) set.names().set(kDirections[number], number);
  set.define("walk", [](Direction direction) {
    auto* keys = loaded<KeyWalking>();
    auto& screen = needed(loaded<GameInterface>());
    // Kept because smartWalk, made for the player's keys, may set it. PlayersHand reads `handAt`
    // to see whether the player leads; left changed, a script's own step would look like his, and
    // scripts that ask isPlayerLeading would hold back.
    const std::int64_t handAt = screen.handAt;
    if (keys) keys->smartWalk(direction);
    if (!InputRouter::the().isInputHeard()) screen.handAt = handAt;  // the step is the script's
  });
  set.define("turn", [](Direction direction) { session().send(request::Turn{direction}); });
  set.define("setSpeed", [](int speed) { character().setSpeed(speed); });
  set.define("setOutfit", [&set](const Outfit& outfit) {
    // Must come before the request, whose answer would otherwise open the outfit window in front
    // of the player.
    if (auto* window = loaded<OutfitWindow>()) window->ignoreNextOutfitWindow = clockMillis();
    session().send(request::RequestOutfit());
    // The outfit is copied into the callback, since the argument is gone by the time it runs.
    set.schedule(kOutfitAfter, [outfit] { session().send(request::ChangeOutfit{outfit}); });
  });
}

void addInventory(ScriptSet& set) {
  for (std::size_t number = 0; number < std::size(kSlots); ++number) {
    const std::string slot = kSlots[number];
    // Each slot has two names for the same number: 3 is both InventorySlotBack and SlotBack, and
    // getBack gives the item there.
    set.names().set("InventorySlot" + slot, number);
    set.names().set("Slot" + slot, number);
    // Number 0, "Other", has its constants but no getter.
    if (number > 0)
      set.define(("get" + slot).c_str(),
                 [number] { return character().inventoryItem(static_cast<InventorySlot>(number)); });
  }
  // A loop from first to last covers Head to Ammo and so leaves out the purse, which has a number
  // of its own after them.
  set.names().set("InventorySlotFirst", toValue(InventorySlot::Head));
  set.names().set("InventorySlotLast", toValue(InventorySlot::Ammo));
  set.define("getInventoryItem", [](InventorySlot slot) { return character().inventoryItem(slot); });
  set.define("getContainers", [] { return session().get("openContainers"); });
  set.define("getContainer", [](int number) { return session().container(number); });
  set.define("findItem", [](std::uint16_t itemId, std::optional<int> subType, std::optional<int> tier) {
    return session().findPlayerItem(itemId, subType.value_or(-1), tier.value_or(0));
  });
  set.define("moveToSlot", [](const Value& given, InventorySlot slot, std::optional<int> count) {
    // An id is looked up among the player's items, while an item is taken as it is. If neither
    // yields one, the call ends without a message.
    const Item* item =
        given.isNumber() ? session().findPlayerItem(fromValue<std::uint16_t>(given)) : fromValue<Item*>(given);
    if (!item) return;
    moveItem(*item, Position::ofSlot(slot), count);
  });
}

}  // namespace

// Many of the functions defined here hold `set` by reference, so it must outlive every call to
// them.
void addPlayerFunctions(ScriptSet& set) {
  addReadings(set);
  addTalk(set);
  addUseAndCombat(set);
  addMovement(set);
  addInventory(set);
}

}  // namespace qn::game_bot
