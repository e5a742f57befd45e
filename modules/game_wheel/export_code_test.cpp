/*
 * Pins the text format of plans: which byte holds what, how a code reads back with and without a
 * cap, and which message each kind of bad code gets. The expected bytes are laid out by hand, so a
 * change of the export order fails here even if writing and reading still agree.
 */
#include "modules/game_wheel/export_code.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/system/data.h"

namespace qn::game_wheel {
namespace {

TEST(WheelExportCode, HasItsBytesInTheirPlaces) {
  Plan plan;
  plan.set(15, 50), plan.set(17, 2), plan.set(22, 3), plan.set(25, 4);
  // Two bytes of total, 36 slices and 4 vessels make 42.
  std::string bytes(42, '\0');
  bytes.replace(0, 3, "\x34\x12\x32");
  bytes[12] = 2, bytes[20] = 3, bytes[36] = 4;
  // Gem 0 is the zero byte already at 38. 254 is the highest id that fits, while 300 and kNoGem
  // both become 255.
  bytes.replace(39, 3, "\xFE\xFF\xFF");
  const std::string code = exportCode(Vocation::Druid, 0x1234, plan, {0, 254, 300, kNoGem});
  EXPECT_EQ(code, "D0" + base64Encode(bytes));

  // The closing bytes encode to text with slashes, so the replacement really exercises the
  // URL-safe alphabet.
  const auto read = readCodeFor(Vocation::Druid, replaceAll(replaceAll(code, "/", "_"), "+", "-"));
  ASSERT_TRUE(read);
  EXPECT_EQ(read->maxPoints, 0x1234);
  EXPECT_EQ(read->plan, plan);
  EXPECT_EQ(read->equipedGems, (std::vector{0, 254, kNoGem, kNoGem}));

  // Slice 15 comes first and takes 50, slice 17 gets 1 of its 2, and the later ones get nothing.
  const Plan cut = readCodeFor(Vocation::Druid, code, 51)->plan;
  EXPECT_EQ(std::tuple(cut[15], cut[17], cut.used()), std::tuple(50, 1, 51));
}

TEST(WheelExportCode, TellsWhatIsWrong) {
  const std::string invalid = "Export code does not match a valid Wheel of Destiny.";
  // AgAC decodes to 2, 0, 2: two points of a total of two, which just fits. AAA is padded and
  // gives two zero bytes, the shortest body that is valid, and 56 letters give all 42.
  const std::pair<std::string, std::string> cases[] = {
      {"", invalid},
      {"K0", invalid},
      {"P0", invalid},
      {"K0!!!!", invalid},
      {"K0AA", invalid},    // one byte
      {"K0AQAC", invalid},  // two points of a total of one
      {"P0!!!!", "Export code does not match the character's vocation."},
      {"K0AgAC", ""},
      {"K0AAA", ""},
      {"K0" + std::string(56, 'A'), ""}};
  for (const auto& [code, fault] : cases) EXPECT_EQ(faultOfCode(Vocation::Knight, code, {}), fault) << code;
}

}  // namespace
}  // namespace qn::game_wheel
