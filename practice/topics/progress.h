#pragma once

#include "practice/topic.h"

namespace qn::practice {

/// What gear and spells add to the trained values.
struct SkillBonuses {
  std::map<Skill, int> skills;  // any skill: those after Fishing have no trained part
  int magicLevel = 0;
};

/// Experience, level, skills, soul and stamina. Kills give experience, and physical hits train the weapon's skill and
/// the shield's, without any call from the topic that deals them.
class Progress : public Topic {
 public:
  // With all bonuses.
  int skill(Player& player, Skill skill) const;
  int magicLevel(Player& player) const;
  /// The skill for the weapon in his hands; Fist without one.
  static Skill weaponSkill(const Player& player);

  /// Handlers add to the bonuses, and do nothing else. It is asked again after each `carriedChanged`; for any other
  /// change, call sendSkills.
  Hook<Player&, SkillBonuses&> addingBonuses;
  /// Tells him what is different from the last time.
  void sendSkills(Player& player) const;

  std::uint64_t experience(Player& player) const;
  /// As it is, without rates. The level follows.
  void addExperience(Player& player, std::int64_t points);
  /// Fist to Fishing, by so many tries.
  void train(Player& player, Skill skill, std::uint64_t tries = 1);
  void trainMagic(Player& player, std::uint64_t manaSpent);

  int soul(Player& player) const;
  void setSoul(Player& player, int soul);
  int stamina(Player& player) const;
  void setStamina(Player& player, int minutes);
  /// Tells him of the boost that ends at StoredValues::kBoostEnd, now and when it is over.
  void boostChanged(Player& player);
  /// Until that boost ends.
  static std::uint32_t boostSeconds(Player& player);

 private:
  void start() override;
  void login(Player& player) override;
  void logout(Player& player) override;
  void onHurt(const Hit& hit);
  void onKill(Player& killer, const Creature& dead);
  /// With his rates.
  void gain(Player& player, std::int64_t points);
  void onLevelChange(Player& player);
  void sendLevel(Player& player) const;
  void sendRates(Player& player) const;
  SkillBonuses bonuses(Player& player) const;
};

}  // namespace qn::practice
