#pragma once

#include "engine/base/value.h"
#include "modules/game_rewardwall/rewards.h"

namespace qn::game_rewardwall {

// What the wall says about the element under the pointer.

inline constexpr const char* kPlainColor = "#c0c0c0";

enum class Status { None, Collected, Active, Locked };

/// Pieces and their colours, so that the server's names are never markup. The position counts from 0.
List explainBonus(const std::vector<event::StreakBonus>& bonuses, std::size_t position, int streak, bool isPremium);
/// By the widget's id; colour markup.
std::string explainPlayerStatus(std::string_view id);
/// The reward has a kind.
std::string explainReward(const DayReward& reward, bool forPremium);
std::string explainRewardStatus(Status status);
std::string premiumMessage(bool isPremium);
/// Colour markup; empty for a state that has no words.
std::string collectionText(int state, bool hasJoker);

}  // namespace qn::game_rewardwall
