/*
 * Runs a table of button lists and named keys through resolveModalButtons and compares the
 * resulting pairs.
 */
#include "modules/game_modaldialog/dialog_rules.h"

#include <gtest/gtest.h>

namespace qn::game_modaldialog {
namespace {

// A single button serves both keys; {1, 1} among three keeps Enter and moves Escape to the last.
TEST(ModalButtons, KeysMeanButtonsThatExist) {
  const struct {
    std::vector<event::Choice> buttons;
    KeyButtons named, meant;
  } cases[] = {
      {{}, {7, 8}, {7, 8}},
      {{{1}}, {7, 8}, {1, 1}},
      {{{1}, {2}, {3}}, {2, 1}, {2, 1}},
      {{{1}, {2}, {3}}, {7, 8}, {1, 3}},
      {{{1}, {2}, {3}}, {3, 8}, {3, 2}},
      {{{1}, {2}, {3}}, {1, 1}, {1, 3}},
  };
  for (const auto& each : cases) EXPECT_EQ(resolveModalButtons(each.buttons, each.named), each.meant);
}

}  // namespace
}  // namespace qn::game_modaldialog
