#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/class.h"

namespace qn {

/// A game server that the distribution names.
struct ServerEntry {
  int port = 7171;
  int protocol = 860;
  bool httpLogin = false;
  bool useAuthenticator = false;
};
DESCRIBE(ServerEntry, port, protocol, httpLogin, useAuthenticator)

/// The program as a whole: who it is, when it starts and when it ends. Scripts know it as g_application.
class Application : public Object {
  OBJECT(Application)
 public:
  static Application& the();

  /// The compact name makes the names of the log file, the write folder and the user script.
  void setIdentity(std::string displayName, std::string compactName, std::string organisation);
  const std::string& displayName() const { return displayName_; }
  const std::string& compactName() const { return compactName_; }

  /// What the distribution sets in "/data/distribution.qnml": texts in sections, and the built-in servers by host.
  /// A second file is laid over the first.
  void readDistribution(const std::string& path);
  /// Empty when it is not set.
  std::string setting(const std::string& section, const std::string& name) const;
  /// The address of an optional web service; an empty one switches off what needs it.
  std::string service(const std::string& name) const { return services_->get(name).text(); }
  /// All of them as its fields, which may be flags, numbers, lists and records too. Scripts know it as Services.
  Object& services() const { return *services_; }
  const std::map<std::string, ServerEntry>& servers() const { return servers_; }

  /// The program's file on disk, which an update replaces; empty where none may.
  const std::string& program() const { return program_; }
  void setProgram(std::string place) { program_ = std::move(place); }
  void setArguments(std::vector<std::string> arguments) { arguments_ = std::move(arguments); }
  const std::vector<std::string>& arguments() const { return arguments_; }
  std::string argumentText() const;
  /// What follows an argument such as "--profile"; none when that is not given.
  std::optional<std::string> argumentAfter(std::string_view name) const;
  /// False while the modules of the start load, true from then on: tells a first load from a reload.
  bool hasStarted() const { return started_; }
  void setStarted() { started_ = true; }

  /// Leaves without asking anybody; modules end and settings are kept.
  void exit();
  /// Ends this process and starts the program anew.
  void restart();
  /// While it is held open, `exit` and `restart` do nothing and no tool writes sources: for a test that presses every
  /// button.
  void holdOpen(bool on) { isHeldOpen_ = on; }
  bool isHeldOpen() const { return isHeldOpen_; }
  bool isRestarting() const { return restarting_; }

  Signal<"applicationRun"> ran;               // once: all modules are there, the loop runs
  Signal<"updateFinished"> updateFinished;    // the updater has ended, with or without an update
  Signal<"applicationExit"> exited;           // once, before the modules end
  Signal<"applicationTerminate"> terminated;  // once, after them
  Signal<"closeRequest"> closeRequested;      // the window's button; true keeps the program open

 private:
  std::string displayName_, compactName_, organisation_, program_;
  std::vector<std::string> arguments_;
  std::map<std::pair<std::string, std::string>, std::string> settings_;  // by section and name
  Ref<Object> services_ = make<Object>();
  std::map<std::string, ServerEntry> servers_;
  bool started_ = false, restarting_ = false;
  bool isHeldOpen_ = false;
};

}  // namespace qn
