// The practice world as a program of its own, which runs until it is told to end.
//
//   practice-world [--folder FOLDER] [--port PORT] [--players FILE]
//
// Every client holds a lock on the file of players; when none is left, the world exits.

#include <fcntl.h>
#include <sys/file.h>

#include <boost/asio/signal_set.hpp>
#include <csignal>
#include <filesystem>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/system/files.h"
#include "practice/server.h"

namespace {

using namespace qn;

constexpr int kBetweenLooks = 1000;  // ms

/// The nearest folder above the program in which set-up has made the world.
std::string findMade() {
  const auto program = std::filesystem::read_symlink("/proc/self/exe");
  for (auto folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path())
    if (exists(folder / "made/practice/town.map")) return folder / "made";
  return "made";
}

struct Options : practice::Server::Options {
  std::string players;  // a file; empty: the world runs until it is told to end
};

Options readOptions(int count, char** arguments) {
  Options options;
  options.made = findMade();
  options.sources = options.made + "/..";
  for (int i = 1; i < count; i += 2) {
    const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    const std::optional<double> number = toNumber(value);
    if (name == "--folder" && !value.empty())
      options.folder = value;
    else if (name == "--port" && number && *number >= 0 && *number <= 0xFFFF)
      options.port = static_cast<int>(*number);
    else if (name == "--players" && !value.empty())
      options.players = value;
    else
      throw std::runtime_error("practice-world [--folder FOLDER] [--port PORT] [--players FILE]");
  }
  if (options.folder.empty() && Files::the().setWriteFolder("harvoqn-practice"))
    options.folder = Files::the().writeFolder();
  return options;
}

/// Keeps the lock until the process has exited, so that a client that starts meanwhile waits for the port to be free.
void endWithPlayers(const std::string& file) {
  const int players = ::open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (players < 0) throw std::runtime_error("the file of players cannot be opened: " + file);
  cycleEvent(
      nullptr,
      [players] {
        if (::flock(players, LOCK_EX | LOCK_NB) == 0) EventLoop::the().stop();
      },
      kBetweenLooks);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = readOptions(count, arguments);
    const auto server = make<practice::Server>(options);
    if (!options.players.empty()) endWithPlayers(options.players);
    info("The practice world is open at {}:{}.", practice::kHost, server->port());
    boost::asio::signal_set signals(EventLoop::the().sockets(), SIGINT, SIGTERM);
    signals.async_wait([](const boost::system::error_code&, int) { EventLoop::the().stop(); });
    EventLoop::the().run();
    server->destroy();
    return 0;
  } catch (const std::exception& failure) {
    error("{}", failure.what());
    return 1;
  }
}
