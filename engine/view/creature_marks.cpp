#include "engine/view/creature_marks.h"

#include "engine/view/passing.h"

namespace qn {
namespace {

Name fieldName() {
  static const Name name("mapMarks");
  return name;
}

template <class F>
void operation(const char* name, F function) {
  Creature::type().setField(name, toCallable(std::move(function)));
}

}  // namespace

const CreatureMarks* CreatureMarks::find(const Creature& creature) {
  return static_cast<const CreatureMarks*>(creature.field(fieldName()).object());
}

CreatureMarks& CreatureMarks::change(Creature& creature) {
  // Who left the map and comes back has none of them.
  static const Ref<Slot> forgetting [[maybe_unused]] =
      connectEvery(nullptr, &Creature::disappeared, [](Creature& gone) { gone.setField(fieldName(), {}); });
  if (!find(creature)) creature.setField(fieldName(), Value(Ref<Object>(make<CreatureMarks>())));
  Passing::the().shown();
  return const_cast<CreatureMarks&>(*find(creature));
}

void CreatureMarks::publish() {
  operation("setText", [](Creature& creature, std::string text) { change(creature).text = std::move(text); });
  operation("clearText", [](Creature& creature) { change(creature).text.clear(); });
  operation("getText", [](Creature& creature) { return find(creature) ? find(creature)->text : std::string(); });
  operation("showStaticSquare", [](Creature& creature, Color color) { change(creature).frame = color; });
  operation("hideStaticSquare", [](Creature& creature) { change(creature).frame.reset(); });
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
  operation("setOutfitColorsDrawn", [](Creature& creature, bool on) { change(creature).areOutfitColorsDrawn = on; });
}

}  // namespace qn
