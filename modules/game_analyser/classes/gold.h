#pragma once

#include <set>

#include "modules/game_analyser/analyser.h"
#include "modules/game_analyser/curve.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

struct GainAndWaste {
  double gainGaugeTarget = 0, wasteGaugeTarget = 0;
  bool gainGaugeVisible = true, gainGraphVisible = true, wasteGaugeVisible = true, wasteGraphVisible = true;
};
DESCRIBE(GainAndWaste, gainGaugeTarget, gainGaugeVisible, gainGraphVisible, wasteGaugeTarget, wasteGaugeVisible,
         wasteGraphVisible)

struct SharedGoldFile final : CharacterFile<GainAndWaste> {
  SharedGoldFile() : CharacterFile("gainandwaste.json") {}
};
using GainAndWasteFile = std::shared_ptr<SharedGoldFile>;

/// What loot and supplies have in common: a sum of gold, its hourly rate against a target, and a grid of items.
class GoldAnalyser : public Analyser {
  OBJECT(GoldAnalyser)
 public:
  struct Side {
    Description window;
    const char* prefix;  // of its widgets' ids, and the name of its dialog's picture
    const char *setTarget, *gauge, *graph, *dialogTitle, *dialogCaption;
    double GainAndWaste::*target;
    bool GainAndWaste::*gaugeVisible, GainAndWaste::*graphVisible;
  };
  GoldAnalyser(Object& module, const Side& side, GainAndWasteFile file)
      : Analyser(module, side.window), side_(side), file_(std::move(file)) {}

  void clear() override;
  void carry(CarriedFigures& figures) override;
  void step() override;
  void loadConfigJson() override { file_->reload(); }
  void saveConfigJson() override { file_->save(); }

  double target() const { return numberOrZero(kept().*side_.target); }
  void setTarget(const Value& target);
  bool gaugeIsVisible() const { return kept().*side_.gaugeVisible; }
  void setGaugeVisible(bool on);
  bool graphIsVisible() const { return kept().*side_.graphVisible; }
  void setGraphVisible(bool on);
  void openTargetConfig();

 protected:
  struct Cell {
    std::int64_t count = 0;  // 0: the type is not in the grid
    std::string tooltip;
  };
  virtual Cell cellOf(std::uint16_t itemId) const = 0;
  /// Of the grid.
  virtual int rowsFor(int cells) const;
  /// The next refresh shows it anew.
  void cellChanged(std::uint16_t itemId) { stale_.insert(itemId); }
  /// For a price that may be another.
  void allCellsChanged();

  void onBuild() override { allCellsChanged(); }
  void refresh() override;
  void fillMenu(Menu& menu) override;

  std::int64_t goldValue_ = 0;

 private:
  const GainAndWaste& kept() const { return **file_; }
  std::int64_t goldHour() const;
  void showCells();

  const Side& side_;
  GainAndWasteFile file_;
  std::int64_t launchTime_ = 0;
  Curve curve_{3600};
  std::map<std::uint16_t, Weak<Widget>> cells_;
  std::set<std::uint16_t> stale_;
};

/// What the character has looted.
class LootAnalyser : public GoldAnalyser {
  OBJECT(LootAnalyser)
 public:
  LootAnalyser(Object& module, GainAndWasteFile file);

  void clear() override;
  void carry(CarriedFigures& figures) override;
  void addLootedItems(const Item& item, const std::string& name);
  /// All pieces count at their types' latest prices from now on. Without a price, the market's mean.
  void updateBasePriceFromLootedItems(std::uint16_t itemId, std::optional<std::uint32_t> price);

 private:
  struct Looted {
    std::string name;
    std::int64_t count = 0, basePrice = 0;
  };
  Cell cellOf(std::uint16_t itemId) const override;

  std::map<std::uint16_t, Looted> lootedItems_;
};

/// What the character has used up. The sum holds all of it, the grid that of the last hour.
class SupplyAnalyser : public GoldAnalyser {
  OBJECT(SupplyAnalyser)
 public:
  SupplyAnalyser(Object& module, GainAndWasteFile file);

  void clear() override;
  void carry(CarriedFigures& figures) override;
  void step() override;
  void addSuppliesItems(std::uint16_t itemId);
  std::int64_t getItemCount(std::uint16_t itemId) const;
  /// Its tooltip tells the present price.
  void updateWidget(std::uint16_t itemId);

 private:
  struct Use {
    std::uint16_t itemId;
    std::int64_t time;  // seconds since 1970
  };
  Cell cellOf(std::uint16_t itemId) const override;
  /// A full row has an empty one below it.
  int rowsFor(int cells) const override;

  std::deque<Use> items_;
  std::map<std::uint16_t, std::int64_t> counts_;
};

}  // namespace qn::game_analyser
