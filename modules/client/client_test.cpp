#include "modules/module_test.h"

namespace qn::client {
namespace {

using AllModulesTest = ModuleTest;

// What fails here says so in the log.
TEST_F(AllModulesTest, GoThroughGamesOfEveryVersionAndAReload) {
  loadAll();
  for (const int version : {860, 1525, 1332, 860}) {
    play(version);
    pass(5000);
    EXPECT_TRUE(session().isOnline()) << version;
  }
  ModuleLoader::the().reloadAll();
  pass(1000);
}

}  // namespace
}  // namespace qn::client
