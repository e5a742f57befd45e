#pragma once

#include "engine/game/thing.h"
#include "engine/protocol/step.h"

namespace qn {

/// Anybody on the map: players, monsters, citizens and summons.
class Creature : public Thing {
  OBJECT(Creature)
 public:
  explicit Creature(std::uint32_t id = 0) { data_.id = id; }

  std::uint32_t creatureId() const { return data_.id; }
  const std::string& name() const { return data_.name; }
  CreatureType creatureType() const { return data_.type; }
  std::uint32_t masterId() const { return data_.masterId; }
  Vocation vocation() const { return data_.vocation; }
  int healthPercent() const { return data_.healthPercent; }
  /// Reported by team members' bots; servers do not send it for other creatures.
  virtual int manaPercent() const { return manaPercent_; }
  void setManaPercent(int percent) { manaPercent_ = static_cast<std::uint8_t>(std::clamp(percent, 0, 100)); }
  Direction direction() const { return data_.direction; }
  const Outfit& outfit() const { return data_.outfit; }
  int speed() const { return data_.speed; }
  Skull skull() const { return data_.skull; }
  Shield shield() const { return data_.shield; }
  Emblem emblem() const { return data_.emblem; }
  NpcIcon npcIcon() const { return data_.npcIcon; }
  const std::vector<CreatureMark>& icons() const { return data_.icons; }

  /// That of its outfit.
  const ThingType& thingType() const override;
  ThingRef reference() const override;
  bool isCreature() const override { return true; }
  bool isPlayer() const { return data_.type == CreatureType::Player; }
  bool isNpc() const { return data_.type == CreatureType::Npc; }
  bool isMonster() const { return !isPlayer() && !isNpc(); }
  virtual bool isLocalPlayer() const { return false; }
  bool isDead() const { return data_.healthPercent == 0; }
  /// Whether it stands on the map and shows itself.
  bool canBeSeen() const;

  // Setters for the server's values; each raises its signal when the value changes.

  void update(const CreatureData& data);
  void setName(const std::string& name);
  void setHealthPercent(int percent);
  void setDirection(Direction direction);
  void setOutfit(const Outfit& outfit);  // a script's choice is seen by this client alone
  void setSpeed(int speed) { data_.speed = static_cast<std::uint16_t>(std::clamp(speed, 0, 0xFFFF)); }
  void setVocation(Vocation vocation) { data_.vocation = vocation; }
  void setSkull(Skull skull);
  void setShield(Shield shield);
  void setEmblem(Emblem emblem);
  void setCreatureType(CreatureType type);
  void setNpcIcon(NpcIcon icon);
  /// Adds an icon, or gives the one of this number and category its new count. Number 0 takes away the category's.
  void setIcon(const CreatureMark& icon);

  // Walking: where it is drawn between two squares.

  bool isWalking() const;
  /// Milliseconds for a step in this direction on the ground where it stands.
  int stepDuration(Direction direction) const;
  /// The square on which it is drawn: its own, or the one that the character walks to ahead of the server.
  virtual Position drawnPosition() const { return position_; }
  /// How far from there, in squares; it shrinks to nothing while the creature walks.
  struct Offset {
    double x = 0, y = 0;
  };
  Offset walkOffset() const;
  /// Which phase of thingType().frames(isWalking()) it shows.
  int walkPhase() const;

  Signal<"onCreated", Creature&> created;
  Signal<"onCreatureAppear", Creature&> appeared;
  Signal<"onCreatureDisappear", Creature&> disappeared;  // it still knows where it was
  Signal<"onCreaturePositionChange", Creature&, const std::optional<Position>&, const std::optional<Position>&>
      positionChanged;                                                   // new, old; either may be missing
  Signal<"onWalk", Creature&, const Position&, const Position&> walked;  // old, new
  Signal<"onTurn", Creature&, Direction> turned;
  Signal<"onNameChange", Creature&, const std::string&> nameChanged;
  Signal<"onCreatureHealthPercentChange", Creature&, int, int> healthPercentChanged;        // new, old
  Signal<"onCreatureOutfitChange", Creature&, const Outfit&, const Outfit&> outfitChanged;  // new, old
  Signal<"onSkullChange", Creature&, Skull> skullChanged;
  Signal<"onShieldChange", Creature&, Shield> shieldChanged;
  Signal<"onEmblemChange", Creature&, Emblem> emblemChanged;
  Signal<"onTypeChange", Creature&, CreatureType> typeChanged;
  Signal<"onIconChange", Creature&, NpcIcon> npcIconChanged;
  Signal<"onIconsChange", Creature&, int, int, int> iconsChanged;  // icon, category, count

 protected:
  friend class World;
  /// It now stands on its new square; `from` is where it was drawn before. Steps are animated, leaps are not.
  virtual void arrive(const Position& from, int duration);
  /// Draws it on its way from the square that was drawnPosition() before, without a jump.
  void glideFrom(const Position& square, int duration);

  CreatureData data_;

 private:
  Offset from_;             // where the walk began, seen from drawnPosition()
  std::int64_t start_ = 0;  // milliseconds of the clock
  int duration_ = 0;
  std::uint8_t manaPercent_ = 100;

  friend class CreatureIndex;
  std::uint32_t slot_ = 0;  // in the index of those on the map
};

}  // namespace qn
