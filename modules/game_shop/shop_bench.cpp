/*
 * Measures two costly actions of the shop on a large catalogue: showing a category and searching.
 * The fixture starts a game with the module loaded, feeds it made-up server messages and opens the
 * window; the timed loops then call the same operations by name that the module registers. The
 * setup stays outside the timing.
 */
#include <benchmark/benchmark.h>

#include "engine/system/data.h"
#include "modules/game_shop/shop.h"
#include "modules/testing.h"

namespace qn::game_shop {
namespace {

/// The open shop, with one category of so many offers.
struct FullShop : ModuleGame {
  explicit FullShop(int count) {
    load({"game_shop"});
    play();
    List offers;
    for (int i = 0; i < count; ++i)
      offers.push_back(Record{{"parent", "Runes"},
                              {"name", fmt::format("Rune {}", i)},
                              {"id", 3155},
                              {"price", i},
                              {"count", 250},
                              {"categoryId", 1}});
    // The category goes first, as its handler replaces the list of categories; the offers then
    // belong to a known one.
    say("fetchBase", {{"categories", List{Record{{"title", "Runes"}}}}});
    say("fetchOffers", {{"category", "Runes"}, {"offers", offers}});
    shop().show();
  }
  void say(const char* action, const Record& data) {
    // Bypasses the connection, since one message holds only about 500 offers.
    session().channel().onExtendedOpcode(nullptr, GAME_SHOP_CODE, jsonEncode(Record{{"action", action}, {"data", data}}));
  }
  static Shop& shop() { return *loaded<Shop>(); }
};

void shopShowsThousandOffers(benchmark::State& state) {
  FullShop game(1000);
  // A category row's id is its title, so it can be found by it. Selecting the same row again still
  // refills the whole list.
  const List row{&game.shop().ui().find("Runes")};
  for (auto _ : state) {
    game.shop().call("select", row);
    // Layout is part of the measured time, since new rows are not on screen without it.
    root().updateLayout();
  }
  state.SetLabel("limit 8 ms");
}
BENCHMARK(shopShowsThousandOffers)->Unit(benchmark::kMillisecond);

void shopSearchesFiveThousandOffers(benchmark::State& state) {
  FullShop game(5000);
  for (auto _ : state) {
    // Set in each round because onSearch empties the field, and an empty text would return before
    // searching.
    game.shop().ui().find("searchText").setText("une 12");
    game.shop().call("onSearch");
  }
  state.SetLabel("limit 2 ms");
}
BENCHMARK(shopSearchesFiveThousandOffers)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::game_shop
