#pragma once

#include <deque>

#include "engine/base/translation_marker.h"
#include "modules/game_analyser/analyser.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_analyser {

struct KeptDrops {
  std::uint16_t objectType = 0;
  std::int64_t dropCount = 0, recordStartTimestamp = 0;
};
DESCRIBE(KeptDrops, dropCount, objectType, recordStartTimestamp)

struct TrackingConfig {
  double autoTrackAboveValue = 0;  // 0: off
  Value trackedItems;              // KeptDrops, as a list or as the values of an object
};
DESCRIBE(TrackingConfig, autoTrackAboveValue, trackedItems)

/// Counts the drops of the item types that the player follows, and for a while those that are worth enough.
class DropTrackerAnalyser : public Analyser {
  OBJECT(DropTrackerAnalyser)
 public:
  explicit DropTrackerAnalyser(Object& module) : Analyser(module, {"lootTracker", "styles/droptracker", N_("Drops")}) {}

  void clear() override;
  void carry(CarriedFigures& figures) override { figures(trackedItems_); }
  void step() override;
  void loadConfigJson() override;
  void saveConfigJson() override;
  /// It has a dialog in the place of a menu.
  bool showMenu(std::optional<Point>) override;

  void checkMonsterKilled(const std::string& monsterName, const Outfit& outfit, const std::vector<Ref<Item>>& dropped);
  void managerDropItem(std::uint16_t itemId, bool shouldTrack);
  /// By the player's choice, not for its worth.
  bool isInDropTracker(std::uint16_t itemId) const;
  // These also tell the cyclopedia.
  void removeItem(std::uint16_t itemId);
  void removeAllItems();

  Signal<"onRemoveAllAsk"> removalAsked;

 protected:
  void onReset() override { keep(); }
  void refresh() override;

 private:
  struct Drop {
    std::string monsterName;
    Outfit outfit;
    std::int64_t time, count;
    Weak<Widget> row = {};
  };
  struct Tracked {
    std::int64_t dropCount = 0, recordStartTimestamp = 0;
    bool persistent = false;
    std::deque<Drop> monsterDrop = {};
    Weak<Widget> panel = {};

    Record forScripts() const;
  };

  Tracked& track(std::uint16_t itemId);
  void forget(const std::function<bool(std::uint16_t, const Tracked&)>& isForgotten);
  static void dropRowsBefore(Tracked& tracked, std::int64_t time);
  void keep();
  Widget& addPanel(std::uint16_t itemId);
  void showItemContextMenu(Point at, std::uint16_t itemId);

  CharacterFile<TrackingConfig> file_{"itemtracking.json"};
  std::map<std::uint16_t, Tracked> trackedItems_;
};

}  // namespace qn::game_analyser
