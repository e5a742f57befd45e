/*
 * Compares the cost of raising a signal, without and with a handler, to that of a virtual call,
 * and measures whether the cost of connecting one more handler stays the same as the list grows.
 */
#include <benchmark/benchmark.h>

#include "engine/base/class.h"

namespace qn {
namespace {

class Sender : public Object {
 public:
  Signal<"onTick", Sender&, int> ticked;
  [[gnu::noinline]] virtual void tick(int by) { total += by; }
  int total = 0;
};

void VirtualCall(benchmark::State& state) {
  Ref<Sender> sender = make<Sender>();
  Sender* object = sender.get();
  for (auto _ : state) {
    // The compiler must assume that the pointer has changed, so it cannot settle the virtual call
    // in advance.
    benchmark::DoNotOptimize(object);
    object->tick(1);
  }
}
BENCHMARK(VirtualCall);

void SignalWithoutHandler(benchmark::State& state) {
  Ref<Sender> sender = make<Sender>();
  for (auto _ : state) benchmark::DoNotOptimize(sender->ticked(*sender, 1));
}
BENCHMARK(SignalWithoutHandler);

void SignalWithOneHandler(benchmark::State& state) {
  Ref<Sender> sender = make<Sender>();
  connect(nullptr, sender->ticked, [](Sender& s, int by) { s.total += by; });
  for (auto _ : state) benchmark::DoNotOptimize(sender->ticked(*sender, 1));
  state.SetLabel("limit: two virtual calls or so");
}
BENCHMARK(SignalWithOneHandler);

void ConnectingToOneSharedSignal(benchmark::State& state) {
  const auto count = state.range(0);
  for (auto _ : state) {
    Ref<Sender> sender = make<Sender>();
    for (int i = 0; i < count; ++i) connect(nullptr, sender->ticked, [](Sender& s, int by) { s.total += by; });
  }
  // Counting handlers instead of rounds makes the rates for 100 and 10'000 comparable.
  state.SetItemsProcessed(state.iterations() * count);
  state.SetLabel("limit: the same for each handler");
}
BENCHMARK(ConnectingToOneSharedSignal)->Arg(100)->Arg(10'000);

}  // namespace
}  // namespace qn
