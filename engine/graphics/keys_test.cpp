/*
 * Checks that keys, their names and combination texts lead back to each other, for typed texts,
 * for key events and for the whole table. Each test sets the platform first, because the names in
 * use are shared by the whole program.
 */
#include "engine/graphics/keys.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

// Goes back to the X11 names at its end, so that a platform set for one case does not reach the
// next test.
struct Platform {
  explicit Platform(const char* type) { nameKeysFor(type); }
  ~Platform() { nameKeysFor("X11"); }
};

TEST(KeyCombo, TypedTextsHaveOneForm) {
  struct Case {
    const char *platform, *typed, *combo;
  };
  for (const auto& [platform, typed, combo] : {
           Case{"X11", "shift+ctrl+a", "Ctrl+Shift+A"},
           {"WIN32-GL", "shift+ctrl+a", "Ctrl+Shift+A"},
           {"MACOS", "shift+ctrl+a", "Cmd+Shift+A"},
           {"X11", "Control+W", "Ctrl+W"},
           {"X11", "Win+E", "Super+E"},
           {"WIN32", "super+e", "Win+E"},
           {"MACOS", "option+l", "Option+L"},
           {"X11", "", ""},
           {"X11", "nothing", ""},
           {"X11", "Ctrl+Del", ""},  // or it would be Ctrl alone
           {"X11", "Ctrl++", ""},
           {"X11", "Ctrl+Plus", "Ctrl+Plus"},
           {"X11", "alt+\xF6", "Alt+\xD6"},
           {"X11", "A+B", "B"},
           {"X11", "Shift+ Shift +Tab", "Shift+Tab"},
           {"X11", "5", "5"},
           {"X11", "Ctrl+=", "Ctrl+="},
           // Names that hold the separator
           {"X11", "Num+Plus", "Num+Plus"},
           {"X11", "ctrl+num+/", "Ctrl+Num+/"},
           {"X11", "Num+Enter", "Num+Enter"},
       }) {
    Platform on(platform);
    EXPECT_EQ(canonicalKeyCombo(typed), combo) << typed << " on " << platform;
    // The one form has to be stable: putting it through again changes nothing.
    EXPECT_EQ(canonicalKeyCombo(combo), combo);
  }
}

TEST(KeyCombo, EventsGiveTheSameForm) {
  struct Case {
    const char* platform;
    int key, modifiers;
    const char* combo;
  };
  for (const auto& [platform, key, modifiers, combo] : {
           // 17 is CtrlModifier with PrimaryModifier; either bit alone and both together must
           // write a single "Ctrl".
           Case{"X11", KeyC, 17, "Ctrl+C"},
           {"X11", KeyC, 1, "Ctrl+C"},
           {"X11", KeyC, 16, "Ctrl+C"},
           {"MACOS", 'B', 1, "Cmd+B"},
           {"MACOS", 'B', MetaModifier | PrimaryModifier, "Cmd+B"},
           {"X11", KeyShift, 7, "Shift"},
           {"X11", KeyControl, 0, "Ctrl"},
           {"X11", KeyUnknown, 1, ""},
           {"WIN32", KeyTab, ShiftModifier | MetaModifier | AltModifier, "Win+Alt+Shift+Tab"},
           {"X11", KeyNumpadEnd, 0, "NEnd"},
           {"X11", -3, 0, ""},
           {"X11", 99999, 0, ""},
       }) {
    Platform on(platform);
    EXPECT_EQ(keyComboOf(key, modifiers), combo);
  }
}

// Bindings, settings and scripts go from names to keys and back.
TEST(Keys, EveryNameFindsItsKey) {
  Platform on("X11");
  int named = 0;
  for (int key = FirstKey; key <= LastKey; ++key) {
    EXPECT_EQ(keyName(key).empty(), keyConstant(key).empty());
    // Both keys are named "Ctrl" here, and a name can lead back to one key only.
    if (keyName(key).empty() || key == KeyControl) continue;  // written as KeyCtrlCmd
    EXPECT_EQ(keyNamed(keyName(key)), key) << keyName(key);
    EXPECT_EQ(canonicalKeyCombo(keyName(key)), keyName(key));
    ++named;
  }
  // The loop passes over keys without a name, so a table that lost its names would get through it;
  // this count would not let it.
  EXPECT_GT(named, 110);
}

}  // namespace
}  // namespace qn
