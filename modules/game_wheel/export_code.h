#pragma once

#include "modules/game_wheel/state.h"

// A plan as a short text, in which players share it and presets are kept: two letters for the vocation, then in Base64
// the point total (two bytes, the low one first), a byte for each slice and a byte for each vessel.

namespace qn::game_wheel {

struct SharedPlan {
  int maxPoints = 0;  // the total that it was made with
  Plan plan;
  std::vector<int> equipedGems;  // at least four
};

inline constexpr std::size_t kPrefixLength = 2;

/// A gem whose id does not fit is written as none.
std::string exportCode(Vocation vocation, int total, const Plan& plan, const Vessels& gems);
/// A code without its prefix; none when it is not valid. Points beyond the cap are cut off.
std::optional<SharedPlan> readCode(std::string_view base64, std::optional<int> cap = {});
/// A whole one; none also when it is another vocation's.
std::optional<SharedPlan> readCodeFor(Vocation vocation, std::string_view code, std::optional<int> cap = {});
/// What is wrong with a pasted code; empty when nothing is.
std::string faultOfCode(Vocation vocation, std::string_view code, std::optional<int> cap);

}  // namespace qn::game_wheel
