#pragma once

#include "engine/toolkit/library/message_box.h"

namespace qn::game_rewardwall {

/// Names the box's buttons after their texts ("Not now" gets the id "not_now"), and lets scripts change it while it is
/// open: `box:setContent(text)`, `box:setTitle(text)` and `box:modifyButton(id, text, callback)`.
void makeAdjustable(MessageBox& box);

}  // namespace qn::game_rewardwall
