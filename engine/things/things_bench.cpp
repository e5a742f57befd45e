#include <benchmark/benchmark.h>

#include "engine/system/disk_folder.h"
#include "engine/system/temporary_folder.h"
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
  state.SetLabel("limit 8 ms");
}
BENCHMARK(loadDefinitions)->Unit(benchmark::kMillisecond);

/// A file of so many sprites, some 4 MB for each thousand: what a login waits for.
void openSprites(benchmark::State& state) {
  const Dialect dialect = Dialect::of(1525);
  SpritePixels pixels;
  pixels.fill(255);
  const std::vector<SpritePixels> sprites(static_cast<std::size_t>(state.range()), pixels);
  const TemporaryFolder folder;
  const std::string place = folder.place() + "/sprites";
  writeWhole(place, SpriteFile::write(1, sprites, dialect), Durability::Unsynced);
  for (auto _ : state) benchmark::DoNotOptimize(SpriteFile(*LargeFile::openAt(place), dialect).size());
  state.SetLabel("limit 1 ms");
}
BENCHMARK(openSprites)->Arg(1'000)->Arg(16'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn
