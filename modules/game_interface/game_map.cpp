#include "modules/game_interface/game_map.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/toolkit/input_router.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_drag.h"

namespace qn::game_interface {

Class& GameMap::type() {
  static Class c = Class::of<GameMap>("UIGameMap", MapView::type())
                       .property(
                           "allowNextRelease", [](GameMap& map) { return map.awaitsRelease_; },
                           [](GameMap& map, bool on) { map.awaitsRelease_ = on; })
                       .operation("canAcceptDrop", [](GameMap& map, Widget* dragged, Point point) {
                         return dragged && isDropOn(map, *dragged, point);
                       });
  return c;
}

GameMap::GameMap() {
  setKeepAspectRatio(true);
  setVisibleTiles(15, 11);
  setDraggable(true);
}

Position projectedToFloor(const Position& clicked, int floor) {
  const int shift = clicked.z - floor;
  const auto along = [&](int way) { return static_cast<std::uint16_t>(std::clamp(way + shift, 0, 0xFFFE)); };
  return {along(clicked.x), along(clicked.y), static_cast<std::uint8_t>(floor)};
}

bool GameMap::onMousePress(Point, MouseButton) {
  if (!InputRouter::the().draggedWidget()) awaitsRelease_ = true;
  return false;
}

bool GameMap::onMouseRelease(Point point, MouseButton button) {
  if (!awaitsRelease_) return true;
  const std::optional<Position> clicked = positionAt(point);
  const LocalPlayer* player = session().localPlayer();
  auto* screen = loaded<GameInterface>();
  if (!clicked || !player || !screen) return false;
  ThingClick click{.point = point, .button = button, .place = projectedToFloor(*clicked, player->drawnPosition().z)};
  if (const Tile* tile = tileAt(point)) {
    click.look = tile->topLookThing();
    click.use = tile->topUseThing();
    click.creature = tile->topCreature();
  }
  if (const Tile* tile = World::the().tile(*click.place)) click.creatureAtPlace = tile->topCreature();
  const bool isAnswered = screen->processMouseAction(click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

bool GameMap::onDragEnter(Point point) {
  const Tile* tile = tileAt(point);
  Thing* thing = tile ? tile->topMoveThing() : nullptr;
  auto* screen = loaded<GameInterface>();
  if (!thing || !screen) return false;
  screen->thingDrag().begin(*this, *thing);
  awaitsRelease_ = false;
  return true;
}

void GameMap::onDragLeave(Widget* receiver, Point point) {
  // A widget never receives its own drag, so a drop from one square onto another is delivered here.
  if (!receiver && containsPoint(point)) onDrop(*this, point);
  if (auto* screen = loaded<GameInterface>()) screen->thingDrag().end();
}

bool GameMap::onDrop(Widget& dragged, Point point) {
  const Tile* tile = tileAt(point);
  return tile && isDropOn(*this, dragged, point) && moveDropped(*draggedThing(dragged), tile->position());
}

}  // namespace qn::game_interface
