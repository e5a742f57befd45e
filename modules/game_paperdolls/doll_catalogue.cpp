/*
 * Publishes the PaperdollManager table to scripts, runs the catalogue script against it, and keeps
 * dolls in step with their wearer's look. A registered config is executed once on the registered
 * doll and stored by id. Later lookups go through getConfig, which asks for an id together with
 * the wearer's look type, so an override for that look can apply. Attaching, detaching and outfit
 * changes lead back to that same lookup. The table has to be published before the script runs.
 */
#include "engine/script/script_host.h"
#include "modules/game_paperdolls/doll_config.h"
#include "modules/gamelib/appearance_configs.h"
#include "modules/modulelib/controller.h"

namespace qn::game_paperdolls {

/// The gear that this client can show on a figure. paperdolls.lua and the scripts in configs/ register it with
/// `PaperdollManager`; hooks run and overrides apply in and out of a game.
class DollCatalogue : public Controller {
  OBJECT(DollCatalogue)
 protected:
  void onInit() override {
    publishManager();
    runCatalogue(folder(), "paperdolls.lua");
    // Only a config flagged isThingConfig is executed again at this point; otherwise the doll
    // keeps the settings it came with, and just its onAttach hook runs.
    connectEvery(this, &Paperdoll::attached, [this](Paperdoll& doll, Creature& wearer) {
      const Value config = getConfig(doll.id(), wearer.outfit().type).plain();
      if (config.record().get("isThingConfig").flag()) executeConfig(doll, config);
      runHook(config.record(), "onAttach", doll, wearer);
    });
    connectEvery(this, &Paperdoll::detached, [this](Paperdoll& doll, Creature& wearer) {
      runHook(getConfig(doll.id(), wearer.outfit().type).plain().record(), "onDetach", doll, wearer);
    });
    // A new look can bring in an override or end one, so the config of each worn doll is looked up
    // again for the new type. Without this a doll would keep the size and offsets meant for the
    // former look.
    connectEvery(this, &Creature::outfitChanged, [this](Creature& wearer, const Outfit&, const Outfit&) {
      for (const Ref<Paperdoll>& doll : Paperdolls::of(wearer)) executeThingConfig(*doll, wearer.outfit().type);
    });
  }

  void onTerminate() override {
    Paperdolls::the().clear();
    ScriptHost::the().setGlobal("PaperdollManager", {});
  }

 private:
  static AppearanceConfigs::Look wearerOf(int lookType) {
    return {static_cast<int>(ThingCategory::Creature), lookType};
  }
  Value getConfig(int id, int lookType) const { return configs_.config(wearerOf(lookType), id); }
  void executeThingConfig(Paperdoll& doll, int lookType) const { executeConfig(doll, getConfig(doll.id(), lookType)); }

  // A config that is no table throws before anything is registered. When no doll comes back, its
  // config is not stored either.
  void add(int id, const std::string& name, int lookType, const Value& config) {
    if (!config.isTable()) throw std::runtime_error("a paperdoll needs a config");
    const Ref<Paperdoll> doll = Paperdolls::the().registerPaperdoll(id, lookType);
    if (!doll) return;
    executeConfig(*doll, config);
    configs_.add(id, {{"id", id}, {"name", name}, {"thingId", lookType}, {"config", config}});
  }

  void publishManager() {
    const Ref<DollCatalogue> self = this;  // scripts may keep a function after the module has ended
    const auto overrides = [self](int lookType) {
      // The first argument is ignored: a script that calls set with a colon passes the record
      // itself there.
      const auto set = [=](const Value&, int id, const Value& config) {
        self->configs_.setOverride(wearerOf(lookType), id, config);
      };
      return Value(Record{{"set", toCallable(set)}});
    };
    ScriptHost::the().setGlobal("g_paperdolls", &Paperdolls::the());
    ScriptHost::the().setGlobal(
        "PaperdollManager",
        Record{{"get", toCallable([self](int id) { return self->configs_.entry(id); })},
               {"register", toCallable([self](int id, const std::string& name, int lookType, const Value& config) {
                  self->add(id, name, lookType, config);
                })},
               {"registerThingConfig", toCallable(overrides)},
               {"getConfig", toCallable([self](int id, int lookType) { return self->getConfig(id, lookType); })},
               {"executeThingConfig",
                toCallable([self](Paperdoll& doll, int lookType) { self->executeThingConfig(doll, lookType); })}});
  }

  AppearanceConfigs configs_;
};

MODULE(game_paperdolls, DollCatalogue, 1010)

Class& DollCatalogue::type() {
  static Class c = Class::of<DollCatalogue>("DollCatalogue", Controller::type());
  return c;
}

}  // namespace qn::game_paperdolls
