// What a crowd costs: real clients that walk and talk, and the processor time that the world takes for them. It needs
// the made world, so run it from the project's folder.

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <ctime>

#include "engine/base/log.h"
#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/chat.h"
#include "engine/system/data.h"
#include "practice/server.h"
#include "practice/test_client.h"
#include "practice/test_town.h"

namespace qn::practice {
namespace {

constexpr const char* kCrowd = "crowd";

std::string nameOf(int number) { return "Walker " + std::to_string(number); }

/// The world in a process of its own.
struct OtherProcess {
  TestFolder folder;
  int port = 0;
  pid_t process;

  explicit OtherProcess(int characters) {
    int pipe[2];
    if (::pipe(pipe) != 0) throw std::runtime_error("no pipe");
    process = ::fork();
    if (process == 0) {
      std::vector<std::string> names;
      for (int i = 0; i < characters; ++i) names.push_back(nameOf(i));
      const auto server = make<Server>(Server::Options{folder.place(), "made", 0});
      server->accounts().add(kCrowd, "2", kCrowd, names);
      port = server->port();
      if (::write(pipe[1], &port, sizeof port) == sizeof port) EventLoop::the().run();
      ::_exit(1);
    }
    ::close(pipe[1]);
    if (::read(pipe[0], &port, sizeof port) != sizeof port) port = 0;
    ::close(pipe[0]);
  }
  ~OtherProcess() {
    ::kill(process, SIGKILL);
    ::waitpid(process, nullptr, 0);
  }

  /// Seconds of processor time that it has taken.
  double time() const {
    clockid_t clock;
    timespec now{};
    if (::clock_getcpuclockid(process, &clock) == 0) ::clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
  }
};

void carryClients(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  OtherProcess world(count);
  std::vector<std::unique_ptr<TestClient>> clients;
  for (int i = 0; i < count && world.port; ++i) {
    clients.push_back(std::make_unique<TestClient>(world.port, nameOf(i), 860, kCrowd, kCrowd));
    if (!clients.back()->hasEntered()) world.port = 0;
  }
  if (!world.port) return state.SkipWithError("the world cannot be entered");

  constexpr int kSeconds = 10, kStep = 400;  // milliseconds
  for (auto _ : state) {
    const double before = world.time();
    std::size_t heard = 0;
    for (int step = 0; step < kSeconds * 1000 / kStep; ++step) {
      for (const auto& client : clients) {
        heard += client->heard.size();
        client->heard.clear();
        client->send(request::Walk{static_cast<Direction>(randomNumber(0, 3))});
        if (randomNumber(0, 9) == 0) client->send(request::Talk{"What a lovely day!"});
        if (step % 3 == 0) client->send(request::Ping());
      }
      turnUntil([] { return false; }, kStep);
    }
    state.SetLabel(
        fmt::format("{:.1f} % of a processor, {} messages heard", (world.time() - before) * 100 / kSeconds, heard));
  }
}
BENCHMARK(carryClients)->Arg(0)->Arg(20)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace qn::practice
