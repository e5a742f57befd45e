/*
 * Loads the game data for the session's client version, either as a pair of definition and sprite
 * files or as a folder of assets. Problems that make the data unusable are gathered in the errors
 * of the result, and isLoaded follows from their absence; lesser ones are only logged as warnings.
 * The types go into the shared ThingTypes. Reading the pair can also switch on features in the
 * session, which then hold for what is read after it.
 */
#include "engine/game/data_loading.h"

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/files.h"
#include "engine/system/sound.h"
#include "engine/things/thing_types.h"

namespace qn {
namespace {

/// The file may use features that its version does not imply: tries the combinations in turn.
bool loadDefinitions(Session& session, const std::string& base) {
  using enum Feature;
  // The order matters, since the first combination that loads wins: the version's own features
  // alone, then one more, then two, then all three.
  static const std::vector<Feature> kTries[] = {
      {},
      {GameSpritesU32},
      {GameEnhancedAnimations},
      {GameIdleAnimations},
      {GameSpritesU32, GameEnhancedAnimations},
      {GameSpritesU32, GameIdleAnimations},
      {GameEnhancedAnimations, GameIdleAnimations},
      {GameSpritesU32, GameEnhancedAnimations, GameIdleAnimations},
  };
  for (const std::vector<Feature>& features : kTries) {
    // A fresh copy for each try keeps the features of a failed one out of the next. The session
    // itself changes only after a success.
    Dialect dialect = session.dialect();
    for (Feature feature : features) dialect.set(feature);
    if (!ThingTypes::the().loadDefinitions(base, dialect)) continue;
    for (Feature feature : features) session.setFeature(feature, true);
    return true;
  }
  return false;
}

// Both loads are tried even if the first fails, so that the player learns of both at once. A
// missing proficiency file is no error and leaves the data usable.
void loadAssets(const Session& session, const std::string& folder, GameDataLoad& load) {
  if (!ThingTypes::the().loadAppearances(folder, session.dialect())) load.errors.push_back("Couldn't load assets");
  if (!ThingTypes::the().loadStaticData(folder, session.dialect())) load.errors.push_back("Couldn't load staticdata");
  if (session.hasFeature(Feature::GameProficiency) && !ThingTypes::the().resolveProficiencyFile(folder))
    warning("[game_things.load()] Couldn't load {}/proficiencies-<hash>.json", folder);
}

void loadFilePair(Session& session, const std::string& base, GameDataLoad& load) {
  // Failed attempts are expected, so they are not logged.
  const LogLevel level = Log::the().minimumLevel();
  Log::the().setMinimumLevel(LogLevel::Fatal);
  const bool hasDefinitions = loadDefinitions(session, base);
  // The level is restored before the sprites are read, so their messages are logged as usual.
  Log::the().setMinimumLevel(level);
  if (!hasDefinitions) load.errors.push_back(tr("Unable to load dat file, please place a valid dat in '%s.dat'", base));
  // The sprites come second, because the definitions may just have switched on GameSpritesU32 in
  // the session. They are tried even without definitions, to report both files.
  if (!ThingTypes::the().loadSprites(base, session.dialect()))
    load.errors.push_back(tr("Unable to load spr file, please place a valid spr in '%s.spr'", base));
}

}  // namespace

GameDataLoad loadGameData(Session& session, const std::string& fileName) {
  GameDataLoad load;
  const int version = session.clientVersion();
  if (version == 0) {
    // Types of an earlier version are dropped. The result has no errors, yet isLoaded stays false.
    ThingTypes::the().clear();
    return load;
  }
  const std::string folder = "/data/things/" + std::to_string(version);
  const bool usesFilePair = version < kFirstWithAppearances || session.hasFeature(Feature::GameLoadSprInsteadProtobuf);
  if (usesFilePair) {
    // Version 861 without a name gives "/data/things/861/Quend". A given name starts at
    // "/data/things/", so it must contain the version's folder if the files lie there.
    loadFilePair(session, fileName.empty() ? folder + "/Quend" : "/data/things/" + fileName, load);
    // Checked first, since a failed load would discard the file pair that is loaded.
    if (version >= kFirstWithAppearances &&
        !(Files::the().exists(folder + "/appearances.dat") &&
          ThingTypes::the().loadAppearances(folder + "/appearances", session.dialect())))
      warning("[game_things.load()] Couldn't load {}/appearances.dat, possible packets error.", folder);
  } else {
    loadAssets(session, folder, load);
  }
  load.isLoaded = load.errors.empty();
  // Sounds are loaded only after the rest succeeded, and their outcome does not change the result.
  if (load.isLoaded) Sound::the().loadNumbered("/data/sounds/" + std::to_string(version));
  return load;
}

}  // namespace qn
