/*
 * Encodes one small sample with the engine's own writers, loads it back through ThingTypes and
 * checks what the queries answer. The sample passes through both file layouts, a pair of files for
 * version 860 and a catalogued folder for 1525, and goes straight into setDefinitions for the
 * script calls. Loads that must fail are repeated after good ones, to show that the old data are
 * gone.
 */
#include "engine/things/thing_types.h"

#include "engine/system/test_folder.h"
#include "engine/things/definitions.h"

namespace qn {
namespace {

ThingRecord thing(std::uint16_t id, const char* name, std::vector<ThingAttribute> attributes) {
  ThingRecord record;
  record.id = id;
  record.name = name;
  record.attributes = std::move(attributes);
  record.frames.sprites.value = {1};
  return record;
}

Definitions sample() {
  Definitions definitions;
  definitions.signature = 11;
  // 3264 stands before 3031, so a query that returns 3031 first proves that results follow the id
  // and not the order in the file.
  definitions.things[0] = {thing(3264, "sword", {ThingAttribute::Pickupable, ThingAttribute::Market}),
                           thing(3031, "gold coin", {ThingAttribute::Market})};
  definitions.things[0][0].equipment = Equipment{.weaponType = 3, .proficiencyId = 1};
  definitions.things[0][0].market = MarketData{.category = 20};
  StaticData& data = definitions.staticData.value;
  // Race 0 must be dropped when stored, and so must the sales of item 9999 below, which has no
  // type to hold them.
  data.races = {
      {3, "Cave Bear", Outfit{.type = 42}, ""}, {1, "Bear", std::nullopt, ""}, {0, "Nobody", std::nullopt, ""}};
  data.sales = {{3264, {{"Hild", "Alderbrook", 85, 25}}}, {9999, {{"Nobody", "", 1, 1}}}};
  return definitions;
}

class ThingTypesTest : public WithFiles {
 protected:
  Ref<ThingTypes> types = make<ThingTypes>();
  const Dialect old = Dialect::of(860), later = Dialect::of(1525);
};

TEST_F(ThingTypesTest, AnswersEveryQueryWithoutData) {
  // The ids cover the negative, the first, an ordinary one, one past 16 bits and the largest int;
  // the categories run through every byte, far past the ends of the enumeration.
  for (int id : {-1, 0, 1, 3031, 65536, 2147483647})
    for (int category = 0; category < 256; ++category) EXPECT_FALSE(types->thingType(id, ThingCategory(category)));
  EXPECT_TRUE(types->itemTypes(ThingCategory::Invalid, ThingAttribute::Market).empty());
  EXPECT_FALSE(types->race(0));
  EXPECT_FALSE(types->marketName(3031));
  EXPECT_EQ(types->proficiencyFile(), "");
}

TEST_F(ThingTypesTest, LoadsTheTwoFilesOfOlderVersions) {
  // Expected from the load with the wrong features near the end; the loads before it succeed.
  expectLog("written for other features");
  ASSERT_TRUE(files.write("/data/things/860/Quend.dat", writeDefinitions(sample(), old)));
  ASSERT_TRUE(files.write("/data/things/860/Quend.spr", SpriteFile::write(12, {}, old)));
  ASSERT_TRUE(types->loadDefinitions("/data/things/860/Quend", old));
  ASSERT_TRUE(types->loadSprites("/data/things/860/Quend", old));
  EXPECT_EQ(types->definitionsSignature(), 11u);
  EXPECT_EQ(types->spritesSignature(), 12u);

  const auto marketable = types->itemTypes(ThingCategory::Item, ThingAttribute::Market);
  ASSERT_EQ(marketable.size(), 2u);
  EXPECT_EQ(marketable[0]->id(), 3031);
  // The sample's market data carry no name, so the thing's own name is the answer.
  EXPECT_EQ(types->marketName(3264), "sword");
  EXPECT_EQ(types->thingType(3264)->npcSales().at(0).name, "Hild");
  EXPECT_EQ(types->itemTypesWithProficiency().size(), 1u);
  // Matches "Cave Bear" and "Bear", whatever the case.
  EXPECT_EQ(types->racesByName("BEAR").size(), 2u);
  EXPECT_EQ(types->race(3)->outfit->type, 42);
  EXPECT_FALSE(types->race(0));

  // For other features, or broken, nothing stays of what was there.
  Dialect wrong = old;
  // The same bytes are now read for another set of features, which the reader must refuse. As
  // loadDefinitions empties the tables first, the types, races and signature of the good load
  // vanish too.
  wrong.set(Feature::GameSpritesU32);
  EXPECT_FALSE(types->loadDefinitions("/data/things/860/Quend", wrong));
  EXPECT_FALSE(types->thingType(3264));
  EXPECT_FALSE(types->race(3));
  EXPECT_EQ(types->definitionsSignature(), 0u);
}

TEST_F(ThingTypesTest, LoadsTheFolderOfLaterVersions) {
  expectLog("catalog-content.json");
  const std::string folder = "/data/things/1525";
  OutputMessage data(later);
  writeTo(data, sample().staticData.value);
  // There is no catalogue yet, so both lookups give an empty path and the expected log line
  // appears.
  EXPECT_FALSE(types->loadAppearances(folder, later));
  ASSERT_TRUE(files.write(folder + "/a.dat", writeDefinitions(sample(), later)));
  ASSERT_TRUE(files.write(folder + "/s.spr", SpriteFile::write(12, {}, later)));
  ASSERT_TRUE(files.write(folder + "/d.dat", data.bytes()));
  ASSERT_TRUE(files.write(folder + "/catalog-content.json",
                          R"([{"type":"appearances","file":"a.dat"},{"type":"sprites","file":"s.spr"},
                              {"type":"staticdata","file":"d.dat"}, 5, {"type": null}])"));
  ASSERT_TRUE(types->loadAppearances(folder, later));
  // The sample holds races, but for this version they arrive only with the static data file.
  EXPECT_FALSE(types->race(3));
  ASSERT_TRUE(types->loadStaticData(folder, later));
  EXPECT_EQ(types->race(3)->name, "Cave Bear");
  // Hild's entry ends in 85 and 25, and the last of them is the buy price.
  EXPECT_EQ(types->thingType(3264)->npcSales().at(0).buyPrice, 25u);

  EXPECT_FALSE(types->resolveProficiencyFile(folder));
  ASSERT_TRUE(files.write(folder + "/proficiencies-12ab.json", "[]"));
  EXPECT_TRUE(types->resolveProficiencyFile(folder));
  EXPECT_EQ(types->proficiencyFile(), folder + "/proficiencies-12ab.json");

  // JSON cut off in the middle fails to decode, so no file is found and the types loaded above are
  // cleared.
  ASSERT_TRUE(files.write(folder + "/catalog-content.json", "[{"));
  EXPECT_FALSE(types->loadAppearances(folder, later));
  EXPECT_FALSE(types->thingType(3264));
}

TEST_F(ThingTypesTest, ScriptsReadTypesByName) {
  types->setDefinitions(sample());
  // The id, then the category, where 0 stands for items.
  const Value arguments[] = {3264, 0};
  const Value sword = types->call("getThingType", arguments);
  ASSERT_TRUE(sword.isObject());
  EXPECT_EQ(sword.object()->call("getName").text(), "sword");
  EXPECT_TRUE(sword.object()->call("isPickupable").flag());
  EXPECT_FALSE(sword.object()->call("hasElevation").isTrue());
  EXPECT_EQ(sword.object()->call("getWeaponType").whole(), 3);
  EXPECT_EQ(sword.object()->call("getMarketData").record().get("category").whole(), 20);
  const Value unknown[] = {123456789, 77};
  EXPECT_TRUE(types->call("getThingType", unknown).isNone());

  // A script keeps its type after other data are loaded.
  types->clear();
  // clear() gives up only the table's reference; the script value holds one of its own, which
  // keeps the type alive.
  EXPECT_EQ(sword.object()->call("getId").whole(), 3264);
}

}  // namespace
}  // namespace qn
