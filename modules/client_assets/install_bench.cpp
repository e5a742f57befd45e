/*
 * Measures installs from a manifest, once with the files missing and once with them in place, and
 * the memory that extracting a large archive takes. Test servers supply the manifest and the
 * files, and a counter shows whether anything was fetched. The limits stand only in the labels; no
 * code here compares a result with them.
 */
#include <benchmark/benchmark.h>

#include <fstream>

#include "engine/system/archives.h"
#include "engine/system/data.h"
#include "engine/system/test_server.h"
#include "modules/client_assets/install.h"
#include "modules/testing.h"

namespace qn::client_assets {
namespace {

/// A source of 5,000 files, 200 MB in all.
struct LargeSource {
  // The order of the members matters: server uses content, and manifest calls listFiles(), which
  // needs both. 5,000 times 40,000 bytes make the 200 MB.
  const std::string content = std::string(40'000, 'x');
  std::atomic<int> served = 0;
  TestServer server{{{"/file",
                      [this, page = TestServer::text(content)](auto& socket, const auto& request) {
                        ++served;
                        page(socket, request);
                      }}},
                    TestServer::Visits::InTurn};
  TestServer manifest{{{"/", TestServer::text(listFiles())}}};

  std::string listFiles() const {
    const std::string digest = sha256(content);
    List files;
    for (int i = 0; i < 5000; ++i)
      files.push_back(
          Record{{"path", fmt::format("assets/{}", i)}, {"url", server.url("/file")}, {"packedhash", digest}});
    return jsonEncode(Record{{"files", files}});
  }

  void install(benchmark::State& state) const {
    Config config;
    config.installInWorkDir = false;
    const auto download = make<Download>(1520, config, Done());
    download->source.version = 1520;
    download->source.manifestUrl = manifest.url("/");
    bool isOver = false;
    installFromManifest(*download, [&](const Failure& failure) {
      if (failure) state.SkipWithError(failure->c_str());
      isOver = true;
    });
    turnUntil([&] { return isOver; }, 120'000);
    // The Done given above is empty, so the download must end through destroy(); finish() would
    // call it.
    download->destroy();
  }
};

void manifestOf5000Files(benchmark::State& state) {
  ModuleGame game;
  game.load({});
  const LargeSource source;
  for (auto _ : state) source.install(state);
  state.SetLabel("limit 5000 ms");
}
// One iteration only, as a second would find the files in place.
BENCHMARK(manifestOf5000Files)->Iterations(1)->Unit(benchmark::kMillisecond);

void manifestWithAllInPlace(benchmark::State& state) {
  ModuleGame game;
  game.load({});
  const LargeSource source;
  source.install(state);
  // Taken after an untimed install. Were it 0, nothing would have been fetched at all, and an
  // unchanged count would prove nothing.
  const int served = source.served;
  for (auto _ : state) source.install(state);
  if (served == 0 || source.served != served) state.SkipWithError("it has downloaded again");
  state.SetLabel("limit 1000 ms");
}
BENCHMARK(manifestWithAllInPlace)->Iterations(1)->Unit(benchmark::kMillisecond);

/// The most memory that was in use since the last call, in MB.
double takePeakMemory() {
  std::ifstream status("/proc/self/status");
  std::string word;
  double kilobytes = 0;
  while (status >> word && word != "VmHWM:") {
  }
  status >> kilobytes;
  // On Linux, writing 5 here sets the peak back to the memory now in use.
  std::ofstream("/proc/self/clear_refs") << 5;
  return kilobytes / 1024;
}

void archiveOf500Megabytes(benchmark::State& state) {
  ModuleGame game;
  {
    // The inner block frees the entries before the measuring starts.
    ArchiveEntries entries;
    entries["assets/large"].resize(500 << 20);
    Files::the().write("/downloads/large.zip", packZip(entries));
  }
  // This call discards the peak that packing has left; the next one gives the baseline.
  takePeakMemory();
  const double before = takePeakMemory();
  for (auto _ : state)
    if (!extractDownload("large.zip", Files::the().written(), "things", "assets", true)) state.SkipWithError("broken");
  state.counters["furtherMB"] = takePeakMemory() - before;
  state.SetLabel("limit 100 MB");
}
BENCHMARK(archiveOf500Megabytes)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qn::client_assets
