/*
 * Measures the item tab, the item summary and the price lookup against a market of 6,000 made-up
 * item types. Each benchmark builds its own LargeMarket, prepares the window outside the timed
 * loop and then repeats one action of the player. Those that touch the window end a round with
 * frame(), so painting is part of the time. The labels state the limit for one round; nothing here
 * enforces it.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/character.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/testing.h"

namespace qn::game_cyclopedia {
namespace {

constexpr std::uint16_t kFirstId = 1000, kTypes = 6000;

/// A sixth of its items are weapons.
struct LargeMarket : ModuleGame {
  LargeMarket() {
    load({"game_interface", "game_mainpanel", "game_cyclopedia"});
    play(1525);
    Definitions definitions;
    for (std::uint16_t i = 0; i < kTypes; ++i) {
      // 7919 and 6000 share no factor, so every number from 0 to 5999 occurs once and the names
      // come unsorted: item 7 is "Fine ware of the kind 1433".
      const std::string name = fmt::format("{} ware of the kind {}", i % 2 ? "Fine" : "Plain", i * 7919 % kTypes);
      const auto category = static_cast<std::uint16_t>(i % 6 == 0 ? 17 + i % 5 : 1 + i % 15);
      definitions.things[0].push_back({.id = static_cast<std::uint16_t>(kFirstId + i),
                                       .name = name,
                                       .attributes = {ThingAttribute::Market},
                                       .market = MarketData{category, name}});
    }
    ThingTypes::the().setDefinitions(std::move(definitions));
  }
  static Cyclopedia& cyclopedia() { return *loaded<Cyclopedia>(); }
  static Widget& find(std::string_view id) { return cyclopedia().ui().find(id); }
  void frame() {
    benchmark::DoNotOptimize(Interface::the().paint().size());
    pass(1);
    sent();
  }
};

void cyclopediaOpensItems(benchmark::State& state) {
  LargeMarket game;
  for (auto _ : state) {
    // Hiding first makes every round open the tab from a closed window.
    game.cyclopedia().hide();
    game.cyclopedia().show("items");
    game.frame();
  }
  state.SetLabel("limit 10 ms");
}
BENCHMARK(cyclopediaOpensItems)->Unit(benchmark::kMillisecond);

void cyclopediaKeyInItemSearch(benchmark::State& state) {
  LargeMarket game;
  game.cyclopedia().show("items");
  for (int n = 0; auto _ : state) {
    // The text alternates, so each round is a real change; either word matches half of the names.
    game.find("SearchEdit").setText(++n % 2 ? "fine" : "plain");
    game.frame();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(cyclopediaKeyInItemSearch)->Unit(benchmark::kMillisecond);

void cyclopediaListsAllWeapons(benchmark::State& state) {
  LargeMarket game;
  game.cyclopedia().show("items");
  auto& categories = game.cyclopedia().ui().find<ListView>("CategoryList");
  for (auto _ : state) {
    // The row is still selected from the round before, so the selection is cleared to make
    // choosing it a change again.
    categories.select({});
    categories.select(categories.count() - 1);
    game.frame();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(cyclopediaListsAllWeapons)->Unit(benchmark::kMillisecond);

void cyclopediaItemValue(benchmark::State& state) {
  LargeMarket game;
  ItemValues& values = game.cyclopedia().items();
  for (std::uint16_t i = 0; i < kTypes; ++i) {
    // Five equal sales give the search for the best price something to walk through. Every
    // twentieth item, 300 in all, has an own price instead, so both ways to a value are timed.
    ThingTypes::the().thingType(kFirstId + i)->setNpcSales(std::vector<NpcSale>(5, {"Hild", "Town", 9, i}));
    if (i % 20 == 0) values.setOwnPrice(kFirstId + i, i);
  }
  for (int n = 0; auto _ : state) benchmark::DoNotOptimize(values.getCurrentItemValue(kFirstId + ++n % kTypes));
  state.SetLabel("limit 200 ns");
}
BENCHMARK(cyclopediaItemValue);

void cyclopediaKeyInItemSummary(benchmark::State& state) {
  LargeMarket game;
  game.cyclopedia().show("character");
  game.find("OptionsBase").children()[3]->find("Button").click();
  event::CharacterItems summary;
  for (std::uint16_t i = 0; i < 3000; ++i)
    summary.inventory.push_back({static_cast<std::uint16_t>(kFirstId + i), i + 1u});
  game.server(summary);
  Widget& search = game.find("CharacterItems").find("search");
  for (int n = 0; auto _ : state) {
    // "fine" fits half of the 3,000 items and "kind" fits all, so the list shrinks and grows in
    // turn.
    search.setText(++n % 2 ? "fine" : "kind");
    game.frame();
  }
  state.SetLabel("limit 4 ms");
}
BENCHMARK(cyclopediaKeyInItemSummary)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_cyclopedia
