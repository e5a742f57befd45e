#include "modules/client_options_window/options_window.h"

#include <gtest/gtest.h>

#include "engine/toolkit/library/combo_box.h"
#include "engine/view/map_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/module_test.h"

namespace qn::client_options_window {
namespace {

struct OptionsWindowTest : ModuleTest {
  OptionsWindowTest() { load({"client_options", "client_options_window"}); }
  static OptionsWindow& window() { return *loaded<OptionsWindow>(); }
};

TEST_F(OptionsWindowTest, EveryControlSetsItsOptionAndFollowsIt) {
  window().call("getPanels", {});
  for (const std::string& name : client_options::optionNames()) {
    SCOPED_TRACE(name);
    Widget* control = window().contentArea().descendantById(name == "framesRarity" ? "frames" : name);
    if (!control) continue;  // it is chosen elsewhere
    const Value before = getOption(name);
    if (before.isFlag()) {
      control->setChecked(!control->isChecked());
      EXPECT_NE(getOption(name), before);
      setOption(name, before);
      EXPECT_EQ(control->isChecked(), before.isTrue());
    } else if (Widget* bar = control->descendantById("valueBar")) {
      const std::string caption = control->text();
      bar->set("value", bar->get("maximum") == before ? bar->get("minimum") : bar->get("maximum"));
      EXPECT_NE(getOption(name), before);
      EXPECT_NE(control->text(), caption);
      setOption(name, before);
      EXPECT_EQ(control->text(), caption);
    } else if (name != "soundDevice") {
      auto& box = dynamic_cast<ComboBox&>(*control);
      box.setCurrentIndex(2);
      EXPECT_EQ(getOption(name), box.currentOption()->data);
      setOption(name, before);
      EXPECT_EQ(box.currentOption()->data, before);
    }
  }
}

TEST_F(OptionsWindowTest, LookingAtAValueBeyondASliderDoesNotChangeIt) {
  setOption(&Options::backgroundFrameRate, 0);
  setOption(&Options::hudScale, 1.5);
  EXPECT_EQ(window().panel("graphicsPanel")->find("backgroundFrameRate").text(), "Game framerate limit: max");
  EXPECT_EQ(window().panel("interfaceHUD")->find("hudScale").text(),
            "HUD Scale: 1x");  // no window, which it could enlarge
  setOption(&Options::walkTurnDelay, 9000);
  EXPECT_EQ(window().panel("generalPanel")->find("walkTurnDelay").text(), "Walk delay after turn: 9000ms");
  pass(100);
  EXPECT_EQ(options().backgroundFrameRate, 0);
  EXPECT_EQ(options().hudScale, 1.5);
  EXPECT_EQ(options().walkTurnDelay, 9000);
}

TEST_F(OptionsWindowTest, APageEndsWithItsOwnerAndTheNextClickWorks) {
  const Ref<Object> author = make<Object>();
  Weak<Widget> page;
  window().addPage(author.get(), {"Misc.", "Mine", "mine", [&](Widget& parent) {
                                    page = Widget::create("UIWidget", &parent).get();
                                    return Ref<Widget>(page.get());
                                  }});
  EXPECT_FALSE(page);
  window().openOptionsCategory("Misc.", "Mine");
  EXPECT_TRUE(page->isVisible());
  author->destroy();
  EXPECT_FALSE(page);
  Widget& tree = root().find("optionsTabBar");
  tree.childById("5")->childById("2")->find("Button").click();
  EXPECT_FALSE(tree.childById("5")->childById("2"));
  tree.childById("4")->find("Button").click();
  EXPECT_TRUE(window().panel("soundPanel")->isVisible());
}

TEST_F(OptionsWindowTest, AReloadDuringADialogLeavesNothingBehind) {
  const std::size_t windows = root().children().size();
  window().call("renamePreset", {});
  EXPECT_EQ(root().children().size(), windows + 2);
  ModuleLoader::the().reloadAll();
  pass(100);
  EXPECT_EQ(root().children().size(), windows);
  EXPECT_FALSE(hotkeyBlocks().areHotkeysDisabled());
  EXPECT_TRUE(window().openOptionsCategory("Controls", "General Hotkeys"));
}

TEST_F(OptionsWindowTest, OpacitiesGoBySourceOnlyWhileTheServerNamesIt) {
  setOption(&Options::setEffectAlphaScroll, 50);
  setOption(&Options::setOwnSpellEffectAlphaScroll, 20);
  Widget& page = *window().panel("graphicsEffectsPanel");
  for (int version : {860, 1525, 860}) {
    play(version);
    const bool hasSources = version == 1525;
    EXPECT_EQ(MapOptions::the().effectOpacity, hasSources ? 1 : 0.5);
    EXPECT_EQ(MapOptions::the().opacityOf(EffectSource::Own), hasSources ? 0.2 : 1);
    EXPECT_EQ(MapOptions::the().opacityOf(EffectSource::Creature), 1);
    EXPECT_EQ(page.find("GameEffectSource").isShown(), hasSources);
    EXPECT_EQ(page.find("clientEffectOpacity").isShown(), !hasSources);
  }
}

TEST_F(OptionsWindowTest, AWindowInTheBackgroundIsNeverFasterThanThePlayerAllows) {
  const struct {
    int chosen;
    bool saves, hasFocus;
    int limit;
  } cases[] = {{501, true, true, 0}, {501, true, false, 30}, {20, true, false, 20}, {60, false, false, 60}};
  for (const auto& each : cases)
    EXPECT_EQ(
        client_options::frameRateLimit({.backgroundFrameRate = each.chosen, .optimizeFps = each.saves}, each.hasFocus),
        each.limit);
}

TEST_F(OptionsWindowTest, PresetsTellOfWhatWasDoneAndOfNothingThatWasRefused) {
  KeyPresets presets;
  std::string heard;
  connect(owner.get(), presets.added, [&](const std::string& name) { heard += " +" + name; });
  connect(owner.get(), presets.copied,
          [&](const std::string& from, const std::string& to) { heard += " " + from + "=" + to; });
  connect(owner.get(), presets.renamed,
          [&](const std::string& from, const std::string& to) { heard += " " + from + ">" + to; });
  connect(owner.get(), presets.removed, [&](const std::string& name) { heard += " -" + name; });
  connect(owner.get(), presets.selected, [&](const std::string& name) { heard += " !" + name; });
  for (const std::string& name : {std::string(), std::string(200, 'x'), std::string("Knight")})
    presets.add(name), presets.copy("Druid", name), presets.rename("Druid", name);
  presets.add("A"), presets.copy("A", "B"), presets.rename("B", "C"), presets.select("C"), presets.remove("C");
  EXPECT_EQ(heard, " +A A=B B>C !C -C !Druid");
}

}  // namespace
}  // namespace qn::client_options_window
