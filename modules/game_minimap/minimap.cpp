/*
 * Lets the player drag, zoom and click the map, and places a cross and the widgets of others on
 * it. A press arms awaitsRelease_ and a drag disarms it; only a release that finds it armed counts
 * as a click, which walks, teleports or opens the menu. Both views are one widget: isFullView_
 * picks the slot of zooms_ to which a zoom change goes. Changed zooms are saved, while the cross
 * follows the camera's floor.
 */
#include "modules/game_minimap/minimap.h"

#include <cmath>

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/keyboard.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_textmessage/text_messages.h"

namespace qn::game_minimap {

namespace {

constexpr double kFarthestWalk = 250;  // squares, as the crow flies

double distanceBetween(const Position& a, const Position& b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

// Built once, at the first call. Setting zoomMinimap or zoomFullmap only writes a slot of zooms_;
// the picture takes it on at the next setFullView.
Class& Minimap::type() {
  static Class c =
      Class::of<Minimap>("UIMinimap", MinimapView::type())
          .property("autowalk", &Minimap::isWalkedByClick, &Minimap::setWalkedByClick)
          .property("fullMapView", &Minimap::isFullView, &Minimap::setFullView)
          .property("flags", &Minimap::marks)
          .property("cross", &Minimap::cross)
          .property("flagWindow", [](Minimap& map) { return map.markWindow_.get(); })
          .property(
              "zoomMinimap", [](Minimap& map) { return map.zooms_[false]; },
              [](Minimap& map, int zoom) { map.zooms_[false] = zoom; })
          .property(
              "zoomFullmap", [](Minimap& map) { return map.zooms_[true]; },
              [](Minimap& map, int zoom) { map.zooms_[true] = zoom; })
          .property(
              "allowNextRelease", [](Minimap& map) { return map.awaitsRelease_; },
              [](Minimap& map, bool on) { map.awaitsRelease_ = on; })
          .property("alternatives",
                    [](Minimap& map) {
                      List widgets;
                      for (const Alternative& alternative : map.alternatives_)
                        widgets.emplace_back(alternative.widget.get());
                      return widgets;
                    })
          .operation("addAlternativeWidget",
                     [](Minimap& map, Widget& widget, const Position& position, std::optional<int> leastZoom) {
                       map.addAlternative(widget, position, leastZoom.value_or(0));
                     })
          .operation("setAlternativeWidgetsVisible", &Minimap::setAlternativesVisible)
          .operation("disableAutoWalk", [](Minimap& map) { map.setWalkedByClick(false); })
          .operation("hideFloor",
                     [](Minimap& map) {
                       map.hideButtons({"floorUpButton", "floorDownButton"});
                     })
          .operation("hideZoom",
                     [](Minimap& map) {
                       map.hideButtons({"zoomInButton", "zoomOutButton"});
                     })
          .operation("setCrossPosition", &Minimap::setCrossPosition)
          .operation("reset", &Minimap::reset)
          .operation("move", &Minimap::move)
          .operation("addFlag",
                     [](Minimap& map, std::optional<Position> position, const Value& icon,
                        std::optional<std::string> description, bool isTemporary) {
                       if (position) map.addMark(*position, icon, description.value_or(""), isTemporary);
                     })
          .operation("getFlag", &Minimap::markAt)
          .operation("removeFlag", &Minimap::removeMark)
          .operation("createFlagWindow",
                     [](Minimap& map, std::optional<Position> position) {
                       if (position) map.openMarkWindow(*position);
                     })
          .operation("destroyFlagWindow", &Minimap::closeMarkWindow)
          .operation("load", &Minimap::load)
          .operation("save", &Minimap::save)
          .signal(&Minimap::menuOpened);
  return c;
}

Minimap::Minimap() { setDraggable(true); }

void Minimap::onSetup() {
  connect(this, Session::heard<event::MarkAdded>(),
          [this](const event::MarkAdded& mark) { addMark(mark.pos, mark.icon, mark.description); });
  connect(this, Session::heard<event::MarkRemoved>(), [this](const event::MarkRemoved& mark) { removeMark(mark.pos); });
  connect(this, session().gameEnded, [this] { closeMarkWindow(); });
}

void Minimap::onDestroy() {
  closeMarkWindow();
  // The list is emptied before the widgets go, so that nothing called meanwhile meets it half
  // destroyed. Those that are not shown are no children of the map and have to be ended here.
  for (const Alternative& alternative : std::exchange(alternatives_, {})) alternative.widget->destroy();
}

void Minimap::hideButtons(std::initializer_list<const char*> ids) {
  for (const char* id : ids)
    if (Widget* button = childById(id)) button->hide();
}

void Minimap::onVisibilityChange(bool visible) {
  if (!visible) closeMarkWindow();
}

// What it shows

void Minimap::setCrossPosition(const Position& position) {
  if (!cross_) {
    const Ref<Widget> cross = Widget::createNeeded("MinimapCross", this);
    const bool isAtlas = parent() && parent()->id() == "MapBase";
    cross->change(&ComputedStyle::image,
                  Image::load(isAtlas ? "/game_cyclopedia/images/icon-map-player" : "/images/game/minimap/cross"));
    // A weak reference is enough, as the cross was created as a child of the map.
    cross_ = cross.get();
  }
  crossPosition_ = {position.x, position.y, static_cast<std::uint8_t>(cameraPosition().z)};
  cross_->setField("pos", toValue(crossPosition_));
  centerChild(needed(cross_.get()), crossPosition_);
}

void Minimap::onCameraPositionChange(const MapPoint& camera) {
  // Only the floor changes: setCrossPosition keeps x and y and takes z from the camera.
  if (cross_ && crossPosition_.z != camera.z) setCrossPosition(crossPosition_);
}

void Minimap::reset() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  const Position at = player->position();
  setCameraPosition({double(at.x), double(at.y), at.z});
}

void Minimap::move(int x, int y) {
  // Capped at 1: at scale 4 a move of 10 pixels is 10 squares, not 2.5; at 0.5 it is 20. The
  // camera goes against the picture, hence the minus below.
  const double scale = std::min(this->scale(), 1.0);
  const MapPoint& camera = cameraPosition();
  setCameraPosition({camera.x - x / scale, camera.y - y / scale, camera.z});
}

void Minimap::setFullView(bool on) {
  // Before setZoom, as onZoomChange writes to the slot of the current view. The other way round,
  // going from zoom 1 to the full view's 2 would overwrite the 1.
  isFullView_ = on;
  setZoom(zooms_[on]);
}

void Minimap::onZoomChange(int zoom) {
  // The old zoom comes back from exchange, so switching views, which sets a stored zoom, saves
  // nothing.
  if (std::exchange(zooms_[isFullView_], zoom) != zoom) saveSoon();
  // Walks over a copy, as showing or hiding a widget may run code that changes the list.
  for (const Alternative& alternative : std::vector(alternatives_))
    alternative.widget->setVisible(zoom >= alternative.leastZoom);
}

void Minimap::addAlternative(Widget& widget, const Position& position, int leastZoom) {
  widget.setField("pos", toValue(position));
  widget.setField("maxZoom", leastZoom);
  // The same rule as in onZoomChange. The widget joins the map only in setAlternativesVisible.
  widget.setVisible(zoom() >= leastZoom);
  alternatives_.push_back({&widget, position, leastZoom});
}

void Minimap::setAlternativesVisible(bool on) {
  // Its owner may have destroyed a widget, while the Ref here still holds the object.
  std::erase_if(alternatives_, [](const Alternative& alternative) { return alternative.widget->isDestroyed(); });
  for (const auto& [widget, position, leastZoom] : std::vector(alternatives_)) {
    // One that is already on the map is only centred again. One that is taken off lives on through
    // its Ref and can return later.
    if (on && widget->parent() != this) insertChild(0, widget);
    if (on)
      centerChild(*widget, position);
    else if (widget->parent() == this)
      removeChild(widget.get());
  }
}

// Mouse

bool Minimap::onMouseWheel(Point, MouseWheel direction) {
  const int modifiers = keyboard().modifiers();
  const bool isUp = direction == MouseWheel::Up;
  if (modifiers == 0)
    isUp ? zoomIn() : zoomOut();
  else if (keyboard().isPrimaryModifierOnly(modifiers))
    isUp ? floorDown() : floorUp();
  // The wheel is taken even with other modifiers, which change nothing.
  return true;
}

bool Minimap::onMousePress(Point, MouseButton) {
  awaitsRelease_ = !isDragging();
  return true;
}

bool Minimap::onDragEnter(Point point) {
  awaitsRelease_ = false;
  draggedFrom_ = point;
  cameraBefore_ = cameraPosition();
  return true;
}

void Minimap::onDragMove(Point point, Point) {
  // Reckoned from where the drag began, so that rounding does not add up. At scale 2, 10 pixels to
  // the right move the camera 5 squares towards lower x.
  setCameraPosition({cameraBefore_.x + (draggedFrom_.x - point.x) / scale(),
                     cameraBefore_.y + (draggedFrom_.y - point.y) / scale(), cameraBefore_.z});
}

bool Minimap::onMouseRelease(Point point, MouseButton button) {
  // A release after a drag, or without a press, is taken but does nothing more.
  if (!std::exchange(awaitsRelease_, false)) return true;
  const std::optional<Position> clicked = positionAt(point);
  if (!clicked) return false;
  if (button == MouseButton::Left) {
    // When send returns false, the click goes on as an ordinary walk.
    if (keyboard().isCtrlPressed() && keyboard().isShiftPressed() && session().send(request::TeleportTo{*clicked}))
      return true;
    return walkTo(*clicked);
  }
  if (button != MouseButton::Right) return false;
  const auto menu = Widget::create<PopupMenu>("PopupMenu");
  menu->setId("minimapMenu");
  menu->setGameMenu(true);
  // The menu may outlive the map, hence the weak reference.
  menu->addOption(tr("Create mark"), [self = Weak<Minimap>(this), at = *clicked] {
    if (self) self->openMarkWindow(at);
  });
  // Before display, so that the entries of others are there when the menu appears.
  menuOpened(*menu, *clicked);
  menu->display(point);
  return true;
}

bool Minimap::walkTo(const Position& position) const {
  LocalPlayer* player = session().localPlayer();
  if (!player) return false;
  // The floor does not count. 150 squares across and 200 down make 250, which is still allowed.
  // This comes before the check of isWalkedByClick_, so a far click is reported even when walking
  // is off.
  if (distanceBetween(player->position(), position) > kFarthestWalk) {
    if (auto* messages = loaded<TextMessages>()) messages->displayStatus(tr("Destination is out of range."));
    return false;
  }
  // The click counts as handled, though nobody moves.
  if (!isWalkedByClick_) return true;
  player->autoWalkTo(position);
  if (auto* screen = loaded<GameInterface>()) screen->noteHand();
  return true;
}

}  // namespace qn::game_minimap
