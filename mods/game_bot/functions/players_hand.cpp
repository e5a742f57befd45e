// What the player does with his own hands. Scripts ask here before they take a step or use something.

#include "engine/base/clock.h"
#include "engine/game/known_messages.h"
#include "engine/game/session.h"
#include "engine/toolkit/input_router.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"
#include "modules/game_npctrade/npc_trade.h"
#include "modules/game_playertrade/player_trade.h"
#include "rules/spells.h"

namespace qn::game_bot {
namespace {

// Milliseconds after the last that he has done, and after the last line that he has typed.
constexpr int kHisFor = 1000, kTalksFor = 10'000;

bool isPotion(int itemId) {
  const ThingType* type = ThingTypes::the().thingType(static_cast<std::uint16_t>(itemId));
  return type && (type->has(ThingAttribute::Stackable) || type->has(ThingAttribute::FluidContainer));
}

class PlayersHand : public Object {
 public:
  explicit PlayersHand(ScriptSet& set) {
    connect(this, game_interface::saidAloud(), [this](const std::string& text) { noteWords(text); });  // also by a key
    if (auto* console = loaded<Console>()) {
      connect(this, console->saidToNpcs, [this](const std::string& text) { noteLine(text); });
      const Value typed = set.function([self = Weak<PlayersHand>(this)](const std::string& text) {
        if (self) self->noteLine(text);
      });
      console->call("addFilter", {&typed, 1});
    }
    connect(this, saidByBot(), [this](const std::string& text) {
      if (!spellSaid(text).spell) isLastWordHis_ = false;
    });
    connect(this, session().usedWith, [this](const Position&, int itemId, Thing* target, int) {
      if (InputRouter::the().isInputHeard()) noteUse(itemId, target == &character());
    });
    connect(this, character().walked, [this] {
      const bool isChasing = session().attackedCreature() || session().followedCreature();
      const bool isLed = character().isAutoWalking() || (character().isWalkedByServer() && !isChasing);
      if (isLeading() && (isLed || wasLed_)) steppedAt_ = clockMillis();
      wasLed_ = isLed;
    });
    connect(this, Session::heard<event::OpenNpcTrade>(), [this] { isOwnTrade_ = isLastWordHis_; });
    connect(this, session().containerAsked, [this](const ThingRef& item) {
      if (!InputRouter::the().isInputHeard()) return;
      const Container* around = item.pos.isInContainer() ? session().container(item.pos.container()) : nullptr;
      const Opened* outer = around ? find(*around) : nullptr;
      asked_.reset();
      if (outer)
        asked_ = {item.itemId, outer->origin};
      else if (item.pos.isOnMap())
        asked_ = {item.itemId, {item.pos, isBody(item.itemId)}};
    });
    set.on("onContainerOpen", [this](Container* opened, Container* before) { noteWindow(*opened, before); });
  }

  /// Whether he leads the character, by keys or by a click on the map or on something there, or trades with a player.
  bool isLeading() const {
    const auto* screen = loaded<GameInterface>();
    const std::int64_t last = std::max(screen ? screen->handAt : 0, steppedAt_);
    const int pause =
        std::max(kHisFor, character().stepDuration(character().direction())) + session().ping().value_or(0);
    const auto* trade = loaded<PlayerTrade>();
    return (last > 0 && clockMillis() - last < pause) || (trade && trade->get("tradeWindow").object());
  }
  bool isTalking() const { return typedAt_ > 0 && clockMillis() - typedAt_ < kTalksFor; }
  /// The words or the item's id of what he has just used, if it is of this kind: a "spell", a "rune", a "heal" (either
  /// of them, for himself), or a "potion" that he drinks.
  Value lastOf(const std::string& kind) const {
    const auto used = used_.find(kind);
    return used != used_.end() && clockMillis() - used->second.at < kHisFor ? used->second.what : Value();
  }
  /// The name of what he has opened himself and still looks into: a trader's wares, or what stands on the map. Not that
  /// of a body.
  Value window() const {
    const auto* trade = loaded<NpcTrade>();
    if (isOwnTrade_ && trade && trade->isTrading()) return "trade";
    for (const Opened& each : opened_)
      if (isOpen(each) && !each.origin.isBody) return each.window->name();
    return {};
  }
  bool hasOpened(const Position& place) const {
    return std::ranges::any_of(opened_, [&](const Opened& each) { return isOpen(each) && each.origin.place == place; });
  }

  Signal<"heal asked", const Value&> healAsked;  // the words or the rune's id of one for himself

 private:
  struct Used {
    Value what;
    std::int64_t at;
  };
  /// What stands on the map, however deep in it the window's own things lie.
  struct Origin {
    Position place;
    bool isBody;
  };
  struct Opened {
    Weak<Container> window;
    Origin origin;
  };
  struct Asked {
    std::uint16_t itemId;
    Origin origin;
  };

  void note(const char* kind, const Value& what) { used_[kind] = {what, clockMillis()}; }
  void noteSpell(const char* kind, const Castable& spell, const Value& what, bool isForHimself) {
    note(kind, what);
    if (!isForHimself || !spell.group.contains(SpellGroup::Healing)) return;
    note("heal", what);
    healAsked(what);
  }
  void noteUse(int itemId, bool isOnHimself) {
    if (const RuneSpell* rune = runeSpellByItem(itemId)) return noteSpell("rune", *rune, itemId, isOnHimself);
    if (isOnHimself && isPotion(itemId)) note("potion", itemId);
  }
  void noteWords(const std::string& text) {
    if (const Spell* spell = spellSaid(text).spell)
      noteSpell("spell", *spell, spell->words, !spell->parameter);
    else
      isLastWordHis_ = true;
  }
  void noteLine(const std::string& text) {
    noteWords(text);
    if (!isLikeSpell(text)) typedAt_ = clockMillis();
  }
  static bool isBody(std::uint16_t itemId) {
    const ThingType* type = ThingTypes::the().thingType(itemId);
    return type && type->has(ThingAttribute::LyingCorpse);
  }
  static bool isOpen(const Opened& each) {
    return each.window && session().container(each.window->number()) == each.window.get();
  }
  const Opened* find(const Container& window) const {
    const auto found = std::ranges::find(opened_, &window, [](const Opened& each) { return each.window.get(); });
    return found == opened_.end() ? nullptr : &*found;
  }
  /// What it holds takes its place, and belongs to it.
  void noteWindow(Container& window, const Container* before) {
    const Opened* outer = before && window.hasParent() ? find(*before) : nullptr;
    std::optional<Origin> origin;
    if (outer) origin = outer->origin;
    if (asked_ && asked_->itemId == window.containerItem()->id()) origin = std::exchange(asked_, {})->origin;
    std::erase_if(opened_, [](const Opened& each) { return !isOpen(each); });
    if (origin) opened_.push_back({&window, *origin});
  }

  std::map<std::string, Used> used_;  // the last of each kind
  std::int64_t steppedAt_ = 0, typedAt_ = 0;
  bool wasLed_ = false;
  bool isLastWordHis_ = false, isOwnTrade_ = false;  // whoever spoke last has asked for the trader's wares
  std::optional<Asked> asked_;
  std::vector<Opened> opened_;
};

}  // namespace

void addPlayersHand(ScriptSet& set) {
  const Ref<PlayersHand> hand = make<PlayersHand>(set);
  // With true, as a route asks, also for ten seconds after a line that he has typed.
  set.define("isPlayerLeading",
             [hand](const Value& heedsTalk) { return hand->isLeading() || (heedsTalk.isTrue() && hand->isTalking()); });
  set.define("isPlayersTurn", [hand](const std::string& kind) { return hand->lastOf(kind); });
  set.define("onPlayersHeal", [hand](const Ref<Callable>& handler) {
    connect(hand.get(), hand->healAsked, [handler](const Value& heal) { handler->call({&heal, 1}); });
  });
  set.define("playersWindow", [hand] { return hand->window(); });
  set.define("isOpenByPlayer", [hand](const Position& place) { return hand->hasOpened(place); });
}

}  // namespace qn::game_bot
