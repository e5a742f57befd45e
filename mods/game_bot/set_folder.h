#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/system/archives.h"

namespace qn::game_bot {

// Script sets are the folders of "/bot" in the player's write folder.

inline const std::string kSetRoot = "/bot";

inline std::string setFolder(const std::string& name) { return kSetRoot + "/" + name; }
/// Of a folder's files and folders, in byte order, without hidden ones; none for one that is missing.
std::vector<std::string> namesIn(const std::string& folder);
/// Whether it can be the name of one folder.
bool isSetName(std::string_view name);
/// With "_" for every run of white space.
std::string withoutWhiteSpace(std::string_view name);

/// Copies each set of a shipped folder that the player lacks. Its folder "common" is no set: every copy also gets
/// those of its files that the set has not itself. Throws for the first set that cannot be made.
void copyMissingSets(const std::string& shipped);
/// Brings the player's copy of a shipped set up to date, but for what he has added and what the sets write themselves.
/// Where he has changed or deleted a script, all stays as it is, and so does a copy without notes.
void updateSet(const std::string& shipped, const std::string& name);
/// The notes of all files that the client has copied into it.
std::string copiedFiles(const std::string& name);
/// What others need of it, as a zip file: its files and those one folder down, and at any depth its scripts, layouts
/// and configs. What stays with the player is listed in private_storage.cpp. None when there is no such set.
std::optional<std::string> packSet(const std::string& name);
/// A set of that name is replaced only when the new one is whole, and the player keeps what is private of it. Throws
/// with a text for the player.
void unpackSet(const std::string& name, const std::string& archive);

}  // namespace qn::game_bot
