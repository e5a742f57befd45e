#pragma once

#include <functional>
#include <string>

#include "engine/toolkit/library/message_box.h"

namespace qn::client_entergame {

/// Asks for the number that the player's authenticator shows. It closes before either handler runs.
Ref<MessageBox> askForToken(std::function<void(const std::string& token)> entered, std::function<void()> cancelled);

}  // namespace qn::client_entergame
