#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "modules/game_cyclopedia/tab.h"

namespace qn::game_cyclopedia {

/// The creatures of the world: their categories, those of one category or of a search, and all about one of them.
class BestiaryTab : public Tab {
  OBJECT(BestiaryTab)
 public:
  enum Stage { kCategory = 1, kCreatures, kCreature, kSearch };

  /// Opens its detail, over a list that holds it alone.
  void showTracked(std::uint16_t raceId);
  /// Sets the detail's box, if that is this race's.
  void showTracking(std::uint16_t raceId, bool isTracked);

 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;

 private:
  using Races = std::vector<event::BestiaryRace>;

  void loadCategories(const std::vector<event::BestiaryCategory>& categories);
  void loadOverview(const std::string& name, const Races& races, std::uint16_t masteryCount);
  void loadCreature(const event::BestiaryCreature& creature);

  void showCreatures(const std::string& category);
  void openDetail(std::uint16_t raceId, Stage backStage);
  void search();
  void changePage(bool previous, bool next);
  void onTrackCheckChange(bool isChecked);

  void setStage(Stage stage);
  int pages() const;
  void showList();
  void addCategory(const event::BestiaryCategory& category);
  void addCreature(const event::BestiaryRace& race);

  Stage stage_ = kCategory, detailBackStage_ = kCategory;
  std::vector<event::BestiaryCategory> categories_;
  Races creatures_;  // of the category or the search
  int categoryPage_ = 1, creaturePage_ = 1;
  std::uint16_t animusMasteryPoints_ = 0;
  std::uint16_t opened_ = 0;  // the race whose detail is shown, or awaited
  bool awaitsTracked_ = false;
  bool hasChosenSince_ = false;              // a category, since the last search: its hits come too late
  std::optional<event::TrackedRace> shown_;  // in the detail
  bool isShownTracked_ = false;
};

}  // namespace qn::game_cyclopedia
