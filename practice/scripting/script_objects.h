#pragma once

#include "practice/scripting/server_scripts.h"

namespace qn::practice {

/// Something that scripts want to hear of. They give it a function under its handler's name, and register it.
class ScriptEvent : public Object {
  OBJECT(ScriptEvent)
 public:
  /// Throws for a kind that the world does not raise.
  ScriptEvent(ServerScripts& scripts, std::string name, std::string kind);

  const std::string& name() const { return name_; }
  const std::string& kind() const { return kind_; }
  const Value& handler() const { return field(handlerName_); }

 private:
  Weak<ServerScripts> scripts_;
  std::string name_, kind_;
  Name handlerName_;
};

/// A creature as scripts see it. Its operations throw once it has left the world.
class ScriptCreature : public Object {
  OBJECT(ScriptCreature)
 public:
  ScriptCreature(ServerScripts& scripts, Creature& creature) : scripts_(&scripts), creature_(&creature) {}

  ServerScripts& scripts() const { return needed(scripts_.get()); }
  Game& game() const { return scripts().game(); }
  Creature& creature() const { return needed(creature_.get()); }

 private:
  Weak<ServerScripts> scripts_;
  Weak<Creature> creature_;
};

class ScriptPlayer : public ScriptCreature {
  OBJECT(ScriptPlayer)
 public:
  using ScriptCreature::ScriptCreature;

  Player& player() const { return needed(creature().player()); }
  /// Asked once, since pushes to all players must not cost a statement each.
  std::int64_t accountId();

 protected:
  Value part(Name name) const override { return scripts().playerOperation(name); }

 private:
  std::optional<std::int64_t> accountId_;
};

}  // namespace qn::practice
