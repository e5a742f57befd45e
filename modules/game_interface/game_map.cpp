#include "modules/game_interface/game_map.h"

#include "engine/base/clock.h"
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

constexpr int kSameUseMs = 1000;       // in which several quick clicks use a thing once
constexpr int kStrangeFloorMs = 300;   // until he has seen where he is
constexpr int kBelievedThereMs = 500;  // a thing that he drags

bool isGone(const Thing* thing) { return thing && !session().isInPlace(*thing); }

}  // namespace

GameMap::GameMap() {
  setKeepAspectRatio(true);
  setVisibleTiles(15, 11);
  setDraggable(true);
  connectEvery(this, &Creature::disappeared, [this](Creature& creature) {
    if (creature.isDead()) deaths_.changesFrom({&creature, creature.walkOffset()});
  });
  connectEvery(this, &Creature::positionChanged, [this](const Creature& creature, const auto& now, const auto& before) {
    if (creature.isLocalPlayer() && now && before && now->z != before->z) arrivedAt_ = clockMillis();
  });
  connect(this, Session::heard<event::RemoveThing>(), [this](const event::RemoveThing& removed) {
    std::erase_if(losses_, [](const Loss& loss) { return loss.time < clockMillis() - kBelievedThereMs; });
    losses_.push_back({removed.tile, clockMillis()});
    if (pressed_ && pressed_->tile == removed.tile) pressed_->hasLostThing = true;
  });
}

Position projectedToFloor(const Position& clicked, int floor) {
  const int shift = clicked.z - floor;
  const auto along = [&](int way) { return static_cast<std::uint16_t>(std::clamp(way + shift, 0, 0xFFFE)); };
  return {along(clicked.x), along(clicked.y), static_cast<std::uint8_t>(floor)};
}

GameMap::Press GameMap::pressOn(const Position& tile, Point point, MouseButton button, Creature* creature) const {
  const int floor = session().localPlayer()->drawnPosition().z;
  Press press{{.point = point, .button = button, .place = projectedToFloor(tile, floor)}};
  press.tile = tile;
  press.squareWidth = tileRect(tile).value_or(Rect()).width;
  press.time = clockMillis();
  press.hasLostThing = std::ranges::any_of(
      losses_, [&](const Loss& loss) { return loss.tile == tile && loss.time > press.time - kBelievedThereMs; });
  ThingClick& click = press.click;
  click.creature = click.creatureAtPlace = creature;
  if (const Tile* clicked = World::the().tile(tile)) {
    click.look = clicked->topLookThing();
    click.use = clicked->topUseThing();
    press.moved = clicked->topMoveThing();
  }
  if (creature) {
    if (!press.moved || !creature->isLocalPlayer()) press.moved = creature;
    // An arch stands before it.
    if (!click.look || !click.look->has(ThingAttribute::OnTop)) click.look = creature;
  }
  const Tile* below = World::the().tile(*click.place);
  if (below && (!creature || creature->position().z != floor)) click.creatureAtPlace = below->topCreature();
  press.kept = {click.look, click.use, creature, click.creatureAtPlace, press.moved};
  return press;
}

std::optional<GameMap::Press> GameMap::pressAt(Point point, MouseButton button, Creature* creature) const {
  const std::optional<Position> tile = positionAt(point);
  return tile && session().localPlayer() ? std::optional(pressOn(*tile, point, button, creature)) : std::nullopt;
}

Creature* GameMap::creatureAimedAt(Point point) const {
  Creature* aimed = creatureAt(point);
  if (aimed) return aimed;
  deaths_.hadWhenAiming([&](const Death& death) {
    const std::optional<Rect> square = tileRect(death.creature->position());
    const Point way = square ? Point{static_cast<int>(death.offset.x * square->width),
                                     static_cast<int>(death.offset.y * square->height)}
                             : Point();
    if (square && square->moved(way).contains(point)) aimed = death.creature.get();
    return aimed != nullptr;
  });
  return aimed;
}

bool GameMap::isForFirstClick(const Press& next) const {
  if (next.time - arrivedAt_ < kStrangeFloorMs) return true;
  auto& screen = *loaded<GameInterface>();
  const Thing* used = answered_ && next.time - answered_->time < kSameUseMs ? answered_->target : nullptr;
  const bool hasUsedItem = used && !used->isCreature();
  const bool hasHit = screen.isSecondPressOfHit();
  const bool hasTaken = hasUsedItem && used->has(ThingAttribute::Pickupable) && next.hasLostThing;
  if ((hasHit || hasTaken) && isWalk(screen, next.click)) return true;
  const Thing* again = targetOf(screen, next.click);
  if (const auto* creature = dynamic_cast<const Creature*>(again); hasHit && creature && creature->isPlayer())
    return true;
  if (!hasUsedItem || !again || again->isCreature()) return false;
  // The other side of a ladder or a door. Of a pile, he takes one thing after the other.
  const bool isSameSquare = next.tile == answered_->tile;
  return next.tile.z != answered_->tile.z || (isSameSquare && isGone(used) && !used->has(ThingAttribute::Pickupable));
}

bool GameMap::onMousePress(Point point, MouseButton button) {
  const InputRouter& router = InputRouter::the();
  if (!router.draggedWidget()) awaitsRelease_ = true;
  std::optional<Press> press = pressAt(point, button, creatureAimedAt(point));
  if (press && router.isSecondPress()) press->isClick = !isForFirstClick(*press);
  pressed_ = std::move(press);
  return false;
}

/// A click on a thing that has just gone means nothing. All others are answered with what is there now: whoever walks,
/// looks or opens a menu always does.
bool GameMap::onMouseRelease(Point point, MouseButton button) {
  if (!awaitsRelease_) return true;
  auto* screen = loaded<GameInterface>();
  if (!screen) return false;
  std::optional<Press> press = pressAt(point, button, creatureAt(point));
  if (pressed_ && pressed_->click.button == button) {
    Press& pressed = *pressed_;
    if (!pressed.isClick || pressed.time < arrivedAt_) return true;
    pressed.target = targetOf(*screen, pressed.click);
    answered_ = pressed;
    if (isGone(pressed.target)) return true;
    if (clickArea(point).contains(point)) {
      Creature* creature = isGone(pressed.click.creature) ? nullptr : pressed.click.creature;
      press = std::ranges::none_of(pressed.kept, isGone, &Ref<Thing>::get)
                  ? pressed
                  : pressOn(pressed.tile, point, button, creature);
    } else if (button == MouseButton::Left && pressed.hasLostThing) {
      return true;  // he believes that he has dragged it
    }
  }
  const bool isAnswered = press && screen->processMouseAction(press->click);
  if (isAnswered) awaitsRelease_ = false;
  return isAnswered;
}

/// The square on which the button went down.
Rect GameMap::clickArea(Point) const { return (pressed_ ? tileRect(pressed_->tile) : std::nullopt).value_or(Rect()); }

bool GameMap::onDragEnter(Point) {
  auto* screen = loaded<GameInterface>();
  Ref<Thing> thing = pressed_ ? pressed_->moved : nullptr;
  // Off a pile, he takes the next thing.
  if (isGone(thing.get())) {
    const Tile* tile = thing->isCreature() ? nullptr : World::the().tile(pressed_->tile);
    thing = tile ? tile->topMoveThing() : nullptr;
  }
  const bool isHimself = thing && thing.get() == session().localPlayer();
  if (!thing || !screen || (isHimself && pressed_->hasLostThing)) return false;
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
