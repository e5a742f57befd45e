#include "modules/game_interface/game_map.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"
#include "modules/client_options/options.h"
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
constexpr int kSameMeaningMs = 1000;  // for several clicks at one place

bool isGone(const Thing* thing) { return thing && !session().isInPlace(*thing); }
}  // namespace

GameMap::GameMap() {
  setKeepAspectRatio(true);
  setVisibleTiles(15, 11);
  setDraggable(true);
  connectEvery(this, &Creature::disappeared, [this](const Creature& creature) {
    if (creature.isDead()) deaths_.changesFrom({creature.position(), creature.walkOffset()});
  });
}

Position projectedToFloor(const Position& clicked, int floor) {
  const int shift = clicked.z - floor;
  const auto along = [&](int way) { return static_cast<std::uint16_t>(std::clamp(way + shift, 0, 0xFFFE)); };
  return {along(clicked.x), along(clicked.y), static_cast<std::uint8_t>(floor)};
}

bool GameMap::Press::walksAnyway() const { return options().classicControl && click.button == MouseButton::Left; }

const Thing* GameMap::Press::target() const {
  return walksAnyway() ? nullptr : click.creature ? click.creature : click.use;
}

bool GameMap::Press::isUnchanged() const {
  return std::ranges::none_of(kept, [](const Ref<Thing>& thing) { return isGone(thing.get()); });
}

bool GameMap::Press::isVoid() const {
  const LocalPlayer* player = session().localPlayer();
  if (!player || player->drawnPosition().z != click.place->z) return true;
  // Blood dries up, and squares are forgotten when he runs on: that changes no click.
  const Thing* thing = target();
  return isGone(thing) && !thing->has(ThingAttribute::Splash) && World::the().tile(thing->position());
}

bool GameMap::Press::isRepeatedBy(const Press& next) const {
  if (next.time - time >= kSameMeaningMs || next.modifiers != modifiers) return false;
  if (click.place->z != next.click.place->z) return !next.click.creature;
  const Thing* used = click.creature || next.click.creature ? nullptr : target();
  return click.place == next.click.place && isGone(used) && !used->has(ThingAttribute::Pickupable) &&
         !used->has(ThingAttribute::Splash);
}

bool GameMap::hasJustDiedAt(Point point) const {
  return deaths_.hadWhenAiming([&](const Death& death) {
    const std::optional<Rect> square = tileRect(death.square);
    return square && square
                         ->moved({static_cast<int>(death.offset.x * square->width),
                                  static_cast<int>(death.offset.y * square->height)})
                         .contains(point);
  });
}

int GameMap::shakyReach() const {
  const LocalPlayer* player = session().localPlayer();
  const std::optional<Rect> square = player ? tileRect(player->position()) : std::nullopt;
  return square ? square->width / 5 : 0;
}

std::optional<GameMap::Press> GameMap::pressAt(Point point, MouseButton button) const {
  const std::optional<Position> at = positionAt(point);
  const LocalPlayer* player = session().localPlayer();
  if (!at || !player) return std::nullopt;
  Press press{{.point = point, .button = button, .place = projectedToFloor(*at, player->drawnPosition().z)}};
  press.time = clockMillis();
  press.modifiers = keyboard().modifiers();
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
  const InputRouter& router = InputRouter::the();
  if (!router.draggedWidget()) awaitsRelease_ = true;
  std::optional<Press> press = pressAt(point, button);
  if (press && pressed_ && router.isSecondPress() && pressed_->isRepeatedBy(*press)) {
    // On another floor, the third click is for what is there.
    if (pressed_->click.place->z != press->click.place->z) pressed_ = std::move(press);
    pressed_->isMeant = false;
    return false;
  }
  const bool mayAttack = press && !press->walksAnyway() && !(press->modifiers & (CtrlModifier | PrimaryModifier));
  if (mayAttack && !press->click.creature) press->isMeant = !hasJustDiedAt(point);
  pressed_ = std::move(press);
  return false;
}

bool GameMap::onMouseRelease(Point point, MouseButton button) {
  if (!awaitsRelease_) return true;
  std::optional<Press> press;
  if (pressed_ && pressed_->click.button == button) {
    if (!pressed_->isMeant || pressed_->isVoid()) return true;
    if (distance(point, pressed_->click.point) <= shakyReach() && pressed_->isUnchanged()) press = pressed_;
  }
  if (!press) press = pressAt(point, button);
  auto* screen = loaded<GameInterface>();
  if (!press || !screen) return false;
  const bool isAnswered = screen->processMouseAction(press->click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

/// The hand may go along with a creature that walks on, but not as far as one that pushes it.
bool GameMap::isStillClick(const Rect&, Point pressed, Point now) const {
  if (!pressed_) return false;
  const std::optional<Position> at = positionAt(now);
  const Position& place = *pressed_->click.place;
  const Creature* creature = pressed_->click.creature;
  return (at && projectedToFloor(*at, place.z) == place) ||
         (creature && creatureAt(now) == creature && distance(now, pressed) < 2 * shakyReach());
}

bool GameMap::onDragEnter(Point point) {
  if (pressed_ && (!pressed_->isMeant || (pressed_->click.creature && pressed_->isVoid()))) return false;
  // Off a pile, he takes the next thing.
  if (!pressed_ || !pressed_->isUnchanged()) pressed_ = pressAt(point, MouseButton::Left);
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
