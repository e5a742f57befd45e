#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "practice/topic.h"

namespace qn::practice {

/// How often each character has killed each race, bosses too, and which of them he tracks.
class Bestiary : public Topic {
 public:
  struct Kind {
    std::uint16_t id;
    std::string category;
    const MapMonster* monster;

    const MapLore& lore() const { return monster->lore; }
    const std::array<std::uint32_t, 3>& goals() const;
  };
  /// By rising id.
  const std::vector<Kind>& kinds() const { return kinds_; }
  const Kind* kind(std::uint16_t raceId) const;

  std::uint32_t kills(const Player& player, const Kind& kind) const;
  bool isTracked(const Player& player, const Kind& kind) const;
  /// 0 before the first kill, then one more than the goals that he has reached.
  int progressLevel(const Player& player, const Kind& kind) const;
  static constexpr int kCompleted = 4;

  /// Today's boss, whose kills count several times; none in a world without bosses.
  const Kind* boostedBoss() const;
  static constexpr int kBoostedKills = 3;

 private:
  void start() override;
  void login(Player& player) override;
  void addKills(Player& player, const Kind& kind, std::uint32_t count);
  void sendTracker(Player& player, bool ofBosses) const;
  void onCategories(Player& player, const request::RequestBestiaryCategories&);
  void onOverview(Player& player, const request::RequestBestiaryOverview& asked);
  void onCreature(Player& player, const request::RequestBestiaryCreature& asked);
  void onTracking(Player& player, const request::SetRaceTracking& asked);

  std::vector<Kind> kinds_;
};

}  // namespace qn::practice
