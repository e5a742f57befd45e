#pragma once

#include <array>
#include <deque>

#include "engine/base/event_loop.h"
#include "engine/game/creature.h"
#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/containers.h"
#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/session.h"

namespace qn {

namespace request {
struct QuickLoot;
}

/// A value with its maximum, such as health.
struct Gauge {
  std::uint32_t value = 0, maximum = 0;
  friend bool operator==(const Gauge&, const Gauge&) = default;
};
DESCRIBE(Gauge, value, maximum)

/// The character that is played. There is one for each session, and a new one for the next.
class LocalPlayer : public Creature {
  OBJECT(LocalPlayer)
 public:
  explicit LocalPlayer(std::uint32_t id = 0);
  bool isLocalPlayer() const override { return true; }
  int manaPercent() const override;

  /// What the server last said of the character.
  struct Values {
    std::uint64_t experience = 0;
    int level = 0;
    double levelPercent = 0;  // 0 to 100
    Gauge health, mana, manaShield;
    int soul = 0;
    double freeCapacity = 0;  // ounces
    std::uint32_t totalCapacity = 0;
    std::optional<std::uint32_t> baseCapacity;
    int staminaMinutes = 0, offlineTrainingMinutes = 0, regenerationSeconds = 0;
    int baseSpeed = 0, magicLevel = 0, baseMagicLevel = 0, magicLevelPercent = 0;
    std::uint64_t states = 0;  // bits of PlayerState
    int harmony = 0;
    bool serene = false, premium = false, gameMaster = false, stashAvailable = false;
    int blessings = 0;
    std::uint32_t storeExpBoostSeconds = 0;
  };
  struct SkillValue {
    int level = 0, baseLevel = 0, percent = 0;
  };
  const Values& values() const { return values_; }
  const SkillValue& skill(Skill skill) const;  // one of zeros for an unknown one
  bool hasState(PlayerState state) const { return values_.states & static_cast<std::uint64_t>(state); }
  /// None for a kind of which the server said nothing yet.
  std::optional<std::uint64_t> resourceBalance(ResourceType kind) const;
  /// In the bank and carried.
  std::uint64_t totalMoney() const;

  /// Whether the player is writing something to say.
  bool isTyping() const { return isTyping_; }
  void setTyping(bool on) { isTyping_ = on; }

  Item* inventoryItem(InventorySlot slot) const;
  /// All that is carried, closed containers included.
  std::uint32_t inventoryCount(std::uint16_t itemId, int tier = 0) const;
  bool isEquipped(std::uint16_t itemId, int tier = 0) const;

  // Movement prediction. A step is drawn at once, from drawnPosition(); the character's own position changes when the
  // server confirms it, and a different outcome is corrected smoothly.

  /// Whether a step may start now: none is running, walking is not locked, and the server is not too far behind.
  bool canWalk() const;
  /// The same, and the square in that direction is free.
  bool canWalk(Direction direction) const;
  void preWalk(Direction direction);
  bool isPreWalking() const { return !openSteps_.empty(); }
  Position drawnPosition() const override;
  /// Whether the present step is one that this client did not ask for.
  bool isWalkedByServer() const { return walkedByServer_ && isWalking(); }

  /// Walks a path over the known map, also over stairs. A refused step looks for another one, three times at most;
  /// autoWalkFailed when there is none. Beside a destination where somebody stands he has arrived.
  bool autoWalkTo(const Position& destination);
  /// Also where a script's way or a thing out of his reach leads him.
  void stopAutoWalk();
  bool isAutoWalking() const { return destination_ && isLed(); }
  /// Whether the server leads him to a thing that he wants to open, to use or to have.
  bool isFetching() const { return lead_.thing && lead_.isFetched; }
  /// The player wants something else now: a refused step does not lead him back to that way.
  void forgetDestination();
  /// No step starts before this many milliseconds have passed; of several locks the last to end holds.
  void lockWalk(int ms = 200);
  bool isWalkLocked() const;
  std::int64_t walkLockedUntil() const { return walkLockedUntil_; }  // milliseconds of the clock

  Signal<"onExperienceChange", LocalPlayer&, std::uint64_t> experienceChanged;
  Signal<"onLevelChange", LocalPlayer&, int, int, int> levelChanged;  // level, percent as it came, old level
  Signal<"onHealthChange", LocalPlayer&, std::uint32_t, std::uint32_t> healthChanged;
  Signal<"onManaChange", LocalPlayer&, std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t> manaChanged;
  Signal<"onManaShieldChange", LocalPlayer&, std::uint32_t, std::uint32_t> manaShieldChanged;
  Signal<"onSoulChange", LocalPlayer&, int> soulChanged;
  Signal<"onFreeCapacityChange", LocalPlayer&, double> freeCapacityChanged;
  Signal<"onTotalCapacityChange", LocalPlayer&, std::uint32_t> totalCapacityChanged;
  Signal<"onBaseCapacityChange", LocalPlayer&, std::uint32_t> baseCapacityChanged;
  Signal<"onStaminaChange", LocalPlayer&, int> staminaChanged;
  Signal<"onOfflineTrainingChange", LocalPlayer&, int> offlineTrainingChanged;
  Signal<"onRegenerationChange", LocalPlayer&, int> regenerationChanged;
  Signal<"onSpeedChange", LocalPlayer&, int> speedChanged;
  Signal<"onBaseSpeedChange", LocalPlayer&, int> baseSpeedChanged;
  Signal<"onMagicLevelChange", LocalPlayer&, int, int> magicLevelChanged;
  Signal<"onBaseMagicLevelChange", LocalPlayer&, int> baseMagicLevelChanged;
  Signal<"onSkillChange", LocalPlayer&, Skill, int, int> skillChanged;  // skill, level, percent
  Signal<"onBaseSkillChange", LocalPlayer&, Skill, int> baseSkillChanged;
  Signal<"onStatesChange", LocalPlayer&, std::uint64_t, std::uint64_t> statesChanged;  // new, old, here and below
  Signal<"onVocationChange", LocalPlayer&, Vocation, Vocation> vocationChanged;
  Signal<"onHarmonyChange", LocalPlayer&, int, int> harmonyChanged;
  Signal<"onSereneChange", LocalPlayer&, bool, bool> sereneChanged;
  Signal<"onBlessingsChange", LocalPlayer&, int, int, int> blessingsChanged;  // then the look: 1 grey, 2 gold, 3 green
  Signal<"onInventoryChange", LocalPlayer&, InventorySlot, Item*, Item*> inventoryChanged;
  Signal<"onTeleport", LocalPlayer&, const std::optional<Position>&, const std::optional<Position>&> teleported;
  Signal<"onWalkFinish", LocalPlayer&> walkFinished;
  Signal<"onWalkCancel", LocalPlayer&, Direction> walkCancelled;
  Signal<"onAutoWalkFail", LocalPlayer&> autoWalkFailed;

  // What the server tells.

  void on(const event::PlayerInfo& info);
  void on(const event::ExperienceChange& change);
  void on(const event::LevelChange& change);
  void on(const event::HealthChange& change);
  void on(const event::ManaChange& change);
  void on(const event::ManaShieldChange& change);
  void on(const event::SoulChange& change);
  void on(const event::FreeCapacityChange& change);
  void on(const event::TotalCapacityChange& change);
  void on(const event::BaseCapacityChange& change);
  void on(const event::StaminaChange& change);
  void on(const event::OfflineTrainingChange& change);
  void on(const event::RegenerationChange& change);
  void on(const event::SpeedChange& change);
  void on(const event::BaseSpeedChange& change);
  void on(const event::MagicLevelChange& change);
  void on(const event::BaseMagicLevelChange& change);
  void on(const event::SkillChange& change);
  void on(const event::BaseSkillChange& change);
  void on(const event::StatesChange& change);
  void on(const event::VocationChange& change);
  void on(const event::HarmonyChange& change);
  void on(const event::SereneChange& change);
  void on(const event::BlessingsChange& change);
  void on(const event::ResourcesBalanceChange& change);
  void on(const event::InventoryChange& change);
  void on(const event::UpdateInventoryItems& carried);
  void on(const event::Teleport& teleport);
  void on(const event::WalkCancel& cancel);

  // What this client asks counts at once.

  void asked(const request::Walk& walk);
  void asked(const request::AutoWalk& walk);
  void asked(const request::StopWalk&);
  void asked(const request::Use& use) { reachFor(use.thing); }
  void asked(const request::UseInventoryItemWith& use) { reachForTarget(use.target); }
  void asked(const request::UseWith& use) {
    reachFor(use.thing);
    reachForTarget(use.target);
  }
  void asked(const request::Move& move) { reachFor(move.thing); }
  void asked(const request::OpenContainer& open) { reachFor(open.item); }
  void asked(const request::QuickLoot& loot);

 private:
  friend class Session;
  void arrive(const Position& from, int duration) override;
  /// Whether a step can be drawn now.
  bool isReady() const;
  /// Milliseconds for a step from where he is drawn.
  int ownStepDuration(Direction direction) const;
  /// How many steps he may be ahead of the server.
  int mostOpenSteps() const;
  bool isFarAhead() const;
  /// False while a step would only wait in the server's queue, or in a line that has stopped.
  bool mayAskStep() const;
  /// The position after the unconfirmed steps, starting from this one.
  Position aheadOf(Position position) const;
  void startStep(const Position& from, int duration);
  void finishStepIn(std::int64_t ms);
  /// What is left of the present step takes only this share of its time.
  void shortenStep(double share);
  /// Steps that the server has not answered by then are taken back.
  void awaitAnswer(int ms);
  void dropSteps(std::size_t count);
  void countStep(Direction step);
  void drawStep(const Position& from, std::optional<Direction> step, int duration);

  /// Where the server leads him, since he asked for a way or for a thing out of his reach. It does not tell when he is
  /// there. Neither: it does not lead him.
  struct Lead {
    std::deque<Direction> way;  // the steps to come
    std::optional<Position> thing;
    bool isFetched = false;  // not what a rune or a tool is aimed at, nor the ground: they may lead him nowhere
  };
  bool isLed() const { return !lead_.way.empty() || lead_.thing; }
  /// The server leads him there, or nowhere, and no longer to his destination.
  void setLead(Lead lead);
  /// The server leads him to a thing that is out of his reach.
  void reachFor(const ThingRef& thing);
  /// Perhaps also to what a tool is used with. A rune leads him nowhere, and he goes on his way.
  void reachForTarget(const ThingRef& target);
  /// Whether the server has read the way that it was asked for last. Until then, it tells of an earlier one.
  bool isOnNewWay() const;
  /// Asks the server for a way to his destination, or stops there.
  bool walkOnTo(Position to);
  void takeOtherWay();
  /// Draws its first step, unless the caller wants only what the server confirms.
  void beginWay(const Position& from);

  Values values_;
  std::array<SkillValue, 17> skills_;
  std::map<ResourceType, std::uint64_t> resources_;
  std::array<Ref<Item>, 12> inventory_;
  std::map<std::pair<std::uint16_t, int>, std::uint32_t> carried_;  // by id and tier

  bool isTyping_ = false;

  std::deque<Direction> openSteps_;  // drawn, but not yet confirmed
  int askedSteps_ = 0;               // steps that the server has not answered yet
  bool walkedByServer_ = false;
  bool wasRefused_ = false;  // since his last step
  std::int64_t nextStepAt_ = 0;
  Ref<Event> answerDue_, stepEnd_;
  Lead lead_;
  std::optional<Position> destination_;
  int refusals_ = 0;  // on the way there
  std::int64_t walkLockedUntil_ = 0;
  Ref<Event> goingOn_;  // behind stairs, or a step of his own
  std::int64_t stepsGivenUpAt_ = 0, pingedBeforeWay_ = 0;
};

}  // namespace qn
