#include "modules/client_entergame/saved_servers.h"

#include "engine/system/settings.h"
#include "engine/system/test_folder.h"

namespace qn::client_entergame {
namespace {

struct SavedServersTest : WithFiles {
  SavedServersTest() { settings().open("/config.qnml"); }
};

TEST_F(SavedServersTest, TwoClientsAtTwoServersMixNothing) {
  rememberServer("one.example", {7001, 860});
  rememberAccount("one.example", {"ann", "secret"});
  settings().save();

  const Ref<Config> other = make<Config>("/config.qnml");
  other->set("host", "two.example");
  other->set("port", 7002);
  for (const char* key : {"account", "password"}) other->remove(key);
  other->save();
  rememberServer("one.example", {7001, 860});
  settings().save();
  other->reload();
  EXPECT_EQ(other->value("host"), Value("one.example"));
  EXPECT_EQ(other->value("port"), Value(7001));

  // The other one logs in within the seconds after which settings are saved.
  rememberServer("three.example", {7001, 860});
  other->reload();
  other->set("host", "two.example");
  other->set("port", 7002);
  other->save();
  settings().save();
  other->reload();
  EXPECT_EQ(other->value("host"), Value("two.example"));
  EXPECT_EQ(other->value("port"), Value(7002));

  // They have written at the same moment.
  rememberServer("one.example", {7001, 860});
  rememberAccount("one.example", {"ann", "secret"});
  settings().set("host", "two.example");
  EXPECT_FALSE(rememberedAccount("two.example"));
  EXPECT_EQ(rememberedAccount("one.example")->name, "ann");
}

}  // namespace
}  // namespace qn::client_entergame
