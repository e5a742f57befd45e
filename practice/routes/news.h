#pragma once

#include "practice/server.h"

namespace qn::practice {

/// The client's own guide with a few newer entries, as the status service answers "news".
Record newsDocument(const Server& server, const std::string& webAddress);

}  // namespace qn::practice
