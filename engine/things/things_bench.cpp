#include <benchmark/benchmark.h>

#include "engine/things/definitions.h"
#include "engine/things/thing_types.h"

namespace qn {
namespace {

/// As many things as the largest games have: a player waits for this at the start.
void loadDefinitions(benchmark::State& state) {
  Definitions definitions;
  for (std::uint16_t id = 100; id < 12000; ++id) {
    ThingRecord record;
    record.id = id;
    record.name = "a thing with a name";
    record.attributes = {ThingAttribute::Pickupable, ThingAttribute::Stackable, ThingAttribute::Market};
    record.market = MarketData{.name = record.name};
    record.frames.phases = 4;
    record.frames.sprites.value = {1, 2, 3, 4};
    definitions.things[0].push_back(record);
  }
  const std::string bytes = writeDefinitions(definitions, Dialect::of(860));
  const auto types = make<ThingTypes>();
  for (auto _ : state) types->setDefinitions(readDefinitions(bytes, Dialect::of(860)));
}
BENCHMARK(loadDefinitions)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
