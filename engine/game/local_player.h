#pragma once

#include <array>

#include "engine/game/creature.h"

namespace qn {

class Container;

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

  /// What the server last said of the character. Fractions of percent stay, 64 bits where sums need them.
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
    std::uint64_t states = 0;
    int harmony = 0;
    bool serene = false, premium = false, gameMaster = false;
    int blessings = 0;
    std::uint32_t storeExpBoostSeconds = 0;
  };
  struct SkillValue {
    int level = 0, baseLevel = 0, percent = 0;
  };
  const Values& values() const { return values_; }
  const SkillValue& skill(int skill) const;  // by the numbers of Skill; one of zeros for an unknown one
  bool hasState(std::uint64_t state) const { return values_.states & state; }

  Item* inventoryItem(InventorySlot slot) const;
  /// All that is carried, closed containers included.
  int inventoryCount(std::uint16_t itemId, int tier = 0) const;

  // Walking ahead of the server

  /// Whether a step may start now.
  bool canWalk(Direction direction) const;
  void preWalk(Direction direction);
  bool isPreWalking() const { return !preWalks_.empty(); }
  /// Walks a path over the known map; onAutoWalkFail when there is none.
  bool autoWalkTo(const Position& destination);
  void stopAutoWalk();
  bool isAutoWalking() const { return autoWalkTarget_.has_value(); }
  /// No step starts before this many milliseconds have passed; of several locks the last to end holds.
  void lockWalk(int ms = 200);
  bool isWalkLocked() const;

  Signal<"onExperienceChange", LocalPlayer&, std::uint64_t> experienceChanged;
  Signal<"onLevelChange", LocalPlayer&, int, double, int> levelChanged;  // level, percent, old level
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
  Signal<"onSkillChange", LocalPlayer&, int, int, int> skillChanged;  // skill, level, percent
  Signal<"onBaseSkillChange", LocalPlayer&, int, int> baseSkillChanged;
  Signal<"onStatesChange", LocalPlayer&, std::uint64_t, std::uint64_t> statesChanged;  // new, old
  Signal<"onVocationChange", LocalPlayer&, int, int> vocationChanged;
  Signal<"onBlessingsChange", LocalPlayer&, int, int, int> blessingsChanged;  // new, old, look
  Signal<"onInventoryChange", LocalPlayer&, InventorySlot, Item*, Item*> inventoryChanged;  // new, old
  Signal<"onTeleport", LocalPlayer&, const std::optional<Position>&, const std::optional<Position>&> teleported;
  Signal<"onWalkFinish", LocalPlayer&> walkFinished;
  Signal<"onWalkCancel", LocalPlayer&, Direction> walkCancelled;
  Signal<"onAutoWalkFail", LocalPlayer&> autoWalkFailed;

 private:
  friend class Session;
  friend class World;
  Values values_;
  std::array<SkillValue, 17> skills_;
  std::array<Ref<Item>, 12> inventory_;
  std::map<std::pair<std::uint16_t, int>, std::uint32_t> carried_;
  std::vector<Direction> preWalks_;
  std::optional<Position> autoWalkTarget_;
  std::int64_t walkLockedUntil_ = 0;
};

}  // namespace qn
