/*
 * Draws a monk's health as an arc, with five harmony lights and a serenity light in the same
 * frame. The constructor creates the harmony lights; afterwards all lights are switched by
 * opacity, 0 or 1.
 */
#include "modules/game_healthcircle/monk_arc.h"

#include "engine/base/log.h"
#include "engine/view/creature_plate.h"

namespace qn::game_healthcircle {

namespace {
constexpr int kSlots = 5;
constexpr int kDarkestHealth = 4;  // percent; below it his colour stays
}  // namespace

MonkArc::MonkArc(Widget& frame) : health_(frame) {
  for (int number = 1; number <= kSlots; ++number) {
    Widget& slot = *slots_.emplace_back(Widget::createNeeded("MonkHarmonySlot", &frame));
    slot.setId(fmt::format("harmony{}", number));
    slot.change(&ComputedStyle::image,
                Image::load(fmt::format("/images/game/healthcircle/left/default-slot-{}-monk", number)));
  }
  // The slots must exist by now, since showHarmony() indexes all five.
  showHarmony(0);
  showSerenity(false);
}

void MonkArc::showHealth(int percent) {
  health_.fill(percent);
  health_.setColor(healthColor(std::max(percent, kDarkestHealth)));
}

void MonkArc::showHarmony(double harmony) {
  // A harmony of 2.5 lights the first two; the third waits for 3.
  for (int i = 0; i < kSlots; ++i) slots_[i]->change(&ComputedStyle::opacity, i + 1 <= harmony ? 1 : 0);
}

void MonkArc::showSerenity(bool isSerene) {
  health_.frame().find("serene").change(&ComputedStyle::opacity, isSerene ? 1 : 0);
}

}  // namespace qn::game_healthcircle
