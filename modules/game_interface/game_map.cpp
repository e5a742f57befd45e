#include "modules/game_interface/game_map.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "modules/game_interface/clicks.h"

namespace qn::game_interface {

Class& GameMap::type() {
  static Class c = Class::of<GameMap>("UIGameMap", MapView::type());
  return c;
}

GameMap::GameMap() {
  setKeepAspectRatio(true);
  setVisibleTiles(15, 11);
}

Position broughtToFloor(const Position& clicked, int floor) {
  const int shift = clicked.z - floor;
  const auto along = [&](int way) { return static_cast<std::uint16_t>(std::clamp(way + shift, 0, 0xFFFE)); };
  return {along(clicked.x), along(clicked.y), static_cast<std::uint8_t>(floor)};
}

bool GameMap::onMousePress(Point, MouseButton) {
  awaitsRelease_ = true;
  return false;
}

bool GameMap::onMouseRelease(Point point, MouseButton button) {
  if (!awaitsRelease_) return true;
  const std::optional<Position> clicked = positionAt(point);
  const LocalPlayer* player = session().localPlayer();
  if (!clicked || !player) return false;
  ThingClick click{.button = button, .place = broughtToFloor(*clicked, player->drawnPosition().z)};
  if (const Tile* tile = tileAt(point)) {
    click.look = tile->topLookThing();
    click.use = tile->topUseThing();
  }
  const bool isAnswered = answerClick(click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

}  // namespace qn::game_interface
