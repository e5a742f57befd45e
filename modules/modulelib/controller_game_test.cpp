// A controller as the loader runs it, through games without a network.

#include "engine/protocol/messages/combat.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/registry.h"
#include "modules/module_test.h"

namespace qn::modulelib {
namespace {

/// Does what the test tells it to.
class Puppet : public Controller {
  OBJECT(Puppet)
 public:
  using Controller::follow, Controller::openModal, Controller::registerExtendedOpcode;
  using Hook = std::function<void(Puppet&)>;
  // Static because the loader makes the instance itself: a test must set them before load().
  static inline Hook atInit, atGameStart;
  static inline ServedGames games;

  ServedGames servedGames() const override { return games; }
  void onInit() override { atInit(*this); }
  void onGameStart() override { atGameStart(*this); }
};
Class& Puppet::type() {
  static Class c = Class::of<Puppet>("Puppet", Controller::type());
  return c;
}

class ControllerInGame : public ModuleTest {
 protected:
  ControllerInGame() {
    useModules({"client_styles"});
    static const ModuleDescriptor descriptor{"puppet", [] { return Ref<Module>(new Puppet); }};
    // The loader outlives each test while this constructor runs for every one, so the static adds
    // the module just once.
    [[maybe_unused]] static const bool once = (ModuleLoader::the().add(descriptor, "/modules/puppet"), true);
    // An empty std::function would throw when called, so both hooks start as functions that do
    // nothing.
    Puppet::atInit = Puppet::atGameStart = [](Puppet&) {};
    Puppet::games = {};
  }
  ~ControllerInGame() override { ModuleLoader::the().unload("puppet"); }  // while `said` is there
  static Puppet& load() {
    ModuleLoader::the().load("puppet");
    return *loaded<Puppet>();
  }
  static void situations(std::uint8_t count) { server(event::OpenPvpSituationsChange{count}); }

  std::string said;
};

TEST_F(ControllerInGame, HearsAllOfTheLoginOnceAndLaterTheLatest) {
  session().setClientVersion(1332);
  Puppet::atGameStart = [this](Puppet& self) {
    // Adding 0 makes the count an int.
    self.follow<event::OpenPvpSituationsChange>([this](const auto& open) { said += std::to_string(open.count + 0); });
  };
  load();
  EXPECT_FALSE(session().latest<event::OpenPvpSituationsChange>());
  situations(1);
  enter();
  situations(2);
  pass(5);
  situations(3);
  // 1 and 2 came before the start hook had its turn and are caught up on when it runs; 3 arrives
  // at the connected handler. None is heard twice.
  EXPECT_EQ(said, "123");

  ModuleLoader::the().unload("puppet");
  load();
  pass(5);
  // The reloaded module gets only the latest count, 3, which is added to "123".
  EXPECT_EQ(said, "1233");
  session().forceLogout();
  EXPECT_FALSE(session().latest<event::OpenPvpSituationsChange>());
}

TEST_F(ControllerInGame, LeavesAGameThatItDoesNotServeAndComesBack) {
  Puppet::games = {.minVersion = 1310};
  Puppet::atGameStart = [this](Puppet&) { said += "start"; };
  load();
  enter();
  // Longer than the 100 ms after which a module leaves a game that it does not serve.
  pass(150);
  EXPECT_FALSE(loaded<Puppet>());

  session().forceLogout();
  openSession(1332);
  enter();
  pass(150);
  EXPECT_TRUE(loaded<Puppet>());
  // A single start: the first game never called the hook, the second, at 1332, satisfies the
  // minimum of 1310.
  EXPECT_EQ(said, "start");
}

TEST_F(ControllerInGame, AQuestionIsOpenOnceAndEndsWithTheGame) {
  Puppet& self = load();
  enter();
  const auto ask = [&] {
    return Ref(&self.confirm(
        "Sell", "Really?", [this] { said += "yes"; }, [this] { said += "no"; }));
  };
  // Initialised from left to right, so the second question replaces the first, whose actions do
  // not run.
  const Ref<MessageBox> first = ask(), second = ask();
  EXPECT_TRUE(first->isDestroyed());
  second->enterPressed(*second);
  EXPECT_TRUE(second->isDestroyed());
  const Ref<MessageBox> third = ask();
  third->escapePressed(*third);
  const Ref<MessageBox> last = ask();
  session().forceLogout();
  EXPECT_TRUE(last->isDestroyed());
  // Enter on the second gave "yes" and Escape on the third "no". The last was closed by the logout
  // and adds nothing.
  EXPECT_EQ(said, "yesno");
}

TEST_F(ControllerInGame, AFailedStartLeavesNothingBehind) {
  expectLog("Unable to load module");
  const std::size_t windows = root().children().size();
  Puppet::atInit = [](Puppet& self) {
    self.openModal("UIWidget");
    self.tell("News", "None.");
    self.registerExtendedOpcode(77, [](const std::string&) {});
    // Throws, as no view was loaded. The window, the notice and the opcode made above must then
    // all be taken back.
    self.ui().show();
  };
  EXPECT_FALSE(ModuleLoader::the().load("puppet"));
  EXPECT_EQ(root().children().size(), windows);
  // The opcode has already been given back, so there is nothing left to unregister.
  EXPECT_THROW(session().channel().unregisterExtendedOpcode(77), std::runtime_error);
}

TEST_F(ControllerInGame, EntriesOfARegistryKeepTheirOrderAndEndWithTheirOwner) {
  Registry<int> registry;
  Puppet& self = load();
  enter();
  registry.add(&self, "last", 20, 0);
  registry.add(self.phase(), "first", 10, 1);
  registry.add(&self, "equal", 10, 2);
  registry.add(&self, "last", 20, 3);
  // The second "last" replaces the value 0 by 3. The two entries at 10 come before it and keep the
  // order in which they were added: 1, 2, 3.
  EXPECT_EQ(registry.entries(), (std::vector{1, 2, 3}));
  connect(owner.get(), registry.changed, [&] { said += std::to_string(registry.entries().size()); });
  session().forceLogout();
  ModuleLoader::the().unload("puppet");
  // The logout ends the entry owned by the phase and leaves 2; unloading removes the other two in
  // one change, leaving 0.
  EXPECT_EQ(said, "20");
}

}  // namespace
}  // namespace qn::modulelib
