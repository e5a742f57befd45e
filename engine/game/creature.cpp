/*
 * Keeps what is known of a creature and works out how it is drawn while it walks. The setters
 * compare, store and then signal, so an unchanged value is silent; update passes the server's data
 * through them. A script's outfit replaces the shown one, while the server's waits in a hidden
 * field until setOutfit or a reset. Walking is not advanced step by step: glideFrom notes an
 * offset, a start and a duration, and walkOffset and walkPhase derive the present state from the
 * clock.
 */
#include "engine/game/creature.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/game/tile.h"
#include "engine/protocol/step.h"

namespace qn {

// A creature that moves farther than this jumps instead of gliding.
constexpr double kFarthestGlide = 4;

/// Scripts know one signal under two names.
static SignalAccess outfitChangedToo() {
  using Changed = decltype(Creature::outfitChanged);
  // Leads to the very signal of outfitChanged, so raising it once serves handlers under both
  // names.
  return {[](const Member&, Object& creature) -> SignalBase& { return static_cast<Creature&>(creature).outfitChanged; },
          &Changed::every, &Changed::slotFor};
}

/// The server's outfit, while a script shows another one.
static Name ownOutfitField() {
  static const Name name(" ownOutfit");  // begins with a blank: no script can set it
  return name;
}

static void disguise(Creature& creature, const Outfit& outfit) {
  // Read before setOutfit, which clears the field.
  const Value known = creature.field(ownOutfitField());
  // A second disguise keeps the outfit saved by the first; otherwise the first disguise would be
  // taken for the server's outfit.
  const Value own = known.isNone() ? toValue(creature.outfit()) : known;
  creature.setOutfit(outfit);
  creature.setField(ownOutfitField(), own);
}

static void undisguise(Creature& creature) {
  // Does nothing without a disguise. Otherwise setOutfit also clears the field, which ends it.
  const Value own = creature.field(ownOutfitField());
  if (!own.isNone()) creature.setOutfit(fromValue<Outfit>(own));
}

Class& Creature::type() {
  // A script that assigns outfit goes through disguise, not setOutfit, so that resetOutfit can
  // bring the server's outfit back.
  static Class c = Class::of<Creature>("Creature", Thing::type())
                       .property("id", &Creature::creatureId)
                       .property("name", &Creature::name)
                       .property("type", &Creature::creatureType)
                       .property("masterId", &Creature::masterId)
                       .property("vocation", &Creature::vocation)
                       .property("healthPercent", &Creature::healthPercent)
                       .property("manaPercent", &Creature::manaPercent, &Creature::setManaPercent)
                       .property("direction", &Creature::direction)
                       .property("outfit", &Creature::outfit, disguise)
                       .operation("resetOutfit", undisguise)
                       .property("speed", &Creature::speed, &Creature::setSpeed)
                       .property("skull", &Creature::skull)
                       .property("shield", &Creature::shield)
                       .property("emblem", &Creature::emblem)
                       .property("npcIcon", &Creature::npcIcon)
                       .property("icons", &Creature::icons)
                       .operation("isPlayer", &Creature::isPlayer)
                       .operation("isNpc", &Creature::isNpc)
                       .operation("isMonster", &Creature::isMonster)
                       .operation("isLocalPlayer", &Creature::isLocalPlayer)
                       .operation("isDead", &Creature::isDead)
                       .operation("canBeSeen", &Creature::canBeSeen)
                       .operation("canShoot",
                                  [](Creature& creature, int distance) {
                                    const Tile* square = creature.tile();
                                    return square && square->canShoot(distance);
                                  })
                       .operation("isWalking", &Creature::isWalking)
                       .operation("stepDuration",
                                  [](Creature& creature, bool, std::optional<Direction> direction) {
                                    // The flag that scripts pass is ignored; without a direction
                                    // the present one counts.
                                    return creature.stepDuration(direction.value_or(creature.direction()));
                                  })
                       .signal(&Creature::created)
                       .signal(&Creature::appeared)
                       .signal(&Creature::disappeared)
                       .signal(&Creature::positionChanged)
                       .signal(&Creature::walked)
                       .signal(&Creature::turned)
                       .signal(&Creature::nameChanged)
                       .signal(&Creature::healthPercentChanged)
                       .signal(&Creature::outfitChanged)
                       .signal("onOutfitChange", outfitChangedToo())
                       .signal(&Creature::skullChanged)
                       .signal(&Creature::shieldChanged)
                       .signal(&Creature::emblemChanged)
                       .signal(&Creature::typeChanged)
                       .signal(&Creature::npcIconChanged)
                       .signal(&Creature::iconsChanged);
  return c;
}

const ThingType& Creature::thingType() const {
  const Outfit& outfit = data_.outfit;
  // An outfit without a creature type is looked up by auxType instead. An unknown type falls back
  // to that of Thing.
  const ThingType* type = outfit.type ? ThingTypes::the().thingType(outfit.type, ThingCategory::Creature)
                                      : ThingTypes::the().thingType(outfit.auxType);
  return type ? *type : Thing::thingType();
}

ThingRef Creature::reference() const {
  ThingRef reference = Thing::reference();
  reference.creatureId = data_.id;
  return reference;
}

bool Creature::canBeSeen() const {
  // The player's own character is seen even with such an empty outfit, but like the others only on
  // a tile and when not of the hidden type.
  const bool isInvisible = data_.outfit.type == 0 && data_.outfit.auxType == 0;
  return tile() && data_.type != CreatureType::Hidden && (!isInvisible || isLocalPlayer());
}

void Creature::update(const CreatureData& data) {
  // These three have no signal here and are stored first, so handlers of the signals below already
  // see them. Other fields may still be old then: the name is told before the health is set.
  data_.masterId = data.masterId;
  data_.vocation = data.vocation;
  data_.speed = data.speed;
  setName(data.name);
  setCreatureType(data.type);
  setHealthPercent(data.healthPercent);
  setDirection(data.direction);
  setOutfit(data.outfit);
  setSkull(data.skull);
  setShield(data.shield);
  setEmblem(data.emblem);
  setNpcIcon(data.npcIcon);
  // When one has gone, the others are told anew.
  for (const CreatureMark& icon : std::vector(icons()))
    if (std::ranges::find(*data.icons, icon) == data.icons->end()) setIcon({0, icon.category});
  // Clearing a mark above takes its whole category, so those of it that remain are added again
  // here. Marks still in the list return from setIcon without a signal.
  for (const CreatureMark& icon : *data.icons) setIcon(icon);
}

void Creature::setName(const std::string& name) {
  if (data_.name == name) return;
  data_.name = name;
  nameChanged(*this, name);
}

void Creature::setHealthPercent(int percent) {
  // Clamped before the comparison: 130 after 100 is no change.
  percent = std::clamp(percent, 0, 100);
  if (data_.healthPercent == percent) return;
  const int old = std::exchange(data_.healthPercent, static_cast<std::uint8_t>(percent));
  healthPercentChanged(*this, percent, old);
}

void Creature::setOutfit(const Outfit& outfit) {
  // Done before the comparison, so a disguise ends even when the new outfit equals the shown one.
  if (!field(ownOutfitField()).isNone()) setField(ownOutfitField(), {});
  if (data_.outfit == outfit) return;
  const Outfit old = std::exchange(data_.outfit, outfit);
  outfitChanged(*this, data_.outfit, old);
}

void Creature::setDirection(Direction direction) {
  // The assignment is an argument of the signal, so the new value is stored before a handler runs.
  // The setters below do the same.
  if (data_.direction != direction) turned(*this, data_.direction = direction);
}

void Creature::setSkull(Skull skull) {
  if (data_.skull != skull) skullChanged(*this, data_.skull = skull);
}

void Creature::setShield(Shield shield) {
  if (data_.shield != shield) shieldChanged(*this, data_.shield = shield);
}

void Creature::setEmblem(Emblem emblem) {
  if (*data_.emblem != emblem) emblemChanged(*this, data_.emblem.value = emblem);
}

void Creature::setCreatureType(CreatureType type) {
  if (data_.type != type) typeChanged(*this, data_.type = type);
}

void Creature::setNpcIcon(NpcIcon icon) {
  if (data_.npcIcon != icon) npcIconChanged(*this, data_.npcIcon = icon);
}

void Creature::setIcon(const CreatureMark& icon) {
  std::vector<CreatureMark>& icons = data_.icons.value;
  if (std::ranges::find(icons, icon) != icons.end()) return;
  // A mark replaces the one with the same icon and category, for instance when its count has
  // changed. Icon 0 removes all marks of the category and is not stored itself.
  std::erase_if(icons, [&](const CreatureMark& old) {
    return old.category == icon.category && (old.icon == icon.icon || icon.icon == 0);
  });
  if (icon.icon != 0) icons.push_back(icon);
  iconsChanged(*this, icon.icon, icon.category, icon.count);
}

bool Creature::isWalking() const { return clockMillis() < start_ + duration_; }

int Creature::stepDuration(Direction direction) const {
  const Tile* square = tile();
  // Reckoned from the ground he stands on now; without a tile the ground speed is 0.
  return qn::stepDuration(data_.speed, square ? square->groundSpeed() : 0, direction);
}

Creature::Offset Creature::walkOffset() const {
  const std::int64_t left = start_ + duration_ - clockMillis();
  // With a duration of 0 nothing is left, so the division below is not reached.
  if (left <= 0) return {};
  // The offset shrinks evenly to zero: from -1 with 100 of 400 ms left, the share is 0.25 and he
  // is drawn at -0.25.
  const double share = std::min(1.0, static_cast<double>(left) / duration_);
  return {from_.x * share, from_.y * share};
}

int Creature::walkPhase() const {
  if (!isWalking()) return 0;
  const ThingType& type = thingType();
  const int phases = type.frames(true).phases;
  // Without a separate walking animation, phase 0 is standing and the others are walking.
  const int first = type.record().walking.value ? 0 : 1;
  // With 3 phases and no separate animation, first is 1: at 0.25 of the step this gives 1 +
  // int(0.5) = 1, at 0.75 it gives 1 + int(1.5) = 2. The clock is read again after isWalking and
  // may have passed the end, so the result is held to the last phase. With a single phase it is 0.
  const double walked = static_cast<double>(clockMillis() - start_) / duration_;
  return std::clamp(first + static_cast<int>(walked * (phases - first)), 0, std::max(phases - 1, 0));
}

void Creature::arrive(const Position& from, int duration) {
  // position_ must already be the new square. Without a direction between the two squares he is
  // there at once.
  const auto direction = stepBetween(from, position_);
  // Set directly, so turned is not signalled for a step.
  if (direction) data_.direction = *direction;
  glideFrom(from, direction ? duration : 0);
}

void Creature::glideFrom(const Position& square, int duration) {
  // Read before the start and duration are overwritten, so that a new step begins where he is
  // drawn now. With -0.25 left, square at x 10 and the drawn position at 11, from_ is -0.25 + 10 -
  // 11 = -1.25, which is still 9.75 on the map.
  const Offset now = walkOffset();
  const Position to = drawnPosition();
  from_ = {now.x + square.x - to.x, now.y + square.y - to.y};
  start_ = clockMillis();
  // The longer axis decides, and an offset of exactly 4 still glides. A duration of 0 makes
  // walkOffset zero whatever from_ holds.
  duration_ = std::max(std::abs(from_.x), std::abs(from_.y)) > kFarthestGlide ? 0 : duration;
}

}  // namespace qn
