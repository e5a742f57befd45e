#pragma once

#include "engine/protocol/connection.h"
#include "engine/protocol/messages/session.h"

namespace qn::practice {

/// What the world switches on at a login, beyond what the client's version has.
inline std::map<std::uint8_t, bool> switchedFeatures(int clientVersion) {
  if (clientVersion < 1525) return {};
  return {{static_cast<std::uint8_t>(Feature::GameWingsAurasEffectsShader), true},
          {static_cast<std::uint8_t>(Feature::GameCreaturePaperdoll), true}};
}

/// Both ends of a connection do this, from the message after LoginSuccess on.
inline void switchFeatures(Connection& line, const event::LoginSuccess& success) {
  Dialect dialect = line.dialect();
  for (const auto& [feature, on] : success.features) dialect.set(static_cast<Feature>(feature), on);
  line.setDialect(dialect);
}

}  // namespace qn::practice
