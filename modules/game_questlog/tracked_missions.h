#pragma once

#include <map>

#include "engine/protocol/messages/quests.h"
#include "engine/system/json_file.h"

namespace qn::game_questlog {

struct TrackedMission {
  std::uint16_t missionId = 0;
  std::string name, description;
  std::uint16_t questId = 0;  // 0: not known

  bool isCompleted() const;
};

/// The missions that one character of one server follows, and the two switches that all share, in the file of all
/// characters.
class TrackedMissions {
 public:
  static constexpr const char *kAutoTrack = "autoTrackNewQuests", *kAutoUntrack = "autoUntrackCompleted";

  explicit TrackedMissions(std::string_view character);

  const std::vector<TrackedMission>& all() const { return missions_; }
  bool has(std::uint16_t missionId) const;
  /// In place of the one of its id, or at the end. Without a description it has its name as one.
  void put(TrackedMission mission);
  /// Gives whether there was any.
  bool removeIf(const std::function<bool(const TrackedMission&)>& isMeant);

  bool isOn(const char* name) const;
  void setOn(const char* name, bool on) { file_.change()[name] = on; }

  /// Now, instead of within seconds.
  void save();
  request::SendQuestTracker request() const;

 private:
  void store();

  JsonFile<std::map<std::string, Value>> file_;
  std::string key_;
  std::vector<TrackedMission> missions_;
};

}  // namespace qn::game_questlog
