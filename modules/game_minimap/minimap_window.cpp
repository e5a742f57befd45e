/*
 * Joins the minimap to its window and to the game: buttons and compass rose steer the Minimap, the
 * camera follows the character, and floor and time of day are shown beside it. A game's start
 * loads explored squares and marks, its end stores them. The one Minimap widget moves between the
 * window and the game screen, so code here must not assume that it lies in ui(). Three remembered
 * cameras decide where the large map opens.
 */
#include "modules/game_minimap/minimap_window.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/keyboard.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_minimap/day_strip.h"
#include "modules/game_minimap/explored_map.h"

namespace qn {

using namespace game_minimap;

namespace {

// An hour of ours is a day of the game.
constexpr int kStepMs = 30'000, kStepMinutes = 12;
constexpr int kBetweenSavingsMs = 60'000;
constexpr Size kFloorPicture{14, 67};
constexpr double kNearby = 8;  // squares

/// A point of the compass rose, and how it moves the picture.
struct RosePoint {
  const char* id;
  int x, y;
};
// Opposite to the direction, since the picture moves and not the view: east is -1 in x.
constexpr RosePoint kRose[] = {{"north", 0, 1},  {"north-east", -1, 1}, {"east", -1, 0}, {"south-east", -1, -1},
                               {"south", 0, -1}, {"south-west", 1, -1}, {"west", 1, 0},  {"north-west", 1, 1}};

void pan(MinimapWindow& window, const std::string& direction) {
  for (const auto& [id, x, y] : kRose)
    if (direction == id) window.minimap().move(x, y);
}

// The larger of the two distances counts: from (100, 100), (108, 92) is nearby and (109, 100) is
// not.
bool isNearby(const MapPoint& a, const MapPoint& b) {
  return a.z == b.z && std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)) <= kNearby;
}

void showPart(Widget& sky, int start, int width) {
  sky.setVisible(width > 0);
  sky.setWidth(width);
  sky.change(&ComputedStyle::imageClip, {start, 0, width, 31});
}

}  // namespace

Class& MinimapWindow::type() {
  static Class c = Class::of<MinimapWindow>("MinimapWindow", MainColumnPanel::type())
                       .property("mapController", [](MinimapWindow& self) { return &self; })
                       .operation("getMiniMapUi", [](MinimapWindow& window) { return &window.minimap(); })
                       .operation("zoomIn", [](MinimapWindow& window) { window.minimap().zoomIn(); })
                       .operation("zoomOut", [](MinimapWindow& window) { window.minimap().zoomOut(); })
                       .operation("upLayer", [](MinimapWindow& window) { window.minimap().floorUp(); })
                       .operation("downLayer", [](MinimapWindow& window) { window.minimap().floorDown(); })
                       .operation("resetMap", [](MinimapWindow& window) { window.minimap().reset(); })
                       .operation("onClickRoseButton", pan)
                       .operation("fullscreen", &MinimapWindow::toggleFullMap)
                       .operation("openCyclopediaMap", &MinimapWindow::openCyclopediaMap);
  return c;
}

MODULE(game_minimap, MinimapWindow, 1030)

void MinimapWindow::onInit() {
  // Registered before loadPanel, whose layout contains a Minimap.
  addWidgetClass(Minimap::type());
  addWidgetClass(MinimapMark::type());
  loadPanel({"minimap", 0, "miniMap", tr("Show miniMap"), "/images/topbuttons/minimap"});
  minimap_ = &ui().find<Minimap>("minimap");
  wireButtons();
  connect(this, minimap_->cameraPositionChanged, [this] { showFloor(); });
  connect(this, ui().visibilityChanged, [this] {
    // The map is asked and not the window, which is hidden during the full view.
    if (!minimap_->isVisible()) minimap_->closeMarkWindow();
  });
  showFloor();
}

// Must run while the map lies in ui(): the close button is looked up there but belongs to the map.
void MinimapWindow::wireButtons() {
  const std::pair<const char*, std::function<void()>> buttons[] = {
      {"upLayer", [this] { minimap_->floorUp(); }}, {"downLayer", [this] { minimap_->floorDown(); }},
      {"zoomIn", [this] { minimap_->zoomIn(); }},   {"zoomOut", [this] { minimap_->zoomOut(); }},
      {"reset", [this] { minimap_->reset(); }},     {"fullscreen", [this] { toggleFullMap(); }},
      {"closeButton", [this] { toggleFullMap(); }}, {"cyclopediaMap", [this] { openCyclopediaMap(); }},
  };
  for (const auto& [id, action] : buttons) connect(this, ui().find(id).clicked, action);
  for (const RosePoint& point : kRose)
    connect(this, ui().find(point.id).clicked, [this, point] { pan(*this, point.id); });
}

void MinimapWindow::onGameStart() {
  connect(phase(), Session::heard<event::ChangeWorldTime>(), [this] { showTime(world().dayMinutes()); });
  showTime(world().dayMinutes());
  connect(phase(), session().localPlayer()->positionChanged, [this] { followCharacter(); });
  loadExploredMap();
  cycleEvent(phase(), saveExploredMapInBackground, kBetweenSavingsMs);
  minimap_->load();
  followCharacter();
}

void MinimapWindow::onGameEnd() {
  if (minimap_->isFullView()) toggleFullMap();
  // After toggleFullMap(), which on closing may store a chosen place; the next game must start
  // without one.
  chosenCamera_.reset();
  saveExploredMapInBackground();
  minimap_->save();
}

void MinimapWindow::onTerminate() {
  saveExploredMap();
  // In the full view the map hangs in the game screen, outside ui().
  minimap_->destroy();
}

void MinimapWindow::followCharacter() {
  if (!minimap_->isFullView() && !minimap_->isDragging()) minimap_->reset();
  if (const auto player = session().localPlayer()) minimap_->setCrossPosition(player->position());
}

void MinimapWindow::showFloor() {
  // Floor 7 gives a margin of 28 and a clip that starts at 98.
  const int floor = minimap_->cameraPosition().z;
  ui().find("layersMark").setMargin(&Borders::top, 4 * floor);
  ui().find("automapLayers")
      .change(&ComputedStyle::imageClip, {floor * kFloorPicture.width, 0, kFloorPicture.width, kFloorPicture.height});
}

// Calls itself again after 30 seconds with 12 more minutes. They are not brought back into one
// day: 1430 is followed by 1442, so dayStripAt must take more than 1440.
void MinimapWindow::showTime(int minutes) {
  const DayStrip strip = dayStripAt(minutes);
  showPart(ui().find("main"), strip.start, strip.width);
  showPart(ui().find("secondary"), 0, strip.wrapped);
  scheduleNamed(
      "dayTime", [this, minutes] { showTime(minutes + kStepMinutes); }, kStepMs);
}

// The map over the whole screen

void MinimapWindow::toggleFullMap() {
  const bool isFull = !minimap_->isFullView();
  auto* screen = loaded<GameInterface>();
  // Checked before anything changes, so a missing screen leaves the map as it is.
  if (!screen) return;
  minimap_->setParent(isFull ? &screen->rootPanel() : &ui().find("minimapBorder"));
  ui().setVisible(!isFull);
  minimap_->fill();
  // The Escape binding of the full view must not stay, or the key would open the map again.
  if (closing_) closing_->disconnect();
  if (isFull) {
    closing_ = keyboard().bindEscape(
        this, [this] { toggleFullMap(); }, screen->rootPanel());
  }
  minimap_->find("closeButton").setVisible(isFull);

  // Read before the switch: on opening it is what the small map showed, to be compared with
  // closedAt_; on closing, where the player leaves the large one.
  const MapPoint before = minimap_->cameraPosition();
  minimap_->setFullView(isFull);
  if (isFull) {
    if (chosenCamera_ && isNearby(before, closedAt_)) minimap_->setCameraPosition(*chosenCamera_);
    openedAt_ = minimap_->cameraPosition();
  } else {
    // A map left as it was opened is no choice, so the next opening keeps the small map's camera.
    chosenCamera_ = before == openedAt_ ? std::nullopt : std::optional(before);
    minimap_->reset();
    closedAt_ = minimap_->cameraPosition();
  }
}

void MinimapWindow::openCyclopediaMap() {
  // Without a true answer the large minimap opens instead.
  if (!cyclopediaMapWanted()) toggleFullMap();
}

}  // namespace qn
