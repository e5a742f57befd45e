/*
 * Checks how an item's worth is chosen, how a damaged price file is read and how tracked drops are
 * mirrored, through the loaded module. A test that needs a file writes it before start(), which
 * begins the game and then gives the sword its two traders.
 */
#include <fstream>
#include <set>

#include "modules/game_cyclopedia/cyclopedia.h"
#include "modules/module_test.h"

namespace qn::game_cyclopedia {
namespace {

struct ItemValuesTest : ModuleTest {
  static constexpr const char* kFile = "/characterdata/1000/itemprices.json";

  static void write(const std::string& text) {
    const std::filesystem::path file = Files::the().writeFolder() + kFile;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }
  // Traders pay 25 and 30 for the sword, so it is worth 30 without an own price.
  ItemValues& start() {
    load({"game_cyclopedia"});
    play(1525);
    ThingTypes::the().thingType(kSword)->setNpcSales({{"Hild", "Town", 85, 25}, {"Orrin", "Town", 0, 30}});
    return loaded<Cyclopedia>()->items();
  }
};

TEST_F(ItemValuesTest, AnOwnPriceWinsAndEveryChangeIsTold) {
  ItemValues& values = start();
  std::vector<std::uint32_t> told;
  connect(owner.get(), values.valueChanged, [&](std::uint16_t, std::uint32_t value) { told.push_back(value); });
  // The market average is 0, so this tells the traders' 30; the repeated call changes nothing and
  // tells nothing.
  values.setPrefersMarket(kSword, true);
  values.setPrefersMarket(kSword, true);
  values.setOwnPrice(kSword, 0);
  values.setOwnPrice(kSword, std::nullopt);
  EXPECT_EQ(told, (std::vector<std::uint32_t>{30, 0, 30}));
  EXPECT_EQ(values.getCurrentItemValue(kBag), 0u);
  EXPECT_EQ(values.getCurrentItemValue(60'000), 0u);
}

TEST_F(ItemValuesTest, EntriesOfAWrongKindAreSkipped) {
  write(fmt::format(
      R"({{"customSalePrices": {{"{}": "much", "{}": 7, "x": 1}}, "primaryLootValueSources": {{"{}": 1}}, "dropTrackerItems": []}})",
      kSword, kBag, kCoin));
  ItemValues& values = start();
  // "much" is no number, so that entry alone is dropped and the traders' price applies.
  EXPECT_EQ(values.getCurrentItemValue(kSword), 30u);
  EXPECT_EQ(values.getCurrentItemValue(kBag), 7u);
  EXPECT_TRUE(values.prefersMarket(kCoin));
}

TEST_F(ItemValuesTest, TheMirrorAndATrackerKeepEachOtherInStep) {
  ItemValues& values = start();
  std::set<std::uint16_t> tracked = {kCoin};
  int asked = 0;
  values.dropTrackers.add(
      owner.get(), "drops", 0,
      {[&](std::uint16_t id) { return tracked.contains(id); }, [&](std::uint16_t, bool) { ++asked; }});
  // The tracker's setter counts but leaves its set alone, so the sword is found through the mirror
  // and the coin through the tracker.
  values.addToDropTracker(kSword);
  EXPECT_TRUE(values.isInDropTracker(kCoin) && values.isInDropTracker(kSword));
  EXPECT_EQ(values.trackedItems(), std::vector<std::uint16_t>{kSword});
  values.removeAllFromDropTrackerDirectly();
  EXPECT_FALSE(values.isInDropTracker(kSword));
  EXPECT_EQ(asked, 1);
}

}  // namespace
}  // namespace qn::game_cyclopedia
