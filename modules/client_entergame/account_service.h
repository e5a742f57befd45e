#pragma once

#include <functional>
#include <optional>

#include "engine/base/class.h"

namespace qn::client_entergame {

/// None when there is no answer, or none that can be read; the log tells why.
using AccountReply = std::optional<Record>;

/// Posts a request of this type to the distribution's account service. Nothing is heard once the owner has ended.
void askAccountService(Object* owner, const std::string& type, Record fields,
                       std::function<void(const AccountReply&)> answer);

}  // namespace qn::client_entergame
