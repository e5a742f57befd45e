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

namespace {
constexpr int kShaky = 8;  // units by which the hand may move in a click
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

bool GameMap::Press::isInPlace() const {
  return std::ranges::all_of(kept, [](const Ref<Thing>& thing) { return !thing || session().isInPlace(*thing); });
}

std::optional<GameMap::Press> GameMap::pressAt(Point point, MouseButton button) const {
  const std::optional<Position> at = positionAt(point);
  const LocalPlayer* player = session().localPlayer();
  if (!at || !player) return std::nullopt;
  Press press{{.point = point, .button = button, .place = projectedToFloor(*at, player->drawnPosition().z)}};
  ThingClick& click = press.click;
  click.creature = click.creatureAtPlace = creatureAt(point);
  if (const Tile* tile = tileAt(point)) {
    click.look = tile->topLookThing();
    click.use = tile->topUseThing();
    press.moved = tile->topMoveThing();
  }
  if (click.creature) {
    if (!press.moved || !click.creature->isLocalPlayer()) press.moved = click.creature;
    // An arch stands before it.
    if (!click.look || !click.look->has(ThingAttribute::OnTop)) click.look = click.creature;
  }
  const Tile* below = World::the().tile(*click.place);
  if (below && (!click.creature || click.creature->position().z != click.place->z))
    click.creatureAtPlace = below->topCreature();
  press.kept = {click.look, click.use, click.creature, click.creatureAtPlace, press.moved};
  return press;
}

bool GameMap::onMousePress(Point point, MouseButton button) {
  if (!InputRouter::the().draggedWidget()) awaitsRelease_ = true;
  pressed_ = pressAt(point, button);
  return false;
}

bool GameMap::onMouseRelease(Point point, MouseButton button) {
  if (!awaitsRelease_) return true;
  auto press = std::exchange(pressed_, std::nullopt);
  const auto isClick = [&] {
    const Point way = point - press->click.point;
    return press->click.button == button && std::max(std::abs(way.x), std::abs(way.y)) <= kShaky && press->isInPlace();
  };
  if (!press || !isClick()) press = pressAt(point, button);
  auto* screen = loaded<GameInterface>();
  if (!press || !screen) return false;
  const bool isAnswered = screen->processMouseAction(press->click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

/// The hand may go along with a creature that walks on.
bool GameMap::isStillClick(Point, Point now) const {
  if (!pressed_) return false;
  const std::optional<Position> at = positionAt(now);
  const Position& place = *pressed_->click.place;
  const Creature* creature = pressed_->click.creature;
  return (at && projectedToFloor(*at, place.z) == place) || (creature && creatureAt(now) == creature);
}

bool GameMap::onDragEnter(Point point) {
  if (!pressed_ || !pressed_->isInPlace()) pressed_ = pressAt(point, MouseButton::Left);
  const Ref<Thing> thing = pressed_ ? pressed_->moved : nullptr;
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
