/*
 * Stores settings with wrong kinds of values, then checks that the rest survives a load, a save
 * and a second load.
 */
#include "modules/game_outfit/outfit_settings.h"

#include "modules/module_test.h"

namespace qn::game_outfit {
namespace {

struct OutfitSettingsTest : ModuleTest {};

TEST_F(OutfitSettingsTest, ValuesOfAWrongKindCostNothingElse) {
  Files::the().write("/settings/outfit.json", R"({"Mira": {"future": 1}, "Rowan": {
    "showFloor": "no", "showAura": false, "currentPreset": 9, "presets": [7, {
      "title": "Old", "auras": "None", "wings": 2, "effects": -1, "shaders": "None",
      "outfit": {"type": 130, "addons": 7, "auras": "None", "mount": 300}}]}})");
  // Rowan's settings go through the file once, while Mira's unknown key must stay untouched.
  saveSettings("Rowan", loadSettings("Rowan"));

  const OutfitSettings settings = loadSettings("Rowan");
  EXPECT_TRUE(settings.showFloor && !settings.showAura && settings.currentPreset == 0);
  // The 7 in the list is no preset and is dropped; the one after it stays.
  ASSERT_EQ(settings.presets.size(), 1u);
  // The -1 and the "None" entries come out as no effect, and the shader as the plain one.
  EXPECT_EQ(lookOf(settings.presets[0]),
            (Outfit{.type = 130, .addons = 3, .mount = {300}, .wings = {2}, .shader = {kPlainShader}}));
  EXPECT_NE(Files::the().read("/settings/outfit.json")->find("future"), std::string::npos);
}

}  // namespace
}  // namespace qn::game_outfit
