/*
 * Times the proficiency module with 1000 weapons: opening its window, typing in its search, taking
 * an answer for each weapon, and taking experience while the window is closed. Each benchmark
 * makes its own Armoury, which loads the module, supplies weapons and their entries, and then
 * starts the game. The limits are labels for the reader; no code here compares the times with
 * them.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/messages/proficiency.h"
#include "engine/system/data.h"
#include "engine/things/definitions.h"
#include "engine/things/thing_types.h"
#include "modules/game_proficiency/proficiency.h"
#include "modules/testing.h"

namespace qn::game_proficiency {
namespace {

constexpr std::uint16_t kFirst = 1000, kWeapons = 1000, kEntries = 500;

struct Armoury : ModuleGame {
  Armoury() {
    load({"game_proficiency"});
    Definitions definitions;
    definitions.things[0].push_back({.id = 100, .name = "grass", .attributes = {ThingAttribute::Ground}});
    // As 7919 and 1000 have no common factor, each number from 0 to 999 occurs once, but out of
    // order: 0, 919, 838. Two weapons share an entry, such as the first and the 501st with entry
    // 1.
    for (std::uint16_t each = 0; each < kWeapons; ++each)
      definitions.things[0].push_back(
          {.id = std::uint16_t(kFirst + each),
           .name = "blade number " + std::to_string(each * 7919 % kWeapons),
           .equipment = Equipment{.weaponType = 3, .proficiencyId = std::uint16_t(each % kEntries + 1)}});
    ThingTypes::the().setDefinitions(std::move(definitions));

    const Value level = Record{{"Perks", List(3, Record{{"Type", 8}, {"Value", 0.05}})}};
    List entries;
    for (int id = 1; id <= kEntries; ++id)
      entries.emplace_back(Record{{"ProficiencyId", id}, {"Levels", List(7, level)}});
    Files::the().write("/armoury/proficiencies-1.json", jsonEncode(entries));
    ThingTypes::the().resolveProficiencyFile("/armoury");
    play(1525);
  }
  static void open() {
    loaded<Proficiency>()->requestOpenWindow(nullptr);
    root().updateLayout();
  }
};

void openingTheProficiencyOf1000Weapons(benchmark::State& state) {
  Armoury game;
  for (auto _ : state) {
    // Starting the game again is kept out of the measured time.
    state.PauseTiming();
    game.play(1525);
    state.ResumeTiming();
    game.open();
  }
  state.SetLabel("limit: 25 ms");
}
BENCHMARK(openingTheProficiencyOf1000Weapons)->Unit(benchmark::kMillisecond)->Iterations(20);

void aKeyInTheSearchOf1000Weapons(benchmark::State& state) {
  Armoury game;
  game.open();
  Widget& search = root().find("searchText");
  for (auto _ : state) {
    // The text alternates so that each round is a real change; "number" is part of each weapon's
    // name.
    search.setText(search.text() == "number" ? "number 1" : "number");
    root().updateLayout();
  }
  state.SetLabel("limit: 4 ms with its frame");
}
BENCHMARK(aKeyInTheSearchOf1000Weapons)->Unit(benchmark::kMillisecond);

void theAnswerFor1000Weapons(benchmark::State& state) {
  Armoury game;
  game.open();
  std::uint32_t experience = 0;
  for (auto _ : state) {
    // The sum passes the range of 32 bits at the 553rd message and wraps, which is well defined
    // for unsigned numbers.
    for (std::uint16_t id = kFirst; id < kFirst + kWeapons; ++id)
      game.server(event::WeaponProficiencyInfo{id, experience += 7'777'777, {{0, 1}}});
    game.pass(0);
    root().updateLayout();
  }
  const Value listed = runScript("return #modules.game_proficiency.itemList[32]");
  // Without this check a run whose answers had no effect would still report a time.
  if (listed != Value(kWeapons) || runScript("return modules.game_proficiency.cacheList[1000]").isNone())
    state.SkipWithError("the weapons are not listed");
  state.SetLabel("limit: 20 ms");
}
BENCHMARK(theAnswerFor1000Weapons)->Unit(benchmark::kMillisecond);

// The experience rises before each message, so it starts at 1; Training ignores an experience of
// 0.
void weaponExperienceWithTheWindowClosed(benchmark::State& state) {
  Armoury game;
  std::uint32_t experience = 0;
  for (auto _ : state) game.server(event::WeaponProficiencyExperience{kFirst, ++experience});
  state.SetLabel("limit: 20 us");
}
BENCHMARK(weaponExperienceWithTheWindowClosed)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn::game_proficiency
