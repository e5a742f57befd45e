/*
 * Keeps registered paperdolls by id and hands out copies of them for creatures to wear. What a
 * creature wears is a list in its CreatureMarks, which attach and detach keep free of double ids
 * while they emit the doll's signals; attach also sorts it by priority. Scripts get there through
 * the fields that publish sets on the Creature class. The server's event goes through dress, which
 * changes just the difference, and an id must be registered before dress can put it on.
 */
#include "engine/view/paperdoll.h"

#include <algorithm>

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/outfits.h"
#include "engine/view/creature_marks.h"

namespace qn {
namespace {

// Getter and setter for one member of the settings, picked at compile time by its pointer, so that
// the plain properties below need no accessors of their own.
template <auto What>
auto read(Paperdoll& doll) {
  return doll.settings.*What;
}
template <auto What>
void write(Paperdoll& doll, std::remove_cvref_t<decltype(std::declval<Paperdoll::Settings>().*What)> value) {
  doll.settings.*What = std::move(value);
}

}  // namespace

Class& Paperdoll::type() {
  using P = Paperdoll;
  using S = Paperdoll::Settings;
  // Here reset gives the settings their defaults but leaves the speed, which lies outside them.
  static Class c =
      Class::of<P>("Paperdoll", Object::type())
          .property("id", &P::id)
          .operation("canDrawOnUI", &P::canDrawOnUi)
          .operation("copy", &P::copy)
          .property(
              "speed", [](P& doll) { return doll.speed; }, [](P& doll, double speed) { doll.speed = speed; })
          .operation("reset", &P::reset)
          .property("drawOnUI", read<&S::isDrawnOnUi>, write<&S::isDrawnOnUi>)
          .property("shader", read<&S::shader>, write<&S::shader>)
          .property("priority", read<&S::priority>, write<&S::priority>)
          .property("opacity", read<&S::opacity>, write<&S::opacity>)
          .property("onlyAddon", read<&S::isOnlyAddon>, write<&S::isOnlyAddon>)
          .property("addon", read<&S::addon>, write<&S::addon>)
          .property("sizeFactor", read<&S::sizeFactor>, write<&S::sizeFactor>)
          .operation("setColor",
                     [](P& doll, int color) {
                       S& s = doll.settings;
                       s.head = s.body = s.legs = s.feet = color;
                     })
          .property("headColor", read<&S::head>, write<&S::head>)
          .property("bodyColor", read<&S::body>, write<&S::body>)
          .property("legsColor", read<&S::legs>, write<&S::legs>)
          .property("feetColor", read<&S::feet>, write<&S::feet>)
          .property("useMountPattern", read<&S::usesMountPattern>, write<&S::usesMountPattern>)
          .property("showOnMount", read<&S::showsOnMount>, write<&S::showsOnMount>)
          .operation("setOffset", [](P& doll, int x, int y) { doll.settings.onFoot.setOffset(x, y); })
          .operation("setOnTop",
                     [](P& doll, bool on) {
                       doll.settings.onFoot.setOnTop(on);
                       doll.settings.onMount.setOnTop(on);
                     })
          .operation("setOnTopByDirection", [](P& doll, Direction direction,
                                               bool on) { doll.settings.onFoot.setOnTopByDirection(direction, on); })
          .operation("setDirectionOffset",
                     [](P& doll, Direction direction, int x, int y, bool onTop) {
                       doll.settings.onFoot.setDirectionOffset(direction, x, y, onTop);
                     })
          .operation("setMountOffset", [](P& doll, int x, int y) { doll.settings.onMount.setOffset(x, y); })
          .operation(
              "setMountOnTopByDirection",
              [](P& doll, Direction direction, bool on) { doll.settings.onMount.setOnTopByDirection(direction, on); })
          .operation("setMountDirectionOffset",
                     [](P& doll, Direction direction, int x, int y, bool onTop) {
                       doll.settings.onMount.setDirectionOffset(direction, x, y, onTop);
                     })
          .signal(&P::attached)
          .signal(&P::detached);
  return c;
}

// The settings are held by value, so changing the copy leaves this one alone. Handlers connected
// to this one's signals are not carried over.
Ref<Paperdoll> Paperdoll::copy() const {
  Ref<Paperdoll> copy = make<Paperdoll>();
  copy->id_ = id_;
  copy->lookType_ = lookType_;
  copy->speed = speed;
  copy->settings = settings;
  return copy;
}

Class& Paperdolls::type() {
  static Class c = Class::of<Paperdolls>("Paperdolls", Object::type())
                       .nameSpace()
                       .operation("register", &Paperdolls::registerPaperdoll)
                       .operation("getById", &Paperdolls::paperdollById)
                       .operation("clear", &Paperdolls::clear);
  return c;
}

Paperdolls& Paperdolls::the() {
  static const Ref<Paperdolls> dolls = make<Paperdolls>();
  return *dolls;
}

// A look type must fit 16 bits: 65535 passes, 65536 gives none. The same id again replaces the
// entry, while creatures keep the dolls that they already wear.
Ref<Paperdoll> Paperdolls::registerPaperdoll(int id, int lookType) {
  if (lookType < 0 || lookType > 0xFFFF) return nullptr;
  Ref<Paperdoll>& doll = dolls_[id] = make<Paperdoll>();
  doll->id_ = id;
  doll->lookType_ = lookType;
  return doll;
}

Ref<Paperdoll> Paperdolls::paperdollById(int id) const {
  const auto found = dolls_.find(id);
  return found == dolls_.end() ? nullptr : found->second->copy();
}

// Taking off the same id first keeps ids unique on the creature. A null doll, as paperdollById
// gives for an unknown id, changes nothing.
void Paperdolls::attach(Creature& creature, const Ref<Paperdoll>& doll) {
  if (!doll) return;
  CallStack stack;
  detach(creature, doll->id());
  CreatureMarks::change(creature).paperdolls.push_back(doll);
  // Handlers set it up for this creature.
  doll->attached(*doll, creature);
  // Sorted after the handlers, as they may set the priority; a later change waits for the next
  // attach. Equal priorities keep their order: a new 0 beside 0 and 5 lands between them.
  std::ranges::stable_sort(CreatureMarks::change(creature).paperdolls, {},
                           [](const auto& d) { return d->settings.priority; });
}

bool Paperdolls::detach(Creature& creature, int id) {
  if (!CreatureMarks::find(creature)) return false;
  auto& dolls = CreatureMarks::change(creature).paperdolls;
  const auto found = std::ranges::find(dolls, id, [](const auto& doll) { return doll->id(); });
  if (found == dolls.end()) return false;
  CallStack stack;
  // This reference keeps the doll alive once it is erased, for handlers run when it has already
  // left the list.
  const Ref<Paperdoll> doll = *found;
  dolls.erase(found);
  doll->detached(*doll, creature);
  return true;
}

void Paperdolls::dress(Creature& creature, const std::vector<std::uint16_t>& ids) {
  // Loops over a copy of the list, since detach erases from the real one. A creature that wears 1
  // and 2 and is told 2 and 3 loses 1, keeps 2 and gets a copy of 3.
  for (const Ref<Paperdoll>& doll : std::vector(of(creature)))
    if (std::ranges::count(ids, doll->id()) == 0) detach(creature, doll->id());
  for (const int id : ids)
    if (std::ranges::count(of(creature), id, [](const auto& doll) { return doll->id(); }) == 0)
      attach(creature, the().paperdollById(id));
}

const std::vector<Ref<Paperdoll>>& Paperdolls::of(const Creature& creature) {
  // Creatures without marks share this empty list, so that a reference can be returned for them
  // too.
  static const std::vector<Ref<Paperdoll>> none;
  const CreatureMarks* marks = CreatureMarks::find(creature);
  return marks ? marks->paperdolls : none;
}

void Paperdolls::publish() {
  Class& type = Creature::type();
  type.setField("attachPaperdoll", toCallable([](Creature& creature, Ref<Paperdoll> doll) { attach(creature, doll); }));
  type.setField("detachPaperdoll", toCallable([](Creature& creature, int id) { return detach(creature, id); }));
  type.setField("getPaperdolls", toCallable([](Creature& creature) { return of(creature); }));
  // News of a creature that the world does not know is dropped.
  connect(&the(), Session::heard<event::CreaturePaperdolls>(), [](const event::CreaturePaperdolls& told) {
    if (Creature* creature = world().creature(told.creature)) dress(*creature, told.ids);
  });
}

}  // namespace qn
