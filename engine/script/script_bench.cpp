/*
 * Times both directions of the border between C++ and scripts: a C++ signal that runs one compiled
 * handler, and a script loop that calls a C++ getter.
 */
#include <benchmark/benchmark.h>

#include "engine/script/script_host.h"

namespace qn {
namespace {

class Ticker : public Object {
  OBJECT(Ticker)
 public:
  int count() const { return 1; }
  Signal<"onTick", Ticker&, int> ticked;
};
Class& Ticker::type() {
  static Class c = Class::of<Ticker>("Ticker", Object::type()).property("count", &Ticker::count).signal(&Ticker::ticked);
  return c;
}

void SignalWithOneScriptHandler(benchmark::State& state) {
  Ref<Ticker> ticker = make<Ticker>();
  ticker->set("onTick", ScriptHost::the().compile("local t, n = ... ; total = (total or 0) + n", "bench").function);
  for (auto _ : state) benchmark::DoNotOptimize(ticker->ticked(*ticker, 1));
  state.SetLabel("limit 300 ns");
}
BENCHMARK(SignalWithOneScriptHandler);

void Operation1000TimesFromAScript(benchmark::State& state) {
  // The loop runs inside the script, so one iteration enters Lua once and calls back into C++ 1000
  // times; the reported time covers all 1000 calls.
  auto loop = ScriptHost::the().compile("local t = ... ; for i = 1, 1000 do t:getCount() end", "bench").function;
  const Value ticker = Value(Ref<Object>(new Ticker));
  for (auto _ : state) loop->call({&ticker, 1});
}
BENCHMARK(Operation1000TimesFromAScript);

}  // namespace
}  // namespace qn
