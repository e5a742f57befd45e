#pragma once

#include <functional>

#include "engine/base/clock.h"
#include "engine/base/object.h"
#include "engine/base/signal.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {

/// What leads a character about or fights for him: routes and target lists. Each is on only for whoever has switched it
/// on himself. His death ends them all.
class Hunt {
 public:
  enum class Role { Leads, Fights };

  explicit Hunt(ScriptSet& set) : set_(set) {}

  /// In the settings, where every set finds it that he runs later.
  static void noteDeath(const std::string& character);

  /// Puts the character's own switch into the record of the storage at this place, as `enabled`.
  void keepSwitch(OwnValues::Place record) const;
  /// Ends it with the hunt, as long as its owner is there.
  void add(Object* owner, Role role, std::function<bool()> isOn, std::function<void()> switchOff);
  /// While a set starts, its scripts and icons do not begin a hunt again that has ended.
  bool mayBegin() const;
  /// Something of this role has been switched on or off. Once it is on, why the last hunt has ended need not be told
  /// any more.
  void noteSwitch(Role role, bool isOn);
  /// Ends what was on when the character died last, also when the set did not run then, or this client: he has less
  /// experience than he had.
  void heedDeath();
  /// For when something is gone that the hunt needs: nobody is led on without it. Where he stands, he may still fight.
  /// The reason is told when a route was on, or something else that the caller has just switched off.
  void endRoutes(const std::string& reason, bool hasEndedOther = false);
  /// Registers a healing tool; `isLeft` tells whether it has anything left to heal him with.
  void addReserve(std::function<bool()> isLeft) { reserves_.push_back(std::move(isLeft)); }
  /// Called before each turn of a route, with its list. Once he is down to half of his health, no healing tool has
  /// anything left, and nothing has healed him for three seconds, it leads him to the route's first square and switches
  /// the route off there. Routes with the label "retreat" are left alone. True: no entry is to run in this turn.
  bool leadBack(Widget& route);
  /// Whether he is being led back, or stands where that has brought him: no fight and no loot may lead him away. He
  /// stays there until the player leads him, attacks somebody or switches on a route or the fighting.
  bool isSpent() const;
  /// Why he does not get on though a route leads him: in the bot's window until his next step.
  void tellIdle(const std::string& reason);
  /// What the hunt lacks though it goes on: in the bot's window as long as it does. Older sets end it by an empty text.
  void tellLack(const std::string& text, bool isLacking);

 private:
  void noteExperience() const;
  /// In the bot's window until he hunts again. It is shown again after each login, until the player has walked.
  void tellWhy(const std::string& reason);
  void tellOfRoutes();
  void showLack() const;
  bool hasReserve() const;
  void setBroughtBack(bool on);

  ScriptSet& set_;
  Signal<"onRoutesEnd"> routesEnded_;
  Signal<"onHuntEnd"> ended_;
  std::string whyRoutesEnded_;
  std::vector<std::function<bool()>> reserves_;
  // While he is led back: the entry from which the route has led on last. Coming there again, it only goes round.
  std::optional<std::size_t> resumedAt_;
  std::int64_t unhealedSince_ = clockMillis();  // the last heal, or when he last had more than half of his health
  std::vector<std::string> lacks_;              // the last one is shown
  bool isStarting_ = true, wasOn_ = false, isKept_ = false, isIdle_ = false;
  bool isFromLastLogin_ = false;  // the reason that is shown
  bool mayFightOn_ = false;       // only the routes have ended last
};

}  // namespace qn::game_bot
