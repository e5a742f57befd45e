// Benchmarks of the world during play, each with its limit.

#include "engine/game/world.h"

#include <benchmark/benchmark.h>

#include <random>

#include "engine/game/session.h"
#include "engine/things/definitions.h"

namespace qn {
namespace {

// These ids mean something only through the definitions that begin() sets; no game data is loaded.
constexpr std::uint16_t kGrass = 100, kWall = 101;

ThingData item(std::uint16_t id) {
  ThingData thing;
  thing.item = ItemData{id, 1};
  return thing;
}

// Goes through the session's own reading of bytes, so the time to parse a message counts too. Each
// call makes a new InputMessage over the same bytes, which is why one written message can be said
// again and again.
void say(const OutputMessage& message) {
  InputMessage in(message.bytes(), session().dialect());
  session().receive(in);
}

/// A game on a field of so many squares in each direction, perhaps with long walls across the way.
void begin(int side, bool hasWalls, int creatures) {
  using enum ThingAttribute;
  Definitions definitions;
  definitions.things[0] = {{.id = kGrass, .attributes = {Ground}},
                           {.id = kWall, .attributes = {OnBottom, NotWalkable}}};
  // The first entry is the grass of the list above, so the order of that list matters here.
  definitions.things[0][0].groundSpeed = 100;
  ThingTypes::the().setDefinitions(std::move(definitions));
  session().setClientVersion(860);
  // What the client sends is dropped; no connection takes part in the measurement.
  session().open([](const OutputMessage&) {});
  OutputMessage message(session().dialect());
  writeMessage(message, event::LoginSuccess{1, {}});
  for (int y = 0; y < side; ++y) {
    event::MapTiles row;
    for (int x = 0; x < side; ++x) {
      // With a side of 120 there are walls at x = 10, 30, 50 and so on, shifted in turn. Those at
      // 10, 50 and 90 cover y from 55 to 77, those at 30, 70 and 110 y from 43 to 65. Each blocks
      // row 60, where the path runs, and a way has to swing from one side to the other.
      const bool isWall = hasWalls && x % 20 == 10 && std::abs(y - side / 2 - (x % 40 == 10 ? 6 : -6)) < 12;
      const Position position{static_cast<std::uint16_t>(1000 + x), static_cast<std::uint16_t>(1000 + y), 7};
      row.tiles.push_back({position, {item(kGrass)}});
      if (isWall) row.tiles.back().things.push_back(item(kWall));
    }
    writeMessage(message, row);
  }
  // The fixed seed gives the same places in every run, so that times can be compared.
  std::mt19937 random(1);
  // Ids count from 10, apart from the player's 1. The benchmark of moves draws from the same range
  // and breaks if this start changes.
  for (int i = 0; i < creatures; ++i) {
    ThingData creature{.category = 1};
    creature.creature = CreatureData{.id = static_cast<std::uint32_t>(10 + i), .name = "Rat", .healthPercent = 100};
    creature.creature->speed = 200;
    const Position place{static_cast<std::uint16_t>(1000 + random() % side),
                         static_cast<std::uint16_t>(1000 + random() % side), 7};
    writeMessage(message, event::AddThing{place, 255, creature});
  }
  writeMessage(message, event::GameStart());
  say(message);
}

void pathOf100SquaresAroundWalls(benchmark::State& state) {
  begin(120, true, 0);
  const Position from{1002, 1060, 7}, to{1102, 1060, 7};
  std::size_t steps = 0;
  // The result is dereferenced unchecked, so a way has to exist; 1000 steps leave ample room for
  // the detours.
  for (auto _ : state) steps = world().findPath(from, to, 1000)->size();
  // The length is shown beside the time: a faster search that finds a longer way can be noticed.
  state.counters["steps"] = static_cast<double>(steps);
  state.SetLabel("limit 200 us");
}
BENCHMARK(pathOf100SquaresAroundWalls)->Unit(benchmark::kMicrosecond);

void pathOf100SquaresAcrossAField(benchmark::State& state) {
  begin(120, false, 300);
  for (auto _ : state) benchmark::DoNotOptimize(world().findPath({1002, 1060, 7}, {1102, 1070, 7}, 1000));
  state.SetLabel("limit 200 us");
}
BENCHMARK(pathOf100SquaresAcrossAField)->Unit(benchmark::kMicrosecond);

/// What scripts ask for several times a step: as a table, from everywhere around.
void everyPath(benchmark::State& state) {
  begin(120, false, 300);
  // The field ends at 1119, so this place is never reached and cannot end the search early.
  const Record nowhere{{"destination", "1300,1300,7"}};
  for (auto _ : state)
    benchmark::DoNotOptimize(world().everyPath({1060, 1060, 7}, static_cast<int>(state.range()), nowhere));
}
// From the middle it is at most 60 squares to an edge: 10 keeps the table small, 127 takes in the
// whole field.
BENCHMARK(everyPath)->Arg(10)->Arg(127)->Unit(benchmark::kMicrosecond);

void spectators100TimesAmong1000Creatures(benchmark::State& state) {
  begin(100, false, 1000);
  // One iteration is a hundred calls, and the limit is for all of them together.
  for (auto _ : state)
    for (int i = 0; i < 100; ++i) benchmark::DoNotOptimize(world().spectators({1050, 1050, 7}));
  state.SetLabel("limit 100 us");
}
BENCHMARK(spectators100TimesAmong1000Creatures)->Unit(benchmark::kMicrosecond);

void hear10000CreatureMoves(benchmark::State& state) {
  constexpr int kMoves = 10'000;
  begin(100, false, 1000);
  std::mt19937 random(2);
  OutputMessage message(session().dialect());
  // The world does not move while the message is being written, so the places are followed here.
  // An id that is drawn for the first time starts where the world has it.
  std::unordered_map<std::uint32_t, Position> places;
  for (int i = 0; i < kMoves; ++i) {
    const std::uint32_t id = 10 + random() % 1000;
    Position& place = places.try_emplace(id, world().creature(id)->position()).first->second;
    const Position next = stepped(place, static_cast<Direction>(random() % 8));
    // At the edge of the field the creature is told to move to where it already stands, so the
    // count of messages stays 10000.
    if (world().tile(next)) place = next;
    writeMessage(message, event::CreatureMove{id, place});
  }
  // From the second iteration on, creatures start where the last one left them, so the first move
  // of each may be a jump instead of a step.
  for (auto _ : state) say(message);
  state.SetLabel("limit 5000 us");
}
BENCHMARK(hear10000CreatureMoves)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn
