/*
 * Times two things done with the mouse in a loaded game: dragging an item across many slots, and
 * opening a menu full of hooked entries. Each benchmark sets up its game before the timed loop and
 * updates the layout inside it, so layout work is part of the result.
 */
#include <benchmark/benchmark.h>

#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/popup_menu.h"
#include "engine/view/item_view.h"
#include "modules/game_interface/game_interface.h"
#include "modules/testing.h"

namespace qn::game_interface {
namespace {

void mouseMoveOfADragOver720Slots(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface"});
  game.play();
  // A bag is 6 * 34 = 204 wide and high, so 5 by 4 of them fill a root of 1020 by 816; 20 bags of
  // 36 slots make the 720.
  constexpr int kSlot = 34, kBag = 6 * kSlot;
  root().setSize({5 * kBag, 4 * kBag});
  for (int i = 0; i < 20; ++i) {
    const Ref<Widget> bag = Widget::create("UIWidget", &loaded<GameInterface>()->rootPanel());
    bag->setRect({i % 5 * kBag, i / 5 * kBag, kBag, kBag});
    for (int j = 0; j < 36; ++j) {
      const auto slot = Widget::create<ItemView>("Item", bag.get());
      slot->setPosition(bag->position() + Point{j % 6 * kSlot, j / 6 * kSlot});
      slot->setItemId(ModuleGame::kSword);
    }
  }
  InputRouter& router = InputRouter::the();
  router.pressMouse({5, 5}, MouseButton::Left);
  // x is 34 + 15 = 49, in the second slot. The drag has to be under way before the loop, or the
  // moves would measure something else.
  router.moveMouse({kSlot + 15, 5});  // out of the slot
  if (!router.draggedWidget()) state.SkipWithError("nothing is dragged");
  int step = 0;
  for (auto _ : state) {
    ++step;  // each move comes to another slot
    // Steps of 37 and 41 are larger than a slot's 34, so column and row both change. The remainder
    // keeps the mouse inside: step 28 gives x = 1036 % 1020 = 16.
    router.moveMouse({step * 37 % (5 * kBag), step * 41 % (4 * kBag)});
    root().updateLayout();
  }
  router.releaseMouse({5, 5}, MouseButton::Left);
  state.SetLabel("limit 0.05 ms");
}
BENCHMARK(mouseMoveOfADragOver720Slots)->Unit(benchmark::kMillisecond);

void menuWith50HookedEntries(benchmark::State& state) {
  ModuleGame game;
  game.load({"game_interface"});
  game.play();
  GameInterface& screen = *loaded<GameInterface>();
  // Spreads the hooks over five categories of ten, added in mixed order, so the menu has to sort
  // them and put in separators.
  for (int i = 0; i < 50; ++i)
    screen.thingMenu().addHook(&screen, {"category " + std::to_string(i % 5), "Entry " + std::to_string(i),
                                         [](const MenuThings&) {}, [](const MenuThings&) { return true; }, "120"});
  for (auto _ : state) {
    CallStack stack;
    screen.createThingMenu({100, 100}, &game.player(), nullptr, &game.player());
    root().updateLayout();
    PopupMenu::closeGameMenu();
  }
  state.SetLabel("limit 1 ms");
}
BENCHMARK(menuWith50HookedEntries)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_interface
