#pragma once

#include "engine/protocol/messages/session.h"
#include "practice/stored_values.h"
#include "practice/topic.h"

namespace qn::practice {

class ScriptEvent;

/// The Lua scripts that run inside the world, such as the peers of the shop and of the kill tasks. README.md lists what
/// they can reach. They share one table of global names, which is not the client's even in the same process.
///
/// A script's error is logged, and ends nothing but that call.
class ServerScripts : public Topic {
 public:
  struct Options {
    DiskFolder sources;  // the project's folder; none: there are no scripts
    DiskFolder data;     // all that scripts may read
    std::function<void(Player&)> kick;
  };
  explicit ServerScripts(Options options);
  ~ServerScripts() override;
  void destroy() override;

  // For the objects that scripts hold.

  using Topic::game;
  using Topic::topic;
  /// The same object each time; none for none.
  Value objectFor(Creature* creature);
  /// What scripts have added to their table `Player`.
  Value playerOperation(Name name) const;
  void kick(Player& player) const { options_.kick(player); }
  void add(ScriptEvent& event);
  /// From now on this event hears the player's extended opcodes.
  void subscribe(Player& player, const std::string& eventName);

 private:
  void start() override;
  void login(Player& player) override;
  void logout(Player& player) override;
  void onExtendedOpcode(Player& player, const request::SendExtendedOpcode& request);

  void load(const Record& settings);
  void unload();
  void runFile(const std::string& path);
  Value gameLibrary();
  void raise(std::string_view type, const List& arguments);

  Options options_;
  Value globals_, playerOperations_;
  std::vector<Ref<ScriptEvent>> events_;
  std::map<int, Value> jsonHandlers_;  // by extended opcode
  StoredValues stored_;                // of the whole server, for as long as it runs
  Ref<Object> timers_;                 // owns the delayed calls
};

}  // namespace qn::practice
