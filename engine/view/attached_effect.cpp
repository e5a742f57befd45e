/*
 * Keeps a catalogue of effects by id and hangs copies of them on things, tiles and other effects.
 * An owner's effects live in an Attachments object in a hidden field of the owner, made when it
 * gets its first one. Outfit changes, server events and scripts all end in attach() and remove(),
 * which signal the handlers, keep the timer that ends an effect, and tell the map to draw the
 * owner anew. The catalogue starts listening at the first call of AttachedEffects::the(), and
 * scripts get the owners' functions from Attachments::publish().
 */
#include "engine/view/attached_effect.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/tile.h"
#include "engine/game/world.h"
#include "engine/view/map_effects.h"
#include "engine/view/phases.h"

namespace qn {
namespace {

Name fieldName() {
  static const Name name(" attachments");  // begins with a blank: no script can set it
  return name;
}

/// Squares cache their pictures, so they must be invalidated.
void tellOwner(Object& owner) {
  // Stays null for a creature, and for an item that lies on no tile; then only the map effects are
  // told.
  Tile* tile = nullptr;
  if (owner.classOf().isA(Tile::type())) tile = static_cast<Tile*>(&owner);
  if (owner.classOf().isA(Item::type())) tile = static_cast<Item&>(owner).tile();
  if (tile) world().tileChanged(*tile);
  MapEffects::the().dressed(owner);
}

/// Wings, aura and effect come and go with the outfit that names them.
void wearEffects(Creature& creature, const Outfit& now, const Outfit& before) {
  const auto idsOf = [](const Outfit& outfit) { return std::array{*outfit.effects, *outfit.wings, *outfit.auras}; };
  const auto worn = idsOf(now), old = idsOf(before);
  for (const int id : old)
    if (id != 0 && std::ranges::count(worn, id) == 0) Attachments::detach(creature, id);
  for (const int id : worn)
    if (id != 0 && std::ranges::count(old, id) == 0)
      Attachments::attach(creature, AttachedEffects::the().effectById(id));
}

/// A member as a property for scripts.
template <auto What>
auto read(AttachedEffect& effect) {
  return effect.*What;
}
template <auto What>
void write(AttachedEffect& effect, std::remove_cvref_t<decltype(std::declval<AttachedEffect>().*What)> value) {
  effect.*What = std::move(value);
}
template <Oscillation AttachedEffect::*What>
void swing(AttachedEffect& effect, double low, double height, std::optional<int> speed) {
  effect.*What = {low, height, std::max(speed.value_or(1000), 0)};
}

}  // namespace

// Id and name have no setter, so scripts can only read them; the catalogue gives them on
// registration.
Class& AttachedEffect::type() {
  using E = AttachedEffect;
  static Class c =
      Class::of<E>("AttachedEffect", Object::type())
          .property("id", &E::id)
          .property("name", &E::name)
          .property("speed", read<&E::speed>, write<&E::speed>)
          .property("drawOnUI", read<&E::isDrawnOnUi>, write<&E::isDrawnOnUi>)
          .property("shader", read<&E::shader>, write<&E::shader>)
          .property("opacity", read<&E::opacity>, write<&E::opacity>)
          .operation("setLight",
                     [](E& effect, int color, int intensity) {
                       // Scripts pass the colour first, but the light holds the intensity first.
                       // The casts keep the low 8 bits only, so 256 becomes 0.
                       effect.light = {static_cast<std::uint8_t>(intensity), static_cast<std::uint8_t>(color)};
                     })
          .property("followOwner", read<&E::followsOwner>, write<&E::followsOwner>)
          .property("drawOrder", read<&E::drawOrder>, write<&E::drawOrder>)
          .operation("setBounce", swing<&E::bounce>)
          .operation("setPulse", swing<&E::pulse>)
          .operation("setFade",
                     [](E& effect, double start, double end, std::optional<int> speed) {
                       // Stored as a start and a difference: fading from 1 to 0.25 is kept as 1
                       // and -0.75.
                       effect.fade = {start, end - start, std::max(speed.value_or(1000), 0)};
                     })
          .property("duration", read<&E::duration>, write<&E::duration>)
          .property("loop", read<&E::loops>, write<&E::loops>)
          .property("permanent", read<&E::isPermanent>, write<&E::isPermanent>)
          .property("transform", read<&E::isTransform>, write<&E::isTransform>)
          .property("hideOwner", read<&E::hidesOwner>, write<&E::hidesOwner>)
          .operation("setSize",
                     [](E& effect, int width, int height) {
                       effect.size = {width, height};
                     })
          .operation("disableWalkAnimation", [](E& effect) { effect.disablesWalkAnimation = true; })
          .operation("setOffset", [](E& effect, int x, int y) { effect.placement.setOffset(x, y); })
          .operation("setOnTop", [](E& effect, bool on) { effect.placement.setOnTop(on); })
          .operation("setOnTopByDirection", [](E& effect, Direction direction,
                                               bool on) { effect.placement.setOnTopByDirection(direction, on); })
          .operation("setDirectionOffset",
                     [](E& effect, Direction direction, int x, int y, bool onTop) {
                       effect.placement.setDirectionOffset(direction, x, y, onTop);
                     })
          .operation("move",
                     [](E& effect, int fromX, int fromY, int toX, int toY) {
                       effect.flight = {{fromX, fromY}, {toX, toY}};
                     })
          .operation("copy", &E::copy)
          .signal(&E::attached)
          .signal(&E::detached);
  return c;
}

// Members are copied one by one, so a new one has to be added here or copies lose it. The start
// time and the end timer are left out because attach() sets them for each owner; handlers
// connected to the signals are not taken over either.
Ref<AttachedEffect> AttachedEffect::copy() const {
  Ref<AttachedEffect> copy = make<AttachedEffect>();
  copy->id_ = id_, copy->name_ = name_, copy->image_ = image_, copy->look_ = look_;
  copy->speed = speed, copy->shader = shader, copy->opacity = opacity, copy->light = light;
  copy->isDrawnOnUi = isDrawnOnUi, copy->followsOwner = followsOwner, copy->isPermanent = isPermanent;
  copy->hidesOwner = hidesOwner, copy->disablesWalkAnimation = disablesWalkAnimation, copy->isTransform = isTransform;
  copy->drawOrder = drawOrder, copy->bounce = bounce, copy->pulse = pulse, copy->fade = fade;
  copy->duration = duration, copy->loops = loops, copy->size = size, copy->placement = placement;
  copy->flight = flight;
  return copy;
}

// The catalogue

Class& AttachedEffects::type() {
  static Class c = Class::of<AttachedEffects>("AttachedEffects", Object::type())
                       .nameSpace()
                       .operation("registerByThing", &AttachedEffects::registerByThing)
                       .operation("registerByImage", &AttachedEffects::registerByImage)
                       .operation("getById", &AttachedEffects::effectById)
                       .operation("create", &AttachedEffects::effectOfThing)
                       .operation("clear", &AttachedEffects::clear);
  return c;
}

AttachedEffects& AttachedEffects::the() {
  // Built once, with its connections. The lambda has to use its local effects, as calling the() in
  // here would enter the initialization of this static again.
  static const Ref<AttachedEffects> effects = [] {
    Ref<AttachedEffects> effects = make<AttachedEffects>();
    connectEvery(effects.get(), &Creature::outfitChanged, wearEffects);
    // The server attaches too.
    connect(effects.get(), Session::heard<event::AttachEffect>(), [e = effects.get()](const event::AttachEffect& told) {
      Creature* creature = world().creature(told.creature);
      // Either may be missing: a creature the world does not find, or an id that was not
      // registered.
      if (const Ref<AttachedEffect> effect = e->effectById(told.effectId); creature && effect)
        Attachments::attach(*creature, effect);
    });
    connect(effects.get(), Session::heard<event::DetachEffect>(), [](const event::DetachEffect& told) {
      // Also one that is out of sight: it would still wear the effect when it comes back.
      if (Creature* creature = world().knownCreature(told.creature)) Attachments::detach(*creature, told.effectId);
    });
    return effects;
  }();
  return *effects;
}

// Returns the catalogue's own object and not a copy, so what a script sets on it afterwards shows
// in later copies. An id used again replaces the earlier entry, while copies already attached stay
// as they are. If the thing is refused, the old entry remains.
Ref<AttachedEffect> AttachedEffects::registerByThing(int id, const std::string& name, int thingId,
                                                     ThingCategory category) {
  const Ref<AttachedEffect> effect = effectOfThing(thingId, category);
  if (!effect) return nullptr;
  effect->id_ = id;
  effect->name_ = name;
  return effects_[id] = effect;
}

Ref<AttachedEffect> AttachedEffects::effectOfThing(int thingId, ThingCategory category) const {
  // The id is stored in 16 bits, so 65536 would otherwise turn into 0.
  if (thingId < 0 || thingId > 0xFFFF || category > ThingCategory::Missile) return nullptr;
  const Ref<AttachedEffect> effect = make<AttachedEffect>();
  effect->look_ = {.id = static_cast<std::uint16_t>(thingId), .category = category};
  return effect;
}

// An empty path is refused before the catalogue is touched. As above, the caller gets the
// catalogue's own object.
Ref<AttachedEffect> AttachedEffects::registerByImage(int id, const std::string& name, const std::string& path) {
  if (path.empty()) return nullptr;
  Ref<AttachedEffect>& effect = effects_[id] = make<AttachedEffect>();
  effect->id_ = id;
  effect->name_ = name;
  effect->image_ = path;
  return effect;
}

// Hands out a new copy each time, since start time and end timer are part of the effect and one
// object could not serve two owners. An unknown id gives null.
Ref<AttachedEffect> AttachedEffects::effectById(int id) const {
  const auto found = effects_.find(id);
  return found == effects_.end() ? nullptr : found->second->copy();
}

// Owners

const Attachments* Attachments::find(const Object& owner) {
  return static_cast<const Attachments*>(owner.field(fieldName()).object());
}

void Attachments::attach(Object& owner, const Ref<AttachedEffect>& effect) {
  if (!effect) return;
  CallStack stack;
  // An owner wears an id once, so the new effect replaces the old, whose detached signal comes
  // first. Effects with id 0 may pile up, and an owner that is an effect itself may carry the same
  // id several times.
  if (effect->id_ != 0 && !owner.classOf().isA(AttachedEffect::type())) detach(owner, effect->id_);
  if (!find(owner)) owner.setField(fieldName(), Value(Ref<Object>(make<Attachments>())));
  // The reference keeps the list alive while the handlers below run.
  const Ref<Attachments> all = const_cast<Attachments*>(find(owner));
  all->effects_.push_back(effect);
  effect->start_ = clockMillis();
  // Handlers set it up for this owner, or take it away again.
  effect->attached(*effect, owner);
  // A handler has removed it again, so it must not get a timer that nothing would cancel.
  if (std::ranges::find(all->effects_, effect) == all->effects_.end()) return;
  // Sorted after the handlers, which may still set the draw order. Equal orders stay as they were
  // attached.
  std::ranges::stable_sort(all->effects_, {}, [](const auto& e) { return e->drawOrder; });
  // Loops overrule the duration if the thing's type is found: phases of 800 ms in all, 3 loops and
  // speed 2 give 1200 ms. The lower bound of 0.01 prevents a division by zero. A length of 0 means
  // that the effect stays until it is removed.
  int length = effect->duration;
  if (effect->loops > 0)
    if (const ThingType* type = ThingTypes::the().thingType(effect->look_.id, effect->look_.category))
      length = static_cast<int>(durationOf(type->frames(), AttachedEffect::kDefaultPhaseMs) * effect->loops /
                                std::max(effect->speed, 0.01));
  if (length > 0)
    effect->end_ = scheduleEvent(
        effect.get(),
        [owner = Weak<Object>(&owner), ending = effect.get()] {
          if (owner) remove(*owner.get(), ending);
        },
        length);
  tellOwner(owner);
}

// Takes off the first effect with this id and tells whether there was one.
bool Attachments::detach(Object& owner, int id) {
  auto* all = const_cast<Attachments*>(find(owner));
  if (!all) return false;
  const auto found = std::ranges::find(all->effects_, id, [](const auto& e) { return e->id_; });
  if (found == all->effects_.end()) return false;
  remove(owner, *found);
  return true;
}

// The owner must have its Attachments already, as find() is not checked here. The effect comes by
// value, so it outlives its place in the list. It is erased before the signal: a handler that
// removes it again finds nothing, and detached is sent once.
void Attachments::remove(Object& owner, Ref<AttachedEffect> effect) {
  if (std::erase(const_cast<Attachments*>(find(owner))->effects_, effect) == 0) return;
  CallStack stack;
  // Otherwise the old timer could end the effect early after it has been attached again.
  if (effect->end_) effect->end_->cancel();
  effect->detached(*effect, owner);
  tellOwner(owner);
}

void Attachments::clear(Object& owner) {
  const Attachments* all = find(owner);
  if (!all) return;
  // What a handler attaches meanwhile stays.
  for (const Ref<AttachedEffect>& effect : std::vector(all->effects_)) remove(owner, effect);
}

// Sets the functions as fields of the classes, so that they work on the objects of each. Effects
// are among the owners and can carry effects themselves.
void Attachments::publish() {
  const auto list = [](Object& owner) {
    return find(owner) ? find(owner)->effects() : std::vector<Ref<AttachedEffect>>();
  };
  // Gives the attached effect itself and not a copy, so changes by a script show on this owner;
  // null if none has the id.
  const auto one = [](Object& owner, int id) -> Ref<AttachedEffect> {
    if (const Attachments* all = find(owner))
      for (const auto& effect : all->effects_)
        if (effect->id_ == id) return effect;
    return nullptr;
  };
  for (Class* type : {&Thing::type(), &Tile::type(), &AttachedEffect::type()}) {
    type->setField("attachEffect",
                   toCallable([](Object& owner, Ref<AttachedEffect> effect) { attach(owner, effect); }));
    type->setField("detachEffect", toCallable([](Object& owner, int id) { return detach(owner, id); }));
    type->setField("clearAttachedEffects", toCallable([](Object& owner) { clear(owner); }));
    type->setField("getAttachedEffects", toCallable(list));
    type->setField("getAttachedEffectById", toCallable(one));
  }
  // Needs only the tile's position: the effect is shown at that place and not attached to the
  // tile.
  Tile::type().setField("showEffect",
                        toCallable([](Tile& tile, int id) { MapEffects::the().showEffect(tile.position(), id); }));
}

}  // namespace qn
