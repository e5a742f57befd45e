// Scripts, C++ code and modules meeting on the same objects.

#include <gtest/gtest.h>

#include "engine/base/event_loop.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

// A small object with one property and one signal, enough to watch both sides react to a change.
class Lamp : public Object {
  OBJECT(Lamp)
 public:
  bool isLit() const { return lit_; }
  void setLit(bool lit) {
    // The state changes before the signal goes out, so handlers that ask isLit see the new value.
    lit_ = lit;
    changed(*this, lit);
  }
  Signal<"onChange", Lamp&, bool> changed;

 private:
  bool lit_ = false;
};

Class& Lamp::type() {
  static Class c = Class::of<Lamp>("Lamp", Object::type())
                       .property("lit", &Lamp::isLit, &Lamp::setLit)
                       .signal(&Lamp::changed);
  return c;
}

// The log and the tick counter are static, so that tests can still read them after the module has
// gone.
class LampModule : public Module {
  OBJECT(LampModule)
 public:
  void init() override {
    lamp = make<Lamp>();
    // Connected in init and owned by the module, this handler comes before those that a test adds.
    connect(this, lamp->changed, [this](bool lit) { log += lit ? "on " : "off "; });
    cycleEvent(this, [this] { ++ticks; }, 1);
  }
  void terminate() override { log += "end "; }
  std::string describe(const std::string& room) { return "the lamp in the " + room; }
  void leave() { ModuleLoader::the().unload(name()); }

  Ref<Lamp> lamp;
  static inline std::string log;
  static inline int ticks;
};

Class& LampModule::type() {
  static Class c = Class::of<LampModule>("LampModule", Module::type())
                       .property("lamp", [](LampModule& module) { return module.lamp; })
                       .operation("describe", &LampModule::describe)
                       .operation("leave", &LampModule::leave);
  return c;
}

// Priority 10 lies within the 99 that SetUp loads up to.
const ModuleDescriptor lampDescriptor{"game_lamp", [] { return Ref<Module>(new LampModule); }, 10};

// Runs a text whose only parameter is named "it". A text that does not compile throws the same
// kind of exception as one that fails while running, so tests can expect either in one way.
Value run(std::string_view text, const Value& argument = {}) {
  auto compiled = ScriptHost::the().compile(text, "test", {"it"});
  if (!compiled.function) throw std::runtime_error(compiled.error);
  return compiled.function->call({&argument, 1});
}

class Bridge : public testing::Test {
 protected:
  // Done once for all tests: the loader appends without looking for duplicates, so a second call
  // would list the module twice.
  static void SetUpTestSuite() { ModuleLoader::the().add(lampDescriptor, "/modules/game_lamp"); }
  void SetUp() override {
    LampModule::log.clear();
    // TearDown unloaded the last module, so each test gets a new one with an unlit lamp.
    ModuleLoader::the().autoLoad(99);
    module = loaded<LampModule>();
    ASSERT_TRUE(module);
    ScriptHost::the().setGlobal("lamps", Value(module));
  }
  // Unloading a module that is already gone does nothing, so a test may unload it itself.
  void TearDown() override { ModuleLoader::the().unload("game_lamp"); }
  LampModule* module = nullptr;
};

TEST_F(Bridge, ASignalReachesHandlersOfBothSides) {
  // "seen" is a global of the script, so the later run can read it. It is only true if the lamp
  // was already lit when the handler ran.
  run("it.onChange = function(lamp, lit) seen = lamp:isLit() and lit end", Value(module->lamp));
  connect(nullptr, module->lamp->changed, [](bool) { LampModule::log += "second "; });
  run("it:setLit(true)", Value(module->lamp));
  EXPECT_EQ(run("return seen"), Value(true));
  EXPECT_EQ(LampModule::log, "on second ");  // a script cannot make the others deaf
}

TEST_F(Bridge, AnOperationIsCalledFromBothSides) {
  EXPECT_EQ(loaded<LampModule>()->describe("hall"), "the lamp in the hall");
  EXPECT_EQ(run("return lamps.describe('hall')"), Value("the lamp in the hall"));
  EXPECT_EQ(run("return lamps.lamp == lamps.lamp and lamps.lamp.lit"), Value(false));
  // Lua counts from 1, so the second entry is 3. The table must also come back as the same one
  // that was stored.
  EXPECT_EQ(run("lamps.mood = {2, 3}; return lamps.mood == lamps.mood and lamps.mood[2]"), Value(3));
  EXPECT_THROW(run("lamps.describe({})"), std::runtime_error);
  // Unlike the module, a lamp is no namespace: its methods need the colon, which passes the lamp
  // itself.
  EXPECT_THROW(run("lamps.lamp.setLit(true)"), std::runtime_error);
}

TEST_F(Bridge, AnObjectMayDieWhileAScriptHoldsIt) {
  run("held = it; held.note = 'brass'", Value(module->lamp));
  // The module then lets go of the lamp too, and the script's reference still answers, even for
  // the field that the script added.
  module->lamp->destroy();
  module->lamp = nullptr;
  EXPECT_EQ(run("return held:isDestroyed() and held.note"), Value("brass"));
  run("held = nil");
}

TEST_F(Bridge, AHandlerMayUnloadItsOwnModule) {
  // The test's own reference keeps the lamp after its module has been destroyed in the middle of
  // the signal.
  Ref<Lamp> lamp = module->lamp;
  connect(module, lamp->changed, [module = module] {
    module->leave();
    LampModule::log += module->describe("dark") + " ";  // its code runs on to its end
  });
  // Nobody owns this handler, so the module's end does not take it away.
  connect(nullptr, lamp->changed, [] { LampModule::log += "others hear on"; });
  lamp->setLit(true);
  // In order: the handler from init, terminate during the unloading, the rest of the handler that
  // caused it, and the one without an owner.
  EXPECT_EQ(LampModule::log, "on end the lamp in the dark others hear on");
  EXPECT_FALSE(loaded<LampModule>());

  const int ticks = LampModule::ticks;
  for (int i = 0; i < 5; ++i) EventLoop::the().turn(2);
  EXPECT_EQ(LampModule::ticks, ticks);  // its timers ended with it
}

TEST_F(Bridge, AScriptMayReloadAllModulesFromAHandler) {
  ScriptHost::the().setGlobal("loader", Value(&ModuleLoader::the()));
  run("it.onChange = function() loader.reloadAll() reloaded = loader.find('game_lamp') ~= nil end", Value(module->lamp));
  // Afterwards the fixture's pointer refers to the unloaded module, so the check below looks the
  // new one up.
  module->lamp->setLit(true);
  EXPECT_EQ(run("return reloaded"), Value(true));
  EXPECT_TRUE(loaded<LampModule>());
}

TEST(ScriptHost, ContainsWhatScriptsDo) {
  auto& host = ScriptHost::the();
  EXPECT_EQ(host.compile("x =", "broken").error, "broken:1: unexpected symbol near '<eof>'");
  // The second text passes a table that contains itself to C++ code that wants a list; converting
  // it must end in an error and not go on forever. The last one raises an error without any
  // message.
  for (const char* text : {"error('no')", "local t = {} t.t = t return it(t)", "return (nil).x", "error()"})
    EXPECT_THROW(run(text, toCallable(std::function([](List) {}))), std::runtime_error) << text;
  for (const char* name : {"io", "debug", "ffi", "require", "dofile", "jit"})
    EXPECT_TRUE(host.global(name).isNone()) << name;
  // loadstring must refuse a function that was dumped in compiled form.
  EXPECT_EQ(run("return loadstring(string.dump(function() end)) == nil"), Value(true));

  Value environment = host.newTable();
  host.setField(environment, "price", 12);
  // The comment at the end of the expression must not swallow anything: 12 * 2 is still 24.
  EXPECT_EQ(host.compileExpression("price * 2 -- doubled", "e", {}, environment).function->call({}), Value(24));
  // The environment holds nothing but the price, so even tostring is missing there.
  EXPECT_THROW(host.compile("return tostring(1)", "e", {}, environment).function->call({}), std::runtime_error);
}

}  // namespace
}  // namespace qn
