/*
 * Times the lookups by spoken words, id and client id, taking the default spells in turn.
 */
#include <benchmark/benchmark.h>

#include "rules/spells.h"

namespace qn {
namespace {

void findSpell(benchmark::State& state, const Spell* (*find)(const Spell&)) {
  const std::vector<Spell>& spells = defaultSpellProfile().spells;
  std::size_t next = 0;
  // The remainder starts over after the last spell; DoNotOptimize keeps the compiler from dropping
  // a result that nobody uses.
  for (auto _ : state) benchmark::DoNotOptimize(find(spells[next++ % spells.size()]));
  state.SetLabel("limit: 300 ns");
}
BENCHMARK_CAPTURE(findSpell, bySaidWords, [](const Spell& spell) { return spellSaid(spell.words).spell; });
BENCHMARK_CAPTURE(findSpell, byId, [](const Spell& spell) { return spellById(spell.id); });
BENCHMARK_CAPTURE(findSpell, byClientId, [](const Spell& spell) { return spellByClientId(spell.clientId); });

}  // namespace
}  // namespace qn
