#pragma once

#include <gtest/gtest.h>

#include "engine/game/offline_game.h"

namespace qn {

/// A test in an OfflineGame. Its clock is held: time goes by in pass().
class TestGame : public testing::Test, public OfflineGame {
 protected:
  static void SetUpTestSuite() { defineThings(); }
  void SetUp() override { openSession(); }
  void TearDown() override { closeSession(); }

 private:
  HeldClock clock_;
};

}  // namespace qn
