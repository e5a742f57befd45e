#pragma once

#include <gtest/gtest.h>

#include "engine/base/test_log.h"
#include "modules/testing.h"

namespace qn {

/// The fixture of a module's tests: each finds modules, windows, files and settings as at the very first start, and
/// has nothing to clean up.
///
///     struct MinimapTest : ModuleTest {
///       MinimapTest() { load({"game_interface", "game_minimap"}); }
///     };
class ModuleTest : public testing::Test, public ModuleGame {
 protected:
  ModuleTest() = default;
  /// The test's handlers end before the members of its fixture.
  void TearDown() override { owner->destroy(); }
};

}  // namespace qn
