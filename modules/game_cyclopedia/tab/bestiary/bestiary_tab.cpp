/*
 * Shows the bestiary as four stages of one page: categories, the creatures of a category, search
 * results and one creature. What the player does changes the stage and sends a request; the answer
 * comes back through loadCategories, loadOverview or loadCreature, which store it and redraw.
 * setStage decides which part of the page is visible and has showList rebuild the rows. The lists
 * and flags belong to the tab and outlive the page, so onShow resets what must not carry over, and
 * answers may arrive while no page is there.
 */
#include "modules/game_cyclopedia/tab/bestiary/bestiary_tab.h"

#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/game_cyclopedia/tab/bestiary/creature_detail.h"
#include "modules/game_cyclopedia/trackers/trackers.h"
#include "modules/gamelib/capitals.h"

namespace qn::game_cyclopedia {
namespace {

constexpr std::size_t kPerPage = 15;
constexpr int kCompleted = 4;  // progress level
constexpr const char* kSearchName = "Result";

}  // namespace

Class& BestiaryTab::type() {
  using Self = BestiaryTab;
  static Class c =
      Class::of<Self>("Bestiary", Tab::type())
          .property("Stage", [](Self& self) { return int{self.stage_}; })
          .property("DetailBackStage", [](Self& self) { return int{self.detailBackStage_}; })
          .property("Page",
                    [](Self& self) { return self.stage_ == kCategory ? self.categoryPage_ : self.creaturePage_; })
          .operation("loadBestiaryCategories", &Self::loadCategories)
          .operation("loadBestiaryOverview",
                     [](Self& self, const std::string& name, const Races& races, std::optional<std::uint16_t> count) {
                       self.loadOverview(name, races, count.value_or(0));
                     })
          .operation("loadBestiarySelectedCreature", &Self::loadCreature)
          .operation("ShowBestiaryCreatures", &Self::showCreatures)
          .operation("openBestiaryCreatureDetail",
                     [](Self& self, const Value& race, std::optional<int> back) {
                       const auto id = raceIdOf(race);
                       // A stage number from a script is clamped before it becomes a Stage;
                       // without one, Back leads to the stage shown now. What is no race number
                       // opens nothing and returns false.
                       if (id)
                         self.openDetail(*id, Stage(std::clamp<int>(back.value_or(self.stage_), kCategory, kSearch)));
                       return id.has_value();
                     })
          .operation("calculateCombatValues", [](Self&, double percent) { return calculateCombatValues(percent); })
          .operation("SetBestiaryProgress",
                     [](Self&, int fit, Widget& first, Widget& second, Widget& third, std::uint32_t kills,
                        std::uint32_t goal1, std::uint32_t goal2, std::uint32_t finalGoal) {
                       // The width comes from a script, so it is kept between 0 and the width of
                       // the root widget.
                       showKillSegments(std::clamp(fit, 0, root().width()), {&first, &second, &third}, kills,
                                        {goal1, goal2, finalGoal});
                     })
          .operation("changeBestiaryPage", &Self::changePage)
          .operation("BestiarySearch", &Self::search);
  return c;
}

void BestiaryTab::onGameStart() {
  connect(this, Session::heard<event::BestiaryCategories>(),
          [this](const event::BestiaryCategories& all) { loadCategories(all.categories); });
  connect(this, Session::heard<event::BestiaryOverview>(), [this](const event::BestiaryOverview& list) {
    loadOverview(list.name, list.races, list.animusMasteryCount);
  });
  connect(this, Session::heard<event::BestiaryCreature>(), [this](const event::BestiaryCreature& one) {
    // An answer for a creature that the player has left for another must not replace the one he
    // opened last.
    if (one.raceId == opened_) loadCreature(one);
  });
}

void BestiaryTab::onShow(Widget& page) {
  // These connections belong to the page and end with it, while the tab goes on to the next page.
  connect(&page, page.find("PrevPageButton").clicked, [this] { changePage(true, false); });
  connect(&page, page.find("NextPageButton").clicked, [this] { changePage(false, true); });
  connect(&page, page.find("BackPageButton").clicked,
          [this] { setStage(stage_ == kCreature ? detailBackStage_ : kCategory); });
  connect(&page, page.find("SearchButton").clicked, [this] { search(); });
  connect(&page, page.find("SearchEdit").textChanged, [&page](const std::string& text, const std::string&) {
    page.find("SearchButton").setEnabled(!trim(text).empty());
  });
  keyboard().bindKeyDown(
      &page, "Enter", [this] { search(); }, page.find("SearchEdit"));
  connect(&page, page.find("TrackCheck").checkChanged, [this](Widget&, bool on) { onTrackCheckChange(on); });

  // Reset before setStage, which reads shown_ and draws at once. Categories kept from an earlier
  // visit are shown until the new answer arrives.
  shown_.reset();
  isShownTracked_ = awaitsTracked_ = hasChosenSince_ = false;
  categoryPage_ = 1;
  setStage(kCategory);
  session().send(request::RequestBestiaryCategories{});
}

// What the server says

void BestiaryTab::loadCategories(const std::vector<event::BestiaryCategory>& categories) {
  categories_ = categories;
  // A shorter list may no longer have the current page: on page 3, a change from 40 to 20
  // categories leads to page 2.
  categoryPage_ = std::min(categoryPage_, pageCount(categories_.size(), kPerPage));
  if (isShown() && stage_ == kCategory) showList();
}

void BestiaryTab::loadOverview(const std::string& name, const Races& races, std::uint16_t masteryCount) {
  // Taken before the checks below, so the count is kept even when the tab is hidden or the list is
  // dropped; 0 leaves the last known count.
  if (masteryCount > 0) animusMasteryPoints_ = masteryCount;
  const bool isSearch = name == kSearchName || name.empty();
  // A search answer that comes after the player has chosen a category would throw him out of it,
  // so it is dropped.
  if (!isShown() || (isSearch && hasChosenSince_)) return;
  // The flag is used up by the first search answer that gets this far; the list of a category
  // leaves it set.
  const bool isTracked = isSearch && std::exchange(awaitsTracked_, false);
  // A single hit opens directly and leaves the old list in place, so Back returns to where the
  // search began. No hit at all changes nothing but the notice.
  if (isSearch && races.size() == 1 && !isTracked) return openDetail(races[0].raceId, stage_);
  if (isSearch && races.empty()) return page().find("NothingFound").show();

  creatures_ = races;
  creaturePage_ = 1;
  // A tracked creature also becomes the one entry of the result list, and Back leads to that list.
  if (isSearch && races.size() == 1)
    openDetail(races[0].raceId, kSearch);
  else
    setStage(isSearch ? kSearch : stage_);
}

void BestiaryTab::loadCreature(const event::BestiaryCreature& creature) {
  if (!isShown()) return;
  showCreatureDetail(page().find("CreatureInfo"), creature);
  page().find("CreatureInfo").setVisible(stage_ == kCreature);
  // Must be set before showTracking, which ignores a race other than the one in shown_.
  shown_ = {creature.raceId, creature.kills, creature.goal1, creature.goal2, creature.finalGoal, 1};
  showTracking(creature.raceId, needed(cyclopedia().tab<Trackers>()).isTracked(creature.raceId));
}

// What the player does

void BestiaryTab::showCreatures(const std::string& category) {
  // From here on, the answer to an earlier search is ignored. The old creatures are cleared before
  // the stage changes, so they do not appear under the new category while its list is on the way.
  hasChosenSince_ = true;
  creatures_.clear();
  creaturePage_ = 1;
  setStage(kCreatures);
  session().send(request::RequestBestiaryOverview{category});
}

void BestiaryTab::openDetail(std::uint16_t raceId, Stage backStage) {
  // Opening one creature from another keeps the earlier target; otherwise Back would lead to the
  // detail itself.
  if (backStage != kCreature) detailBackStage_ = backStage;
  opened_ = raceId;
  // While shown_ is empty, setStage keeps the detail hidden, so the last creature is not seen
  // until loadCreature has the new one.
  shown_.reset();
  setStage(kCreature);
  session().send(request::RequestBestiaryCreature{raceId});
}

// Asks for one race as if it had been searched. The tab must be shown first: onShow clears the
// flag set here, and an answer without a page is dropped.
void BestiaryTab::showTracked(std::uint16_t raceId) {
  awaitsTracked_ = true;
  hasChosenSince_ = false;
  session().send(request::RequestBestiaryOverview{kSearchName, true, {raceId}});
}

void BestiaryTab::search() {
  Widget& field = page().find("SearchEdit");
  const std::string name(trim(field.text()));
  if (name.empty()) return;
  request::RequestBestiaryOverview asked{kSearchName, true};
  // Names are matched here against the game data; the server gets race ids, and possibly none.
  for (const Race& race : ThingTypes::the().racesByName(name)) asked.raceIds.push_back(race.id);
  page().find("NothingFound").hide();
  field.setText("");
  hasChosenSince_ = false;
  session().send(asked);
}

void BestiaryTab::changePage(bool previous, bool next) {
  if (stage_ == kCreature) return;
  int& shown = stage_ == kCategory ? categoryPage_ : creaturePage_;
  // The two flags subtract to -1, 0 or 1. pages() is at least 1, so the bounds of the clamp stay
  // in order even for an empty list.
  shown = std::clamp(shown + next - previous, 1, pages());
  showList();
}

void BestiaryTab::showTracking(std::uint16_t raceId, bool isTracked) {
  if (!isShown() || !shown_ || shown_->raceId != raceId) return;
  // Stored before the box is set: if setting it raises checkChanged, onTrackCheckChange finds no
  // difference and does not send the tracker its own change back.
  isShownTracked_ = isTracked;
  page().find("TrackCheck").setChecked(isTracked);
}

void BestiaryTab::onTrackCheckChange(bool isChecked) {
  if (shown_ && isChecked != isShownTracked_)
    needed(cyclopedia().tab<Trackers>()).trackCreature(shown_->raceId, isChecked, shown_);
}

// The lists

void BestiaryTab::setStage(Stage stage) {
  stage_ = stage;
  page().find("CategoryList").setVisible(stage == kCategory);
  page().find("CreatureList").setVisible(stage == kCreatures || stage == kSearch);
  page().find("CreatureInfo").setVisible(stage == kCreature && shown_);
  page().find("BackPageButton").setEnabled(stage != kCategory);
  page().find("NothingFound").hide();
  showList();
}

int BestiaryTab::pages() const {
  return pageCount(stage_ == kCategory ? categories_.size() : creatures_.size(), kPerPage);
}

void BestiaryTab::showList() {
  // A detail has no pages, so the pager reads "1 / 1" with both buttons off, and the list behind
  // it is left as it was.
  if (stage_ == kCreature) return showPager(page(), 1, 1);
  if (stage_ == kCategory) {
    page().find("CategoryList").destroyChildren();
    for (const auto& category : itemsOfPage(categories_, categoryPage_, kPerPage)) addCategory(category);
    return showPager(page(), categoryPage_, pages());
  }
  page().find("CreatureList").destroyChildren();
  for (const auto& race : itemsOfPage(creatures_, creaturePage_, kPerPage)) addCreature(race);
  showPager(page(), creaturePage_, pages());
}

void BestiaryTab::addCategory(const event::BestiaryCategory& category) {
  const Ref<Widget> item = Widget::createNeeded("BestiaryCategory", &page().find("CategoryList"));
  item->setText(category.name);
  showImage(item->find("ClassIcon"), categoryPicture(category.name));
  item->find("TotalValue").setText(tr("Total: %s", category.creatureCount));
  item->find("KnownValue").setText(tr("Known: %s", category.unlockedCount));
  // The name is copied, as the category it comes from goes away when loadCategories replaces the
  // list.
  connect(&page(), item->find("ClassBase").clicked, [this, name = category.name] { showCreatures(name); });
}

void BestiaryTab::addCreature(const event::BestiaryRace& race) {
  const Ref<Widget> item = Widget::createNeeded("BestiaryCreature", &page().find("CreatureList"));
  const bool isKnown = race.progressLevel > 0, isCompleted = race.progressLevel >= kCompleted;
  item->setId(std::to_string(race.raceId));
  item->find("Name").setText(isKnown ? capitalizeRuns(raceName(race.raceId)) : tr("Unknown"));
  showRace(item->find("Sprite"), race.raceId, isKnown);
  showAnimusMastery(item->find("AnimusMastery"), isKnown && race.animusMasteryBonus > 0, race.animusMasteryBonus,
                    animusMasteryPoints_);
  item->find("Finalized").setVisible(isCompleted);
  item->find("KillsLabel").setVisible(!isCompleted);
  // Level 1 means known with no goal reached, so level 3 reads "2 / 3". From level 4 on, this
  // label is hidden and "Finalized" takes its place.
  item->find("KillsLabel").setText(isKnown ? fmt::format("{} / 3", race.progressLevel - 1) : "?");
  item->find("ClassBase").setEnabled(isKnown);
  // The stage is read at the click, so Back finds its way to the category's creatures or to the
  // search results.
  connect(&page(), item->find("ClassBase").clicked, [this, id = race.raceId] { openDetail(id, stage_); });
}

}  // namespace qn::game_cyclopedia
