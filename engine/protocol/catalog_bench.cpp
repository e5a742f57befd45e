/*
 * Measures how fast events are decoded: each benchmark writes its messages into a buffer once, and
 * readAll then decodes the whole buffer through readEvent in each timed round.
 */
#include <benchmark/benchmark.h>

#include "engine/protocol/catalog.h"
#include "engine/protocol/message_samples.h"

namespace qn {
namespace {

struct Counter {
  std::uint64_t sum = 0;
  void on(const event::CreatureMove& move) { sum += move.creature + move.newPos.x; }
  // Events of other kinds are still decoded, just not counted.
  void on(const auto&) {}
};

void readAll(benchmark::State& state, const std::string& bytes, const Dialect& dialect) {
  Counter counter;
  for (auto _ : state) {
    InputMessage in(bytes, dialect);
    while (in.unread() > 0) readEvent(in.get<std::uint8_t>(), in, counter);
  }
  // Uses the sum, so that the compiler cannot drop the work behind it.
  benchmark::DoNotOptimize(counter.sum);
}

/// What a crowd on the screen sends: 2 million a second.
void read1000CreatureMoves(benchmark::State& state) {
  OutputMessage out;
  for (std::uint32_t i = 0; i < 1000; ++i) writeMessage(out, event::CreatureMove{i, {100, 100, 7}});
  readAll(state, out.bytes(), Dialect::plain());
  // Only shown beside the result; a slower run does not fail.
  state.SetLabel("limit 500 us");
}
BENCHMARK(read1000CreatureMoves)->Unit(benchmark::kMicrosecond);

/// The whole screen after a teleport.
void readMapTiles(benchmark::State& state) {
  event::MapTiles map;
  // 18 * 14 * 8 gives 2016 tiles, and with two items on each, 4032 items.
  for (std::uint16_t i = 0; i < 18 * 14 * 8; ++i) {
    event::TileContent tile{{i, i, 7}, {}};
    for (std::uint16_t id : {100, 101}) {
      ThingData thing;
      thing.item = ItemData{id, 1};
      tile.things.push_back(thing);
    }
    map.tiles.push_back(tile);
  }
  OutputMessage out;
  writeMessage(out, map);
  readAll(state, out.bytes(), Dialect::plain());
}
BENCHMARK(readMapTiles)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qn
