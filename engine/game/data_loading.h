#pragma once

#include <string>
#include <vector>

namespace qn {

class Session;

/// From this version on "appearances.dat" describes the things; older ones have a pair of files.
inline constexpr int kFirstWithAppearances = 1281;

/// Loads what the session's client version needs: types of things, sprites, races, numbered sounds. The version's
/// features must be there before; a file that was made for others switches them on.
///
/// Version 0 has none: nothing is loaded then, and nothing is wrong.
/// The pair of files, which GameLoadSprInsteadProtobuf brings back in later versions, lies in "/data/things/<version>",
/// or under another name there when one is given.
struct GameDataLoad {
  bool isLoaded = false;
  std::vector<std::string> errors;  // for the player, in the order in which they arose
};
GameDataLoad loadGameData(Session& session, const std::string& fileName = {});

}  // namespace qn
