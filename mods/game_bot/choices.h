#pragma once

#include <string>
#include <vector>

namespace qn::game_bot {

/// What the settings keep for each character and client version.
struct Choice {
  bool enabled = false;
  std::string config;  // the set's name
};

/// Of the present character; off and empty when it has none.
Choice storedChoice();
/// The settings file is written at once.
void storeChoice(const Choice& choice);
/// For every character that has chosen this set.
void switchOffEverywhere(const std::string& config);
/// The names of those who have used the bot with a client that shared their tools' settings.
std::vector<std::string> formerUsers();
/// Whether the set was downloaded and never switched on since.
bool isUntried(const std::string& config);
void setUntried(const std::string& config, bool on);

}  // namespace qn::game_bot
