/*
 * Keeps the marks of a creature in a hidden field of the creature itself, made when something is
 * first set. Script operations and two server events write through change(), which also has the
 * map drawn anew; readers go through find(), which makes nothing. Text, frame and mark are dropped
 * when the creature disappears, while the other marks stay with it.
 */
#include "engine/view/creature_marks.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/messages/timed_square.h"
#include "engine/view/map_effects.h"
#include "engine/view/visible_floors.h"

namespace qn {
namespace {

constexpr std::int64_t kTimedSquareMs = 1000;

Name fieldName() {
  static const Name name(" mapMarks");  // begins with a blank: no script can set it
  return name;
}

// Puts the function on the class and not on one creature, so all have it. The creature it is
// called on comes as the first argument.
template <class F>
void operation(const char* name, F function) {
  Creature::type().setField(name, toCallable(std::move(function)));
}

}  // namespace

// Destroyed and not just let go of, so that the widget does not outlive the creature's marks where
// something else still refers to it.
CreatureMarks::~CreatureMarks() {
  if (information) information->destroy();
}

const CreatureMarks* CreatureMarks::find(const Creature& creature) {
  // The cast is unchecked. It relies on change() being what fills this field, and with
  // CreatureMarks.
  return static_cast<const CreatureMarks*>(creature.field(fieldName()).object());
}

CreatureMarks& CreatureMarks::change(Creature& creature) {
  // Runs once, at the first change of any creature, and connects one listener for all of them. The
  // slot is kept in a static, so the connection lasts.
  static const Ref<Slot> forgetting [[maybe_unused]] = [] {
    const CodeOwnerScope nobody(nullptr);  // not with the module that is the first to mark somebody
    return connectEvery(nullptr, &Creature::disappeared, [](Creature& gone) {
      // Without this check change() would make marks for each creature that leaves, though it
      // never had any.
      if (!find(gone)) return;
      CreatureMarks& marks = change(gone);
      marks.text.clear();
      marks.frame.reset();
      marks.mark.reset();
    });
  }();
  if (!find(creature)) creature.setField(fieldName(), Value(Ref<Object>(make<CreatureMarks>())));
  // Told before the caller has written anything. The reference is meant for writing at once; a
  // later write through a kept one would tell nobody.
  MapEffects::the().dressed(creature);
  return const_cast<CreatureMarks&>(*find(creature));
}

// Operations that read use find() and give an empty value where there are no marks, so asking
// neither creates marks nor causes a redraw.
void CreatureMarks::publish() {
  operation("setText", [](Creature& creature, std::string text) { change(creature).text = std::move(text); });
  operation("clearText", [](Creature& creature) { change(creature).text.clear(); });
  operation("getText", [](Creature& creature) { return find(creature) ? find(creature)->text : std::string(); });
  operation("showStaticSquare", [](Creature& creature, Color color) { change(creature).frame = color; });
  operation("hideStaticSquare", [](Creature& creature) { change(creature).frame.reset(); });
  operation("showsTimedSquare",
            [](Creature& creature) { return find(creature) && find(creature)->timedSquareUntil > clockMillis(); });
  operation("mark", [](Creature& creature, Color color) { change(creature).mark = color; });
  operation("clearMark", [](Creature& creature) { change(creature).mark.reset(); });
  operation("setOutfitShader",
            [](Creature& creature, std::string name) { change(creature).outfitShader = std::move(name); });
  operation("setMountShader",
            [](Creature& creature, std::string name) { change(creature).mountShader = std::move(name); });
  operation("setNameShader",
            [](Creature& creature, std::string name) { change(creature).nameShader = std::move(name); });
  operation("getNameShader",
            [](Creature& creature) { return find(creature) ? find(creature)->nameShader : std::string(); });
  // The speed is 1000 where a script gives none, and a negative one becomes 0.
  operation("setBounce", [](Creature& creature, double low, double height, std::optional<int> speed) {
    change(creature).bounce = {low, height, std::max(speed.value_or(1000), 0)};
  });
  operation("setInformationWidget", [](Creature& creature, Widget* widget) { change(creature).information = widget; });
  operation("getInformationWidget",
            [](Creature& creature) { return find(creature) ? find(creature)->information.get() : nullptr; });
  // Without a character there is no view to judge by, and the answer is false.
  operation("isCovered", [](Creature& creature) {
    const LocalPlayer* character = world().character();
    return character && isUnderRoof(world(), creature.position(), highestVisibleFloor(world(), character->position()));
  });
  operation("setOutfitColorsDrawn", [](Creature& creature, bool on) { change(creature).areOutfitColorsDrawn = on; });
  connect(nullptr, Session::heard<event::CreatureShader>(), [](const event::CreatureShader& told) {
    if (Creature* creature = world().creature(told.creature)) change(*creature).outfitShader = told.name;
  });
  // Each event sets the end anew: one at 5000 lasts until 6000, another at 5400 moves that to
  // 6400. Creatures the world does not know are passed over.
  connect(nullptr, Session::heard<event::TimedSquare>(), [](const event::TimedSquare& told) {
    if (Creature* creature = world().creature(told.creature))
      change(*creature).timedSquareUntil = clockMillis() + kTimedSquareMs;
  });
}

}  // namespace qn
