/*
 * Measures the action bars with every slot filled: the first start of a game, a change of hotkey
 * set, single server messages, and reading and writing a store of twenty sets. fillSet() supplies
 * the content, FullBars the running game around it, and storeOf20Sets() a saved store without that
 * game. The limits are only labels in the output; no benchmark fails on them.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/combat.h"
#include "modules/game_actionbar/action_bars.h"
#include "modules/game_actionbar/store.h"
#include "modules/testing.h"

namespace qn::game_actionbar {
namespace {

/// Spells, items and a few multi-actions, with keys on the first bars.
void fillSet(Store& store) {
  // Must not be empty, as its size is the divisor that picks the spell of each slot.
  const std::vector<Spell>& spells = defaultSpellProfile().spells;
  for (int i = 0; i < kBars * kSlots; ++i) {
    // Counts through all bars in turn: 51 is slot 2 of bar 2. As 51 is divisible by 3 it gets the
    // item, and as it ends in 1 it is also made a multi-action.
    const SlotId id{i / kSlots + 1, i % kSlots + 1};
    const Action spell = Action::ofText(spells[i * 7 % spells.size()].words, true);
    const Action item = Action::ofItem(UseType::UseOnYourself, ModuleGame::kCoin);
    store.assign({id}, i % 3 == 0 ? item : spell);
    if (i % 10 == 1 && store.convertToMulti(id)) store.assign({id, 2}, item);
    // Slot 3 of bar 2 gets "Shift+F3", so 36 slots have a key.
    if (id.bar <= 3 && id.slot <= 12)
      store.setKey(id, std::array{"F", "Shift+F", "Ctrl+F"}[id.bar - 1] + std::to_string(id.slot), ChatMode::On);
  }
}

/// All nine bars, full, in a large window.
struct FullBars : ModuleGame {
  // The bars are switched on and the set is filled before play(), so the game starts with all of
  // its content in place.
  FullBars() {
    load({"game_interface", "game_actionbar"});
    root().setSize({1920, 1080});
    for (int bar = 1; bar <= kBars; ++bar) setBarShown(bar, true);
    fillSet(store());
    play(1525);
    server(event::VocationChange{Vocation::Sorcerer});
    server(event::LevelChange{100});
  }
  static Store& store() { return loaded<ActionBars>()->store(); }
};

// Bars outlive a game, so only unloading the module makes the next start a first one. This happens
// while the clock stands; what is timed is the pass after loading and the layout.
void firstGameStartWith450Slots(benchmark::State& state) {
  FullBars game;
  for (auto _ : state) {
    state.PauseTiming();
    ModuleLoader::the().unload("game_actionbar");
    game.pass(1);
    game.load({"game_actionbar"});
    state.ResumeTiming();
    game.pass(1);
    root().updateLayout();
  }
  state.SetLabel("limit 15 ms");
}
BENCHMARK(firstGameStartWith450Slots)->Unit(benchmark::kMillisecond);

// The first turn selects "Copy", the next "Druid" and so on, so that each one is a real change.
// The time includes saving, which selectHotkeySet() does at once.
void changeOfSetWith450Slots(benchmark::State& state) {
  FullBars game;
  loaded<ActionBars>()->createHotkeySet("Copy", "Druid");
  for (int turn = 0; auto _ : state) {
    loaded<ActionBars>()->selectHotkeySet(++turn % 2 ? "Copy" : "Druid");
    root().updateLayout();
  }
  state.SetLabel("limit 15 ms");
}
BENCHMARK(changeOfSetWith450Slots)->Unit(benchmark::kMillisecond);

// make gets 1 and 0 in turn, so that no message repeats the one before. For mana this means 2000
// of 2000, then 0.
template <class Make>
void messageWith450Slots(benchmark::State& state, Make make) {
  FullBars game;
  for (std::uint32_t turn = 0; auto _ : state) {
    game.server(make(++turn % 2));
    root().updateLayout();
  }
  state.SetLabel("limit 0.2 ms");
}
BENCHMARK_CAPTURE(messageWith450Slots, mana, [](std::uint32_t odd) {
  return event::ManaChange{odd * 2000, 2000};
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(messageWith450Slots, cooldown, [](std::uint32_t odd) {
  return event::SpellGroupCooldown{1, 2000 + odd};
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(messageWith450Slots, carried, [](std::uint32_t odd) {
  return event::UpdateInventoryItems{{{ModuleGame::kCoin, 0, odd}}};
})->Unit(benchmark::kMillisecond);

// The nineteen copies and "Druid" itself make twenty. They are saved because the reading benchmark
// makes new stores, which see only what was written.
Ref<Store> storeOf20Sets() {
  const auto store = make<Store>();
  fillSet(*store);
  for (const char* name : {"Knight", "Paladin", "Sorcerer", "Monk"}) store->removeHotkeySet(name);
  for (int i = 1; i < 20; ++i) store->createHotkeySet(std::to_string(i), "Druid");
  store->saveData();
  return store;
}

void readingAStoreOf20Sets(benchmark::State& state) {
  ModuleGame game;
  storeOf20Sets();
  for (auto _ : state) benchmark::DoNotOptimize(make<Store>()->content({1, 1}));
  state.SetLabel("limit 30 ms");
}
BENCHMARK(readingAStoreOf20Sets)->Unit(benchmark::kMillisecond);

// The text is "1", "2" and so on, so there is a new change to write each time.
void writingAStoreOf20Sets(benchmark::State& state) {
  ModuleGame game;
  const Ref<Store> store = storeOf20Sets();
  for (int turn = 0; auto _ : state) {
    store->assign({{1, 1}}, Action::ofText(std::to_string(++turn), true));
    store->saveData();
  }
  state.SetLabel("limit 30 ms");
}
BENCHMARK(writingAStoreOf20Sets)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_actionbar
