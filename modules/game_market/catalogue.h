#pragma once

#include <map>

#include "engine/things/thing_type.h"

// What can be traded, by category, and the filters that narrow it.

namespace qn::game_market {

/// Categories that only the window has; those of the server end below them.
enum WeaponGroup {
  WeaponsAmmo = 100,
  WeaponsAxes,
  WeaponsClubs,
  WeaponsDistance,
  WeaponsSwords,
  WeaponsWands,
  WeaponsAll,
  WeaponsFist  // never listed
};

struct Category {
  int id = 0;
  std::string label;  // English
};
/// As the window lists them.
std::vector<Category> categoryList();
bool hasHandFilter(int category);
bool hasClassFilter(int category);

struct Filters {
  bool levelButton = false, vocButton = false, oneButton = false, twoButton = false;
  int classFilter = -1;  // any
  int tierFilter = 0;
  bool showLockerOnly = false;
};
DESCRIBE(Filters, levelButton, vocButton, oneButton, twoButton, classFilter, tierFilter, showLockerOnly)

/// Whether an item passes all filters but that of the locker, for such a player.
bool checkSortMarketOptions(const ThingType& type, const Filters& filters, int level, Vocation vocation);
/// The highest tier to which an item can be upgraded.
int highestTier(const ThingType& type);
const std::string& marketNameOf(const ThingType& type);

class Catalogue {
 public:
  struct Entry {
    Ref<ThingType> type;
    std::string lowerName;
  };
  static constexpr int kLastServerCategory = 31;

  /// Reads the game's item types, unless they are the same as last time.
  void configureList();
  /// By name.
  const std::vector<const Entry*>& itemsOf(int category) const;
  /// None for what is not traded.
  ThingType* typeOf(int itemId) const;

 private:
  std::vector<Entry> entries_;  // by id
  std::map<int, std::vector<const Entry*>> marketItems_;
  int edition_ = -1;
};

}  // namespace qn::game_market
