#pragma once

#include "engine/game/thing.h"

namespace qn {

/// Anybody on the map: players, monsters, citizens and summons.
class Creature : public Thing {
  OBJECT(Creature)
 public:
  explicit Creature(const CreatureData& data = {});

  std::uint32_t creatureId() const { return data_.id; }
  const std::string& name() const { return data_.name; }
  CreatureType creatureType() const { return data_.type; }
  std::uint32_t masterId() const { return data_.masterId; }
  int vocation() const { return data_.vocation; }
  int healthPercent() const { return data_.healthPercent; }
  Direction direction() const { return data_.direction; }
  const Outfit& outfit() const { return data_.outfit; }
  int speed() const { return data_.speed; }
  Skull skull() const { return data_.skull; }
  Shield shield() const { return data_.shield; }
  Emblem emblem() const { return data_.emblem; }
  NpcIcon npcIcon() const { return data_.npcIcon; }

  bool isCreature() const override { return true; }
  bool isPlayer() const { return data_.type == CreatureType::Player; }
  bool isNpc() const { return data_.type == CreatureType::Npc; }
  bool isMonster() const { return !isPlayer() && !isNpc(); }
  virtual bool isLocalPlayer() const { return false; }
  bool isDead() const { return data_.healthPercent == 0; }
  /// Whether the character could see it where it stands.
  bool canBeSeen() const;

  // The world tells the new value; whoever shows the creature hears it.
  void setHealthPercent(int percent);
  void setDirection(Direction direction);
  void setOutfit(const Outfit& outfit);  // seen by this client alone
  void setSpeed(int speed) { data_.speed = static_cast<std::uint16_t>(speed); }
  void setSkull(Skull skull);
  void setShield(Shield shield);
  void setEmblem(Emblem emblem);
  void setCreatureType(CreatureType type);
  void setNpcIcon(NpcIcon icon);

  // Walking: where it is drawn between two squares.

  bool isWalking() const { return walk_.duration > 0; }
  /// Milliseconds for a step in this direction on the ground where it stands.
  int stepDuration(Direction direction) const;
  /// How far it is drawn from its square, in parts of a square (x and y from -1 to 1).
  std::pair<double, double> walkOffset() const;
  int walkPhase() const;

  Signal<"onCreaturePositionChange", Creature&, const std::optional<Position>&, const std::optional<Position>&>
      positionChanged;  // new, old; either may be missing
  Signal<"onWalk", Creature&, const Position&, const Position&> walked;  // old, new
  Signal<"onCreatureAppear", Creature&> appeared;
  Signal<"onCreatureDisappear", Creature&> disappeared;
  Signal<"onTurn", Creature&, Direction> turned;
  Signal<"onCreatureHealthPercentChange", Creature&, int, int> healthPercentChanged;             // new, old
  Signal<"onCreatureOutfitChange", Creature&, const Outfit&, const Outfit&> outfitChanged;       // new, old
  Signal<"onSkullChange", Creature&, Skull> skullChanged;
  Signal<"onShieldChange", Creature&, Shield> shieldChanged;
  Signal<"onEmblemChange", Creature&, Emblem> emblemChanged;
  Signal<"onTypeChange", Creature&, CreatureType> typeChanged;
  Signal<"onIconChange", Creature&, NpcIcon> npcIconChanged;
  Signal<"onIconsChange", Creature&, int, int, int> iconsChanged;  // icon, category, count

 protected:
  friend class World;
  struct Walk {
    Position from;
    std::int64_t start = 0;  // milliseconds of the clock
    int duration = 0;        // 0: it stands
  };
  void beginWalk(const Position& from, const Position& to);
  void endWalk();

  CreatureData data_;
  Walk walk_;
};

}  // namespace qn
