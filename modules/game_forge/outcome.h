#pragma once

#include "modules/game_forge/entries.h"

namespace qn::game_forge {

/// A fusion or transfer as it was sent.
struct Attempt {
  bool isTransfer = false, isConvergence = false, usesCores = false;
  std::uint64_t dust = 0, price = 0;
};

inline constexpr const char *kRightArrow = "/modules/game_forge/images/arrows/icon-arrow-rightlarge.png",
                            *kFilledRightArrow = "/modules/game_forge/images/arrows/icon-arrow-rightlarge-filled.png";

struct Arrow {
  std::string arrow;  // its picture
};
DESCRIBE(Arrow, arrow)

/// What the view of a result shows, step by step.
struct Outcome {
  int leftItemId = -1, leftTier = 0, rightItemId = -1, rightTier = 0;
  std::optional<Rect> leftClip, rightClip;
  std::string leftShader, rightShader;
  bool success = false;
  std::optional<std::string> title, color;
  std::string label, labelResult;
  int bonus = 0, coreCount = 0, bonusItem = -1, bonusTier = 0;
  std::optional<Rect> bonusItemClip;
  std::string bonusLabel, buttonLabel = "Close";
  std::vector<Arrow> arrows = arrowsAt(0);
  int eventCount = 0;  // the next step, from 1

  /// Before its first step. The attempt is none for a result that nobody asked for.
  static Outcome of(const event::ForgeResult& result, const std::optional<Attempt>& attempt);
  /// False after the last one, which tells how it went.
  bool step();
  void clearRightItem();

  bool isOfFusion = false;

 private:
  static std::vector<Arrow> arrowsAt(int step);
  void describeBonus(const Attempt& attempt);
};
DESCRIBE(Outcome, leftItemId, leftTier, rightItemId, rightTier, leftClip, rightClip, leftShader, rightShader, success,
         title, color, label, labelResult, bonus, coreCount, bonusItem, bonusTier, bonusItemClip, bonusLabel,
         buttonLabel, arrows, eventCount)

}  // namespace qn::game_forge
