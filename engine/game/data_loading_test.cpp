/*
 * Tests the loading of game data through the session, the way a change of version sets it off. The
 * fixture connects loadGameData() to clientVersionChanged, so a test only sets a version and then
 * looks at the latest result in load. The session and ThingTypes are shared beyond one test, so
 * the fixture resets both at the end.
 */
#include "engine/game/data_loading.h"

#include "engine/game/session.h"
#include "engine/system/test_folder.h"
#include "engine/things/definitions.h"

namespace qn {
namespace {

struct DataLoadingTest : WithFiles {
  const Ref<Object> owner = make<Object>();
  GameDataLoad load;

  DataLoadingTest() {
    connect(owner.get(), session().clientVersionChanged, [this] { load = loadGameData(session()); });
    session().setClientVersion(0);
  }
  ~DataLoadingTest() override {
    // The owner goes first, which ends its connection: the reset to version 0 must not call a
    // handler that writes to this fixture.
    owner->destroy();
    session().setClientVersion(0);
    ThingTypes::the().clear();
  }
};

// Goes from a version with a file pair to none and on to one with assets. Each result replaces the
// one before, so version 0 must show no errors left over from 861.
TEST_F(DataLoadingTest, NamesWhatIsMissing) {
  for (const char* part : {"/data/things/861/", "/data/things/1300/"}) expectLog(part);
  session().setClientVersion(861);
  EXPECT_FALSE(load.isLoaded);
  ASSERT_EQ(load.errors.size(), 2u);
  EXPECT_EQ(load.errors[0], "Unable to load dat file, please place a valid dat in '/data/things/861/Quend.dat'");
  EXPECT_EQ(load.errors[1], "Unable to load spr file, please place a valid spr in '/data/things/861/Quend.spr'");
  session().setClientVersion(0);
  EXPECT_FALSE(load.isLoaded);
  EXPECT_TRUE(load.errors.empty());
  session().setClientVersion(1300);
  EXPECT_EQ(load.errors, (std::vector<std::string>{"Couldn't load assets", "Couldn't load staticdata"}));
}

// The files are written with two features that version 861 lacks, which only the sixth combination
// matches exactly. GameEnhancedAnimations, tried on the way there, must not remain in the session.
TEST_F(DataLoadingTest, FindsOutForWhichFeaturesAFileWasMade) {
  Dialect dialect = Dialect::of(861);
  dialect.set(Feature::GameSpritesU32);
  dialect.set(Feature::GameIdleAnimations);
  Definitions definitions;
  definitions.things[0] = {{.id = 100, .name = "grass"}};
  definitions.things[0][0].frames.sprites.value = {1};
  files.write("/data/things/861/Quend.dat", writeDefinitions(definitions, dialect));
  files.write("/data/things/861/Quend.spr", SpriteFile::write(1, {}, dialect));
  session().setClientVersion(861);
  EXPECT_TRUE(load.isLoaded) << testing::PrintToString(load.errors);
  EXPECT_TRUE(ThingTypes::the().thingType(100));
  EXPECT_TRUE(session().hasFeature(Feature::GameSpritesU32));
  EXPECT_TRUE(session().hasFeature(Feature::GameIdleAnimations));
  EXPECT_FALSE(session().hasFeature(Feature::GameEnhancedAnimations));
}

}  // namespace
}  // namespace qn
