#include "client/client.h"

#include <unistd.h>

#include <algorithm>
#include <boost/asio/signal_set.hpp>
#include <csignal>
#include <filesystem>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/graphics/image.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/client_folder.h"
#include "engine/system/file_tree.h"
#include "engine/system/files.h"
#include "engine/system/shared_file.h"
#include "engine/system/system.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/view/classes.h"
#include "modules/all_modules.h"
#include "modules/updater/updater.h"

namespace qn {

namespace {

std::string ownPath() { return std::filesystem::read_symlink("/proc/self/exe").string(); }

/// The nearest folder above the program that holds what the client reads.
std::string findWorkFolder(const std::string& program) {
  for (auto folder = std::filesystem::path(program).parent_path(); folder.has_relative_path();
       folder = folder.parent_path())
    if (exists(folder / "data" / "distribution.qnml")) return folder.string();
  return std::filesystem::current_path().string();
}

void openLog(const Application& application) {
  const std::string name = application.compactName() + ".log";
  if (!Log::the().open(Files::the().workFolder() + name)) Log::the().open(Files::the().writeFolder() + name);
  info("Operating system: {}", SystemServices::the().name());
}

void runUserScript(const Application& application) {
  const std::string path = "/" + application.compactName() + "rc.lua";
  if (!Files::the().exists(path)) return;
  try {
    ScriptHost::the().runFile(path);
  } catch (const std::exception& failure) {
    error("{}", failure.what());
  }
}

/// Ends the client for somebody who does not wait for answers: the terminal's Ctrl+C, or the end of the desktop's
/// session. The character leaves the game first, if the server lets him.
void endSoon() {
  constexpr int kLongest = 1000;  // ms
  auto& application = Application::the();
  if (!session().isOnline()) return application.exit();
  const auto exit = [&application] { application.exit(); };
  connect(&application, session().gameEnded, exit);
  scheduleEvent(&application, exit, kLongest);
  session().safeLogout();
}

/// How the event loop hears of a signal.
void (*tellLoop)(int) = nullptr;

/// A script in an endless loop keeps the event loop from hearing anything: the system ends the client some time later.
void limitEnd(int signal) {
  struct sigaction action;
  ::sigaction(signal, nullptr, &action);
  tellLoop = action.sa_handler;
  action.sa_handler = [](int number) {
    constexpr unsigned kLongest = 10;  // seconds
    ::alarm(kLongest);
    tellLoop(number);
  };
  ::sigaction(signal, &action, nullptr);
}

}  // namespace

int runClient(const Launch& launch) {
  const std::string program = ownPath();  // asked now: an update may replace the file before a restart
  std::signal(SIGPIPE, SIG_IGN);          // whoever started the client may stop reading what it says
  auto& application = Application::the();
  auto& files = Files::the();
  application.setIdentity("Harvo Qn 8.60", "harvoqn", "qncs");
  application.setProgram(launch.program.empty() ? program : launch.program);
  application.setArguments(launch.arguments);
  if (std::ranges::count(launch.arguments, "--phone")) SystemServices::the().setDeviceType(DeviceType::Mobile);

  files.setWorkFolder(launch.workFolder.empty() ? findWorkFolder(program) : launch.workFolder);
  launch.writeFolder.empty() ? files.setWriteFolder(application.compactName())
                             : files.setWriteFolderAt(launch.writeFolder);
  openLog(application);
  for (const char* folder : {"data", "modules"})
    if (!files.work().exists(folder)) fatal("Unable to add {} directory to the search path.", folder);
  files.mountPackages(".qnpkg");
  application.readDistribution("/data/distribution.qnml");
  if (const auto further = application.argumentAfter("--distribution")) application.readDistribution(*further);

  std::optional<FileTree::SameNames> start(std::in_place);
  // The largest picture of the first screen is unpacked while the graphics driver starts.
  const Ref<Image> background = Image::load("/modules/client_background/images/background");
  if (launch.opening) launch.opening();
  if (!Window::the().open({1020, 644}, launch.offScreen)) {
    fatal("The client needs a display with OpenGL 3.3, and none was found.");
    return 1;
  }
  if (launch.opened) launch.opened();
  Interface::the().showIn(Window::the());
  connect(&application, Window::the().closeRequested, [&application] {
    const InputRouter::InputScope asked(InputRouter::the());
    return application.closeRequested() || application.isHeldOpen();
  });
  addViewClasses();
  addAllModules(ModuleLoader::the());
  const auto loadModules = [&application] {
    loadAllModules(ModuleLoader::the());
    runUserScript(application);
  };
  const auto run = [&application] {
    if (application.hasStarted()) return;
    application.setStarted();
    application.ran();
  };
  loadFirstModules(ModuleLoader::the());
  Updater* updater = application.service("updater").empty() ? nullptr : loaded<Updater>();
  if (updater) {
    connect(&application, application.updateFinished, run);
    ModuleLoader::the().load("client_background");
  } else {
    loadModules();
  }

  boost::asio::signal_set signals(EventLoop::the().sockets(), SIGINT, SIGTERM, SIGHUP);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) limitEnd(signal);
  signals.async_wait([&](const boost::system::error_code& failure, int) {
    if (failure) return;
    signals.async_wait([&](const boost::system::error_code& failure, int) {
      if (!failure) application.exit();  // asked twice
    });
    endSoon();
  });
  addEvent(nullptr, [&] {
    start.reset();
    clientFolder();  // it also clears away what others have left
    updater ? updater->start(loadModules) : run();
    if (launch.started) launch.started();
  });
  EventLoop::the().run();

  application.exited();
  ModuleLoader::the().unloadAll();
  application.terminated();
  SharedFile::saveAll();
  Window::the().close();
  if (application.isRestarting()) {
    std::vector<char*> arguments{const_cast<char*>(program.c_str())};
    for (const std::string& argument : launch.arguments) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    execv(program.c_str(), arguments.data());
    error("The client could not be started again.");
    return 1;
  }
  return 0;
}

}  // namespace qn
