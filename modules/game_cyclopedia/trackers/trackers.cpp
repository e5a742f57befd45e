/*
 * Runs the two docked windows that list tracked creatures and bosses. Lists from the server arrive
 * in take, go through setEntries into the tracker's entries and are drawn by render, which sorts
 * them by the character's saved filters. Clicks on a row open the creature's tab or offer to stop
 * tracking it. The boss list has a waiting state besides: from its request until the next list
 * arrives the window stays empty, and a timer may ask again.
 */
#include "modules/game_cyclopedia/trackers/trackers.h"

#include "engine/base/translation_marker.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_cyclopedia/races.h"
#include "modules/game_cyclopedia/tab/bestiary/bestiary_tab.h"
#include "modules/game_cyclopedia/tab/bosstiary/bosstiary_tab.h"
#include "modules/game_cyclopedia/trackers/tracker_order.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_cyclopedia {
namespace {

// Indexed by Trackers::Kind, so the order must follow that enum. The tab is the key by which the
// cyclopedia opens the page; the id names both the window and the settings node.
constexpr struct {
  const char *tab, *id, *title, *tooltip, *buttonId, *icon, *titleIcon;
} kTrackers[] = {
    {"bestiary", "bestiaryTracker", N_("Bestiary Tracker (title)"), N_("Bestiary Tracker"), "trackerButton",
     "/images/options/bestiaryTracker", "/images/icons/icon-bestiarytracker-widget"},
    {"bosstiary", "bosstiaryTracker", N_("Bosstiary Tracker (title)"), N_("Bosstiary Tracker"),
     "bosstiarytrackerButton", "/images/options/bosstiaryTracker", "/images/icons/icon-bosstracker-widget"}};

constexpr int kToolbarIndex = 17, kSegmentWidth = 54, kRetryAfterMs = 1000;

// Any number but 1 means the bestiary, and so does any name but "bosstiary" below, where the
// comparison yields 1 or 0.
Trackers::Kind kindNumbered(int type) { return type == 1 ? Trackers::kBosstiary : Trackers::kBestiary; }
Trackers::Kind kindNamed(const std::string& name) { return kindNumbered(name == "bosstiary"); }

// The character's name is part of the node, so each character has sort settings of his own.
std::string nodeOf(Trackers::Kind kind) { return fmt::format("{}_{}", kTrackers[kind].id, session().characterName()); }

void fillRow(Widget& row, const event::TrackedRace& race) {
  // The click handler in buildWindow reads the race back from this id.
  row.setId(std::to_string(race.raceId));
  row.find("killsBar").hide();
  showRace(row.find("creature"), race.raceId);
  row.find("kills").setText(fmt::format("{}/{}", groupThousands(race.kills), groupThousands(race.finalGoal)));
  row.find("label").setText(raceName(race.raceId));
  const int room = row.width() / 3 - 2;  // less beside a scroll bar
  // A third of the row less 2, but at most 54: a width of 150 gives 48, and 180 gives 54 instead
  // of 58. A row without a width yet would give -2 and takes the full 54.
  showKillSegments(room > 0 ? std::min(room, kSegmentWidth) : kSegmentWidth,
                   {&row.find("killsBar2"), &row.find("ProgressBack33"), &row.find("ProgressBack55")}, race.kills,
                   {race.goal1, race.goal2, race.finalGoal});
}

/// One bar in place of a row's three segments, for scripts that prefer it.
void setBarPercent(Widget& row, double percent) {
  // Must stay in descending order, as the first step below the percentage wins. The comparison is
  // strict: 92 takes the second colour, and 3 or less takes the fallback.
  constexpr std::pair<int, const char*> kColors[] = {
      {92, "#00BC00"}, {60, "#50A150"}, {30, "#A1A100"}, {8, "#BF0A0A"}, {3, "#910F0F"}};
  const auto above = std::ranges::find_if(kColors, [percent](const auto& step) { return percent > step.first; });
  auto& bar = row.find<ProgressBar>("killsBar");
  bar.show();
  bar.setPercent(percent);
  bar.change(&ComputedStyle::background, Color::parse(above == std::end(kColors) ? "#850C0C" : above->second));
}

}  // namespace

Class& Trackers::type() {
  using Self = Trackers;
  using Text = const std::string&;
  // Scripts name a tracker by text or number, which is turned into a Kind here. The operations
  // with Bestiary in their name are the same calls with the kind fixed.
  static Class c =
      Class::of<Self>("Trackers", Tab::type())
          .operation("toggleBestiaryTracker", [](Self& self) { self.toggle(kBestiary); })
          .operation("toggleBosstiaryTracker", [](Self& self) { self.toggle(kBosstiary); })
          .operation("refreshBestiaryTracker", &Self::refreshBestiaryTracker)
          .operation("refreshBosstiaryTracker", &Self::refreshBosstiaryTracker)
          .operation("refreshTracker", [](Self& self, Text name) { self.render(kindNamed(name)); })
          .operation("scheduleBosstiaryTrackerRetry", &Self::scheduleBosstiaryTrackerRetry)
          .operation("onParseCyclopediaTracker",
                     [](Self& self, std::uint8_t type, std::optional<Entries> entries) {
                       if (entries) self.take({type, *entries});
                     })
          .operation("setBestiaryTrackerStatus",
                     [](Self& self, const Value& race, bool isTracked, std::optional<event::TrackedRace> entry,
                        std::optional<bool> tellsServer) {
                       // A race that cannot be resolved is ignored. The server is told unless the
                       // script says otherwise.
                       if (const auto id = raceIdOf(race))
                         self.trackCreature(*id, isTracked, entry, tellsServer.value_or(true));
                     })
          .operation("openTrackedCreature",
                     [](Self& self, int type, const Value& race) {
                       const auto id = raceIdOf(race);
                       return id && self.openTrackedCreature(kindNumbered(type), *id);
                     })
          .operation("loadTrackerFilters", [](Self& self, Text name) { return self.filters(kindNamed(name)); })
          .operation("saveTrackerFilters",
                     [](Self& self, Text name) { self.saveFilters(kindNamed(name), self.filters(kindNamed(name))); })
          .operation("getTrackerFilter",
                     [](Self& self, Text name, Text key) { return self.filters(kindNamed(name)).get(key).isTrue(); })
          .operation("setTrackerFilter", [](Self& self, Text name, Text key,
                                            bool value) { self.setTrackerFilter(kindNamed(name), key, value); })
          .operation("sortTrackerData", [](Self& self, const Entries& entries,
                                           Text name) { return sortedEntries(entries, self.filters(kindNamed(name))); })
          .operation("createTrackerContextMenu",
                     [](Self& self, Text name, std::optional<Point> at) { return self.showMenu(kindNamed(name), at); })
          .operation("loadBestiaryTrackerFilters", [](Self& self) { return self.filters(kBestiary); })
          .operation("saveBestiaryTrackerFilters",
                     [](Self& self) { self.saveFilters(kBestiary, self.filters(kBestiary)); })
          .operation("getBestiaryTrackerFilter",
                     [](Self& self, Text key) { return self.filters(kBestiary).get(key).isTrue(); })
          .operation("setBestiaryTrackerFilter",
                     [](Self& self, Text key, bool value) { self.setTrackerFilter(kBestiary, key, value); })
          .operation("setBarPercent", [](Self&, Widget& row, double percent) { setBarPercent(row, percent); })
          .property("storedTrackerData", [](Self& self) { return self.entries(kBestiary); })
          .property("storedBosstiaryTrackerData", [](Self& self) { return self.entries(kBosstiary); })
          .property("BosstiaryTrackerPending", [](Self& self) { return self.isBossListAwaited_; });
  return c;
}

// The styles are imported before buildWindow creates widgets from them. Without the boss feature
// the second window is never built and its Ref stays empty, which is why toggle, render and the
// retry test it.
void Trackers::onGameStart() {
  LayoutLoader::the().importStyle("race_widgets");
  LayoutLoader::the().importStyle("trackers/tracker");
  buildWindow(kBestiary);
  connect(this, Session::heard<event::CyclopediaTracker>(),
          [this](const event::CyclopediaTracker& list) { take(list); });
  // Opening the window asks for the list anew.
  connect(this, trackers_[kBestiary].window->openChanged, [this](bool isOpen) {
    if (isOpen) refreshBestiaryTracker();
  });
  if (!session().hasFeature(Feature::GameBosstiaryTracker)) return;  // no server would fill it
  buildWindow(kBosstiary);
  connect(this, trackers_[kBosstiary].window->openChanged, [this](bool isOpen) {
    if (!isOpen) return;
    // A request already under way is not repeated at once, but the retry is scheduled in either
    // case.
    if (!isBossListAwaited_) refreshBosstiaryTracker();
    scheduleBosstiaryTrackerRetry(kRetryAfterMs);
  });
}

// The windows

void Trackers::buildWindow(Kind kind) {
  const auto& described = kTrackers[kind];
  // Both trackers use this one style; the id, title and icon set below tell them apart.
  const auto window = Widget::create<MiniWindow>("BestiaryTracker");
  needed(window.get()).setId(described.id);
  window->find("miniwindowTitle").setText(tr(described.title));
  window->find("miniwindowIcon").change(&ComputedStyle::image, Image::load(described.titleIcon));

  const Ref<DockedWindow> docked = trackers_[kind].window = DockedWindow::create(
      this,
      {.buttonId = described.buttonId,
       .tooltip = tr(described.tooltip),
       .icon = described.icon,
       .index = kToolbarIndex,
       .keyName = kind == kBestiary ? N_("Show/hide Bestiary Tracker") : N_("Show/hide Bosstiary Tracker")},
      *window);
  docked->addTitleButton(DockedWindow::TitleButton::Menu, [this, kind](Point at) { showMenu(kind, at); });
  docked->addTitleButton(DockedWindow::TitleButton::NewWindow,
                         [this, kind](Point) { cyclopedia().toggle(kTrackers[kind].tab); });
  // The list creates its rows by itself, so the handler is attached as each one appears. It reads
  // the race from the row's id at the time of the click, because fillRow sets that id after the
  // handler's creation or again later.
  connect(this, window->find<ListView>("list").rowCreated, [this, kind](ListView&, Widget& row) {
    connect(this, row.mouseReleased, [this, kind](Widget& row, Point at, MouseButton button) {
      const auto raceId = raceIdOf(row.id());
      // A button released outside the row is no click, so dragging away cancels it.
      return raceId && row.containsPoint(at) && onTrackerClick(kind, *raceId, at, button);
    });
  });
  // Draws once before any list has come, so that the hint for an empty tracker is right from the
  // start.
  render(kind);
}

void Trackers::toggle(Kind kind) {
  if (trackers_[kind].window) trackers_[kind].window->toggle();
}

void Trackers::render(Kind kind) {
  const Tracker& tracker = trackers_[kind];
  // Lists can arrive for a tracker that has no window or whose window is already destroyed. The
  // entries are kept all the same, only the drawing is left out.
  if (!tracker.window || tracker.window->window().isDestroyed()) return;
  const MiniWindow& window = tracker.window->window();
  // While the boss list is awaited, the old entries are held back and the hint stays hidden too,
  // since an empty list does not yet mean that nothing is tracked.
  const bool isAwaited = kind == kBosstiary && isBossListAwaited_;
  const Record order = filters(kind);
  window.find<ListView>("list").setItems(sortedEntries(isAwaited ? Entries() : tracker.entries, order),
                                         &event::TrackedRace::raceId, fillRow, order);
  window.find("hint").setVisible(!isAwaited && tracker.entries.empty());
}

bool Trackers::onTrackerClick(Kind kind, std::uint16_t raceId, Point at, MouseButton button) {
  // The result tells whether the click was used: the left button depends on the tab opening, the
  // right one shows the menu, and others are left alone.
  if (button == MouseButton::Left) return openTrackedCreature(kind, raceId);
  if (button != MouseButton::Right) return false;
  const auto menu = createGameMenu();
  // The menu can outlive this object, hence the weak reference and the test. Creatures are removed
  // here, while bosses go through their tab's own track.
  menu->addOption(tr("stop Tracking %s", raceName(raceId)), [self = Weak<Trackers>(this), kind, raceId] {
    if (!self) return;
    if (kind == kBestiary) return self->trackCreature(raceId, false, {});
    needed(self->cyclopedia().tab<BosstiaryTab>()).track(raceId, false);
  });
  menu->display(at);
  return true;
}

bool Trackers::openTrackedCreature(Kind kind, std::uint16_t raceId) {
  // The tab is opened first, because showTracked works on what it shows. If it does not open,
  // nothing else happens.
  if (!cyclopedia().openTab(kTrackers[kind].tab)) return false;
  if (kind == kBosstiary)
    needed(cyclopedia().tab<BosstiaryTab>()).showTracked(raceId);
  else
    needed(cyclopedia().tab<BestiaryTab>()).showTracked(raceId);
  return true;
}

// The lists

void Trackers::take(const event::CyclopediaTracker& list) {
  const Kind kind = kindNumbered(list.type);
  // Boss entries pass through the boss tab before they are stored; bestiary entries are stored as
  // they came.
  setEntries(kind,
             kind == kBosstiary ? needed(cyclopedia().tab<BosstiaryTab>()).withChoices(list.entries) : list.entries);
}

void Trackers::setEntries(Kind kind, Entries entries) {
  // Cleared before render, which would otherwise go on showing an empty list. Any boss list ends
  // the waiting, whichever request it answers.
  if (kind == kBosstiary) isBossListAwaited_ = false;
  trackers_[kind].entries = std::move(entries);
  render(kind);
}

// Asks only the bestiary's list; bosses are not looked at.
bool Trackers::isTracked(std::uint16_t creature) const {
  return std::ranges::count(entries(kBestiary), creature, &event::TrackedRace::raceId) > 0;
}

void Trackers::trackCreature(std::uint16_t raceId, bool isTracked, const std::optional<event::TrackedRace>& entry,
                             bool tellsServer) {
  Entries list = entries(kBestiary);
  // The old entry goes first in any case, so tracking a race twice leaves one entry, now at the
  // end. Without an entry to add, the race has no row until a later list brings it.
  std::erase_if(list, [raceId](const event::TrackedRace& each) { return each.raceId == raceId; });
  if (isTracked && entry) list.push_back(*entry);
  setEntries(kBestiary, std::move(list));
  // The bestiary tab is told as well, so that its own display of the tracking agrees with this
  // list.
  needed(cyclopedia().tab<BestiaryTab>()).showTracking(raceId, isTracked);
  if (tellsServer) session().send(request::SetRaceTracking{raceId, isTracked});
}

/// The server's answer to this request brings the tracked creatures too.
void Trackers::refreshBestiaryTracker() { session().send(request::RequestBestiaryCategories{}); }

void Trackers::refreshBosstiaryTracker() {
  // Set before render, so that the old list disappears at once, and before the request, whose
  // answer clears it again in setEntries.
  isBossListAwaited_ = true;
  render(kBosstiary);
  session().send(request::RequestBosstiaryInfo{});
}

void Trackers::scheduleBosstiaryTrackerRetry(std::optional<int> delay) {
  // One timer at a time: opening and closing the window quickly does not pile up requests.
  if (std::exchange(isRetryScheduled_, true)) return;
  const auto retry = [this] {
    // Cleared first, so that a new retry can be scheduled from here on. This one sends its request
    // only if the list is still missing and the window still open, and it does not schedule
    // another by itself.
    isRetryScheduled_ = false;
    const Ref<DockedWindow>& window = trackers_[kBosstiary].window;
    if (isBossListAwaited_ && window && window->isOpen()) refreshBosstiaryTracker();
  };
  scheduleEvent(this, retry, delay.value_or(kRetryAfterMs));
}

// Their order

Record Trackers::filters(Kind kind) const {
  // The first read for a character also writes the defaults, so reading may change the settings
  // although the method is const. After that the record has a method and a direction set.
  if (!settings().node(nodeOf(kind)).has("filters")) saveFilters(kind, defaultTrackerFilters());
  return settings().node(nodeOf(kind)).get("filters").record();
}

void Trackers::saveFilters(Kind kind, const Record& filters) const {
  settings().merge(nodeOf(kind), {{"filters", filters}, {"character", session().characterName()}});
}

void Trackers::setTrackerFilter(Kind kind, const std::string& key, bool value) {
  // Works on a copy and saves it before drawing, because render reads the filters from the
  // settings again.
  Record changed = filters(kind);
  setFilter(changed, key, value);
  saveFilters(kind, changed);
  render(kind);
}

bool Trackers::showMenu(Kind kind, std::optional<Point> at) {
  const Record chosen = filters(kind);
  const auto isChosen = [&](const TrackerFilter& filter) { return chosen.get(filter.key).isTrue(); };
  const auto menu = createGameMenu("bestiaryTrackerMenu");
  const auto add = [&](std::span<const TrackerFilter> group, const TrackerFilter& checked) {
    for (const TrackerFilter& filter : group) {
      // The key points into a static table and may be kept, but the trackers may be gone by the
      // time of the choice, hence the weak reference. The box's own state is ignored: clicking the
      // one that is already checked passes true again, so a group cannot end up without a choice.
      const auto choose = [self = Weak<Trackers>(this), kind, key = filter.key](bool) {
        if (self) self->setTrackerFilter(kind, key, true);
      };
      // Compares addresses, not keys, so the checked filter must be a reference into the same
      // table that the group spans.
      menu->addCheckBox(tr(filter.label), &filter == &checked, choose).setId(filter.key);
    }
  };
  const auto method = std::ranges::find_if(sortMethods(), isChosen);
  // If no method is true in the saved record, the last one, by remaining kills, is shown as
  // checked. The iterators come from separate calls but may be compared, since each span covers
  // the same static array.
  add(sortMethods(), method == sortMethods().end() ? sortMethods().back() : *method);
  menu->addSeparator();
  // The bool serves as the index: 0 is ascending, 1 is descending. With neither flag set it is
  // ascending, as in sortedEntries.
  add(sortDirections(), sortDirections()[isChosen(sortDirections().back())]);
  menu->display(at);
  return true;
}

}  // namespace qn::game_cyclopedia
