/*
 * Lists the bosses in pages of eight, filtered by check boxes and a search, and lets the player
 * track them. load merges the server's list with the player's own tracking choices, passes the
 * tracked ones to Trackers and, if the tab is shown, refills bosses_, sorts, filters and pages it.
 * Filtering only sets each record's visible flag; paging, focusing and drawing then work on the
 * visible records alone. A clicked track box runs through track, which updates the choices, the
 * records, the trackers and the server in turn.
 */
#include "modules/game_cyclopedia/tab/bosstiary/bosstiary_tab.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/game_cyclopedia/trackers/trackers.h"

namespace qn::game_cyclopedia {
namespace {

constexpr std::size_t kPerPage = 8;
constexpr int kSegmentWidth = 46;

constexpr std::pair<const char*, const char*> kLevelTexts[] = {
    {"ProwessIcon", N_("Once you have reached the Prowess level, you can assign the boss\nto a boss slot.")},
    {"ExpertiseIcon",
     N_("Once you have reached the Expertise Level, you can display the\nboss on a Podium of Vigour.")},
    {"MasteryIcon",
     N_("Once you have reached the Mastery Level, youl will receive an\nadditional 25%% loot bonus when the boss is "
        "assigned to a boss slot.")}};

}  // namespace

Class& BosstiaryTab::type() {
  using Self = BosstiaryTab;
  static Class c = Class::of<Self>("Bosstiary", Tab::type())
                       .property("Page", [](Self& self) { return self.page_; })
                       .property("TotalPages", &Self::pages)
                       .operation("LoadBosstiaryCreatures", &Self::load)
                       .operation("changeBosstiaryPage", &Self::changePage)
                       .operation("ReadjustPages", &Self::readjustPages)
                       .operation("mergeBosstiaryTrackerOverrides", &Self::withChoices)
                       .operation("BosstiarySearchText",
                                  [](Self& self, std::optional<std::string> text, bool clears) {
                                    if (clears) self.page().find("SearchEdit").setText("");
                                    self.search(clears ? "" : text.value_or(""));
                                  })
                       .operation("focusBosstiaryRace",
                                  [](Self& self, const Value& race) {
                                    const auto id = raceIdOf(race);
                                    return id && self.focusRace(*id);
                                  })
                       .operation("setBosstiaryTrackerStatus",
                                  [](Self& self, const Value& race, bool isTracked, std::optional<bool> tellsServer) {
                                    if (const auto id = raceIdOf(race))
                                      self.track(*id, isTracked, tellsServer.value_or(true));
                                  });
  return c;
}

void BosstiaryTab::onGameStart() {
  connect(this, Session::heard<event::BosstiaryInfo>(),
          [this](const event::BosstiaryInfo& info) { load(info.bosses); });
}

void BosstiaryTab::onShow(Widget& page) {
  // The position in kBossCategories is the category's number.
  for (int number = 0; const BossCategory& category : kBossCategories)
    showBossCategory(page.find(fmt::format("{}Icon", category.name)), number++);
  for (const auto& [id, text] : kLevelTexts) page.find(id).setTooltip(tr(text));
  for (const BossFilter& filter : bossFilters())
    connect(&page, page.find(filter.id).checkChanged, [this] {
      filterBosses();
      readjustPages();
    });
  connect(&page, page.find("SearchEdit").textChanged,
          [this](const std::string& text, const std::string&) { search(text); });
  connect(&page, page.find("PrevPageButton").clicked, [this] { changePage(true, false); });
  connect(&page, page.find("NextPageButton").clicked, [this] { changePage(false, true); });
  page_ = 1;
  search_.clear();
  session().send(request::RequestBosstiaryInfo{});
}

void BosstiaryTab::load(std::vector<event::Boss> bosses) {
  Entries entries;
  for (event::Boss& boss : bosses) {
    // From here on trackingState is what settle makes of the server's state and the player's
    // choice, not the raw message.
    boss.trackingState = choices_.settle(boss.raceId, boss.trackingState == 1);
    if (const auto entry = trackerEntry(boss)) entries.push_back(*entry);
  }
  // Comes before the check for a shown tab, since the trackers need their entries while it is
  // closed too.
  needed(cyclopedia().tab<Trackers>()).setEntries(Trackers::kBosstiary, std::move(entries));
  if (!isShown()) return;

  bosses_.clear();
  for (const event::Boss& boss : bosses) bosses_.push_back({boss, raceName(boss.raceId)});
  sortBosses(bosses_);
  filterBosses();
  // Needs the fresh visible flags, as pages() counts them. A page now past the end becomes the
  // last one.
  page_ = std::min(page_, pages());
  // focusRace draws the page itself when it finds the race; otherwise the id stays pending for a
  // later load.
  if (pendingRaceId_ && focusRace(*pendingRaceId_)) return pendingRaceId_.reset();
  showPage();
}

// Tracking

const BosstiaryTab::Entries& BosstiaryTab::tracked() const {
  return needed(cyclopedia().tab<Trackers>()).entries(Trackers::kBosstiary);
}

std::optional<event::TrackedRace> BosstiaryTab::entryOf(std::uint16_t raceId) const {
  // The list knows kills and category, so it goes first; state 1 is passed so that trackerEntry
  // judges by these alone. A race not in the list can still be known from the tracker.
  for (const BossRecord& record : bosses_)
    if (record.boss.raceId == raceId) return trackerEntry({raceId, record.boss.kills, record.boss.category, 1});
  const auto found = std::ranges::find(tracked(), raceId, &event::TrackedRace::raceId);
  return found == tracked().end() ? std::nullopt : std::optional(*found);
}

BosstiaryTab::Entries BosstiaryTab::withChoices(const Entries& reported) {
  // A copy of the player's choices, from which each race handled below is struck; what is left was
  // not reported. With races 10 and 20 reported, and 20 chosen off and 30 on, the result is 10 and
  // 30, as long as settle upholds the choice and entryOf knows 30.
  auto unseen = choices_.live();
  Entries entries;
  // If nothing is reported but there are live choices, the entries shown now are taken instead.
  for (event::TrackedRace entry : reported.empty() && !unseen.empty() ? tracked() : reported) {
    unseen.erase(entry.raceId);
    entry.state = 1;
    // The larger count wins, so an older report cannot lower the kills: 12 known and 10 reported
    // stay 12.
    for (BossRecord& record : bosses_)
      if (record.boss.raceId == entry.raceId) record.boss.kills = std::max(record.boss.kills, entry.kills);
    if (choices_.settle(entry.raceId, true)) entries.push_back(entry);
  }
  for (const auto& [raceId, isTracked] : unseen)
    if (const auto entry = entryOf(raceId); entry && isTracked) entries.push_back(*entry);
  return entries;
}

void BosstiaryTab::track(std::uint16_t raceId, bool isTracked, bool tellsServer) {
  choices_.choose(raceId, isTracked);
  for (BossRecord& record : bosses_)
    if (record.boss.raceId == raceId) record.boss.trackingState = isTracked;
  // The item exists only while its page is drawn, and the call may come from elsewhere than its
  // box.
  if (Widget* item = isShown() ? page().find("BossList").childById(std::to_string(raceId)) : nullptr)
    item->find("TrackCheck").setChecked(isTracked);

  Entries entries = tracked();
  // Removed first, so that tracking a race twice leaves one entry, now at the end.
  std::erase_if(entries, [raceId](const event::TrackedRace& entry) { return entry.raceId == raceId; });
  if (const auto entry = entryOf(raceId); entry && isTracked) entries.push_back(*entry);
  needed(cyclopedia().tab<Trackers>()).setEntries(Trackers::kBosstiary, std::move(entries));
  if (tellsServer) session().send(request::SetRaceTracking{raceId, isTracked});
}

void BosstiaryTab::showTracked(std::uint16_t raceId) {
  // Kept for load, in case the list has not arrived and focusRace finds nothing now.
  pendingRaceId_ = raceId;
  const auto known = std::ranges::find(bosses_, raceId, [](const BossRecord& record) { return record.boss.raceId; });
  // A boss hidden by the search or the boxes has to be made visible first, since focusRace looks
  // at visible ones only.
  if (isShown() && known != bosses_.end() && !known->visible) unhide(known->boss);
  focusRace(raceId);
}

void BosstiaryTab::unhide(event::Boss boss) {
  page().find("SearchEdit").setText("");
  for (const BossFilter& filter : bossFilters())
    if (filter.concerns(boss)) page().find(filter.id).setChecked(true);
}

// The list

void BosstiaryTab::search(const std::string& text) {
  search_ = text;
  filterBosses();
  readjustPages();
}

void BosstiaryTab::filterBosses() {
  // One unchecked box is enough to hide a boss: an Archfoe without kills needs both ArchfoeCheck
  // and NoKillsCheck. The boxes are read from the page, so it must exist.
  for (BossRecord& record : bosses_)
    record.visible = isFound(record, search_) && std::ranges::none_of(bossFilters(), [&](const BossFilter& filter) {
                       return filter.concerns(record.boss) && !page().find(filter.id).isChecked();
                     });
}

std::vector<BossRecord> BosstiaryTab::listed() const {
  std::vector<BossRecord> listed;
  std::ranges::copy_if(bosses_, std::back_inserter(listed), &BossRecord::visible);
  return listed;
}

int BosstiaryTab::pages() const { return pageCount(std::ranges::count_if(bosses_, &BossRecord::visible), kPerPage); }

void BosstiaryTab::readjustPages() {
  // Unlike load, which goes to the last page, this returns to the first.
  if (page_ > pages()) page_ = 1;
  showPage();
}

void BosstiaryTab::changePage(bool previous, bool next) {
  // The flags count as 1 or 0, so next on page 2 gives 2 + 1 - 0 = 3, held within the range.
  page_ = std::clamp(page_ + next - previous, 1, pages());
  showPage();
}

bool BosstiaryTab::focusRace(std::uint16_t raceId) {
  const std::vector<BossRecord> all = listed();
  const auto found = std::ranges::find(all, raceId, [](const BossRecord& record) { return record.boss.raceId; });
  if (found == all.end()) return false;
  // The index counts from 0, so the ninth boss, at index 8, gives 9 and lands on page 2.
  page_ = pageCount(found - all.begin() + 1, kPerPage);
  showPage();
  return true;
}

void BosstiaryTab::showPage() {
  if (!isShown()) return;
  page().find("BossList").destroyChildren();
  for (const BossRecord& record : itemsOfPage(listed(), page_, kPerPage)) addBoss(record);
  showPager(page(), page_, pages());
}

void BosstiaryTab::addBoss(const BossRecord& record) {
  const event::Boss& boss = record.boss;
  const Ref<Widget> item = Widget::createNeeded("BosstiaryItem", &page().find("BossList"));
  item->setId(std::to_string(boss.raceId));
  if (record.isUnlocked()) item->setText(record.name);
  showRace(item->find("Sprite"), boss.raceId, record.isUnlocked());
  showBossCategory(item->find("TypeIcon"), boss.category);
  showBossStars(item->find("stars"), boss.kills, boss.category);
  showKillProgress(item->find("progress"), kSegmentWidth, boss.kills, bossGoals(boss.category));

  Widget& box = item->find("TrackCheck");
  box.setEnabled(record.isUnlocked());
  box.setVisible(!record.isUnlocked() || session().hasFeature(Feature::GameBosstiaryTracker));
  box.setChecked(record.isUnlocked() && boss.trackingState == 1);
  // Listens to clicked, as track itself sets the box. The race id is copied because the record
  // does not outlive showPage.
  connect(&page(), box.clicked, [this, raceId = boss.raceId](Widget& box, Point) { track(raceId, box.isChecked()); });
}

}  // namespace qn::game_cyclopedia
