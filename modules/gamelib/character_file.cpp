/*
 * Builds the paths and keys under which a character's data is kept, apart for each server.
 */
#include "modules/gamelib/character_file.h"

#include "engine/system/file_name.h"
#include "modules/corelib/login_state.h"

namespace qn {

namespace {

std::string playedServer() {
  const std::string host = toLower(loginState().host), &world = session().worldName();
  // With only one of the two known, the sum is that one, without a blank.
  return host.empty() || world.empty() ? host + world : host + " " + world;
}

}  // namespace

std::string characterFile(std::string_view name) {
  // With no server known the folder drops out, which leaves the path
  // "/characterdata/1/prices.json" for character 1.
  const std::string server = playedServer(), folder = server.empty() ? "" : "/" + fileNameOf(server);
  return fmt::format("/characterdata{}/{}/{}", folder, needed(session().localPlayer()).creatureId(), name);
}

std::string characterKey(std::string_view character) {
  const std::string server = playedServer();
  return server.empty() ? std::string(character) : fmt::format("{}, {}", character, server);
}

}  // namespace qn
