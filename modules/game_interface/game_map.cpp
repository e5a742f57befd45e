/*
 * Remembers for each mouse button what lay under a press on the map, and hands it on either as a
 * click or as a drag. pressAt gathers the record and onMousePress stores it; then onMouseRelease
 * takes it out for the screen, or onDragEnter reads the left button's one and begins the drag.
 * awaitsRelease_ ties the two ways together: a press sets it, and an answered click or a begun
 * drag clears it, so that a later release does nothing more.
 */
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
  connectEvery(this, &Creature::positionChanged, [this](const Creature& creature, const auto& now, const auto& before) {
    if (creature.isLocalPlayer() && now && before && now->z != before->z) InputRouter::the().reuse(*this);
  });
}

Position projectedToFloor(const Position& clicked, int floor) {
  // A square seen at {100, 100, 5} from floor 7 gives a shift of -2 and so {98, 98, 7}. The clamp
  // keeps a square near the edge from wrapping round in 16 bits.
  const int shift = clicked.z - floor;
  const auto along = [&](int way) { return static_cast<std::uint16_t>(std::clamp(way + shift, 0, 0xFFFE)); };
  return {along(clicked.x), along(clicked.y), static_cast<std::uint8_t>(floor)};
}

std::optional<GameMap::Press> GameMap::pressAt(Point point, MouseButton button) const {
  const std::optional<Position> tile = positionAt(point);
  const LocalPlayer* player = session().localPlayer();
  if (!tile || !player) return std::nullopt;
  const int floor = player->drawnPosition().z;
  // click.place lies on the player's floor, while tile keeps the square as it was seen, which
  // clickArea needs for its rectangle.
  Press press{{.point = point, .button = button, .place = projectedToFloor(*tile, floor)}, *tile, {}};
  ThingClick& click = press.click;
  if (const Tile* clicked = World::the().tile(*tile)) {
    click.look = clicked->topLookThing();
    click.use = clicked->topUseThing();
    press.moved = clicked->topMoveThing();
  }
  if (Creature* creature = creatureAt(point)) {
    click.creature = click.creatureAtPlace = creature;
    // The player's own character is dragged only where the square offers nothing else to move;
    // another creature goes before the item.
    if (!press.moved || !creature->isLocalPlayer()) press.moved = creature;
    // An arch stands before it.
    if (!click.look || !click.look->has(ThingAttribute::OnTop)) click.look = creature;
  }
  const Tile* below = World::the().tile(*click.place);
  // A creature hit on another floor remains click.creature, but creatureAtPlace is then read from
  // the projected square and may become null.
  if (below && (!click.creature || click.creature->position().z != floor)) click.creatureAtPlace = below->topCreature();
  return press;
}

bool GameMap::onMousePress(Point point, MouseButton button) {
  if (InputRouter::the().draggedWidget()) return false;
  awaitsRelease_ = true;
  // Erased first, so that a press on no square leaves no older one behind for the release.
  pressed_.erase(button);
  if (std::optional<Press> press = pressAt(point, button)) pressed_.emplace(button, std::move(*press));
  return false;
}

bool GameMap::onMouseRelease(Point, MouseButton button) {
  if (!awaitsRelease_) return true;
  // Taking the record out means that one press is answered at most once.
  const auto press = pressed_.extract(button);
  auto* screen = loaded<GameInterface>();
  const bool isAnswered = press && screen && screen->processMouseAction(press.mapped().click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

Rect GameMap::clickArea(Point) const {
  const auto press = pressed_.find(MouseButton::Left);
  return press == pressed_.end() ? Rect() : tileRect(press->second.tile).value_or(Rect());
}

bool GameMap::onDragEnter(Point) {
  const auto press = pressed_.find(MouseButton::Left);
  const Ref<Thing> thing = press == pressed_.end() ? nullptr : press->second.moved;
  auto* screen = loaded<GameInterface>();
  if (!thing || !screen) return false;
  // Cleared before the next check: a thing that has left its square is not dragged, but its
  // release is no click either.
  awaitsRelease_ = false;
  if (!session().isInPlace(*thing)) return false;
  screen->thingDrag().begin(*this, *thing);
  return true;
}

void GameMap::onDragLeave(Widget* receiver, Point point) {
  // A widget never receives its own drag, so a drop from one square onto another is delivered here.
  if (!receiver && containsPoint(point)) onDrop(*this, point);
  // Ended only after the drop above, which still asks for the dragged thing.
  if (auto* screen = loaded<GameInterface>()) screen->thingDrag().end();
}

bool GameMap::onDrop(Widget& dragged, Point point) {
  const Tile* tile = tileAt(point);
  return tile && isDropOn(*this, dragged, point) && moveDropped(*draggedThing(dragged), tile->position());
}

}  // namespace qn::game_interface
