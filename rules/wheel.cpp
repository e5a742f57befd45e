/*
 * Holds the fixed map of the 36 slices, and works out from it what a Plan's points grant and
 * whether they lie where they may. A Plan stores only the counts; ring, domain, perk and
 * neighbours come from the static table through slice(), which also checks the number. Points
 * spread from the four roots, since a full slice opens those beside it. canReachRoot() follows
 * such chains back, and isDispensable() and isSound() rest on it. The vocation matters only when
 * points are turned into dedications.
 */
#include "rules/wheel.h"

#include <algorithm>
#include <bitset>
#include <numeric>
#include <stdexcept>
#include <string>

namespace qn::wheel {

namespace {

// By ring, from the centre. A domain has 1, 2, 3, 2 and 1 slices in them, so it takes 50 + 150 +
// 300 + 300 + 200 = 1000 points. A limit above 255 would not fit the std::uint8_t in which a Plan
// keeps each count.
constexpr int kMaxPoints[kRings] = {50, 75, 100, 150, 200};

constexpr std::array<std::array<int, 9>, kDomains> kDomainOrder{{{15, 14, 9, 13, 8, 3, 7, 2, 1},
                                                                 {16, 10, 17, 4, 11, 18, 5, 12, 6},
                                                                 {21, 20, 27, 19, 26, 33, 25, 32, 31},
                                                                 {22, 23, 28, 24, 29, 34, 30, 35, 36}}};

/// Of one point, from the knight to the monk.
constexpr Dedications kPerPoint[kVocations] = {{3, 1, 5}, {2, 3, 4}, {1, 6, 2}, {1, 6, 2}, {2, 2, 5}};

}  // namespace

std::span<const Slice> slices() {
  using enum Dedication;
  using enum Conviction;
  // The rows must stay in the order of their ids, because slice() takes row id - 1. Neighbours are
  // entered on both sides, also across domains: 14 names 20, and 20 names 14. A one-sided entry
  // would make the answer depend on where a walk starts.
  static const Slice table[kSlices] = {
      {1, 5, 0, LifeMana, Special1, {2, 7}},
      {2, 4, 0, Mitigation, ManaLeech, {3, 8, 7, 1}},
      {3, 3, 0, Health, Vessel, {8, 9, 4, 2}},
      {4, 3, 1, Mana, Skill, {3, 10, 11, 5}},
      {5, 4, 1, Health, Vessel, {4, 11, 12, 6}},
      {6, 5, 1, LifeMana, Spell1, {12, 5}},
      {7, 4, 0, Mitigation, Vessel, {8, 13, 2, 1}},
      {8, 3, 0, Health, Spell2, {14, 9, 13, 3, 7, 2}},
      {9, 2, 0, Mana, LifeLeech, {14, 15, 10, 3, 8}},
      {10, 2, 1, Capacity, Vessel, {9, 16, 17, 4, 11}},
      {11, 3, 1, Mana, Spell3, {10, 17, 4, 18, 5, 12}},
      {12, 4, 1, Health, ManaLeech, {11, 18, 5, 6}},
      {13, 3, 0, Health, Spell4, {8, 14, 19, 7}},
      {14, 2, 0, Mana, Skill, {9, 15, 20, 13, 8}},
      {15, 1, 0, Capacity, Vessel, {14, 9}},
      {16, 1, 1, Mitigation, Spell5, {17, 10}},
      {17, 2, 1, Capacity, LifeLeech, {10, 16, 23, 18, 11}},
      {18, 3, 1, Mana, Vessel, {17, 11, 24, 12}},
      {19, 3, 2, Mitigation, Vessel, {13, 20, 26, 25}},
      {20, 2, 2, Health, ManaLeech, {21, 14, 27, 19, 26}},
      {21, 1, 2, Mana, Spell1, {20, 27}},
      {22, 1, 3, Health, Vessel, {23, 28}},
      {23, 2, 3, Mitigation, Skill, {22, 28, 17, 24, 29}},
      {24, 3, 3, Capacity, Spell2, {23, 18, 29, 30}},
      {25, 4, 2, Capacity, LifeLeech, {19, 26, 32, 31}},
      {26, 3, 2, Mitigation, Spell3, {27, 20, 19, 25, 32, 33}},
      {27, 2, 2, Health, Vessel, {21, 28, 20, 26, 33}},
      {28, 2, 3, Mitigation, ManaLeech, {22, 23, 27, 29, 34}},
      {29, 3, 3, Capacity, Spell4, {23, 28, 24, 34, 30, 35}},
      {30, 4, 3, Mana, Vessel, {24, 29, 35, 36}},
      {31, 5, 2, LifeMana, Spell5, {25, 32}},
      {32, 4, 2, Capacity, Vessel, {26, 25, 33, 31}},
      {33, 3, 2, Mitigation, Skill, {27, 34, 26, 32}},
      {34, 3, 3, Capacity, Vessel, {28, 33, 29, 35}},
      {35, 4, 3, Mana, LifeLeech, {29, 34, 30, 36}},
      {36, 5, 3, LifeMana, Special2, {30, 35}},
  };
  return table;
}

const Slice& slice(int id) {
  if (!isSlice(id)) throw std::out_of_range("the wheel has no slice " + std::to_string(id));
  return slices()[id - 1];
}

const std::array<int, 9>& domainOrder(int domain) { return kDomainOrder.at(domain); }

int Slice::maxPoints() const { return kMaxPoints[ring - 1]; }

Dedications& Dedications::operator+=(const Dedications& more) {
  health += more.health;
  mana += more.mana;
  capacity += more.capacity;
  mitigation += more.mitigation;
  return *this;
}

Dedications dedicationOf(Dedication kind, Vocation vocation, int points) {
  if (!isWheelVocation(vocation)) return {};
  // The check above must come first: any other vocation would index outside the five rows. 100
  // points of Health give a knight 3 * 100 = 300 hit points.
  const Dedications& each = kPerPoint[static_cast<int>(vocation) - 1];
  switch (kind) {
    case Dedication::Health:
      return {.health = each.health * points};
    case Dedication::Mana:
      return {.mana = each.mana * points};
    case Dedication::LifeMana:
      return {.health = each.health * points, .mana = each.mana * points};
    case Dedication::Capacity:
      return {.capacity = each.capacity * points};
    case Dedication::Mitigation:
      return {.mitigation = kMitigationPerPoint * points};
  }
  return {};
}

int Plan::used() const { return std::accumulate(points.begin(), points.end(), 0); }

int Plan::usedIn(int domain) const {
  int sum = 0;
  for (int id : domainOrder(domain)) sum += (*this)[id];
  return sum;
}

// Ranges from 0 to 3; a vessel slice that lacks a single point does not count.
int Plan::resonance(int domain) const {
  return static_cast<int>(std::ranges::count_if(
      domainOrder(domain), [this](int id) { return slice(id).conviction == Conviction::Vessel && isFull(id); }));
}

Dedications Plan::dedications(Vocation vocation) const {
  Dedications sum;
  for (const Slice& each : slices()) sum += dedicationOf(each.dedication, vocation, (*this)[each.id]);
  return sum;
}

// Looks one step far only. Two full slices can open each other without a root, which is why
// isSound() asks canReachRoot() instead.
bool Plan::isOpen(int id) const {
  return slice(id).isRoot() || std::ranges::any_of(slice(id).neighbours, [this](int other) { return isFull(other); });
}

// A depth-first walk over full slices. The start itself need not be full, and a root as the start
// succeeds at once. With 14 and 15 full, 9 reaches the root 15; when 15 is ignored, 14 leads
// nowhere and the answer is false.
bool Plan::canReachRoot(int id, int ignored) const {
  // Ids count from 1, so place 0 stays unused, and the default 0 for the ignored slice matches
  // none.
  std::bitset<kSlices + 1> seen;
  std::vector<int> ahead{id};
  while (!ahead.empty()) {
    const Slice& here = slice(ahead.back());
    ahead.pop_back();
    if (here.isRoot()) return true;
    for (int next : here.neighbours) {
      if (seen[next] || next == ignored || !isFull(next)) continue;
      seen.set(next);
      ahead.push_back(next);
    }
  }
  return false;
}

// Asking the direct neighbours is enough, since whatever lies further out hangs on one of them. A
// slice of the outermost ring is no one's only link: its two neighbours also touch each other, as
// 2 and 7 do beside 1.
bool Plan::isDispensable(int id) const {
  return slice(id).ring == kRings ||
         std::ranges::all_of(slice(id).neighbours, [&](int other) { return !isLit(other) || canReachRoot(other, id); });
}

bool Plan::isSound() const {
  return std::ranges::all_of(slices(), [this](const Slice& each) {
    return (*this)[each.id] <= each.maxPoints() && (!isLit(each.id) || canReachRoot(each.id));
  });
}

void Plan::dropUnopened() {
  for (const Slice& each : slices())
    if (!isOpen(each.id)) set(each.id, 0);
}

// Counts the thresholds reached, each of them included: 249 points give 0, 250 give 1, and 1000 or
// more give 3.
int revelationStage(int points) {
  return static_cast<int>(std::ranges::count_if(kStagePoints, [&](int needed) { return points >= needed; }));
}

int damageAndHealingOfStage(int stage) { return std::array{0, 4, 9, 20}.at(stage); }

}  // namespace qn::wheel
