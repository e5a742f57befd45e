#include "modules/game_minimap/minimap.h"

#include <cmath>

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_textmessage/text_messages.h"

namespace qn::game_minimap {

namespace {

constexpr double kFarthestWalk = 250;  // squares, as the crow flies

double distanceBetween(const Position& a, const Position& b) { return std::hypot(a.x - b.x, a.y - b.y); }

}  // namespace

Class& Minimap::type() {
  static Class c = Class::of<Minimap>("UIMinimap", MinimapView::type())
                       .property("autowalk", &Minimap::isWalkedByClick, &Minimap::setWalkedByClick)
                       .property("fullMapView", &Minimap::isFullView, &Minimap::setFullView)
                       .property("flags", &Minimap::marks)
                       .operation("setCrossPosition", &Minimap::setCrossPosition)
                       .operation("reset", &Minimap::reset)
                       .operation("move", &Minimap::move)
                       .operation("addFlag", &Minimap::addMark)
                       .operation("getFlag", &Minimap::markAt)
                       .operation("removeFlag", &Minimap::removeMark)
                       .operation("createFlagWindow", &Minimap::openMarkWindow)
                       .operation("load", &Minimap::load)
                       .operation("save", &Minimap::save);
  return c;
}

Minimap::Minimap() { setDraggable(true); }

void Minimap::onSetup() {
  connect(this, Session::heard<event::MarkAdded>(),
          [this](const event::MarkAdded& mark) { addMark(mark.pos, mark.icon, mark.description); });
  connect(this, Session::heard<event::MarkRemoved>(), [this](const event::MarkRemoved& mark) { removeMark(mark.pos); });
}

void Minimap::onVisibilityChange(bool visible) {
  if (!visible) closeMarkWindow();
}

// What it shows

void Minimap::setCrossPosition(const Position& position) {
  if (!cross_) {
    const Ref<Widget> cross = Widget::createNeeded("MinimapCross", this);
    const bool isAtlas = parent() && parent()->id() == "MapBase";
    cross->change(&Looks::image,
                  Image::load(isAtlas ? "/game_cyclopedia/images/icon-map-player" : "/images/game/minimap/cross"));
    cross_ = cross.get();
  }
  crossPosition_ = {position.x, position.y, static_cast<std::uint8_t>(cameraPosition().z)};
  centerChild(*cross_.get(), crossPosition_);
}

void Minimap::onCameraPositionChange(const MapPoint& camera) {
  if (cross_ && crossPosition_.z != camera.z) setCrossPosition(crossPosition_);
}

void Minimap::reset() {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  const Position at = player->position();
  setCameraPosition({double(at.x), double(at.y), at.z});
}

void Minimap::move(int x, int y) {
  const double scale = std::min(this->scale(), 1.0);
  const MapPoint& camera = cameraPosition();
  setCameraPosition({camera.x - x / scale, camera.y - y / scale, camera.z});
}

void Minimap::setFullView(bool on) {
  isFullView_ = on;
  setZoom(zooms_[on]);
}

// Mouse

bool Minimap::onMouseWheel(Point, MouseWheel direction) {
  const int modifiers = keyboard().modifiers();
  const bool isUp = direction == MouseWheel::Up;
  if (modifiers == 0)
    isUp ? zoomIn() : zoomOut();
  else if (keyboard().isPrimaryModifierOnly(modifiers))
    isUp ? floorDown() : floorUp();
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
  setCameraPosition({cameraBefore_.x + (draggedFrom_.x - point.x) / scale(),
                     cameraBefore_.y + (draggedFrom_.y - point.y) / scale(), cameraBefore_.z});
}

bool Minimap::onMouseRelease(Point point, MouseButton button) {
  if (!std::exchange(awaitsRelease_, false)) return true;
  const std::optional<Position> clicked = positionAt(point);
  if (!clicked) return false;
  if (button == MouseButton::Left) {
    if (session().clientVersion() > 1288 && keyboard().isCtrlPressed() && keyboard().isShiftPressed())
      return session().send(request::TeleportTo{*clicked});
    return walkTo(*clicked);
  }
  if (button != MouseButton::Right) return false;
  const auto menu = Widget::create<PopupMenu>("PopupMenu");
  menu->setGameMenu(true);
  menu->addOption(tr("Create mark"), [self = Weak<Minimap>(this), at = *clicked] {
    if (self) self->openMarkWindow(at);
  });
  menu->display(point);
  return true;
}

bool Minimap::walkTo(const Position& position) const {
  LocalPlayer* player = session().localPlayer();
  if (!player) return false;
  if (distanceBetween(player->position(), position) > kFarthestWalk) {
    if (auto* messages = loaded<TextMessages>()) messages->displayStatus(tr("Destination is out of range."));
    return false;
  }
  if (isWalkedByClick_) player->autoWalkTo(position);
  return true;
}

}  // namespace qn::game_minimap
