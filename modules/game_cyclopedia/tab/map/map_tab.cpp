/*
 * Shows the world map with its floors, marks and the character's cross. The map's camera holds the
 * position: buttons, scripts and the character's steps move it, and its change signal calls
 * showFloor, which copies the floor to virtualFloor_ and brings the satellite pictures, floor
 * strip, cross and view mode into line. Marks come from the minimap window if that is loaded, else
 * from the saved map, and then onHide saves them again.
 */
#include "modules/game_cyclopedia/tab/map/map_tab.h"

#include "engine/base/log.h"
#include "engine/system/files.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/view/satellite_store.h"
#include "engine/view/visible_floors.h"
#include "modules/game_minimap/explored_map.h"
#include "modules/game_minimap/minimap.h"
#include "modules/game_minimap/minimap_window.h"

namespace qn::game_cyclopedia {

using game_minimap::Minimap;
using game_minimap::MinimapMark;

namespace {

constexpr int kMarkIcons = 20, kArrowStep = 5;
// The size of one floor's picture in the strip image, where the floors lie side by side: floor 7
// begins at x = 98.
constexpr Size kFloorStrip{14, 67};

// The picture moves against the view: to look north it goes down, hence y = 1.
constexpr struct {
  const char *arrow, *rose;
  int x, y;  // by which the picture moves
} kDirections[] = {{"n", "north", 0, 1},         {"ne", "north-east", -1, 1}, {"e", "east", -1, 0},
                   {"se", "south-east", -1, -1}, {"s", "south", 0, -1},       {"sw", "south-west", 1, -1},
                   {"w", "west", 1, 0},          {"nw", "north-west", 1, 1}};

// Empty while there is no player or his position is not on the map, so callers need just one
// check.
std::optional<Position> ownPosition() {
  const LocalPlayer* player = session().localPlayer();
  return player && player->position().isOnMap() ? std::optional(player->position()) : std::nullopt;
}

}  // namespace

// The operations open the same methods to scripts that the page's own controls use. The floor
// scroll bar counts only the direction of its change: from 3 to 5 gives 1, so the camera moves one
// floor and not two.
Class& MapTab::type() {
  static Class c =
      Class::of<MapTab>("CyclopediaMap", Tab::type())
          .property("virtualFloor", [](MapTab& self) { return self.virtualFloor_; })
          .operation("loadMap", &MapTab::loadMap)
          .operation("onUpdateCameraPosition", &MapTab::followCharacter)
          .operation("upLayer", [](MapTab& self) { self.changeFloor(-1); })
          .operation("downLayer", [](MapTab& self) { self.changeFloor(1); })
          .operation("setZoom", [](MapTab& self, bool in) { in ? self.map().zoomIn() : self.map().zoomOut(); })
          .operation("moveMap", [](MapTab& self, Widget& arrow) { self.pan(arrow.id(), kArrowStep); })
          .operation("onClickRoseButton", [](MapTab& self, const std::string& direction) { self.pan(direction, 1); })
          .operation("floorScrollBar",
                     [](MapTab& self, double before, double now) { self.changeFloor((now > before) - (now < before)); })
          .operation("toggleMapFlag", &MapTab::showMarksOf)
          .operation("showAllFlags", &MapTab::showAllFlags);
  return c;
}

// Looked up on the page at each call, so it may be used only while the tab has its page.
Minimap& MapTab::map() const { return page().find<Minimap>("minimap"); }

void MapTab::onGameStart() {
  addWidgetClass(Minimap::type());
  addWidgetClass(MinimapMark::type());
  SatelliteStore::the().clear();  // the game before may have had other data
  connect(this, MinimapWindow::cyclopediaMapWanted, [this] {
    cyclopedia().toggle("map");
    return true;
  });
}

// The order matters. wireControls makes the radio group and the mark boxes that the later steps
// read, the camera is placed before showFloor takes the floor from it, and showFloor loads the
// satellite pictures before canShowSurface is asked which view to select.
void MapTab::onShow(Widget& page) {
  game_minimap::saveExploredMapInBackground();
  if (!loaded<MinimapWindow>()) game_minimap::loadExploredMap();  // nobody else has
  wireControls(page);
  loadMap();
  loadMarks();
  followCharacter();
  showFloor();
  views_->selectWidget(&page.find(canShowSurface() ? "SurfaceCheck" : "MapCheck"));

  // Buttons, the wheel and the character all change the floor through the camera.
  connect(&page, map().cameraPositionChanged, [this](MinimapView&, const MapPoint& camera) {
    // The signal also comes for moves within a floor, which need none of showFloor's work.
    if (camera.z != virtualFloor_) showFloor();
  });
  if (LocalPlayer* player = session().localPlayer())
    connect(&page, player->positionChanged, [this] { followCharacter(); });
}

// keptZoom_ is set only if loadMarks read the saved map itself; otherwise there is nothing to save
// here. The minimap's own zoom is put back first, so that the zoom chosen in this tab is not saved
// in its place. The exchange empties the field, so a second call does nothing.
void MapTab::onHide() {
  const auto zoom = std::exchange(keptZoom_, std::nullopt);
  if (!zoom || !isShown()) return;
  map().setZoom(*zoom);
  map().save();
}

void MapTab::wireControls(Widget& page) {
  views_ = make<RadioGroup>();
  for (const char* id : {"SurfaceCheck", "MapCheck"}) views_->addWidget(page.find(id));
  connect(&page, views_->selectionChanged, [this] { updateViewMode(); });
  connect(&page, page.find<ScrollBar>("SeparatorScroll").valueChanged, [this] { updateViewMode(); });
  for (const auto& direction : kDirections) {
    connect(&page, page.find(direction.arrow).clicked, [this](Widget& arrow, Point) { pan(arrow.id(), kArrowStep); });
    connect(&page, page.find(direction.rose).clicked, [this](Widget& point, Point) { pan(point.id(), 1); });
  }
  connect(&page, page.find("upLayer").clicked, [this] { changeFloor(-1); });
  connect(&page, page.find("downLayer").clicked, [this] { changeFloor(1); });
  connect(&page, page.find("zoomIn").clicked, [this] { map().zoomIn(); });
  connect(&page, page.find("zoomOut").clicked, [this] { map().zoomOut(); });
  connect(&page, page.find("reset").clicked, [this] { followCharacter(); });
  connect(&page, page.find("ShowAllCheck").checkChanged, [this](Widget&, bool on) { showAllFlags(on); });
  for (int icon = 0; icon < kMarkIcons; ++icon) {
    const Ref<Widget> box = Widget::createNeeded("MapMarkCheck", &page.find("MarkList"));
    // The id is the icon's number as text, "0" to "19". filterMark and showMarksOf find the marks
    // of a box by comparing it with the mark's icon.
    box->setId(std::to_string(icon));
    box->change(&ComputedStyle::icon, Image::load(fmt::format("/images/game/minimap/flag{}", icon)));
    connect(&page, box->checkChanged, [this](Widget& box, bool on) { showMarksOf(box, on); });
  }
}

/// A map from the game data is loaded into the view's own store. Without one, the view shares the explored map, which
/// grows while it is open.
void MapTab::loadMap() {
  // The file common to all versions goes first, then the one of this client version, such as
  // /minimap1525.qnmm. A file that is absent or fails to load gives way to the next, and after
  // both to the explored map.
  const Ref<MinimapStore> shipped = make<MinimapStore>();
  map().setStaticMap(true);
  for (const std::string& file :
       {std::string("/data/minimap.qnmm"), fmt::format("/minimap{}.qnmm", session().clientVersion())})
    if (Files::the().exists(file) && shipped->load(file)) return map().setStore(shipped);
  map().setStore(&MinimapStore::explored());
  if (map().store().isEmpty()) info("Minimap couldn't be loaded, file missing?");
}

// The view

void MapTab::followCharacter() {
  const auto at = ownPosition();
  if (!at) return;
  const MapPoint camera = map().cameraPosition();
  // During a drag only the floor follows the character. Taking x and y as well would pull the map
  // away from under the pointer.
  map().setCameraPosition(map().isDragging() ? MapPoint{camera.x, camera.y, at->z}
                                             : MapPoint{double(at->x), double(at->y), at->z});
  map().setCrossPosition(*at);
  showCross();
}

/// On the surface's floors it also tells where he is below or above them.
void MapTab::showCross() {
  Widget* cross = map().cross();
  if (!cross) return;
  const auto at = ownPosition();
  // Below the ground floor, where the numbers are greater, the cross shows only on the character's
  // own floor. On the floors above ground it is half transparent.
  cross->setVisible(virtualFloor_ <= kGroundFloor || (at && at->z == virtualFloor_));
  cross->change(&ComputedStyle::opacity, virtualFloor_ < kGroundFloor ? 0.5 : 1);
}

// Smaller numbers are higher floors, so -1 goes up. This sets just the camera; the signal
// connected in onShow then updates the rest of the page.
void MapTab::changeFloor(int by) {
  const MapPoint camera = map().cameraPosition();
  map().setCameraPosition({camera.x, camera.y, camera.z + by});
}

// The short and the long name share a table row, so arrows and compass rose differ only in the
// step: "ne" with 5 squares moves the picture by -5, 5.
void MapTab::pan(std::string_view name, int squares) {
  for (const auto& direction : kDirections)
    if (name == direction.arrow || name == direction.rose) map().move(direction.x * squares, direction.y * squares);
}

void MapTab::showFloor() {
  // Set first, because all the steps below read it. The pictures are loaded before updateViewMode
  // asks whether this floor has any.
  virtualFloor_ = map().cameraPosition().z;
  loadSatelliteFloors();
  // The marker moves 4 pixels a floor: a margin of 1 on floor 0 and of 29 on floor 7.
  page().find("layersMark").setMargin(&Borders::top, (virtualFloor_ + 1) * 4 - 3);
  page()
      .find("automapLayers")
      .change(&ComputedStyle::imageClip, {virtualFloor_ * kFloorStrip.width, 0, kFloorStrip.width, kFloorStrip.height});
  showCross();
  updateViewMode();
}

void MapTab::loadSatelliteFloors() {
  // Above ground the floors down to the ground are loaded too, as they can show through; below it,
  // just the floor itself.
  const int lowest = std::max(virtualFloor_, kGroundFloor);
  // Sets the bits from virtualFloor_ to lowest: for floors 5 to 7 it is 256 - 32 = 224, which is
  // bits 5, 6 and 7.
  const int wanted = (2 << lowest) - (1 << virtualFloor_);
  if ((loadedFloors_ & wanted) == wanted) return;
  // Noted before loading and whatever comes of it, so floors without pictures are not looked for
  // at each change of floor.
  loadedFloors_ |= wanted;
  SatelliteStore::the().loadFloors(fmt::format("/data/things/{}", session().clientVersion()), virtualFloor_, lowest);
}

bool MapTab::canShowSurface() const { return SatelliteStore::the().hasView(virtualFloor_); }

void MapTab::updateViewMode() {
  Widget& surface = page().find("SurfaceCheck");
  // Selecting the other box calls this method again through selectionChanged. The surface is
  // unchecked by then, so the inner call does not select anything and the nesting ends.
  if (!canShowSurface() && surface.isChecked()) views_->selectWidget(&page().find("MapCheck"));
  surface.setEnabled(canShowSurface());
  map().setSatelliteMode(surface.isChecked());
  auto& separator = page().find<ScrollBar>("SeparatorScroll");
  map().setLowerFloorsOpacity(separator.value() / 100.0);
  // The scroll bar sets how strongly lower floors show through, from a value in percent: 60 gives
  // 0.6. It is of use only for surface pictures above the ground floor.
  separator.setEnabled(surface.isChecked() && virtualFloor_ < kGroundFloor);
  page().find("SeparatorLabel").setEnabled(separator.isEnabled());
}

// Marks

void MapTab::loadMarks() {
  // Connected before any marks arrive, so that those shared or loaded below also pass through the
  // filter.
  connect(&page(), map().markAdded, [this](MinimapMark& mark) { filterMark(mark); });
  if (auto* window = loaded<MinimapWindow>()) return map().shareMarksWith(window->minimap());
  // Loading the saved map also changes the zoom. The loaded zoom is kept for onHide, and the tab
  // gets back the one it had.
  const int zoom = map().zoom();
  map().load();
  keptZoom_ = map().zoom();
  map().setZoom(zoom);
}

// A mark whose icon has no box stays hidden here; showAllFlags can still show it.
void MapTab::filterMark(MinimapMark& mark) const {
  const Widget* box = page().find("MarkList").childById(mark.data().icon.asText());
  mark.setVisible(box && box->isChecked());
}

void MapTab::showMarksOf(const Widget& box, bool on) {
  for (MinimapMark* mark : map().marks())
    if (mark->data().icon.asText() == box.id()) mark->setVisible(on);
}

void MapTab::showAllFlags(bool on) {
  // Goes over a copy of the children, because checking a box runs its handlers during the loop.
  for (const Ref<Widget>& box : std::vector(page().find("MarkList").children())) box->setChecked(on);
  // Needed besides the boxes: it reaches marks whose icon has no box, and those whose box already
  // had this state and so may report no change.
  for (MinimapMark* mark : map().marks()) mark->setVisible(on);
}

}  // namespace qn::game_cyclopedia
