/*
 * Holds the records for the quest log, the quest tracker and the highscores: what is asked in the
 * request namespace, what comes back in the event namespace. The structs carry data only, and the
 * DESCRIBE after a struct names its fields in the order of their declaration, so a new field goes
 * into both places. Numbers tie the parts together: the questId of a quest in the log is what a
 * request for its line carries, and missionId names a mission both in the line and in the tracker.
 */
#pragma once

#include "engine/protocol/records.h"

// The quest log and the highscores.

namespace qn::request {

struct RequestQuestLog {};
DESCRIBE(RequestQuestLog)

struct RequestQuestLine {
  std::uint16_t questId = 0;
};
DESCRIBE(RequestQuestLine, questId)

struct SendQuestTracker {
  std::vector<std::uint16_t> missionIds;
  bool autoTrackNewQuests = false, autoUntrackCompleted = false;
  std::uint8_t random = 0;
};
DESCRIBE(SendQuestTracker, missionIds, autoTrackNewQuests, autoUntrackCompleted, random)

/// Type 0 asks for a page by its number, 1 for the own character's.
struct RequestHighscore {
  std::uint8_t type = 0, category = 0;
  // The value for all is the highest that 32 bits can hold, so no single vocation may use it as
  // its id.
  std::uint32_t vocation = 0;  // 4294967295 for all
  std::string worldName;
  std::uint8_t worldType = 0, antiCheatFilter = 0;
  std::uint16_t page = 0;
  std::uint8_t entriesPerPage = 0;
};
DESCRIBE(RequestHighscore, type, category, vocation, worldName, worldType, antiCheatFilter, page, entriesPerPage)

}  // namespace qn::request

namespace qn::event {

struct Quest {
  std::uint16_t questId = 0;
  std::string name;
  bool completed = false;
};
DESCRIBE(Quest, questId, name, completed)

struct QuestLog {
  std::vector<Quest> quests;
};
DESCRIBE(QuestLog, quests)

struct Mission {
  std::string name, description;
  std::uint16_t missionId = 0;
};
DESCRIBE(Mission, name, description, missionId)

struct QuestLine {
  std::uint16_t questId = 0;
  std::vector<Mission> missions;
};
DESCRIBE(QuestLine, questId, missions)

struct TrackedMission {
  // Carries the numbers and the texts of both quest and mission, so that it can be shown without
  // the log. The same type is an element of QuestTracker and, under its second name, a message of
  // its own: a field added here changes both, and overloads cannot tell the two names apart.
  std::uint16_t questId = 0, missionId = 0;
  std::string questName, missionName, description;
};
DESCRIBE(TrackedMission, questId, missionId, questName, missionName, description)

/// Without missions the tracker becomes empty.
struct QuestTracker {
  std::uint16_t remaining = 0;
  // An absent list and an empty one are different values, so look whether there is one before
  // going through it.
  std::optional<std::vector<TrackedMission>> missions;
};
DESCRIBE(QuestTracker, remaining, missions)

/// What has become of one of them.
using UpdateQuestTracker = TrackedMission;

struct HighscoreVocation {
  std::uint32_t id = 0;
  std::string name;
};
DESCRIBE(HighscoreVocation, id, name)

struct HighscoreCategory {
  std::uint8_t id = 0;
  std::string name;
};
DESCRIBE(HighscoreCategory, id, name)

struct HighscoreEntry {
  std::uint32_t rank = 0;
  OneLine name;
  std::string unused;
  // Only 8 bits here, against 32 in HighscoreVocation and in the request; widen it before
  // comparing.
  std::uint8_t vocation = 0;
  std::string worldName;
  std::uint16_t level = 0;
  std::uint8_t unused2 = 0;
  std::uint64_t points = 0;
};
DESCRIBE(HighscoreEntry, rank, name, unused, vocation, worldName, level, unused2, points)

struct Highscores {
  std::string serverName, worldName;
  std::uint8_t worldType = 0, antiCheatFilter = 0;
  std::vector<HighscoreVocation> vocations;
  std::vector<HighscoreCategory> categories;
  std::uint16_t page = 0, pageCount = 0;
  std::vector<HighscoreEntry> entries;
  std::uint32_t time = 0;
};
DESCRIBE(Highscores, serverName, worldName, worldType, antiCheatFilter, vocations, categories, page, pageCount, entries,
         time)

}  // namespace qn::event
