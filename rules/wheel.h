#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/protocol/numbers.h"

// The slices of the progression wheel, and where its promotion points may go. Slices count from 1, domains from 0:
// top left, top right, bottom left, bottom right.

namespace qn::wheel {

inline constexpr int kSlices = 36, kDomains = 4, kRings = 5, kVocations = 5;
/// Every level after this one gives a point.
inline constexpr int kLastLevelWithoutPoints = 50;

/// What grows with each point of a slice.
enum class Dedication { Health, Mana, LifeMana, Capacity, Mitigation };
/// What a full slice grants, in the order in which perks are listed.
enum class Conviction {
  Special1,
  Special2,
  Skill,
  LifeLeech,
  ManaLeech,
  Spell1,
  Spell2,
  Spell3,
  Spell4,
  Spell5,
  Vessel
};

inline constexpr double kMitigationPerPoint = 0.03, kLifeLeechPerSlice = 0.75, kManaLeechPerSlice = 0.25;  // percent
inline constexpr int kSkillPerSlice = 1;

struct Slice {
  int id, ring, domain;  // the ring counts from 1 at the centre
  Dedication dedication;
  Conviction conviction;
  std::vector<int> neighbours;

  int maxPoints() const;
  bool isRoot() const { return ring == 1; }
};

inline bool isSlice(int id) { return id >= 1 && id <= kSlices; }
inline bool isDomain(int domain) { return domain >= 0 && domain < kDomains; }
/// Only the five vocations before their promotion.
inline bool isWheelVocation(Vocation vocation) { return vocation >= Vocation::Knight && vocation <= Vocation::Monk; }

std::span<const Slice> slices();
/// Throws for a number that none has.
const Slice& slice(int id);
/// A domain's nine slices from the centre outwards.
const std::array<int, 9>& domainOrder(int domain);

struct Dedications {
  int health = 0, mana = 0, capacity = 0;
  double mitigation = 0;  // percent
  Dedications& operator+=(const Dedications& more);
};
Dedications dedicationOf(Dedication kind, Vocation vocation, int points);

/// The points on all slices.
struct Plan {
  std::array<std::uint8_t, kSlices> points{};

  int operator[](int id) const { return points[slice(id).id - 1]; }
  void set(int id, int count) { points[slice(id).id - 1] = static_cast<std::uint8_t>(count); }
  bool isLit(int id) const { return (*this)[id] > 0; }
  bool isFull(int id) const { return (*this)[id] >= slice(id).maxPoints(); }
  int used() const;
  int usedIn(int domain) const;
  /// How many of a domain's three vessel slices are full.
  int resonance(int domain) const;
  Dedications dedications(Vocation vocation) const;

  /// A root, or a slice beside a full one: it may hold points.
  bool isOpen(int id) const;
  /// Whether full slices lead from it to a root, without the ignored one.
  bool canReachRoot(int id, int ignored = 0) const;
  /// Whether its neighbours with points stay connected to a root when it is no longer full.
  bool isDispensable(int id) const;
  /// No slice holds too much, and each one with points is connected to a root.
  bool isSound() const;
  /// Empties the slices that are not open, one after the other.
  void dropUnopened();

  friend bool operator==(const Plan&, const Plan&) = default;
};

/// The revelation points at which the stages 1 to 3 begin.
inline constexpr int kStagePoints[] = {250, 500, 1000};
/// 0 while the perk is locked.
int revelationStage(int points);
int damageAndHealingOfStage(int stage);

}  // namespace qn::wheel
