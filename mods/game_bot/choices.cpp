/*
 * Keeps each character's choice in one settings node and, in another, which sets are still
 * untried. Storing a choice and switching a set off first merge what is on the disk, then change
 * single records, so that what other clients have written stays.
 */
#include "mods/game_bot/choices.h"

#include "engine/game/session.h"
#include "engine/system/settings.h"

namespace qn::game_bot {

namespace {

constexpr const char *kNode = "bot", *kUntriedNode = "botDownloads";
constexpr const char* kIsLater = "hasOwnSettings";  // in the record of whoever is no former user

// formerUsers() cuts the key at its last underscore, so a name may hold some itself: "A_B_100"
// gives back "A_B".
std::string characterKey() { return fmt::format("{}_{}", session().characterName(), session().clientVersion()); }

Choice choiceOf(const Value& stored) {
  const Value& config = stored.record().get("config");
  return {Config::asFlag(stored.record().get("enabled")), config.isNone() ? "" : config.asText()};
}

void store(const std::string& key, const Choice& choice) {
  Record record = settings().node(kNode).get(key).record();
  // Must come before the fields below, which would make a new record look like an old one. Other
  // fields of a present record are kept.
  if (record.isEmpty()) record.set(kIsLater, true);
  record.set("enabled", choice.enabled);
  record.set("config", choice.config);
  settings().merge(kNode, {{key, record}});
  settings().save();
}

}  // namespace

Choice storedChoice() { return choiceOf(settings().node(kNode).get(characterKey())); }

void storeChoice(const Choice& choice) {
  settings().mergeFromDisk();  // players run a client for each of their characters
  store(characterKey(), choice);
  // This mark belongs to the set alone: one character switching it on ends it for all.
  if (choice.enabled && isUntried(choice.config)) setUntried(choice.config, false);
}

void switchOffEverywhere(const std::string& config) {
  settings().mergeFromDisk();
  // Goes over a copy, since store() merges into the same node during the loop.
  for (const auto& [key, stored] : Record(settings().node(kNode)))
    if (const Choice choice = choiceOf(stored); choice.enabled && choice.config == config) store(key, {false, config});
}

std::vector<std::string> formerUsers() {
  std::vector<std::string> names;
  for (const auto& [key, stored] : Record(settings().node(kNode)))
    if (!Config::asFlag(stored.record().get(kIsLater))) names.emplace_back(key.substr(0, key.rfind('_')));
  return names;
}

bool isUntried(const std::string& config) { return Config::asFlag(settings().node(kUntriedNode).get(config)); }

void setUntried(const std::string& config, bool on) {
  settings().merge(kUntriedNode, {{config, on}});
  settings().save();
}

}  // namespace qn::game_bot
